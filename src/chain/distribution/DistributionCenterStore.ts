import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { DistributionSvc, type Distributor } from './DistributionSvc';

export class DistributionCenterStore {
  distributorInfo?: Distributor = undefined;

  constructor() {
    makeAutoObservable(this, { distributorInfo: observableRef }, { autoBind: true });
  }

  async fetchDistributorInfo() {
    const { data } = await DistributionSvc.profile();
    runInAction(() => {
      this.distributorInfo = data;
    });
  }
}
