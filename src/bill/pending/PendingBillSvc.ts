import type { Json } from '../../core/Json';
import { stores } from '../../core/stores';
import { RequestSvc } from '../../net/RequestSvc';
import type { BillType } from '../BillType';
import { BillModel } from '../editor/BillModel';

export interface PendingBill {
  id: number;
  billNo: string;
  compId: number;
  createdDate: string;
  totalNum: number;
  totalMoney: number;
  rem?: string;
  vxCaption?: Json;
}

/** Bills that were put aside. */
export const PendingBillSvc = {
  async list(billType: BillType, searchToken: string, custId?: number): Promise<PendingBill[]> {
    const { data } = await RequestSvc.startRequest({
      apiKey: 'vx-trade-pendBill-findPendSimpleBill',
      pageSize: 0,
      wrapper: true,
      jsonParam: {
        billType,
        shopId: stores.commonStore.shopId,
        flag: 1,
        ...(custId && { compId: custId }),
        ...(searchToken && { searchToken }),
      },
    });
    return data?.rows ?? [];
  },

  /** The bill as an editor takes it up. */
  async load(id: number) {
    const { data } = await RequestSvc.startRequest({
      apiKey: 'vx-rofa-getBillFull',
      wrapper: true,
      jsonParam: { id, isPend: 1 },
    });
    const bill = new BillModel(data.main);
    bill.applyDetail(data);
    return bill;
  },

  remove: (id: number) =>
    RequestSvc.startRequest({ apiKey: 'vx-rofa-deletePendBill', jsonParam: { id } }),
};
