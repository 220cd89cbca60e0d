import type { TextKey } from '../../core/texts/i18n';
import type { BillResult } from '../editor/BillResult';
import type { ElectronicTicket } from './ElectronicTicketSvc';

export interface BillInfoItem {
  title: string;
  value: string;
  /** What somebody has to do now, such as to give change. */
  isMain?: boolean;
}

export interface BillSuccessDataSource {
  totalItems: BillInfoItem[];
  keyItems: BillInfoItem[];
  items: BillInfoItem[];
}

/** What a success page says about the saved document and offers next. It never changes. */
export class BillSuccessStore {
  title = '';
  isReturn = false;
  isOrder = false;
  showPrint = true;
  /** Offers labels for the goods of the document. */
  enablePrintTag = false;
  /** The editor in which the next document of this kind is made. */
  billingScreen = '';
  enableBillAgain = true;
  /** Without it nothing has changed yet: the page that the user returns to hears of it. */
  nextStep?: { title: TextKey; tell: () => void } = undefined;
  dataSource: BillSuccessDataSource = { totalItems: [], keyItems: [], items: [] };

  constructor(readonly data: BillResult) {}

  /** Runs before the page goes back to `billingScreen`. */
  willGoBackToBillingHandler?(routeParams: object): void;
  loadElectronQRCode?(): Promise<ElectronicTicket>;
}
