import { makeAutoObservable, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { SaveKey } from '../../core/saving/SaveKey';
import { UploadSvc } from '../../net/UploadSvc';
import { saveTicket, sendTicket } from './saveTicket';
import { TicketApiSvc, TicketFlag, type TicketTotals } from './TicketApiSvc';
import type { TicketSupplier } from './TicketSupplier';

/** A new ticket of one photo, with the totals that stand on it. */
export class ETicketEditStore {
  docId = '';
  supp?: TicketSupplier = undefined;
  purchaseNumber = '';
  purchaseMoney = '';
  rem = '';
  /** The goods are in stock. */
  isStored = false;
  isSaved = false;

  private readonly saveKey = new SaveKey('ticket');
  private readonly photos = new NewestRequest();
  private isClosed = false;

  constructor() {
    makeAutoObservable<ETicketEditStore, 'saveKey' | 'photos'>(this, {
      saveKey: false,
      photos: false,
    });
  }

  get hasChanges() {
    const { docId, supp, purchaseNumber, purchaseMoney, rem, isStored } = this;
    const isFilled = docId || supp || purchaseNumber || purchaseMoney || rem || isStored;
    return !this.isSaved && Boolean(isFilled);
  }

  update(key: 'purchaseNumber' | 'purchaseMoney', value: string) {
    this[key] = value;
  }

  setSupplier(supp: TicketSupplier) {
    this.supp = supp;
  }

  setStored(isStored: boolean) {
    this.isStored = isStored;
  }

  setRemark(text: string) {
    this.rem = text;
  }

  /** Puts a photo in the place of the former one; it can be saved once it is uploaded. */
  async onImageChange(path: string) {
    const docId = await UploadSvc.uploadPicture(path);
    if (!docId) throw new Error('upload failed');
    this.photos.drop();
    runInAction(() => {
      this.docId = docId;
    });
  }

  /** What the photo on screen comes to; nothing where none can be read, or another one came. */
  async parseTicket(): Promise<TicketTotals | undefined> {
    if (this.isClosed) return;
    const jsonParam = { bizDocId: this.docId };
    return this.photos.run(async () => {
      const { totalNum, totalMoney } =
        (await TicketApiSvc.parseTicketLite({ jsonParam })).data ?? {};
      return Number(totalNum) || Number(totalMoney) ? { totalNum, totalMoney } : undefined;
    });
  }

  takeOver({ totalNum, totalMoney }: TicketTotals) {
    if (Number(totalNum)) this.purchaseNumber = String(totalNum);
    if (Number(totalMoney)) this.purchaseMoney = String(totalMoney);
  }

  async fetchSaveReceipt() {
    const { docId, supp, rem, isStored } = this;
    const totalNum = this.purchaseNumber.trim();
    const totalMoney = this.purchaseMoney.trim();
    const flag = isStored ? TicketFlag.stored : TicketFlag.open;
    const form = { docId, rem, suppId: supp?.id, totalNum, totalMoney, flag };
    await saveTicket(this.saveKey.save((hashKey, id) => sendTicket({ ...form, id }, hashKey)));
    runInAction(() => {
      this.isSaved = true;
    });
  }

  /** The form is left: nobody is asked about its photo any more. */
  close() {
    this.isClosed = true;
    this.photos.drop();
  }
}
