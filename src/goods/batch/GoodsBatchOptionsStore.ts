import { action, makeObservable, override, runInAction, when } from 'mobx';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import { known, type ListParams } from '../../components/list/ListBaseStore';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { goodsFilterParams } from '../filter/goodsFilterParams';
import { goodsFilters } from '../filter/goodsFilters';
import { GoodsApi } from '../GoodsApi';
import { CommonGoodsSelectionStore } from '../picker/CommonGoodsSelectionStore';
import type { NarrowedGoods } from '../picker/NarrowedGoods';
import { BATCH_OPTIONS, type BatchOption, type BatchOptionKey } from './batchOptions';

/** The goods of an operation: the ticked ones or, without any, all that the list found. */
export interface SpuRange {
  tenantSpuIds: string;
  spuQryParam: ListParams;
}

export interface BatchRange {
  /** Nothing was ticked. */
  isAll: boolean;
  /** What is meant then, in words. */
  allGoods: string;
  count: number;
  spuRange: SpuRange;
}

/** The goods to which one operation can be applied. */
export class GoodsBatchOptionsStore extends CommonGoodsSelectionStore {
  override pageSize = 15;
  readonly option: BatchOption;
  private readonly saveKey = new SaveKey('goods batch');
  /** What the filter panel shows: the filters hold while another page is looked at. */
  readonly panel = new SlideFilterStore();

  constructor(
    readonly key: BatchOptionKey,
    list?: NarrowedGoods,
  ) {
    super({ enableClassMulti: true });
    this.option = BATCH_OPTIONS.find((option) => option.key === key) ?? BATCH_OPTIONS[0];
    makeObservable(this, { slideFilterDataSource: override, slideFilterChanged: override });
    if (list) this.begin(list);
  }

  // --- The list

  /** Whoever comes from a narrowed list means the goods that he saw there. */
  begin = action(({ searchToken, classItem, panel, given }: NarrowedGoods) => {
    Object.assign(this, { searchToken, classItem, given });
    this.slideFilterChanged(this.panel.adopt(panel, this.slideFilterDataSource));
  });

  override get slideFilterDataSource(): SlideFilterItem[] {
    // Another shop's goods are not changed from here.
    return goodsFilters([...this.option.without, 'shopId']);
  }

  override slideFilterChanged(values: Record<string, unknown>) {
    this.slideFilterParams = goodsFilterParams(values);
  }

  override formData(): ListParams {
    const { flag: _flag, servFlag: _service, osmFlag: _osm, ...asked } = super.formData();
    const { shopId } = stores.commonStore;
    return {
      ...asked,
      shopId,
      ownerShopId: shopId,
      ...this.option.conditions,
      ...this.slideFilterParams,
    };
  }

  /** Some of the listed goods were changed elsewhere; those that no longer belong here leave. */
  async refreshSingle(spuIds: readonly (number | string)[]) {
    const listed = spuIds.map(String).filter((id) => this.rowsByKey.has(id));
    if (!listed.length) return;
    const jsonParam = { ...this.shownConditions, tenantSpuIds: listed.join(), searchSum: 0 };
    const answer = await GoodsApi.loadGoods({ pageSize: 0, wrapper: true, jsonParam });
    const rows = new Map((answer.data.rows ?? []).map((row) => [String(row.tenantSpuId), row]));
    runInAction(() => {
      for (const id of listed) {
        const row = rows.get(id);
        if (row && this.rowsByKey.has(id)) this.rowsByKey.set(id, row);
        else if (this.rowsByKey.delete(id)) this.total -= 1;
      }
    });
  }

  // --- The range

  /** The ticked goods with their codes. */
  chosen() {
    return this.ticked.rows.map(({ tenantSpuId, code }) => ({ id: String(tenantSpuId), code }));
  }

  /** Ticks all that the list found or, where they all are, takes their ticks away. */
  async tickAll() {
    if (this.total > this.option.mostStyles) throw new Error(t('pleaseAddFilter'));
    this.ticked.toggleAll(await this.loadAll());
  }

  /** What one of them costs now, as an example. */
  priceLike(type: number) {
    const goods = this.ticked.size ? this.ticked.rows : this.dataSource;
    const prices = goods.map((row) => row[`stdprice${type}` as 'stdprice1']);
    return prices.find((price) => price > 0) ?? 100;
  }

  getSelectItemIds() {
    return this.ticked.keys.join();
  }

  /** What is meant where nothing is ticked, in words. */
  get allGoods() {
    const count = known(!this.isUnknown, this.total);
    return t(this.isNarrowed ? 'batchAllFound' : 'batchWholeShop', { count });
  }

  /** What an operation would be about now. A list that is just loading is waited for. */
  async range(): Promise<BatchRange> {
    const { option, ticked } = this;
    if (!ticked.size) await when(() => !this.isReloading);
    const count = ticked.size || this.total;
    if (!count) throw new Error(t(option.nothingThere));
    if (count > option.mostStyles) throw new Error(t('pleaseAddFilter'));
    const spuRange = { tenantSpuIds: this.getSelectItemIds(), spuQryParam: this.shownConditions };
    return { isAll: !ticked.size, allGoods: this.allGoods, count, spuRange };
  }

  async idsOf({ isAll, count, spuRange }: BatchRange) {
    if (!isAll) return spuRange.tenantSpuIds.split(',');
    const asked = { pageNo: 1, pageSize: count, wrapper: true, jsonParam: spuRange.spuQryParam };
    const { data } = await GoodsApi.loadGoods(asked);
    return (data.rows ?? []).map(({ tenantSpuId }) => tenantSpuId);
  }

  /** How many pieces the shop has of them, for who may know. */
  async stockOf({ isAll, spuRange }: BatchRange): Promise<number> {
    const { tenantSpuIds, spuQryParam } = spuRange;
    const asked = isAll ? spuQryParam : { tenantSpuIds };
    const jsonParam = { ...asked, searchSum: 1 };
    const { data } = await GoodsApi.loadGoods({ pageNo: 1, pageSize: 1, wrapper: true, jsonParam });
    return data.sum?.invTotalNum ?? 0;
  }

  /** Runs an operation once, however often its answer gets lost; then nothing is ticked any more. */
  async run<Operation extends object>(
    form: Operation,
    send: (form: Operation & { hashKey: string }) => Promise<unknown>,
  ) {
    await this.saveKey.saveForm(form, send);
    this.ticked.clear();
  }
}
