import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { staffsOf } from '../../bill/editor/billStaff';
import type { CoreBillEditorStore } from '../../bill/editor/CoreBillEditorStore';
import { minus, times } from '../../core/numbers/DecimalMath';
import { asSeen } from '../../core/saving/asSeen';
import { PLAIN_REFUSAL } from '../../net/isRefusal';
import type { KZError } from '../../net/KZError';
import { portionChange } from '../portionChange';
import { DeliveryCounts, type Direction, openNum } from './DeliveryCounts';
import type { OrderRecord } from './OrderDetailsStore';

interface Source {
  direction: Direction;
  /** Reads the order with what is still to come of it. */
  read: () => Promise<OrderRecord>;
}

/** What a bill takes of an order: the order's lines at its prices, in the counted quantities. */
export class OrderDelivery {
  order?: OrderRecord = undefined;
  readonly counts: DeliveryCounts;

  constructor(
    private readonly bill: CoreBillEditorStore,
    private readonly source: Source,
  ) {
    this.counts = new DeliveryCounts(source.direction);
    makeAutoObservable<this, 'bill' | 'source'>(this, {
      bill: false,
      source: false,
      order: observableRef,
      counts: false,
    });
  }

  /** The lines of which something moves now. */
  get moved() {
    return this.counts.shares.filter(({ share }) => share > 0);
  }

  get prepaid() {
    return Number(this.order?.main.prepaid) || 0;
  }

  /** Nothing stays open but goods that the shop doesn't have any more. */
  get isTotal() {
    return this.counts.shares.every(({ line, share }) => share === openNum(line));
  }

  /** What was agreed with the order as a whole, for the goods that move now. Not every server says what is left of it. */
  changeFor(goodsMoney: number) {
    const { order, counts, isTotal: isLast } = this;
    const { otherCost = 0, restMoney } = order?.main ?? {};
    if (restMoney === undefined) return { favorMoney: 0, otherCost: 0 };
    // What was ordered of goods that the shop has deleted.
    const gone = (order?.details ?? [])
      .filter((line) => !counts.lines.includes(line))
      .map((line) => times(openNum(line), line.realPrice ?? 0));
    return portionChange({ goodsMoney, restMoney: minus(restMoney, ...gone), otherCost, isLast });
  }

  /** The fee that was agreed with the order, as long as it is still to come. */
  get laterCost() {
    const { otherCost = 0, restMoney } = this.order?.main ?? {};
    return this.isTotal || restMoney === undefined ? 0 : otherCost;
  }

  /** Opens the bill with the order's goods, for whom it was made, and what was noted there. */
  async load() {
    const { bill, source } = this;
    const order = await source.read();
    const { main, details = [] } = order;
    const { compId: id, vxCaption } = main;
    const [staffs, party] = await Promise.all([
      staffsOf(main),
      id > 0 ? bill.findParty(id) : undefined,
    ]);
    runInAction(() => {
      [bill.staff] = staffs;
      bill.staffs = staffs;
      if (id > 0) bill.customer = party?.id ? { ...party } : { id, name: vxCaption?.compId ?? '' };
      bill.rem = main.rem ?? '';
      this.order = order;
      this.counts.load(details, main.keepsStock);
    });
  }

  /** Saves what was counted. If others were faster, it is fitted to what they have left. */
  async save<Reply>(save: () => Promise<Reply>) {
    try {
      return await asSeen(save, () => this.renew());
    } catch (error) {
      // Goods that moved meanwhile leave the order's version as it was. Those that this bill may have moved
      // itself still belong to it.
      const { savedBill, sent } = this.bill;
      const isRefused = (error as KZError).errorCode === PLAIN_REFUSAL;
      if (isRefused && !savedBill && !sent) await this.renew().catch(() => undefined);
      throw error;
    }
  }

  private async renew() {
    const order = await this.source.read();
    runInAction(() => {
      this.order = order;
      this.counts.renew(order.details ?? []);
    });
  }

  /** What was counted has moved. Whoever comes back sees what is open then. */
  end() {
    this.order = undefined;
    this.counts.load([]);
  }
}
