import { action, makeObservable, observable, override } from 'mobx';
import { SearchedListStore } from '../components/list/SearchedListStore';
import { searchFor } from '../core/texts/searchable';
import { TextUtl } from '../core/texts/TextUtl';
import type { StaffRecord, StaffStore } from './StaffStore';

/** The staff of the unit as its page lists it. */
export class StaffManageStore extends SearchedListStore<StaffRecord> {
  override pageSize = 0;
  showStopped = false;

  constructor(private readonly staffStore: StaffStore) {
    super();
    makeObservable(this, {
      showStopped: observable,
      dataSource: override,
      setShowStopped: action,
    });
  }

  override get dataSource(): StaffRecord[] {
    const text = this.searchToken.trim();
    const isFound = searchFor(text);
    return this.staffStore.staffs.filter(
      ({ flag, userName, mobile, namePy }) =>
        (flag === 1 || this.showStopped) &&
        (isFound(userName, mobile, namePy) || Boolean(TextUtl.pyMatchFunc(userName, text))),
    );
  }

  setShowStopped(isShown: boolean) {
    this.showStopped = isShown;
  }

  /** The people themselves lie in the store that all staff pages share. */
  async executeRequest() {
    await this.staffStore.readStaff();
    return { data: { rows: [] } };
  }
}
