// @vitest-environment jsdom
import '../../core/saving/watchChanges';
import { act, cleanup } from '@testing-library/react';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { findFile } from '../../../server/core/documents/files';
import { readWorkbook } from '../../../server/core/documents/readWorkbook';
import { seededRandom } from '../../../server/core/random';
import { total } from '../../../server/core/records/ledger';
import { records, update } from '../../../server/core/records/record';
import { logIn } from '../../../server/testShop';
import { BillType } from '../../bill/BillType';
import { BillApiSvc } from '../../bill/editor/BillApiSvc';
import { GoodsAddStore } from '../../bill/goodsPicker/GoodsAddStore';
import type { PickerEditorStore } from '../../bill/goodsPicker/PickerEditorStore';
import { mayEditPrice, seesPrice } from '../../bill/grid/goodsPrice';
import { TransfersHistoryStore } from '../../bill/history/transfers/TransfersHistoryStore';
import { TransfersTypes } from '../../bill/history/transfers/TransfersTypes';
import { stockWarnings } from '../../bill/sale/screen/lineMarks';
import { readStock } from '../../bill/sale/screen/missingStock';
import {
  BoxCheckStatus,
  ScanAndCheckGoodsStore,
} from '../../bill/scanCheck/ScanAndCheckGoodsStore';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { asSeen } from '../../core/saving/asSeen';
import { newHashKey } from '../../core/saving/newHashKey';
import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { scannedGoods } from '../../devices/scannedGoods';
import { GoodsApi } from '../../goods/GoodsApi';
import { renderPages } from '../../navigation/renderPages';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { netStatus } from '../../platform/netStatus';
import { sounds } from '../../platform/sounds';
import { ApplyGoodsEditStore } from '../requisition/ApplyGoodsEditStore';
import { ApplyGoodsSummaryStore } from '../requisition/ApplyGoodsSummaryStore';
import { ApplyGoodsTransferStore } from '../requisition/ApplyGoodsTransferStore';
import { askBillApi } from '../requisition/askBillApi';
import { toCopy, toEdit } from './editShopBill';
import { TransfersBillEditor } from './TransfersBillEditor';
import { TransfersDetailsStore } from './TransfersDetailsStore';
import { type TransfersEditorParams, TransfersEditorSession } from './TransfersEditorSession';
import { TransfersEditorStore } from './TransfersEditorStore';
import { transferRow } from './TransfersTabScreen';

// The swipes ask for it as soon as they are imported.
vi.hoisted(() => {
  window.matchMedia = () => ({ matches: false, addEventListener: () => undefined }) as never;
});

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView };
});

const OTHER_UNIT = { id: '', unitId: 2, shopId: 21, userId: 201, isBoss: true, origin: '' };

const lost = () => new KZError(NetErrorType.TimeOut, 'time-out');

let store: TransfersEditorStore;
let goods: GoodsItem[];
let there: ReturnType<typeof logIn>;
let otherShop: { id: number; name: string };
let editors: TransfersEditorSession[] = [];

vi.spyOn(sounds, 'play').mockResolvedValue();
const alert = vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);

async function answer(text: string) {
  await vi.waitFor(() => expect(alert).toHaveBeenCalled());
  const [, , buttons] = alert.mock.calls.at(-1) ?? [];
  alert.mockClear();
  buttons?.find((button) => button.text === text)?.onPress?.();
}

async function open(params?: TransfersEditorParams) {
  const route = { key: `editor${editors.length}`, name: 'TransfersBillEditor', params };
  const navigation = {
    isFocused: () => true,
    getState: () => ({ routes: [route], index: 0, key: 'stack' }),
    getId: () => undefined,
    getParent: () => undefined,
    addListener: () => () => undefined,
    navigate: () => undefined,
    push: () => undefined,
    goBack: () => undefined,
  };
  const editor = new TransfersEditorSession(navigation as never, route as never);
  editors.push(editor);
  await editor.open();
  await vi.waitFor(() => expect(editor.isReady).toBe(true), 5000);
  return editor;
}

beforeAll(async () => {
  await openTestShop();
  const { shopId, unitId } = stores.commonStore;
  store = new TransfersEditorStore();
  stores.transfersEditorStore = store;
  const all = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 200, getBarcode: true });
  goods = [...new Map(all.map((item) => [item.spuID, item])).values()].slice(0, 3);
  otherShop = { id: shopId === 12 ? 11 : 12, name: 'other' };
  there = logIn();
  there.ask('vx-mdm-rofa-change-unit', { unitId, shopId: otherShop.id });
});

beforeEach(() => {
  alert.mockClear();
});

