import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { StaffItem } from '../../bill/editor/StaffItem';
import { beginListRead, isListReadSkipped } from '../../components/list/listRead';
import { AppStorage } from '../../core/AppStorage';
import { stores } from '../../core/stores';
import { StaffQuery } from '../../db/StaffQuery';
import type { Staff } from '../../db/tables/Staff';

const TIP = { key: 'STAFFAVERAGETIP' };
const historyOf = (userId?: number) => ({ key: `STAFFHISTORYKEY${userId ?? ''}` });

const toStaffItem = ({ id, userName, mobile, code }: Staff) =>
  new StaffItem({ id, name: userName, mobile, code });

const merge = (staffs: StaffItem[]) => [
  ...new Map(staffs.map((staff) => [staff.id, staff])).values(),
];

/** The salespeople among whom a sale is split evenly. */
export class StaffSelectStore {
  /** Those on offer. */
  staffs: StaffItem[] = [];
  selectedStaff: StaffItem[] = [];
  /** Those chosen last time; at first the user himself. */
  historyStaffs: StaffItem[] = [];
  searchToken = '';
  /** Whether the user still has to be told that the sale is split evenly. Unset until it is known. */
  averageTip?: boolean = undefined;

  constructor() {
    makeAutoObservable(this, {
      staffs: observableRef,
      selectedStaff: observableRef,
      historyStaffs: observableRef,
    });
    const { user } = stores.userStore;
    if (user) this.historyStaffs = [new StaffItem({ id: user.userId, name: user.userName })];
  }

  /** Who is chosen stands there too when he works here no more: only so he can be taken off. */
  get staffsList() {
    const offered = new Set(this.staffs.map(({ id }) => id));
    const others = this.searchToken ? [] : this.selectedStaff.filter(({ id }) => !offered.has(id));
    return [...others, ...this.staffs];
  }

  get staffDes() {
    return this.selectedStaff.map(({ userName }) => `${userName} `).join('');
  }

  get historyStaffDes() {
    return this.historyStaffs
      .map(({ userName }) => userName)
      .filter(Boolean)
      .join(' ');
  }

  setStaffs(staffs: StaffItem[]) {
    this.staffs = staffs;
  }

  addStaffs(staff: StaffItem) {
    this.staffs = [...this.staffs, staff];
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  /** Offers the staff of the shop who match the search text. */
  async loadStaffs() {
    const read = beginListRead(this, true);
    if (!read) return;
    try {
      const found = await read.settle(StaffQuery.getStaffItems(this.searchToken));
      if (isListReadSkipped(found)) return;
      this.setStaffs((found as Staff[]).map(toStaffItem));
    } finally {
      read.end();
    }
  }

  selectStaff(staff: StaffItem) {
    this.selectStaffs([staff]);
  }

  /** Who is chosen already keeps his place. */
  selectStaffs(staffs: StaffItem[]) {
    this.selectedStaff = merge([...this.selectedStaff, ...staffs]);
  }

  removeStaff({ id }: StaffItem) {
    this.selectedStaff = this.selectedStaff.filter((staff) => staff.id !== id);
  }

  toggle(staff: StaffItem) {
    if (this.selectedStaff.some(({ id }) => id === staff.id)) this.removeStaff(staff);
    else this.selectStaff(staff);
  }

  /** Chooses these and nobody else. */
  startWith(staffs: StaffItem[]) {
    this.selectedStaff = merge(staffs);
  }

  useHistory() {
    this.startWith(this.historyStaffs);
  }

  async loadHistory() {
    try {
      const { userId } = stores.userStore.user ?? {};
      const kept = await AppStorage.load<StaffItem[]>(historyOf(userId));
      const records = await Promise.all(kept.map(({ id }) => StaffQuery.getStaffWithID(id ?? 0)));
      // Whoever has left sells nothing any more, and somebody in another shop nothing here.
      const { shopId } = stores.commonStore;
      const staffs = kept.filter((_staff, index) => {
        const record = records[index];
        return !record || (record.flag !== 0 && record.shopId === shopId);
      });
      runInAction(() => {
        this.historyStaffs = staffs.map((staff) => new StaffItem(staff));
      });
    } catch (error) {
      kzconsole.log(JSON.stringify(`${error}历史经办人错误`));
    }
  }

  /** Offers the chosen salespeople again next time. */
  async saveHistory() {
    const { userId } = stores.userStore.user ?? {};
    const data = this.selectedStaff.map(({ id, name, mobile, code }) => ({
      id,
      name,
      mobile,
      code,
    }));
    await AppStorage.save({ ...historyOf(userId), data });
  }

  async loadAverageTip() {
    const isWanted = await AppStorage.load<boolean>(TIP).catch(() => true);
    runInAction(() => {
      this.averageTip = isWanted;
    });
  }

  async saveAverageTip() {
    try {
      await AppStorage.save({ ...TIP, data: false });
      runInAction(() => {
        this.averageTip = false;
      });
    } catch (error) {
      kzconsole.log(JSON.stringify(`${error}保存业绩均分提示错误`));
    }
  }
}
