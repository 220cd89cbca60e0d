import { action, makeObservable, observable, override } from 'mobx';
import { FilterBarModel } from '../../components/filter/FilterBarModel';
import type { ListParams } from '../../components/list/ListBaseStore';
import { type TextKey, t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { GoodsApi } from '../GoodsApi';
import { CommonGoodsSelectionStore } from '../picker/CommonGoodsSelectionStore';

/** The orders of the list, the usual one first. */
const ORDERS: { key: string; title: TextKey }[] = [
  { key: 'marketDate desc', title: 'latestOnMarket' },
  { key: 'stockNum desc', title: 'mostStock' },
  { key: 'salesNum desc', title: 'mostSold' },
  { key: 'salesNum asc', title: 'leastSold' },
  { key: 'saleEndDate asc', title: 'saleEndsFirst' },
];

const [USUAL] = ORDERS;
const ENDS_FIRST = 'saleEndDate asc';

export interface GoodsListOpening {
  /** Shows the goods whose sale is about to end. */
  warningShow?: boolean;
  /** Conditions of the opener, in the server's words. */
  filter?: Json;
  /** The days whose sales are counted; all goods are listed nevertheless. */
  date?: { start: string; end: string };
}

/** The goods of the shop, with what it has and sold of them. */
export class GoodsListStore extends CommonGoodsSelectionStore {
  override pageSize = 20;
  readonly order: FilterBarModel;
  /** Goods are being ticked. */
  choiceMode = false;
  private readonly given: Json;

  constructor({ warningShow, filter, date }: GoodsListOpening = {}) {
    super({ enableClassMulti: true });
    const first = ORDERS.find(({ key }) => warningShow && key === ENDS_FIRST) ?? USUAL;
    this.order = Object.assign(new FilterBarModel(), {
      ...{ key: 'order', type: 'one', defaultKey: USUAL.key },
      ...{ currentSelectedKey: first.key, displayName: t(first.title) },
      dataSource: ORDERS.map(({ key, title }) => ({ key, displayName: t(title) })),
    });
    this.given = {
      ...filter,
      ...(warningShow && { showWarning: 1 }),
      ...(date?.start && { salesDateS: date.start, salesDateE: date.end }),
    };
    makeObservable(this, {
      filterDataSource: override,
      choiceMode: observable,
      setChoiceMode: action,
    });
  }

  setChoiceMode(isOn: boolean) {
    this.choiceMode = isOn;
    if (!isOn) this.clearAll();
  }

  override get filterDataSource(): FilterBarModel[] {
    return [this.order, ...super.filterDataSource];
  }

  override filterChanged(item: FilterBarModel) {
    if (item.key !== this.order.key) super.filterChanged(item);
  }

  override formData(): ListParams {
    const { currentSelectedKey } = this.order;
    return { ...this.given, ...super.formData(), servFlag: 0, orderBy: currentSelectedKey };
  }

  override executeRequest(jsonParam: ListParams) {
    return GoodsApi.loadGoods({ jsonParam });
  }
}
