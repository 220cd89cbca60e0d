import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { listed } from '../../core/texts/punctuation';
import { operation } from '../../net/operation';
import type { BillCustomer } from '../editor/BillCustomer';
import { staffsOf } from '../editor/billStaff';
import type { StaffItem } from '../editor/StaffItem';
import { withConsent } from '../refund/withConsent';
import type { SaleBillDetailsStore } from './SaleBillDetailsStore';

const change = operation('vx-rofa-salesbill-changeParticulars');

interface Particulars {
  id?: number;
  ver?: number;
  compId: number;
  /** One value: where sales aren't shared, those of two people can't be put together. */
  sellers: string;
  rem: string;
  consent?: string;
}

/** Whose a saved sale is, who made it, and its remark: that changes also where its goods and prices can't. */
export class SaleParticularsStore {
  customer?: Pick<BillCustomer, 'id' | 'name'> = undefined;
  staffs: StaffItem[] = [];
  rem = '';
  private saved = '';
  /** Of the sale that was filled in: its page lies below, and follows what others do. */
  private ver?: number = undefined;
  private readonly record = new SharedRecord({
    send: ({ sellers: ownerIds, ...form }: Particulars, hashKey: string) =>
      change({ ...form, ownerIds, hashKey }),
    readAnew: async () => {
      await this.details.load();
      const now = new SaleParticularsStore(this.details);
      await now.load();
      return now.form;
    },
    textOf: fieldTexts({ rem: 'remark' }, { compId: 'customer', sellers: 'salesperson' }),
  });

  constructor(private readonly details: SaleBillDetailsStore) {
    makeAutoObservable<this, 'details' | 'record'>(this, {
      customer: observableRef,
      details: false,
      record: false,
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
    this.record.opened(this.form);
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

  private get form(): Particulars {
    const { details, ver, customer, staffs, rem } = this;
    const sellers = staffs.map(({ id }) => id).join();
    return { id: details.billId, ver, compId: customer?.id ?? 0, sellers, rem };
  }

  get hasChanges() {
    return this.saved !== '' && JSON.stringify(this.form) !== this.saved;
  }

  async save() {
    const { form } = this;
    await withConsent((consent) => this.record.save({ ...form, ...(consent && { consent }) }));
    runInAction(() => {
      this.saved = '';
    });
  }
}
