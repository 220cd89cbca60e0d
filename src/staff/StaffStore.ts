import { makeAutoObservable, observableRef } from 'mobx';
import { showError } from '../components/popup/showError';
import { captureSession } from '../core/loading/captureSession';
import { NewestRequest } from '../core/loading/NewestRequest';
import { staffApi } from './staffApi';

declare module '../core/stores' {
  interface Stores {
    staffStore: StaffStore;
  }
}

/** A member of staff as the server and the device's table hold him. */
export interface StaffRecord {
  id: number;
  ver?: number;
  userName: string;
  mobile?: string;
  code?: string;
  shopId?: number;
  unitId?: number;
  flag?: number;
  rem?: string;
  namePy?: string;
  /** Joined by ",". */
  roleIds?: string;
  roleCodes?: string;
  roleNames?: string;
  vxCaption?: { shopId?: string };
  /** False where the user can't decide about him, who has rights or shops that the user lacks. */
  mayChange?: boolean;
}

/** The staff of the unit, whether enabled or not. */
export class StaffStore {
  staffs: StaffRecord[] = [];

  private readonly loads = new NewestRequest();

  constructor() {
    makeAutoObservable<StaffStore, 'loads'>(this, {
      staffs: observableRef,
      loads: false,
      getStaffInfo: false,
    });
  }

  getStaffInfo(staffId: number | string) {
    return this.staffs.find(({ id }) => String(id) === String(staffId));
  }

  /** For who says himself that the list couldn't be read. */
  readStaff() {
    const answer = staffApi.loadAllStaff({ pageSize: 0, jsonParam: { wrapper: true } });
    return this.loads.apply(answer, ({ data }) => {
      this.staffs = data?.rows ?? [];
    });
  }

  /** Settles when the list is there or its failure was shown. */
  async loadAllStaff() {
    await this.readStaff().catch(showError);
  }

  /** Hands on the record of a user as it is now on the server, or nothing when he is no member of staff. */
  async loadingStaffInfo(userId: number | string, callback: (staff?: StaffRecord) => void) {
    const isSameSession = captureSession();
    await this.loadAllStaff();
    if (isSameSession()) callback(this.getStaffInfo(userId));
  }

  endSession() {
    this.loads.drop();
    this.staffs = [];
  }
}
