import { action, computed, makeObservable, observable } from 'mobx';
import { BillType } from '../../bill/BillType';
import type { BillHistoryRow } from '../../bill/history/BillHistoryRow';
import { BillHistoryStore } from '../../bill/history/BillHistoryStore';
import type { BillListParams } from '../../bill/history/BillQueryApi';
import { defaultRange } from '../../components/filter/firstConditions';
import type { ListResponse } from '../../components/list/ListBaseStore';
import { LogisticsApi, type ShippableBill, type ShippableRow } from './LogisticsApi';
import { withoutSrcType5 } from './withoutSrcType5';

interface Customer {
  key: string;
  dwname: string;
  data: BillHistoryRow[];
}

const idOf = ({ key }: BillHistoryRow) => Number(key);

/** The sales that can be sent, by customer, and those chosen. */
export class ShippingSelectStore extends BillHistoryStore {
  readonly chosen = observable.map<number, ShippableBill>();
  /** What one customer bought in an evening goes into one parcel, whatever others bought in between. */
  override pageSize = 100;

  constructor() {
    super(BillType.SALE);
    makeObservable(this, { customers: computed, toggle: action, toggleCustomer: action });
  }

  /** What was sold in the evening is packed in the morning. */
  protected override get usualDays() {
    return defaultRange(1);
  }

  /** What was cancelled isn't sent. */
  protected override isOffered(key: string) {
    return key !== 'flag' && super.isOffered(key);
  }

  override async executeRequest({
    jsonParam: { srcTypeIn, ...conditions },
    ...params
  }: BillListParams): Promise<ListResponse<ShippableRow>> {
    const srcTypes = withoutSrcType5(srcTypeIn as string);
    // Without a source everything would be listed.
    if (!srcTypes) return { data: { rows: [], total: 0 } } as ListResponse<ShippableRow>;
    // Searched for by its number, a cancelled one would be found too.
    const asked = { ...conditions, flag: 1, srcTypes };
    const { data, ...answer } = await LogisticsApi.findBillForLogis({
      ...params,
      jsonParam: asked,
    });
    // What there is to pack, also where something came back.
    const rows = data.rows?.map((row) => ({ ...row, totalNum: row.totalnum }));
    return { ...answer, data: { ...data, rows } };
  }

  get customers(): Customer[] {
    const found = new Map<string, Customer>();
    for (const row of this.dataSource) {
      const { dwid, dwname } = this.billOf(idOf(row));
      const key = String(dwid);
      const customer = found.get(key) ?? { key, dwname, data: [] };
      customer.data.push(row);
      found.set(key, customer);
    }
    return [...found.values()];
  }

  private billOf(id: number): ShippableBill {
    const row = [...this.rowsByKey.values()].find((one) => one.id === id) as ShippableRow;
    const { billid, dwid, dwname, totalnum, billNo } = row;
    return { billid, dwid, dwname, totalnum, billNo };
  }

  toggle(row: BillHistoryRow) {
    const id = idOf(row);
    if (!this.chosen.delete(id)) this.chosen.set(id, this.billOf(id));
  }

  /** Whoever names one bill wants to send it. */
  choose(row: BillHistoryRow) {
    if (!this.chosen.has(idOf(row))) this.toggle(row);
  }

  /** All bills of a customer, or none where all are chosen already. */
  toggleCustomer({ data }: Customer) {
    const isAll = data.every((row) => this.chosen.has(idOf(row)));
    for (const row of data) {
      if (isAll === this.chosen.has(idOf(row))) this.toggle(row);
    }
  }

  stateOf({ data }: Customer) {
    const num = data.filter((row) => this.chosen.has(idOf(row))).length;
    return { checked: num > 0, halfChecked: num > 0 && num < data.length };
  }
}
