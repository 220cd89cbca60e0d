import { computed, makeObservable, observable, runInAction } from 'mobx';
import { forgetMeantDay } from '../../components/popup/isDateMeant';
import { loadInBackground } from '../../core/loading/loadAgain';
import { DateUtl } from '../../core/numbers/DateUtl';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { renewBillParameters } from '../../core/parameters/parameterLoaders';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import { customerProviderLookup } from '../../customer/customerProviderLookup';
import { GoodsItem } from '../../db/GoodsItem';
import type { Stock } from '../../goods/GoodsApi';
import { isChangedMeanwhile } from '../../net/changedMeanwhile';
import type { KZError } from '../../net/KZError';
import type { ServerResponse } from '../../net/NetClient';
import { NetErrorType } from '../../net/NetErrorType';
import { BillRecordType } from '../BillRecordType';
import { billKind } from '../billKinds';
import type { BillFullMain } from '../details/BillFullRecord';
import { GIFT_LINE, isGiftLine } from '../giftLine';
import type { BillPayment } from '../payment/BillPayment';
import { isHis, leftOpen } from '../payment/openThen';
import { OFF_DEBT, OPEN, PURSE, type Said } from '../payment/paymentOf';
import type { MoneyDay, SaleForm, SaleFormLine } from '../saleForm';
import { answerTo } from './answerTo';
import { askPriceOfAll } from './askPriceOfAll';
import type { SaveReply } from './BillApiSvc';
import type { BillCustomer } from './BillCustomer';
import type { BillDetailItem } from './BillDetailItem';
import { BillEditorStore } from './BillEditorStore';
import type { BillModel } from './BillModel';
import { BillResult } from './BillResult';
import { createSaleTrackingBridge } from './createSaleTrackingBridge';
import { FormerDeals } from './FormerDeals';
import { joinedLines } from './joinedLines';
import type { LoadedBill, LoadedLine } from './LoadedBill';
import { loadSavedGoods } from './loadSavedGoods';
import { payTexts } from './payTexts';
import { contentOf, type SentBill } from './SentBill';

/** A bill about goods that come or go, and whose they are. */
export abstract class CoreBillEditorStore extends BillEditorStore {
  customer: BillCustomer | null = null;
  /** How it is paid; a bill that nobody pays has none. */
  readonly accounts?: BillPayment = undefined;
  /** What the server wanted to know before the save, in the words to which the user agreed. */
  consent?: string = undefined;
  moneyDay?: MoneyDay = undefined;
  /** What went out of a bill before its answer got lost, now that it is corrected. */
  private corrected?: SentBill;

  readonly formerDeals = new FormerDeals(this);
  /** What the shop has of the goods on the bill, by their key, as it was read last. */
  readonly shopStock = observable.map<string, Stock>({}, { deep: false });
  /** Reports how sales are made. */
  tracking = createSaleTrackingBridge(this);

