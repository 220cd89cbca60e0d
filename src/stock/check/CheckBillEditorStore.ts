import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { BillType } from '../../bill/BillType';
import type { SaveReply } from '../../bill/editor/BillApiSvc';
import type { BillDetailItem } from '../../bill/editor/BillDetailItem';
import type { BillDraft, DraftOptions } from '../../bill/editor/billDraft';
import { CoreBillEditorStore } from '../../bill/editor/CoreBillEditorStore';
import type { LoadedBill } from '../../bill/editor/LoadedBill';
import type { SPUItem } from '../../bill/editor/SPUItem';
import { goodsKeyOf } from '../../bill/editor/styleMap';
import { hidesStock } from '../../bill/hidesStock';
import type { SaleForm, SaleFormLine } from '../../bill/saleForm';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsApi } from '../../goods/GoodsApi';
import { CheckApi } from './CheckApi';
import { CheckPlanOptions, type CheckScope, PlanState, planStateName } from './checkPlans';
import { incompleteLines } from './incompleteLines';
import { startQuickCheck } from './startQuickCheck';

declare module '../../core/stores' {
  interface Stores {
    checkEditorStore: CheckBillEditorStore;
  }
}

interface CountedLine extends SaleFormLine {
  /** What the books said. */
  stockNum?: number;
  countedThen?: 1;
}

interface CountForm extends SaleForm {
  details: CountedLine[];
  planId: number;
}

/** The plan for which goods are counted. */
export interface CountedPlan {
  id: number;
  billNo: string;
  scope: CheckScope;
  movedSpuIds?: number[];
  clearsUncounted?: boolean;
}

interface CheckedSku {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  /** Not every server says it. */
  num?: number;
}

export const HIDDEN = '**';
const UNKNOWN = '--';

/** What the shop should have, or how far the count is from it, for those who may know. */
export const stockText = (num: number | undefined, isHidden: boolean) =>
  isHidden ? HIDDEN : (num ?? UNKNOWN);

/** In which order the lists are asked, and by what of the goods. */
const SCOPES = [
  ['suppIds', 'suppId'],
  ['classIds', 'classId'],
  ['brandIds', 'brandId'],
  ['seasonIds', 'seasonId'],
] as const;

const ANY_GOODS: CheckScope = { suppIds: [], classIds: [], brandIds: [], seasonIds: [] };

async function readPlan(id: unknown) {
  const { data } = await CheckApi.fetchCheckPlanDetail({ jsonParam: { id }, pageSize: 1 });
  return data.main;
}

const planState = async (id: unknown): Promise<number> => (await readPlan(id)).flag;

/** The bill on which somebody counts goods for a plan. */
export class CheckBillEditorStore extends CoreBillEditorStore {
  readonly billType = BillType.CHECK;
  readonly priceType = 'purchase';
  protected readonly draftKind = 'Check';

  planId?: number = undefined;
  planNo = '';
  scope: CheckScope = ANY_GOODS;
  /** These belong to the plan though the scope no longer says so. */
  private movedSpuIds: readonly number[] = [];
  /** What nobody counts for the plan is set to 0 when it is processed. */
  clearsUncounted = false;
  /** What the saved bills of the plan have counted; nothing while it isn't known. */
  checkedBillSpuDetails?: CheckedSku[] = undefined;

  /** What the shop has, by style, colour and size; styles without an answer aren't known. */
  private readonly stock = observable.map<string, number>();
  private readonly knownStyles = observable.set<string>();
  /** What the shop had when a line was counted, where that has changed since; by line key. */
  private readonly countedWith = observable.map<string, { num: number; stockNum: number }>();
  private stockReading?: Promise<void>;
  /** Of which counts the user has said whether they were made before; by line key. */
  private readonly decided = new Map<string, number>();
  /** What saved counts should have said from the start; by line key. */
  private readonly correctedThen = observable.map<string, number>();
  /** Counts of ended plans that the user was asked about; by the keys of their bills. */
  private readonly offered = new Set<string>();

  constructor() {
    super();
    makeObservable<CheckBillEditorStore, 'counted'>(this, {
      counted: computed,
      planId: observable,
      scope: observableRef,
      checkedBillSpuDetails: observableRef,
      openPlan: action,
      decideChanged: action,
      countElsewhere: action,
    });
  }

