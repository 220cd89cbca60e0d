import { makeAutoObservable, runInAction } from 'mobx';
import { StaffItem } from '../../bill/editor/StaffItem';
import { SaveKey } from '../../core/SaveKey';
import { stores } from '../../core/stores';
import type { StaffRecord } from '../StaffStore';
import { staffApi } from '../staffApi';

/** A member of staff while he is added or changed. */
export class StaffEditStore {
  staffName: string;
  staffMobile: string;
  staffRoleIds: string;
  roleName: string;
  isInUse: boolean;
  rem: string;

  private saved: string;
  private readonly saveKey = new SaveKey();

  constructor(
    /** Missing for somebody new. */
    readonly staff?: StaffRecord,
  ) {
    this.staffName = staff?.userName ?? '';
    this.staffMobile = staff?.mobile ?? '';
    this.staffRoleIds = String(staff?.roleIds ?? '');
    this.roleName = staff?.roleNames ?? '';
    this.isInUse = staff?.flag !== 0;
    this.rem = staff?.rem ?? '';
    makeAutoObservable<StaffEditStore, 'saveKey'>(
      this,
      { staff: false, saveKey: false },
      { autoBind: true },
    );
    this.saved = this.content;
  }

  /** Whoever isn't the boss changes nobody's position; a new person needs one from the start. */
  get hasRole() {
    return !this.staff || stores.userStore.isBoss();
  }

  get hasChanges() {
    return this.content !== this.saved;
  }

  private get content() {
    const { staffName, staffMobile, staffRoleIds, isInUse, rem } = this;
    return JSON.stringify([staffName, staffMobile, staffRoleIds, isInUse, rem]);
  }

  change(fields: Partial<Pick<StaffEditStore, 'staffName' | 'staffMobile' | 'isInUse' | 'rem'>>) {
    Object.assign(this, fields);
  }

  setRole({ id, name }: { id: number; name: string }) {
    this.staffRoleIds = String(id);
    this.roleName = name;
  }

  /** Gives the person as pickers hand him on. */
  async save() {
    const { staffName, staffMobile, staffRoleIds, isInUse, rem, hasRole, staff } = this;
    const fields = {
      ...{ userName: staffName.trim(), mobile: staffMobile, rem },
      ...(staff && { flag: Number(isInUse) }),
      ...(hasRole && { roleIds: staffRoleIds }),
    };
    const { data } = await this.saveKey.save((hashKey, savedId) =>
      staffApi.saveStaff({ jsonParam: { ...fields, id: staff?.id ?? savedId, hashKey } }),
    );
    runInAction(() => {
      this.saved = this.content;
    });
    return new StaffItem({ id: data.val, name: fields.userName, mobile: staffMobile, code: '' });
  }
}
