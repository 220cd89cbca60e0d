import { makeAutoObservable, observableRef } from 'mobx';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { plus } from '../../core/numbers/DecimalMath';
import { BusinessParamKeys } from '../../core/parameters/BusinessParamKeys';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { readSupplierFigures } from '../../purchase/readSupplierFigures';
import { ChainBillPayingStore } from './ChainBillPayingStore';
import type {
  ChainSupplier,
  CodeStrategy,
  DistributionBill,
  DistributionLine,
  SpuPrices,
} from './DistributionBill';

/** Lines of one style at one price. */
export interface PurchaseGroup extends DistributionLine {
  totalNum: number;
  totalMoney: number;
  goodsLines: DistributionLine[];
  /** Its colours and sizes are shown. */
  select?: boolean;
}

/** The purchase that becomes of a distribution bill. */
export class ChainPurchaseStore {
  realBalance?: number = undefined;
  private orderRestMoney?: number = undefined;
  staff?: Pick<StaffItem, 'id' | 'name'> = undefined;
  date = DateUtl.currentDate();
  rem = '';
  /** Something was entered that leaving the page would lose. */
  isTouched = false;
  dealResult: PurchaseGroup[] = [];
  readonly disableEditSupp: boolean;
  private readonly balances = new NewestRequest();

  constructor(
    public suppItem: ChainSupplier | undefined,
    readonly chainBillInfo: DistributionBill,
    readonly details: DistributionLine[],
    readonly prices: SpuPrices[],
    readonly codeRepeatStrategy: CodeStrategy,
    readonly isWr: boolean,
  ) {
    this.disableEditSupp = Boolean(suppItem?.suppId);
    const { former } = chainBillInfo;
    if (former) {
      const { ownerId, vxCaption } = former;
      if (ownerId) this.staff = { id: ownerId, name: vxCaption?.ownerId ?? '' };
      this.date = former.proDate ?? this.date;
      this.rem = former.rem ?? '';
    }
    makeAutoObservable<ChainPurchaseStore, 'balances'>(
      this,
      {
        chainBillInfo: false,
        details: false,
        prices: false,
        codeRepeatStrategy: false,
        isWr: false,
        disableEditSupp: false,
        balances: false,
        suppItem: observableRef,
        staff: observableRef,
        dealResult: observableRef,
      },
      { autoBind: true },
    );
    this.dealData(details);
  }

  get totalNum() {
    return plus(0, ...this.details.map(({ num }) => num ?? 0));
  }

  get totalMoney() {
    return this.chainBillInfo.totalMoney ?? 0;
  }

  get isReturn() {
    return this.totalMoney < 0;
  }

  /** Its payment comes before it is saved: as the shop wants it, and wherever the sender has got something already. */
  get isPaidFirst() {
    const { businessParams } = stores.commonStore;
    const isAsked = businessParams[BusinessParamKeys.rofa_link_pur_dist_show_pay] === '1';
    return seesCosts() && (!this.isWr || isAsked || Boolean(this.chainBillInfo.paidMoney));
  }

  dealData(lines: DistributionLine[]) {
    const groups = new Map<string, PurchaseGroup>();
    for (const line of lines) {
      const key = `${line.dresCode}_${line.price}`;
      const { num, money = 0 } = line;
      const group = groups.get(key);
      if (!group) {
        groups.set(key, { ...line, totalNum: num, totalMoney: money, goodsLines: [line] });
        continue;
      }
      group.totalNum = plus(group.totalNum, num);
      group.totalMoney = plus(group.totalMoney, money);
      group.goodsLines.push(line);
    }
    this.dealResult = [...groups.values()];
  }

  toggle(group: PurchaseGroup) {
    this.dealResult = this.dealResult.map((one) =>
      one === group ? { ...one, select: !one.select } : one,
    );
  }

  /** What the former supplier is owed says nothing about this one. */
  chooseSupplier(supplier: ChainSupplier) {
    this.suppItem = supplier;
    this.realBalance = undefined;
    return this.loadScoreAndBalance();
  }

  loadScoreAndBalance() {
    return loadInBackground(() => this.readBalance());
  }

  /** Before he is paid: what he has got already pays first. */
  readBalance() {
    const traderId = this.suppItem?.suppId ?? 0;
    const request = readSupplierFigures(traderId, Math.abs(this.totalMoney));
    return this.balances.apply(request, ({ data }) => {
      if (!data) return;
      this.realBalance = data.realBalance ?? 0;
      this.orderRestMoney = data.orderRestMoney;
    });
  }

  setStaff(staff: StaffItem) {
    this.staff = staff;
    this.isTouched = true;
  }

  setDate(date: Date) {
    this.date = DateUtl.dateStr(date);
  }

  setRem(rem: string) {
    this.rem = rem;
    this.isTouched = true;
  }

  /** What the paying page, or the save without it, goes on with. */
  get payParams() {
    const { suppItem, realBalance, details, prices, staff, date, rem, chainBillInfo, isWr } = this;
    const { codeRepeatStrategy, orderRestMoney } = this;
    return {
      suppItem,
      balance: realBalance,
      orderRestMoney,
      details,
      prices,
      staff,
      proDate: date,
      rem,
      chainBillInfo,
      isWr,
      isReturn: this.isReturn,
      codeRepeatStrategy: Object.keys(codeRepeatStrategy).length ? codeRepeatStrategy : undefined,
    };
  }

  /** All of it is owed, but for what was paid before the bill was changed. */
  async quickStorage() {
    const paying = new ChainBillPayingStore(this.payParams);
    paying.accounts.payNothing();
    const reply = await paying.save();
    this.end();
    return reply;
  }

  /** It is saved, or never will be. */
  end() {
    this.isTouched = false;
  }
}
