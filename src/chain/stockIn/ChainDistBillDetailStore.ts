import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { Toast } from '../../components/popup/Toast';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { plus } from '../../core/numbers/DecimalMath';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { searchFor } from '../../core/texts/searchable';
import { GoodsEditItemPermissionObj } from '../../goods/editor/goodsRights';
import {
  ChainDistBillDetailItem,
  type ChainSupplier,
  type CodeChoice,
  type DistributionBill,
  type DistributionLine,
  type DistributionSums,
  keysOf,
  type RepeatedStyle,
  type SpuPrices,
} from './DistributionBill';
import { DistributionSvc } from './DistributionSvc';
import { editablePriceNames, pricesIn } from './salePriceTypes';

const SUMS = ['salesNum', 'backNum', 'salesMoney', 'backMoney', 'totalNum'] as const;

type Prices = Record<string, number | undefined>;

export function sumsOf(lines: DistributionLine[]): DistributionSums {
  const sent = lines.filter(({ num }) => num > 0);
  const back = lines.filter(({ num }) => !(num > 0));
  const of = (some: DistributionLine[], name: 'num' | 'money') =>
    plus(0, ...some.map((line) => line[name] ?? 0));
  return {
    salesNum: of(sent, 'num'),
    backNum: of(back, 'num'),
    salesMoney: of(sent, 'money'),
    backMoney: of(back, 'money'),
    totalNum: of(lines, 'num'),
  };
}

/** The lines of one style, as the page shows them. */
export interface StyleBlock {
  chainSpuId: number;
  first: DistributionLine;
  lines: DistributionLine[];
  num: number;
  money: number;
}

/** One bill of the head office: its goods, what they will be sold for, and codes that are taken. */
export class ChainDistBillDetailStore {
  readonly isWr: boolean = false;
  chainDistBillModel = new ChainDistBillDetailItem();
  codeRepeatMap = new Map<string, RepeatedStyle>();
  /** What was decided on these codes. */
  readonly codeRepeatStrategy = observable.map<string, CodeChoice>();
  originSpuPrices: SpuPrices[] = [];
  searchToken = '';
  sums: DistributionSums = { salesNum: 0, backNum: 0, salesMoney: 0, backMoney: 0, totalNum: 0 };
  isLoaded = false;
  /** Prices that somebody has typed, by style. */
  private readonly typedPrices = observable.map<number, Prices>();
  /** What the shop's goods are sold for that a style was bound to. */
  private readonly boundPrices = observable.map<number, Prices>();
  private shownToken = '';
  private readonly loads = new NewestRequest();

  constructor(readonly bill: DistributionBill) {
    makeObservable<ChainDistBillDetailStore, 'shownToken'>(this, {
      chainDistBillModel: observableRef,
      codeRepeatMap: observableRef,
      originSpuPrices: observableRef,
      searchToken: observable,
      sums: observableRef,
      isLoaded: observable,
      shownToken: observable,
      details: computed,
      spuPrices: computed,
      searchDetails: computed,
      blocks: computed,
      undecidedCodes: computed,
      setSearchToken: action,
      searchDistBillLines: action,
      calcSearchSum: action,
      handleRefreshInfo: action,
      setPrices: action,
      decide: action,
    });
  }

  get main(): ChainDistBillDetailItem['main'] {
    return this.chainDistBillModel.main;
  }

  get proDate() {
    return this.main?.proDate;
  }

  get suppItem(): ChainSupplier | undefined {
    const { suppId, vxCaption } = this.main ?? this.bill;
    return suppId ? { suppId, suppName: vxCaption?.suppId } : undefined;
  }

  /** Somebody has taken it in, and it hasn't changed since. */
  get isDone() {
    return this.main?.doneFlag === 1;
  }

  /** What the user has entered would be lost. */
  get isTouched() {
    return !this.isDone && this.hasEntries;
  }

  protected get hasEntries() {
    return this.typedPrices.size > 0 || this.codeRepeatStrategy.size > 0;
  }

  /** The lines with what was typed for them. */
  get details(): DistributionLine[] {
    return this.chainDistBillModel.details.map((line) => this.decidedLine(line));
  }

  protected decidedLine(line: DistributionLine): DistributionLine {
    return { ...line, ...this.typedPrices.get(line.chainSpuId) };
  }

  private withTyped(chainSpuId: number, prices: Prices): SpuPrices {
    return { chainSpuId, ...pricesIn(prices), ...this.typedPrices.get(chainSpuId) };
  }

  /** For each style the sale prices that the user may set. */
  get spuPrices(): SpuPrices[] {
    return this.originSpuPrices.map(({ chainSpuId }) =>
      this.withTyped(chainSpuId, this.pricesBefore(chainSpuId)),
    );
  }

  /** As they are without a word of the user. */
  private pricesBefore(chainSpuId: number): Prices {
    const isMeant = (prices: SpuPrices) => prices.chainSpuId === chainSpuId;
    return this.boundPrices.get(chainSpuId) ?? this.originSpuPrices.find(isMeant) ?? {};
  }

