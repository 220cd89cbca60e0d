import { action, makeObservable, observable, observableRef } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import type { Params } from '../../net/NetClient';
import type { AuthorisedShop } from '../shops/ShopManageStore';
import { type AttendanceDay, type Attendee, attendanceSvc, type MonthDay } from './attendanceSvc';

/** The clock of a scan, or that there was none. */
export function getCheckTime(time: string | undefined, kind: 'in' | 'out') {
  if (time) return DateUtl.ruleDateStr(time, 'HH:mm');
  return t(kind === 'in' ? 'NotClockIn' : 'NotClockOut');
}

/** Who came and went on a day, in one shop or in all of them. */
export class AttendanceStatisticsStore extends ListBaseStore<AttendanceDay> {
  date = shopNow();
  currentShop?: AuthorisedShop = undefined;

  constructor() {
    super();
    makeObservable(this, {
      date: observableRef,
      currentShop: observableRef,
      updateDate: action,
      updateShop: action,
    });
  }

  override formData() {
    const shopId = this.currentShop?.id;
    return { bizDate: DateUtl.dateStr(this.date), ...(shopId && { shopId }) };
  }

  executeRequest(params: ListParams) {
    return attendanceSvc.stat(params);
  }

  updateDate(date: Date) {
    this.date = date;
    return this.reload();
  }

  updateShop(shop?: AuthorisedShop) {
    this.currentShop = shop;
    return this.reload();
  }
}

/** Everybody who signs in at a shop. */
export class StaffAttendanceListStore extends ListBaseStore<Attendee> {
  constructor(readonly shopId: number) {
    super();
  }

  override formData() {
    return { shopId: this.shopId };
  }

  executeRequest(params: ListParams) {
    return attendanceSvc.findEmployees(params);
  }

  onSaveEmployee(params: Params) {
    return attendanceSvc.saveEmployee({ jsonParam: params });
  }
}

/** One person's days of a month. */
export class StaffAttendanceStatisticsStore extends ListBaseStore<MonthDay> {
  override cellKey = 'bizDate';
  month = DateUtl.ruleDateStr(shopNow(), 'YYYY-MM');

  constructor(readonly attendeeId: number) {
    super();
    // A month comes at once, and is counted.
    this.pageSize = 0;
    makeObservable(this, { month: observable, turnTo: action });
  }

  override formData() {
    return { id: this.attendeeId, month: this.month };
  }

  executeRequest(params: ListParams) {
    return attendanceSvc.month(params);
  }

  /** Gives how often something happened. */
  count(kind: 'isLate' | 'isEarly' | 'isMissing') {
    return this.dataSource.filter((day) => day[kind]).length;
  }

  turnTo(month: string) {
    this.month = month;
    return this.reload();
  }
}
