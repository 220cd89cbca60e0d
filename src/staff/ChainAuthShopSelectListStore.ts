import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { staffApi } from './staffApi';

export interface AuthShop {
  id: number;
  unitId: number;
  name: string;
  addr?: string;
  logoFileId?: string;
}

/** The shops of the chain whose staff may be authorised here. */
export class ChainAuthShopSelectListStore {
  shopListData: AuthShop[] = [];

  constructor() {
    makeAutoObservable(this, { shopListData: observableRef });
  }

  async getChainAuthShop() {
    const response = await staffApi.getChainAuthShop();
    runInAction(() => {
      this.shopListData = response.data?.rows ?? [];
    });
    return response;
  }
}
