import { computed, makeObservable, observable, runInAction, toJS } from 'mobx';
import { AppLogger } from '../../core/AppLogger';
import { DateUtl } from '../../core/DateUtl';
import { minus } from '../../core/DecimalMath';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { listed } from '../../core/punctuation';
import { RoleParamKeys } from '../../core/RoleParamKeys';
import { stores } from '../../core/stores';
import type { KZError } from '../../net/KZError';
import type { ServerResponse } from '../../net/NetClient';
import { NetErrorType } from '../../net/NetErrorType';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { BillSubType } from '../BillSubType';
import { BillApiSvc, type SaveReply } from '../editor/BillApiSvc';
import type { BillModel } from '../editor/BillModel';
import { notePreviousStaff } from '../editor/billStaff';
import { findWrongReturns } from '../editor/findWrongReturns';
import type { DraftNotes, LoadedBill } from '../editor/LoadedBill';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import type { SaleFormPayWay } from '../saleForm';
import { PRICE_HAS_CHANGED } from '../saveRefusals';
import { autoFavorMoney, favorKind, parseFavorConfig } from './autoFavor';
import {
  assertComplete,
  loadSpecialGoods,
  orderSpecials,
  SCORE_GOODS,
  scoreSpecials,
} from './buildSaleForm';
import { SaleCustomerStore } from './SaleCustomerStore';
import { saleSums } from './saleSums';

declare module '../../core/stores' {
  interface Stores {
    saleEditorStore: SaleEditorStore;
  }
}

/** The sale or sale order that is being made, from its opening to the saved bill. */
export class SaleEditorStore extends SaleCustomerStore {
  giveCoupons = false;
  giveBilledCash = true;
  /** The cashier takes goods back past the allowed days. */
  backExpireDaysAffirm = false;
  isTotalSumDetailViewVisible = false;

  private newestTrial = 0;

  constructor() {
    super();
    makeObservable(this, {
      giveCoupons: observable,
      giveBilledCash: observable,
      backExpireDaysAffirm: observable,
      isTotalSumDetailViewVisible: observable,
      totalSumDetailItems: computed,
    });
  }

  protected get draftKind(): string {
    return this.isOrder ? 'SaleOrder' : 'Sale';
  }

  override get minDiscount() {
    return Number(stores.commonStore.roleParams[RoleParamKeys.SALES_MIN_DISCOUNT]) || 0;
  }

  override get enableGift() {
    return stores.commonStore.hasPermission(Features.sale.addGift);
  }

  override get showInv() {
    return stores.commonStore.roleParams[RoleParamKeys.ENABLE_HIDE_BILL_STORAGE] === '1';
  }

  get proDate() {
    return this.date;
  }

  get staffDes() {
    return listed(this.staffs.map(({ name }) => name));
  }

  get totalSumDetailItems() {
    const { salesRoundoffMode, priceScale } = stores.commonStore;
    return saleSums(this.detailItems, salesRoundoffMode, priceScale);
  }

  /** Activities take more off than the goods cost. */
  get containNegativeFavor() {
    return this.salesMoney > 0 && this.signedMoney < 0;
  }

  get scanSwitchOptions() {
    const options = [{ key: 'add', title: t('sale_product') }, { key: 'separator' }];
    const returns = [{ key: 'reduction', title: t('return') }, { key: 'separator' }];
    return [...options, ...(this.isOrder ? [] : returns), { key: 'gift', title: t('gift') }];
  }

  get coupsItemTitle(): string {
    const { length } = this.usedCoups;
    if (length === 1) return this.usedCoups[0].subTitle ?? '';
    return length ? t('seledXCoupons', { usedCoupsLength: length }) : t('canSelCoupons');
  }

  /** The coupons that the loaded bill gave. */
  get billGivenCoupons() {
    return this.originData?.billGivenCoupons;
  }

  setIsTotalSumDetailViewVisible(isVisible: boolean) {
    runInAction(() => {
      this.isTotalSumDetailViewVisible = isVisible;
    });
  }

  resetDate() {
    runInAction(() => {
      this.date = DateUtl.dateStr();
    });
  }

  /** The pieces of one colour and size on the bill. */
  getSkuNum(spuId: number | string, colorId: number | string, sizeId: number | string) {
    const key = [spuId, colorId, sizeId].join('_');
    return [...this.detailItems, ...this.giftDetails.values()]
      .filter(({ goodsItem }) => goodsItem.key === key)
      .reduce((sum, { num }) => sum + num, 0);
  }

  // --- Opening

  override loadDraft(form: LoadedBill, originData?: BillModel) {
    // Loaded before anybody knew what comes.
    if (form.main.id && form.main.id === originData?.main.id) {
      runInAction(() => {
        this.enableTLDActs = [];
      });
    }
    return super.loadDraft(form, originData);
  }

