import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  reaction,
  runInAction,
} from 'mobx';
import { BillRecordType } from '../bill/BillRecordType';
import { BillSubType } from '../bill/BillSubType';
import { BillType } from '../bill/BillType';
import { BillApiSvc, type SaveReply } from '../bill/editor/BillApiSvc';
import type { BillCustomer } from '../bill/editor/BillCustomer';
import type { BillDetailItem } from '../bill/editor/BillDetailItem';
import type { EditorType } from '../bill/editor/BillEditorStore';
import type { BillModel } from '../bill/editor/BillModel';
import { CoreBillEditorStore } from '../bill/editor/CoreBillEditorStore';
import { findWrongReturns } from '../bill/editor/findWrongReturns';
import type { LoadedBill } from '../bill/editor/LoadedBill';
import { BillPayment } from '../bill/payment/BillPayment';
import { openThen } from '../bill/payment/openThen';
import { ScanPayGuard } from '../bill/payment/ScanPayGuard';
import type { SaleForm, SaleFormSpecial } from '../bill/saleForm';
import { mentionError } from '../components/popup/mentionError';
import { Toast } from '../components/popup/Toast';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { loadInBackground } from '../core/loading/loadAgain';
import { NewestAnswer } from '../core/loading/NewestAnswer';
import { minus, plus, times } from '../core/numbers/DecimalMath';
import { Features } from '../core/rights/Features';
import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { seesCosts } from '../core/rights/seesCosts';
import { withoutFigures } from '../core/rights/withoutFigures';
import { stores } from '../core/stores';
import { HIDDEN } from '../core/texts/hidden';
import { t } from '../core/texts/i18n';
import type { ServerResponse } from '../net/NetClient';
import { matchingSetting } from './matchingSetting';
import { withoutPrices } from './purchasePrices';
import { purchaseSums } from './purchaseSums';
import { ReturnPrices } from './ReturnPrices';
import { readSupplierFigures } from './readSupplierFigures';
import { refundOffDebt } from './refundOffDebt';
import { supplierCredit } from './supplierCredit';

declare module '../core/stores' {
  interface Stores {
    purchaseEditorStore: PurchaseEditorStore;
  }
}

/** Goods that were taken off a supplier's bill when it was scanned still belong to its sum. */
export const REMOVED_GOODS = '00010';

interface Kind {
  isOrder?: boolean;
  isWr?: boolean;
  /** Goods go back to any supplier. */
  isNewReturn?: boolean;
  /** So they do on a saved bill, which brings none. */
  isFormerReturn?: boolean;
}

interface Sku {
  spuId: number;
  colorId: number;
  sizeId: number;
}

/** The purchase or purchase order that is being made. Its `customer` is the supplier. */
export class PurchaseEditorStore extends CoreBillEditorStore {
  readonly billType = BillType.PURCHASE;
  readonly priceType = 'purchase';
  override readonly accounts = new BillPayment({
    bill: () => {
      const { isReturn, isOrder, otherDebt } = this;
      const due = minus(this.payableMoney, this.creditMoney);
      const own = isReturn && refundOffDebt(-otherDebt, due);
      const credit = Math.max(0, times(isReturn ? 1 : -1, openThen(this)));
      return { due, ...own, credit, isReturn, isOrder, isPurchase: true, isKnown: true };
    },
    offers: (account) => !ScanPayGuard.isScanPayAccount(account),
  });

  isTotalSumDetailViewVisible = false;
  /** The server finds the supplier of each line, and the bill has none of its own. */
  isAutoMatchProvider = false;
  /** Goods go back to the wholesaler to whom the shop is linked. */
  isWr = false;
  /** Goods only go back, to whomever. */
  disablePositiveGoods = false;
  /** Its drafts lie apart: who begins a purchase doesn't go on with them. */
  private isNewReturn = false;
  /** The user wants to see on the lines whose goods they are. */
  showProvider = false;
  scanRemoveGoodsItem?: SaleFormSpecial = undefined;
  private readonly balances = new NewestAnswer();
  readonly returnPrices = new ReturnPrices(this);

