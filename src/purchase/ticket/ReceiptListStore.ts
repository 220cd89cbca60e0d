import type { ListParams } from '../../components/list/ListBaseStore';
import { ETicketStore, type TicketFields } from './ETicketStore';

/** Suppliers' receipts alone. */
export class ReceiptListStore extends ETicketStore {
  constructor(private readonly fields: TicketFields = 'business') {
    super();
  }

  override formData(): ListParams {
    return { ...this.filterForm(this.fields), ignoreTicketAlbum: 1 };
  }
}
