import '../../core/saving/watchChanges';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { publicGatewayKey } from '../../../server/core/people/gatewayKey';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import { AppConfig } from '../../core/AppConfig';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { UploadSvc } from '../../net/UploadSvc';
import { ElectronDetailStore } from './ElectronDetailStore';
import { ElectronSuppStore } from './ElectronSuppStore';
import { ETicketEditStore } from './ETicketEditStore';
import { ETicketStore } from './ETicketStore';
import { PhotosDetailStore } from './PhotosDetailStore';
import { PhotoTicketStore } from './PhotoTicketStore';
import { PurRankStore } from './PurRankStore';
import { ReceiptListStore } from './ReceiptListStore';
import { ReceiptSuppSvc } from './ReceiptSuppSvc';
import { receiptTitle } from './receiptTitle';
import { storageParam } from './storageParam';
import { TicketApiSvc } from './TicketApiSvc';
import type { TicketSupplier } from './TicketSupplier';

let supplier: TicketSupplier;

beforeAll(async () => {
  AppConfig.gatewayKey = publicGatewayKey();
  await openTestShop();
  [supplier] = ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows;
});
beforeEach(() => {
  vi.restoreAllMocks();
  let count = 0;
  const upload = async () => {
    count += 1;
    return `photo-${count}`;
  };
  vi.spyOn(UploadSvc, 'uploadPicture').mockImplementation(upload);
  vi.spyOn(UploadSvc, 'uploadFile').mockImplementation(upload);
});

const album = () => ask('vx-rofa-ticketAlbum-list', {}).total as number;
const ticketOf = (id: number) => ask('vx-rofa-ticketAlbum-getById', { id });

test.each([
  ['nothing', {}, '', { ignoreTicketAlbum: 1 }],
  ['half a range and blanks', { start: '2026-01-01' }, ' ', { ignoreTicketAlbum: 1 }],
  [
    'everything',
    { start: '2026-01-01', end: '2026-02-01', doneFlag: 0 },
    '锦绣',
    {
      prodateGte: '2026-01-01',
      prodateLte: '2026-02-01',
      searchKey: '锦绣',
      doneFlag: 0,
      ignoreTicketAlbum: 1,
    },
  ],
])('the lists for getting goods ask for receipts, filtered by %s', (_case, filter, text, form) => {
  const store = new ReceiptListStore();
  store.setFilter(filter);
  store.setSearchToken(text);
  expect(store.formData()).toEqual(form);
});

test('tickets stand by day, and their search and state narrow them', async () => {
  const store = new ETicketStore();
  await store.reload();
  const days = store.sections.map(({ key }) => key);
  expect(days).toEqual([...new Set(days)].sort().reverse());
  expect(store.sections.flatMap(({ data }) => data)).toHaveLength(store.rowsByKey.size);
  const since = days[1];
  store.setFilter({ start: since });
  await store.reload();
  expect(store.sections.map(({ key }) => key)).toEqual(days.slice(0, 2));
  store.setFilter({});
  store.setSearchToken('换季');
  await store.reload();
  expect(store.dataSource.map(({ isPhoto, rem }) => [isPhoto, rem])).toEqual([[1, '换季补货']]);
  await store.countOpen();
  expect(store.openCount).toBeGreaterThan(0);
});

test('totals are offered only for the photo on screen', async () => {
  const store = new ETicketEditStore();
  const answers: ((data: object) => void)[] = [];
  vi.spyOn(TicketApiSvc, 'parseTicketLite').mockImplementation(
    () => new Promise((resolve) => answers.push((data) => resolve({ data } as never))),
  );
  await store.onImageChange('a.jpg');
  const first = store.parseTicket();
  await store.onImageChange('b.jpg');
  const second = store.parseTicket();
  answers[0]({ totalNum: 5 });
  answers[1]({ totalNum: 0, totalMoney: 90 });
  expect([await first, await second]).toEqual([undefined, { totalNum: 0, totalMoney: 90 }]);
  store.update('purchaseNumber', ' 7 ');
  store.takeOver({ totalNum: 0, totalMoney: 90 });
  expect([store.purchaseNumber, store.purchaseMoney]).toEqual([' 7 ', '90']);
  const third = store.parseTicket();
  store.close();
  answers[2]({ totalNum: 5 });
  expect(await third).toBeUndefined();
});

