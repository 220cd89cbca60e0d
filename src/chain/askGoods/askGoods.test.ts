// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { autorun } from 'mobx';
import { createElement } from 'react';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { upstreamsOf } from '../../../server/chain/upstreams';
import type { NamedSku } from '../../../server/core/forms/form';
import type { Session } from '../../../server/core/people/session';
import type { Rec } from '../../../server/core/records/record';
import { insert, records, update } from '../../../server/core/records/record';
import { sendAsked } from '../../../server/pages/wholesale/askedDeeds';
import { adjustStock } from '../../../server/stock/methods/stockAdjust';
import type { KitGoods } from '../../bill/goodsPicker/kit/KitGoods';
import { ask, openTestShop, removeAll } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { OverlayHost } from '../../platform/overlay';
import { InventoryRemindModal } from '../../stock/upstreamRequisition/InventoryRemindModal';
import { upstreamAskApi } from '../../stock/upstreamRequisition/upstreamAskApi';
import { WrInventoryQuickcheckStore } from '../quickCheck/WrInventoryQuickcheckStore';
import { ChainReplenishStore } from '../replenish/ChainReplenishStore';
import { ChainReplenishSuppsStore } from '../replenish/ChainReplenishSuppsStore';
import { type Upstream, upstreamGoodsApi } from '../upstreamGoodsApi';
import { AskGoodsEditStore } from './AskGoodsEditStore';
import { AskGoodsScanAdaptor } from './AskGoodsScanAdaptor';
import { AskGoodsSuggestStore } from './AskGoodsSuggestStore';
import { AskGroupGoodsAddStore } from './AskGroupGoodsAddStore';
import { askShortage } from './askShortage';
import { type Proposal, replenishmentApi } from './replenishmentApi';

const SHOP: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let office: Session;
let store: AskGoodsEditStore;

beforeAll(async () => {
  await openTestShop();
  const [{ upUnitId, chainOrgId }] = upstreamsOf(SHOP, 'chain');
  office = { ...SHOP, unitId: upUnitId, shopId: chainOrgId };
});

beforeEach(async () => {
  vi.restoreAllMocks();
  store = new AskGoodsEditStore(false);
  await store.loadUpstreams();
});

const skus = () => records('dres_style_detail', {}, office);
const wanted = ({ tenantSpuId, colorId, sizeId }: NamedSku, num: number) => ({
  spuId: String(tenantSpuId),
  colorId: String(colorId),
  sizeId: String(sizeId),
  num,
});
const stock = ({ tenantSpuId, colorId, sizeId }: NamedSku, commitNum: number) =>
  adjustStock(office.shopId, [{ tenantSpuId, colorId, sizeId, commitNum }], office);

test('each scan brings one piece of the colour and size on the label', async () => {
  const scanned = skus()[6];
  const adaptor = new AskGoodsScanAdaptor(store.provider?.id ?? 0);
  adaptor.setResultCb(async (line) => {
    await store.addDetails([line]);
    return true;
  });
  for (const code of [scanned.barcode, '000', scanned.barcode]) {
    expect(await adaptor.parse(code)).toBe(true);
  }
  const [{ lines }] = store.styles;
  expect(lines).toMatchObject([{ ...wanted(scanned, 2), name: expect.stringMatching(/./) }]);
  expect(lines[0].colorName + lines[0].sizeName).toMatch(/./);
});

