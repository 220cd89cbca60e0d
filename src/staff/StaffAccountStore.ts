import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../components/list/ListBaseStore';
import { staffApi } from './staffApi';

/** The login accounts that a member of staff can be given. */
export class StaffAccountStore extends ListBaseStore<{ account: string }> {
  selectedAccount = '';

  constructor() {
    super();
    makeObservable(this, { selectedAccount: observable, setSelectedAccount: action });
  }

  setSelectedAccount(account: string) {
    this.selectedAccount = account;
  }

  executeRequest(params: ListParams) {
    return staffApi.fetchAssignableAccounts(params);
  }
}
