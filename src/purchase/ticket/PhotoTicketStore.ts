import { makeAutoObservable, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { GoodsPictures } from '../../goods/editor/images/GoodsPictures';
import { saveTicket, sendTicket } from './saveTicket';
import { type AlbumTicket, TicketApiSvc, TicketFlag } from './TicketApiSvc';
import type { TicketSupplier } from './TicketSupplier';

type TicketForm = Partial<Pick<AlbumTicket, 'id' | 'ver' | 'suppId' | 'totalNum' | 'totalMoney'>> &
  Pick<AlbumTicket, 'rem' | 'docId' | 'flag'>;

const formOf = (ticket: AlbumTicket): TicketForm => {
  const { id, ver, rem = '', suppId, docId, flag, totalNum, totalMoney } = ticket;
  return { id, ver, rem, suppId, docId, flag, totalNum, totalMoney };
};

/** A photographed ticket of up to nine pictures, new or to be changed. */
export class PhotoTicketStore {
  readonly pictures = new GoodsPictures();
  rem = '';
  /** The goods are in stock. */
  flag = false;
  supp?: TicketSupplier = undefined;
  purchaseNumber = '';
  purchaseMoney = '';
  /** What is changed, once it is loaded. */
  private ticket?: AlbumTicket = undefined;
  /** The form as it was loaded or saved. */
  private cashDetailData = '';

  private readonly loads = new NewestRequest();
  private readonly record = new SharedRecord<TicketForm, unknown>({
    what: 'photo ticket',
    send: sendTicket,
    readAnew: async () => formOf(await this.read()),
    textOf: fieldTexts(
      { rem: 'remark', totalNum: 'purchaseNumber', totalMoney: 'purchaseAmount' },
      { suppId: 'provider', docId: 'photoTicket', flag: 'storage_complete' },
    ),
  });

  constructor(readonly id?: number) {
    makeAutoObservable<PhotoTicketStore, 'loads' | 'record'>(this, {
      pictures: false,
      id: false,
      loads: false,
      record: false,
    });
    this.cashDetailData = this.content;
  }

  /** Nothing is saved over a ticket that wasn't loaded. */
  get isReady() {
    return !this.id || Boolean(this.ticket);
  }

  private get content() {
    const { pictures, rem, flag, supp, purchaseNumber, purchaseMoney } = this;
    const docIds = pictures.photos.map(({ docId, key }) => docId || key);
    const totals = [purchaseNumber, purchaseMoney].map(Number);
    return JSON.stringify([docIds, rem, flag, supp?.id ?? 0, totals]);
  }

  get hasChanges() {
    return this.isReady && this.content !== this.cashDetailData;
  }

  private async read() {
    return (await TicketApiSvc.fetchReceiptDetail({ id: this.id, wrapper: true })).data;
  }

  load() {
    if (!this.id) return;
    return this.loads.apply(this.read(), (data) => {
      const { docId, rem = '', flag, suppId, vxCaption, vxDocCaptions } = data;
      const { totalNum, totalMoney } = data;
      this.ticket = data;
      this.record.opened(formOf(data));
      const noVideo = { videoId: '', videoUrl: '', coverUrl: '' };
      this.pictures.load({ docId, vxDocCaptions, ...noVideo });
      this.rem = rem;
      this.flag = flag === TicketFlag.stored;
      this.purchaseNumber = String(totalNum || '');
      this.purchaseMoney = String(totalMoney || '');
      this.supp = suppId ? { id: suppId, name: vxCaption?.suppId ?? '' } : undefined;
      this.cashDetailData = this.content;
    });
  }

  setRemark(text: string) {
    this.rem = text;
  }

  setStored(isStored: boolean) {
    this.flag = isStored;
  }

  update(key: 'purchaseNumber' | 'purchaseMoney', value: string) {
    this[key] = value;
  }

  setSupplier(supp: TicketSupplier) {
    this.supp = supp;
  }

  async save() {
    const { ticket, rem, flag, supp, content, purchaseNumber, purchaseMoney } = this;
    const form = {
      id: ticket?.id,
      ver: ticket?.ver,
      rem,
      docId: this.pictures.form.docId ?? '',
      // Whoever may not know the supplier leaves him as he is.
      suppId: supp?.id,
      flag: flag ? TicketFlag.stored : TicketFlag.open,
      ...(ticket && {
        totalNum: Number(purchaseNumber),
        // Who may not see it leaves it as it is.
        ...(ticket.totalMoney !== undefined && { totalMoney: Number(purchaseMoney) }),
      }),
    };
    await saveTicket(this.record.save(form));
    runInAction(() => {
      this.cashDetailData = content;
    });
  }

  close() {
    this.loads.drop();
    this.pictures.disposeGoodsImageUploads();
  }
}
