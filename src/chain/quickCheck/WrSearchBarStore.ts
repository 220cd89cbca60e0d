import { makeAutoObservable, observableRef } from 'mobx';

/** A style that the search offers. */
export interface GoodsOption {
  key: string;
  /** Its name and code. */
  displayName: string;
}

export class WrSearchBarStore {
  itemOptions: readonly GoodsOption[] = [];

  constructor() {
    makeAutoObservable(this, { itemOptions: observableRef });
  }

  handleUpdateItemOptions(itemOptions: readonly GoodsOption[]) {
    this.itemOptions = itemOptions;
  }
}
