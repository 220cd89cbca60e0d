import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { captureSession } from '../../core/loading/captureSession';
import { DateUtl } from '../../core/numbers/DateUtl';
import { minus, plus, times } from '../../core/numbers/DecimalMath';
import { mayChooseOperator } from '../../core/rights/mayChooseOperator';
import { newHashKey } from '../../core/saving/newHashKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { GoodsItem } from '../../db/GoodsItem';
import { GIFT_LINE } from '../giftLine';
import { letOffLeft, type SizeMoney } from '../letOffLeft';
import type { SaleForm } from '../saleForm';
import type { BillDetailItem } from './BillDetailItem';
import { BillLinesStore, type ScanType } from './BillLinesStore';
import type { BillModel } from './BillModel';
import { type BillDraft, billDraft, type DraftOptions, logDraftError } from './billDraft';
import { previousStaff, staffsOf } from './billStaff';
import { decimalsThen } from './decimalsThen';
import { EntryPages } from './EntryPages';
import { exceedsStock } from './exceedsStock';
import type { DraftNotes, LoadedBill } from './LoadedBill';
import { readStyle, renewStyle } from './renewStyle';
import { contentOf, pieceKey, piecesOf, type SentBill } from './SentBill';
import type { SettledBills } from './SettledBills';
import { SPUItem } from './SPUItem';
import type { StaffItem } from './StaffItem';
import type { PlainStyle, PlainStyles } from './styleMap';
import { type StyleMap, toPlainStyles } from './styleMap';

const DRAFT_INTERVAL_MS = 3000;

export type EditorType = 'add' | 'edit' | 'pending';

type ChangedBill = Pick<BillModel, 'main' | 'pendId'>;

/** Names the saved or suspended bill that an editor changes; nothing for a new one. */
export function changedBillOf({ main, pendId }: ChangedBill, type: EditorType) {
  if (type === 'edit') return String(main.id);
  return type === 'pending' ? `pending${pendId ?? main.id}` : undefined;
}

/** A bill while it is made, from its opening to the draft that survives the application. */
export abstract class BillEditorStore extends BillLinesStore {
  readonly rootStore = stores;
  /** Tells the kind of bill in the keys of drafts. */
  protected abstract readonly draftKind: string;

  type: EditorType = 'add';
  /** It was left unfinished, and isn't saved yet. */
  isResumed = false;
  /** What was let off, and how many pieces of which lines there were then, at which price. */
  private letOff = { money: 0, pieces: new Map<BillDetailItem, { num: number; price: number }>() };
  otherCost = 0;
  rem = '';
  date = DateUtl.dateStr();
  /** The day on which it was begun: any other `date` was chosen on purpose. */
  proposedDate = this.date;
  expectDate = DateUtl.dateStr();
  scanType: ScanType = 'add';
  staff?: StaffItem = undefined;
  staffs: StaffItem[] = [];
  /** The shop at the other end. */
  shop?: { id: number; name: string; unitId?: number } = undefined;
  verifySaleInfo: SettledBills = { billIds: '', balance: 0 };
  enableBillAgain = true;

  /** The bill as it was loaded to be edited, taken up or copied. */
  originData: BillModel | null = null;
  /** The bill that this one was copied from. */
  copyOf?: number;
  /** The bill on the server that the next save changes. */
  savedBill?: { id: number; ver?: number };
  /** The bill as it went out last, until the server has answered. */
  sent?: SentBill;
  /** The draft that was written last of this bill. */
  writtenDraft = '';
  /** Names the bill that is being changed, as `changedBillOf` does. */
  changedBill?: string;
  /** Set by the editor: shows the saved bill as others have left it, with what was typed over it. */
  renew?: () => Promise<unknown>;
  /** What a saved bill said when it was opened. */
  private openedContent?: string;

  /** Where something is entered for it that it doesn't have yet. */
  readonly entryPages = new EntryPages();

  private draftTimer?: ReturnType<typeof setInterval>;
  private holder?: object;

  constructor() {
    super();
    makeObservable<this, 'letOff'>(this, {
      type: observable,
      isResumed: observable,
      letOff: observableRef,
      favorMoney: computed,
      isLetOffGone: computed,
      otherCost: observable,
      rem: observable,
      date: observable,
      expectDate: observable,
      scanType: observable,
      staff: observableRef,
      staffs: observableRef,
      shop: observableRef,
      verifySaleInfo: observableRef,
      enableBillAgain: observable,
      originData: observableRef,
      loadEditor: action,
      restorePicked: action,
      keepAdded: action,
      reset: action,
    });
  }

