import { makeAutoObservable, runInAction } from 'mobx';
import { BillRecordType } from '../../bill/BillRecordType';
import { BillApiSvc, type SaveReply } from '../../bill/editor/BillApiSvc';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { BillPayment } from '../../bill/payment/BillPayment';
import type { PayItem } from '../../bill/payment/payItems';
import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import { withConsent } from '../../bill/refund/withConsent';
import { withLoading } from '../../components/popup/withLoading';
import { loadInBackground } from '../../core/loading/loadAgain';
import { DateUtl } from '../../core/numbers/DateUtl';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { shortFigure } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText, withCurrency } from '../../core/texts/moneyText';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { beginPayment } from '../../purchase/beginPayment';
import { refundOffDebt } from '../../purchase/refundOffDebt';
import { supplierCredit } from '../../purchase/supplierCredit';
import { supplierTotal } from '../../purchase/supplierTotal';
import type {
  ChainSupplier,
  CodeStrategy,
  DistributionBill,
  DistributionLine,
  SpuPrices,
} from './DistributionBill';
import { editablePriceNames } from './salePriceTypes';
import { tellStockedIn } from './tellStockedIn';

export interface ChainPayParams {
  suppItem?: ChainSupplier;
  /** What the shop has with the supplier; below 0 it owes him. */
  balance?: number;
  /** So much of it is for goods that he still has to send. */
  orderRestMoney?: number;
  details: DistributionLine[];
  prices: SpuPrices[];
  staff?: Pick<StaffItem, 'id' | 'name'>;
  proDate: string;
  rem: string;
  chainBillInfo: DistributionBill;
  isReturn: boolean;
  isWr: boolean;
  codeRepeatStrategy?: CodeStrategy;
}

export interface StockInReply extends SaveReply {
  /** So many new goods have no sale price yet. */
  unpricedNum?: number;
}

const HEAD_OFFICE = String(BillRecordType.AgentBill);

type StockInLine = Pick<
  DistributionLine,
  'chainSpuId' | 'chainSkuId' | 'num' | 'price' | 'money'
> & { discount: number; realPrice: number };

/** Pays what was taken in, or gets money back for what went; then the purchase is saved. */
export class ChainBillPayingStore {
  details: StockInLine[] = [];
  totalNum = 0;
  proDate: string;
  favorMoney: number;
  otherCost: number;
  readonly accounts: BillPayment = new BillPayment({
    bill: () => {
      const { dueMoney, isReturn, credit, debt, notedMoney } = this;
      const due = minus(dueMoney, Math.min(credit, Math.max(0, dueMoney)));
      const own = isReturn && refundOffDebt(debt, due, notedMoney);
      return { due, ...own, isReturn, isPurchase: true, isKnown: true };
    },
    offers: (account) => !ScanPayGuard.isScanPayAccount(account),
  });
  /** More was let off than the goods cost, so the money goes the other way. */
  private isTurned = false;
  private hashkey = '';
  /** It is saved, or never will be. */
  isOver = false;
  private telling?: Promise<void>;
  private readonly saveKey: SaveKey;

  constructor(readonly params: ChainPayParams) {
    const { chainBillInfo, details, isWr } = params;
    this.proDate = params.proDate;
    this.favorMoney = chainBillInfo.favorMoney ?? 0;
    this.otherCost = chainBillInfo.otherCost ?? 0;
    const tell = () => {
      this.telling = tellStockedIn();
    };
    const what = `distribution ${chainBillInfo.distBillId}`;
    this.saveKey = new SaveKey(what, tell, { isUnique: true });
    makeAutoObservable<ChainBillPayingStore, 'hashkey' | 'telling' | 'saveKey'>(
      this,
      { params: false, accounts: false, hashkey: false, telling: false, saveKey: false },
      { autoBind: true },
    );
    this.takeLines(details, isWr);
    runInAction(() => {
      this.isTurned = this.totalMoney < 0;
    });
    beginPayment(this.accounts, this.notedMoney);
    if (chainBillInfo.former) this.accounts.payNothing();
  }

  get isReturn() {
    return this.params.isReturn;
  }

  // --- Money

