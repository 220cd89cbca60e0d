import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { readingRights } from '../../core/rights/readingRights';
import { stores } from '../../core/stores';
import { BillType } from '../BillType';
import { BillHistoryStore } from './BillHistoryStore';
import { isBillNo } from './isBillNo';

const KINDS = [
  { billType: BillType.SALE, rights: readingRights.sale, page: 'SaleBillDetailsV2Screen' },
  { billType: BillType.PURCHASE, rights: readingRights.purchase, page: 'PurchaseDetailsScreen' },
] as const;

/** Where the bill is shown whose number a scanned receipt says; nothing for any other code. */
export async function billPageOf(code: string) {
  const searchToken = code.trim();
  // Before somebody has logged in there are no bills.
  if (!isBillNo(searchToken) || !stores.commonStore?.shopId) return undefined;
  for (const { billType, rights, page } of KINDS) {
    if (!rights.some(PermissionSvc.hasPermission)) continue;
    const list = new BillHistoryStore(billType);
    list.onSearchChange({ searchToken });
    const jsonParam = list.requestParams();
    const { data } = await list.executeRequest({
      wrapper: true,
      pageNo: 1,
      pageSize: 1,
      jsonParam,
    });
    const [bill] = data?.rows ?? [];
    if (bill?.billNo === list.searchBillNo) return { name: page, params: { billId: bill.id } };
  }
  return undefined;
}