test('a photo that can’t be stored leaves the former one', async () => {
  const store = new ETicketEditStore();
  await store.onImageChange('a.jpg');
  vi.spyOn(UploadSvc, 'uploadPicture').mockResolvedValue('');
  await expect(store.onImageChange('b.jpg')).rejects.toThrow('upload failed');
  expect(store.docId).toBe('photo-1');
});

test('a ticket whose answer got lost is changed and saved again: it is one', async () => {
  const before = album();
  const store = new ETicketEditStore();
  await store.onImageChange('a.jpg');
  store.setSupplier(supplier);
  store.update('purchaseNumber', ' 12 ');
  const { fetchSaveReceipt } = TicketApiSvc;
  vi.spyOn(TicketApiSvc, 'fetchSaveReceipt').mockImplementationOnce(async (form) => {
    await fetchSaveReceipt(form);
    throw new Error('Network Error');
  });
  const renewed: number[] = [];
  const renew = () => renewed.push(album() - before);
  EventBus.on(EventTypes.ELECTRONIC_TICKET_SAVED, renew);
  await expect(store.fetchSaveReceipt()).rejects.toThrow();
  // Who gives up here finds the ticket in the list, and doesn't enter it again.
  expect([renewed, store.hasChanges]).toEqual([[1], true]);
  EventBus.off(EventTypes.ELECTRONIC_TICKET_SAVED, renew);
  // Nothing has come in by writing a paper down.
  const [{ id }] = ask('vx-rofa-ticketAlbum-list', { searchToken: '' }).rows;
  expect(ticketOf(id).flag).toBe(1);
  store.setStored(true);
  store.setRemark('second');
  await store.fetchSaveReceipt();
  expect([album() - before, store.hasChanges]).toEqual([1, false]);
  expect(ticketOf(id)).toMatchObject({ totalNum: 12, flag: 2, suppId: supplier.id });
});

test('a saved ticket gets new pictures, order and state, and keeps its totals', async () => {
  const { id } = ask('vx-rofa-ticketAlbum-list', { searchToken: '换季' }).rows[0];
  const former = ticketOf(id);
  const store = new PhotoTicketStore(id);
  expect([store.isReady, store.hasChanges]).toEqual([false, false]);
  await store.load();
  expect([store.flag, store.supp?.id, store.hasChanges]).toEqual([true, former.suppId, false]);
  const { pictures } = store;
  pictures.setOrder(pictures.photos.slice().reverse());
  expect(store.hasChanges).toBe(true);
  pictures.selectedImagesChanged([...pictures.photos, 'c.jpg']);
  await vi.waitFor(() => expect(pictures.isReady).toBe(true));
  store.setStored(false);
  const { fetchSaveReceipt } = TicketApiSvc;
  vi.spyOn(TicketApiSvc, 'fetchSaveReceipt').mockImplementationOnce(async (form) => {
    await fetchSaveReceipt(form);
    throw new Error('Network Error');
  });
  await expect(store.save()).rejects.toThrow();
  store.setRemark('换季补货，已核对');
  await store.save();
  expect(store.hasChanges).toBe(false);
  const { docId, flag, rem, totalNum, totalMoney } = ticketOf(id);
  const order = [...former.docId.split(',').reverse(), 'photo-1'].join();
  expect([docId, flag, rem]).toEqual([order, 1, '换季补货，已核对']);
  expect([totalNum, totalMoney]).toEqual([former.totalNum, former.totalMoney]);
});