  /** For how much a style would be sold as new goods. */
  newPricesOf(chainSpuId: number) {
    const prices = this.originSpuPrices.find((one) => one.chainSpuId === chainSpuId);
    return this.withTyped(chainSpuId, prices ?? {});
  }

  protected getDistBillDetail() {
    return DistributionSvc.detail({ jsonParam: keysOf(this.bill) });
  }

  loadDistBillDetail() {
    return this.loads.apply(this.getDistBillDetail(), ({ data }) => {
      this.codeRepeatMap = new Map(Object.entries(data.codeRepeatMap ?? {}));
      this.originSpuPrices = data.prices ?? [];
      this.chainDistBillModel = { ...new ChainDistBillDetailItem(), ...data };
      this.isLoaded = true;
      this.dealResultData();
    });
  }

  /** After a load the bill's own figures stand there again, or those of what is searched for. */
  protected dealResultData() {
    if (this.shownToken && this.matches(this.shownToken).length) return this.calcSearchSum();
    this.shownToken = '';
    this.showOwnSums();
  }

  // --- Search

  setSearchToken(token: string) {
    this.searchToken = token;
  }

  private matches(token: string) {
    const isFound = searchFor(token);
    return this.details.filter(({ dresCode, dresName }) => isFound(dresCode, dresName));
  }

  /** The lines on show. */
  get searchDetails() {
    return this.matches(this.shownToken);
  }

  searchDistBillLines() {
    const { searchToken } = this;
    if (searchToken && !this.matches(searchToken).length) {
      Toast.show(t('The search result is empty'));
      return;
    }
    this.shownToken = searchToken;
    if (searchToken) this.calcSearchSum();
    else this.showOwnSums();
  }

  private showOwnSums() {
    const { main } = this;
    this.handleRefreshInfo(
      Object.fromEntries(SUMS.map((name) => [name, main?.[name] ?? 0])) as DistributionSums,
    );
  }

  calcSearchSum() {
    this.handleRefreshInfo(sumsOf(this.searchDetails));
  }

  handleRefreshInfo(sums: DistributionSums) {
    this.sums = sums;
  }

  get blocks(): StyleBlock[] {
    const blocks = new Map<number, StyleBlock>();
    for (const line of this.searchDetails) {
      const { chainSpuId, num, money = 0 } = line;
      const block = blocks.get(chainSpuId);
      if (!block) blocks.set(chainSpuId, { chainSpuId, first: line, lines: [line], num, money });
      else {
        block.lines.push(line);
        block.num = plus(block.num, num);
        block.money = plus(block.money, money);
      }
    }
    return [...blocks.values()];
  }

  // --- Decisions

  pricesOf(chainSpuId: number) {
    return this.spuPrices.find((prices) => prices.chainSpuId === chainSpuId);
  }

  /** Goods that the shop has are priced by who may change these. */
  mayPrice(chainSpuId: number) {
    // What only the shop has on its purchase comes with the goods' own prices.
    if (chainSpuId < 0) return false;
    const prices = this.originSpuPrices.find((one) => one.chainSpuId === chainSpuId);
    const mayChange = (name: string) =>
      PermissionSvc.hasPermission(GoodsEditItemPermissionObj[name]);
    const isOwn = prices?.tenantSpuId || this.boundPrices.has(chainSpuId);
    return !isOwn || editablePriceNames().some(mayChange);
  }

  /**
   * They go to all lines of the style. One that was cleared or left alone isn't said: somebody may change it
   * in the goods until these are in stock.
   */
  setPrices(chainSpuId: number, prices: Prices) {
    const before = this.pricesBefore(chainSpuId);
    const typed = Object.entries(prices).filter(
      ([name, price]) => price !== undefined && price !== Number(before[name]),
    );
    if (typed.length) this.typedPrices.set(chainSpuId, Object.fromEntries(typed));
    else this.typedPrices.delete(chainSpuId);
  }

  /** Goods of the shop keep the prices that they have. */
  decide(code: string, choice: CodeChoice, ownPrices: Prices = {}) {
    this.codeRepeatStrategy.set(code, choice);
    const { chainSpuId = 0 } = this.codeRepeatMap.get(code) ?? {};
    this.boundPrices.delete(chainSpuId);
    if (choice.type !== 'bind') return;
    this.boundPrices.set(chainSpuId, ownPrices);
    this.typedPrices.delete(chainSpuId);
  }

  /** Without a word on these nothing can be taken in. */
  get undecidedCodes() {
    return [...this.codeRepeatMap.keys()].filter((code) => !this.codeRepeatStrategy.has(code));
  }

  /** What the next page goes on with: all lines, whatever is searched for. */
  get stockInParams() {
    return {
      details: this.details,
      chainBillInfo: { ...this.bill, ...this.main },
      suppItem: this.suppItem,
      prices: this.spuPrices,
      codeRepeatStrategy: Object.fromEntries(this.codeRepeatStrategy),
      isWr: this.isWr,
    };
  }
}