  constructor() {
    super();
    makeObservable<PurchaseEditorStore, 'signedMoney'>(this, {
      isTotalSumDetailViewVisible: observable,
      isAutoMatchProvider: observable,
      isWr: observable,
      disablePositiveGoods: observable,
      showProvider: observable,
      setShowProvider: action,
      scanRemoveGoodsItem: observableRef,
      matchesSuppliers: computed,
      signedMoney: computed,
      totalSumDetailItems: computed,
      setKind: action,
      setSupplier: action,
      matchSuppliers: action,
      setIsTotalSumDetailViewVisible: action,
      removePurchasedGoods: action,
      removeReturnedGoods: action,
      removeQuilloGoods: action,
      removeNotAssociatedGoods: action,
    });
    // Whoever is chosen once more comes with what the device knows of him.
    reaction(
      () => this.customer,
      // Before he is paid it is asked for again.
      () => this.loadBalance().catch(() => undefined),
    );
  }

  protected get draftKind(): string {
    if (this.isWr) return 'PurchaseReturn';
    if (this.isOrder) return 'PurchaseOrder';
    return this.isNewReturn ? 'SupplierReturn' : 'Purchase';
  }

  get billSubType() {
    return this.isOrder ? BillSubType.PURCHASE_ORDER : BillSubType.PURCHASE;
  }

  override subtype() {
    return this.billSubType;
  }

  /** Sets what is made: an order takes no goods back, and a return brings none. */
  setKind({ isOrder = false, isWr = false, isNewReturn = false, isFormerReturn = false }: Kind) {
    this.isOrder = isOrder;
    this.isWr = isWr;
    this.isNewReturn = isNewReturn;
    this.disablePositiveGoods = isWr || isNewReturn || isFormerReturn;
  }

  /** Whether the setting counts for this bill. One that names its supplier is his. */
  get matchesSuppliers() {
    const { isOrder, isWr, type, customer } = this;
    return this.isAutoMatchProvider && !isOrder && !isWr && type !== 'edit' && !customer;
  }

  /** Lines name the suppliers of their goods, always where each gets a bill of his own. */
  get namesSuppliers() {
    const mayName = stores.commonStore.hasGeneralPermission(Generals.provider);
    return mayName && (this.showProvider || this.matchesSuppliers);
  }

  /** Each supplier gets a bill of his own, or the user says himself whose bill it is. */
  matchSuppliers(isOn: boolean) {
    if (isOn) {
      this.customer = null;
      // Nobody knows how several bills would share them.
      this.favorMoney = 0;
      this.otherCost = 0;
    }
    return this.saveAutoMatchSuppConfig(isOn);
  }

  // --- Sums

  private get signedMoney() {
    return plus(this.salesMoney, Number(this.scanRemoveGoodsItem?.money) || 0);
  }

  override get isReturn() {
    return this.signedMoney < 0;
  }

  override get totalMoney() {
    const { signedMoney, otherCost, favorMoney } = this;
    return this.toPrice(minus(plus(Math.abs(signedMoney), otherCost), favorMoney));
  }

  /** What was paid with an order: with this one, or with that of the goods on this bill. */
  private get deposit() {
    return this.type === 'edit' ? Number(this.originData?.main.prepaid) || 0 : 0;
  }

  /** An order itself names how its deposit was paid. */
  override get coveredMoney() {
    return this.isReturn || this.isOrder ? 0 : Math.min(this.deposit, this.totalMoney);
  }

  /** A purchase that is changed has its part in what the supplier's page says. */
  override get otherDebt() {
    const { main, fin } = this.originData ?? {};
    const isHis = this.type === 'edit' && Number(main?.compId) === Number(this.customer?.id);
    return Math.min(0, minus(this.customerBalance, (isHis && fin?.balance) || 0));
  }

