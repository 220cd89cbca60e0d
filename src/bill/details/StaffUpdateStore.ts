import { makeAutoObservable, observableRef } from 'mobx';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { operation } from '../../net/operation';
import { StaffSelectStore } from '../../staff/picker/StaffSelectStore';
import { staffsOf } from '../editor/billStaff';
import type { StaffItem } from '../editor/StaffItem';
import type { SaleBillDetailsStore } from './SaleBillDetailsStore';

const changeSellers = operation('vx-rofa-salesbill-changeSellers');

const idsOf = (staffs: readonly StaffItem[]) => staffs.map(({ id }) => id).join();

interface Sellers {
  id?: number;
  ver?: number;
  /** One value: where sales aren't shared, those of two people can't be put together. */
  sellers: string;
}

/** Who made a saved sale: the only thing that changes of it here. */
export class StaffUpdateStore {
  readonly picker = new StaffSelectStore();
  private former?: Sellers = undefined;
  private readonly record = new SharedRecord({
    send: ({ sellers: ownerIds, ...sale }: Sellers, hashKey: string) =>
      changeSellers({ ...sale, ownerIds, hashKey }),
    readAnew: async () => {
      await this.details.load();
      return this.formOf(await staffsOf(this.details.main));
    },
    textOf: fieldTexts({}, { sellers: 'salesperson' }),
  });

  constructor(private readonly details: SaleBillDetailsStore) {
    makeAutoObservable<this, 'former' | 'details' | 'record'>(this, {
      picker: false,
      former: observableRef,
      details: false,
      record: false,
    });
  }

  private formOf(staffs: readonly StaffItem[]): Sellers {
    const { billId: id, main } = this.details;
    return { id, ver: main?.ver, sellers: idsOf(staffs) };
  }

  /** Ticks those whose sale it is now. */
  async load() {
    const staffs = await staffsOf(this.details.main);
    this.startWith(staffs);
    await this.picker.loadStaffs();
  }

  private startWith(staffs: StaffItem[]) {
    this.former = this.formOf(staffs);
    this.record.opened(this.former);
    this.picker.startWith(staffs);
  }

  /** Where sales aren't shared, the next one takes the place of the last. */
  toggle(staff: StaffItem) {
    if (stores.commonStore.enableKPIAverage) this.picker.toggle(staff);
    else this.picker.startWith([staff]);
  }

  get canSave() {
    const chosen = idsOf(this.picker.selectedStaff);
    return chosen !== '' && chosen !== this.former?.sellers;
  }

  async save() {
    await this.record.save({ ...this.former, sellers: idsOf(this.picker.selectedStaff) });
  }
}
