import { makeAutoObservable, runInAction } from 'mobx';
import type { GoodsRow } from '../../goods/GoodsRow';
import { AiTryOnApi } from './AiTryOnApi';
import { shareImage } from './aiTryOnUtils';
import { keepShowsPrice, knownShowsPrice, tryOnCard } from './tryOnCard';

/** Brings goods to customers, who see themselves wearing them: each picture costs credits. */
export class TryOnShareStore {
  /** Customers see what the goods cost. */
  showsPrice = true;
  /** Credits that are left; nothing until they are known. */
  balance?: number = undefined;

  constructor() {
    makeAutoObservable(this);
  }

  async loadShowsPrice() {
    const showsPrice = await knownShowsPrice();
    runInAction(() => {
      this.showsPrice = showsPrice;
    });
  }

  setShowsPrice(showsPrice: boolean) {
    this.showsPrice = showsPrice;
    keepShowsPrice(showsPrice);
  }

  async loadBalance() {
    const { data } = await AiTryOnApi.fetchAccount();
    runInAction(() => {
      this.balance = data.balance;
    });
  }

  async cardOf(goods: readonly GoodsRow[], most: number, mostPerCustomer: number) {
    if (!goods.length) throw new Error('NO_SELECTION');
    return tryOnCard({
      styleIds: goods.map(({ tenantSpuId }) => tenantSpuId),
      picture: shareImage(goods[0]),
      showsPrice: this.showsPrice,
      most,
      mostPerCustomer,
    });
  }
}
