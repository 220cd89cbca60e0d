import { action, computed, makeObservable, observable } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { figureText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { StockListStore } from './StockListStore';
import { type StockRow, StockSvc } from './StockSvc';

const FIGURES = [
  { key: 'stockNum', title: 'stock', total: 'totalStock' },
  { key: 'puringNum', title: 'waitInStock', total: 'totalWaitingInbound' },
  { key: 'orderNum', title: 'waitDelivery', total: 'totalWaitingDelivery' },
  { key: 'movingNum', title: 'transferInTransit', total: 'totalTransferInTransit' },
  { key: 'occupyNum', title: 'pztOccupiedStock', total: 'totalPztOccupiedStock' },
] as const satisfies { key: string; title: TextKey; total: TextKey }[];

const OCCUPIED = 'occupyNum';
const BY_STYLE = 'byDressCode';
const BY_DETAIL = 'byDetail';
const USUAL_ORDER = { key: 'stockNum', type: 'desc' } as const;

/** Where the pieces of the shop's goods are, by style or by colour and size. */
export class GoodsInvStatisStore extends StockListStore<StockRow> {
  tabKey: typeof BY_STYLE | typeof BY_DETAIL = BY_STYLE;
  orderBy: { key: string; type: 'asc' | 'desc' } = USUAL_ORDER;
  /** Rows that are opened into their shops. */
  private readonly opened = observable.set<string>();

  constructor() {
    super();
    makeObservable(this, {
      tabKey: observable,
      orderBy: observable,
      figures: computed,
      setTab: action,
      updateSort: action,
      toggle: action,
    });
  }

  readonly tabItems = [BY_STYLE, BY_DETAIL] as const;

  protected override get bySku() {
    return this.tabKey === BY_DETAIL;
  }

  /** A platform that holds pieces back is worked with by some businesses only. */
  get showPztOccupyField() {
    const { rofa_has_pzt: held } = stores.commonStore.businessParams;
    return Boolean(held) && String(held) !== '0';
  }

  get figures() {
    return FIGURES.filter(({ key }) => key !== OCCUPIED || this.showPztOccupyField);
  }

  get sortItems() {
    return this.figures.map(({ key, title }) => ({ key, displayName: t(title) }));
  }

  get sumBarData() {
    return this.figures.map(({ key, total }) => ({
      key,
      name: t(total),
      value: figureText(this.sumInfo[key] ?? ''),
    }));
  }

  /** The other kind of rows has other pages, and its own panel. */
  setTab(key: typeof this.tabKey) {
    this.tabKey = key;
    this.rowsByKey.clear();
    this.opened.clear();
    const { colorIds: _colors, sizeIds: _sizes, ...others } = this.filterParams;
    this.filterParams = others;
  }

  updateSort(key: string) {
    const isDown = this.orderBy.key !== key || this.orderBy.type === 'asc';
    this.orderBy = { key, type: isDown ? 'desc' : 'asc' };
  }

  /** Rows ask it: opening one draws only that again. */
  isOpen = (row: StockRow) => this.opened.has(this.rowKey(row));

  toggle(row: StockRow) {
    const key = this.rowKey(row);
    if (!this.opened.delete(key)) this.opened.add(key);
  }

  /** Of the same style there are many colours and sizes. */
  protected override rowKey({ tenantSpuId, colorId = 0, sizeId = 0 }: StockRow) {
    return [tenantSpuId, colorId, sizeId].join('_');
  }

  override formData(): ListParams {
    const { key, type } = this.orderBy;
    return { ...super.formData(), orderBy: `${key} ${type}` };
  }

  executeRequest(jsonParam: ListParams) {
    const list = this.bySku ? StockSvc.ofSkus : StockSvc.ofStyles;
    return list({ jsonParam });
  }
}
