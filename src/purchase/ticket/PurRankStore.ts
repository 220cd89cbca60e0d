import { makeAutoObservable } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import type { TextKey } from '../../core/texts/i18n';
import { t } from '../../core/texts/i18n';
import { type RankedSupplier, ReceiptSuppSvc } from './ReceiptSuppSvc';

export type RankOrder = 'totalNum' | 'totalMoney' | 'salesNum' | 'sellThroughRate';

interface PieMeasure {
  key: 'totalNum' | 'totalMoney' | 'salesNum';
  title: TextKey;
}

const MEASURES: PieMeasure[] = [
  { key: 'totalNum', title: 'boughtNum' },
  { key: 'totalMoney', title: 'boughtMoney' },
  { key: 'salesNum', title: 'soldPieces' },
];

/** More parts can't be told apart. */
const MOST_PARTS = 6;

/** From whom the shop buys, how much, and what of it sells. */
export class PurRankStore {
  rows: RankedSupplier[] = [];
  days = 30;
  orderBy: RankOrder = 'totalNum';
  isAscending = false;
  private measure = 0;
  private readonly loads = new NewestRequest();

  constructor() {
    makeAutoObservable<PurRankStore, 'loads'>(this, { loads: false });
  }

  get seesMoney() {
    return seesCosts() && PermissionSvc.hasPermission(Features.homePage.purchaseSum);
  }

  private get measures() {
    return MEASURES.filter(({ key }) => key !== 'totalMoney' || this.seesMoney);
  }

  get currActivePieItem() {
    return this.measures[this.measure % this.measures.length];
  }

  changePieData() {
    this.measure += 1;
  }

  /** The largest supplier first, unless the order was turned. */
  get ranked() {
    return this.isAscending ? this.rows.slice().reverse() : this.rows;
  }

  /** The largest parts by name, the rest as one. */
  get pieData() {
    const { key } = this.currActivePieItem;
    const parts = this.rows
      .map(({ suppName, [key]: value = 0 }) => ({ name: suppName, value }))
      .filter(({ value }) => value > 0)
      .sort((a, b) => b.value - a.value);
    const others = parts.slice(MOST_PARTS).reduce((sum, { value }) => plus(sum, value), 0);
    return [
      ...parts.slice(0, MOST_PARTS),
      ...(others > 0 ? [{ name: t('otherSuppliers'), value: others }] : []),
    ];
  }

  /** Figures of the same days stay: nobody reads them again. */
  setDays(days: number) {
    if (days === this.days) return;
    this.days = days;
    this.rows = [];
  }

  setOrder(orderBy: RankOrder, isAscending = false) {
    this.isAscending = isAscending;
    if (orderBy === this.orderBy) return;
    this.orderBy = orderBy;
    this.rows = [];
  }

  load() {
    const { days, orderBy } = this;
    return this.loads.apply(
      ReceiptSuppSvc.purRank({ jsonParam: { days, orderBy } }),
      ({ data }) => {
        this.rows = data.rows ?? [];
      },
    );
  }
}
