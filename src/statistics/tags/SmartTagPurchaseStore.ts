import { computed, makeObservable } from 'mobx';
import { type ReplenishRow, SuggestedPurchase } from './SuggestedPurchase';

/** Turns what a tag's goods lack into purchases: what is ticked, in the numbers that the user wants. */
export class SmartTagPurchaseStore extends SuggestedPurchase {
  readonly dataSource: readonly ReplenishRow[];

  constructor(rows: readonly ReplenishRow[]) {
    super(['purchase', 'purchaseOrder']);
    this.dataSource = rows.map((row) => ({ ...row }));
    makeObservable(this, { filterDataSource: computed });
  }

  get filterDataSource(): readonly ReplenishRow[] {
    const word = this.searchToken.toLowerCase();
    if (!word) return this.dataSource;
    return this.dataSource.filter(({ name = '', code }) =>
      `${name}\n${code}`.toLowerCase().includes(word),
    );
  }

  override get selectedDataSource(): ReplenishRow[] {
    return this.dataSource.filter((row) => this.ticked.has(row));
  }
}
