import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { Receipt } from './TicketApiSvc';

interface Pages {
  navigate(name: string, params?: object): void;
}

/** Opens what the supplier has changed of goods that came in, from where they are taken in anew. */
export function seeCorrection(pages: Pages, bill: NonNullable<Receipt['main']['toTakeInAnew']>) {
  if (!PermissionSvc.hasPermissionAndShowMessage(Features.purchase.chainSaleGoods)) return;
  pages.navigate('WrStockInDetailsScreen', { bill, isWr: Boolean(bill.isWr) });
}