  /**
   * What is let off. Goods that only get another price change nothing of it, and those put back count at their last one, or
   * at the former where that was less.
   */
  get favorMoney() {
    const { money, pieces: then } = this.letOff;
    if (!money) return 0;
    const moneyOf = (pieces: typeof then) =>
      [...pieces].map(([line, { num, price }]): SizeMoney => {
        const former = then.get(line)?.price ?? price;
        return [line.goodsItem.key, times(num, Math.min(former, line.roundRealPrice))];
      });
    return this.toPrice(letOffLeft(money, moneyOf(then), moneyOf(this.pieces)));
  }

  set favorMoney(money: number) {
    this.letOff = { money, pieces: this.pieces };
  }

  private get pieces() {
    return new Map(
      this.detailItems.map((line) => [line, { num: line.num, price: line.roundRealPrice }]),
    );
  }

  /** Nothing is left of what was let off. */
  get isLetOffGone() {
    return this.letOff.money > 0 && !this.favorMoney;
  }

  getHashkey() {
    return stores.userStore.user ? newHashKey() : '';
  }

  /** An editor screen works on the bill: from its loading on drafts are written. */
  lock(holder: object) {
    this.holder = holder;
  }

  /** Answers whether the bill was still this screen's: another one may have taken it over. */
  unlock(holder: object) {
    if (this.holder !== holder) return false;
    this.holder = undefined;
    this.stopTimer();
    return true;
  }

  /**
   * Opens the editor for a new bill or with a loaded one. `content` is what goes into it: the loaded
   * bill itself, or the draft of what was changed of it.
   */
  async loadEditor(
    originData: BillModel | null | undefined,
    type: EditorType = 'add',
    content: LoadedBill | null | undefined = originData,
  ) {
    this.stopTimer();
    this.originData = originData ?? null;
    this.type = type;
    this.changedBill = originData ? changedBillOf(originData, type) : undefined;
    this.openedContent = undefined;
    this.writtenDraft = '';
    this.proposeToday();
    const { id, ver, hashKey, isFromCopy, expectDate } = content?.main ?? {};
    const isDraft = !isFromCopy && (content !== originData || !id);
    this.savedBill = id && (isDraft || type === 'edit') ? { id, ver } : undefined;
    this.copyOf = content?.main?.copyOf;
    // The bill of a draft may have reached the server already: its key keeps it from doing so twice.
    this.hashkey = (isDraft && hashKey) || this.getHashkey();
    this.sent = isDraft ? content?.draftNotes?.sent : undefined;
    if (this.isOrder && expectDate) this.expectDate = DateUtl.dateStr(expectDate);

    const { hashkey } = this;
    const isCurrent = () => this.hashkey === hashkey;
    await this.proposeStaff(content?.main);
    if (!isCurrent()) return;
    if (content) await this.loadContent(content, isDraft || type !== 'add', isCurrent);
    if (!isCurrent()) return;
    if (this.changedBill && content === originData) this.openedContent = this.content;
    if (this.holder) this.startTimer();
  }

  /** Adds pieces, scanned ones above all, if the shop still has them. */
  async asyncAddDetailItem(goodsItem: GoodsItem, num = 1, isGift = false) {
    if (!goodsItem.isServGoods) {
      const { hashkey } = this;
      const inventory = await this.stockOfStyles([goodsItem.spuID]);
      if (this.hashkey !== hashkey) return;
      // Goods that the shop never had aren't in the answer.
      const stockNum = inventory[goodsItem.key]?.stockNum ?? goodsItem.stockNum ?? 0;
      goodsItem.stockNum = stockNum;
      if (exceedsStock(this, { goodsItem, stockNum, change: num })) {
        throw new Error(t('stockNumNotEnough'));
      }
    }
    await this.addDetailItem(goodsItem, num, isGift);
  }

  protected override mayTakeOne(goodsItem: GoodsItem) {
    const { key, stockNum } = goodsItem;
    const lines = [this.unconfirmedDetails.get(key), this.unconfirmedGiftDetails.get(key)];
    const picked = plus(0, ...lines.map((line) => line?.num ?? 0));
    return !exceedsStock(this, { goodsItem, stockNum, picked, change: 1 });
  }

  /** A saved bill has as many as it was saved with, whatever the shop reckons with by now. */
  protected override get decimals() {
    const saved = this.type === 'edit' && this.originData;
    if (!saved) return super.decimals;
    const { main, details } = saved;
    return decimalsThen(super.decimals, [main.totalMoney, ...details.map(({ money }) => money)]);
  }

  endSession() {
    this.reset();
  }