afterEach(() => {
  for (const editor of editors) editor.close();
  editors = [];
});

const skuOf = ({ spuID, colorID, sizeID }: GoodsItem) => ({
  tenantSpuId: spuID,
  colorId: colorID,
  sizeId: sizeID,
});
const stockIn = (shop: number, { spuID, colorID, sizeID }: GoodsItem) =>
  total('stock', shop, spuID, colorID, sizeID);
/** Here and there. */
const stocks = (item: GoodsItem) => [
  stockIn(stores.commonStore.shopId, item),
  stockIn(otherShop.id, item),
];
const sent = (): { id: number }[] => ask('vx-inv-move-bill-list', { inOutType: 1 }).rows;
const detail = (id: number) => ask('vx-inv-move-out-bill-getBeanById', { id });

test('a transfer whose answer is lost is saved once, then changed, received and copied', async () => {
  const [item, more] = goods;
  const [here, away] = stocks(item);
  const count = sent().length;
  const editor = await open();
  store.setShop(otherShop);
  await store.addDetailItem(item, 5);
  const { saveTransfersBill } = BillApiSvc;
  const save = vi.spyOn(BillApiSvc, 'saveTransfersBill').mockImplementationOnce(async (form) => {
    await saveTransfersBill(form);
    throw lost();
  });
  const saving = editor.confirmBill();
  await answer('再次确认');
  await saving;
  save.mockRestore();
  expect(sent()).toHaveLength(count + 1);
  expect(stocks(item)).toEqual([here - 5, away]);
  expect([store.totalNum, store.shop]).toEqual([0, undefined]);
  editors.pop()?.close();

  const [{ id }] = sent();
  const bill = detail(id);
  const data = toEdit(bill, bill.billDetails, {
    otherShop,
    ownerId: bill.deliver,
    proDate: bill.bizDate,
  });
  const changing = await open({ type: 'edit', data: data as never });
  expect([store.totalNum, store.shop?.id]).toEqual([5, otherShop.id]);
  await store.addDetailItem(more, 2);
  const [moreHere] = stocks(more);
  const change = vi.spyOn(BillApiSvc, 'saveTransfersBill');
  await changing.confirmBill();
  // A server that replaces records loses nothing.
  const { vxCaption, billDetails, ...head } = bill;
  const [{ vxCaption: _caption, ...line }] = billDetails;
  const { ver, createdDate, createdBy, flag, billNo } = head;
  const form = { ver, createdDate, createdBy, flag, billNo, billDetails: [{}, line] };
  expect(change.mock.lastCall?.[0]).toMatchObject({ jsonParam: form });
  expect(detail(id)).toMatchObject({ totalNum: 7, billNo: bill.billNo });
  expect([stocks(item)[0], stocks(more)[0]]).toEqual([here - 5, moreHere - 2]);
  editors.pop()?.close();

  there.ask('vx-inv-move-in-bill-receive', { id });
  expect(stocks(item)).toEqual([here - 5, away + 5]);

  const copying = await open({ type: 'add', data: toCopy(detail(id).billDetails) as never });
  expect([store.totalNum, store.shop]).toEqual([7, undefined]);
  store.setShop(otherShop);
  await copying.confirmBill();
  expect(sent()).toHaveLength(count + 2);
  expect(stocks(item)).toEqual([here - 10, away + 5]);
});

test('a transfer that was changed after its answer got lost says what was, and has no payment', async () => {
  const editor = await open();
  store.setShop(otherShop);
  await store.addDetailItem(goods[0], 5);
  const { saveTransfersBill } = BillApiSvc;
  const save = vi.spyOn(BillApiSvc, 'saveTransfersBill').mockImplementationOnce(async (form) => {
    await saveTransfersBill(form);
    throw lost();
  });
  const saving = editor.confirmBill();
  await answer('取消');
  await saving;
  save.mockRestore();
  await store.addDetailItem(goods[0], 1);
  store.setStaffs([{ id: 102, name: '陈静' } as never]);
  const again = editor.confirmBill();
  await vi.waitFor(() => expect(alert).toHaveBeenCalled());
  expect(alert.mock.lastCall?.[1]).toContain('之后您修改了：货品、经办人。');
  await answer('更新单据');
  await again;
  expect(detail(sent()[0].id).totalNum).toBe(6);
});