test('what the upstream lacks is said, and only that number is changed', async () => {
  const [first] = skus();
  // Another style in the same colour and size, of which there is enough.
  const isTwin = (sku: Rec<'dres_style_detail'>) =>
    sku.tenantSpuId !== first.tenantSpuId &&
    sku.colorId === first.colorId &&
    sku.sizeId === first.sizeId;
  const twin = skus().find(isTwin) as Rec<'dres_style_detail'>;
  stock(first, 3);
  stock(twin, 2);
  await store.addDetails([wanted(first, 5), wanted(twin, 9)]);
  const remind = vi.spyOn(InventoryRemindModal, 'show');
  remind.mockImplementation(({ data, autoModifyClick }) =>
    autoModifyClick(data.map(({ stockNum, colorId, sizeId }) => ({ stockNum, colorId, sizeId }))),
  );
  const lines = await askShortage([...store.lines.values()], store.provider?.id ?? 0, false);
  expect(lines?.map(({ num }) => num)).toEqual([3, 2]);
  remind.mockImplementation(({ confirmClick }) => confirmClick());
  const insisted = await askShortage([...store.lines.values()], store.provider?.id ?? 0, false);
  expect(insisted?.map(({ num }) => num)).toEqual([5, 9]);
  // Both come in this colour: only the name says which of them runs short.
  stock(twin, 9);
  await askShortage([...store.lines.values()], store.provider?.id ?? 0, false);
  const [{ name }] = store.lines.values();
  expect(remind.mock.lastCall?.[0].data).toMatchObject([
    { colorName: expect.stringContaining(name) },
  ]);
});

test.each([
  ['automaticModification', 3],
  ['insistSubmissions', 5],
] as const)('the answer %s to what runs short asks for %s pieces', async (answer, num) => {
  const [first] = skus();
  stock(first, 3);
  await store.addDetails([wanted(first, 5)]);
  render(createElement(OverlayHost));
  const asked = askShortage([...store.lines.values()], store.provider?.id ?? 0, false);
  fireEvent.click(await screen.findByText(t(answer)));
  expect(await asked).toMatchObject([{ num }]);
  cleanup();
});

test('what is scanned while a request is on its way begins the next one', async () => {
  const [one, two] = skus();
  await store.addDetails([wanted(one, 2)]);
  const saving = store.save([...store.lines.values()]);
  await store.addDetails([wanted(one, 1), wanted(two, 1)]);
  await saving;
  expect([...store.lines.values()]).toMatchObject([wanted(one, 1), wanted(two, 1)]);
  expect(store.hasChanges).toBe(true);
});

test('what is scanned while the user reads what runs short isn’t lost', async () => {
  const [one, two] = skus();
  stock(one, 2);
  await store.addDetails([wanted(one, 5)]);
  const pressed = [...store.lines.values()];
  vi.spyOn(InventoryRemindModal, 'show').mockImplementation(async ({ autoModifyClick }) => {
    await store.addDetails([wanted(two, 1)]);
    autoModifyClick([{ ...one, stockNum: 2 } as never]);
  });
  const lines = (await askShortage(pressed, store.provider?.id ?? 0, false)) ?? [];
  await store.save(lines, pressed);
  expect([...store.lines.values()]).toMatchObject([wanted(two, 1)]);
});

/** The next request arrives, and its answer doesn't. */
function loseAnswer() {
  const { save } = upstreamAskApi;
  vi.spyOn(upstreamAskApi, 'save').mockImplementationOnce(async (params) => {
    await save(params);
    throw new KZError(NetErrorType.TimeOut, '超时');
  });
}

test('a request whose answer was lost takes up what is added, but not what another upstream is asked for', async () => {
  const [one, two] = skus();
  const requests = () => records('chainAskBill', { side: 'out' }, SHOP);
  const before = requests().length;
  await store.addDetails([wanted(one, 1)]);
  loseAnswer();
  await expect(store.save([...store.lines.values()])).rejects.toThrow();
  await store.addDetails([wanted(two, 2)]);
  await store.save([...store.lines.values()]);
  expect(requests()).toHaveLength(before + 1);
  expect(requests().at(-1)).toMatchObject({ totalNum: 3 });

  await store.addDetails([wanted(one, 1)]);
  loseAnswer();
  await expect(store.save([...store.lines.values()])).rejects.toThrow();
  const first = store.provider as Upstream;
  const [{ suppId, upUnitId, chainOrgId }] = upstreamsOf(SHOP, 'link');
  store.setProvider({ id: suppId, name: '批发商' });
  const there = { ...SHOP, unitId: upUnitId, shopId: chainOrgId };
  await store.addDetails([wanted(records('dres_style_detail', {}, there)[0], 4)]);
  await store.save([...store.lines.values()]);
  expect(requests().slice(before + 1)).toMatchObject([{ totalNum: 1 }, { suppId, totalNum: 4 }]);
  // Back at the first one, the user hears what he has asked of him.
  store.setProvider(first);
  await store.addDetails([wanted(one, 1)]);
  await expect(store.save([...store.lines.values()])).rejects.toThrow(requests().at(-2)?.billNo);
});

