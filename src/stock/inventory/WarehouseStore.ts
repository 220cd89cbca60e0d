import { action, makeObservable, override, when } from 'mobx';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Generals } from '../../core/rights/Generals';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { goodsFilterParams } from '../../goods/filter/goodsFilterParams';
import { goodsFilters } from '../../goods/filter/goodsFilters';
import { GoodsApi } from '../../goods/GoodsApi';
import type { GoodsRow } from '../../goods/GoodsRow';
import { CommonGoodsSelectionStore } from '../../goods/picker/CommonGoodsSelectionStore';
import { SeasonalSvc } from './SeasonalSvc';

export const WarehouseType = {
  /** From the shop's stock to the seasonal one. */
  in: 0,
  out: 1,
} as const;

export type WarehouseType = (typeof WarehouseType)[keyof typeof WarehouseType];

const FILTERS = ['date', 'brandId', 'provider', 'season', 'hiddenZeroStockNum', 'flag'];
/** They mean nothing for what is put away. */
const OF_THE_SHOP = ['hiddenZeroStockNum', 'flag'];

/** What a move takes along, as the user is asked. */
export interface Move {
  /** Nothing was ticked: everything that the list finds goes. */
  isNoSelect: boolean;
  stylesNum: number;
  goodsNum: number | string;
  amount: number | string;
  spuRange: { tenantSpuIds: string; spuQryParam: ListParams };
}

/** Goods on their way out of the season, or back into it. */
export class WarehouseStore extends CommonGoodsSelectionStore {
  private readonly saveKey = new SaveKey('seasonal move', () =>
    EventBus.emit(EventTypes.REFRESH_GOODS_INV),
  );

  constructor(readonly type: WarehouseType) {
    super({ enableClassMulti: true });
    makeObservable(this, { slideFilterDataSource: override, slideFilterChanged: override });
  }

  private get seesCosts() {
    return stores.commonStore.hasGeneralPermission(Generals.purprice);
  }

  // --- The list

  override get slideFilterDataSource(): SlideFilterItem[] {
    const isOut = this.type === WarehouseType.out;
    const items = goodsFilters(isOut ? OF_THE_SHOP : []).filter(({ key }) => FILTERS.includes(key));
    if (!stores.commonStore.mall.isOpen) return items;
    const title = t('onlyShowSyncGoods');
    return [...items, { key: 'isMallSpu', title, filterType: FilterType.CheckBoxType }];
  }

  override slideFilterChanged({ isMallSpu, ...values }: Record<string, unknown>) {
    this.slideFilterParams = {
      ...goodsFilterParams(values),
      ...(isMallSpu ? { isMallSpu: 1 } : {}),
    };
  }

  override formData(): ListParams {
    const { flag: _flag, servFlag: _service, osmFlag: _osm, ...asked } = super.formData();
    const { flag } = this.slideFilterParams;
    return { ...asked, flags: flag === undefined ? '0,1' : flag };
  }

  private get list() {
    return this.type === WarehouseType.in ? GoodsApi.loadGoods : SeasonalSvc.list;
  }

  override executeRequest({ pageNo, pageSize, wrapper, ...jsonParam }: ListParams) {
    return this.list({ needStockNum: true, pageNo, pageSize, wrapper, jsonParam });
  }

  // --- The move

  /**
   * What would move now: sales go on while goods are chosen, so their stock is asked for once more. A
   * list that is just loading is waited for, so that it isn't another one.
   */
  async nextMove(): Promise<Move> {
    await when(() => !this.isReloading);
    const { ticked, total, shownConditions: spuQryParam } = this;
    const isNoSelect = !ticked.size;
    // Without a list there are no conditions either, and everything in the shop would move.
    if (isNoSelect && !total) throw new Error(t('goodsNotNull'));
    const tenantSpuIds = ticked.keys.join();
    const conditions = isNoSelect ? spuQryParam : { tenantSpuIds, flags: '0,1' };
    const first = { wrapper: true, pageNo: 1, pageSize: 1 };
    const { data } = await this.executeRequest({ ...conditions, ...first });
    const { invTotalNum = HIDDEN, invTotalCost = HIDDEN } = data.sum ?? {};
    return {
      isNoSelect,
      stylesNum: isNoSelect ? Number(data.total) : ticked.size,
      goodsNum: invTotalNum,
      amount: this.seesCosts ? invTotalCost : HIDDEN,
      spuRange: { tenantSpuIds, spuQryParam },
    };
  }

  /** Done is done: that the list can't be loaded again is no failure of the move. */
  async transfer({ spuRange }: Move) {
    const send = this.type === WarehouseType.in ? SeasonalSvc.putAway : SeasonalSvc.bringBack;
    await this.saveKey.saveForm({ type: this.type, spuRange }, ({ type: _type, ...form }) =>
      send(form),
    );
    this.ticked.clear();
    this.reload().catch(() => undefined);
  }

  /** One style as it is now, after somebody has looked at it or changed it. */
  async singleQuery(tenantSpuId: number) {
    const form = { tenantSpuIds: tenantSpuId, needStockNum: true, searchCount: 0, searchSum: 0 };
    const jsonParam = { flags: '0,1' };
    const answer = await this.list({ ...form, wrapper: true, jsonParam }).catch(() => undefined);
    const [row] = answer?.data.rows ?? [];
    if (row) this.renew(row);
  }

  private renew = action((row: GoodsRow) => {
    const key = String(row.tenantSpuId);
    if (this.rowsByKey.has(key)) this.rowsByKey.set(key, row);
    this.ticked.renew(row);
  });
}