test('whoever may not know what goods cost sends no costs back, though a server told them', async () => {
  await setParameters({ movesumprice: '0' });
  const line = { ...skuOf(goods[0]), commitNum: 2, price: 30 };
  const { val } = ask('vx-rofa-saveTransfersBill', {
    otherShopId: otherShop.id,
    billDetails: [line],
  });
  const bill = detail(val);
  expect(bill.billDetails[0]).toMatchObject({ price: 30, money: 60 });
  const particulars = { otherShop, ownerId: bill.deliver, proDate: bill.bizDate };
  const rights = vi
    .spyOn(stores.commonStore, 'hasGeneralPermission')
    .mockImplementation((general) => general !== Generals.purprice);
  const data = toEdit(bill, bill.billDetails, particulars);
  const editor = await open({ type: 'edit', data: data as never });
  const save = vi.spyOn(BillApiSvc, 'saveTransfersBill');
  await editor.confirmBill();
  const form = save.mock.lastCall?.[0];
  save.mockRestore();
  rights.mockRestore();
  expect(form).toMatchObject({
    jsonParam: { billNo: bill.billNo, billDetails: [{ commitNum: 2 }] },
  });
  expect(JSON.stringify(form)).not.toMatch(/price|money/i);
});

test('goods that are ticked beside the transfer go with it', async () => {
  const [item] = goods;
  const [here, away] = stocks(item);
  const editor = await open();
  store.setShop(otherShop);
  store.stashDetailItem(item);
  await editor.confirmBill();
  expect(stocks(item)).toEqual([here - 1, away]);
});

test('a transfer says what the shop has of goods of which it takes more, and who asks for them hears nothing', async () => {
  const item = goods.find((one) => stocks(one)[0] > 0) as GoodsItem;
  const [here] = stocks(item);
  await open();
  await store.addDetailItem(item, here + 1);
  const warnings = () => stockWarnings(store, store.detailItems);
  await vi.waitFor(() => expect(warnings()).toEqual([{ warning: `库存 ${here}` }]));
  const request = new ApplyGoodsEditStore();
  await request.addDetailItem(item, here + 1);
  await readStock(request);
  expect(stockWarnings(request, request.detailItems)).toEqual([]);
});

test('the shops on offer are those for the bill that opens, not for the one before', async () => {
  const asked: boolean[] = [];
  const otherShops = vi.spyOn(store, 'otherShops').mockImplementation(async () => {
    asked.push(store.isChainTransfer);
    return [];
  });
  store.setKind({});
  const pages = await renderPages({ Home: null, TransfersBillEditor });
  act(() => pages.navigate('TransfersBillEditor', { isChainTransfer: true }));
  await vi.waitFor(() => expect(asked).toEqual([true]), 5000);
  cleanup();
  otherShops.mockRestore();
});

const askFor = (nums: number[]): number =>
  there.ask('vx-inv-askBill-saveBill', {
    targetShopId: stores.commonStore.shopId,
    billDetails: nums.map((num, index) => ({ ...skuOf(goods[index]), num })),
  }).val;

test('one requisition is answered once though the answer is lost, and is over', async () => {
  const id = askFor([4, 3]);
  const before = stocks(goods[0])[0];
  const { data } = await askBillApi.loadApplyGoodsDetails({ jsonParam: { id } });
  const answering = new ApplyGoodsTransferStore(data);
  await answering.loadInv();
  const [item] = goods;
  expect(answering.sections.find((one) => one.tenantSpuId === item.spuID)?.totalInv).toBe(before);
  for (const { tenantSpuId } of answering.sections) answering.onLongValueChange(tenantSpuId, 0);
  answering.onValueChangeTo(item.spuID, 3, item.sizeID);
  const { applyGoodsToMove } = askBillApi;
  const send = vi.spyOn(askBillApi, 'applyGoodsToMove').mockImplementationOnce(async (form) => {
    await applyGoodsToMove(form);
    throw lost();
  });
  await expect(answering.commit()).rejects.toThrow();
  await answering.commit();
  send.mockRestore();
  expect(stocks(item)[0]).toBe(before - 3);
  expect(ask('vx-inv-askBill-getBillDetail', { id })).toMatchObject({ doneFlag: 3, deliverNum: 3 });
});

test('goods that nobody saw aren’t taken in: the new numbers come first', async () => {
  const [item] = goods;
  const { shopId } = stores.commonStore;
  const send = (commitNum: number, saved?: object) =>
    there.ask('vx-rofa-saveTransfersBill', {
      ...saved,
      otherShopId: shopId,
      billDetails: [{ ...skuOf(item), commitNum }],
    });
  const saved = send(1);
  const details = new TransfersDetailsStore(saved.val, TransfersTypes.IN);
  await details.syncDetail();
  const before = stocks(item)[0];
  send(9, { id: saved.val, ver: saved.ver });
  const list = new TransfersHistoryStore(TransfersTypes.IN);
  const receive = () =>
    asSeen(
      () => list.transfersIn(details.seen),
      () => details.renew(),
    );
  await expect(receive()).rejects.toThrow(/1 → 9/);
  expect([stocks(item)[0], details.transfersNum]).toEqual([before, 9]);
  await receive();
  expect(stocks(item)[0]).toBe(before + 9);
});

