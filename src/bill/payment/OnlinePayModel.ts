import { t } from '../../core/texts/i18n';
import { moneyInWords } from '../../core/texts/moneyText';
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
    return t('onlineMoneyHasCome', { money: moneyInWords(this.value) });
  }
}
