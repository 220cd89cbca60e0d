import { action, makeObservable, observableRef } from 'mobx';
import type { ListParams } from '../../../components/list/ListBaseStore';
import { SearchedListStore } from '../../../components/list/SearchedListStore';
import { Ticked } from '../../../components/list/Ticked';
import { SaveKey } from '../../../core/saving/SaveKey';
import { t } from '../../../core/texts/i18n';
import { operation } from '../../../net/operation';
import { type BatchedGoods, GoodsApi } from '../../GoodsApi';
import { outcomeFilter, outcomeParams } from './outcomeFilter';

export interface OperationRange {
  tenantSpuIds: number[];
  count: number;
  source: 'selected' | 'autoQuery';
}

const MOST_SELECTED = 5000;
const AUTO_QUERY_SIZE = 2000;

const restoreGoods = operation('vx-dres-spu-restoreInBatch');

/** The goods of one record, of which some can be taken into use, or out of it, again. */
export class GoodsBatchEnableAndDisableDetailStore extends SearchedListStore<BatchedGoods> {
  override cellKey = 'tenantSpuId';
  slideFilterParams: ListParams = {};
  readonly ticked = new Ticked<BatchedGoods>(
    ({ tenantSpuId }) => tenantSpuId,
    (row) => this.canSelect(row),
  );
  private readonly saveKey = new SaveKey('goods of a record');

  constructor(
    readonly id: number,
    readonly enableGoods: boolean,
  ) {
    super();
    makeObservable(this, {
      slideFilterParams: observableRef,
      slideFilterChanged: action,
    });
  }

  readonly slideFilterDataSource = [outcomeFilter()];

  slideFilterChanged(values: ListParams) {
    this.slideFilterParams = outcomeParams(values);
  }

  override formData(): ListParams {
    return { id: this.id, searchToken: this.searchToken, ...this.slideFilterParams };
  }

  override async executeRequest(params: ListParams) {
    const { id, wrapper, pageNo, pageSize, ...jsonParam } = params;
    const page = { id, wrapper, pageNo, pageSize, propName: 'flag' };
    const { data } = await GoodsApi.goodsPropAdjustBatchModifyDetails({ ...page, jsonParam });
    const { details = [], sum = {} } = data;
    return { data: { rows: details, total: sum.total, sum } };
  }

  canSelect({ execFlag }: BatchedGoods) {
    return Number(execFlag) !== -1;
  }

  /** Ticks goods or, where they all are, takes their ticks away. Says whether there was room for them. */
  toggle(rows: readonly BatchedGoods[]) {
    const { ticked } = this;
    const added = ticked.hasAll(rows)
      ? []
      : rows.filter((row) => this.canSelect(row) && !ticked.has(row));
    if (ticked.size + added.length > MOST_SELECTED) return false;
    ticked.toggleAll(rows);
    return true;
  }

  buildManualOperationRange(): OperationRange {
    const tenantSpuIds = this.ticked.rows.map(({ tenantSpuId }) => tenantSpuId);
    if (tenantSpuIds.length > MOST_SELECTED) throw new Error(t('selectedGoodsMax5000Tip'));
    if (!tenantSpuIds.length) throw new Error(t('noGoodsCanOperator'));
    return { tenantSpuIds, count: tenantSpuIds.length, source: 'selected' };
  }

  /** All goods of the record that were changed, loaded or not. */
  async buildAutoQueryOperationRange(): Promise<OperationRange> {
    const tenantSpuIds: number[] = [];
    const conditions = { ...this.formData(), pageSize: AUTO_QUERY_SIZE, wrapper: true };
    for (let pageNo = 1, isLast = false; !isLast; pageNo += 1) {
      const { rows } = (await this.executeRequest({ ...conditions, pageNo })).data;
      tenantSpuIds.push(...rows.filter(this.canSelect).map(({ tenantSpuId }) => tenantSpuId));
      isLast = rows.length < AUTO_QUERY_SIZE;
    }
    if (!tenantSpuIds.length) throw new Error(t('noGoodsCanOperator'));
    return { tenantSpuIds, count: tenantSpuIds.length, source: 'autoQuery' };
  }

  /** Takes the ticked goods into use again. */
  async restore() {
    if (!this.ticked.size) throw new Error(t('selNeedRecoveryGoods'));
    const tenantSpuIds = this.buildManualOperationRange().tenantSpuIds.join();
    const reply = await this.saveKey.saveForm({ tenantSpuIds }, restoreGoods);
    this.ticked.clear();
    return reply;
  }

  /** Goods that the record took into use are stopped again. */
  async stop({ tenantSpuIds }: OperationRange) {
    const spuRange = { tenantSpuIds: tenantSpuIds.join() };
    const apiKey = 'vx-dres-spu-disableByWhere';
    await this.saveKey.saveForm({ apiKey, spuRange }, GoodsApi.goodsFlagChanged);
    this.ticked.clear();
  }
}