test('where four pieces went and three came, the bill says so in both shops, in lists and on paper', async () => {
  const [item] = goods;
  const [here, away] = stocks(item);
  const { val: id } = there.ask('vx-rofa-saveTransfersBill', {
    otherShopId: stores.commonStore.shopId,
    billDetails: [{ ...skuOf(item), commitNum: 4 }],
  });
  const { ver, billDetails } = detail(id);
  const [{ barcode }] = billDetails;
  const counted = { billId: id, billType: 'transfers', barcode, scanNum: 3 };
  ask('vx-dres-saveVerifyGoods', { list: [counted] });
  const list = new TransfersHistoryStore(TransfersTypes.IN);
  await list.transfersIn({ id, ver }, true);
  // What is missing is still the sender's.
  expect(stocks(item)).toEqual([here + 3, away - 3]);

  await list.reload();
  const row = list.dataSource.find(({ key }) => key === String(id));
  const said = '发出 4，实收 3';
  expect(row && transferRow(row).figures[0]).toBe(said);
  for (const type of [TransfersTypes.IN, TransfersTypes.OUT]) {
    const details = new TransfersDetailsStore(id, type);
    await details.syncDetail();
    expect(details.groups[0]).toContainEqual(['transferNumber', said]);
  }
  const { content } = there.ask('vx-printer-transfersPrint', { id, printerType: 100 });
  expect(content).toMatch(/发出: 4[\s\S]*实收: 3/);
});

async function answerAlone(id: number) {
  const { data } = await askBillApi.loadApplyGoodsDetails({ jsonParam: { id } });
  const answering = new ApplyGoodsTransferStore(data);
  answering.onLongValueChange(goods[0].spuID, 1);
  return answering;
}

async function answerTogether(id: number) {
  const { data } = await askBillApi.loadApplyGoodsSummary({ jsonParam: { askBillIds: [id] } });
  const answering = new ApplyGoodsSummaryStore(data);
  answering.onSummaryLongValueChange(1, undefined, goods[0].spuID);
  return answering;
}

test.each([answerAlone, answerTogether])(
  'who sends all that was asked for sends all that is asked for now: %o',
  async (begin) => {
    const [item] = goods;
    const id = askFor([3]);
    const answering = await begin(id);
    there.ask('vx-inv-askBill-saveBill', {
      id,
      targetShopId: stores.commonStore.shopId,
      billDetails: [{ ...skuOf(item), num: 1 }],
    });
    const before = stocks(item)[0];
    await expect(answering.commit()).rejects.toThrow(/3 → 1/);
    expect(stocks(item)[0]).toBe(before);
    await answering.commit();
    expect(stocks(item)[0]).toBe(before - 1);
  },
);

test('what somebody else answers meanwhile is left out, and the other requisitions are answered', async () => {
  const [first, second] = goods;
  const ids = [askFor([2]), askFor([1, 3])];
  const { data } = await askBillApi.loadApplyGoodsSummary({ jsonParam: { askBillIds: ids } });
  const summary = new ApplyGoodsSummaryStore(data);
  for (const { spuID } of [first, second]) summary.onSummaryLongValueChange(1, undefined, spuID);
  await (await answerTogether(ids[0])).commit();
  await expect(summary.commit()).rejects.toThrow(/3 → 1/);
  expect(await summary.commit()).toEqual({ totalNum: 4 });
});

test('of requisitions that are answered together what is owed stays open', async () => {
  const ids = [askFor([4]), askFor([2, 1])];
  const summed = await askBillApi.loadApplyGoodsSummary({ jsonParam: { askBillIds: ids } });
  const summary = new ApplyGoodsSummaryStore(summed.data);
  const [item] = goods;
  const before = stocks(item);
  const section = () => summary.sections.find(({ spuId }) => spuId === item.spuID);
  expect(section()?.skus[0]).toMatchObject({
    currentShopInv: before[0],
    shops: [{ asked: 6, stock: before[1] }],
  });
  summary.onSummaryLongValueChange(1, undefined, item.spuID);
  expect(summary.totalNum).toBe(6);
  summary.onSummaryValueChange(-1, section()?.skus[0].shops[0].key);
  expect(await summary.commit()).toEqual({ totalNum: 5 });
  expect(stocks(item)[0]).toBe(before[0] - 5);
  expect(ids.map((id) => ask('vx-inv-askBill-getBillDetail', { id }).doneFlag)).toEqual([2, 1]);

  // Whoever goes on with it reads what is still to be sent, and not what was asked for once.
  const [, id] = ids;
  const { data } = await askBillApi.loadApplyGoodsDetails({ jsonParam: { id } });
  const left = new ApplyGoodsTransferStore(data).sections;
  const rest = await askBillApi.loadApplyGoodsSummary({ jsonParam: { askBillIds: [id] } });
  const { sections } = new ApplyGoodsSummaryStore(rest.data);
  expect(left.find(({ tenantSpuId }) => tenantSpuId === item.spuID)).toMatchObject({
    totalNum: 1,
    sizes: [{ asked: 1 }],
  });
  expect(sections.find(({ spuId }) => spuId === item.spuID)?.applyNum).toBe(1);
});

