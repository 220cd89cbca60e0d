import { action, makeObservable, observable, override } from 'mobx';
import type { ListParams, ListResponse } from '../../components/list/ListBaseStore';
import { type TextKey, t } from '../../core/texts/i18n';
import type { KZError } from '../../net/KZError';
import { StatisticsApi } from '../../statistics/StatisticsApi';
import {
  keyOfSku,
  type ReplenishRow,
  replenishRows,
  type SuggestedBill,
  SuggestedPurchase,
  type SuggestedStyle,
} from '../../statistics/tags/SuggestedPurchase';
import { ReplenishmentType } from '../../statistics/tags/smartTagRule';
import { SuggestionListStore } from './SuggestionListStore';

interface Supplier {
  id: number;
  name: string;
}

/** What is ticked, from whom it comes or to whom it goes, and how much of it. */
class SuggestionPurchase extends SuggestedPurchase {
  private readonly suppliers = observable.map<string, Supplier>({}, { deep: false });

  constructor(private readonly isReturn: boolean) {
    super(isReturn ? ['return'] : ['purchase', 'purchaseOrder']);
    makeObservable(this, { changeSupplier: action, updatePurchaseAmount: override });
  }

  supplierOf(row: ReplenishRow): Partial<Supplier> {
    const { suppId, vxCaption } = row;
    return this.suppliers.get(keyOfSku(row)) ?? { id: suppId, name: vxCaption?.suppId };
  }

  changeSupplier(row: ReplenishRow, { id, name }: Supplier) {
    this.suppliers.set(keyOfSku(row), { id, name });
  }

  override hasSupplier(row: ReplenishRow) {
    return this.suppliers.has(keyOfSku(row)) || super.hasSupplier(row);
  }

  /** An empty number means the suggested one, and the field says so. */
  override updatePurchaseAmount(row: ReplenishRow, num: number) {
    const { stockNum = num } = row;
    if (this.isReturn && num > stockNum) throw new Error(t('moreThanInStock', { num: stockNum }));
    if (num > 0) super.updatePurchaseAmount(row, num);
    else this.typed.delete(keyOfSku(row));
  }

  protected override lineOf(row: ReplenishRow) {
    const { id: compId } = this.supplierOf(row);
    return { ...super.lineOf(row), ...(compId && { compId }) };
  }

  override formData() {
    const flag = this.isReturn ? 'fromIntelligentBack' : 'fromIntelligentReplenishment';
    return { ...super.formData(), [flag]: true };
  }

  override titleOf(bill: SuggestedBill): TextKey {
    return bill === 'purchaseOrder' ? 'purchaseOrderTitle' : super.titleOf(bill);
  }

  /** What somebody else has dealt with meanwhile isn't sent again. */
  override async save(bill: SuggestedBill) {
    try {
      await super.save(bill);
    } catch (error) {
      const { outdated = [] } = (error as KZError).extErrorInfo?.data ?? {};
      const isLate = (row: ReplenishRow) => outdated.includes(keyOfSku(row));
      this.ticked.toggleAll(this.ticked.rows.filter(isLate));
      throw error;
    }
  }
}

/** The colours and sizes that the shop should order, or send back to their suppliers. */
export class ReplenishmentSpuOrBackSpuStore extends SuggestionListStore<
  SuggestedStyle,
  ReplenishRow
> {
  readonly purchase: SuggestionPurchase;

  constructor(type: 'backSpu' | 'replenishmentSpu') {
    super(type);
    this.pageSize = 200;
    this.purchase = new SuggestionPurchase(type === 'backSpu');
    makeObservable(this, { dataSource: override });
  }

  /** The server's rows are styles. */
  override get dataSource(): ReplenishRow[] {
    return replenishRows([...this.rowsByKey.values()]);
  }

  /** What is ticked is ordered as it is shown now. */
  override dealResponse(response: ListResponse<SuggestedStyle>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    for (const row of this.dataSource) this.purchase.ticked.renew(row);
  }

  /** Where nobody knows from whom a style comes, all its sizes get the supplier. */
  changeSupplier(row: ReplenishRow, supplier: Supplier) {
    const { purchase } = this;
    const others = this.dataSource.filter(
      (other) => other.tenantSpuId === row.tenantSpuId && !purchase.hasSupplier(other),
    );
    for (const one of [row, ...others]) purchase.changeSupplier(one, supplier);
  }

  private get isPlanned() {
    return this.rule?.replenishmentRule?.type === ReplenishmentType.ByPlannedSales;
  }

  get ruleTips() {
    const { type, rule, isPlanned } = this;
    if (!rule) return [];
    if (type === 'backSpu') return [t('saleDaysRule', { days: rule.salesWarningDays ?? 0 })];
    return [t(isPlanned ? 'currentStrategy' : 'currentStrategySkuStockWarningReplenishment')];
  }

  /** What isn’t sold out is suggested only where it has a bound: who has set none learns where. */
  get emptyText() {
    if (this.type === 'backSpu') return t('nothingToReturn');
    const nothing = t('nothingToReplenish');
    if (!this.rule || this.isPlanned) return nothing;
    return `${nothing}\n${t('whereWarnBelow', { bound: t('invWarnLower'), page: t('goodsEdit') })}`;
  }

  executeRequest(params: ListParams) {
    const { fetchSuggestedPurchases, fetchSuggestedReturns } = StatisticsApi;
    const list = this.type === 'replenishmentSpu' ? fetchSuggestedPurchases : fetchSuggestedReturns;
    return list(params);
  }
}
