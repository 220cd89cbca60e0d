import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import type { ChosenGoods } from '../../goods/goodsWithIds';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CouponGoodsRange } from './Coupon';
import { CouponsStore } from './CouponsStore';
import { couponAction } from './couponAction';
import { couponFieldText } from './couponFieldText';
import type { CouponFormRow } from './couponSections';
import { stopCoupons } from './stopCoupons';

interface Params {
  store?: CouponsStore;
  couponId?: number;
  /** Goes on to the editor with a copy as soon as the coupon is there. */
  isCopy?: boolean;
  /** The page was opened from the care for customers, who get the coupon. */
  isFormCustomerOpeDetail?: boolean;
  /** Called after the coupon was stopped. */
  handler?: () => void;
}

/** One kind of coupon to read. It is never changed: one copies it, stops it or adds goods to it. */
export const CouponsDetails = observer(function CouponsDetails(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { couponId, isCopy, isFormCustomerOpeDetail, handler } = route.params;
  const [store] = useState(
    () => route.params.store ?? new CouponsStore({ couponsId: Number(couponId) }),
  );
  const page = useDuoNewbieActivity();
  const { coupon } = store;

  function copy() {
    track('UA_COUPON', { step: '新增券', createEntry: '复制' });
    navigation.replace('CouponsEditorScreen', { store: store.copy() });
  }

  const { unread } = useReading(async () => {
    await store.fetchCouponsDetails();
    if (isCopy && page.valid()) copy();
  });

  useEffect(() => {
    const renew = () => store.fetchCouponsDetails().catch(showError);
    // Its terms may be others, or more customers have it.
    const events = [EventTypes.COUPONS_CHANGED, EventTypes.COUPONS_TIMECARDS_REFRESH];
    return EventBus.on(events, renew);
  }, [store]);

  async function stop() {
    if (!coupon || !(await stopCoupons([coupon]))) return;
    handler?.();
    if (page.valid()) navigation.goBack();
  }

  function addGoods() {
    const own = store.couponsDetail.goods.map(({ spuId }) => spuId);
    navigation.navigate('CommonGoodsSelectionScreen', {
      enableClassMulti: true,
      selectedSpuIds: own,
      thisConflictSpuIds: own,
      async submitNewlyGoodsFun(goods: ChosenGoods[]) {
        const spuList = goods.map(({ tenantSpuId, name }) => ({
          spuId: Number(tenantSpuId),
          spuName: name,
        }));
        await withLoading(() => store.addGoodsForCoupon(spuList), t('isSaving'));
        Toast.success(t('saveSuccess'));
        EventBus.emit(EventTypes.COUPONS_CHANGED);
      },
    });
  }

  function open({ key }: CouponFormRow) {
    if (key === 'shopIds') {
      const { shopIds } = store.couponsDetail;
      navigation.navigate('MultiShopChooseScreen', { chooseList: shopIds, readOnly: true });
    } else if (key === 'goods') {
      const params = { actId: store.couponsId, actType: coupon?.actType, spuIds: [] };
      navigation.navigate('ActGoodsListScreen', params);
    } else {
      navigation.navigate('CouponsCustAnalyzeScreen', { couponId: store.couponsId });
    }
  }

  const { goodsType, shopIds } = store.couponsDetail;
  const leadsOn: Record<string, boolean> = {
    shopIds: shopIds.length > 0,
    goods: goodsType === CouponGoodsRange.part,
    vips: true,
  };
  const action = coupon && !isCopy ? couponAction(coupon, isFormCustomerOpeDetail) : undefined;
  const deeds = { copy, stop, addGoods };

  function renderRow(row: CouponFormRow): React.ReactNode {
    const chosen = row.options?.find(
      ({ value }) => value === store.couponsDetail[row.key as never],
    );
    const value = row.options ? chosen && t(chosen.title) : couponFieldText(store, row.key);
    return [
      <FormEditorCell
        key={row.key}
        title={t(row.title)}
        value={value || '—'}
        readOnly={!leadsOn[row.key]}
        onPress={leadsOn[row.key] ? () => open(row) : undefined}
        showSeparator
      />,
      ...(chosen?.rows ?? []).map(renderRow),
    ];
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={coupon?.title || t('couponsDetails')}
        navigationRightItem={action && t(action.title)}
        onRightClickHandler={action && (() => deeds[action.deed]())}
      />
      {coupon ? null : unread}
      {coupon && !isCopy ? (
        <DuoContentSafeAreaView>
          <ScrollView contentContainerStyle={styles.sections}>
            {store.content.map((section) => (
              <View key={section[0].key}>{section.map(renderRow)}</View>
            ))}
          </ScrollView>
        </DuoContentSafeAreaView>
      ) : null}
    </Page>
  );
});

const styles = StyleSheet.create({
  sections: { gap: 10, paddingBottom: 24 },
});
