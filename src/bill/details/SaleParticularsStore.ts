import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asSeen } from '../../core/saving/asSeen';
import { SaveKey } from '../../core/saving/SaveKey';
import { listed } from '../../core/texts/punctuation';
import { operation } from '../../net/operation';
import type { BillCustomer } from '../editor/BillCustomer';
import { staffsOf } from '../editor/billStaff';
import type { StaffItem } from '../editor/StaffItem';
import { withConsent } from '../refund/withConsent';
import type { SaleBillDetailsStore } from './SaleBillDetailsStore';

const change = operation('vx-rofa-salesbill-changeParticulars');

/** Whose a saved sale is, who made it, and its remark: that changes also where its goods and prices can't. */
export class SaleParticularsStore {
  customer?: Pick<BillCustomer, 'id' | 'name'> = undefined;
  staffs: StaffItem[] = [];
  rem = '';
  private saved = '';
  /** Of the sale that was filled in: its page lies below, and follows what others do. */
  private ver?: number = undefined;
  private readonly saveKey = new SaveKey();

  constructor(private readonly details: SaleBillDetailsStore) {
    makeAutoObservable<this, 'details' | 'saveKey'>(this, {
      customer: observableRef,
      details: false,
      saveKey: false,
    });
  }

  async load() {
    const staffs = await staffsOf(this.details.main);
    this.startWith(staffs);
  }

  private startWith(staffs: StaffItem[]) {
    const { compId = 0, compName = '', rem, ver } = this.details.main ?? {};
    this.ver = ver;
    this.customer = compId > 0 ? { id: compId, name: compName } : undefined;
    this.staffs = staffs;
    this.rem = rem ?? '';
    this.saved = JSON.stringify(this.form);
  }

  get staffNames() {
    return listed(this.staffs.map(({ name }) => name));
  }

  choose(customer?: Pick<BillCustomer, 'id' | 'name'>) {
    this.customer = customer;
  }

  setStaff(staff: StaffItem) {
    this.staffs = [staff];
  }

  private get form() {
    const ownerIds = this.staffs.map(({ id }) => id).join();
    return { compId: this.customer?.id ?? 0, ownerIds, rem: this.rem };
  }

  get hasChanges() {
    return this.saved !== '' && JSON.stringify(this.form) !== this.saved;
  }

  async save() {
    const { details, saveKey, form, ver } = this;
    const send = (consent?: string) =>
      saveKey.saveForm({ id: details.billId, ver, ...form, ...(consent && { consent }) }, change);
    await asSeen(
      () => withConsent(send),
      () => this.readAnew(),
    );
    runInAction(() => {
      this.saved = '';
    });
  }

  /** What was changed here stays, unless others have changed the same. */
  private async readAnew() {
    const { customer, staffs, rem, form: mine } = this;
    const before: typeof mine = JSON.parse(this.saved);
    await this.details.load();
    await this.load();
    const { form: now } = this;
    const stays = (field: keyof typeof mine) =>
      mine[field] !== before[field] && now[field] === before[field];
    runInAction(() => {
      if (stays('compId')) this.customer = customer;
      if (stays('ownerIds')) this.staffs = staffs;
      if (stays('rem')) this.rem = rem;
    });
  }
}
