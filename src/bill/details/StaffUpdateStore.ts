import { makeAutoObservable } from 'mobx';
import { asSeen } from '../../core/saving/asSeen';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { operation } from '../../net/operation';
import { StaffSelectStore } from '../../staff/picker/StaffSelectStore';
import { staffsOf } from '../editor/billStaff';
import type { StaffItem } from '../editor/StaffItem';
import type { SaleBillDetailsStore } from './SaleBillDetailsStore';

const changeSellers = operation('vx-rofa-salesbill-changeSellers');

const idsOf = (staffs: readonly StaffItem[]) => staffs.map(({ id }) => id).join();

/** Who made a saved sale: the only thing that changes of it here. */
export class StaffUpdateStore {
  readonly picker = new StaffSelectStore();
  private former = '';
  private readonly saveKey = new SaveKey();

  constructor(private readonly details: SaleBillDetailsStore) {
    makeAutoObservable<this, 'details' | 'saveKey'>(this, {
      picker: false,
      details: false,
      saveKey: false,
    });
  }

  /** Ticks those whose sale it is now. */
  async load() {
    const staffs = await staffsOf(this.details.main);
    this.startWith(staffs);
    await this.picker.loadStaffs();
  }

  private startWith(staffs: StaffItem[]) {
    this.former = idsOf(staffs);
    this.picker.startWith(staffs);
  }

  /** Where sales aren't shared, the next one takes the place of the last. */
  toggle(staff: StaffItem) {
    if (stores.commonStore.enableKPIAverage) this.picker.toggle(staff);
    else this.picker.startWith([staff]);
  }

  get canSave() {
    const chosen = idsOf(this.picker.selectedStaff);
    return chosen !== '' && chosen !== this.former;
  }

  async save() {
    const { details, picker, saveKey } = this;
    const ownerIds = idsOf(picker.selectedStaff);
    await asSeen(
      () =>
        saveKey.saveForm({ id: details.billId, ver: details.main?.ver, ownerIds }, changeSellers),
      () => details.load(),
    );
  }
}
