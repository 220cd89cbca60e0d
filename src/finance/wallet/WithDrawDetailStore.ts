import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { stores } from '../../core/stores';
import { type BankCard, type Withdrawal, walletApi } from './walletApi';

/** One withdrawal and the card to which it goes. */
export class WithDrawDetailStore {
  withdrawal: Partial<Withdrawal>;
  bankCardInfo: BankCard = {};
  private readonly loads = new NewestRequest();

  /** The page before may know more of it than some servers tell. */
  constructor(known: Partial<Withdrawal> = {}) {
    this.withdrawal = known;
    makeAutoObservable<WithDrawDetailStore, 'loads'>(this, {
      withdrawal: observableRef,
      bankCardInfo: observableRef,
      loads: false,
    });
  }

  getWithdrawDetailInfo(id: number | string) {
    const answers = Promise.all([
      walletApi.fetchWithdrawDetail({ id }),
      walletApi.fetchBindCard({ shopId: stores.commonStore.shopId }),
    ]);
    return this.loads.apply(answers, ([withdrawal, card]) => {
      if (!withdrawal.data) return;
      this.withdrawal = { ...this.withdrawal, ...withdrawal.data };
      // The money went to the card of that day, which may be another one by now.
      this.bankCardInfo = withdrawal.data.bankAccountNo ? withdrawal.data : card.data;
    });
  }
}
