import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { DistributionSvc, type Distributor } from './DistributionSvc';

export class DistributionCenterStore {
  distributorInfo?: Distributor = undefined;

  constructor() {
    makeAutoObservable(this, { distributorInfo: observableRef }, { autoBind: true });
  }

  async fetchDistributorInfo() {
    try {
      const { data } = await withLoading(() => DistributionSvc.profile());
      runInAction(() => {
        this.distributorInfo = data;
      });
    } catch (error) {
      showError(error);
    }
  }
}
