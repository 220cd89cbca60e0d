import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { DistributionSvc, type TeamMember } from './DistributionSvc';

/** Everybody who gets the head office's goods from one distributor. */
export class DistributionTeamOrgStore {
  dataSource: TeamMember[] = [];

  /** `rootCode` names the distributor. */
  constructor(readonly rootCode: string) {
    makeAutoObservable(this, { rootCode: false, dataSource: observableRef });
  }

  async fetchTreeListData() {
    const { data } = await DistributionSvc.team({ jsonParam: { distId: this.rootCode } });
    runInAction(() => {
      this.dataSource = data.rows ?? [];
    });
  }
}
