import { action, makeObservable } from 'mobx';
import { stores } from '../../core/stores';
import { RequestAddChainShopStore } from './RequestAddChainShopStore';

/** The shops that join a head office with which the owner has connected: at first the one where he works. */
export class ConnectHeadquartersShopStore extends RequestAddChainShopStore {
  constructor(chainUniCode: string) {
    super(chainUniCode);
    makeObservable(this, { choose: action });
  }

  protected override get firstShops() {
    return [Number(stores.commonStore.shopId)];
  }

  /** Gives the names of those that belong to the chain already. */
  choose(shops: readonly { id: number; name: string }[]) {
    this.tickShops(shops.map(({ id }) => Number(id)));
    return shops.filter(({ id }) => !this.rowsByKey.has(String(id))).map(({ name }) => name);
  }
}