/** Three pieces each of two goods are on their way, and people count them. */
function deliver() {
  const billDetails = goods.slice(0, 2).map((item) => ({ ...skuOf(item), commitNum: 3 }));
  const { val: id } = there.ask('vx-rofa-saveTransfersBill', {
    otherShopId: stores.commonStore.shopId,
    billDetails,
  });
  const bill = detail(id);
  const details = bill.billDetails.map((line: { commitNum: number }) => ({
    ...line,
    num: line.commitNum,
  }));
  const count = () =>
    new ScanAndCheckGoodsStore({
      billId: id,
      billNo: bill.outBillNo,
      billType: BillType.TRANSFERS,
      details,
    });
  const [first, second]: string[] = details.map(({ barcode }: { barcode: string }) => barcode);
  return { count, first, second };
}

test('what was counted before is kept, also when it could not be read at first', async () => {
  const { count, first, second } = deliver();
  const counted = count();
  await counted.loadData();
  /** What was sent, counted and is missing, by its file. */
  const exported = async () => {
    const file = findFile(new URL(String(await counted.exportVerifyGoods())).pathname);
    const [, ...rows] = readWorkbook(file?.content);
    return rows.map((row) => row.slice(-3).join(' '));
  };
  expect(await exported()).toEqual(['3 0 -3', '3 0 -3']);
  vi.spyOn(GoodsApi, 'exportVerifyGoods').mockResolvedValueOnce({ data: {} } as never);
  await expect(counted.exportVerifyGoods()).rejects.toThrow('导出失败');
  counted.countCode(first);
  counted.countCode(first);
  counted.countCode(second);
  expect(counted.countCode('unknown')).toBe(false);
  expect(await counted.saveVerifyGoods()).toEqual({ status: true });
  expect(counted.hasChanges).toBe(false);

  const again = count();
  const read = vi.spyOn(GoodsApi, 'getVerifyGoods').mockRejectedValueOnce(lost());
  await expect(again.loadData()).rejects.toThrow();
  again.countCode(first);
  again.changeScanNum('2', { key: second });
  expect(await again.saveVerifyGoods()).toEqual({ status: true });
  read.mockRestore();
  const later = count();
  await later.loadData();
  expect([later.numOf(first), later.numOf(second), later.totalStock]).toEqual([3, 2, 6]);
  expect(await exported()).toEqual(['3 3 0', '3 2 -1']);
  later.setSelectTypeWithSearchToken(BoxCheckStatus.normal);
  expect(later.dataSource.map(({ barcode }) => barcode)).toEqual([first]);

  // Two people count at once; an answer that was lost counts nothing twice.
  const colleague = count();
  await colleague.loadData();
  colleague.countCode(second);
  await colleague.saveVerifyGoods();
  later.countCode(second);
  const { saveVerifyGoods } = GoodsApi;
  vi.spyOn(GoodsApi, 'saveVerifyGoods').mockImplementationOnce(async (form) => {
    await saveVerifyGoods(form);
    throw lost();
  });
  expect((await later.saveVerifyGoods()).status).toBe(false);
  expect(await later.saveVerifyGoods()).toEqual({ status: true });
  await colleague.loadData();
  expect([later.numOf(second), colleague.numOf(second)]).toEqual([4, 4]);
  colleague.changeScanNum('2', { key: second });
  await colleague.saveVerifyGoods();
  await later.loadData();
  expect(later.numOf(second)).toBe(2);

  // The page is loaded anew before the next save, once with and once without the former counts.
  later.countCode(first);
  await later.draft.open();
  later.draft.close(false);
  colleague.countCode(first);
  await colleague.saveVerifyGoods();
  const resumed = count();
  expect(await resumed.draft.open()).toBe(true);
  await resumed.loadData();
  expect([resumed.numOf(first), resumed.numOf(second)]).toEqual([5, 2]);
  // Its answer is lost, and the page is loaded once more: what has arrived isn't added to itself.
  vi.spyOn(GoodsApi, 'saveVerifyGoods').mockImplementationOnce(async (form) => {
    await saveVerifyGoods(form);
    throw lost();
  });
  expect((await resumed.saveVerifyGoods()).status).toBe(false);
  resumed.draft.close(false);
  const unsure = count();
  await unsure.draft.open();
  await unsure.loadData();
  expect([unsure.numOf(first), unsure.numOf(second)]).toEqual([5, 2]);
  unsure.draft.close(true);
  const early = count();
  early.countCode(second);
  await early.draft.open();
  early.draft.close(false);
  const last = count();
  await last.loadData();
  await last.draft.open();
  expect([last.numOf(first), last.numOf(second)]).toEqual([5, 3]);
  expect(await last.saveVerifyGoods()).toEqual({ status: true });
  last.draft.close(true);
  expect(await count().draft.open()).toBe(false);

  // A typed number is the whole count; what a colleague scans from then on counts along.
  await colleague.loadData();
  await last.draft.open();
  const readings = vi.spyOn(GoodsApi, 'getVerifyGoods');
  last.changeScanNum('2', { key: second });
  await readings.mock.results.at(-1)?.value;
  colleague.countCode(second);
  await colleague.saveVerifyGoods();
  last.draft.close(false);
  const reloaded = count();
  await reloaded.draft.open();
  expect(reloaded.numOf(second)).toBe(2);
  for (const store of [last, reloaded]) {
    await store.loadData();
    expect([store.numOf(first), store.numOf(second)]).toEqual([5, 3]);
  }
  reloaded.draft.close(true);
});

