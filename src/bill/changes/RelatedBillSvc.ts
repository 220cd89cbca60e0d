import type { ListParams } from '../../components/list/ListBaseStore';
import { operation, type Rows } from '../../net/operation';

/** A bill that belongs to another one, as a row of a list. */
export interface RelatedBill {
  id: number;
  /** The bill that a tap opens, where it isn't the row's own. */
  relBillId?: number;
  typeId?: number;
  /** Which other kind of bill it is. */
  kind?: string;
  billNo: string;
  proDate: string;
  totalNum: number;
  salesNum?: number;
  backNum?: number;
  totalMoney: number;
  vxCaption?: { compId?: string; shopId?: string };
}

const list = (apiKey: string) => {
  const send = operation<Rows<RelatedBill>>(apiKey);
  return (params: ListParams) => send(params);
};

export const RelatedBillSvc = {
  /** The bills that settled the debt of a sale. */
  settlements: list('vx-rofa-findVerifyBills'),
  /** The sales of an order from the online mall. */
  salesOfMallOrder: list('vx-rofa-findMallBillSales'),
  /** The purchases that delivered an order. */
  purchasesOfOrder: list('vx-rofa-findPurOrderBills'),
};
