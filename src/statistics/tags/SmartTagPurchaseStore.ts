import { computed, makeObservable } from 'mobx';
import { stores } from '../../core/stores';
import { searchFor } from '../../core/texts/searchable';
import { StatisticsApi } from '../StatisticsApi';
import { type ReplenishRow, replenishRows, SuggestedPurchase } from './SuggestedPurchase';

/** Turns what a tag's goods lack into purchases: what is ticked, in the numbers that the user wants. */
export class SmartTagPurchaseStore extends SuggestedPurchase {
  readonly dataSource: readonly ReplenishRow[];

  constructor(rows: readonly ReplenishRow[]) {
    super(['purchase', 'purchaseOrder']);
    this.dataSource = rows.map((row) => ({ ...row }));
    makeObservable(this, { filterDataSource: computed });
  }

  /** What the user's own shop lacks: the goods arrive there, whichever shops he analyses. */
  static async load(tagName: string) {
    const { data } = await StatisticsApi.fetchSuggestedPurchases({
      jsonParam: { tagName, shopId: stores.commonStore.shopId },
      pageNo: 1,
      pageSize: 0,
    });
    return new SmartTagPurchaseStore(replenishRows(data.rows ?? []));
  }

  get filterDataSource(): readonly ReplenishRow[] {
    const isFound = searchFor(this.searchToken);
    return this.dataSource.filter(({ name, code }) => isFound(name, code));
  }

  override get selectedDataSource(): ReplenishRow[] {
    return this.dataSource.filter((row) => this.ticked.has(row));
  }
}