test('whoever saves at the same moment, or without an answer, loses no scan of the others', async () => {
  const { count, first, second } = deliver();
  const [one, other] = [count(), count()];
  const { saveVerifyGoods } = GoodsApi;
  const saving = vi.spyOn(GoodsApi, 'saveVerifyGoods');
  const scanAndSave = async (store: ScanAndCheckGoodsStore, code: string) => {
    store.countCode(code);
    expect(await store.saveVerifyGoods()).toEqual({ status: true });
  };
  const saved = async () => {
    const store = count();
    await store.loadData();
    return [store.numOf(first), store.numOf(second)];
  };

  // The other one saves after this one has read what there is.
  saving.mockImplementationOnce(async (form) => {
    await scanAndSave(other, first);
    return saveVerifyGoods(form);
  });
  await scanAndSave(one, first);
  expect(await saved()).toEqual([2, 0]);
  // Whoever takes the goods in at once is asked about the difference as it is now.
  expect(one.numOf(first)).toBe(2);

  for (const [hasArrived, isReloaded] of [
    [true, false],
    [false, false],
    [true, true],
    [false, true],
  ]) {
    const [, before] = await saved();
    let store = count();
    await store.loadData();
    await store.draft.open();
    saving.mockImplementationOnce(async (form) => {
      if (hasArrived) await saveVerifyGoods(form);
      throw lost();
    });
    store.countCode(second);
    expect((await store.saveVerifyGoods()).status).toBe(false);
    await scanAndSave(other, second);
    if (isReloaded) {
      store.draft.close(false);
      store = count();
      await Promise.all([store.loadData(), store.draft.open()]);
    }
    // He scans on before he tries again.
    await scanAndSave(store, second);
    expect(await saved()).toEqual([2, before + 3]);
    await Promise.all([store.loadData(), other.loadData()]);
    expect([store.numOf(second), other.numOf(second)]).toEqual([before + 3, before + 3]);
    store.draft.close(true);
  }

  // The application ends before the draft hears that its counts have arrived after all.
  const unheard = count();
  await unheard.draft.open();
  saving.mockImplementationOnce(async (form) => {
    await saveVerifyGoods(form);
    throw lost();
  });
  const [, before] = await saved();
  unheard.countCode(second);
  await unheard.saveVerifyGoods();
  unheard.draft.close(false);
  vi.spyOn(GoodsApi, 'getVerifyGoods').mockRejectedValueOnce(lost());
  unheard.countCode(second);
  expect((await unheard.saveVerifyGoods()).status).toBe(false);
  const next = count();
  await Promise.all([next.loadData(), next.draft.open()]);
  await scanAndSave(other, second);
  await scanAndSave(next, second);
  expect(await saved()).toEqual([2, before + 3]);
  next.draft.close(true);
  saving.mockRestore();
});

