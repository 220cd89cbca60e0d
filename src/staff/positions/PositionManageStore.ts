import { action, makeObservable, observable, override } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import type { Params } from '../../net/NetClient';
import { type Position, roleApi } from './roleApi';

/** The positions of the unit: to look after, or to choose one for somebody. */
export class PositionManageStore extends ListBaseStore<Position> {
  showStopped = false;
  override pageSize = 0;

  constructor(readonly isChoice = false) {
    super();
    makeObservable(this, {
      showStopped: observable,
      setShowStopped: action,
      dataSource: override,
    });
  }

  get positionManageList() {
    return Array.from(this.rowsByKey.values());
  }

  override get dataSource(): Position[] {
    if (!this.isChoice) {
      return this.positionManageList.filter(({ flag }) => flag === 1 || this.showStopped);
    }
    const isBoss = stores.userStore.isBoss();
    return this.positionManageList.filter(
      ({ flag, code, mayGive }) => flag === 1 && mayGive !== false && (isBoss || code !== 'gm'),
    );
  }

  setShowStopped(showStopped: boolean) {
    this.showStopped = showStopped;
  }

  executeRequest(params: ListParams) {
    return roleApi.loadPositions(params);
  }

  getPositionList() {
    return this.reload();
  }

  /** Gives the id of the position. */
  async savePositionPromise(params: Params) {
    const { data } = await roleApi.save(params);
    return data.val;
  }
}
