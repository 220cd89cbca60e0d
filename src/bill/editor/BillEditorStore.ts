import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { DateUtl } from '../../core/DateUtl';
import { plus } from '../../core/DecimalMath';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { SaveKey } from '../../core/SaveKey';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsApi } from '../../goods/GoodsApi';
import type { UsedVoucher } from '../paying/vouchers/VerifyCouponsStore';
import { BillLinesStore, type ScanType } from './BillLinesStore';
import type { BillModel } from './BillModel';
import { billDraft, logDraftError } from './billDraft';
import { previousStaff, staffsOf } from './billStaff';
import { exceedsStock } from './exceedsStock';
import type { DraftNotes, LoadedBill } from './LoadedBill';
import { readStyle, renewStyle } from './renewStyle';
import type { SentBill } from './SentBill';
import { SPUItem } from './SPUItem';
import type { StaffItem } from './StaffItem';
import { type StyleMap, toPlainStyles } from './styleMap';

const DRAFT_INTERVAL_MS = 3000;

export type EditorType = 'add' | 'edit' | 'pending';

interface DraftOptions {
  /** A remark alone is worth keeping. */
  allowRemarkOnly?: boolean;
}

/** A bill while it is made, from its opening to the draft that survives the application. */
export abstract class BillEditorStore extends BillLinesStore {
  readonly rootStore = stores;
  /** Names the draft of the bill on this device. */
  abstract readonly realtimeCacheKey: string;

  type: EditorType = 'add';
  favorMoney = 0;
  otherCost = 0;
  rem = '';
  date = DateUtl.dateStr();
  expectDate = DateUtl.dateStr();
  scanType: ScanType = 'add';
  staff?: StaffItem = undefined;
  staffs: StaffItem[] = [];
  shop?: Json = undefined;
  /** Earlier bills that this one settles: their ids joined by "," and what they leave open. */
  verifySaleInfo = { billIds: '', balance: 0 };
  enableBillAgain = true;
  platformCoupons?: UsedVoucher[] = undefined;

  /** The bill as it was loaded to be edited, taken up or copied. */
  originData: BillModel | null = null;
  /** The bill on the server that the next save changes. */
  protected savedBill?: { id: number; ver?: number };
  /** The bill as it went out last, until the server has answered. */
  sent?: SentBill;
  realtimeStorageCacheStr = '';

  private draftTimer?: ReturnType<typeof setInterval>;
  private holder?: object;

  constructor() {
    super();
    makeObservable(this, {
      type: observable,
      favorMoney: observable,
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
      platformCoupons: observableRef,
      originData: observableRef,
      loadEditor: action,
      loadEditorWithStash: action,
      reset: action,
    });
  }

  getHashkey() {
    return stores.userStore.user ? new SaveKey().current : '';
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
    this.date = DateUtl.dateStr();
    const { id, ver, hashKey, isFromCopy, expectDate } = content?.main ?? {};
    const isDraft = !isFromCopy && (content !== originData || !id);
    this.savedBill = id && (isDraft || type === 'edit') ? { id, ver } : undefined;
    // The bill of a draft may have reached the server already: its key keeps it from doing so twice.
    this.hashkey = (isDraft && hashKey) || this.getHashkey();
    this.sent = isDraft ? content?.draftNotes?.sent : undefined;
    if (this.isOrder && expectDate) this.expectDate = DateUtl.dateStr(expectDate);

    const { hashkey } = this;
    const isCurrent = () => this.hashkey === hashkey;
    const staff = this.startsWithPreviousStaff && (await previousStaff().catch(() => undefined));
    const staffs = staff ? [staff] : await staffsOf(content?.main).catch(() => []);
    if (!isCurrent()) return;
    this.setStaffs(staffs);
    if (content) await this.loadContent(content, isDraft || type === 'edit', isCurrent);
    if (this.holder && isCurrent()) this.startTimer();
  }

