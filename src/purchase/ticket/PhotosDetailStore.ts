import { makeAutoObservable } from 'mobx';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { asSeen } from '../../core/saving/asSeen';
import type { SeenRecord } from '../../core/saving/SaveKeys';
import { saveTicket } from './saveTicket';
import { type AlbumTicket, TicketApiSvc } from './TicketApiSvc';

/** One photographed ticket to look at. */
export class PhotosDetailStore {
  receiptDetails?: AlbumTicket = undefined;
  private readonly loads = new NewestRequest();

  constructor(readonly id: number) {
    makeAutoObservable<PhotosDetailStore, 'loads'>(this, { id: false, loads: false });
  }

  /** Its pictures in full size. */
  get dataSource() {
    return getUrlFromAllByHeight.originDocURLs(this.receiptDetails?.docId);
  }

  get seen() {
    return { id: this.id, ver: this.receiptDetails?.ver };
  }

  /** The list hears of it also where the answer is lost. */
  async remove(seen: SeenRecord) {
    const send = () => TicketApiSvc.deleteReceipt({ jsonParam: seen });
    await saveTicket(asSeen(send, () => this.load()));
  }

  load() {
    const read = TicketApiSvc.fetchReceiptDetail({ id: this.id, wrapper: true });
    return this.loads.apply(read, ({ data }) => {
      this.receiptDetails = data;
    });
  }
}
