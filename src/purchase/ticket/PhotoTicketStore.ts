import { makeAutoObservable, runInAction } from 'mobx';
import { NewestRequest } from '../../core/NewestRequest';
import { fieldTexts, SharedRecord } from '../../core/SharedRecord';
import { GoodsPictures } from '../../goods/editor/images/GoodsPictures';
import { saveTicket, sendTicket } from './saveTicket';
import { type AlbumTicket, TicketApiSvc, TicketFlag } from './TicketApiSvc';
import type { TicketSupplier } from './TicketSupplier';

type TicketForm = Partial<Pick<AlbumTicket, 'id' | 'ver' | 'suppId'>> &
  Pick<AlbumTicket, 'rem' | 'docId' | 'flag'>;

const formOf = ({ id, ver, rem = '', suppId, docId, flag }: AlbumTicket): TicketForm => ({
  id,
  ver,
  rem,
  suppId,
  docId,
  flag,
});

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
  private readonly record = new SharedRecord<TicketForm, unknown>({
    what: 'photo ticket',
    send: sendTicket,
    readAnew: async () => formOf(await this.read()),
    textOf: fieldTexts(
      { rem: 'remark' },
      { suppId: 'provider', docId: 'photoTicket', flag: 'storage_compelete' },
    ),
  });

  constructor(readonly id?: number) {
    makeAutoObservable<PhotoTicketStore, 'loads' | 'record'>(this, {
      pictures: false,
      id: false,
      loads: false,
      record: false,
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

  private async read() {
    return (await TicketApiSvc.fetchReceiptDetail({ id: this.id, wrapper: true })).data;
  }

  load() {
    if (!this.id) return;
    return this.loads.apply(this.read(), (data) => {
      const { docId, rem = '', flag, suppId, vxCaption, vxDocCaptions } = data;
      this.ticket = data;
      this.record.opened(formOf(data));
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
      id: ticket?.id,
      ver: ticket?.ver,
      rem,
      docId: this.pictures.form.docId ?? '',
      // Whoever may not know the supplier leaves him as he is.
      suppId: supp?.id,
      flag: flag ? TicketFlag.stored : TicketFlag.open,
    };
    await saveTicket(this.record.save(form));
    runInAction(() => {
      this.cachDetailData = content;
    });
  }

  close() {
    this.loads.drop();
    this.pictures.disposeGoodsImageUploads();
  }
}
