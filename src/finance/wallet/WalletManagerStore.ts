import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { stores } from '../../core/stores';
import { type BankCard, type Wallet, walletApi } from './walletApi';

/** What lies in the shop's wallet, and where it can go. */
export class WalletManagerStore {
  wallet?: Wallet = undefined;
  bankCard: BankCard = {};
  private readonly loads = new NewestRequest();

  constructor() {
    makeAutoObservable<WalletManagerStore, 'loads'>(this, {
      wallet: observableRef,
      bankCard: observableRef,
      loads: false,
    });
  }

  fetchData() {
    const { shopId } = stores.commonStore;
    const answers = Promise.all([
      walletApi.getWallet({ shopId }),
      walletApi.fetchBindCard({ shopId }),
    ]);
    return this.loads.apply(answers, ([wallet, card]) => {
      this.wallet = wallet.data;
      this.bankCard = card.data;
    });
  }

  async fetchSignState() {
    const { data } = await walletApi.fetchSignState();
    return data;
  }
}
