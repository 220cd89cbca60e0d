import {
  action,
  compareShallow,
  computed,
  makeObservable,
  observable,
  observableRef,
  reaction,
  runInAction,
  toJS,
} from 'mobx';
import { AppAlert } from '../../components/popup/AppAlert';
import { AppLogger } from '../../core/AppLogger';
import { DateUtl } from '../../core/DateUtl';
import { minus, plus } from '../../core/DecimalMath';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { stores } from '../../core/stores';
import { customerProviderLookup } from '../../customer/customerProviderLookup';
import type { GoodsItem } from '../../db/GoodsItem';
import type { KZError } from '../../net/KZError';
import type { ServerResponse } from '../../net/NetClient';
import { NetErrorType } from '../../net/NetErrorType';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { BillRecordType } from '../BillRecordType';
import { billKind } from '../billKinds';
import { OnlinePayModel } from '../payment/OnlinePayModel';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import type { SaleFormLine } from '../saleForm';
import type { SaveReply } from './BillApiSvc';
import type { BillCustomer } from './BillCustomer';
import type { BillDetailItem } from './BillDetailItem';
import { BillEditorStore } from './BillEditorStore';
import type { BillModel } from './BillModel';
import { BillResult } from './BillResult';
import { createSaleTrackingBridge } from './createSaleTrackingBridge';
import { FormerDeals } from './FormerDeals';
import type { LoadedBill, LoadedLine } from './LoadedBill';
import { loadSavedGoods } from './loadSavedGoods';
import { type CustomPayModel, type PayItem, payItemsOf, payWayOf } from './payAccounts';
import { payText } from './payText';
import { contentOf } from './SentBill';

const GIFT = 2;

/** A bill between the shop and a customer or supplier, and how it is paid. */
export abstract class CoreBillEditorStore extends BillEditorStore {
  customer: BillCustomer | null = null;
  payAccounts: PayItem[] = [];
  customPayModels: CustomPayModel[] = [];

  /** Cash back is still possible, and what the server worked out for this bill. */
  billedCashRuleOpen = true;
  billedCashAmount = 0;
  billedCashCalcProcessDigest: string[] = [];

  /** A bill with a scan payment was sent, and perhaps paid. */
  scanPaySubmitted = false;
  enableNegativeGoods = true;
  /** Activities that the lines reach, and those that the user switched off by their id as text. */
  matchActs: Json[] = [];
  userDisableActs = observable.map<string, Json>({}, { deep: false });

  readonly formerDeals = new FormerDeals(this);
  /** Reports how sales are made. */
  tracking = createSaleTrackingBridge(this);

  /** Stops the placing of the amount due on an account. */
  disposer?: () => void;

  constructor() {
    super();
    makeObservable(this, {
      customer: observable,
      payAccounts: observable,
      customPayModels: observable,
      billedCashRuleOpen: observable,
      billedCashAmount: observable,
      billedCashCalcProcessDigest: observableRef,
      scanPaySubmitted: observable,
      enableNegativeGoods: observable,
      matchActs: observableRef,
      customPayModelsMap: computed,
      totalSum: computed,
      balance: computed,
      setPayAccounts: action,
      moveClosedScanPay: action,
      switchToPayItem: action,
      clearPayMoney: action,
      resetPay: action,
    });
  }

  /** The money due, without sign. */
  get totalMoney() {
    const { salesMoney, otherCost, favorMoney } = this;
    return this.toPrice(minus(plus(Math.abs(salesMoney), otherCost), favorMoney));
  }

  /** Nothing is on it that could be paid. */
  get isEmpty() {
    return !this.details.size && !this.giftDetails.size;
  }

  /** More comes back than is taken. */
  get isReturn() {
    return this.salesMoney < 0;
  }

  /** What the accounts get. */
  get totalSum() {
    return plus(0, ...this.payAccounts.map(({ value }) => Number(value) || 0));
  }

  /** Paid less due: above 0 to the customer's credit, below 0 open. */
  get balance() {
    const paid = plus(this.totalSum, this.coveredMoney, this.storedMoney);
    return this.toPrice(minus(paid, this.totalMoney));
  }

  get customerBalance() {
    return Number(this.customer?.balance) || 0;
  }

  /** What vouchers of outside platforms cover. */
  get platformCouponsTotalMoney() {
    return 0;
  }

