import { withLoading } from '../../components/popup/withLoading';
import { ownedNavigation } from '../../duo/ownedNavigation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { DistributionBill } from './DistributionBill';
import { distBillDetailStore } from './distBillDetailStore';

type Navigation = ScreenProps['navigation'];

/** What its sender has changed of a bill that is in stock is shown before anything else. */
export function openDistribution(
  navigation: Navigation,
  bill: DistributionBill,
  { isWr, isWrPreview = false }: { isWr: boolean; isWrPreview?: boolean },
) {
  const name = bill.changedFlag ? 'WrStockInDetailsScreen' : 'ChainDistBillDetailScreen';
  navigation.navigate(name, { bill, isWr, isWrPreview });
}

/** Without a look at its goods, unless something has to be decided on. */
export async function stockIn(navigation: Navigation, bill: DistributionBill, isWr: boolean) {
  if (bill.changedFlag) return openDistribution(navigation, bill, { isWr });
  const owned = ownedNavigation(navigation);
  const store = distBillDetailStore(bill, { isWr });
  await withLoading(() => store.loadDistBillDetail());
  const now = { ...bill, ...store.main };
  // Another phone may have taken it in since the list was read.
  const isToBeSeen = now.changedFlag || store.isDone || store.undecidedCodes.length;
  if (isToBeSeen) openDistribution(owned, now, { isWr });
  else owned.navigate('ChainPurchaseScreen', store.stockInParams);
}