  /** What the supplier has got in advance pays as much of it as it can. */
  override get creditMoney() {
    if (this.isReturn) return 0;
    const advance = supplierCredit(this.customer ?? {}, this.deposit);
    return Math.min(this.restMoney, this.type === 'edit' ? this.paidElsewhere(advance) : advance);
  }

  /** What a changed one was paid with before or since has no place on his balance any more. */
  override get creditTitle() {
    const isSettled = this.type === 'edit' && this.originData?.main.settledLater;
    return isSettled ? 'settledBesides' : super.creditTitle;
  }

  /** Of a changed one, what he got for it then or since, and of what it costs more by now what he still has. */
  private paidElsewhere(advance: number) {
    const { compId, totalMoney = 0, settledLater = 0 } = this.originData?.main ?? {};
    if (Number(compId) !== Number(this.customer?.id)) return 0;
    const added = Math.max(0, minus(this.totalMoney, totalMoney));
    return plus(settledLater, Math.min(advance, added));
  }

  get totalSumDetailItems() {
    return purchaseSums(this.detailItems, stores.commonStore.priceScale);
  }

  setIsTotalSumDetailViewVisible(isVisible: boolean) {
    this.isTotalSumDetailViewVisible = isVisible;
  }

  setShowProvider(isShown: boolean) {
    this.showProvider = isShown;
  }

  get scanSwitchOptions() {
    return [
      { key: 'add', title: t('purchase') },
      { key: 'separator' },
      { key: 'reduction', title: t('return') },
    ];
  }

  override async preparePayment() {
    await super.preparePayment();
    // A colleague may have paid him meanwhile.
    if (this.type !== 'edit') await this.loadBalance().catch(mentionError);
  }

  // --- Whose goods they are

  /** Who is paid for a saved bill is another's to change than what it says. */
  get keepsSupplier() {
    const isSaid = this.type === 'edit' && Number(this.originData?.main.compId) > 0;
    return isSaid && !PermissionSvc.hasPermission(Features.provider.update);
  }

  /** Another wholesaler doesn't take the goods that were picked for the last one. */
  clearsGoods(supplier: BillCustomer | null) {
    const { isWr, customer, SPUDetails, isFilling } = this;
    const isOther = isWr && customer && customer.id !== supplier?.id;
    return Boolean(isOther) && (SPUDetails.size > 0 || isFilling);
  }

  setSupplier(supplier: BillCustomer | null) {
    if (this.clearsGoods(supplier)) {
      this.entryPages.end();
      this.SPUDetails.clear();
      this.unconfirmedSPUDetails.clear();
    }
    this.customer = supplier;
  }

  async loadBalance() {
    const traderId = this.customer?.id;
    // A save that nobody heard of may have changed it already.
    if (!traderId || this.sent || (this.savedBill && this.type !== 'edit')) return;
    const request = readSupplierFigures(traderId, this.totalMoney);
    await this.balances.apply(request, ({ data }) => {
      if (this.customer?.id !== traderId) return;
      this.customer.balance = data.balance;
      this.customer.orderRestMoney = data.orderRestMoney;
      this.customer.openOrders = data.openOrders;
    });
  }

  /** Somebody has taken the saved bill back, and with it what was owed for it. */
  override async goOnAsNew() {
    const message = await super.goOnAsNew();
    await this.loadBalance().catch(() => undefined);
    return message;
  }

  async loadAutoMatchSuppConfig() {
    // For who can't choose a supplier each bill begins with those of its goods.
    const maySee = stores.commonStore.hasGeneralPermission(Generals.provider);
    try {
      const isOn = maySee ? await matchingSetting.load() : true;
      runInAction(() => {
        if (isOn !== undefined) this.isAutoMatchProvider = isOn;
      });
    } catch {
      // It stays as it was.
    }
  }

  async saveAutoMatchSuppConfig(isOn: boolean) {
    const former = this.isAutoMatchProvider;
    const set = (value: boolean) =>
      runInAction(() => {
        this.isAutoMatchProvider = value;
      });
    set(isOn);
    try {
      await matchingSetting.save(isOn);
    } catch {
      if (this.isAutoMatchProvider === isOn) set(former);
    }
  }

