import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { beginListRead, isListReadSkipped } from '../../components/list/listRead';
import { stores } from '../../core/stores';
import { searchFor } from '../../core/texts/searchable';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { StaffQuery } from '../../db/StaffQuery';
import { AuthType } from '../StaffAuthStore';
import type { StaffRecord } from '../StaffStore';
import { filterForNormalAuth, filterForSpecialAuth } from './filterStaffForAuth';

export interface StaffChoice {
  /** Only staff who can be authorised: 1 for this shop, 2 for several. */
  unAuthFlag?: 1 | 2;
  /** A shop of the business whose staff are meant; otherwise that in which one works. */
  shopId?: number;
  /** A shop of the chain, whose staff the server knows. */
  chainSelectedShop?: { id?: number; unitId?: number };
}

/** The staff from whom one is chosen. */
export class StaffSelectionStore {
  list: StaffRecord[] = [];
  searchToken = '';

  constructor(private readonly choice: StaffChoice = {}) {
    makeAutoObservable<StaffSelectionStore, 'choice'>(this, { choice: false, list: observableRef });
  }

  setList(list: StaffRecord[]) {
    this.list = list;
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  /** The newest search wins. */
  async initStaffItems() {
    const read = beginListRead(this, true);
    if (!read) return;
    try {
      const staffs = await read.settle(this.isOfChain ? this.fetchOfChain() : this.findOfShop());
      if (!isListReadSkipped(staffs)) runInAction(() => this.setList(staffs as StaffRecord[]));
    } finally {
      read.end();
    }
  }

  /** Takes in changed staff, if the device waits for any. */
  async syncStaff() {
    if (await DbSyncSvc.execTask('hr_staff')) await this.initStaffItems();
  }

  get isOfChain() {
    return stores.staffAuthStore.authMode === AuthType.AuthTypeForAssign;
  }

  private async findOfShop(): Promise<StaffRecord[]> {
    const { unAuthFlag, shopId } = this.choice;
    const isForSeveral = unAuthFlag === 2;
    const isHere = !isForSeveral && !shopId;
    const staffs: StaffRecord[] = await StaffQuery.getStaffItems(this.searchToken, isHere);
    if (shopId) return staffs.filter((staff) => staff.shopId === shopId);
    if (!unAuthFlag) return staffs;
    const { authorizationList, specialAuthData } = stores.staffAuthStore;
    const filter = isForSeveral ? filterForSpecialAuth : filterForNormalAuth;
    // The device's own table doesn't know about whom the user may decide.
    const { staffStore } = stores;
    const open = staffs.filter(({ id }) => staffStore.getStaffInfo(id)?.mayChange !== false);
    return filter(open, {
      shopId: stores.commonStore.shopId,
      ownMobile: stores.userStore.user?.mobile,
      authorizationList,
      specialList: specialAuthData.staffList ?? [],
    });
  }

  private async fetchOfChain(): Promise<StaffRecord[]> {
    const { id, unitId } = this.choice.chainSelectedShop ?? {};
    const { data } = await stores.staffAuthStore.fetchChainStaffList({ shopId: id, unitId });
    const staffs: StaffRecord[] = data?.rows ?? [];
    const isFound = searchFor(this.searchToken);
    return staffs.filter(({ userName, mobile }) => isFound(userName, mobile));
  }
}
