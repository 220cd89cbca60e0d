import { stores } from '../../core/stores';
import { operation, type Rows } from '../../net/operation';
import { BillType } from '../BillType';
import type { BillFullRecord } from '../details/BillFullRecord';
import { BillModel } from '../editor/BillModel';

export interface PendingBill {
  id: number;
  ver?: number;
  billNo: string;
  compId: number;
  createdDate: string;
  totalNum: number;
  /** Missing where the user may not see what goods cost. */
  totalMoney?: number;
  rem?: string;
  vxCaption?: Record<string, string>;
}

const sales = operation<Rows<PendingBill>>('vx-trade-pendBill-findPendSimpleBill');
// A server that has no such list refuses, instead of answering with sales.
const purchases = operation<Rows<PendingBill>>('vx-trade-pendBill-findPendPurchaseBill');
const load = operation<BillFullRecord>('vx-rofa-getBillFull');
const remove = operation('vx-rofa-deletePendBill');

/** Bills that were put aside. */
export const PendingBillSvc = {
  async list(billType: BillType, searchToken: string, custId?: number): Promise<PendingBill[]> {
    const list = billType === BillType.PURCHASE ? purchases : sales;
    const { data } = await list({
      pageSize: 0,
      wrapper: true,
      jsonParam: {
        shopId: stores.commonStore.shopId,
        flag: 1,
        ...(custId && { compId: custId }),
        ...(searchToken && { searchToken }),
      },
    });
    return data?.rows ?? [];
  },

  async count(billType: BillType) {
    return (await PendingBillSvc.list(billType, '')).length;
  },

  /** The bill as an editor takes it up. */
  async load(id: number) {
    const { data } = await load({ wrapper: true, jsonParam: { id, isPend: 1 } });
    const bill = new BillModel(data.main);
    bill.applyDetail(data);
    return bill;
  },

  remove: ({ id, ver }: Pick<PendingBill, 'id' | 'ver'>) => remove({ jsonParam: { id, ver } }),
};
