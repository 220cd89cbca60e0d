import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BillHistoryFooterBar } from '../../../bill/history/BillHistoryFooterBar';
import { TabsView } from '../../../components/filter/TabsView';
import { SwipeRow } from '../../../components/list/SwipeRow';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../../core/texts/i18n';
import { track } from '../../../core/usage/track';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { useCouponChanges } from '../useCouponChanges';
import { BasicCoupon } from './BasicCoupon';
import { CustomerCouponsStore } from './CustomerCouponsStore';
import { CouponStatus, type HeldCoupon } from './HeldCoupon';
import { HeldCouponList } from './HeldCouponList';
import { voidCoupon } from './voidCoupon';

const FIGURES: [key: string, title: TextKey][] = [
  ['total', 'sendNum'],
  [String(CouponStatus.Unused), 'effectiveNum'],
  [String(CouponStatus.Used), 'used'],
  [String(CouponStatus.Overdue), 'overdue'],
  [String(CouponStatus.Cancelled), 'invalidated'],
];

const TABS = FIGURES.slice(1);

/** The coupons of a customer: what he can use, and what became of the others. */
export const CustomerCouponsScreen = observer(function CustomerCouponsScreen(
  props: ScreenProps<{ custId: number | string }>,
) {
  const { navigation, route } = props;
  const { custId } = route.params ?? {};
  const [store] = useState(() => new CustomerCouponsStore(custId));
  useCouponChanges(store);

  function give() {
    const { grant } = Features.coupons;
    if (!PermissionSvc.hasPermissionAndShowMessage(grant, t('noSendCouponsPre'))) return;
    if (!custId) return Toast.show(t('cusInfoErrorTryAgain'));
    track('UA_COUPON', { step: '发放券', grantEntry: '客户券列表' });
    navigation.navigate('SendCoupsScreen', { custId, chooseType: 2 });
  }

  async function cancel(coupon: HeldCoupon) {
    const { deleteCoupon } = Features.customer;
    if (!PermissionSvc.hasPermissionAndShowMessage(deleteCoupon, t('noCancelCouponsPre'))) return;
    if (!(await voidCoupon(coupon))) return;
    track('UA_COUPON', { step: '作废券', deleteEntry: '客户券列表' });
  }

  const renderRow = ({ item }: { item: HeldCoupon }) => {
    const action = {
      text: t('cancellation'),
      onPress: () => cancel(item),
    };
    return (
      <SwipeRow rightActions={[action]} disabled={item.flag !== CouponStatus.Unused}>
        <BasicCoupon coupon={item} />
      </SwipeRow>
    );
  };

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('coupons')}
        navigationRightItem={t('sendCoupons')}
        onRightClickHandler={give}
      />
      <DuoContentSafeAreaView>
        <TabsView
          items={TABS.map(([key, title]) => ({ key, item: { title: t(title) } }))}
          activeItemIndex={store.activeIndex}
          onTabItemClick={(index) => store.show(index).catch(showError)}
        />
        {store.lists.map((list, index) => (
          <View key={list.status} style={index === store.activeIndex ? styles.fill : styles.hidden}>
            {store.opened.has(index) ? (
              <HeldCouponList store={list} renderItem={renderRow} />
            ) : null}
          </View>
        ))}
        <BillHistoryFooterBar
          options={FIGURES.map(([key, title]) => ({
            key,
            title: t(title),
            unit: t('couponsUnit', { num: store.counts[key] ?? 0 }),
            value: store.counts[key] ?? '-',
          }))}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  fill: { flex: 1 },
  hidden: { display: 'none' },
});
