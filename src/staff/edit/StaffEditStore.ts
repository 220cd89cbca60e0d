import { makeAutoObservable, runInAction } from 'mobx';
import { StaffItem } from '../../bill/editor/StaffItem';
import { withConsent } from '../../bill/refund/withConsent';
import { withLoading } from '../../components/popup/withLoading';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { isStaffPhone } from '../isStaffPhone';
import type { StaffRecord } from '../StaffStore';
import { staffApi } from '../staffApi';

interface StaffForm {
  id?: number;
  ver?: number;
  userName: string;
  mobile: string;
  rem: string;
  flag?: number;
  roleIds?: string;
  shopId?: number;
  consent?: string;
}

/** A member of staff while he is added or changed. */
export class StaffEditStore {
  staffName: string;
  staffMobile: string;
  staffRoleIds: string;
  roleName: string;
  isInUse: boolean;
  rem: string;
  /** Where somebody new will work. */
  shopId = stores.commonStore.shopId;

  private saved: string;
  private readonly record = new SharedRecord<StaffForm, { data: { val: number } }>({
    what: 'staff',
    send: (form, hashKey) => staffApi.saveStaff({ jsonParam: { ...form, hashKey } }),
    readAnew: () => this.readAnew(),
    textOf: fieldTexts(
      { userName: 'fullName', mobile: 'phone', rem: 'remark' },
      { flag: 'isInUse', roleIds: 'duty' },
    ),
  });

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
    makeAutoObservable<StaffEditStore, 'record'>(
      this,
      { staff: false, record: false },
      { autoBind: true },
    );
    this.saved = this.content;
    if (staff) this.record.opened(this.form);
  }

  /** Whoever isn't the boss changes nobody's position; a new person needs one from the start. */
  get hasRole() {
    return !this.staff || stores.userStore.isBoss();
  }

  /** What is expected of a number that was typed; one that he has had before may be of another kind. */
  get phoneFault() {
    const { staff, staffMobile } = this;
    const isUsable = !staffMobile || staffMobile === staff?.mobile || isStaffPhone(staffMobile);
    return isUsable ? undefined : t('inputLegalPhoneNum');
  }

  get hasChanges() {
    return this.content !== this.saved;
  }

  private get content() {
    const { staffName, staffMobile, staffRoleIds, isInUse, rem, shopId } = this;
    return JSON.stringify([staffName, staffMobile, staffRoleIds, isInUse, rem, shopId]);
  }

  /** The shops among which somebody new has one. */
  get shops() {
    const { hasMultipleShop, shopsInCurrUnit } = stores.shopManageStore;
    return this.staff || !hasMultipleShop ? [] : shopsInCurrUnit;
  }

  get shopName() {
    return this.shops.find(({ id }) => id === this.shopId)?.name ?? '';
  }

  change(
    fields: Partial<
      Pick<StaffEditStore, 'staffName' | 'staffMobile' | 'isInUse' | 'rem' | 'shopId'>
    >,
  ) {
    Object.assign(this, fields);
  }

  setRole({ id, name }: { id: number; name: string }) {
    this.staffRoleIds = String(id);
    this.roleName = name;
  }

  private get form(): StaffForm {
    const { staffName, staffMobile, staffRoleIds, isInUse, rem, hasRole, staff, shops } = this;
    return {
      userName: staffName.trim(),
      mobile: staffMobile,
      rem,
      ...(staff && { id: staff.id, ver: staff.ver, flag: Number(isInUse) }),
      ...(hasRole && { roleIds: staffRoleIds }),
      ...(shops.length > 1 && { shopId: this.shopId }),
    };
  }

  private async readAnew() {
    const { data } = await staffApi.loadAllStaff({ pageSize: 0, jsonParam: { wrapper: true } });
    const now = data.rows?.find(({ id }) => id === this.staff?.id);
    if (!now) throw new Error(t('changedMeanwhile'));
    return new StaffEditStore(now).form;
  }

  /** Gives the person as pickers hand him on. */
  async save() {
    const { form } = this;
    const { data } = await withConsent((consent) =>
      withLoading(() => this.record.save({ ...form, ...(consent && { consent }) })),
    );
    runInAction(() => {
      this.saved = this.content;
    });
    const { userName: name, mobile } = form;
    const { user } = stores.userStore;
    // What he writes from now on names him so.
    if (user?.userId === data.val) stores.userStore.saveUser({ ...user, userName: name });
    return new StaffItem({ id: data.val, name, mobile, code: '' });
  }
}