  override get showInv() {
    return hidesStock();
  }

  /** From now on goods are counted for this plan. */
  openPlan(plan: CountedPlan) {
    if (this.planId !== plan.id) this.checkedBillSpuDetails = undefined;
    this.planId = plan.id;
    this.planNo = plan.billNo;
    this.scope = plan.scope;
    this.movedSpuIds = plan.movedSpuIds ?? [];
    this.clearsUncounted = plan.clearsUncounted ?? false;
  }

  override get enableNegativeGoods() {
    return stores.commonStore.businessParams.inv_check_allownegative === '1';
  }

  async loadCheckedBill() {
    const { planId } = this;
    const { data } = await CheckApi.loadCheckedSkus({ jsonParam: { planId } });
    runInAction(() => {
      if (planId === this.planId) this.checkedBillSpuDetails = data.rows ?? [];
    });
  }

  private get counted() {
    const skus = this.checkedBillSpuDetails ?? [];
    return new Map(skus.map((sku) => [goodsKeyOf(sku), sku.num]));
  }

  /**
   * Lines whose goods others have counted today as well, with what is left of these pieces. Those of another day are named
   * where fewer were found: the others may lie elsewhere.
   */
  async findCountedElsewhere(): Promise<[BillDetailItem, number][]> {
    const { data } = await CheckApi.loadCheckedSkus({ jsonParam: { planId: this.planId } });
    const others = new Map((data.others ?? []).map((sku) => [goodsKeyOf(sku), sku]));
    return this.detailItems.flatMap((line) => {
      const { num = 0, isEarlier } = others.get(line.goodsItem.key) ?? {};
      if (isEarlier && (this.differenceOf(line) ?? 0) >= 0) return [];
      const isNew = line.originData?.num !== line.num && this.decided.get(line.key) !== line.num;
      return num && isNew ? [[line, num]] : [];
    });
  }

  /** The user has said whether these pieces are others, which come on top, or the same. */
  countElsewhere(found: [BillDetailItem, number][], areOthers: boolean) {
    for (const [line, num] of found) {
      if (areOthers) line.num = plus(line.num, num);
      this.decided.set(line.key, line.num);
    }
  }

  /** Saved counts whose new number may be that of then, or of now: pieces have moved in between. */
  findUnclear() {
    return this.detailItems.filter(
      ({ key, num, originData }) =>
        originData?.hasMoved && originData.num !== num && this.decided.get(key) !== num,
    );
  }

  decideChanged(lines: BillDetailItem[], wasWrong: boolean) {
    for (const { key, num } of lines) {
      this.decided.set(key, num);
      if (wasWrong) this.correctedThen.set(key, num);
    }
  }

  private isOfThen({ key, num, originData }: BillDetailItem) {
    return originData?.num === num || this.correctedThen.get(key) === num;
  }

  countedOf(goodsKey: string) {
    return this.counted.get(goodsKey);
  }

  // --- Goods

  private isInPlan(goodsItem: GoodsItem) {
    if (this.movedSpuIds.includes(Number(goodsItem.spuID))) return true;
    return SCOPES.every(([scope, field]) => {
      const ids = this.scope[scope];
      return !ids.length || ids.includes(String(goodsItem[field] || 0));
    });
  }

  override addDetailItem(goodsItem: GoodsItem, num = 1): void | Promise<void> {
    if (!this.isInPlan(goodsItem)) throw new Error(t('thisDressCodeNotInPlan'));
    return super.addDetailItem(goodsItem, num);
  }

  /** A count isn't limited by the stock, and doesn't wait for it. */
  override async asyncAddDetailItem(goodsItem: GoodsItem, num = 1) {
    await this.addDetailItem(goodsItem, num);
  }

  /** None found is a count too. */
  protected override isWorthAdding() {
    return true;
  }

  // --- Stock, which is read beside the counting

  /** Reads the stock of the styles that came onto the bill since; what can't be read stays unknown. */
  loadStock() {
    this.stockReading ??= this.readStock().finally(() => {
      this.stockReading = undefined;
    });
    return this.stockReading;
  }