test('goods that were being entered when the application ended are opened with the request', async () => {
  const grid = { name: 'BillGroupGoodsAddScreen', params: { typed: [] } };
  await store.draft.open();
  store.entryPages.join({
    hasEntries: () => true,
    hasGoods: () => true,
    commit: async () => undefined,
    close: () => undefined,
    draft: () => grid,
  });
  store.draft.close(false);
  // The first time it ends again before their page has opened.
  for (const isDone of [false, true]) {
    const next = new AskGoodsEditStore(false);
    await next.draft.open();
    expect(next.pagesToOpen).toEqual([grid]);
    next.draft.close(isDone);
  }
  expect(await new AskGoodsEditStore(false).draft.open()).toBe(false);
});

test('upstreams that couldn’t be read aren’t taken for none', async () => {
  vi.spyOn(upstreamGoodsApi, 'upstreams').mockRejectedValueOnce(new Error(''));
  const unread = new AskGoodsEditStore(false);
  await unread.loadUpstreams().catch(() => undefined);
  expect(unread.upstreams).toBeUndefined();
  await unread.loadUpstreams();
  expect(unread.upstreams).toHaveLength(1);
});

test('the goods of one upstream never go to another', async () => {
  await store.addDetails([wanted(skus()[0], 1)]);
  store.setProvider({ id: 1, name: '别家' });
  expect(store.lines.size).toBe(0);
});

test('goods go onto the bill once, however often the button is pressed', async () => {
  const [{ tenantSpuId, colorId, sizeId }] = skus();
  const goods = (await store.goodsOf([String(tenantSpuId)])).get(String(tenantSpuId));
  const picker = new AskGroupGoodsAddStore(store, goods as KitGoods);
  await picker.initSetup();
  picker.selectedColors.set(String(colorId), true);
  picker.changeNum({ codeValue: sizeId, codeName: '' }, 3);
  await Promise.all([picker.commit(), picker.commit()]);
  expect(store.totalNum).toBe(3);
});

test('pieces that come onto a line while its remark is typed stay', async () => {
  const [one] = skus();
  await store.addDetails([wanted(one, 3)]);
  const [line] = store.lines.values();
  await store.addDetails([wanted(one, 2)]);
  store.changeLine(line, { num: 3, rem: '急' });
  expect([...store.lines.values()]).toMatchObject([{ num: 5, rem: '急' }]);
});

test('whoever changes what the upstream has answered meanwhile hears it, and so do the lists', async () => {
  const [one] = skus();
  stock(one, 9);
  await store.addDetails([wanted(one, 1)]);
  const { val: id, billNo } = await store.save([...store.lines.values()]);
  const late = new AskGoodsEditStore(false, ask('vx-rofa-chain-askBill-detail', { id }));
  sendAsked(records('chainAskBill', { billNo }, office)[0], office);
  const renew = vi.fn();
  EventBus.on(EventTypes.APPLY_GOODS_BILL_SUCCESS, renew);
  const [line] = late.lines.values();
  late.changeLine(line, { num: 2 });
  await expect(late.save([...late.lines.values()])).rejects.toThrow('状态已改变');
  expect(renew).toHaveBeenCalled();
  EventBus.off(EventTypes.APPLY_GOODS_BILL_SUCCESS, renew);
});