  /** Without a sign, also for a return. */
  get totalMoney() {
    const goods = plus(0, ...this.details.map(({ money }) => money ?? 0));
    const total = supplierTotal(Math.abs(goods), this);
    return this.isTurned ? minus(0, total) : total;
  }

  /** What the deposit of the shop's own order pays. */
  get prepaid() {
    return Math.min(this.params.chainBillInfo.prepaid ?? 0, Math.max(0, this.totalMoney));
  }

  /** What changed hands before the bill was changed: it stays where it is. */
  get paidBefore() {
    const paid = this.paidWays.map(({ money }) => Number(money) || 0);
    return (this.isReturn ? -1 : 1) * plus(0, ...paid);
  }

  private get paidWays() {
    return this.params.chainBillInfo.former?.payways ?? [];
  }

  /** What has been paid of it by now: one amount for each account, as whoever edits the purchase reads them. */
  private get allWays() {
    const ways = new Map(this.paidWays.map((way) => [Number(way.accountId), way]));
    for (const way of this.accounts.payways) {
      const id = Number(way.accountId);
      ways.set(id, { ...way, money: plus(way.money, Number(ways.get(id)?.money) || 0) });
    }
    return [...ways.values()].filter(({ money }) => Number(money));
  }

  get dueMoney() {
    return minus(this.totalMoney, this.prepaid, this.paidBefore);
  }

  get payAccounts(): PayItem[] {
    return this.accounts.items;
  }

  get totalSum() {
    return this.accounts.total;
  }

  /** Paid beyond the total; below 0 what stays open. */
  get balance() {
    return minus(this.totalSum, this.dueMoney);
  }

  /**
   * Of what stays open, so much is covered by what the shop has with the supplier. A bill that has changed
   * is counted anew: what it came to before is over.
   */
  get realBalancePay() {
    return Math.min(Math.max(0, -this.balance), this.credit);
  }

  private get credit() {
    if (this.isReturn) return 0;
    const { orderRestMoney } = this.params;
    return supplierCredit({ balance: this.otherBalance, orderRestMoney }, this.prepaid);
  }

  /** What he is owed beside this bill. */
  private get debt() {
    return Math.max(0, -this.otherBalance);
  }

  private get otherBalance() {
    const { balance = 0, chainBillInfo } = this.params;
    return minus(balance, chainBillInfo.former?.balance ?? 0);
  }

  /** What the supplier notes as paid. */
  private get notedMoney() {
    return Math.abs(this.params.chainBillInfo.paidMoney ?? 0);
  }

  get owe() {
    return minus(Math.max(0, -this.balance), this.realBalancePay);
  }

  /** A tap on an account: it takes the whole amount. */
  payAllOn({ account }: PayItem) {
    this.accounts.payNothing();
    this.accounts.tap(account.id);
  }

  /** Why so much can't be let off, if it can't. */
  checkFavorMoney(money: number) {
    const due = plus(this.totalMoney, this.favorMoney);
    return money > due ? t('enter_value_less_than_num', { num: moneyText(due) }) : undefined;
  }

  setFavorMoney(money: number) {
    this.favorMoney = money;
  }

  renewDate() {
    this.proDate = DateUtl.currentDate();
  }

  setOtherCost(money: number) {
    this.otherCost = money;
  }

  get confirmButtonTitle() {
    const { totalSum: sum, dueMoney: total, balance, owe, realBalancePay, isReturn, debt } = this;
    const say = (key: TextKey, money: number) => `${t(key)} ${withCurrency(shortFigure(money))}`;
    const said = (key: TextKey, money: number) => (money > 0 ? [say(key, money)] : []);
    const offDebt = isReturn ? Math.min(owe, debt) : 0;
    const open = [
      ...said('payFromCredit', total >= 0 ? realBalancePay : 0),
      ...said('confirmOffDebt', offDebt),
      ...said(isReturn ? 'balanceReturn' : 'owe', minus(owe, offDebt)),
    ];
    const parts = () => {
      if (sum === total) return [say(isReturn ? 'confirmReturnMoney' : 'confirmPayingMoney', sum)];
      if (sum === 0) return open.length ? open : [say('balanceReturn', Math.abs(total))];
      if (sum > total && isReturn) return [say('confirmReturnMoney', sum)];
      if (sum > total) {
        const repaid = Math.min(balance, debt);
        const charged = said('chargeMoney', minus(balance, repaid));
        return [say('payUpstream', sum), ...said('oldDebtPaid', repaid), ...charged];
      }
      // A bill that changed may have been paid when it was no return yet, or the other way round.
      const moved = say(isReturn === sum > 0 ? 'returnMoney' : 'payUpstream', Math.abs(sum));
      return [moved, ...open];
    };
    return parts().join(', ');
  }

