/*
 * Reads the customer's coupons, opens the page to choose them and puts the choice on the bill.
 * Tracking hears of a choice just when it differs from the former one.
 */
import { runInAction } from 'mobx';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import type { UsableCoupon, UsedCoupon } from '../../paying/coupons/UsableCoupon';
import type { SaleEditor } from './SaleEditor';

/**
 * Makes a text that doesn't depend on the order of choosing: coupons with mineId 7 and 3 give
 * "3,7" either way. coupId steps in where mineId is missing.
 */
const keysOf = (coupons: readonly UsedCoupon[]) =>
  coupons
    .map(({ mineId, coupId }) => String(mineId ?? coupId ?? ''))
    .sort()
    .join();

/** Lets the customer's coupons be chosen for the bill. */
export async function onSelectCoupons({
  store,
  navigation,
}: Pick<SaleEditor, 'store' | 'navigation'>) {
  try {
    await withLoading(() => store.promotions.readCoupons());
  } catch (error) {
    showError(error);
    return;
  }
  if (!store.customer || !navigation.isFocused()) return;
  store.tracking.trackSaleFeatureOpen('coupon', 'select');
  const { optiCoup, usableCoups } = store.customer;
  navigation.navigate('CouponsSelectScreen', {
    store,
    coups: { optiCoup, usableCoups, usedCoup: store.promotions.usedCoups },
    onSelectedHandler(coupons: UsableCoupon[]) {
      // Taken before the assignment below, which would otherwise leave nothing to compare with.
      const former = keysOf(store.promotions.usedCoups);
      runInAction(() => {
        store.promotions.usedCoups = coupons;
      });
      if (keysOf(coupons) === former) return;
      store.tracking.setSaleCouponSource(coupons.length ? 'manual' : 'none');
      store.tracking.trackSaleFeatureApply('coupon', coupons.length ? 'select' : 'cancel');
    },
  });
}
