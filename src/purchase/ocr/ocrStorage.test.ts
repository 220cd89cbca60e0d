// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { insert, records, update } from '../../../server/core/records/record';
import { ask, openTestShop, openTestShopAs, setParameters } from '../../bill/testShop';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { times } from '../../core/numbers/DecimalMath';
import { Generals } from '../../core/rights/Generals';
import { stores } from '../../core/stores';
import { moneyText } from '../../core/texts/moneyText';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsQuery } from '../../db/GoodsQuery';
import { ProviderQuery } from '../../db/ProviderQuery';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { ScanStorageApi } from '../scan/ScanStorageApi';
import type { TicketRow } from '../ticket/TicketApiSvc';
import { mayNameSuppliers } from '../ticket/TicketSupplier';
import { OcrStorageStore, type OcrStyle } from './OcrStorageStore';

beforeAll(async () => {
  await openTestShop();
  await DbSyncSvc.execTasks(['sc_org_supp'], true);
});

let count = 0;

/** A photo on which the server found the code of a wholesaler's bill with several styles. */
function photograph() {
  const waiting = ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1, doneFlag: 0 }).rows;
  const bill = waiting.find(({ billId, sn, epid, type }: TicketRow) => {
    if (type !== '1') return false;
    return ask('vx-rofa-loadScanPreData', { sn, targetUnitId: epid, billId }).details.length > 1;
  });
  count += 1;
  const docId = `photo ${count}`;
  const nobody = { id: '', unitId: 0, shopId: 0, userId: 0, isBoss: false, origin: '' };
  insert('ticketPicture', { docId, billId: bill.billId }, nobody);
  return { docId, bill };
}

async function read(docId: string) {
  const store = new OcrStorageStore('sync', undefined, docId);
  await store.load();
  return store;
}

test('a photographed ticket goes into stock once its unread size is named', async () => {
  const { docId, bill } = photograph();
  const store = await read(docId);
  expect([store.totalNum, store.totalMoney]).toEqual([bill.totalNum, bill.totalMoney]);
  const [style] = store.styles;
  const unread = style.lines.find(({ size }) => !size) as OcrStyle['lines'][number];
  await expect(store.submit()).rejects.toThrow('请先选择颜色和尺码');
  expect(() => style.addNewSKU()).toThrow('请先选择颜色和尺码');
  style.choose(unread, 'size', { codeValue: 8, codeName: '均码', name: '均码' });
  const { commitOrcStorageData: commit } = ScanStorageApi;
  // Another server may answer with more of the bill, in words of its own.
  vi.spyOn(ScanStorageApi, 'commitOrcStorageData').mockImplementationOnce(async (form) => {
    const { data, ...reply } = await commit(form);
    return { ...reply, data: { ...data, payway: '', totalMoney: 0, customer: 7, change: 7 } };
  });
  const { val, payway, totalMoney, change } = await store.submit();
  expect([payway, totalMoney]).toEqual([`未付 ${moneyText(bill.totalMoney)}`, bill.totalMoney]);
  expect(change).toBeUndefined();
  const { main } = ask('vx-rofa-loadOrderDetail', { id: val });
  expect([main.totalNum, main.totalMoney]).toEqual([bill.totalNum, bill.totalMoney]);
  await expect(read(docId)).rejects.toMatchObject({ extErrorInfo: { data: { val } } });
});

test('two equal lines stay two, and codes that follow each other quickly find their own goods', async () => {
  const store = await read(photograph().docId);
  const [first, second] = store.styles;
  const copy = { ...first.lines[0] };
  first.lines.push(copy);
  first.changeLine(first.lines[0], { num: 40 });
  expect(first.lines.at(-1)?.num).toBe(copy.num);

  const codes = ask('vx-syncdata', { table: 'dres_style', pageSize: 2 }).rows;
  const [a, b] = await GoodsQuery.getGoodsWithCodes(
    codes.map(({ code }: { code: string }) => code),
  );
  first.editCode(a.code);
  second.editCode(b.code);
  await Promise.all([first.settled(), second.settled()]);
  expect([first.local?.tenantSpuId, second.local?.tenantSpuId]).toEqual([
    a.tenantSpuId,
    b.tenantSpuId,
  ]);
  second.editCode('none such');
  await second.settled();
  expect(second.name).toBe(second.record.providerStyleName);
});

