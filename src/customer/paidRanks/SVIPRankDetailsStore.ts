import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { type PaidRank, paidRankApi } from './paidRankApi';

export class SVIPRankDetailsStore {
  svipRank?: PaidRank = undefined;

  constructor(readonly svipRankId: number) {
    makeAutoObservable(this, { svipRank: observableRef, svipRankId: false });
  }

  async loadDetails() {
    const { data } = await paidRankApi.load({ wrapper: true, id: this.svipRankId });
    runInAction(() => {
      this.svipRank = data;
    });
  }
}
