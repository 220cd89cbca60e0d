import { makeAutoObservable } from 'mobx';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { NewestRequest } from '../../core/NewestRequest';
import { type AlbumTicket, TicketApiSvc } from './TicketApiSvc';

/** One photographed ticket to look at. */
export class PhotosDetailStore {
  receiptDetails?: AlbumTicket = undefined;
  private readonly loads = new NewestRequest();

  constructor(readonly id: number) {
    makeAutoObservable<PhotosDetailStore, 'loads'>(this, { id: false, loads: false });
  }

  /** Its pictures in full size. */
  get dataScourse() {
    return getUrlFromAllByHeight.originDocURLs(this.receiptDetails?.docId);
  }

  load() {
    const read = TicketApiSvc.fetchReceiptDetail({ id: this.id, wrapper: true });
    return this.loads.apply(read, ({ data }) => {
      this.receiptDetails = data;
    });
  }
}