  private async readStock() {
    try {
      for (;;) {
        const spuIds = [...this.SPUDetails.keys()].filter((id) => !this.knownStyles.has(id));
        if (!spuIds.length) return;
        const inventory = await GoodsApi.fetchGoodsInventory(spuIds);
        runInAction(() => {
          for (const [key, sku] of Object.entries(inventory)) {
            if (sku) this.stock.set(key, sku.stockNum);
          }
          for (const id of spuIds) this.knownStyles.add(id);
        });
      }
    } catch {
      // The next piece asks again.
    }
  }

  /**
   * Something was sold or bought meanwhile: the pieces had been counted before, and aren't missing or too
   * many by that. Of a style whose stock somebody has corrected nothing is missing any more.
   */
  renewStock(correctedStyle?: number | string) {
    runInAction(() => {
      for (const line of this.detailItems) {
        const { key, num, goodsItem } = line;
        const spuId = String(goodsItem.spuID);
        const stockNum = this.stockOf(line);
        if (spuId === String(correctedStyle)) this.countedWith.delete(key);
        else if (stockNum !== undefined && this.knownStyles.has(spuId)) {
          this.countedWith.set(key, { num, stockNum });
        }
      }
      for (const line of this.unConfirmDetailsItems) {
        const isCorrected = String(line.goodsItem.spuID) === String(correctedStyle);
        if (isCorrected) line.updateGoods({ stockNum: undefined });
      }
      this.knownStyles.clear();
    });
    return this.loadStock();
  }

  /** Pieces that were sold while goods were picked had been counted, and aren't too many by that. */
  override saveDetailItem(line: BillDetailItem) {
    super.saveDetailItem(line);
    const { key, goodsItem } = line;
    const { stockNum } = goodsItem;
    const num = this.SPUDetails.get(String(goodsItem.spuID))?.details.get(key)?.num;
    if (num === undefined || stockNum === undefined) return;
    if (this.countedWith.get(key)?.num !== num) this.countedWith.set(key, { num, stockNum });
  }

  /** What the count of a line is compared with: a line that stays as it was keeps what there was then. */
  stockOf(line: BillDetailItem): number | undefined {
    const { key, goodsItem, num, originData } = line;
    const before = this.countedWith.get(key);
    if (originData?.stockNum !== undefined && this.isOfThen(line)) return originData.stockNum;
    if (before?.num === num) return before.stockNum;
    const isKnown = this.stock.has(goodsItem.key) || this.knownStyles.has(String(goodsItem.spuID));
    return isKnown ? (this.stock.get(goodsItem.key) ?? 0) : undefined;
  }

  differenceOf(line: BillDetailItem) {
    const stockNum = this.stockOf(line);
    return stockNum === undefined ? undefined : this.toPrice(minus(line.num, stockNum));
  }

  /** The stock and the difference of a style, as far as those of all its lines are known. */
  figuresOf({ detailItems, totalNum }: SPUItem) {
    const nums = detailItems.map((line) => this.stockOf(line));
    if (nums.includes(undefined)) return {};
    const stockNum = plus(0, ...(nums as number[]));
    return { stockNum, diffNum: this.toPrice(minus(totalNum, stockNum)) };
  }

  // --- Saving

  override detailItem(line: BillDetailItem): CountedLine {
    return {
      ...super.detailItem(line),
      stockNum: this.stockOf(line),
      ...(this.correctedThen.get(line.key) === line.num && { countedThen: 1 }),
    };
  }

  private isOfPlan = ({ formCacheData: form }: BillDraft) =>
    !form || Number(form.planId) === this.planId;

  override async loadSentDrafts() {
    return (await super.loadSentDrafts()).filter(this.isOfPlan);
  }

  /**
   * The plan for a count of what is at hand. Where the last one got no answer it is that one's again, which
   * shows whether the count has arrived.
   */
  async beginQuickCheck() {
    for (const { formCacheData } of await super.loadSentDrafts()) {
      // Without its plan a count can only wait.
      const plan = await readPlan(formCacheData?.planId).catch(() => undefined);
      const isQuick = plan?.checkType === CheckPlanOptions.byDressCode;
      if (isQuick && plan.flag === PlanState.open) return { val: plan.id, billNo: plan.billNo };
    }
    return startQuickCheck();
  }

