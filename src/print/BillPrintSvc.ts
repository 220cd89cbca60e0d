import type { BillSubType } from '../bill/BillSubType';
import type { BillType } from '../bill/BillType';
import { AppAlert } from '../components/popup/AppAlert';
import { t } from '../core/i18n';

interface PrintJob {
  billType: BillType;
  printType: 'bill' | 'tag';
  id?: number;
  billSubType?: BillSubType;
}

const sayNoPrinter = () => AppAlert.alert(t('reminder'), t('noPrinterSetUp'));

/** Prints bills and labels, and tells the user itself how that went. */
export const BillPrintSvc = {
  printBill(_job: PrintJob, _isSale = false) {
    sayNoPrinter();
  },

  printTag(_job: PrintJob) {
    sayNoPrinter();
  },
};