  constructor() {
    super();
    makeObservable(this, {
      customer: observable,
      totalSum: computed,
      balance: computed,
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

  /** Goods may come back on it, instead of going out. */
  get enableNegativeGoods() {
    return !this.isOrder;
  }

  override get hasContent() {
    return super.hasContent || Boolean(this.customer);
  }

  /** More comes back than is taken. */
  get isReturn() {
    return this.salesMoney < 0;
  }

  /** What the accounts get. */
  get totalSum() {
    return this.accounts?.total ?? 0;
  }

  /** Paid less due: above 0 to the customer's credit, below 0 open. */
  get balance() {
    return this.toPrice(minus(this.paidMoney, this.totalMoney));
  }

  /** On whichever way. */
  get paidMoney() {
    return plus(this.totalSum, this.coveredMoney, this.storedMoney);
  }

  /** What is to be paid in any way. */
  get payableMoney() {
    return this.toPrice(Math.max(0, minus(this.totalMoney, this.coveredMoney)));
  }

  /** What its payment asks for, as long as nothing is let off. */
  get askedMoney() {
    const { totalMoney, favorMoney, coveredMoney } = this;
    return this.toPrice(Math.max(0, minus(plus(totalMoney, favorMoney), coveredMoney)));
  }

  /** What the accounts are to get. */
  get restMoney() {
    return Math.max(0, minus(this.payableMoney, this.storedMoney));
  }

  get customerBalance() {
    return Number(this.customer?.balance) || 0;
  }

  /** What is owed beside this bill, below 0. */
  get otherDebt() {
    return Math.min(0, this.customerBalance);
  }

  /** What is owed for the very goods that come back with it. */
  get endedDebt() {
    return 0;
  }

  /** What nobody has to pay now. */
  get coveredMoney() {
    return 0;
  }

  /** The fee that comes with a later bill of the same order. */
  get laterCost() {
    return 0;
  }

  /** What of it was paid in advance, by nothing that the bill names. */
  get creditMoney() {
    return 0;
  }

  /** What that is called. */
  get creditTitle(): TextKey {
    return 'payFromCredit';
  }

  /** What the customer pays from money that the shop keeps for him. */
  get storedMoney() {
    return 0;
  }

  subtype() {
    return billKind(this.billType).subtype;
  }

  /** The same as `commitGoodsItems`, once somebody has said which pieces the typed prices are for. */
  async commitGoodsItemsAsync() {
    await askPriceOfAll(this, this.unConfirmDetailsItems);
    await this.commitGoodsItems();
  }

  // --- Quantities in pickers

  itemNum(goodsItem: GoodsItem, kind: 'take' | 'return'): number | undefined {
    const isTaken = kind === 'take';
    const lines = this.SPUDetails.get(String(goodsItem.spuID))?.detailItems ?? [];
    const counted =
      this.mode === 'SKU'
        ? this.linesLike({ goodsItem, num: isTaken ? 1 : -1 })
        : lines.filter(({ num }) => num >= 0 === isTaken);
    return this.toPrice(plus(0, ...counted.map(({ num }) => num))) || undefined;
  }

  takeItemNum(goodsItem: GoodsItem) {
    return this.itemNum(goodsItem, 'take');
  }

  returnItemNum(goodsItem: GoodsItem) {
    return this.itemNum(goodsItem, 'return');
  }

  // --- Paying

  typeFavorMoney(money: number) {
    this.favorMoney = money;
  }

  typeOtherCost(money: number) {
    this.otherCost = money;
  }

  /** All of it is paid later. */
  payNothing() {
    this.accounts?.payNothing();
  }

  /** The paying screen opens. */
  async preparePayment() {
    this.setPayAccounts();
  }

  setPayAccounts() {
    // It went out once, though nobody heard that it has arrived: who paid how was decided then.
    const sent = this.sent ?? this.heldAsSaved;
    if (sent && !this.accounts?.isOpen) this.repeatPayment(sent);
    this.accounts?.open(this.savedPayways, this.leftThen, isHis(this));
  }

  /** The rest of a saved bill is still owed. What he has paid since came off his balance, which pays the rest, too. */
  private get leftThen(): Said | undefined {
    const { totalMoney = 0, settledLater = 0 } = this.originData?.main ?? {};
    const isReturn = Number(totalMoney) < 0;
    if (isReturn !== this.isReturn) return undefined;
    if (minus((isReturn ? -1 : 1) * leftOpen(this), settledLater) > 0)
      return isReturn ? OFF_DEBT : OPEN;
    const isBalance = settledLater > 0 && !stores.commonStore.keepsDebtApart;
    return isBalance ? { way: PURSE, takes: 'most', isSaved: true } : undefined;
  }

  /** The paying screen has gone. What was said there stays for the next time. */
  resetPay() {
    this.accounts?.leave();
  }

  // --- Saving

  /** The line of a sale from which pieces come back, whoever brings them. */
  originOf({ num, originData }: BillDetailItem) {
    return num < 0 ? originData?.relBillDetId : undefined;
  }

  /** A line as the server takes it. */
  detailItem(line: BillDetailItem): SaleFormLine {
    const { goodsItem, isGift, originData } = line;
    const relBillDetId = this.type === 'edit' ? undefined : this.originOf(line);
    const { vxCaption, ...saved }: Partial<LoadedLine> = (this.type === 'edit' && originData) || {};
    return {
      ...saved,
      ...(relBillDetId && { relBillDetId }),
      tenantSpuId: goodsItem.spuID,
      colorId: goodsItem.colorID as number,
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
      ...(isGift && { typeId: GIFT_LINE }),
    };
  }

  /** The bill was saved without anybody hearing of it: the next save changes it. */
  async continueSavedBill({ val, ver }: SaveReply) {
    this.savedBill = { id: val, ver };
    this.corrected = this.sent;
    this.sent = undefined;
  }

  /** Whether a bill that went out was for the customer and the goods that are on it now. */
  protected isSameAs({ content }: SentBill) {
    const { customer, goods } = contentOf(this.formData());
    return content.customer === customer && content.goods === goods;
  }

  /** Nobody has agreed yet that another customer owes a part, or that one does of other goods. */
  protected repeatPayment(sent: SentBill) {
    const { payAccounts, dueMoney } = sent;
    if (!payAccounts.length && dueMoney === undefined) return;
    this.accounts?.repeat(payAccounts, this.isSameAs(sent) ? dueMoney : undefined);
  }

  /** Where a correction is refused, the bill can still stay as it was saved: the next attempt asks again. */
  get heldAsSaved() {
    return this.corrected?.hashKey === this.hashkey ? this.corrected : undefined;
  }

  /** Hands the form to the server's method for this kind of bill. */
  protected abstract send(form: SaleForm): Promise<ServerResponse<SaveReply>>;

  /** Lets the lists know of the saved bill. */
  abstract updateList(response: Pick<ServerResponse<SaveReply>, 'data'>): void;

  /** The form as it is saved, when nothing is left to be worked out. */
  protected async finalForm(): Promise<SaleForm> {
    return this.formData();
  }

  /** What a changed bill had in its head goes back with it: a server may replace the record. */
  protected get loadedHead(): object {
    const main: Partial<BillFullMain> = (this.type === 'edit' && this.originData?.main) || {};
    // Whoever shares the bill no more has no part in it.
    const { vxCaption, ownerIds, ...head } = main;
    return head;
  }

  async save(verifyCode?: string): Promise<ServerResponse<SaveReply>> {
    this.hashkey ||= this.getHashkey();
    const form = await this.finalForm();
    const stoppedNote = this.accounts?.stoppedNote;
    if (stoppedNote) throw new Error(stoppedNote);
    this.accounts?.hold();
    const former = this.sent;
    await this.noteSending(form);
    try {
      const { consent, moneyDay } = this;
      const main = { ...this.loadedHead, ...form.main };
      return await answerTo(this.send({ verifyCode, consent, moneyDay, ...form, main }), form.main);
    } catch (error) {
      // An earlier attempt may still be without an answer.
      if ((error as KZError).type === NetErrorType.BusinessError) {
        this.sent = former ?? this.heldAsSaved;
        this.accounts?.release();
        forgetMeantDay(this);
        // The device may have missed what was changed elsewhere.
        const loads = [renewBillParameters, () => stores.accountsStore.refresh()];
        await Promise.all(loads.map(loadInBackground));
      }
      // What went out over the older record hasn't arrived, and can't any more.
      if (isChangedMeanwhile(error)) this.sent = undefined;
      if (isChangedMeanwhile(error) && (await this.renew?.())) (error as Error).message = '';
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
    if (list) loadInBackground(() => list.loadPendingBill());
    return response;
  }

  /** Keeps with the draft that the bill goes out: should the answer get lost, it can be asked for. */
  private async noteSending(form: SaleForm) {
    this.sent = this.asSent(form);
    await this.writeDraft();
  }

  protected asSent(form: SaleForm): SentBill {
    const { hashKey, id, ver } = form.main;
    return {
      hashKey,
      id,
      ver,
      content: contentOf(form),
      result: this.billResult(),
      onlineMoney: this.accounts?.scanMoney ?? 0,
      payAccounts: this.accounts?.filled ?? [],
      dueMoney: this.accounts?.due,
    };
  }

  formData(): SaleForm {
    const { originData, savedBill, isReturn, staff, staffs } = this;
    const isEdit = this.type === 'edit';
    const { enableKPIAverage, shopId } = stores.commonStore;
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
      payways: this.accounts?.payways ?? [],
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
      totalSum: Math.abs(this.paidMoney),
      isReturn: this.isReturn,
      isOrder: this.isOrder,
      isChanged: this.type === 'edit',
      enableBillAgain: this.enableBillAgain,
      payway: this.payTexts.join(', '),
      favorMoney: this.favorMoney,
      date: this.date,
    });
  }

  /** The same of the bill that went out, even if the editor holds another payment by now. */
  sentResult(response: ServerResponse<SaveReply>): BillResult {
    if (!this.sent) return this.billResult(response);
    return Object.assign(new BillResult(), this.sent.result, this.answerFields(response.data));
  }

  /** What only the server's answer says. */
  protected answerFields(answer: Partial<SaveReply> = {}): Partial<BillResult> {
    const { val, ids, billNo, ver } = answer;
    return { val, ids, billNo, ver };
  }

  // --- What the customer bought before

  /** The customer's last and return prices are there before the line gets its price. */
  override addDetailItem(goodsItem: GoodsItem, num = 1, isGift = false): void | Promise<void> {
    const { minusPreferentialMoney } = stores.commonStore;
    const hasFormerPrice = this.customer
      ? num < 0 || !goodsItem.isSpecialPrice
      : num < 0 && minusPreferentialMoney;
    if (this.priceType !== 'sale' || !hasFormerPrice) {
      return super.addDetailItem(goodsItem, num, isGift);
    }
    return this.addWithFormerPrices(goodsItem, num, isGift);
  }

  override reset() {
    super.reset();
    this.tracking = createSaleTrackingBridge(this);
    this.customer = null;
    this.consent = undefined;
    this.moneyDay = undefined;
    this.corrected = undefined;
    this.resetPay();
    this.accounts?.close();
    if (this.accounts) this.accounts.scanPaySubmitted = false;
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
    const { main } = bill;
    const { details: saved = [] } = bill;
    const details = this.hasPricesApart ? saved : joinedLines(saved);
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
      this.favorMoney = main.favorMoney ?? 0;
    });
  }