/** What becomes of a save that fails: whether the server has it, and whether the device was connected. */
const FATES = [
  { hasArrived: true, error: lost },
  { error: lost },
  { isConnected: false, error: () => new KZError(NetErrorType.NotInternet, 'offline') },
  { error: () => new KZError(NetErrorType.BusinessError, 'refused', { errorCode: -1 }) },
];

test('each scan counts once, whatever becomes of the saves of two people and of the page of one', async () => {
  const { saveVerifyGoods } = GoodsApi;
  const saving = vi.spyOn(GoodsApi, 'saveVerifyGoods');
  const connection = vi.spyOn(netStatus, 'isConnected').mockResolvedValue(true);
  for (let seed = 300; seed < 330; seed += 1) {
    const { chance, pick } = seededRandom(seed);
    const { count, first, second } = deliver();
    const scanned = { [first]: 0, [second]: 0 };
    const log: unknown[] = [{ seed }];
    let own = count();
    const colleague = count();
    const steps = {
      scan(store: ScanAndCheckGoodsStore) {
        const code = pick([first, second]);
        store.countCode(code);
        scanned[code] += 1;
      },
      async save(store: ScanAndCheckGoodsStore) {
        await store.saveVerifyGoods();
      },
      async fail(store: ScanAndCheckGoodsStore) {
        const { hasArrived, isConnected = true, error } = pick(FATES);
        connection.mockResolvedValue(isConnected);
        saving.mockImplementationOnce(async (form) => {
          if (hasArrived) await saveVerifyGoods(form);
          throw error();
        });
        await store.saveVerifyGoods();
        saving.mockReset().mockImplementation(saveVerifyGoods);
        connection.mockResolvedValue(true);
        log.push({ hasArrived, isConnected });
      },
      async reload() {
        own.draft.close(false);
        own = count();
        // Either may be there first.
        const readings = [() => own.loadData(), () => own.draft.open()];
        for (const read of chance(0.5) ? readings : readings.reverse()) await read();
      },
    };
    await own.draft.open();
    for (let step = 0; step < 12; step += 1) {
      const name = pick(Object.keys(steps)) as keyof typeof steps;
      const isOwn = chance(0.6);
      log.push([name, isOwn]);
      await steps[name](isOwn ? own : colleague);
    }
    for (const store of [own, colleague]) {
      while (store.hasChanges) await steps.save(store);
    }
    const stores = [count(), own, colleague];
    for (const store of stores) {
      await store.loadData();
      const counted = { [first]: store.numOf(first), [second]: store.numOf(second) };
      expect(counted, JSON.stringify(log)).toEqual(scanned);
    }
    own.draft.close(true);
  }
  saving.mockRestore();
  connection.mockRestore();
});

test.each([
  ['arrived', false],
  ['lost', false],
  ['arrived', true],
  ['lost', true],
])(
  'a server that knows no repetition takes counts once, too: %s, page loaded anew %s',
  async (fate, isReloaded) => {
    const { count, first } = deliver();
    const { saveVerifyGoods } = GoodsApi;
    const plainly: typeof saveVerifyGoods = (form) => {
      const { jsonParam } = form as { jsonParam: object[] };
      const rows = jsonParam.map((row) => ({ ...row, beforeNum: undefined }));
      return saveVerifyGoods({ hashKey: newHashKey(), jsonParam: rows });
    };
    const saving = vi.spyOn(GoodsApi, 'saveVerifyGoods').mockImplementation(plainly);
    let store = count();
    await Promise.all([store.loadData(), store.draft.open()]);
    store.countCode(first);
    await store.saveVerifyGoods();
    saving.mockImplementationOnce(async (form) => {
      if (fate === 'arrived') await plainly(form);
      throw lost();
    });
    store.countCode(first);
    expect((await store.saveVerifyGoods()).status).toBe(false);
    if (isReloaded) {
      store.draft.close(false);
      store = count();
      await Promise.all([store.loadData(), store.draft.open()]);
    }
    store.countCode(first);
    expect(await store.saveVerifyGoods()).toEqual({ status: true });
    store.draft.close(true);
    const next = count();
    await next.loadData();
    expect([store.numOf(first), next.numOf(first)]).toEqual([3, 3]);
    saving.mockRestore();
  },
);

test('after a demand the next bill of the same editor is a demand too: nothing leaves the shop', async () => {
  const [{ barcode }] = records('dres_style_detail', {}, OTHER_UNIT);
  const item = (await scannedGoods.find(barcode)) as GoodsItem;
  const editor = await open({ isMoveGoods: true });
  const before = stocks(item);
  const demands = () => ask('vx-inv-chain-move-ask-bill-list', { type: 1 }).total;
  const count = demands();
  const [partner] = await store.otherShops();
  expect(store.refusal()).toBe('请选择发货门店');
  for (const num of [2, 3]) {
    store.setShop(partner);
    await store.addDetailItem(item, num);
    await editor.confirmBill();
    await editor.billAgainHandler();
  }
  expect([demands(), stocks(item)]).toEqual([count + 2, before]);
});

