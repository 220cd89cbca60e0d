/*
 * Drives the app's own stores the way a person at a device would: money, refunds, orders,
 * transfers, counts and files. Many deeds come in two halves, one that opens a page and returns it
 * and one that confirms that page, so another device can act in between on what the page was
 * loaded with. The open bill lies in the stores of this device's modules, while a count session is
 * held here from openCount to saveCount.
 */
import { runInAction } from 'mobx';
import { expect, vi } from 'vitest';
import { BillType } from '../bill/BillType';
import { addScannedGoods } from '../bill/editor/addScannedGoods';
import { BillDetailItem } from '../bill/editor/BillDetailItem';
import { TransfersHistoryStore } from '../bill/history/transfers/TransfersHistoryStore';
import { TransfersTypes } from '../bill/history/transfers/TransfersTypes';
import { BillPayingScreenStore } from '../bill/paying/BillPayingScreenStore';
import { BillPendingStore } from '../bill/pending/BillPendingStore';
import { PendingBillSvc } from '../bill/pending/PendingBillSvc';
import { type CancellableBill, cancelSavedBill } from '../bill/refund/cancelSavedBill';
import { SalesBillRefundInfoStore } from '../bill/refund/SalesBillRefundInfoStore';
import { submitRefund } from '../bill/refund/submitRefund';
import { suspendBill } from '../bill/sale/screen/suspendBill';
import { DateUtl } from '../core/numbers/DateUtl';
import { plus } from '../core/numbers/DecimalMath';
import { stores } from '../core/stores';
import { CustomerEditStore } from '../customer/edit/CustomerEditStore';
import { CollectionStore } from '../customer/pay/CollectionStore';
import type { CustomerPayStore } from '../customer/pay/CustomerPayStore';
import { RechargeStore } from '../customer/pay/RechargeStore';
import { SupplierPaymentStore } from '../customer/pay/SupplierPaymentStore';
import { settlePayment } from '../customer/pay/settlePayment';
import { DbSvc } from '../db/DbSvc';
import { scannedGoods } from '../devices/scannedGoods';
import { GoodsEditStore } from '../goods/editor/GoodsEditStore';
import { OrderDeliveryStore } from '../orders/OrderDeliveryStore';
import { CheckEditorSession } from '../stock/check/CheckEditorSession';
import { CheckPlanDetailStore } from '../stock/check/CheckPlanDetailStore';
import { codeOf, Till } from './openTill';

const PAYMENTS = { CollectionStore, RechargeStore, SupplierPaymentStore };

interface Copy {
  goods: Record<string, number>;
  customers: Record<string, number>;
}

/** What else is done on a device of the shop, and what that knows of it. */
export class DeviceTill extends Till {
  private count?: CheckEditorSession;

  /** Presses a button, if need be again: whoever is told something looks, and goes on. */
  async press(deed: () => Promise<unknown>, times = 1) {
    // The first success ends the loop and gives its result. A failure is noted in refused and not
    // thrown, so after the last one the caller gets undefined; with times at 2, one failure leaves
    // one note and the second try's result.
    for (let time = 1; time <= times; time += 1) {
      try {
        return await deed();
      } catch (error) {
        this.refused.push((error as Error).message);
      }
    }
  }

  // --- Money

  async openMoney(kind: keyof typeof PAYMENTS, name: string, money: number) {
    const { customers, suppliers } = this.shop;
    // One name serves both kinds of partner: customers are looked up first, then suppliers.
    const page = new PAYMENTS[kind]({ id: customers[name] ?? suppliers[name], name });
    await page.load();
    const cash = page.accounts.items.find(({ account }) => account.name === '现金');
    if (!cash) throw new Error('No cash');
    page.setAmount(money, cash.account);
    return page;
  }

  confirmMoney(page: CustomerPayStore) {
    return settlePayment(page);
  }

  /** The customer's own money pays, as far as that goes, and cash the rest. */
  async openPurse() {
    const page = await this.openPayment();
    if (!page) return undefined;
    const [own] = page.customPayModels;
    if (own) page.fillStoredMoney(own);
    const [cash] = page.bill.accounts.items;
    const { owe } = page.payingStore;
    // What is owed after the purse is added to what cash already holds: if cash stands at 20 and
    // 50 is still owed, it becomes 70.
    if (owe) page.setAmount(cash, plus(cash.value, owe));
    return page;
  }

  /** Who is told why something wasn't saved looks, and may try it once more. */
  async confirm(page?: BillPayingScreenStore, openAgain?: () => Promise<typeof page>) {
    // A missing page counts as not saved. The repeated call gets no openAgain, so there is one
    // more try at most, and it uses a page opened anew, not the one that failed.
    const saved = await page?.onPayingConfirm();
    page?.close();
    if (!saved && openAgain) await this.confirm(await openAgain());
    this.leave();
  }

  async takeCoupon() {
    const { store } = this;
    // Coupons are read before one is picked, and promotions are matched after it so that they take
    // the pick into account. Without a customer or a usable coupon the list is empty.
    await store.promotions.readCoupons();
    runInAction(() => {
      store.promotions.usedCoups = (store.customer?.usableCoups ?? []).slice(0, 1);
    });
    await store.promotions.match();
  }

  async setNum(goods: string, num: number) {
    const line = this.store.detailItems.find(({ goodsItem }) => goodsItem.code === goods);
    if (!line) throw new Error(`No ${goods} on the bill`);
    this.store.updateDetailItem(BillDetailItem.copy(line, { num }));
    await this.store.promotions.match();
  }