  /** Whose bill it is when the device doesn't know him. */
  protected unknownParty(id: number, name: string): BillCustomer | null {
    return { id, name };
  }

  /** Everything but the goods and whose bill it is. */
  protected takeOverParts(bill: LoadedBill, isSameBill: boolean) {
    const { main } = bill;
    this.rem = main.rem ?? '';
    this.otherCost = main.otherCost ?? 0;
    if (isSameBill) this.date = this.dateOf(bill);
  }

  findParty(id: number): Promise<BillCustomer> {
    const isSupplier = billKind(this.billType).party === 'provider';
    return isSupplier
      ? customerProviderLookup.fetchProviderItem(id)
      : customerProviderLookup.fetchCustomerItem(id);
  }

  /** A bill is of the day on which it is finished, unless it was dated by hand. */
  private dateOf({ main, draftNotes }: LoadedBill) {
    const { proDate, hashKey, createdDate, updatedDate } = main;
    const openedAt = Number(String(hashKey).split(' ').at(-1));
    // The key may be older than its first goods; who suspends a bill says only when he did.
    const times = [openedAt, createdDate, updatedDate].filter(Boolean);
    const proposed = draftNotes?.proposedDate
      ? [draftNotes.proposedDate]
      : times.map((time) => DateUtl.dateStr(time));
    const isChosen = this.type === 'edit' || !proposed.includes(String(proDate));
    return isChosen ? DateUtl.dateStr(proDate) : this.proposedDate;
  }