test('what was written down wrongly of a ticket is corrected, and a ticket too many is deleted', async () => {
  const before = album();
  const { docId } = ask('vx-rofa-ticketAlbum-list', { searchToken: '换季' }).rows[0];
  const form = { docId, suppId: supplier.id, totalNum: 12, totalMoney: 90, hashKey: 'misread' };
  const { val: id } = ask('vx-rofa-ticketAlbum-save', form);
  const store = new PhotoTicketStore(id);
  await store.load();
  expect([store.purchaseNumber, store.purchaseMoney]).toEqual(['12', '90']);
  store.update('purchaseNumber', '21');
  store.update('purchaseMoney', '99.5');
  expect(store.hasChanges).toBe(true);
  await store.save();
  expect(ticketOf(id)).toMatchObject({ totalNum: 21, totalMoney: 99.5 });

  const page = new PhotosDetailStore(id);
  await page.load();
  ask('vx-rofa-ticketAlbum-save', { id, rem: '已核对', hashKey: 'meanwhile' });
  await expect(page.remove(page.seen)).rejects.toThrow();
  expect(page.receiptDetails?.rem).toBe('已核对');
  await page.remove(page.seen);
  expect(album()).toBe(before);
  expect(() => ticketOf(id)).toThrow('不存在');
});

test('who isn’t told the supplier of a ticket doesn’t take him away', async () => {
  const { id, suppId } = ask('vx-rofa-ticketAlbum-list', { searchToken: '吊牌' }).rows[0];
  const { fetchReceiptDetail } = TicketApiSvc;
  vi.spyOn(TicketApiSvc, 'fetchReceiptDetail').mockImplementation(async (params) => {
    const reply = await fetchReceiptDetail(params);
    return { ...reply, data: { ...reply.data, suppId: undefined } };
  });
  const store = new PhotoTicketStore(id);
  await store.load();
  store.setRemark('吊牌已到');
  await store.save();
  expect(ticketOf(id)).toMatchObject({ rem: '吊牌已到', suppId });
});

test('a receipt shows its goods by colour and size, its figures, and where its parcel is', async () => {
  const rows = ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1 }).rows as {
    billId: number;
    parcelFlag: number;
    type: string;
  }[];
  const [guarded, open] = rows.filter(({ parcelFlag }) => parcelFlag);
  const store = new ElectronDetailStore({ billId: guarded.billId, showTraceInfo: true });
  await store.electronDetails();
  const [goods] = store.goodsList;
  expect([goods.num, goods.sizes, goods.tableData]).toEqual([5, ['S', 'M'], [['黑', '6', '-1']]]);
  expect(store.verifiedTexts).toHaveLength(1);
  expect(store.sellList.map(({ value }) => value).slice(0, 3)).toEqual(['6', '¥528.00', '1']);
  expect([store.hasTrace, store.showTraceDetailBtn]).toEqual([false, true]);
  await store.electronDetails('13800000001');
  expect([store.hasTrace, store.showTraceDetailBtn]).toEqual([true, false]);
  // A receipt that is loaded again keeps what the number has told.
  await store.electronDetails();
  expect(store.hasTrace).toBe(true);
  const other = new ElectronDetailStore({ billId: open.billId, showTraceInfo: true });
  await other.electronDetails();
  expect(other.traceInfo.traces?.[0].acceptStation).toContain('杭州');
});

test('a carrier who doesn’t answer hides no goods, but who looks for the parcel is told', async () => {
  const [{ billId }] = ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1 }).rows;
  const failure = new Error('carrier');
  vi.spyOn(TicketApiSvc, 'fetchTraceInfo').mockImplementation(() => Promise.reject(failure));
  const store = new ElectronDetailStore({ billId, showTraceInfo: true });
  await store.electronDetails();
  expect([store.goodsList.length, store.hasTrace]).toEqual([1, false]);
  await expect(store.electronDetails('13800000001')).rejects.toThrow('carrier');
});