  /** What nobody has to pay now. */
  get coveredMoney() {
    return this.platformCouponsTotalMoney;
  }

  get customPayModelsMap() {
    return new Map(this.customPayModels.map((model) => [model.type, model]));
  }

  get showBilledCash() {
    const { customer, billedCashRuleOpen, billType, isOrder, type } = this;
    const { isSold } = billKind(billType);
    return Boolean(customer && billedCashRuleOpen && isSold) && !isOrder && type !== 'edit';
  }

  subtype() {
    return billKind(this.billType).subtype;
  }

  // --- Quantities in pickers

  itemNum(goodsItem: GoodsItem, kind: string): number | undefined {
    const isTaken = kind === 'take';
    if (this.mode === 'SKU') {
      return this.details.get(this.detailsKey(goodsItem, isTaken ? 1 : -1))?.num;
    }
    const lines = this.SPUDetails.get(String(goodsItem.spuID))?.detailItems ?? [];
    const counted = lines.filter(({ num }) => num >= 0 === isTaken);
    return this.toPrice(plus(0, ...counted.map(({ num }) => num))) || undefined;
  }

  takeItemNum(goodsItem: GoodsItem) {
    return this.itemNum(goodsItem, 'take');
  }

  returnItemNum(goodsItem: GoodsItem) {
    return this.itemNum(goodsItem, 'return');
  }

  // --- Accounts

  setPayAccounts() {
    const { availableAccounts } = stores.accountsStore;
    if (!availableAccounts.length) return;
    const typed = new Map(this.payAccounts.map(({ account, value }) => [account.id, value]));
    const { takesOnlinePay, savedPayways } = this;
    this.payAccounts = payItemsOf(availableAccounts, { takesOnlinePay, savedPayways }).map(
      ({ account, value }) => ({ account, value: typed.get(account.id) ?? value }),
    );
    this.sumMoneyToDefaultAccount();
  }

  /**
   * Keeps what is due on one account. Only a change of the bill moves it there again: what the
   * cashier types on the accounts stays.
   */
  sumMoneyToDefaultAccount() {
    if (this.type === 'edit' || this.disposer) return;
    this.disposer = reaction(
      () => [this.restMoney, this.isReturn],
      () => this.placeRestMoney(),
      { fireImmediately: true, equals: compareShallow },
    );
  }

  getDefaultPayAccount() {
    return this.payAccounts.find(
      ({ account }) => account.defaultFlag === 1 && !this.isClosed(account),
    );
  }

  /** Takes the amounts off accounts that scan pay has closed. */
  moveClosedScanPay() {
    const { scanPayClosed } = stores.commonStore;
    if (!scanPayClosed || this.scanPaySubmitted || this.type === 'edit') return;
    let sum = 0;
    for (const item of this.payAccounts) {
      if (!ScanPayGuard.isScanPayAccount(item.account)) continue;
      sum = plus(sum, Number(item.value) || 0);
      item.value = 0;
    }
    const target = this.getDefaultPayAccount();
    if (target && sum) target.value = plus(target.value, sum);
  }

  /** Money is to come by scan pay, which has closed. */
  get hasClosedScanPay() {
    return (
      !this.scanPaySubmitted &&
      this.payAccounts.some(({ account, value }) => this.isClosed(account) && Number(value) !== 0)
    );
  }

  handleClosedScanPay(isMoved = false) {
    if (!isMoved && !this.hasClosedScanPay) return;
    AppAlert.alert(t('hint'), ScanPayGuard.SCAN_PAY_UNAVAILABLE, [{ text: t('iKnow') }]);
    this.moveClosedScanPay();
  }

  /** A tap on an account: it gets what is due, or what stands on the only account in use. */
  switchToPayItem(item: PayItem, deduction = 0) {
    if (this.isClosed(item.account)) return;
    const filled = this.payAccounts.filter(({ value }) => Number(value) !== 0);
    if (!filled.length) {
      const due = minus(this.totalMoney, deduction, this.coveredMoney);
      item.value = this.toPrice(Math.max(0, due));
    } else if (filled.length === 1 && filled[0].account.id !== item.account.id) {
      item.value = filled[0].value;
      filled[0].value = 0;
    }
  }