  /** Makes the editor ready for the next bill. */
  reset() {
    this.entryPages.end();
    const { sellingPriceType, enableKPIAverage } = stores.commonStore;
    // The editor stays open for the next bill.
    if (this.holder) this.startTimer();
    else this.stopFollowingGoods();
    this.goodsPriceType = sellingPriceType;
    this.hashkey = this.getHashkey();
    this.originData = null;
    this.changedBill = undefined;
    this.openedContent = undefined;
    this.writtenDraft = '';
    this.savedBill = undefined;
    this.copyOf = undefined;
    this.sent = undefined;
    this.type = 'add';
    this.isResumed = false;
    this.SPUDetails.clear();
    this.giftSPUDetails.clear();
    this.unconfirmedSPUDetails.clear();
    this.unconfirmedGiftSPUDetails.clear();
    this.ownDiscount = 1;
    this.typedDiscount = undefined;
    this.favorMoney = 0;
    this.otherCost = 0;
    this.rem = '';
    this.proposeToday();
    this.expectDate = DateUtl.dateStr();
    this.scanType = 'add';
    if (enableKPIAverage && !this.isOrder) this.staffs = this.staff ? [this.staff] : [];
    this.verifySaleInfo = { billIds: '', balance: 0 };
    this.enableBillAgain = true;
    // Whoever sold this one has nothing to do with the next.
    this.proposeStaff();
  }

  /** Puts the goods and the other parts of a bill into the editor; a copy is another bill. */
  protected async loadContent(_bill: LoadedBill, _isSameBill: boolean, _isCurrent: () => boolean) {}

  private proposeToday() {
    this.date = DateUtl.dateStr();
    this.proposedDate = this.date;
  }

  /** Whether there is anything on the bill. */
  get hasContent() {
    const { SPUDetails, giftSPUDetails, shop } = this;
    return Boolean(SPUDetails.size || giftSPUDetails.size || this.isFilling || shop);
  }

  /** Whether goods are ticked that aren't on the bill yet. */
  get isPicking() {
    return this.unconfirmedSPUDetails.size + this.unconfirmedGiftSPUDetails.size > 0;
  }

  /** Whether goods are ticked, or anything else is entered, that isn't on the bill yet. */
  get isFilling() {
    return this.isPicking || this.entryPages.hasEntries;
  }

  /** A saved bill stands as it was opened: whoever leaves it loses nothing. */
  get isUnchanged() {
    return Boolean(this.openedContent) && !this.isFilling && this.openedContent === this.content;
  }

  private get content() {
    const { main, details, ...form } = this.formData();
    const remarks = details.map(({ rem }) => rem);
    return JSON.stringify([contentOf({ ...form, main, details }), main.rem, remarks]);
  }

  // --- Draft

  /** Each person has drafts of his own in each shop: one of every new bill, and of every changed one. */
  get realtimeCacheKey() {
    return this.draftKey(this.changedBill ?? `new-${this.hashkey}`);
  }

  private draftKey(bill: string) {
    const { unitId, shopId, userId } = stores.commonStore;
    return [this.draftKind, unitId, shopId, userId, bill].join('-');
  }

  abstract formData(): SaleForm;

  /** What the bill needs to go on as it was, though no server hears of it. */
  protected get draftNotes(): DraftNotes {
    return { discount: this.discount, sent: this.sent, proposedDate: this.proposedDate };
  }

  /** What stands here, to be made once more as another bill. */
  get asAnother(): LoadedBill {
    const { main, pendId, pendVer, ...form } = this.formData();
    const { id, ver, hashKey, ...head } = main;
    const { sent, payment, ...draftNotes } = this.draftNotes;
    return JSON.parse(JSON.stringify({ ...form, main: head, draftNotes }));
  }

  async cacheFormData(data: object = this.formData()) {
    const { realtimeCacheKey, originData } = this;
    try {
      const text = JSON.stringify({ ...data, draftNotes: this.draftNotes });
      if (text === this.writtenDraft) return;
      this.writtenDraft = text;
      await Promise.all([
        billDraft.saveFormText(realtimeCacheKey, text),
        originData && billDraft.saveOrigin(realtimeCacheKey, originData),
      ]);
    } catch (error) {
      logDraftError(error);
    }
  }

  keepPicked() {
    return billDraft.saveStash(this.realtimeCacheKey, {
      unconfirmedSPUDetails: toPlainStyles(this.unconfirmedSPUDetails),
      unconfimedGiftSPUDetails: toPlainStyles(this.unconfirmedGiftSPUDetails),
      pages: this.entryPages.drafts,
    });
  }