  // --- Goods that go back

  checkReturnGoodNum() {
    return findWrongReturns(
      this,
      BillApiSvc.checkAllGoodPurchaseNum,
      ({ overFlag }) => overFlag,
      ({ suppId }) => this.customer?.id ?? suppId,
    );
  }

  /** Asks a chain whether it takes the goods back, and whether a linked wholesaler hears of it. */
  async checkChainPurRefundVerify(skip = false): Promise<{ isUntold?: boolean }> {
    const lines = this.detailItems;
    if (skip || !lines.some(({ num }) => num < 0)) return {};
    const { id } = this.formData().main;
    const main = {
      // What it gives back already isn't given back once more.
      ...(id && { id }),
      autoMatchSuppFlag: this.matchesSuppliers ? 1 : 0,
      compId: this.customer?.id ?? 0,
      ...(this.isWr && { srcType: BillRecordType.WrReturn }),
    };
    const details = lines.map((line) => this.detailItem(line));
    const form = this.withHiddenPrices({ main, details });
    const { data } = await BillApiSvc.chainPurRefundVerify({ jsonParam: form });
    return { isUntold: data?.untoldFlag === 1 };
  }

  private removeLines(isWrong: (line: this['detailItems'][number]) => boolean) {
    for (const line of this.detailItems.filter(isWrong)) this.deleteDetailItem(line.key);
  }

  removePurchasedGoods() {
    this.removeLines(({ num }) => num >= 0);
  }

  removeReturnedGoods() {
    this.removeLines(({ num }) => num < 0);
  }

  removeQuilloGoods(spuIds: readonly (number | string)[]) {
    for (const id of spuIds) this.deleteSPUItem(id);
  }

  removeNotAssociatedGoods(skus: readonly Sku[]) {
    const keys = new Set(
      skus.map(({ spuId, colorId, sizeId }) => [spuId, colorId || 0, sizeId || 0].join('_')),
    );
    this.removeLines(({ goodsItem }) => keys.has(goodsItem.key));
  }

  // --- Opening

  override async loadEditor(
    originData: BillModel | null | undefined,
    type: EditorType = 'add',
    content: LoadedBill | null | undefined = originData,
  ) {
    await super.loadEditor(originData, type, content);
    // In a draft the user may have decided otherwise since.
    if (!originData || content !== originData) return;
    const suspended = type === 'pending' && originData.paramSnapshot?.rofa_pur_auto_match_supp;
    if (suspended === '1') {
      runInAction(() => {
        this.customer = null;
      });
    }
    // One that names its supplier, or goes back to a wholesaler, says nothing of the others.
    if (suspended && !this.customer && !this.isWr) this.saveAutoMatchSuppConfig(suspended === '1');
  }

  /** Where somebody began the bill who saw no prices, the goods say theirs to who does. */
  protected override loadContent(bill: LoadedBill, isSameBill: boolean, isCurrent: () => boolean) {
    const details = bill.details?.map((line) => {
      const { price, realPrice, ...rest } = line;
      return String(price) === '' ? rest : line;
    });
    return super.loadContent({ ...bill, details }, isSameBill, isCurrent);
  }

  protected override takeOverParts(bill: LoadedBill, isSameBill: boolean) {
    super.takeOverParts(bill, isSameBill);
    if (!isSameBill) return;
    this.scanRemoveGoodsItem = bill.specials?.find(({ matCode }) => matCode === REMOVED_GOODS);
  }

  protected override unknownParty() {
    Toast.show(t('noProviderReselect'));
    return null;
  }

  // --- Saving

  override formData() {
    const form = super.formData();
    const { scanRemoveGoodsItem, matchesSuppliers, isWr } = this;
    return this.withHiddenPrices({
      ...form,
      main: {
        ...form.main,
        autoMatchSuppFlag: matchesSuppliers ? 1 : 0,
        ...(matchesSuppliers && { compId: 0 }),
        ...(isWr && { srcType: BillRecordType.WrReturn }),
      },
      specials: scanRemoveGoodsItem ? [scanRemoveGoodsItem] : [],
    });
  }

