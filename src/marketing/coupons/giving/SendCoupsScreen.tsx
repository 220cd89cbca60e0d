import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { withConsent } from '../../../bill/refund/withConsent';
import { PagedList } from '../../../components/list/PagedList';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { BillFooterBar } from '../../../components/picker/BillFooterBar';
import { ActionSheet } from '../../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import { saidOf } from '../../../core/texts/punctuation';
import { track } from '../../../core/usage/track';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useDuoNewbieActivity } from '../../../duo/useDuoNewbieActivity';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { BasicCouponType } from '../BasicCouponType';
import { CouponEffect, CouponKind } from '../Coupon';
import { CouponsStore } from '../CouponsStore';
import { type ChosenCoupon, SendCoupsStore } from './SendCoupsStore';

interface Params {
  /** The customer who gets them at once. */
  custId?: number | string;
  chooseType?: number;
  selectCoupons?: ChosenCoupon[];
  bizType?: number;
  bizTypeNe?: number;
  /** The kind of a coupon that is made on the way. */
  couponsType?: number;
  title?: string;
  navigationRightTitle?: string;
  onSelect?: (coupons: ChosenCoupon[]) => void;
  onSuccess?: () => void;
}

const EFFECTS = [
  [CouponEffect.moneyOff, 'fullReductionCoupons'],
  [CouponEffect.discount, 'discountCoupons'],
] as const;

/** Chooses coupons and how many of each, for a rule or for a customer who gets them at once. */
export const SendCoupsScreen = observer(function SendCoupsScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const params: Params = route.params ?? {};
  const { custId, chooseType, couponsType = CouponKind.ordinary } = params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new SendCoupsStore(params.selectCoupons, params));
  const page = useDuoNewbieActivity();
  const isBusy = useRef(false);
  const isDone = useRef(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => !isDone.current && store.isTouched,
  });
  const isForBirthdays = couponsType === CouponKind.birthday;

  function close() {
    isDone.current = true;
    navigation.goBack();
  }

  async function finish() {
    const ended = await withLoading(() => store.findEnded());
    if (!page.valid()) return;
    if (ended.length) {
      const names = ended.map(({ title }) => title);
      const message = saidOf(names, t('disabledOrExpiredPleaseReselect'));
      await asyncConfirmAlert({ message });
      store.remove(ended);
      return;
    }
    if (custId) {
      await withConsent((consent) =>
        withLoading(() => store.send(custId, consent), t('isSending')),
      );
    }
    params.onSelect?.(store.selectItems);
    if (custId) {
      Toast.success(t('sendSuccess'));
      params.onSuccess?.();
    }
    if (page.valid()) close();
  }

  async function confirm() {
    if (isBusy.current) return;
    if (!store.totalNum) return Toast.show(t('leastSelOneCoupon'));
    isBusy.current = true;
    try {
      await finish();
    } catch (error) {
      if (page.valid()) showError(error);
    } finally {
      isBusy.current = false;
    }
  }

  async function takeNew({ id, num }: ChosenCoupon) {
    try {
      await store.takeNew(id, num);
    } catch (error) {
      if (page.valid()) showError(error);
    }
  }

  function add() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.coupons.add, t('noAddCouponsPre'))) {
      return;
    }
    const options = EFFECTS.map(([, title]) => t(title));
    ActionSheet.showActionSheetWithOptions({ options }, (index) => {
      if (index < 0) return;
      const [execType] = EFFECTS[index];
      track('UA_COUPON', { step: '新增券', createEntry: '选择券列表' });
      navigation.navigate('CouponsEditorScreen', {
        store: new CouponsStore({ couponsType, execType }),
        flag: true,
        title: isForBirthdays ? t('addBirthdayCoupon') : undefined,
        callback: takeNew,
      });
    });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        enableBackToHome="ask"
        navigationTitleItem={params.title ?? t('selCoupons')}
        navigationRightItem={params.navigationRightTitle ?? t('addCoupons')}
        onRightClickHandler={add}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          emptyText={t('noMoreCouponsInfo')}
          contentContainerStyle={styles.list}
          ItemSeparatorComponent={Gap}
          renderItem={({ item }) => (
            <Row
              {...{ store, chooseType, coupon: item }}
              countTitle={t(isForBirthdays ? 'inputBirthdayCouponsCount' : 'inputCouponsCount1')}
            />
          )}
        />
        <BillFooterBar confirmTitle={t(custId ? 'giveOutCoupon' : 'confirm')} onConfirm={confirm}>
          <Text style={styles.text}>
            {t('selected')} <Text style={styles.number}>{store.totalNum}</Text>{' '}
            {t('couponsUnit', { num: store.totalNum })}
          </Text>
        </BillFooterBar>
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  store: SendCoupsStore;
  coupon: ChosenCoupon | SendCoupsStore['dataSource'][number];
  chooseType?: number;
  countTitle: string;
}

const Row = observer(function Row({ store, coupon, ...others }: RowProps) {
  return (
    <BasicCouponType
      {...others}
      coupon={coupon}
      num={store.numOf(coupon)}
      onNumChange={(num) => store.setNum(coupon, num)}
    />
  );
});

const Gap = () => <SeparatorLine height={10} transparent />;

function getStyles(theme: Theme) {
  return StyleSheet.create({
    list: { padding: 10 },
    text: { ...texts(theme).name, marginLeft: 16 },
    number: { fontWeight: '600' },
  });
}