  clearPayMoney() {
    for (const item of this.payAccounts) item.value = 0;
  }

  /** The paying screen opens. */
  async preparePayment() {
    this.setPayAccounts();
  }

  /** The paying screen has gone: it starts anew from the bill. */
  resetPay() {
    this.disposer?.();
    this.disposer = undefined;
    this.payAccounts = [];
    this.customPayModels = [];
  }

  // --- Saving

  /** A line as the server takes it. */
  detailItem(line: BillDetailItem): SaleFormLine {
    const { goodsItem, isGift, originData } = line;
    const { vxCaption, ...saved } = (this.type === 'edit' && originData) || {};
    return {
      ...saved,
      tenantSpuId: goodsItem.spuID,
      colorId: goodsItem.colorID,
      sizeId: goodsItem.sizeID,
      num: line.num,
      price: line.price,
      realPrice: isGift ? 0 : line.roundRealPrice,
      money: isGift ? 0 : line.roundMoney,
      rem: line.rem,
      providerName: goodsItem.providerName,
      unit: goodsItem.unit || stores.goodPropsStore.defUnitCodeValue,
      ...(!this.customer && { repFlag: 0 }),
      spuCode: goodsItem.code,
      ...(isGift && { typeId: GIFT }),
    };
  }

  /** The bill was saved without anybody hearing of it: the next save changes it. */
  async continueSavedBill({ val, ver }: SaveReply) {
    this.savedBill = { id: val, ver };
    const { payAccounts = [] } = this.sent ?? {};
    this.sent = undefined;
    runInAction(() => {
      // The money went to these accounts, whatever the page proposes when it opens again.
      if (!this.payAccounts.length) this.payAccounts = payAccounts;
    });
  }

  /** Hands the form to the server's method for this kind of bill. */
  protected abstract send(form: Json): Promise<ServerResponse<SaveReply>>;

  /** Lets the lists know of the saved bill. */
  abstract updateList(response: Pick<ServerResponse<SaveReply>, 'data'>): void;

  /** The form as it is saved, when nothing is left to be worked out. */
  protected async finalForm(): Promise<Json> {
    return this.formData();
  }

  async save(verifyCode?: string): Promise<ServerResponse<SaveReply>> {
    this.hashkey ||= this.getHashkey();
    const form = await this.finalForm();
    const former = this.sent;
    await this.noteSending(form);
    try {
      return await this.send({ verifyCode, ...form });
    } catch (error) {
      // An earlier attempt may still be without an answer.
      if ((error as KZError).type === NetErrorType.BusinessError) this.sent = former;
      throw error;
    }
  }

  /** Puts the bill aside, to be taken up later by any device of the shop. */
  async suspend(): Promise<ServerResponse<SaveReply>> {
    this.hashkey ||= this.getHashkey();
    const { sent: _sent, ...draftNotes } = this.draftNotes;
    const response = await this.send({ ...this.formData(), isPend: 1, draftNotes });
    const { historyStore } = billKind(this.billType);
    const list = historyStore && stores[historyStore]?.pendingStore;
    list?.loadPendingBill().catch(() => undefined);
    return response;
  }

  /** Keeps with the draft that the bill goes out: should the answer get lost, it can be asked for. */
  private async noteSending(form: Json) {
    const { hashKey, id, ver } = form.main;
    const { containOnlinePay, value } = this.onlinePayModel();
    this.sent = {
      ...{ hashKey, id, ver },
      content: contentOf(form),
      result: this.billResult(),
      onlineMoney: containOnlinePay ? value : 0,
      payAccounts: toJS(this.payAccounts).filter(({ value }) => Number(value)),
    };
    await this.cacheFormData();
  }

