import { action, computed, makeObservable, observable, runInAction } from 'mobx';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../components/list/ListBaseStore';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import { isRefusal } from '../../net/isRefusal';
import { upstreamAskApi } from '../../stock/upstreamRequisition/upstreamAskApi';
import { askShortage, lineKey, type WantedLine } from '../askGoods/askShortage';
import { type ReplenishRecord, replenishmentApi } from '../askGoods/replenishmentApi';
import type { Upstream } from '../upstreamGoodsApi';
import type { ChainReplenishSuppsStore } from './ChainReplenishSuppsStore';

interface Entry {
  num: number;
  isSelected: boolean;
}

const TURNED = 2;

const tellLists = () => EventBus.emit(EventTypes.APPLY_GOODS_BILL_SUCCESS);

/** What the shop was told to ask for, day by day. */
export class ChainReplenishStore extends ListBaseStore<ReplenishRecord> {
  /** What the user does with each record. */
  readonly replenishNumMap = observable.map<string, Entry>({}, { deep: false });
  private readonly proposed = new Map<string, number>();
  private readonly saveKey = new SaveKey('ask replenishment', tellLists);

  constructor(readonly supps: ChainReplenishSuppsStore) {
    super();
    makeObservable<ChainReplenishStore, 'startAnew'>(this, {
      isAllSelected: computed,
      handleSelectAll: action,
      choose: action,
      toggle: action,
      setNum: action,
      startAnew: action,
    });
  }

  /** What was ticked for one upstream isn't meant for another. */
  choose(upstream: Upstream) {
    if (upstream.id === this.supps.curSelectedSupp.id) return;
    this.supps.handleSelect(upstream);
    this.replenishNumMap.clear();
  }

  override formData(): ListParams {
    return { jsonParam: { flag: 1, suppId: this.supps.curSelectedSupp.id } };
  }

  executeRequest(params: ListParams) {
    return replenishmentApi.records(params);
  }

  /** A record has the number that was proposed last, unless somebody typed another one. */
  override dealResponse(response: ListResponse<ReplenishRecord>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    for (const row of response.data?.rows ?? []) {
      const key = String(row.id);
      const entry = this.replenishNumMap.get(key) ?? { isSelected: false };
      const isTyped = 'num' in entry && entry.num !== this.proposed.get(key);
      this.proposed.set(key, row.proposalNum);
      // A colleague may have asked for it meanwhile.
      if (!this.canSelect(row)) this.replenishNumMap.delete(key);
      else if (!isTyped) this.replenishNumMap.set(key, { ...entry, num: row.proposalNum });
    }
  }

  canSelect = ({ turnChainAskBill }: ReplenishRecord) => turnChainAskBill !== TURNED;

  entryOf({ id }: ReplenishRecord): Entry {
    return this.replenishNumMap.get(String(id)) ?? { num: 0, isSelected: false };
  }

  private change(row: ReplenishRecord, change: Partial<Entry>) {
    this.replenishNumMap.set(String(row.id), { ...this.entryOf(row), ...change });
  }

  toggle(row: ReplenishRecord) {
    if (this.canSelect(row)) this.change(row, { isSelected: !this.entryOf(row).isSelected });
  }

  setNum(row: ReplenishRecord, num: number) {
    this.change(row, { num, isSelected: num > 0 });
  }

  get isAllSelected() {
    const open = this.dataSource.filter(this.canSelect);
    const isAll = open.length > 0 && open.every((row) => this.entryOf(row).isSelected);
    return isAll && this.isNoMoreData;
  }

  /** All are also those further down that nobody has scrolled to. */
  async handleSelectAll() {
    if (this.isAllSelected) {
      for (const [key, entry] of this.replenishNumMap) {
        this.replenishNumMap.set(key, { ...entry, isSelected: false });
      }
      return;
    }
    const rows = await this.loadAll();
    runInAction(() => {
      for (const row of rows.filter(this.canSelect)) this.change(row, { isSelected: true });
    });
  }

  get selectedKeys() {
    return [...this.replenishNumMap].flatMap(([key, { isSelected }]) => (isSelected ? key : []));
  }

  /** What was done is over; others may have changed the rest. */
  private startAnew() {
    this.replenishNumMap.clear();
    return this.reload();
  }

  async handleInvalidBatch() {
    const ids = this.selectedKeys.join();
    // No ids could mean all.
    if (!ids) return;
    try {
      await withLoading(() => replenishmentApi.invalidate({ jsonParam: { ids } }));
      await this.startAnew();
    } catch (error) {
      await this.renewAfter(error);
      showError(error);
    }
  }

  /** A refusal says that somebody else was quicker: his records lose their ticks, and the rest can go on. */
  private async renewAfter(error: unknown) {
    if (isRefusal(error)) await this.reloadShown().catch(() => undefined);
  }

  /**
   * Asks for the ticked ones on show that have a number: the daily count may have dropped others. Gives the
   * bill, or nothing if the user gave up.
   */
  async ask(isWr: boolean) {
    const suppId = this.supps.curSelectedSupp.id;
    const wanted = this.dataSource.flatMap((row) => {
      const { num, isSelected } = this.entryOf(row);
      return isSelected && num > 0 ? { id: row.id, line: lineOf(row, num) } : [];
    });
    if (!suppId || !wanted.length) throw new Error(t('tickProposals'));
    const lines = await askShortage(
      wanted.map(({ line }) => line),
      suppId,
      isWr,
    );
    if (!lines) return undefined;
    // What the upstream hasn't got stays on the list.
    const asked = new Set(lines.map(lineKey));
    const turned = wanted.filter(({ line }) => asked.has(lineKey(line)));
    const form = { suppId, details: lines, replenIds: turned.map(({ id }) => id).join() };
    const { data } = await withLoading(() =>
      this.saveKey.saveForm(form, (jsonParam) => upstreamAskApi.save({ jsonParam })),
    ).catch(async (error) => {
      await this.renewAfter(error);
      throw error;
    });
    await this.startAnew().catch(() => undefined);
    return data;
  }
}

function lineOf(row: ReplenishRecord, num: number): WantedLine {
  const { tenantSpuId, colorId, sizeId, code, name, docId, colorName, sizeName } = row;
  const sku = { spuId: String(tenantSpuId), colorId: String(colorId), sizeId: String(sizeId) };
  return { ...sku, num, rem: '', code, name, docId, colorName, sizeName };
}
