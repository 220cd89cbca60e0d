import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { withConsent } from '../../../bill/refund/withConsent';
import { ListFilters } from '../../../components/filter/ListFilters';
import { TabsView } from '../../../components/filter/TabsView';
import { UNKNOWN_SUM } from '../../../components/list/ListBaseStore';
import { PagedList } from '../../../components/list/PagedList';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { loadInBackground } from '../../../core/loading/loadAgain';
import { couponsText } from '../../../core/texts/couponsText';
import { t } from '../../../core/texts/i18n';
import { captioned, counted } from '../../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { CouponValidity } from '../Coupon';
import type { CouponReceivers, CouponsStore } from '../CouponsStore';
import { CouponCustomerRow } from './CouponCustomerRow';
import { CouponCustomersStore } from './CouponCustomersStore';
import { couponCustomerOptions } from './couponCustomerFilters';
import { GrantBar } from './GrantBar';

interface Params {
  store: CouponsStore;
  /** The coupon that is given at once; without it the choice goes to the one that is being made. */
  id?: number;
  effectPeriodType?: number;
}

/** Chooses the customers who get a coupon. */
export const CouponsChooseVipScreen = observer(function CouponsChooseVipScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { store: coupons, id, effectPeriodType } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => {
    const { receivers, grantNum } = coupons;
    if (receivers.chooser) return receivers.chooser;
    const chooser = new CouponCustomersStore(id ?? 0);
    if (!id) chooser.takeUp(receivers, grantNum);
    return chooser;
  });
  const reload = () => store.reload().catch(showError);
  const { tabIndex, notCusNum, hasCusNum } = store;
  const count = (tab: number, num: number) =>
    store.isUnknown && tab === tabIndex ? UNKNOWN_SUM : num;

  useEffect(() => {
    loadInBackground(() => store.getFirstInHasCusNum());
  }, [store]);

  function changeTab(index: number) {
    if (index === tabIndex) return;
    store.changeTab(index);
    reload();
  }

  function handBack(receivers: CouponReceivers) {
    coupons.setReceivers(receivers);
    coupons.setGrantNum(store.grantNum);
    navigation.goBack();
  }

  async function send() {
    const receivers = await store.countReceivers();
    const { count } = receivers;
    // Whoever was chosen for a new coupon can be left out again. Until that is saved, nothing is sent.
    if (!id && (count || coupons.receivers.count)) return handBack(receivers);
    if (!count) return Toast.show(t('selectCustomer'));
    const message = [
      t('confirmSendCoupons'),
      captioned(t('couponsSendNumber'), t('personCount', { num: count })),
      captioned(t('singlePeoSendNumber'), couponsText(store.grantNum)),
    ].join('\n');
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    await withConsent((consent) =>
      withLoading(() => store.grantCoupons(receivers, consent), t('isSending')),
    );
    Toast.success(t('sendSuccess'));
    navigation.goBack();
  }

  const tabs = [
    {
      key: 0,
      item: { title: t('notSent') + counted(t('personCount', { num: count(0, notCusNum) })) },
    },
    {
      key: 1,
      item: { title: t('sent') + counted(t('personCount', { num: count(1, hasCusNum) })) },
    },
  ];
  return (
    <Page>
      <NavigationHeaderWithRoute
        enableBackToHome="ask"
        navigationTitleItem={
          <TabsView items={tabs} activeItemIndex={tabIndex} onTabItemClick={changeTab} />
        }
      />
      <DuoContentSafeAreaView>
        <ListFilters
          store={store}
          navigation={navigation}
          historyKey="CouponsChooseVipScreen"
          hint={t('searchCusByNameOrPhone')}
          showScan={false}
          lazyLoadOptions={couponCustomerOptions}
        />
        {effectPeriodType === CouponValidity.birthday ? (
          <Text style={styles.tip}>{t('filterNoBirthCustomers')}</Text>
        ) : null}
        <PagedList
          store={store}
          estimatedItemSize={52}
          emptyText={t('noCusInfo')}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => <CouponCustomerRow store={store} customer={item} />}
        />
        {store.couponsNeedVip ? <Text style={styles.tip}>{t('couponsForMembersOnly')}</Text> : null}
        <GrantBar
          store={store}
          sendText={t(id ? 'giveOutCoupon' : 'confirm')}
          onSend={() => send().catch(showError)}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    tip: { ...text.note, paddingHorizontal: 16, paddingVertical: 8 },
  });
}