  /** Writes the bill down as it stands, if anything of it could be lost. */
  async keepDraft() {
    const isWritten = Boolean(this.writtenDraft);
    if (!isWritten && (!this.hasContent || this.isUnchanged)) return;
    await this.writeDraft();
  }

  /** What came onto the bill from beside it mustn't lie there too: both parts are written together. */
  protected writeDraft() {
    return Promise.all([this.cacheFormData(), this.keepPicked()]);
  }

  /** The draft as it lies on the device now; empty where the bill was finished or given up. */
  loadDraftText() {
    return billDraft.loadText(this.realtimeCacheKey);
  }

  /** What the user left of a saved bill's changes, or else of new bills, the latest first. */
  async loadDrafts(changedBill?: string, options?: DraftOptions): Promise<BillDraft[]> {
    const shared = await this.adoptSharedDraft();
    const keys = changedBill
      ? [this.draftKey(changedBill)]
      : await billDraft.keys(this.draftKey('new-'));
    const drafts = await Promise.all(keys.map((key) => billDraft.load(key, options)));
    if (shared && !changedBill) {
      const { billNo } = shared.originData?.main ?? {};
      drafts.push({ ...shared, question: t('changesOfBillFound', { billNo }) });
    }
    return drafts.filter(
      ({ formCacheData, stashData }) => formCacheData || Object.keys(stashData).length,
    );
  }

  /** The bills that went out and were never answered, whatever each of them began as. */
  async loadSentDrafts(): Promise<BillDraft[]> {
    const keys = await billDraft.keys(this.draftKey(''));
    const drafts = await Promise.all(keys.map((key) => billDraft.load(key)));
    return drafts.filter(({ formCacheData }) => formCacheData?.draftNotes?.sent);
  }

  async loadCacheData(options?: DraftOptions): Promise<BillDraft> {
    const [draft = { stashData: {} }] = await this.loadDrafts(this.changedBill, options);
    return draft;
  }

  async loadFormCacheData(options?: DraftOptions) {
    return (await this.loadCacheData(options)).formCacheData;
  }

  /**
   * A shop used to have one draft for all bills of a kind, whoever made them. It is the user's now, under
   * his name. Changes of a saved bill are given back: from now on they come with that bill.
   */
  private async adoptSharedDraft() {
    const { unitId, shopId } = stores.commonStore;
    const key = [this.draftKind, unitId, shopId].join('-');
    const draft = await billDraft.load(key);
    const { hashKey, formCacheData, stashData, originData } = draft;
    if (!formCacheData && !Object.keys(stashData).length) return undefined;
    const { main = { hashKey }, ...form }: Partial<LoadedBill> = formCacheData ?? {};
    const type =
      main.id && main.id === originData?.main.id ? 'edit' : form.pendId ? 'pending' : undefined;
    const changedBill = originData && type && changedBillOf(originData, type);
    const { ownerId, ownerIds, ...rest } = main;
    const own = this.draftKey(changedBill ?? `new-${hashKey}`);
    await Promise.all([
      billDraft.saveForm(own, { ...form, main: changedBill ? main : rest }),
      billDraft.saveStash(own, stashData),
      originData && billDraft.saveOrigin(own, originData),
    ]);
    await billDraft.remove(key);
    return changedBill && draft;
  }

  restorePicked(stash: PlainStyles = {}, giftStash: PlainStyles = {}) {
    this.fillStash(this.unconfirmedSPUDetails, stash);
    this.fillStash(this.unconfirmedGiftSPUDetails, giftStash);
  }

  startTimer() {
    this.stopTimer();
    const isSameSession = captureSession();
    this.draftTimer = setInterval(() => {
      if (isSameSession()) this.keepDraft();
    }, DRAFT_INTERVAL_MS);
  }

  stopTimer() {
    clearInterval(this.draftTimer);
  }

  /** The bill is saved, or given up: it mustn't be offered again. */
  async dropDraft() {
    this.stopTimer();
    await billDraft.remove(this.realtimeCacheKey);
  }

  /** The bill is on the server: the editor is empty, and no draft brings the bill back. */
  async startAfresh() {
    await this.dropDraft().catch(logDraftError);
    this.reset();
    this.followGoods();
  }

  /** The bill that was being changed is no more: what stands here becomes a new one. Gives what to say. */
  async goOnAsNew() {
    await billDraft.remove(this.realtimeCacheKey);
    runInAction(() => {
      this.originData = null;
      this.changedBill = undefined;
      this.openedContent = undefined;
      this.savedBill = undefined;
      this.sent = undefined;
      this.type = 'add';
      this.isResumed = false;
      this.hashkey = this.getHashkey();
      this.proposeToday();
    });
    // A colleague who made the former one can't be named by everybody.
    if (!mayChooseOperator(false)) await this.proposeStaff();
    return t('billIsNewNow');
  }