  /** Whether the device's storage has what stands on the open bill or count. */
  get isWrittenDown() {
    // Numbers of pieces are compared: a draft with 3 for a bill of 4 is still behind. An empty
    // store needs no draft, and a filled one without a draft counts as not written.
    return [stores.saleEditorStore, stores.checkEditorStore].every(
      ({ isEmpty, writtenDraft, totalNum }) =>
        isEmpty || (writtenDraft && JSON.parse(writtenDraft).main.totalNum === totalNum),
    );
  }

  /** Opens the till where somebody has left it. */
  goOn() {
    return this.open();
  }

  /** Presses "put aside", and stays where that fails. */
  async suspend() {
    if (this.editor) await suspendBill(this.editor);
  }

  // --- Saved bills

  async openRefund(id: number) {
    const { billItem } = await this.pageOf(id);
    return new SalesBillRefundInfoStore(billItem as never);
  }

  confirmRefund(form: SalesBillRefundInfoStore) {
    return submitRefund(form);
  }

  async openCancel(id: number) {
    const { cancellable } = await this.pageOf(id);
    return cancellable as CancellableBill;
  }

  confirmCancel(bill: CancellableBill) {
    return cancelSavedBill(BillType.SALE, bill);
  }

  /** All goods of an order go out. */
  async openOrder(id: number) {
    const store = new OrderDeliveryStore(id);
    await store.openOrder();
    store.delivery.counts.fillAll();
    const page = new BillPayingScreenStore({ store, type: BillType.ORDER }, () => true);
    await page.refresh();
    return page;
  }

  async openPending() {
    const list = new BillPendingStore(BillType.SALE);
    await list.loadPendingBill();
    // The first bill of the list is taken, so one has to be pending.
    return PendingBillSvc.load(list.showDataSource[0].id);
  }

  takeUpBill(data: Awaited<ReturnType<DeviceTill['openPending']>>) {
    return this.open({ type: 'pending', data });
  }

  async openTransfers() {
    const list = new TransfersHistoryStore(TransfersTypes.IN);
    await list.reload();
    return list;
  }

  takeIn(list: TransfersHistoryStore) {
    // id and ver are those of the list as it was loaded; if another device has taken the goods in
    // since, this still sends the old version.
    const [{ id, ver }] = list.rowsByKey.values();
    return list.transfersIn({ id, ver });
  }

  // --- Counts

  async openCount(plan: { id: number; billNo: string }) {
    const scope = { suppIds: [], classIds: [], brandIds: [], seasonIds: [] };
    const route = { key: 'count', name: 'CheckBillEditor', params: { plan: { ...plan, scope } } };
    this.count = new CheckEditorSession(this.screen.navigation, route as never);
    await this.count.open();
    // A resolved open isn't enough here: counting may begin once the session says that it is
    // ready.
    await vi.waitFor(() => expect(this.count?.isReady).toBe(true));
  }

  async countGoods(goods: string, num: number) {
    const item = await scannedGoods.find(codeOf(goods));
    if (!item || !this.count) throw new Error(`No ${goods}`);
    // Piece by piece, as with a scanner: 3 pieces are three scans, each awaited before the next
    // begins.
    for (let piece = 0; piece < num; piece += 1)
      await addScannedGoods(this.count.store, item, 'add', 'camera_scan');
  }

  get counted() {
    return stores.checkEditorStore.totalNum;
  }

  async saveCount() {
    await this.count?.save();
    this.count?.close();
  }

  async processCount(id: number) {
    const plan = new CheckPlanDetailStore(id);
    await plan.reload();
    await plan.deal(plan.seen, DateUtl.currentDate());
  }

  // --- Files

  async openCustomer(name?: string) {
    // No name means a new customer, as the id is then undefined; a name that the shop lacks ends
    // the same way.
    const page = new CustomerEditStore(name ? this.shop.customers[name] : undefined);
    await page.loadCustDetails();
    return page;
  }

  async openGoods(name: string) {
    const page = new GoodsEditStore({ goodsId: this.shop.goods[name], type: 'edit' });
    await page.load();
    return page;
  }

  async newGoods(name: string, price: number) {
    const page = new GoodsEditStore({});
    // Loading comes first, so that it can't overwrite the name and price set after it. Nothing is
    // saved yet.
    await page.load();
    page.setProperty('name', name);
    page.setProperty('stdprice1', price);
    return page;
  }

  // --- What the device knows by itself

  async copy(): Promise<Copy> {
    // Asks the device's own database, not the server, so it shows what has reached the device so
    // far, even without a line.
    const read = (sql: string): Promise<{ name: string; num: number }[]> =>
      DbSvc.getInstance().query(sql, []);
    const [goods, customers] = await Promise.all([
      read('SELECT name, stdprice1 AS num FROM spu WHERE flag = 1'),
      read('SELECT userName AS name, discount AS num FROM customer WHERE flag = 1'),
    ]);
    // Number turns numeric text into figures and null into 0. Of two rows with one name the later
    // one stays.
    const byName = (rows: typeof goods) =>
      Object.fromEntries(rows.map(({ name, num }) => [name, Number(num)]));
    return { goods: byName(goods), customers: byName(customers) };
  }

  async salesToday() {
    await stores.homeFigures.load();
    return stores.homeFigures.figures.salesDiary.salesMoney;
  }
}