  formData(): Json {
    const { originData, savedBill, isReturn, staff, staffs } = this;
    const isEdit = this.type === 'edit';
    const { priceScale, enableKPIAverage, shopId } = stores.commonStore;
    const sign = isReturn ? -1 : 1;
    return {
      isPend: 0,
      ...(this.type === 'pending' &&
        !savedBill && {
          pendId: originData?.pendId ?? originData?.main.id,
          pendVer: originData?.main.ver,
        }),
      main: {
        ...savedBill,
        hashKey: this.hashkey,
        shopId,
        compId: this.customer?.id ?? 0,
        ownerId: staff?.id,
        ...(enableKPIAverage && { ownerIds: staffs.map(({ id }) => id).join() }),
        proDate: this.date,
        srcType: (isEdit && originData?.main.srcType) || BillRecordType.NormalBill,
        rem: this.rem,
        favorMoney: this.favorMoney,
        otherCost: this.otherCost,
        totalNum: this.totalNum,
        totalMoney: sign * this.totalMoney + 0,
      },
      details: [...this.details.values(), ...this.giftDetails.values()].map((line) =>
        this.detailItem(line),
      ),
      payways: this.payAccounts
        .filter(({ value }) => Number(value) !== 0)
        .map((item) => payWayOf(item, { isReturn, priceScale, savedPayways: this.savedPayways })),
      fin: { balance: sign * this.balance + 0 },
    };
  }

  /** What the success screen shows; without an answer, of the bill as it stands. */
  billResult(response?: { data?: Partial<SaveReply> }): BillResult {
    return Object.assign(new BillResult(), {
      ...this.answerFields(response?.data),
      ...(this.customer && { customerID: this.customer.id, customer: this.customer.name }),
      totalNum: this.totalNum,
      totalMoney: Math.abs(this.totalMoney),
      totalSum: Math.abs(this.totalSum),
      isReturn: this.isReturn,
      isOrder: this.isOrder,
      enableBillAgain: this.enableBillAgain,
      payway: payText(this),
      date: this.date,
    });
  }

  /** The same of the bill that went out, even if the editor holds another payment by now. */
  sentResult(response: ServerResponse<SaveReply>): BillResult {
    if (!this.sent) return this.billResult(response);
    return Object.assign(new BillResult(), this.sent.result, this.answerFields(response.data));
  }

  /** What only the server's answer says. */
  protected answerFields({ val, billNo, ver }: Partial<SaveReply> = {}): Partial<BillResult> {
    return { val, billNo, ver };
  }

  onlinePayModel() {
    AppLogger.logDefault(`调试日志->(onlinePayModel)${JSON.stringify(this.payAccounts)}`);
    const online = this.payAccounts.find(
      ({ account, value }) => ScanPayGuard.isScanPayAccount(account) && this.toPrice(value) > 0,
    );
    return Object.assign(
      new OnlinePayModel(),
      online && { containOnlinePay: true, value: online.value },
    );
  }

  // --- What the customer bought before

  /** The customer's last and return prices are there before the line gets its price. */
  override addDetailItem(goodsItem: GoodsItem, num = 1, isGift = false): void | Promise<void> {
    if (this.priceType !== 'sale' || goodsItem.isSpecialPrice || !this.customer) {
      return super.addDetailItem(goodsItem, num, isGift);
    }
    return this.addWithFormerPrices(goodsItem, num, isGift);
  }

  override reset() {
    super.reset();
    this.tracking = createSaleTrackingBridge(this);
    this.scanPaySubmitted = false;
    this.customer = null;
    this.enableNegativeGoods = true;
    this.resetPay();
    this.matchActs = [];
    this.userDisableActs.clear();
    this.billedCashRuleOpen = true;
    this.billedCashCalcProcessDigest = [];
    this.billedCashAmount = 0;
  }

  // --- Loading

  /** Goes on with a bill that was lost with the application. */
  loadDraft(form: LoadedBill, originData?: BillModel) {
    const isEdited = form.main.id && form.main.id === originData?.main.id;
    return this.loadEditor(originData, isEdited ? 'edit' : form.pendId ? 'pending' : 'add', form);
  }

  protected override async loadContent(
    bill: LoadedBill,
    isSameBill: boolean,
    isCurrent: () => boolean,
  ) {
    const { main, details = [] } = bill;
    const { compId = 0, compName = '' } = main;
    const [goods, customer] = await Promise.all([
      loadSavedGoods(details),
      compId > 0 ? this.findParty(compId) : undefined,
    ]);
    if (!isCurrent()) return;
    runInAction(() => {
      if (compId > 0) {
        this.customer = customer?.id ? { ...customer } : this.unknownParty(compId, compName);
      }
      this.takeOverParts(bill, isSameBill);
      this.putLines(details, goods);
    });
  }

  /** Whose bill it is when the device doesn't know him. */
  protected unknownParty(id: number, name: string): BillCustomer | null {
    return { id, name };
  }

