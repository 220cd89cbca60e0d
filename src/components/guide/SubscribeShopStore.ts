/*
 * Keeps which shops of a list are chosen and gives their ids as one text, joined by commas in the
 * order of choosing.
 */
import { makeAutoObservable } from 'mobx';

export interface SubscribedShop {
  id: number | string;
  name: string;
}

/** The shops that a subscription covers. */
export class Store {
  shops: SubscribedShop[] = [];
  /** The ids of the chosen shops by their text. */
  selShops = new Map<string, SubscribedShop['id']>();

  constructor() {
    makeAutoObservable(this);
  }

  /**
   * Compares only the counts, so ids that are no longer in `shops` must not stay chosen. An empty
   * list never counts as all chosen.
   */
  get isSelAll(): boolean {
    return this.shops.length > 0 && this.selShops.size === this.shops.length;
  }

  get shopIds(): string {
    return Array.from(this.selShops.keys()).join(',');
  }

  selAllStateChange() {
    const chosen = this.isSelAll ? [] : this.shops;
    this.selShops = new Map(chosen.map(({ id }) => [String(id), id]));
  }

  /**
   * `delete` tells whether the id was there, so one call takes a chosen shop out or shows that it
   * has to be added.
   */
  selShopStateChange({ id }: SubscribedShop) {
    const key = String(id);
    if (!this.selShops.delete(key)) this.selShops.set(key, id);
  }
}
