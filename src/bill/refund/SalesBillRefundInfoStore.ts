import { makeAutoObservable, runInAction } from 'mobx';
import { DateUtl } from '../../core/numbers/DateUtl';
import { divide, minus, plus, times } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import type { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { amountInField, moneyText } from '../../core/texts/moneyText';
import { bracketed, listed } from '../../core/texts/punctuation';
import type { Account } from '../../finance/accountApi';
import { askTwice } from '../../net/askTwice';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { BillRecordType } from '../BillRecordType';
import type { BillFullLine, BillFullPayWay, BillFullRecord } from '../details/BillFullRecord';
import { roundAmount } from '../editor/roundAmount';
import { BillPayment } from '../payment/BillPayment';
import { isOnline, isPaidOnline, ONLINE } from '../payment/onlineWays';
import { GIFTS, LATER, lessen, OPEN, PURSE, type Said, type Way } from '../payment/paymentOf';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import { payWayName } from '../payWayName';
import { coinMode } from '../RoundMode';
import { HIDDEN_CODE } from './hiddenCode';
import { RefundSvc } from './RefundSvc';
import { isSentByHand, PayTypeValues, RefundAccountsTypes, RefundPayTypes } from './refundAccounts';
import { refundKey } from './refundKey';
import { splitRefund } from './splitRefund';
import { withoutChange } from './withoutChange';

type RefundAccount = Pick<Account, 'name' | 'chanId'> & { id?: number };

/** A row of the form: a choice, a tick, or a text. */
export interface RefundFormItem {
  key: string;
  title: string;
  value: boolean | string;
  account?: RefundAccount;
}

export interface RefundFormGroup {
  key: 'refundMethod' | 'refundAccount' | 'effects' | 'security' | 'remark';
  title?: string;
  items: RefundFormItem[];
}

/** The state of a coupon that nobody has used yet. */
const USABLE = 1;
const { STORED_PAY, STORED_BONUS } = RefundAccountsTypes;

export const leftOf = ({ num, returnNum = 0 }: BillFullLine) => minus(num, returnNum);

const isGift = ({ typeId }: BillFullPayWay) => Number(typeId) === PayTypeValues.STORED_BONUS;

/** Its account can take part in nothing any more. What came online goes back there as long as scan pay is open. */
function isStopped(way: BillFullPayWay) {
  const { availableAccounts } = stores.accountsStore;
  const isKnown = availableAccounts.length > 0;
  if (!isKnown || !way.accountId || isOnline(way)) return false;
  return !availableAccounts.some(({ id }) => id === Number(way.accountId));
}

interface AccountRow {
  way: Way;
  account: RefundAccount;
  money: number;
}

const isScanRow = ({ account }: AccountRow) => ScanPayGuard.isScanPayAccount(account);

/** A refund of a saved sale: which money goes back, on which ways. */
export class SalesBillRefundInfoStore {
  /** By the line's id. */
  readonly refundNums: ReadonlyMap<number, number>;
  readonly saveKey: SaveKey;
  /** How the money goes back, beside gift money: nobody gets that in cash. */
  readonly accounts = new BillPayment({
    bill: () => ({
      due: minus(this.payableMoney, this.giftShare),
      has: { [PURSE]: this.payableMoney },
      isReturn: true,
    }),
    offers: (account) => !ScanPayGuard.isScanPayAccount(account) || this.canGoOnline,
  });
  /** The cashier takes the goods back though it is late. */
  private isLateConfirmed = false;
  /** Somebody wants each way to get back what it had paid, where that is possible. */
  private wantsOriginal?: boolean = undefined;
  /** What was proposed, as long as nobody says otherwise. */
  private proposed?: readonly Said[] = undefined;
  /** How much gift money somebody has typed. */
  private typedGift?: number = undefined;
  /** Gift money has a purse of its own; unknown until it is read. */
  private isGiftApart?: boolean = undefined;
  /** What the server says of what else goes with the goods, where it says it. */
  private goes?: Awaited<ReturnType<typeof RefundSvc.goesAlong>> = undefined;
  /** What somebody has ticked, or no longer. */
  private readonly ticked = new Map<string, boolean>();
  private texts: Partial<Record<RefundFormGroup['key'], string>> = {};

  /** Without quantities the whole bill comes back. */
  constructor(
    readonly billItem: BillFullRecord,
    refundNums?: ReadonlyMap<number, number>,
  ) {
    this.refundNums = refundNums ?? new Map(this.soldLines.map((line) => [line.id, leftOf(line)]));
    this.saveKey = refundKey(billItem.main);
    makeAutoObservable<this, 'proposed'>(this, {
      billItem: false,
      refundNums: false,
      saveKey: false,
      accounts: false,
      proposed: false,
    });
    // A page makes the store while it is drawn.
    runInAction(() => {
      this.accounts.open();
      this.propose();
    });
  }

  private get soldLines() {
    return (this.billItem.details ?? []).filter((line) => line.num > 0 && leftOf(line) > 0);
  }

  get selectedSkus() {
    return this.soldLines.filter(({ id }) => this.numOf(id) > 0);
  }

  private numOf(id: number) {
    return this.refundNums.get(id) ?? 0;
  }

  get totalNum() {
    return this.selectedSkus.reduce((sum, { id }) => plus(sum, this.numOf(id)), 0);
  }

  private priceOf({ moneyForReturn = 0, ...line }: BillFullLine) {
    return divide(moneyForReturn, leftOf(line as BillFullLine));
  }

  /** Where there are no smaller coins, a part of what was paid is rounded to them. */
  private get coins() {
    const { salesRoundoffMode, salesPriceRoundoffMode, salesDetailRoundoffMode } =
      stores.commonStore;
    return coinMode([salesRoundoffMode, salesPriceRoundoffMode, salesDetailRoundoffMode]);
  }

  /** Rounded by line, so that refunds in portions add up to what was paid. */
  private moneyOf(line: BillFullLine) {
    const money = times(this.priceOf(line), this.numOf(line.id));
    const isRest = this.numOf(line.id) >= leftOf(line);
    return roundAmount(money, isRest ? undefined : this.coins, stores.commonStore.priceScale);
  }

  /** What all goods bring that haven't come back yet. */
  private get worthLeft() {
    return this.soldLines.reduce((sum, line) => plus(sum, line.moneyForReturn ?? 0), 0);
  }

  /** What the goods were paid with. */
  get totalMoney() {
    return this.selectedSkus.reduce((sum, line) => plus(sum, this.moneyOf(line)), 0);
  }

  /** Of that the customer never paid so much; he won't owe it any more. */
  private get unpaidMoney() {
    return this.unpaidOf(this.totalMoney);
  }

  private unpaidOf(money: number) {
    return Math.min(this.billItem.main.unpaidMoney ?? 0, money);
  }

  /** What there is to give back. */
  get payableMoney() {
    return minus(this.totalMoney, this.unpaidMoney);
  }

  /** What a voucher had paid of these goods: it stays with the others, and comes back with the last of them. */
  get voucherMoney() {
    const { billGroupon, details = [] } = this.billItem;
    if (!billGroupon?.deductionMoney || this.isLastRefund) return 0;
    const sold = details.filter(({ num }) => num > 0);
    const all = plus(0, ...sold.map(({ money }) => money));
    const back = this.selectedSkus.map(({ id, money, num }) =>
      times(divide(money, num), this.numOf(id)),
    );
    const share = divide(times(billGroupon.deductionMoney, plus(0, ...back)), all);
    return NumberUtl.toFixed(share, stores.commonStore.priceScale);
  }

  /** What nobody can know at the till: a free piece that comes back leaves its share with the others. */
  get keptNote() {
    const { lostOffer } = this.goes ?? {};
    if (!lostOffer) return undefined;
    const { soldLines } = this;
    const numLeft = (line: BillFullLine) => minus(leftOf(line), this.numOf(line.id));
    const num = soldLines.reduce((sum, line) => plus(sum, numLeft(line)), 0);
    // Of cents that are rounded already, one would be missing: half of 558 is 279.
    const due = soldLines.reduce(
      (sum, line) => plus(sum, times(this.priceOf(line), numLeft(line))),
      lostOffer,
    );
    const paid = moneyText(minus(this.worthLeft, this.totalMoney));
    return t('keptCostsLess', { num, due: moneyText(due), paid });
  }

  get hasCustomer() {
    return this.billItem.main.compId > 0;
  }

  get usedOnlinePay() {
    return this.paidWays.some(isPaidOnline);
  }

  get onlinePayMaxRefundMoney() {
    return this.billItem.main.onlinePayMoneyRemain ?? 0;
  }

  get enableReturnToOriginal() {
    const lines = this.billItem.details ?? [];
    const all = lines.reduce((sum, { num }) => plus(sum, num), 0);
    const isWhole = lines.every(({ num }) => num > 0) && this.totalNum === all;
    // A deposit or a later bill may have paid a part, or the sale's own pay lines an earlier debt as well.
    const isCovered = this.originalMoney === this.payableMoney;
    // What has no answer is repeated as it was sent.
    const isOpen = this.saveKey.isInDoubt || !this.originalWays.some(isStopped);
    return Boolean(this.billItem.canRefundViaOriginalPath) && isWhole && isCovered && isOpen;
  }

  /** The goods that are left all come back. */
  get isLastRefund() {
    return this.soldLines.every((line) => this.numOf(line.id) >= leftOf(line));
  }

  /** So much of its cash goes with them: their share, where the server doesn't say it. */
  private get cashBack() {
    const { flag, giftsMoney = 0 } = this.billItem.billedCash ?? {};
    if (this.goes || flag !== 1) return this.goes?.cash ?? 0;
    const { worthLeft } = this;
    const share = this.isLastRefund || !worthLeft ? 1 : divide(this.totalMoney, worthLeft);
    return NumberUtl.toFixed(times(giftsMoney, share), stores.commonStore.priceScale);
  }

  /** So much goes off what he owes besides. What he never paid of these goods ends with them. */
  private get offDebt() {
    if (stores.commonStore.keepsDebtApart) return 0;
    return Math.max(0, minus(this.goes?.offDebt ?? 0, this.unpaidMoney));
  }

  private get paidWays() {
    return (this.billItem.payways ?? []).filter(
      ({ payFlag, money }) => Number(payFlag) === 1 && money > 0,
    );
  }

  /** The sale's own pay lines, less the change that went out of the drawer. */
  private get originalWays() {
    const paid = this.paidWays.reduce((sum, { money }) => plus(sum, money), 0);
    const { worthLeft } = this;
    const change = Math.max(0, minus(paid, minus(worthLeft, this.unpaidOf(worthLeft))));
    return withoutChange(this.paidWays, change).filter(({ money }) => money > 0);
  }

  /** What each way can still bring back. Of several, only the server knows which one an earlier refund has used. */
  private get waysBack() {
    const { waysBack, main } = this.billItem;
    const isClear = !main.returnFlag || this.paidWays.length === 1;
    return waysBack ?? (isClear ? this.originalWays : []);
  }

  private get originalMoney() {
    return this.originalWays.reduce((sum, { money }) => plus(sum, money), 0);
  }

  get returnDeductionScore() {
    const sum = this.selectedSkus.reduce(
      (score, { id, num, deductionScore = 0 }) =>
        plus(score, times(divide(this.numOf(id), num), deductionScore)),
      0,
    );
    return NumberUtl.toFixed(sum, 2);
  }

  private get canGoOnline() {
    return this.usedOnlinePay && this.onlinePayMaxRefundMoney > 0;
  }

  /** The sale's money goes back the way it came. */
  get returnToOriginal() {
    const isClosed = stores.commonStore.scanPayClosed && this.usedOnlinePay;
    return (this.wantsOriginal ?? !this.offDebt) && this.enableReturnToOriginal && !isClosed;
  }

  /** What else ends or comes back with the goods. */
  private get effects(): RefundFormItem[] {
    const { billItem, isLastRefund, cashBack, goes } = this;
    const { main, billGroupon, hasRefundableCoupons, billGivenCoupons = [] } = billItem;
    const { useScore } = stores.commonStore;
    const rows: [key: string, title: string, applies: boolean, isOn?: boolean][] = [
      [
        'returnUsedScore',
        t('returnUsedScore', { n: this.returnDeductionScore }),
        useScore && Math.abs(Number(main.usedScore)) > 0,
      ],
      ['deductScore', t('deductScore'), useScore && Number(main.score) > 0],
      // A coupon took something off all goods, so it comes back with the last of them.
      ['returnUsedCoupons', t('returnUsedCoupons'), !!hasRefundableCoupons && isLastRefund],
      // What is left of the sale may still be worth them.
      [
        'deleteGrantCoupons',
        t('invalidateGrantedCoupons'),
        billGivenCoupons.some(({ flag }) => flag === USABLE),
        goes?.coupons ?? isLastRefund,
      ],
      ['deleteBilledCash', t('takeBackCash', { money: moneyText(cashBack) }), cashBack > 0],
      [
        'revokeGroupon',
        t('revokeGrouponUse'),
        Boolean(billGroupon) && !Number(billGroupon?.revokeFlag) && isLastRefund,
      ],
    ];
    return rows.flatMap(([key, title, applies, isOn = true]) =>
      applies ? [{ key, title, value: this.ticked.get(key) ?? isOn }] : [],
    );
  }

  private get methodRows(): RefundFormItem[] {
    const { returnToOriginal } = this;
    const choices = { returnToOriginal, returnToAccounts: !returnToOriginal };
    return Object.entries(choices).map(([key, value]) => {
      return { key, title: t(key as TextKey), value };
    });
  }

  private get purseMoney() {
    return plus(this.accounts.moneyOn(PURSE), this.isGiftApart ? 0 : this.gift);
  }

  /** The customer owes more than goes to his purse: none of it is there to be spent. */
  private get isOffDebt() {
    return !this.returnToOriginal && this.offDebt > 0 && this.purseMoney <= this.offDebt;
  }

  /** The accounts that can give money back, and what the shop keeps for the customer. */
  private get accountRows(): AccountRow[] {
    const { accounts, hasCustomer, isGiftApart, gift, purseMoney: money } = this;
    const rows = accounts.items.map(({ account, value }): AccountRow => {
      return { way: account.id, account, money: value };
    });
    if (!hasCustomer || isGiftApart === undefined) return rows;
    const title = isGiftApart ? 'storedPrincipal' : 'rechargePay';
    const purse = { name: t(this.isOffDebt ? 'confirmOffDebt' : title), chanId: STORED_PAY };
    const gifts = { name: t('storedGift'), chanId: STORED_BONUS };
    const online = rows.filter(isScanRow);
    return [
      ...online,
      { way: PURSE, account: purse, money },
      ...(isGiftApart ? [{ way: GIFTS, account: gifts, money: gift }] : []),
      ...rows.filter((row) => !online.includes(row)),
    ];
  }

  private split(money: number) {
    return splitRefund(money, this.waysBack, stores.commonStore.priceScale, this.coins);
  }

  /** What gift money had paid of these goods: it is that again. */
  private get giftShare() {
    return this.split(this.payableMoney).find(isGift)?.money ?? 0;
  }

  private get gift() {
    return this.typedGift ?? this.giftShare;
  }

  /** The money goes off what he owes besides, or back the way it came, as long as nobody says otherwise. */
  private propose() {
    const { accounts, proposed, offDebt, giftShare } = this;
    if (proposed && accounts.said !== proposed) return;
    const { usual } = accounts;
    const ways = this.split(this.payableMoney).filter((way) => !isGift(way));
    const amounts = ways.map((way): Said => {
      const isClosed = stores.commonStore.scanPayClosed && isOnline(way);
      const account = isClosed ? usual?.id : way.accountId;
      const isStored = Number(way.typeId) === PayTypeValues.STORED;
      return { way: isStored ? PURSE : Number(account), money: way.money };
    });
    const owed = Math.min(offDebt, minus(this.payableMoney, giftShare));
    const left = lessen(amounts.reverse(), owed, { due: 0, usual: LATER });
    const off = { way: PURSE, money: owed };
    const said = owed ? [off, ...left] : left;
    accounts.say([...said.map((one) => ({ ...one, isSaved: true, yields: true })), OPEN]);
    this.proposed = accounts.said;
  }

  /** Which account is stopped, as long as its money has no other one. */
  get stoppedNote() {
    return this.returnToOriginal ? undefined : this.accounts.stoppedNote;
  }

  /** The groups and rows that are shown and sent. */
  get visibleGroups() {
    const { texts } = this;
    const accounts = this.accountRows.map(({ account, money }) => ({
      key: String(account.id ?? account.chanId),
      title: account.name,
      value: money ? amountInField(money) : '',
      account,
    }));
    const code = { key: 'securityCode', title: t('securityCode'), value: texts.security ?? '' };
    // Who brings the goods may not be who had paid for them.
    const { prepaid } = this.billItem.main;
    const deposit = prepaid ? bracketed(`${t('paidByDeposit')} ${moneyText(prepaid)}`) : '';
    const remark = { key: 'main.rem', title: t('remark'), value: texts.remark ?? '' };
    const groups: RefundFormGroup[] = [
      {
        key: 'refundMethod',
        title: t('refundMethod'),
        items: this.enableReturnToOriginal ? this.methodRows : [],
      },
      {
        key: 'refundAccount',
        title: t('refundAccount') + deposit,
        items: this.returnToOriginal ? [] : accounts,
      },
      { key: 'effects', items: this.effects },
      { key: 'security', items: this.givesOnlineMoney ? [code] : [] },
      { key: 'remark', items: [remark] },
    ];
    return groups.filter(({ items }) => items.length);
  }

  /** Money goes back online, which asks for the shop's security code. */
  get givesOnlineMoney() {
    if (this.returnToOriginal) return this.originalWays.some(isPaidOnline);
    return this.accountRows.some((row) => isScanRow(row) && row.money > 0);
  }

  get actualRefundMoney() {
    if (this.returnToOriginal) return this.originalMoney;
    return plus(0, ...this.accountRows.map(({ money }) => money));
  }

  /** Where it goes, in a line for each account. */
  get waysBackTexts() {
    return this.refundWays.map(({ typeId, name = '', money: given }) => {
      const money = moneyText(-given);
      if (this.isOffDebt && typeId === RefundPayTypes[STORED_PAY]) return `${name} ${money}`;
      const way = payWayName({ typeId, vxCaption: { accountId: name } });
      return t('givesMoneyBack', { way, money });
    });
  }

  /** Of that, what reaches the customer only once somebody sends it to him. */
  get moneyToSend() {
    const ways = this.refundWays.filter(isSentByHand);
    return minus(0, ...ways.map(({ money }) => money));
  }

  /** Less goes back than the customer paid for the goods. */
  get givesTooLittle() {
    return this.actualRefundMoney < this.payableMoney;
  }

  get scanRefundLocked() {
    return this.accounts.scanPaySubmitted && stores.commonStore.scanPayClosed;
  }

  isScanPayItemDisabled({ key, account }: RefundFormItem) {
    if (!stores.commonStore.scanPayClosed) return false;
    return (
      ScanPayGuard.isScanPayAccount(account) || (key === 'returnToOriginal' && this.usedOnlinePay)
    );
  }

  /** Only a customer has stored money, in one purse or in two. */
  async loadStoredGiftDeductionRule() {
    const goes = this.readWhatGoes();
    if (!this.hasCustomer) return goes;
    const isApart = await askTwice(RefundSvc.isGiftApart);
    await goes;
    runInAction(() => {
      this.isGiftApart = isApart;
      this.propose();
    });
  }

  /** The server knows what the goods that stay still bring. */
  private async readWhatGoes() {
    const details = this.selectedSkus.map((line) => {
      return { id: line.id, num: this.numOf(line.id), money: this.moneyOf(line) };
    });
    const goes = await RefundSvc.goesAlong(this.billItem.main.id, details).catch(() => undefined);
    runInAction(() => {
      if (goes?.cash !== undefined) this.goes = goes;
    });
  }

  onToggle(groupKey: RefundFormGroup['key'], rowKey: string) {
    const rows = groupKey === 'refundMethod' ? this.methodRows : this.effects;
    const row = rows.find(({ key }) => key === rowKey);
    if (!row || this.scanRefundLocked || this.isScanPayItemDisabled(row)) return;
    if (groupKey === 'refundMethod') this.wantsOriginal = rowKey === 'returnToOriginal';
    else this.ticked.set(rowKey, !row.value);
  }

  private rowOf(rowKey: string) {
    return this.accountRows.find(({ account }) => String(account.id ?? account.chanId) === rowKey);
  }

  /** Gift money is in this row, alone or beside what he had recharged. */
  private holdsGift({ way }: AccountRow) {
    return way === (this.isGiftApart ? GIFTS : PURSE);
  }

  /** Online no more goes back than came there. */
  private mostOn(row?: AccountRow) {
    return row && isScanRow(row) ? this.onlinePayMaxRefundMoney : Number.POSITIVE_INFINITY;
  }

  /** A tap on an account, or on its empty amount. */
  onAccountTapped(rowKey: string, isAmount = false) {
    const row = this.rowOf(rowKey);
    if (!row || this.scanRefundLocked) return;
    const { accounts } = this;
    const { said, unplaced } = accounts;
    if (this.holdsGift(row)) this.typedGift = undefined;
    if (row.way === GIFTS) return;
    if (isAmount) accounts.touch(row.way);
    else accounts.tap(row.way);
    const most = this.mostOn(row);
    if (accounts.moneyOn(row.way) <= most) return;
    if (unplaced) accounts.say(said);
    else accounts.type(row.way, most);
  }

  tapAmount(rowKey: string) {
    this.onAccountTapped(rowKey, true);
  }

  /** Why such an amount can't go back there. */
  checkAmount(rowKey: string, amount: number) {
    const { priceScale } = stores.commonStore;
    if (NumberUtl.toFixed(amount, priceScale) !== amount) {
      return t('numberInputDecimalLimit', { maxDecimalLength: priceScale });
    }
    const most = this.mostOn(this.rowOf(rowKey));
    return amount > most ? t('maximumRefundable', { val: moneyText(most) }) : undefined;
  }

  typeAmount(rowKey: string, typed: number) {
    const row = this.rowOf(rowKey);
    if (!row || this.scanRefundLocked) return;
    const amount = Math.min(typed, this.mostOn(row));
    const gift = this.holdsGift(row) ? Math.min(amount, this.giftShare) : 0;
    if (this.holdsGift(row)) this.typedGift = row.way === GIFTS ? amount : gift;
    if (row.way !== GIFTS) this.accounts.type(row.way, minus(amount, gift));
  }

  setText(groupKey: RefundFormGroup['key'], text: string) {
    this.texts[groupKey] = text;
  }

  /** The first thing that keeps the refund from being saved. */
  refusal(): string | undefined {
    if (this.stoppedNote) return this.stoppedNote;
    const { totalMoney, actualRefundMoney } = this;
    if (actualRefundMoney > totalMoney) {
      return t('maximumRefundable', { val: moneyText(totalMoney) });
    }
    if (!this.givesOnlineMoney) return undefined;
    const { securityCode } = stores.commonStore;
    if (!securityCode) return t('securityCodeNotSet');
    const typed = this.texts.security;
    if (!typed) return t('inputSecurityCode');
    const isKnown = securityCode !== HIDDEN_CODE;
    return isKnown && typed !== securityCode ? t('securityCodeWrong') : undefined;
  }

  private get refundWays() {
    if (this.returnToOriginal) {
      // The fee for goods that cost nothing stays with the shop.
      const ways = this.split(this.originalMoney);
      return ways.map(({ typeId, accountId, tallyType, money, vxCaption }) => ({
        name: vxCaption?.accountId,
        typeId,
        accountId,
        tallyType,
        money: -money,
        payFlag: 1,
      }));
    }
    return this.accountRows.flatMap(({ money, account: { name, id, chanId } }) => {
      if (!money) return [];
      const typeId = RefundPayTypes[chanId];
      const tallyType = typeId === PayTypeValues.ONLINE_PAY ? ONLINE : 1;
      return { name, typeId, accountId: id, money: -money, payFlag: 1, tallyType };
    });
  }

  formData() {
    const { main } = this.billItem;
    const { actualRefundMoney, totalMoney, unpaidMoney } = this;
    const rest = Math.min(unpaidMoney, minus(totalMoney, actualRefundMoney));
    const rows = this.visibleGroups
      .filter(({ key }) => key !== 'refundAccount' && key !== 'remark')
      .flatMap(({ items }) => items.map(({ key, value }) => [key, value]));
    return {
      isPend: 0,
      ...Object.fromEntries(rows),
      main: {
        compId: main.compId,
        shopId: main.shopId,
        proDate: DateUtl.dateStr(),
        totalNum: -this.totalNum,
        totalMoney: -plus(actualRefundMoney, rest),
        srcType: BillRecordType.SaleReturnBill,
        relBillId: main.id,
        relBillVer: main.ver,
        // A return doesn't change its sale, and somebody may have taken these very pieces back.
        relBillLeft: this.soldLines.reduce((sum, line) => plus(sum, leftOf(line)), 0),
        rem: this.texts.remark ?? '',
      },
      details: this.selectedSkus.map((line) => ({
        relBillDetId: line.id,
        tenantSpuId: line.tenantSpuId,
        colorId: line.colorId,
        sizeId: line.sizeId,
        num: -this.numOf(line.id),
        price: line.price,
        realPrice: divide(this.moneyOf(line), this.numOf(line.id)),
        money: -this.moneyOf(line),
        unit: line.unit,
      })),
      payways: this.refundWays,
      fin: { balance: 0 },
    };
  }

  /** Gives the server's answer, whose `code` says whether the refund waits for a top-up. */
  async submit(confirmedPastReturnDays = false, consent?: string) {
    if (this.scanRefundLocked) throw new Error(ScanPayGuard.SCAN_REFUND_SUBMITTED);
    const body = this.formData();
    const hasScanPay = ScanPayGuard.hasScanPay(body.payways);
    await ScanPayGuard.checkScanPayAvailable(hasScanPay, true);
    const { accounts } = this;
    runInAction(() => {
      accounts.scanPaySubmitted = hasScanPay;
      this.isLateConfirmed ||= confirmedPastReturnDays;
    });
    accounts.hold();
    // Whoever sends it another way next time hears where the money is.
    const text = listed(this.waysBackTexts) || moneyText(this.actualRefundMoney);
    try {
      return await this.saveKey.save(
        (hashKey) =>
          RefundSvc.save({
            ...body,
            main: { ...body.main, hashKey },
            ...(this.isLateConfirmed && { backExpireDaysAffirm: 1 }),
            ...(consent && { consent }),
          }),
        { text },
      );
    } catch (error) {
      runInAction(() => {
        if ((error as KZError).type !== NetErrorType.BusinessError) return;
        accounts.scanPaySubmitted = false;
        if (!this.saveKey.isInDoubt) accounts.release();
      });
      throw error;
    }
  }
}