test('a killed application offers the bill again, each kind on its own', async () => {
  const kinds = [{}, { isChainTransfer: true }, { isMoveGoods: true }];
  /** A start of the application has nothing but what the device kept. */
  const start = (kind: TransfersEditorParams) => {
    store = new TransfersEditorStore();
    stores.transfersEditorStore = store;
    return open(kind);
  };
  for (const [index, kind] of kinds.entries()) {
    await start(kind);
    store.setShop(otherShop);
    await store.addDetailItem(goods[index], index + 2);
    await store.cacheFormData();
    store.stopTimer();
  }
  editors = [];
  for (const [index, kind] of kinds.entries()) {
    await start(kind);
    expect([store.totalNum, store.shop]).toEqual([index + 2, otherShop]);
    editors.pop()?.close();
  }
});

test('neither what is asked for nor what leaves the business shows a price while it is picked', () => {
  const shown = (kind: TransfersEditorParams) => {
    store.setKind(kind);
    return seesPrice(store as PickerEditorStore, goods[0]);
  };
  expect([{}, { isChainTransfer: true }, { isMoveGoods: true }].map(shown)).toEqual([
    true,
    false,
    false,
  ]);
  expect(seesPrice(new ApplyGoodsEditStore() as PickerEditorStore, goods[0])).toBe(false);
});

test('who may see the price of a transfer, and not set it, is offered no other one', async () => {
  await setParameters({ movesumprice: '1', inv_move_price_view_by_price_auth: '1' });
  store.setKind({});
  const rights = vi.spyOn(stores.commonStore, 'hasPermission');
  const mayType = [
    () => true,
    (right: string) => right !== Features.transferOut.showAndEditTransferPrice,
  ];
  const offered = mayType.map((has) => {
    rights.mockImplementation(has);
    const bill = store as PickerEditorStore;
    return [seesPrice(bill, goods[0]), mayEditPrice(bill, goods[0])];
  });
  rights.mockRestore();
  await setParameters({ movesumprice: '0', inv_move_price_view_by_price_auth: '0' });
  expect(offered).toEqual([
    [true, true],
    [true, false],
  ]);
});

test('goods are counted by their barcode also when the bill names none', async () => {
  const [first, second, other] = goods;
  const details = [first, second].map((item) => ({ ...skuOf(item), num: 2 }));
  const store = new ScanAndCheckGoodsStore({
    billId: 1,
    billNo: 'T1',
    billType: BillType.TRANSFERS,
    details,
  });
  // Whoever counts nothing takes in what the bill says without a question.
  expect(store.differs).toBe(false);
  expect(store.countGoods(second)).toMatchObject(skuOf(second));
  expect(store.countGoods(other)).toBe(false);
  expect(store.differs).toBe(true);
  expect([store.totalInspection, store.numOf(second.key)]).toEqual([1, 1]);
  for (const { key } of [first, second]) store.changeScanNum('2', { key });
  expect(store.differs).toBe(false);
});

test('for a shop of another business, only goods that it has too are on offer', async () => {
  const [known, unknown] = goods;
  const { barcode } = unknown;
  const [style] = records('dres_style', {}, OTHER_UNIT);
  const [sku] = records('dres_style_detail', { tenantSpuId: style.id }, OTHER_UNIT);
  update('dres_style', style.id, { name: known.name }, OTHER_UNIT);
  update('dres_style_detail', sku.id, { barcode: known.barcode }, OTHER_UNIT);
  for (const { id } of records('dres_style_detail', { barcode }, OTHER_UNIT)) {
    update('dres_style_detail', id, { barcode: '' }, OTHER_UNIT);
  }
  const picker = new TransfersEditorStore();
  picker.setKind({ isChainTransfer: true });
  expect(picker.exchangedStyles).toBeUndefined();
  picker.setShop({ id: 21, name: 'other', unitId: 2 });
  await vi.waitFor(() => expect(picker.exchangedStyles).toContain(known.spuID));
  const offered = new GoodsAddStore(BillType.TRANSFERS, {}, picker as never);
  offered.searchText = unknown.code;
  await offered.reload();
  expect(offered.dataSource).toEqual([]);
  offered.searchText = known.code;
  await offered.reload();
  expect(offered.dataSource[0].tenantSpuId).toBe(known.spuID);
  picker.setShop();
  expect(picker.exchangedStyles).toBeUndefined();
});
