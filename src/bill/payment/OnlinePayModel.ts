import type { BillSubType } from '../BillSubType';
import type { BillType } from '../BillType';

/** The part of a saved bill that is still to be paid online. */
export class OnlinePayModel {
  billId = 0;
  containOnlinePay = false;
  value = 0;
  billType?: BillType = undefined;
  billSubType?: BillSubType | BillType = undefined;

  /** Spoken when the money has come. */
  get successMsg() {
    return `在线支付成功收款${this.value}元`;
  }
}