  protected override get draftNotes(): DraftNotes {
    return {
      ...super.draftNotes,
      disabledActs: [...this.userDisableActs.keys()],
      offerLines: [...this.tldDetails.keys()],
    };
  }

  // --- Returned goods

  /** The returned lines of which the customer bought less. */
  checkReturnGoodNum() {
    return findWrongReturns(this, BillApiSvc.checkAllGoodSalesNum, ({ overFlag }) => overFlag);
  }

  /** The returned lines of goods that the customer bought more than once. */
  checkRepReturnGood() {
    return findWrongReturns(
      this,
      BillApiSvc.checkRepGoodSalesReturn,
      ({ num, salesRecordNum }) => num < 0 && salesRecordNum >= 2,
    );
  }

  // --- Paying

  /** Wipes the change off where the shop wants it so. */
  autoFavor() {
    const { systemParam, hasPermission } = stores.commonStore;
    let config: ReturnType<typeof parseFavorConfig> = { enable: false, rule: 0 };
    try {
      config = parseFavorConfig(systemParam.rofa_sales_auto_favor_config);
    } catch {
      AppLogger.logDefault('autoFavor-> 自动抹零规则解析错误');
    }
    const { enable, rule } = config;
    const mayWipe = hasPermission.call(stores.commonStore, Features.sale.wipeZero);
    if (this.isOrder || this.type === 'edit' || !enable || !mayWipe) return;
    runInAction(() => {
      this.favorMoney = 0;
    });
    this.tracking.recordSaleRoundAssignment('none', 'none', 0, true);
    const amount = minus(this.signedMoney, this.verifySaleInfo.balance);
    const favor = this.isReturn ? 0 : this.toPrice(autoFavorMoney(amount, rule));
    const ceiling = Number(systemParam.favor_money_ceil) || 0;
    if (this.isReturn || (ceiling && favor > ceiling && !stores.userStore.isBoss())) {
      this.tracking.recordSaleRoundAssignment('none', 'none', 0);
      return;
    }
    runInAction(() => {
      this.favorMoney = favor;
    });
    this.tracking.trackSaleRound(favorKind(rule), 'auto');
  }

  /** Asks how much cash back this sale would bring. */
  async checkBilledCashPlan() {
    this.newestTrial += 1;
    if (!this.showBilledCash) return;
    const { storedPayment, newestTrial } = this;
    const jsonParam = await this.asyncFomData();
    try {
      const reply = await BillApiSvc.fetchCashBack({
        jsonParam,
      });
      // The next payment has another one.
      if (storedPayment !== this.storedPayment || newestTrial !== this.newestTrial) return;
      const plan = reply.data ?? {};
      runInAction(() => {
        this.billedCashRuleOpen = Object.keys(plan).length > 0;
        this.billedCashAmount = plan.billedCashAmount ?? 0;
        this.billedCashCalcProcessDigest = plan.calcProcessDigest ?? [];
      });
    } catch (error) {
      AppLogger.logDefault(`消费返现试算:${(error as Error).message}`);
    }
  }

  override async preparePayment() {
    const { customer, storedPayment } = this;
    // His money didn't load with him.
    if (customer && customer.balance === undefined) await this.loadCustExtInfo();
    else if (customer && !this.seesBalance) await this.updateCustBalance(customer.id);
    this.setPayAccounts();
    // Change is wiped off what remains after activities and coupons that were added just now.
    await this.settleCalculation().catch(() => undefined);
    if (storedPayment !== this.storedPayment) return;
    this.autoFavor();
    this.scorePayment.fit();
    await storedPayment.loadStoredGiftDeducitonRule();
    if (storedPayment === this.storedPayment) this.checkBilledCashPlan();
  }

  /** The paying screen starts from what the loaded bill says, or from nothing. */
  override resetPay() {
    super.resetPay();
    this.applySavedDeductions(this.type === 'edit' ? this.originData : undefined);
  }

  // --- Saving

  override formData(): Json {
    const form = super.formData();
    const { isReturn, isOrder, staffs, scorePayment } = this;
    const isShared = stores.commonStore.enableKPIAverage;
    const stored = isReturn || isOrder ? [] : this.storedPayways;
    const paysWithGift = stored.some(
      ({ typeId }) => typeId === BillCustomPayModelType.storedGiftPay,
    );
    const coupons = toJS(this.platformCoupons);
    const { billIds, balance } = this.verifySaleInfo;
    return {
      ...form,
      main: {
        ...form.main,
        ...(isShared && { ownerId: staffs[0]?.id }),
        priceType: this.goodsPriceType,
        discount: this.discount,
        usedScore: scorePayment.scoreDeductionScore,
        notProduceScore: this.generateScore ? 0 : 1,
        ...(isOrder && { expectDate: this.expectDate }),
      },
      payways: [...form.payways, ...stored],
      specials: scorePayment.enableScoreDeduction
        ? scoreSpecials(scorePayment.scoreDeductionMoney)
        : [],
      ...(billIds && { fin: { ...form.fin, verifyBillIds: billIds, verifyMoney: balance } }),
      useGiftPay: paysWithGift ? 1 : 0,
      actIds: this.actIds,
      couponKeys: this.couponKeys,
      ...(coupons?.length &&
        this.platformCouponsTotalMoney > 0 && {
          billGroupon: { deductionMoney: this.platformCouponsTotalMoney, coupons },
        }),
    };
  }