  /** The saved bill has sold the other goods: only those that came since are for the next one. Without any, all are meant. */
  async keepAdded() {
    if (!this.sent) return false;
    const sold = piecesOf(this.sent.content);
    const lines = [...this.details.values(), ...this.giftDetails.values()].map((line) => {
      const { num, isGift, goodsItem } = line;
      const key = pieceKey(goodsItem.key, num, isGift ? GIFT_LINE : 0);
      const former = sold.get(key) ?? 0;
      // The same goods can have several lines, each at a price of its own.
      const left = Math.abs(former) < Math.abs(num) ? minus(num, former) : 0;
      sold.set(key, minus(former, minus(num, left)));
      return { line, left };
    });
    if (!lines.some(({ left }) => left)) return false;
    for (const { line, left } of lines) {
      if (left) line.num = left;
      else this.deleteDetailItem(line.key, line.isGift);
    }
    this.rem = '';
    this.otherCost = 0;
    return true;
  }

  // --- Goods that change while they are on the bill

  followGoods() {
    this.stopFollowingGoods();
    EventBus.on(EventTypes.SYNC_GOODS, this.renewGoods);
  }

  stopFollowingGoods() {
    EventBus.off(EventTypes.SYNC_GOODS, this.renewGoods);
  }

  renewGoods = async ({ spuIds = [] }: { spuIds?: (number | string)[] } = {}) => {
    const picked = [this.unconfirmedSPUDetails, this.unconfirmedGiftSPUDetails];
    const all = [this.SPUDetails, ...picked];
    const ids = spuIds.map(String).filter((id) => all.some((styles) => styles.has(id)));
    const stored = await Promise.all(ids.map(readStyle));
    const renew = () => {
      for (const [index, id] of ids.entries()) {
        for (const styles of all) {
          const style = styles.get(id);
          if (!style) continue;
          renewStyle(style, stored[index]);
          style.price = this.getPrice(style.goodsItem);
          if (!style.details.size) styles.delete(id);
        }
      }
    };
    runInAction(() => this.followPrices(renew));
  };

  /** What is only picked costs what it costs now, until somebody prices it. */
  protected followPrices(renew: () => void) {
    const usual = this.unConfirmDetailsItems.filter(
      (line) => !line.isTyped && line.realPrice === this.usualPriceOf(line),
    );
    renew();
    for (const line of usual) {
      line.price = this.getPrice(line.goodsItem);
      line.realPrice = this.usualPriceOf(line);
    }
  }

  private usualPriceOf({ goodsItem, price, num }: BillDetailItem) {
    return this.realPriceOf(goodsItem, price, num < 0);
  }

  private fillStash(styles: StyleMap, stash: PlainStyles) {
    for (const [id, stored] of Object.entries(stash)) styles.set(id, this.styleFrom(stored));
  }

  /** A style that `toPlainStyles` has written down. */
  styleFrom({ goodsItem, price = 0, realPrice = 0, isCollapse, details = {} }: PlainStyle) {
    const style = new SPUItem(new GoodsItem(goodsItem), price, realPrice);
    style.isCollapse = isCollapse;
    for (const [key, line] of Object.entries(details)) {
      const { num, price, realPrice, typedPrice, isPriced = false } = line;
      const values = { key, num, price, realPrice, typedPrice, isPriced };
      style.details.set(key, this.newLine(new GoodsItem(line.goodsItem), values));
    }
    return style;
  }

  setStaffs(staffs: StaffItem[]) {
    runInAction(() => {
      [this.staff] = staffs;
      this.staffs = staffs;
    });
  }

  /** A loaded bill, or what was left of one, says who sells it. */
  private async proposeStaff(main?: LoadedBill['main']) {
    const { hashkey } = this;
    const previous =
      !main?.ownerId &&
      this.startsWithPreviousStaff &&
      (await previousStaff().catch(() => undefined));
    const isNew = this.type !== 'edit';
    const staffs = previous ? [previous] : await staffsOf(main, isNew).catch(() => []);
    if (this.hashkey === hashkey) this.setStaffs(staffs);
  }

  private get startsWithPreviousStaff() {
    const { enableKPIAverage, userParams } = stores.commonStore;
    return (
      this.isSold &&
      !this.isOrder &&
      this.type !== 'edit' &&
      !enableKPIAverage &&
      userParams.sales_is_record_pre_owner === '1' &&
      // Who may choose nobody any more would sell for a colleague from now on.
      mayChooseOperator(false)
    );
  }
}