  /** Everything but the goods and whose bill it is. */
  protected takeOverParts({ main }: LoadedBill, isSameBill: boolean) {
    this.rem = main.rem ?? '';
    if (!isSameBill) return;
    this.date = this.dateOf(main);
    this.favorMoney = main.favorMoney ?? 0;
    this.otherCost = main.otherCost ?? 0;
  }

  private findParty(id: number): Promise<BillCustomer> {
    const isSupplier = billKind(this.billType).party === 'provider';
    return isSupplier
      ? customerProviderLookup.fetchProviderItem(id)
      : customerProviderLookup.fetchCustomerItem(id);
  }

  /** A bill is of the day on which it is finished, unless it was dated by hand. */
  private dateOf({ proDate, hashKey }: LoadedBill['main']) {
    const begun = DateUtl.dateStr(Number(String(hashKey).split(' ').at(-1)));
    return this.type !== 'edit' && proDate === begun ? DateUtl.dateStr() : DateUtl.dateStr(proDate);
  }

  private putLines(details: LoadedLine[], goods: GoodsItem[]) {
    for (const [index, saved] of details.entries()) {
      const { num, rem = '', unit, typeId } = saved;
      // A copy from another kind of bill says no prices, nor does a bill whose prices are hidden.
      const { price = this.getPrice(goods[index]) } = saved;
      const { realPrice = this.realPriceOf(goods[index], price, num < 0) } = saved;
      const line = this.newLine(goods[index], {
        ...{ num, price, realPrice, rem, unit, originData: saved },
      });
      this.saveDetailItem(line, Number(typeId) === GIFT);
    }
    if (this.goodsOrderBy !== 'desc') return;
    // Saved as they were shown, the latest first.
    const styles = [...this.SPUDetails].reverse();
    this.SPUDetails.clear();
    for (const [id, style] of styles) this.SPUDetails.set(id, style);
  }

  /** What the customer pays from stored money. */
  get storedMoney() {
    const { balancePay, storedGiftPay } = BillCustomPayModelType;
    return plus(this.customPayValue(balancePay), this.customPayValue(storedGiftPay));
  }

  customPayValue(type: BillCustomPayModelType) {
    return Number(this.customPayModelsMap.get(type)?.value) || 0;
  }

  get savedPayways() {
    return this.type === 'edit' ? this.originData?.payways : undefined;
  }

  protected isClosed(account: PayItem['account']) {
    return stores.commonStore.scanPayClosed && ScanPayGuard.isScanPayAccount(account);
  }

  private get takesOnlinePay() {
    const { isSold } = billKind(this.billType);
    return Boolean(isSold) && !this.isReturn && !this.isOrder;
  }

  private get restMoney() {
    const due = Math.max(0, minus(this.totalMoney, this.coveredMoney));
    return this.toPrice(Math.max(0, minus(due, this.storedMoney)));
  }

  private placeRestMoney() {
    const { scanPayClosed, systemParam } = stores.commonStore;
    const onlineFirst =
      !this.isReturn && !scanPayClosed && systemParam.rofa_online_pay_first === '1';
    const online = this.payAccounts.find(({ account }) => ScanPayGuard.isScanPayAccount(account));
    // Whoever pays everything to one account does so after a discount too.
    const filled = this.payAccounts.filter(({ value }) => Number(value) !== 0);
    const chosen = filled.length === 1 && !this.isClosed(filled[0].account) && filled[0];
    const target = chosen || (onlineFirst && online) || this.getDefaultPayAccount();
    runInAction(() => {
      for (const item of this.payAccounts) item.value = item === target ? this.restMoney : 0;
    });
  }

  private async addWithFormerPrices(
    goodsItem: GoodsItem,
    num: number,
    isGift: boolean,
  ): Promise<void> {
    const { customer, hashkey } = this;
    const [lastPrice, returnPrice] = await this.formerDeals.pricesOf(goodsItem);
    if (this.hashkey !== hashkey) return;
    // The prices are those of somebody else.
    if (this.customer?.id !== customer?.id) return this.addDetailItem(goodsItem, num, isGift);
    goodsItem.lastPrice = lastPrice;
    goodsItem.returnPrice = returnPrice;
    runInAction(() => super.addDetailItem(goodsItem, num, isGift));
  }
}