test('a saved request can be changed beside a colleague who changes it too', async () => {
  const [one, two, three] = skus();
  await store.addDetails([wanted(one, 1), wanted(two, 2)]);
  const { val: id } = await store.save([...store.lines.values()]);
  const load = () => ask('vx-rofa-chain-askBill-detail', { id });
  const opened = load();
  const mine = new AskGoodsEditStore(false, opened);
  const [line] = mine.lines.values();
  mine.changeLine(line, { num: 7 });

  const theirs = new AskGoodsEditStore(false, opened);
  await theirs.addDetails([wanted(three, 3)]);
  await theirs.save([...theirs.lines.values()]);
  const tell = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  await mine.save([...mine.lines.values()]);
  expect(tell).toHaveBeenCalledOnce();
  const nums = () => load().details.map(({ num }: { num: number }) => num);
  expect(nums()).toEqual([7, 2, 3]);

  // The application ends before the changes are saved, and a colleague saves his.
  const left = new AskGoodsEditStore(false, load());
  await left.draft.open();
  left.changeLine([...left.lines.values()][0], { num: 8 });
  left.draft.close(false);
  const other = new AskGoodsEditStore(false, load());
  other.changeLine([...other.lines.values()][1], { num: 5 });
  await other.save([...other.lines.values()]);
  const resumed = new AskGoodsEditStore(false, load());
  expect(await resumed.draft.open()).toBe(true);
  await resumed.save([...resumed.lines.values()]);
  expect(nums()).toEqual([8, 5, 3]);
});

const row = (tenantSpuId: number, proposalNum: number): Proposal => ({
  tenantSpuId,
  colorId: 1,
  sizeId: 8,
  colorName: '黑',
  sizeName: 'M',
  code: 'A',
  name: 'A',
  proposalNum,
  stockNum: 0,
});

test('proposals: typed numbers stay, proposed ones follow the rule, and ticks outlive a search', async () => {
  const proposals = new AskGoodsSuggestStore(store);
  const read = vi.spyOn(replenishmentApi, 'proposals');
  const answer = (...rows: Proposal[]) => {
    read.mockResolvedValue({ data: { rows, total: rows.length } } as never);
    return proposals.reload();
  };
  const nums = () => proposals.getDetails().map(({ spuId, num }) => [spuId, num]);
  await answer(row(1, 3), row(2, 4), row(3, 0));
  proposals.ticked.toggleAll(proposals.dataSource);
  proposals.updateAskNum(row(2, 4), 9);
  await answer(row(1, 6), row(2, 8));
  expect(nums()).toEqual([
    ['1', 6],
    ['2', 9],
  ]);
  await answer(row(4, 5));
  expect(proposals.ticked.hasAll(proposals.dataSource)).toBe(false);
  proposals.ticked.toggleAll(proposals.dataSource);
  expect(nums()).toHaveLength(3);
  proposals.updateAskNum(row(2, 8), 0);
  expect(nums()).toHaveLength(2);
});

test('a replenishment list drops nothing where nothing is ticked', async () => {
  const supps = new ChainReplenishSuppsStore();
  await supps.load(false);
  const suppId = supps.curSelectedSupp.id;
  removeAll('chainReplen');
  const [{ tenantSpuId, colorId, sizeId }] = skus();
  const fields = { ...row(tenantSpuId, 4), colorId, sizeId, suppId, bizDate: '2026-01-01' };
  for (const turnChainAskBill of [1, 1, 2]) {
    insert('chainReplen', { ...fields, turnChainAskBill, planDays: 7 }, SHOP);
  }
  const replenishment = new ChainReplenishStore(supps);
  const { pageSize } = replenishment;
  replenishment.pageSize = 1;
  await replenishment.reload();
  autorun(() => replenishment.isAllSelected);
  const invalidate = vi.spyOn(replenishmentApi, 'invalidate');
  await replenishment.handleInvalidBatch();
  expect(invalidate).not.toHaveBeenCalled();

  await replenishment.handleSelectAll();
  expect([replenishment.selectedKeys.length, replenishment.isAllSelected]).toEqual([2, true]);
  replenishment.pageSize = pageSize;
  replenishment.toggle(replenishment.dataSource[0]);
  await replenishment.handleInvalidBatch();
  expect(replenishment.dataSource).toHaveLength(2);
  expect(replenishment.selectedKeys).toEqual([]);
});

test('what was ticked for one upstream isn’t asked of another', async () => {
  removeAll('chainReplen');
  const supps = new ChainReplenishSuppsStore();
  await supps.load(false);
  const [{ tenantSpuId, colorId, sizeId }] = skus();
  const fields = { ...row(tenantSpuId, 4), colorId, sizeId, suppId: supps.curSelectedSupp.id };
  insert('chainReplen', { ...fields, bizDate: '2026-01-01', turnChainAskBill: 1 }, SHOP);
  const replenishment = new ChainReplenishStore(supps);
  await replenishment.reload();
  await replenishment.handleSelectAll();
  replenishment.choose({ id: 1, name: '别家' });
  await replenishment.reload();
  await expect(replenishment.ask(false)).rejects.toThrow('请先勾选');
});