  /** The form of a sale with what the shop's special goods and the paying screen add. */
  async asyncFomData(): Promise<Json> {
    if (this.scorePayment.enableScoreDeduction) await loadSpecialGoods();
    const form = this.formData();
    assertComplete(form.details);
    return {
      ...form,
      giveCoupons: this.giveCoupons ? 1 : 0,
      giveBilledCash: this.giveBilledCash ? 1 : 0,
      billedCashAmount: this.billedCashAmount,
      ...(this.backExpireDaysAffirm && { backExpireDaysAffirm: 1 }),
    };
  }

  async orderFormData(): Promise<Json> {
    const form = await this.asyncFomData();
    const specials = await orderSpecials(this.favorMoney, this.otherCost);
    return specials.length ? { ...form, specials } : form;
  }

  /** The form to be saved, when the bill still comes to what the cashier sees. */
  protected override async finalForm(): Promise<Json> {
    try {
      if (this.isOrder) return await this.orderFormData();
      const due = this.totalMoney;
      await this.settleCalculation();
      if (this.totalMoney !== due) throw new Error(t('billMoneyChanged'));
      return await this.asyncFomData();
    } catch (error) {
      // No bill was sent yet: this must not pass for a save without an answer.
      throw new Error((error as Error).message);
    }
  }

  override async save(verifyCode?: string) {
    if (this.accounts.scanPaySubmitted && stores.commonStore.scanPayClosed) {
      throw new Error(ScanPayGuard.SCAN_PAY_SUBMITTED);
    }
    const { type, staff } = this;
    const response = await super.save(verifyCode);
    if (type === 'add' && staff && !this.isOrder) {
      notePreviousStaff(staff.id);
    }
    return response;
  }

  protected override async send(form: Json) {
    const isPending = form.isPend === 1;
    if (this.isOrder && !isPending) return BillApiSvc.saveSaleOrder({ jsonParam: form });

    const containsScanPay = !isPending && ScanPayGuard.hasScanPay(form.payways);
    const { accounts, tracking } = this;
    if (containsScanPay) {
      await ScanPayGuard.checkScanPayAvailable(true, false, () => accounts.handleClosedScanPay());
    }
    const capture = tracking.captureSaleTrackingSave(form);
    if (containsScanPay) ScanPayGuard.assertScanPayAvailable();
    runInAction(() => {
      accounts.scanPaySubmitted = containsScanPay;
    });
    try {
      const response = await BillApiSvc.saveSaleBill({ jsonParam: form });
      tracking.completeSaleTrackingSave(capture, isPending);
      AppLogger.logDefault(JSON.stringify(response));
      return response;
    } catch (error) {
      // Refused by the server means that nobody was charged.
      if ((error as KZError).type === NetErrorType.BusinessError) {
        runInAction(() => {
          accounts.scanPaySubmitted = false;
        });
        this.calculateAnew();
        if ((error as KZError).errorCode === PRICE_HAS_CHANGED) await this.readPricesAgain();
        // Another till may have spent what the customer had.
        if (this.customer) this.updateCustBalance(this.customer.id);
      }
      if (!isPending) tracking.failSaleTrackingSave(capture, error);
      throw error;
    }
  }

  override updateList(response: Pick<ServerResponse<SaveReply>, 'data'>) {
    const { saleBillHistoryStore, customerEditorStore } = stores;
    if (this.isOrder) {
      EventBus.emit(EventTypes.SYNC_SALE_ORDER);
      EventBus.emit(EventTypes.SYNC_SALE_ORDER_DETAILS);
      saleBillHistoryStore?.reloadBillWithBillSubType(BillSubType.SALE);
    } else if (this.type === 'edit') {
      saleBillHistoryStore?.updateBill(response.data.val, BillSubType.SALE);
      EventBus.emit(EventTypes.SYNC_SALE);
    } else {
      EventBus.emit(EventTypes.SYNC_SALE);
      saleBillHistoryStore?.reloadBillWithBillSubType(BillSubType.SALE);
      saleBillHistoryStore?.reloadBillWithBillSubType(BillSubType.SALE_DETAILS);
    }
    if (this.type === 'pending') {
      saleBillHistoryStore?.pendingStore?.loadPendingBill().catch(() => undefined);
    }
    if (this.customer)
      customerEditorStore?.updateDwxx(this.customer.id, 'customer').catch(() => undefined);
  }