test('new goods without a sale price are asked about, those that the shop has aren’t', async () => {
  const store = await read(photograph().docId);
  const [known] = ask('vx-syncdata', { table: 'dres_style', pageSize: 1 }).rows;
  for (const style of store.styles) style.editCode(known.code);
  expect(await store.findUnpriced()).toEqual([]);
  store.styles[1].editCode('NEW1');
  expect(await store.findUnpriced()).toEqual(['NEW1']);
});

test('a photo without a ticket says so', async () => {
  const store = new OcrStorageStore('sync', undefined, 'a cat');
  await expect(store.load()).rejects.toThrow('没有识别到货品');
  expect(store.state).toBe('failed');
});

test('a shop that reckons without cents takes in a ticket that has them', async () => {
  await setParameters({ price_scale: '0' });
  const store = await read(photograph().docId);
  for (const style of store.styles) {
    for (const line of style.lines) {
      style.changeLine(line, { num: 1, price: 10.1 });
      if (!line.size) style.choose(line, 'size', { codeValue: 8, codeName: '均码', name: '均码' });
    }
  }
  const { val } = await store.submit();
  const { main } = ask('vx-rofa-loadOrderDetail', { id: val });
  // The supplier has the same sum in his books.
  expect(main.totalMoney).toBe(times(store.totalNum, 10.1));
  await setParameters({ price_scale: '2' });
});

test('a ticket whose answer is lost is told as stored, and nobody is asked to store it once more', async () => {
  const { docId } = photograph();
  const store = await read(docId);
  const size = { codeValue: 8, codeName: '均码', name: '均码' };
  for (const style of store.styles) {
    // Read wrongly, its code is that of other goods.
    if (!style.record.isStrictMatch) style.editCode('LOST1');
    for (const line of style.lines) if (!line.size) style.choose(line, 'size', size);
  }
  const { commitOrcStorageData: commit } = ScanStorageApi;
  vi.spyOn(ScanStorageApi, 'commitOrcStorageData').mockImplementationOnce(async (form) => {
    await commit(form);
    throw new KZError(NetErrorType.TimeOut, 'time-out');
  });
  await expect(store.submit()).rejects.toThrow('再试一次');
  const told = vi.fn();
  EventBus.on(EventTypes.SYNC_PURCHASE, told);
  await expect(read(docId)).rejects.toThrow(/^CG\d+\n上次提交的内容已保存成功，请核对$/);
  await expect.poll(() => told).toHaveBeenCalled();
  EventBus.off(EventTypes.SYNC_PURCHASE, told);
});

test('who may not know suppliers takes a ticket in for the one that it names', async () => {
  await openTestShopAs('13800000009');
  const { docId, bill } = photograph();
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId } as never;
  const [role] = records('role', { code: 'receiver' }, session);
  const cols = [{ colAlias: Generals.provider, mode: 0 }];
  update('role', role.id, { cols }, session);
  runInAction(() => {
    stores.commonStore.generals = cols as never;
  });
  expect(mayNameSuppliers()).toBe(false);
  // His device has none of them.
  vi.spyOn(ProviderQuery, 'getProviderWithID').mockResolvedValue(undefined);
  const store = await read(docId);
  for (const style of store.styles) {
    const size = { codeValue: 8, codeName: '均码', name: '均码' };
    for (const line of style.lines) if (!line.size) style.choose(line, 'size', size);
  }
  const { provider } = store;
  store.provider = undefined;
  await expect(store.submit()).rejects.toThrow('请由可查看供应商的同事入库');
  store.provider = provider;
  const { val } = await store.submit();
  const purchase = records('purchase', { id: val }, session)[0];
  expect(purchase.totalNum).toBe(bill.totalNum);
  expect(purchase.totalMoney).toBeGreaterThan(0);
  const { compId, payMoney, totalMoney } = purchase;
  expect(total('balance', compId)).toBe(payMoney - totalMoney);
});