  // --- The form

  getEditablePriceList() {
    return editablePriceNames();
  }

  takeLines(lines: DistributionLine[], isWr: boolean) {
    const prices = this.getEditablePriceList();
    this.details = lines.map((line) => {
      const { chainSpuId, chainSkuId, num, price, money, tenantSpuId, id } = line;
      const set = (names: readonly (keyof DistributionLine)[]) =>
        Object.fromEntries(
          names.flatMap((name) => ((line[name] ?? null) === null ? [] : [[name, line[name]]])),
        );
      return {
        chainSpuId,
        chainSkuId,
        num,
        price,
        money,
        discount: 1,
        realPrice: price,
        ...set(prices),
        ...(isWr && {
          ...set(['isPublic', 'useUpBarcode']),
          ...(tenantSpuId && { tenantSpuId }),
          ...(id && { id }),
          ...(!('chainSkuId' in line) && { colorId: line.colorId, sizeId: line.sizeId }),
        }),
      };
    });
    this.totalNum = plus(this.totalNum, ...lines.map(({ num }) => num ?? 0));
  }

  getHashkey() {
    return this.hashkey;
  }

  formData() {
    const { params, isReturn, totalMoney, balance } = this;
    const { chainBillInfo: bill, isWr, codeRepeatStrategy, suppItem, staff } = params;
    const { shopId, userId } = stores.commonStore;
    const sign = isReturn ? -1 : 1;
    return {
      main: {
        srcType: isWr ? BillRecordType.WrStockIn : HEAD_OFFICE,
        shopId,
        ownerId: staff?.id ?? userId,
        proDate: this.proDate,
        compId: suppItem?.suppId ?? '',
        totalNum: this.totalNum,
        totalMoney: sign * totalMoney + 0,
        rem: params.rem,
        hashkey: this.getHashkey(),
        partnerUnitId: bill.upUnitId ?? '',
        distBillVer: bill.distBillVer ?? '',
        partnerBillId: bill.distBillId ?? '',
        partnerBillNo: bill.billNo ?? '',
        chainUniCode: bill.chainUniCode ?? '',
        chainOrgId: bill.chainOrgId ?? '',
        upUniCode: bill.upUniCode ?? '',
        favorMoney: this.favorMoney,
        otherCost: this.otherCost,
        ...(isWr && bill.purBillId && { purBillId: bill.purBillId }),
      },
      details: this.details,
      fin: { balance: sign * balance + 0 },
      prices: params.prices,
      payways: this.allWays,
      // On this page only what moves now is entered.
      ...(bill.former && { moneyDay: 'today' }),
      ...(codeRepeatStrategy && { codeRepeatStrategy }),
    };
  }

  /** Once, however often its answer gets lost: the goods are in stock, and this till can sell them. */
  async save(): Promise<StockInReply> {
    if (!this.details.length) throw new Error(t('nothingToStockIn'));
    const { data } = await withConsent((consent) => withLoading(() => this.send(consent)));
    this.end();
    return data;
  }

  private async send(consent?: string) {
    const { stoppedNote } = this.accounts;
    if (stoppedNote) throw new Error(stoppedNote);
    this.accounts.hold();
    try {
      const reply = await this.saveKey.save((hashKey) => {
        this.hashkey = hashKey;
        const jsonParam = { ...this.formData(), ...(consent && { consent }) };
        return BillApiSvc.savePurchaseBill({ jsonParam });
      });
      await this.telling;
      return reply;
    } catch (error) {
      if ((error as KZError).type === NetErrorType.BusinessError) {
        this.accounts.release();
        // The device may have missed that an account was stopped.
        loadInBackground(() => stores.accountsStore.refresh());
      }
      throw error;
    }
  }

  end() {
    this.isOver = true;
  }
}
