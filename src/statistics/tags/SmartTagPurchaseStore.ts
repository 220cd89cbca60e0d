import { computed, makeObservable } from 'mobx';
import { stores } from '../../core/stores';
import { searchFor } from '../../core/texts/searchable';
import { StatisticsApi } from '../StatisticsApi';
import { shopIdsField } from '../shopFilter';
import { SmartTagSvc } from './SmartTagSvc';
import { type ReplenishRow, replenishRows, SuggestedPurchase } from './SuggestedPurchase';

/** Turns what a tag's goods lack into purchases: what is ticked, in the numbers that the user wants. */
export class SmartTagPurchaseStore extends SuggestedPurchase {
  readonly dataSource: readonly ReplenishRow[];

  constructor(rows: readonly ReplenishRow[]) {
    super(['purchase', 'purchaseOrder']);
    this.dataSource = rows.map((row) => ({ ...row }));
    makeObservable(this, { filterDataSource: computed });
  }

  /** Of the goods that have the tag in the analysed shops, what the user's own one lacks: they arrive there. */
  static async load(tagName: string, analysed: string, search: string) {
    const { shopId } = stores.commonStore;
    const [suggested, tagged] = await Promise.all([
      StatisticsApi.fetchSuggestedPurchases({ jsonParam: { shopId }, pageNo: 1, pageSize: 0 }),
      SmartTagSvc.goods({ jsonParam: { tagName, ...shopIdsField(analysed) } }),
    ]);
    const ofTag = new Set(tagged.data.rows?.map(({ tenantSpuId }) => tenantSpuId));
    const styles = suggested.data.rows?.filter(({ tenantSpuId }) => ofTag.has(tenantSpuId)) ?? [];
    const store = new SmartTagPurchaseStore(replenishRows(styles));
    store.updateSearchToken(search);
    return store;
  }

  get filterDataSource(): readonly ReplenishRow[] {
    const isFound = searchFor(this.searchToken);
    return this.dataSource.filter(({ name, code }) => isFound(name, code));
  }

  override get selectedDataSource(): ReplenishRow[] {
    return this.dataSource.filter((row) => this.ticked.has(row));
  }
}
