import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { type UpstreamGoods, upstreamGoodsApi } from '../upstreamGoodsApi';
import { WrSearchBarStore } from './WrSearchBarStore';

/** A size column. Without a value the style doesn't come in it. */
interface SizeColumn {
  detailId: string;
  detailName: string;
  detailValue?: number;
}

export interface GridRow {
  rowId: string;
  rowName: string;
  details: SizeColumn[];
}

interface StyleStock {
  goods: UpstreamGoods;
  /** By style, colour and size. */
  stock: ReadonlyMap<string, number>;
}

export const HEAD_ROW = 'label';
const MOST_OPTIONS = 30;

/** Each wholesaler counts his styles himself. */
const keyOf = ({ suppId, tenantSpuId }: UpstreamGoods) => [suppId, tenantSpuId].join('_');

/** What the linked wholesaler has of a style. */
export class WrInventoryQuickcheckStore {
  readonly searchBar = new WrSearchBarStore();
  searchGoodsItems: readonly UpstreamGoods[] = [];
  goodDatasource?: StyleStock = undefined;
  /** What was found last waits for a choice. */
  isChoosing = false;
  private readonly searches = new NewestRequest();
  private readonly reads = new NewestRequest();

  constructor() {
    makeAutoObservable<WrInventoryQuickcheckStore, 'searches' | 'reads'>(this, {
      searchBar: false,
      searches: false,
      reads: false,
      searchGoodsItems: observableRef,
      goodDatasource: observableRef,
    });
  }

  /** Whose stock it is. */
  get goodShopName() {
    return this.goodDatasource?.goods.upstreamName ?? '';
  }

  get displayName() {
    const { name, code } = this.goodDatasource?.goods ?? {};
    return [name, code].filter(Boolean).join('  ');
  }

  search(text: string) {
    const searchToken = text.trim();
    if (!searchToken) {
      this.closeOptions();
      return Promise.resolve();
    }
    const request = upstreamGoodsApi.search(searchToken, MOST_OPTIONS);
    return this.searches.apply(request, (goods) => this.show(goods));
  }

  /** An answer that is still to come doesn't open them again. */
  closeOptions() {
    this.searches.drop();
    this.isChoosing = false;
  }

  private show(goods: readonly UpstreamGoods[]) {
    this.isChoosing = true;
    this.searchGoodsItems = goods;
    this.searchBar.handleUpdateItemOptions(
      goods.map((one) => ({ key: keyOf(one), displayName: `${one.name}  ${one.code}` })),
    );
  }

  /** Shows the stock as it is now. */
  choose(key: string) {
    this.closeOptions();
    const goods = this.searchGoodsItems.find((one) => keyOf(one) === key);
    return goods ? this.read(goods) : Promise.resolve();
  }

  private read(goods: UpstreamGoods) {
    const request = upstreamGoodsApi.stockOf(goods.suppId, [String(goods.tenantSpuId)]);
    return this.reads.apply(request, (rows) => {
      const stock = new Map(rows.map(({ invKey, stockNum }) => [invKey, stockNum]));
      this.goodDatasource = { goods, stock };
    });
  }

  get totalNum() {
    return plus(0, ...(this.goodDatasource?.stock.values() ?? []));
  }

  /** The sizes, then a row for each colour. */
  get rows(): GridRow[] {
    if (!this.goodDatasource) return [];
    const { goods, stock } = this.goodDatasource;
    const sizes = new Map(goods.skus.map(({ sizeId, sizeName }) => [sizeId, sizeName]));
    const colors = new Map(goods.skus.map(({ colorId, colorName }) => [colorId, colorName]));
    const columns = (stockIn: (sizeId: number) => number | undefined) =>
      [...sizes].map(([sizeId, detailName]) => ({
        detailId: String(sizeId),
        detailName,
        detailValue: stockIn(sizeId),
      }));
    return [
      {
        rowId: HEAD_ROW,
        rowName: stores.commonStore.spec1.name,
        details: columns(() => undefined),
      },
      ...[...colors].map(([colorId, rowName]) => ({
        rowId: String(colorId),
        rowName,
        details: columns((sizeId) => stock.get([goods.tenantSpuId, colorId, sizeId].join('_'))),
      })),
    ];
  }
}