  /** What goes back of a certain purchase says of which line. */
  override detailItem(line: BillDetailItem) {
    const boughtLineId = line.num < 0 ? line.originData?.boughtLineId : undefined;
    return { ...super.detailItem(line), ...(boughtLineId && { boughtLineId }) };
  }

  /** Its sums tell what the goods cost. */
  protected override get loadedHead() {
    return seesCosts() ? super.loadedHead : withoutFigures(super.loadedHead);
  }

  protected withHiddenPrices<Bill extends Parameters<typeof withoutPrices>[0]>(form: Bill) {
    return seesCosts() ? form : (withoutPrices(form) as Bill);
  }

  protected override send(form: Pick<SaleForm, 'isPend'>) {
    if (form.isPend === 1) {
      const paramSnapshot = { rofa_pur_auto_match_supp: this.matchesSuppliers ? '1' : '0' };
      return BillApiSvc.savePurchaseBill({ jsonParam: { ...form, paramSnapshot } });
    }
    const save = this.isOrder ? BillApiSvc.savePurchaseOrder : BillApiSvc.savePurchaseBill;
    return save({ jsonParam: form });
  }

  override updateList({ data }: Pick<ServerResponse<SaveReply>, 'data'>) {
    const { purchaseHistoryStore, partyLists } = stores;
    if (this.isOrder) {
      EventBus.emit(EventTypes.SYNC_PURCHASE_ORDER);
      EventBus.emit(EventTypes.SYNC_PURCHASE_ORDER_DETAILS);
      // It may have been paid in advance.
      EventBus.emit(EventTypes.SYNC_RCBILL);
    } else {
      EventBus.emit(EventTypes.SYNC_PURCHASE);
      EventBus.emit(EventTypes.REFRESH_GOODS_INV);
      if (this.type === 'edit') purchaseHistoryStore?.updateBill(data.val, BillSubType.PURCHASE);
      else purchaseHistoryStore?.showNewest(BillSubType.PURCHASE);
      purchaseHistoryStore?.reloadBillWithBillSubType(BillSubType.PURCHASE_DETAILS);
    }
    if (this.type === 'pending') {
      loadInBackground(async () => purchaseHistoryStore?.pendingStore?.loadPendingBill());
    }
    const { customer } = this;
    if (customer) partyLists?.renewParty(customer.id, 'supplier');
  }

  /** The goods of a changed one that cost what it said before. */
  private get formerlyPriced() {
    const saved = (this.type === 'edit' && this.originData?.details) || [];
    const isKept = ({ goodsItem, realPrice }: BillDetailItem) =>
      saved.some(
        (line) => line.tenantSpuId === goodsItem.tenantSpuId && line.realPrice === realPrice,
      );
    const kept = this.detailItems.filter(isKept);
    return [...new Set(kept.map(({ goodsItem }) => goodsItem.tenantSpuId))];
  }

  override billResult(response?: { data?: Partial<SaveReply> }) {
    const mayName = stores.commonStore.hasGeneralPermission(Generals.provider);
    return Object.assign(super.billResult(response), {
      // Without money, such as for who may not know costs, only the pieces tell.
      isReturn: this.signedMoney ? this.isReturn : this.totalNum < 0,
      ...(!seesCosts() && { payway: HIDDEN, totalMoney: HIDDEN, totalSum: HIDDEN }),
      ...(this.matchesSuppliers && { customer: t('matchedByGoods') }),
      ...(!mayName && { customer: HIDDEN }),
      printTag: this.detailItems.some(({ num }) => num > 0),
      formerlyPriced: this.formerlyPriced,
    });
  }

  override endSession() {
    super.endSession();
    this.isAutoMatchProvider = false;
  }

  override reset() {
    super.reset();
    this.scanRemoveGoodsItem = undefined;
    this.isTotalSumDetailViewVisible = false;
  }
}