  /**
   * What was counted for another plan waits until that is opened. If that takes no counts any more, a plan
   * for whatever is at hand does.
   */
  override async loadDrafts(changedBill?: string, options?: DraftOptions) {
    const drafts = await super.loadDrafts(changedBill, options);
    const own = drafts.filter(this.isOfPlan);
    const takesAny = Object.values(this.scope).every((ids) => !ids.length);
    if (own.length || changedBill || !takesAny) return own;
    for (const draft of drafts) {
      const { planId, planNo: billNo, details = [] } = draft.formCacheData ?? {};
      if (this.offered.has(String(draft.hashKey))) continue;
      const state = await planState(planId).catch(() => PlanState.open);
      if (state === PlanState.open) continue;
      this.offered.add(String(draft.hashKey));
      const words = { billNo, state: t(planStateName(state)), count: details.length };
      return [{ ...draft, question: t('countOfEndedPlan', words) }];
    }
    return [];
  }

  /** A plan that was processed or cancelled meanwhile takes no counts: they get a new one. */
  override async goOnAsNew() {
    if ((await planState(this.planId)) === PlanState.open) return super.goOnAsNew();
    const { val: id, billNo } = await startQuickCheck();
    this.openPlan({ id, billNo, scope: ANY_GOODS });
    await super.goOnAsNew();
    return t('countIsInNewPlan', { billNo });
  }

  override formData() {
    const { planId, planNo } = this;
    return { ...super.formData(), planId, planNo };
  }

  protected override async finalForm() {
    const form = this.formData();
    if (!form.planId) throw new Error(t('checkWithoutPlan'));
    const { isClothesIndustry } = stores.commonStore;
    const message = incompleteLines(form.details, { mode: this.mode, isClothesIndustry });
    if (message) throw new Error(message);
    return form;
  }

  protected override send({ main, details, planId }: CountForm) {
    const { unitId, shopId } = stores.commonStore;
    const { hashKey, id, ver, rem, ownerId: deliver } = main;
    const billDetails = details.map((line) => ({
      tenantSpuId: line.tenantSpuId,
      colorId: line.colorId,
      sizeId: line.sizeId,
      commitNum: line.num,
      beforeNum: line.stockNum,
      countedThen: line.countedThen,
      rem: line.rem,
      unit: line.unit,
      spuCode: line.spuCode,
    }));
    return CheckApi.saveCheckBill({
      jsonParam: {
        hashKey,
        id,
        ver,
        planId,
        invId: shopId,
        unitId,
        shopId,
        deliver,
        rem,
        billDetails,
      },
    });
  }

  override updateList() {
    EventBus.emit(EventTypes.SYNC_CHECK_PLAN_LIST);
  }

  override billResult(response?: { data?: Partial<SaveReply> }) {
    const differences = this.detailItems.map((line) => this.differenceOf(line));
    const isKnown = !differences.includes(undefined);
    const hasDifference = differences.some((num) => num);
    const state = hasDifference ? t('hasProfitLoss') : isKnown ? t('noProfitLoss') : UNKNOWN;
    return Object.assign(super.billResult(response), {
      planId: this.planId,
      billDesc: t(this.clearsUncounted ? 'allCheck' : 'partialCheck'),
      billStatus: this.showInv ? HIDDEN : state,
    });
  }

  // --- Loading

  protected override async loadContent(
    bill: LoadedBill,
    isSameBill: boolean,
    isCurrent: () => boolean,
  ) {
    await super.loadContent(bill, isSameBill, isCurrent);
    if (!isCurrent()) return;
    runInAction(() => {
      for (const { key, goodsItem } of this.detailItems) {
        if (!this.isInPlan(goodsItem)) this.deleteDetailItem(key);
      }
    });
  }

  override reset() {
    super.reset();
    this.stock.clear();
    this.knownStyles.clear();
    this.countedWith.clear();
    this.decided.clear();
    this.correctedThen.clear();
  }

  override endSession() {
    super.endSession();
    this.planId = undefined;
    this.planNo = '';
    this.scope = ANY_GOODS;
    this.movedSpuIds = [];
    this.clearsUncounted = false;
    this.checkedBillSpuDetails = undefined;
  }
}
