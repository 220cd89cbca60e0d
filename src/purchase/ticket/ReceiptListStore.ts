import type { ListParams } from '../../components/list/ListBaseStore';
import { CustomerApiSvc } from '../../customer/CustomerApiSvc';
import { ETicketStore, type TicketFields } from './ETicketStore';

/** Suppliers' receipts alone, which can be confirmed all at once. */
export class ReceiptListStore extends ETicketStore {
  constructor(private readonly fields: TicketFields = 'business') {
    super();
  }

  override formData(): ListParams {
    return { ...this.filterForm(this.fields), ignoreTicketAlbum: 1 };
  }

  batchConfirm() {
    return CustomerApiSvc.ticketBatchConfirm();
  }
}