  /** Adds pieces, scanned ones above all, if the shop still has them. */
  async asyncAddDetailItem(goodsItem: GoodsItem, num = 1, isGift = false) {
    if (!goodsItem.isServGoods) {
      const { hashkey } = this;
      const inventory = await GoodsApi.fetchGoodsInventory([goodsItem.spuID]);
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

  endSession() {
    this.reset();
  }

  /** Makes the editor ready for the next bill. */
  reset() {
    const { enableMultiplePrice, defaultPriceType, enableKPIAverage } = stores.commonStore;
    // The editor stays open for the next bill.
    if (!this.holder) this.removeUpdateObs();
    this.goodsPriceType = enableMultiplePrice ? Number(defaultPriceType) : 1;
    this.hashkey = this.getHashkey();
    this.originData = null;
    this.savedBill = undefined;
    this.sent = undefined;
    this.type = 'add';
    this.SPUDetails.clear();
    this.giftSPUDetails.clear();
    this.unconfirmedSPUDetails.clear();
    this.unconfimedGiftSPUDetails.clear();
    this.discount = 1;
    this.favorMoney = 0;
    this.otherCost = 0;
    this.rem = '';
    this.date = DateUtl.dateStr();
    this.expectDate = DateUtl.dateStr();
    this.scanType = 'add';
    if (enableKPIAverage && !this.isOrder) this.staffs = this.staff ? [this.staff] : [];
    this.verifySaleInfo = { billIds: '', balance: 0 };
    this.enableBillAgain = true;
    this.enableActs = [];
    this.enableTLDActs = [];
    this.enableCountLimitActs = [];
    this.enableBuyXFreeYActs = [];
    this.enableCommonActs = [];
    this.platformCoupons = undefined;
  }

  /** Puts the goods and the other parts of a bill into the editor; a copy is another bill. */
  protected async loadContent(_bill: LoadedBill, _isSameBill: boolean, _isCurrent: () => boolean) {}

  // --- Draft

  abstract formData(): Json;

  /** What the bill needs to go on as it was, though no server hears of it. */
  protected get draftNotes(): DraftNotes {
    return { discount: this.discount, sent: this.sent };
  }

  async cacheFormData(data: Json = this.formData()) {
    const { realtimeCacheKey, originData } = this;
    try {
      const text = this.draftText(data);
      if (text === this.realtimeStorageCacheStr) return;
      this.realtimeStorageCacheStr = text;
      await Promise.all([
        billDraft.saveForm(realtimeCacheKey, JSON.parse(text)),
        originData && billDraft.saveOrigin(realtimeCacheKey, originData),
      ]);
    } catch (error) {
      logDraftError(error);
    }
  }

  private draftText(form: Json) {
    return JSON.stringify({ ...form, draftNotes: this.draftNotes });
  }

  cacheStashData() {
    return billDraft.saveStash(this.realtimeCacheKey, {
      unconfirmedSPUDetails: toPlainStyles(this.unconfirmedSPUDetails),
      unconfimedGiftSPUDetails: toPlainStyles(this.unconfimedGiftSPUDetails),
    });
  }

  loadFormCacheData({ allowRemarkOnly = false }: DraftOptions = {}) {
    return billDraft.loadForm(this.realtimeCacheKey, { allowRemarkOnly });
  }

  loadStashData() {
    return billDraft.loadStash(this.realtimeCacheKey);
  }

  loadOriginData() {
    return billDraft.loadOrigin(this.realtimeCacheKey);
  }

  async loadCacheData(options: DraftOptions = {}) {
    const [stashData, formCacheData, originData] = await Promise.all([
      this.loadStashData(),
      this.loadFormCacheData(options),
      this.loadOriginData(),
    ]);
    return { stashData, formCacheData, originData };
  }

  loadEditorWithStash(stash: Json = {}, giftStash: Json = {}) {
    this.fillStash(this.unconfirmedSPUDetails, stash);
    this.fillStash(this.unconfimedGiftSPUDetails, giftStash);
  }

  startTimer() {
    this.stopTimer();
    this.draftTimer = setInterval(() => {
      this.cacheFormData();
      this.cacheStashData();
    }, DRAFT_INTERVAL_MS);
  }

  stopTimer() {
    clearInterval(this.draftTimer);
  }

  /** The bill is saved: it mustn't be offered again. */
  async forceCleanCache() {
    // Written once more, the same form would come back with the next tick of the timer.
    this.realtimeStorageCacheStr = this.draftText(this.formData());
    await billDraft.remove(this.realtimeCacheKey);
  }

  /** The bill is on the server: the editor is empty, and no draft brings the bill back. */
  async startAfresh() {
    await this.forceCleanCache().catch(logDraftError);
    this.reset();
    this.addUpdateObs();
  }

  // --- Goods that change while they are on the bill

  addUpdateObs() {
    this.removeUpdateObs();
    EventBus.on(EventTypes.SYNC_GOODS, this.dbGoodsUpdateHandler);
  }

  removeUpdateObs() {
    EventBus.off(EventTypes.SYNC_GOODS, this.dbGoodsUpdateHandler);
  }

  dbGoodsUpdateHandler = async ({ spuIds = [] }: { spuIds?: (number | string)[] } = {}) => {
    const ids = spuIds.map(String).filter((id) => this.SPUDetails.has(id));
    const stored = await Promise.all(ids.map(readStyle));
    runInAction(() => {
      for (const [index, id] of ids.entries()) {
        const style = this.SPUDetails.get(id);
        if (!style) continue;
        renewStyle(style, stored[index], (item) => this.getPrice(item));
        if (!style.details.size) this.SPUDetails.delete(id);
      }
    });
  };

  private fillStash(styles: StyleMap, stash: Json) {
    for (const [id, stored] of Object.entries<Json>(stash)) {
      const { goodsItem, price = 0, realPrice = 0, isCollapse, details = {} } = stored;
      const style = new SPUItem(new GoodsItem(goodsItem), price, realPrice);
      style.isCollapse = isCollapse;
      for (const [key, line] of Object.entries<Json>(details)) {
        const { num, price, realPrice } = line;
        const values = { key, num, price, realPrice };
        style.details.set(key, this.newLine(new GoodsItem(line.goodsItem), values));
      }
      styles.set(id, style);
    }
  }

  private setStaffs(staffs: StaffItem[]) {
    runInAction(() => {
      [this.staff] = staffs;
      this.staffs = staffs;
    });
  }

  private get startsWithPreviousStaff() {
    const { enableKPIAverage, userParams } = stores.commonStore;
    return (
      this.isSold &&
      !this.isOrder &&
      this.type !== 'edit' &&
      !this.originData?.main?.ownerId &&
      !enableKPIAverage &&
      userParams.sales_is_record_pre_owner === '1'
    );
  }
}
