import { action, makeObservable, observable } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import { ActGroupFlag, ActivityApi, type ActivityRecord } from './ActivityApi';
import type { ActivityKind } from './activityKinds';

/** The activities of a kind that run, are to come or are over. */
export class ActivityListStore extends SearchedListStore<ActivityRecord> {
  groupFlag: ActGroupFlag = ActGroupFlag.inProgress;

  constructor(readonly kind: ActivityKind) {
    super();
    makeObservable(this, {
      groupFlag: observable,
      setGroupFlag: action,
    });
  }

  /** What another group listed is gone at once, also where the next rows don't come. */
  setGroupFlag(groupFlag: ActGroupFlag) {
    if (groupFlag !== this.groupFlag) this.rowsByKey.clear();
    this.groupFlag = groupFlag;
  }

  override formData(): ListParams {
    const searchToken = this.searchToken.trim();
    const { groupFlag, pageSize } = this;
    return {
      jsonParam: { groupFlag, pageSize, incDetails: 0, ...(searchToken && { searchToken }) },
    };
  }

  executeRequest(params: ListParams) {
    return this.kind.loadPage(params);
  }

  end(id: number) {
    return ActivityApi.end({ jsonParam: { id } });
  }
}
