import { makeAutoObservable, runInAction } from 'mobx';
import { NewestRequest } from '../../core/NewestRequest';
import { SaveKey } from '../../core/SaveKey';
import { GoodsPictures } from '../../goods/editor/images/GoodsPictures';
import { saveTicket } from './saveTicket';
import { type AlbumTicket, TicketApiSvc, TicketFlag } from './TicketApiSvc';
import type { TicketSupplier } from './TicketSupplier';

/** A photographed ticket of up to nine pictures, new or to be changed. */
export class PhotoTicketStore {
  readonly pictures = new GoodsPictures();
  rem = '';
  /** The goods are in stock. */
  flag = false;
  supp?: TicketSupplier = undefined;
  /** What is changed, once it is loaded. */
  private ticket?: AlbumTicket = undefined;
  /** The form as it was loaded or saved. */
  private cachDetailData = '';

  private readonly loads = new NewestRequest();
  private readonly saveKey = new SaveKey(() => (this.id ? undefined : 'photo ticket'));

  constructor(readonly id?: number) {
    makeAutoObservable<PhotoTicketStore, 'loads' | 'saveKey'>(this, {
      pictures: false,
      id: false,
      loads: false,
      saveKey: false,
    });
    this.cachDetailData = this.content;
  }

  /** Nothing is saved over a ticket that wasn't loaded. */
  get isReady() {
    return !this.id || Boolean(this.ticket);
  }

  private get content() {
    const { pictures, rem, flag, supp } = this;
    const docIds = pictures.photos.map(({ docId, key }) => docId || key);
    return JSON.stringify([docIds, rem, flag, supp?.id ?? 0]);
  }

  get hasChanges() {
    return this.isReady && this.content !== this.cachDetailData;
  }

  load() {
    if (!this.id) return;
    const read = TicketApiSvc.fetchReceiptDetail({ id: this.id, wrapper: true });
    return this.loads.apply(read, ({ data }) => {
      const { docId, rem = '', flag, suppId, vxCaption, vxDocCaptions } = data;
      this.ticket = data;
      const noVideo = { videoId: '', videoUrl: '', coverUrl: '' };
      this.pictures.load({ docId, vxDocCaptions, ...noVideo });
      this.rem = rem;
      this.flag = flag === TicketFlag.stored;
      this.supp = suppId ? { id: suppId, name: vxCaption?.suppId ?? '' } : undefined;
      this.cachDetailData = this.content;
    });
  }

  setRemark(text: string) {
    this.rem = text;
  }

  setStored(isStored: boolean) {
    this.flag = isStored;
  }

  setSupplier(supp: TicketSupplier) {
    this.supp = supp;
  }

  async save() {
    const { ticket, rem, flag, supp, content } = this;
    const form = {
      // Whoever may not know the supplier leaves him as he is.
      ...{ rem, suppId: supp?.id, docId: this.pictures.form.docId },
      flag: flag ? TicketFlag.stored : TicketFlag.open,
    };
    await saveTicket(this.saveKey, (savedId) => ({
      ...form,
      // After a lost answer the record has a version that nobody here knows.
      ...(savedId ? { id: savedId } : { id: ticket?.id, ver: ticket?.ver }),
    }));
    runInAction(() => {
      this.cachDetailData = content;
    });
  }

  close() {
    this.loads.drop();
    this.pictures.disposeGoodsImageUploads();
  }
}
