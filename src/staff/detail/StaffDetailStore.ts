import { action, computed, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { RoleParamKeys } from '../../core/parameters/RoleParamKeys';
import { stores } from '../../core/stores';
import { reportMoney } from '../../statistics/reportMoney';
import type { StaffStore } from '../StaffStore';
import { type StaffSale, staffApi } from '../staffApi';
import { rangeOf } from './dateRanges';

function saleItem(row: StaffSale) {
  const pictures = row.vxDocCaptions?.fileId;
  return {
    key: row.id,
    title: row.dresName,
    code: row.dresCode,
    money: reportMoney(row.actualMoney),
    num: row.num,
    fileUrl: getUrlFromAllByHeight.getCoverFormDocVxCaption(pictures),
    images: getUrlFromAllByHeight.getOrgFormDocVxCaption(pictures),
    orgPhotos: getUrlFromAllByHeight.getOrgPhotosFormDocVxCaption(pictures),
    shopSpuFlag: row.shopSpuFlag,
  };
}

export type SaleItem = ReturnType<typeof saleItem>;

/** Somebody of the staff, with what he sold. */
export class StaffDetailStore extends ListBaseStore<StaffSale> {
  startDate = '';
  endDate = '';

  constructor(
    private readonly staffManageStore: StaffStore,
    private readonly staffId: number,
  ) {
    super();
    [this.startDate, this.endDate] = rangeOf('lastThirtyDays') ?? ['', ''];
    makeObservable(this, {
      startDate: observable,
      endDate: observable,
      detailData: computed,
      sections: computed,
      setRange: action,
    });
  }

  get detailData() {
    return this.staffManageStore.getStaffInfo(this.staffId);
  }

  get isOwn() {
    return String(stores.userStore.user?.userId) === String(this.staffId);
  }

  /** Whoever sees only his own sales doesn't ask for a colleague's. */
  get maySeeSales() {
    const onlyOwn = stores.commonStore.roleParams[RoleParamKeys.ONLY_SHOW_OWN_SALES] === '1';
    return stores.userStore.isBoss() || !onlyOwn || this.isOwn;
  }

  /** By day, in the order in which the days come first. */
  get sections() {
    const days = new Map<string, SaleItem[]>();
    for (const row of this.rowsByKey.values()) {
      const [day] = row.proDate.split(' ');
      days.set(day, [...(days.get(day) ?? []), saleItem(row)]);
    }
    return [...days].map(([key, data]) => ({ key, data }));
  }

  /** Tells whether the range is another one. */
  setRange(startDate: string, endDate: string) {
    if (startDate === this.startDate && endDate === this.endDate) return false;
    Object.assign(this, { startDate, endDate });
    return true;
  }

  override formData(): ListParams {
    const { staffId: ownerId, startDate: proDateGte, endDate: proDateLte } = this;
    return {
      jsonParam: { ownerId, wrapper: true, proDateGte, proDateLte },
      orderByDesc: true,
      orderBy: 'proDate',
    };
  }

  async executeRequest({ wrapper, ...params }: ListParams) {
    if (!this.maySeeSales) return { data: { rows: [] } };
    return staffApi.getSalesBillList(params);
  }

  resetStaffPwd(newPassword: string) {
    const { staffId } = this;
    return staffApi.updateStaffLoginPwd({ staffId, newPassword, bdomainCode: 'qtr' });
  }
}
