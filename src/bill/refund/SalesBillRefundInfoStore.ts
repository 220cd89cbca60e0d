import { makeAutoObservable, reaction, runInAction } from 'mobx';
import { AppAlert } from '../../components/popup/AppAlert';
import { DateUtl } from '../../core/numbers/DateUtl';
import { divide, minus, plus, times } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import type { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { amountInField, moneyText } from '../../core/texts/moneyText';
import { listed } from '../../core/texts/punctuation';
import type { Account } from '../../finance/accountApi';
import { askTwice } from '../../net/askTwice';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { BillRecordType } from '../BillRecordType';
import type { BillFullLine, BillFullPayWay, BillFullRecord } from '../details/BillFullRecord';
import { roundAmount } from '../editor/roundAmount';
import { isOnline, isPaidOnline, ONLINE } from '../payment/onlineWays';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import { payWayName } from '../payWayName';
import { coinMode } from '../RoundMode';
import { HIDDEN_CODE } from './hiddenCode';
import { RefundSvc } from './RefundSvc';
import { isSentByHand, PayTypeValues, RefundAccountsTypes, RefundPayTypes } from './refundAccounts';
import { refundKey } from './refundKey';
import { splitRefund } from './splitRefund';
import { withoutChange } from './withoutChange';

type RefundAccount = Pick<Account, 'name' | 'chanId'> & { id?: number; acctType?: number };

/** A row of the form: a choice, a tick, or a text. */
export interface RefundFormItem {
  key: string;
  title: string;
  value: boolean | string;
  hidden: boolean;
  extra?: { payAccountItem: RefundAccount };
}

export interface RefundFormGroup {
  key: 'refundMethod' | 'refundAccount' | 'effects' | 'security' | 'remark';
  title: string;
  hidden: boolean;
  items: RefundFormItem[];
}

/** The state of a coupon that nobody has used yet. */
const USABLE = 1;
/** Accounts that only the server books on. */
const BOOKED_BY_SERVER = 16;
const AMOUNT = /^\d+(\.\d*)?$/;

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

/** What stands on the accounts, and how it came there. */
interface Amounts {
  values: ReadonlyMap<string, string | boolean>;
  isProposal: boolean;
  proposed: Map<string, number>;
  stopped: { name: string; money: number }[];
}

/** A refund of a saved sale: which money goes back, on which ways. */
export class SalesBillRefundInfoStore {
  /** By the line's id. */
  readonly refundNums: ReadonlyMap<number, number>;
  readonly saveKey: SaveKey;
  scanPaySubmitted = false;
  /** The cashier takes the goods back though it is late. */
  private isLateConfirmed = false;
  returnToOriginal = false;
  /** Nobody has said yet where the money goes. */
  private isProposal = true;
  /** He owes as much besides. */
  private isOffDebt = false;
  /** What stands on accounts where nobody has typed it, by their rows. */
  private proposed = new Map<string, number>();
  /** What a tap on an empty amount does holds until something is typed there: then the rest is as it was. */
  private touched?: { rowKey: string; before: Amounts; first: Amounts } = undefined;
  /** What accounts would give back that are stopped, until it is placed on another one. */
  private stopped: { name: string; money: number }[] = [];
  forms: RefundFormGroup[] = [];

  /** Without quantities the whole bill comes back. */
  constructor(
    readonly billItem: BillFullRecord,
    refundNums?: ReadonlyMap<number, number>,
  ) {
    this.refundNums = refundNums ?? new Map(this.soldLines.map((line) => [line.id, leftOf(line)]));
    this.saveKey = refundKey(billItem.main);
    this.returnToOriginal = this.enableReturnToOriginal;
    makeAutoObservable(this, { billItem: false, refundNums: false, saveKey: false });
    this.forms = this.firstForm();
    this.propose();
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

  /** What the goods were paid with. */
  get totalMoney() {
    return this.selectedSkus.reduce((sum, line) => plus(sum, this.moneyOf(line)), 0);
  }

  get currentMaxRefundMoney() {
    return this.totalMoney;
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
    const isOpen = !this.originalWays.some(isStopped);
    return Boolean(this.billItem.canRefundViaOriginalPath) && isWhole && isCovered && isOpen;
  }

  /** The goods that are left all come back. */
  get isLastRefund() {
    return this.soldLines.every((line) => this.numOf(line.id) >= leftOf(line));
  }

  /** The share of its cash, where the server doesn't say what goes. */
  private get cashBack() {
    const { giftsMoney = 0 } = this.billItem.billedCash ?? {};
    const worth = this.soldLines.reduce((sum, line) => plus(sum, line.moneyForReturn ?? 0), 0);
    const share = this.isLastRefund || !worth ? 1 : divide(this.totalMoney, worth);
    return NumberUtl.toFixed(times(giftsMoney, share), stores.commonStore.priceScale);
  }

  private get paidWays() {
    return (this.billItem.payways ?? []).filter(
      ({ payFlag, money }) => Number(payFlag) === 1 && money > 0,
    );
  }

  /** The sale's own pay lines, less the change that went out of the drawer. */
  private get originalWays() {
    const paid = this.paidWays.reduce((sum, { money }) => plus(sum, money), 0);
    const goods = this.soldLines.reduce((sum, line) => plus(sum, line.moneyForReturn ?? 0), 0);
    const change = Math.max(0, minus(paid, minus(goods, this.unpaidOf(goods))));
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

  /** The accounts that can give money back. */
  get payways(): RefundAccount[] {
    const accounts: RefundAccount[] = stores.accountsStore.availableAccounts;
    const online = accounts.find(ScanPayGuard.isScanPayAccount);
    const canGoOnline = this.usedOnlinePay && this.onlinePayMaxRefundMoney > 0;
    const stored: RefundAccount[] = [
      { name: t('storedPrincipal'), chanId: STORED_PAY },
      { name: t('storedGift'), chanId: STORED_BONUS },
    ];
    return [
      ...(online && canGoOnline ? [online] : []),
      ...(this.hasCustomer ? stored : []),
      ...accounts.filter((account) => !ScanPayGuard.isScanPayAccount(account)),
    ].filter(
      ({ chanId, acctType }) =>
        chanId !== RefundAccountsTypes.MALL && Number(acctType) !== BOOKED_BY_SERVER,
    );
  }

  private firstForm(): RefundFormGroup[] {
    const { billItem, returnToOriginal, enableReturnToOriginal } = this;
    const { main, billedCash, billGroupon, hasRefundableCoupons } = billItem;
    const { billGivenCoupons = [] } = billItem;
    const { useScore } = stores.commonStore;
    const tick = (key: string, title: string, applies: boolean, value = true): RefundFormItem => ({
      key,
      title,
      value,
      hidden: !applies,
    });
    const choice = (key: string, title: TextKey, value: boolean) => ({
      key,
      title: t(title),
      value,
      hidden: false,
    });
    const usedScore = useScore && Math.abs(Number(main.usedScore)) > 0;
    const effects = [
      tick('returnUsedScore', t('returnUsedScore', { n: this.returnDeductionScore }), usedScore),
      tick('deductScore', t('deductScore'), useScore && Number(main.score) > 0),
      // A coupon took something off all goods, so it comes back with the last of them.
      tick(
        'returnUsedCoupons',
        t('returnUsedCoupons'),
        !!hasRefundableCoupons && this.isLastRefund,
      ),
      // What is left of the sale may still be worth them.
      tick(
        'deleteGrantCoupons',
        t('invalidateGrantedCoupons'),
        billGivenCoupons.some(({ flag }) => flag === USABLE),
        this.isLastRefund,
      ),
      tick(
        'deleteBilledCash',
        t('takeBackCash', { money: moneyText(this.cashBack) }),
        billedCash?.flag === 1 && this.cashBack > 0,
      ),
      tick(
        'revokeGroupon',
        t('revokeGrouponUse'),
        Boolean(billGroupon) && Number(billGroupon?.revokeFlag ?? 0) === 0 && this.isLastRefund,
      ),
    ];
    return [
      {
        key: 'refundMethod',
        title: t('refundMethod'),
        hidden: !enableReturnToOriginal,
        items: [
          choice('returnToOriginal', 'returnToOriginal', returnToOriginal),
          choice('returnToAccounts', 'returnToAccounts', !returnToOriginal),
        ],
      },
      {
        key: 'refundAccount',
        title: t('refundAccount'),
        hidden: returnToOriginal,
        items: this.newAccountRows(),
      },
      {
        key: 'effects',
        title: '',
        hidden: effects.every(({ hidden }) => hidden),
        items: effects,
      },
      {
        key: 'security',
        title: '',
        hidden: false,
        items: [{ key: 'securityCode', title: t('securityCode'), value: '', hidden: false }],
      },
      {
        key: 'remark',
        title: '',
        hidden: false,
        items: [{ key: 'main.rem', title: t('remark'), value: '', hidden: false }],
      },
    ];
  }

  private newAccountRows(): RefundFormItem[] {
    return this.payways.map((account) => ({
      key: String(Number(account.id) > 0 ? account.id : account.chanId),
      title: account.name,
      value: '',
      hidden: !Number(account.id),
      extra: { payAccountItem: account },
    }));
  }

  private group(key: RefundFormGroup['key']) {
    return this.forms.find((group) => group.key === key);
  }

  /** The row that takes gift money: in some shops it is one purse with the principal. */
  private get giftRow() {
    const rows = this.accountRows;
    const rowOf = (chanId: number) => rows.find(({ key }) => key === String(chanId));
    return rowOf(STORED_BONUS) ?? rowOf(STORED_PAY);
  }

  private rowOf(way: BillFullPayWay) {
    const { typeId, accountId } = way;
    if (isGift(way)) return this.giftRow;
    const key = String(Number(typeId) === PayTypeValues.STORED ? STORED_PAY : accountId);
    return this.accountRows.find((row) => row.key === key && !this.isScanPayItemDisabled(row));
  }

  private split(money: number) {
    return splitRefund(money, this.waysBack, stores.commonStore.priceScale, this.coins);
  }

  /** The money goes back the way it came, or off what he owes besides, as long as nobody says otherwise. */
  private propose() {
    if (!this.isProposal) return;
    for (const row of this.group('refundAccount')?.items ?? []) row.value = '';
    this.stopped = [];
    const debtRow =
      this.isOffDebt && this.accountRows.find(({ key }) => key === String(STORED_PAY));
    for (const way of this.split(this.payableMoney)) {
      const row = (!isGift(way) && debtRow) || this.rowOf(way);
      if (row) row.value = amountInField(plus(Number(row.value), way.money));
      else if (isStopped(way)) {
        this.stopped.push({ name: way.vxCaption?.accountId ?? '', money: way.money });
      }
    }
    this.noteProposed();
  }

  private noteProposed() {
    const filled = this.accountRows.filter(({ value }) => Number(value));
    this.proposed = new Map(filled.map(({ key, value }) => [key, Number(value)]));
  }

  /** What nobody typed gets no more than the typed amounts leave, gift money before other money. */
  private fitProposed() {
    const { proposed, giftRow } = this;
    const rows = this.accountRows.filter((row) => !this.isScanPayItemDisabled(row));
    const typed = rows.filter(({ key }) => !proposed.has(key)).map(({ value }) => Number(value));
    let left = Math.max(0, minus(this.payableMoney, ...typed));
    rows.sort((a, b) => Number(b === giftRow) - Number(a === giftRow));
    for (const row of rows) {
      const money = proposed.get(row.key);
      if (money === undefined) continue;
      const fitting = Math.min(money, left);
      row.value = fitting ? amountInField(fitting) : '';
      left = minus(left, fitting);
    }
  }

  private get waitingMoney() {
    return plus(0, ...this.stopped.map(({ money }) => money));
  }

  /** Which account is stopped, as long as its money has no other one. */
  get stoppedNote() {
    const money = this.returnToOriginal ? 0 : this.waitingMoney;
    const name = listed(this.stopped.map((one) => one.name));
    return money ? t('accountStoppedMeanwhile', { name, money: moneyText(money) }) : undefined;
  }

  /** Tells whoever gives money back which account is stopped beside it, until the page that calls this ends it. */
  watchStopped() {
    return reaction(
      () => stores.accountsStore.availableAccounts,
      (accounts) => {
        // Whoever logs out stops none, and what has no answer is repeated as it was sent.
        if (!accounts.length || this.saveKey.isInDoubt) return;
        const before = this.stoppedNote;
        runInAction(() => this.followAccounts());
        const { stoppedNote } = this;
        if (stoppedNote && stoppedNote !== before) {
          AppAlert.alert(t('hint'), stoppedNote, [{ text: t('iKnow') }]);
        }
      },
    );
  }

  private followAccounts() {
    const [method, accounts] = this.forms;
    const former = new Map(accounts.items.map((row) => [row.key, row]));
    accounts.items = this.newAccountRows().map((row) => former.get(row.key) ?? row);
    for (const { key } of accounts.items) former.delete(key);
    method.hidden = !this.enableReturnToOriginal;
    if (this.returnToOriginal && method.hidden) {
      this.chooseMethod(false);
      this.isProposal = true;
    }
    for (const { title, value } of former.values()) {
      if (Number(value)) this.stopped.push({ name: title, money: Number(value) });
    }
    this.propose();
  }

  private get accountRows() {
    return this.group('refundAccount')?.items.filter(({ hidden }) => !hidden) ?? [];
  }

  /** The groups and rows that are shown, counted and sent. */
  get visibleGroups() {
    return this.forms
      .filter(({ key, hidden }) => !hidden && (key !== 'security' || this.givesOnlineMoney))
      .map((group) => ({ ...group, items: group.items.filter(({ hidden }) => !hidden) }))
      .filter(({ items }) => items.length);
  }

  /** Money goes back online, which asks for the shop's security code. */
  get givesOnlineMoney() {
    if (this.returnToOriginal) return this.originalWays.some(isPaidOnline);
    return this.accountRows.some((row) => isScanRow(row) && Number(row.value) > 0);
  }

  get actualRefundMoney() {
    if (this.returnToOriginal) return this.originalMoney;
    return this.accountRows.reduce((sum, { value }) => plus(sum, Number(value) || 0), 0);
  }

  /** Where it goes, in a line for each account. */
  get waysBackTexts() {
    return this.refundWays.map(({ typeId, name = '', money }) => {
      const way = payWayName({ typeId, vxCaption: { accountId: name } });
      return t('givesMoneyBack', { way, money: moneyText(-money) });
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
    return this.scanPaySubmitted && stores.commonStore.scanPayClosed;
  }

  isScanPayItemDisabled(row?: RefundFormItem) {
    if (!row || !stores.commonStore.scanPayClosed) return false;
    return isScanRow(row) || (row.key === 'returnToOriginal' && this.usedOnlinePay);
  }

  /** Only a customer has stored money, in one purse or in two. */
  async loadStoredGiftDeductionRule() {
    if (!this.hasCustomer) return;
    const goes = this.readWhatGoes();
    const isApart = await askTwice(RefundSvc.isGiftApart);
    await goes;
    runInAction(() => {
      for (const row of this.group('refundAccount')?.items ?? []) {
        if (row.key === String(STORED_PAY)) {
          row.hidden = false;
          const title = isApart ? 'storedPrincipal' : 'rechargePay';
          row.title = t(this.isOffDebt ? 'confirmOffDebt' : title);
        }
        if (row.key === String(STORED_BONUS)) row.hidden = !isApart;
      }
      this.propose();
    });
  }

  /** The server knows what the goods that stay still bring. */
  private async readWhatGoes() {
    const details = this.selectedSkus.map((line) => {
      return { id: line.id, num: this.numOf(line.id), money: this.moneyOf(line) };
    });
    const goes = await RefundSvc.goesAlong(this.billItem.main.id, details).catch(() => undefined);
    if (goes?.cash === undefined) return;
    runInAction(() => {
      this.isOffDebt = Boolean(goes.isOffDebt) && !stores.commonStore.keepsDebtApart;
      if (this.isOffDebt) this.chooseMethod(false);
      const rowOf = (name: string) => this.group('effects')?.items.find(({ key }) => key === name);
      const [cash, coupons] = ['deleteBilledCash', 'deleteGrantCoupons'].map(rowOf);
      if (cash) Object.assign(cash, this.cashRow(goes.cash));
      if (coupons) coupons.value = goes.coupons;
      const effects = this.group('effects');
      if (effects) effects.hidden = effects.items.every(({ hidden }) => hidden);
    });
  }

  private cashRow = (money: number) => ({
    title: t('takeBackCash', { money: moneyText(money) }),
    hidden: money <= 0,
  });

  onToggle(groupKey: RefundFormGroup['key'], rowKey: string) {
    const group = this.group(groupKey);
    const row = group?.items.find(({ key }) => key === rowKey);
    if (!group || !row || this.scanRefundLocked || this.isScanPayItemDisabled(row)) return;
    if (groupKey === 'refundMethod') this.chooseMethod(rowKey === 'returnToOriginal');
    else row.value = !row.value;
  }

  private chooseMethod(isOriginal: boolean) {
    for (const row of this.group('refundMethod')?.items ?? []) {
      row.value = (row.key === 'returnToOriginal') === isOriginal;
    }
    this.returnToOriginal = isOriginal;
    const accounts = this.group('refundAccount');
    if (accounts) accounts.hidden = isOriginal;
  }

  /** The first tap fills in everything, a later one moves a single amount there; gift money stays apart. */
  onAccountTapped(rowKey: string) {
    const rows = this.group('refundAccount')?.items ?? [];
    const row = rows.find(({ key }) => key === rowKey);
    if (!row || this.scanRefundLocked || this.isScanPayItemDisabled(row)) return;
    const filled = rows.filter(({ value }) => Number(value) > 0);
    const isTyped = filled.length > 0 && !this.isProposal;
    const share = this.split(this.payableMoney).find(isGift)?.money ?? 0;
    const giftRow = share ? this.giftRow : undefined;
    const own = filled.filter((other) => other !== giftRow);
    // Gift money and the other one don't take each other's place.
    const isApart = isTyped && (row === giftRow || !own.length);
    const left = isApart ? Math.max(0, minus(this.payableMoney, this.actualRefundMoney)) : 0;
    const missing = this.waitingMoney || left;
    if (missing) {
      const money = plus(Number(row.value), missing);
      if (isScanRow(row) && money > this.onlinePayMaxRefundMoney) return;
      row.value = amountInField(money);
      this.proposed.delete(rowKey);
      this.endProposal();
      return;
    }
    if (isTyped && own.length > 1) return;
    const gift = isTyped ? Math.min(share, Number(giftRow?.value ?? 0)) : share;
    const amount = isTyped ? this.actualRefundMoney : this.payableMoney;
    for (const other of rows) other.value = other === giftRow && gift ? amountInField(gift) : '';
    const rest = row === giftRow ? amount : minus(amount, gift);
    const money = isScanRow(row) ? Math.min(rest, this.onlinePayMaxRefundMoney) : rest;
    row.value = money ? amountInField(money) : '';
    if (filled.every(({ key }) => this.proposed.has(key))) this.noteProposed();
    else this.proposed.clear();
    this.endProposal();
  }

  /** A tap on an empty amount. */
  tapAmount(rowKey: string) {
    const { isProposal, stopped } = this;
    const values = new Map(this.accountRows.map(({ key, value }) => [key, value]));
    const now = { values, isProposal, proposed: new Map(this.proposed), stopped };
    const first = this.touched?.first ?? now;
    this.onAccountTapped(rowKey);
    // Whoever comes back to where the money was at first has tapped nothing.
    const before = Number(first.values.get(rowKey)) ? first : now;
    this.touched = { rowKey, before, first };
  }

  private restore({ values, ...others }: Amounts) {
    for (const row of this.accountRows) row.value = values.get(row.key) ?? '';
    Object.assign(this, others);
  }

  /** Somebody has said where the money goes. */
  private endProposal() {
    this.touched = undefined;
    this.isProposal = false;
    this.stopped = [];
  }

  /** Takes over what is typed, corrected where it must be; gives what there is to say about it. */
  typeAmount(rowKey: string, text: string): string | undefined {
    const row = this.group('refundAccount')?.items.find(({ key }) => key === rowKey);
    if (!row) return undefined;
    if (this.scanRefundLocked) return ScanPayGuard.SCAN_REFUND_SUBMITTED;
    if (this.isScanPayItemDisabled(row)) return ScanPayGuard.SCAN_REFUND_UNAVAILABLE;
    if (text && !AMOUNT.test(text)) {
      return t(Number(text) < 0 ? 'numberInputNegative' : 'pleaseEnterValidNumber');
    }
    const { priceScale } = stores.commonStore;
    const decimals = text.split('.')[1]?.length ?? 0;
    const isTooFine = decimals > priceScale;
    const amount = isTooFine ? NumberUtl.toFixed(text, priceScale) : Number(text);
    const isTooMuch = isScanRow(row) && amount > this.onlinePayMaxRefundMoney;
    if (this.touched?.rowKey === rowKey) this.restore(this.touched.before);
    this.endProposal();
    row.value = isTooFine ? amountInField(amount) : text;
    if (isTooMuch) row.value = amountInField(this.onlinePayMaxRefundMoney);
    this.proposed.delete(rowKey);
    this.fitProposed();
    if (isTooMuch) {
      return t('maximumRefundable', { val: moneyText(this.onlinePayMaxRefundMoney) });
    }
    return isTooFine ? t('numberInputDecimalLimit', { maxDecimalLength: priceScale }) : undefined;
  }

  setText(groupKey: RefundFormGroup['key'], text: string) {
    const row = this.group(groupKey)?.items[0];
    if (row) row.value = text;
  }

  /** The first thing that keeps the refund from being saved. */
  refusal(): string | undefined {
    if (this.stoppedNote) return this.stoppedNote;
    const max = this.currentMaxRefundMoney;
    if (this.actualRefundMoney > max) return t('maximumRefundable', { val: moneyText(max) });
    for (const row of this.returnToOriginal ? [] : this.accountRows) {
      if (row.value && !AMOUNT.test(String(row.value))) return t('pleaseEnterValidNumber');
      if (isScanRow(row) && Number(row.value) > this.onlinePayMaxRefundMoney) {
        return t('maximumRefundable', { val: moneyText(this.onlinePayMaxRefundMoney) });
      }
    }
    if (!this.givesOnlineMoney) return undefined;
    const { securityCode } = stores.commonStore;
    if (!securityCode) return t('securityCodeNotSet');
    const typed = this.group('security')?.items[0].value;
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
    return this.accountRows.flatMap(({ value, extra }) => {
      if (!extra || !Number(value)) return [];
      const { name, id, chanId } = extra.payAccountItem;
      const typeId = RefundPayTypes[chanId];
      const tallyType = typeId === PayTypeValues.ONLINE_PAY ? ONLINE : 1;
      return { name, typeId, accountId: id, money: -Number(value), payFlag: 1, tallyType };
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
        rem: this.group('remark')?.items[0].value,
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
    runInAction(() => {
      this.scanPaySubmitted = hasScanPay;
      this.isLateConfirmed ||= confirmedPastReturnDays;
    });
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
        if ((error as KZError).type === NetErrorType.BusinessError) this.scanPaySubmitted = false;
      });
      throw error;
    }
  }

  private get usingScanRefund() {
    if (this.returnToOriginal) return this.usedOnlinePay;
    return this.accountRows.some((row) => isScanRow(row) && Number(row.value));
  }

  handleClosedScanPay() {
    const isClosed = stores.commonStore.scanPayClosed;
    if (!isClosed || this.scanPaySubmitted || !this.usingScanRefund) return;
    AppAlert.alert(t('hint'), ScanPayGuard.SCAN_REFUND_UNAVAILABLE, [
      { text: t('understood'), onPress: () => this.clearClosedScanRefund() },
    ]);
  }

  clearClosedScanRefund() {
    if (!stores.commonStore.scanPayClosed || this.scanPaySubmitted) return;
    if (this.returnToOriginal && this.usedOnlinePay) this.chooseMethod(false);
    for (const row of this.group('refundAccount')?.items ?? []) if (isScanRow(row)) row.value = '';
  }
}

const isScanRow = ({ extra }: RefundFormItem) =>
  ScanPayGuard.isScanPayAccount(extra?.payAccountItem);
