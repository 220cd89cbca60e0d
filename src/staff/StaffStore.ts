import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { showError } from '../components/popup/showError';
import { captureSession } from '../core/captureSession';
import type { Json } from '../core/Json';
import { staffApi } from './staffApi';

declare module '../core/stores' {
  interface Stores {
    staffStore: StaffStore;
  }
}

/** A member of staff as the server and the device's table hold him. */
export interface StaffRecord {
  id: number;
  userName: string;
  mobile?: string;
  code?: string;
  shopId?: number;
  unitId?: number;
  flag?: number;
  rem?: string;
  [field: string]: Json;
}

/** The staff of the unit, whether enabled or not. */
export class StaffStore {
  staffs: StaffRecord[] = [];

  private newestLoad = 0;

  constructor() {
    makeAutoObservable<StaffStore, 'newestLoad'>(this, {
      staffs: observableRef,
      newestLoad: false,
      getStaffInfo: false,
    });
  }

  getStaffInfo(staffId: number | string) {
    return this.staffs.find(({ id }) => String(id) === String(staffId));
  }

  /** Settles when the list is there or its failure was shown. */
  async loadAllStaff() {
    this.newestLoad += 1;
    const load = this.newestLoad;
    const isSameSession = captureSession();
    const isCurrent = () => load === this.newestLoad && isSameSession();
    try {
      const { data } = await staffApi.loadAllStaff({ pageSize: 0, jsonParam: { wrapper: true } });
      if (!isCurrent()) return;
      runInAction(() => {
        this.staffs = data?.rows ?? [];
      });
    } catch (error) {
      if (isCurrent()) showError(error);
    }
  }

  /** Hands on the record of a user as it is now on the server, or nothing when he is no member of staff. */
  async loadingStaffInfo(userId: number | string, callback: (staff?: StaffRecord) => void) {
    const isSameSession = captureSession();
    await this.loadAllStaff();
    if (isSameSession()) callback(this.getStaffInfo(userId));
  }

  endSession() {
    this.newestLoad += 1;
    this.staffs = [];
  }
}