  override billResult(response?: { data?: Partial<SaveReply> }) {
    const result = super.billResult(response);
    const { enableScoreDeduction, scoreDeductionMoney } = this.scorePayment;
    if (enableScoreDeduction) {
      const text = `${t('scoreDeduction')} ${scoreDeductionMoney}`;
      result.payway += (result.payway ? ', ' : ' ') + text;
    }
    return Object.assign(result, { customerItem: toJS(this.customer) ?? undefined });
  }

  protected override answerFields(reply: Partial<SaveReply> = {}) {
    const { balance, score, createdDate } = reply;
    const asText = (value: unknown) =>
      typeof value === 'number' ? String(this.toPrice(value)) : '';
    return {
      ...super.answerFields(reply),
      createdDate,
      balance: asText(balance),
      score: stores.commonStore.useScore ? asText(score) : '',
    };
  }

  override reset() {
    super.reset();
    this.setPriceType(this.goodsPriceType);
    this.fovarPlatforms = [];
    this.usedCoups = [];
    this.coupMoney = 0;
    this.serFullchekResult = null;
    this.generateScore = true;
    this.finIoId = 0;
    this.giveBilledCash = true;
    this.backExpireDaysAffirm = false;
    this.setDefaultDiscount();
  }

  private get storedPayways(): SaleFormPayWay[] {
    const { balancePay, storedGiftPay } = BillCustomPayModelType;
    return [balancePay, storedGiftPay]
      .map((typeId) => ({ typeId, money: this.customPayValue(typeId), payFlag: 1, tallyType: 1 }))
      .filter(({ money }) => money > 0);
  }

  protected override async loadContent(
    bill: LoadedBill,
    isSameBill: boolean,
    isCurrent: () => boolean,
  ) {
    await super.loadContent(bill, isSameBill, isCurrent);
    if (!isCurrent()) return;
    await this.loadCustExtInfo();
    await this.checkActStatus();
    if (!isCurrent()) return;
    const { main, draftNotes } = bill;
    runInAction(() => {
      const former = draftNotes?.discount ?? (main.isFromCopy ? undefined : main.discount);
      this.discount = former ?? this.usualDiscount;
      if (isSameBill || draftNotes) this.disableActs(bill);
      const isOfToday = DateUtl.dateStr(main.proDate) === this.date;
      if (isSameBill && !isOfToday) this.renewOffers(draftNotes?.offerLines);
    });
    // A copy that says no prices gets those of its customer, who is known only now.
    if (!bill.details?.some(({ price }) => price === undefined)) return;
    await this.loadDetailItemsLastPrice().catch(() => undefined);
    if (isCurrent()) this.updatePrice();
  }

  protected override takeOverParts(bill: LoadedBill, isSameBill: boolean) {
    super.takeOverParts(bill, isSameBill);
    const { main, coups, couponKeys } = bill;
    if (main.priceType) this.setPriceType(main.priceType);
    if (!isSameBill) return;
    this.finIoId = main.finIoId ?? main.id ?? 0;
    this.usedCoups = coups ?? couponKeys ?? [];
    this.applySavedDeductions(bill);
  }

  /** An activity that was switched off for the bill stays so. */
  private disableActs({ draftNotes, acts = [] }: LoadedBill) {
    const counted = new Set(acts.map(({ actId }) => actId));
    const disabled = draftNotes
      ? this.allActs.filter(({ id }) => draftNotes.disabledActs?.includes(String(id)))
      : this.reachedActs.filter(({ id }) => !counted.has(id));
    for (const act of disabled) this.userDisableActs.set(String(act.id), act);
  }

  private applySavedDeductions(bill?: LoadedBill | null) {
    const { main = {}, fin = {}, specials = [] } = bill ?? {};
    const score = specials.find(({ matCode, matId }) => {
      const goods = stores.commonStore.specialGoods.find(({ id }) => id === matId);
      return (matCode ?? goods?.code) === SCORE_GOODS;
    });
    this.favorMoney = main.favorMoney ?? 0;
    this.otherCost = main.otherCost ?? 0;
    this.generateScore = main.notProduceScore !== 1;
    const scoreDeductionMoney = Math.abs(score?.money ?? 0);
    Object.assign(this.scorePayment, {
      savedMoney: scoreDeductionMoney,
      scoreDeductionMoney,
      enableScoreDeduction: scoreDeductionMoney > 0,
      scoreDeductionScore: scoreDeductionMoney > 0 ? main.usedScore : 0,
    });
    this.verifySaleInfo = {
      billIds: fin.verifyBillIds ?? '',
      balance: fin.verifyMoney ?? 0,
    };
    this.platformCoupons = bill?.billGroupon?.coupons;
  }
}
