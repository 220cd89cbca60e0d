import { action, computed, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { AppAlert } from '../../components/popup/AppAlert';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { t } from '../../core/i18n';
import { SaveKey } from '../../core/SaveKey';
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
  readonly replenishNumMap = observable.map<string, Partial<Entry>>({}, { deep: false });
  private readonly saveKey = new SaveKey('ask replenishment', tellLists);

  constructor(readonly supps: ChainReplenishSuppsStore) {
    super();
    makeObservable(this, {
      isAllSelected: computed,
      handleSelectAll: action,
      choose: action,
      toggle: action,
      setNum: action,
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

  canSelect = ({ turnChainAskBill }: ReplenishRecord) => turnChainAskBill !== TURNED;

  /** A record has the number that was proposed last, unless somebody typed another one. */
  entryOf(row: ReplenishRecord): Entry {
    const { num = row.proposalNum, isSelected = false } =
      this.replenishNumMap.get(String(row.id)) ?? {};
    return { num, isSelected: isSelected && this.canSelect(row) };
  }

  private change(row: ReplenishRecord, change: Partial<Entry>) {
    this.replenishNumMap.set(String(row.id), {
      ...this.replenishNumMap.get(String(row.id)),
      ...change,
    });
  }

  toggle(row: ReplenishRecord) {
    if (this.canSelect(row)) this.change(row, { isSelected: !this.entryOf(row).isSelected });
  }

  setNum(row: ReplenishRecord, num: number) {
    this.change(row, { num, isSelected: num > 0 });
  }

  private get open() {
    return this.dataSource.filter(this.canSelect);
  }

  get isAllSelected() {
    return this.open.length > 0 && this.open.every((row) => this.entryOf(row).isSelected);
  }

  handleSelectAll() {
    const isSelected = !this.isAllSelected;
    for (const row of this.open) this.change(row, { isSelected });
  }

  /** The ticked ones on show: of others somebody else may have disposed since. */
  private get selected() {
    return this.open.filter((row) => this.entryOf(row).isSelected);
  }

  get selectedKeys() {
    return this.selected.map(({ id }) => String(id));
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
      AppAlert.alert((error as Error).message);
    }
  }

  /** Asks for the ticked ones that have a number. Gives the bill, or nothing if the user gave up. */
  async ask(isWr: boolean) {
    const suppId = this.supps.curSelectedSupp.id;
    const wanted = this.selected.flatMap((row) => {
      const { num } = this.entryOf(row);
      return num > 0 ? { id: row.id, line: lineOf(row, num) } : [];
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
    );
    await this.startAnew().catch(() => undefined);
    return data;
  }
}

function lineOf(row: ReplenishRecord, num: number): WantedLine {
  const { tenantSpuId, colorId, sizeId, code, name, docId, colorName, sizeName } = row;
  const sku = { spuId: String(tenantSpuId), colorId: String(colorId), sizeId: String(sizeId) };
  return { ...sku, num, rem: '', code, name, docId, colorName, sizeName };
}