test('a ticked record that a colleague has asked for meanwhile doesn’t hold up the others', async () => {
  removeAll('chainReplen');
  const supps = new ChainReplenishSuppsStore();
  await supps.load(false);
  const suppId = supps.curSelectedSupp.id;
  const ids = skus()
    .slice(0, 3)
    .map((sku) => {
      stock(sku, 20);
      const { tenantSpuId, colorId, sizeId } = sku;
      const fields = { ...row(tenantSpuId, 4), colorId, sizeId, suppId, bizDate: '2026-01-01' };
      return insert('chainReplen', { ...fields, turnChainAskBill: 1, planDays: 7 }, SHOP).id;
    });
  const replenishment = new ChainReplenishStore(supps);
  await replenishment.reload();
  await replenishment.handleSelectAll();
  const [asked, gone, left] = ids;
  const details = [wanted(skus()[0], 4)];
  ask('vx-rofa-chain-askBill-save', { suppId, details, replenIds: String(asked) });
  // Of these the daily count wants none any more, and of those more than before.
  update('chainReplen', gone, { flag: 0 }, SHOP);
  update('chainReplen', left, { proposalNum: 6 }, SHOP);
  await expect(replenishment.ask(false)).rejects.toThrow('状态已改变');
  const bill = await replenishment.ask(false);
  expect(ask('vx-rofa-chain-askBill-detail', { id: bill?.val })).toMatchObject({ totalNum: 6 });
});

test('what the upstream hasn’t got stays on the replenishment list', async () => {
  removeAll('chainReplen');
  const supps = new ChainReplenishSuppsStore();
  await supps.load(false);
  const suppId = supps.curSelectedSupp.id;
  const [there, gone] = skus();
  stock(there, 20);
  stock(gone, 0);
  const ids = [there, gone].map(({ tenantSpuId, colorId, sizeId }) => {
    const fields = { ...row(tenantSpuId, 4), colorId, sizeId, suppId, bizDate: '2026-01-01' };
    return insert('chainReplen', { ...fields, turnChainAskBill: 1, planDays: 7 }, SHOP).id;
  });
  const replenishment = new ChainReplenishStore(supps);
  await replenishment.reload();
  await replenishment.handleSelectAll();
  vi.spyOn(InventoryRemindModal, 'show').mockImplementation(({ data, autoModifyClick }) =>
    autoModifyClick(data.map(({ stockNum, colorId, sizeId }) => ({ stockNum, colorId, sizeId }))),
  );
  const bill = await replenishment.ask(false);
  expect(ask('vx-rofa-chain-askBill-detail', { id: bill?.val })).toMatchObject({ totalNum: 4 });
  const states = ids.map((id) => records('chainReplen', { id }, SHOP)[0].turnChainAskBill);
  expect(states).toEqual([2, 1]);
  // A colleague with an older list doesn't ask for it once more.
  const again = { suppId, details: [wanted(there, 4)], replenIds: String(ids[0]) };
  expect(() => ask('vx-rofa-chain-askBill-save', again)).toThrow('状态已改变');
});

test('an answer that comes after the choice opens no options again', async () => {
  const quickCheck = new WrInventoryQuickcheckStore();
  await quickCheck.search('fyg');
  const [{ key }] = quickCheck.searchBar.itemOptions;
  const late = quickCheck.search('fygm');
  await quickCheck.choose(key);
  await late;
  expect(quickCheck.isChoosing).toBe(false);
  const [head, ...colors] = quickCheck.rows;
  expect(head.details.map(({ detailName }) => detailName)).toEqual(['S', 'M', 'L', 'XL']);
  expect(colors).toHaveLength(3);
  const values = colors.flatMap(({ details }) =>
    details.map(({ detailValue = -1 }) => detailValue),
  );
  expect(Math.min(...values)).toBeGreaterThanOrEqual(0);
});