test.each([
  ['1', 'sale_bill_detail'],
  ['2', 'saleOrderDetail'],
  ['3', 'deliveryBillDetail'],
  [2, 'ticketDetail'],
  [undefined, 'ticketDetail'],
])('a receipt of type %j is titled %s', (type, title) => {
  expect(receiptTitle(type)).toBe(title);
});

test('the page that stores goods learns which receipt it is', () => {
  const main = { billId: 5, epid: 3 };
  expect(storageParam({ params: { sn: 'a', from: '', type: '' }, main })).toEqual({
    sn: 'a',
    epid: 3,
    billid: 5,
    from: 'serviceAccount',
  });
  expect(storageParam({ params: { from: 'list', type: '1' }, main })).toMatchObject({
    from: 'list',
    type: '1',
  });
});

test('suppliers are ticked and subscribed to, bound, and left again', async () => {
  const guide = new ElectronSuppStore('all');
  await guide.reload();
  const offered = guide.dataSource.filter(({ flag }) => !flag);
  for (const one of [...offered, offered[0]]) guide.toggle(one);
  expect(guide.chosen).toEqual([offered[1].id]);
  await guide.subscribe();
  expect(guide.chosen).toEqual([]);
  const own = new ElectronSuppStore('subscribed');
  const names = async () => {
    await own.reload();
    return own.dataSource.map(({ id, suppId }) => [id, suppId]);
  };
  expect(await names()).toContainEqual([offered[1].id, 0]);
  await own.bindLocal(offered[1].id, supplier.id);
  expect(await names()).toContainEqual([offered[1].id, supplier.id]);
  const { cancel } = ReceiptSuppSvc;
  vi.spyOn(ReceiptSuppSvc, 'cancel').mockImplementationOnce(async (form) => {
    await cancel(form);
    throw new Error('Network Error');
  });
  await expect(own.cancel(offered[1].id)).rejects.toThrow();
  await own.subscribe([offered[1].id]);
  await own.cancel(offered[1].id);
  expect((await names()).map(([id]) => id)).not.toContain(offered[1].id);
});

test('the pie shows the largest suppliers by each measure, and the rest as one', async () => {
  const store = new PurRankStore();
  store.setDays(90);
  await store.load();
  const total = (key: 'totalNum' | 'totalMoney') =>
    store.rows.reduce((sum, { [key]: value = 0 }) => sum + value, 0);
  const drawn = () => store.pieData.reduce((sum, { value }) => sum + value, 0);
  expect(store.rows.length).toBeGreaterThan(7);
  expect([store.pieData.length, drawn()]).toEqual([7, total('totalNum')]);
  store.changePieData();
  expect(drawn()).toBeCloseTo(total('totalMoney'));
  store.setOrder('salesNum');
  await store.load();
  const sold = store.rows.map(({ salesNum }) => salesNum);
  expect(sold).toEqual([...sold].sort((a, b) => b - a));
  // Another tap on the same column turns the order, one on the same days changes nothing.
  store.setOrder('salesNum', true);
  store.setDays(90);
  expect(store.ranked.map(({ salesNum }) => salesNum)).toEqual([...sold].reverse());
});

test('all receipts are confirmed at once, as often as it is asked', async () => {
  const store = new ReceiptListStore();
  store.setFilter({ doneFlag: 0 });
  await store.reload();
  expect(store.total).toBeGreaterThan(0);
  await store.batchConfirm();
  await store.batchConfirm();
  await store.reload();
  expect(store.total).toBe(0);
});

test('who may not see what goods cost reads no amount on a receipt', async () => {
  const [{ billId }] = ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1 }).rows;
  await openTestShopAs('13800000009');
  const store = new ElectronDetailStore({ billId });
  await store.electronDetails();
  const figures = [...store.sellList, ...store.payList, ...store.accountDetail];
  expect(figures.map(({ value }) => value)).toEqual(['6', '***', '1', '***', '***', '***']);
});