  private putLines(details: LoadedLine[], goods: GoodsItem[]) {
    for (const [index, saved] of details.entries()) {
      const { num, rem = '', unit } = saved;
      // A copy from another kind of bill says no prices, nor does a bill whose prices are hidden.
      const { price = this.getPrice(goods[index]) } = saved;
      const { realPrice = this.realPriceOf(goods[index], price, num < 0) } = saved;
      const line = this.newLine(goods[index], {
        num,
        price,
        realPrice,
        rem,
        unit,
        originData: saved,
        isSaved: this.type === 'edit',
      });
      const isGift = isGiftLine(saved);
      // Each line of a saved bill stays itself, for others know it by its id, and so does what comes back of one.
      const isItself = line.isSaved || saved.relBillDetId || saved.boughtLineId;
      this.join(line, isGift, isItself ? undefined : this.lineAt(line, isGift));
    }
    if (this.goodsOrderBy !== 'desc') return;
    // Saved as they were shown, the latest first.
    const styles = [...this.SPUDetails].reverse();
    this.SPUDetails.clear();
    for (const [id, style] of styles) this.SPUDetails.set(id, style);
  }

  get savedPayways() {
    return this.type === 'edit' ? (this.originData?.payways ?? []) : undefined;
  }

  /** How it is paid, in words. */
  get payTexts() {
    return this.accounts ? payTexts(this, this.accounts) : [];
  }

  private async addWithFormerPrices(
    goodsItem: GoodsItem,
    num: number,
    isGift: boolean,
  ): Promise<void> {
    const { customer, hashkey } = this;
    // What can't be read keeps nobody from selling: he is asked before the payment.
    const prices = await this.formerDeals.pricesOf(goodsItem).catch(() => []);
    if (this.hashkey !== hashkey) return;
    // The prices are those of somebody else.
    if (this.customer?.id !== customer?.id) return this.addDetailItem(goodsItem, num, isGift);
    // The goods themselves may be sold to somebody else next.
    const [lastPrice, returnPrice] = prices;
    const priced = GoodsItem.copy(goodsItem, { lastPrice, returnPrice });
    runInAction(() => super.addDetailItem(priced, num, isGift));
  }
}
