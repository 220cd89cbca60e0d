// @vitest-environment jsdom
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { localAdapter } from '../../../server/testShop';
import type { SaleFormLine } from '../../bill/saleForm';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsEditStore } from '../../goods/editor/GoodsEditStore';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import { GoodsScanInvAllocationStore } from '../../goods/editor/stock/GoodsScanInvAllocationStore';
import { NetClient } from '../../net/NetClient';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import type { TicketRow } from '../ticket/TicketApiSvc';
import { openScannedGoods } from './openScannedGoods';
import { openScanStorage } from './openScanStorage';
import { ScanStorageApi } from './ScanStorageApi';
import { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import type { ScanStyle } from './ScanStyle';
import { submitScanStorage } from './submitScanStorage';

beforeAll(async () => {
  await openTestShop();
  NetClient.setRequestConfig({ adapter: localAdapter });
  await DbSyncSvc.execTasks(['sc_org_supp'], true);
  stores.shopManageStore = new ShopManageStore();
});

beforeEach(() => {
  vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons = []) => {
    const pressed = ['直接入库', '不恢复', '继续入库'];
    buttons.find(({ text }) => pressed.includes(text ?? ''))?.onPress?.();
  });
});

/** A wholesaler's sale of goods that the shop doesn't have, scanned or as a photographed ticket. */
async function open(storageType: StorageType) {
  const { rows } = ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1, doneFlag: 0 });
  const { sn, epid, billId } = rows.find(
    ({ type, totalNum }: TicketRow) => type === '1' && Number(totalNum) > 5,
  );
  const link = `http://127.0.0.1/eTicket?pk=${billId}`;
  const store = new ScanStorageStoreV2(
    storageType === StorageType.SCAN
      ? { sn, epid, billid: billId }
      : { id: ask('vx-rofa-ocrTicket-save', { link }).val, type: 'async', storageType },
  );
  await openScanStorage(store, () => true);
  const [supplier] = ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows;
  if (!store.provider) await store.updateProvider(supplier);
  for (const [index, one] of store.styles.entries()) {
    const unknown = { isStrictMatch: 0, localTenantSpuId: undefined, spuOrigId: -1 - index };
    Object.assign(one.record, unknown);
    const unread = one.rows.find(({ sizeId }) => sizeId < 0);
    const size = { sizeId: 8, size: '均码' };
    if (unread) store.edits.updateCustomSizeOrColorEdit(one, unread, size);
  }
  return { store, style: store.styles[0] };
}

const goodsOf = (tenantSpuId: number) =>
  ask('vx-dres-fetchGoodsDetails', { tenantSpuId }).spuCommonDto;

/** Goods of the shop, for 70, that cost 29. */
async function ownGoods(code: string) {
  const common = { name: 'Own coat', code, purPrice: 29, stdprice1: 70, colorIds: 1, sizeIds: 8 };
  const { val } = ask('vx-dres-saveGoods', { spuCommonDto: common });
  await DbSyncSvc.execTasks(['dres_style'], true);
  return { tenantSpuId: val as number, code, name: common.name };
}

const OWN = { name: 'Own coat', purPrice: 29, stdprice1: 70 };

type Own = Awaited<ReturnType<typeof ownGoods>>;
type Decide = (store: ScanStorageStoreV2, style: ScanStyle, own: Own) => unknown;

const edited = ({ tenantSpuId: goodsId, code }: Own) => ({ ...OWN, goodsId, code, flag: true });

test.each<[string, StorageType, Decide]>([
  [
    'to which a style is bound, whatever was typed before and though all codes are covered',
    StorageType.SCAN,
    async ({ edits }, style, own) => {
      await edits.updateSPUCode(style, 'TYPED-1');
      edits.updateCoverAllState(true);
      edits.bindLocal(style, own);
    },
  ],
  [
    'that the editor saved for a photographed ticket',
    StorageType.AI,
    ({ edits }, style, own) => edits.updateGoods(style, edited(own)),
  ],
  [
    'that the editor saved, and that came from this supplier before',
    StorageType.AI,
    ({ edits }, style, own) => {
      Object.assign(style.record, { isStrictMatch: 1, localTenantSpuId: own.tenantSpuId });
      edits.updateGoods(style, edited(own));
    },
  ],
])('pieces go into goods %s, and nothing else of these changes', async (_case, type, decide) => {
  const { store, style } = await open(type);
  const own = await ownGoods(`OWN-${_case.length}`);
  await store.edits.updateCustomPriceEdit(style, undefined, 149);
  await decide(store, style, own);
  const { val } = (await submitScanStorage(store)) ?? {};
  const lines: SaleFormLine[] = ask('vx-rofa-loadOrderDetail', { id: val }).details;
  expect(lines.find(({ tenantSpuId }) => tenantSpuId === own.tenantSpuId)?.price).toBe(149);
  expect(goodsOf(own.tenantSpuId)).toMatchObject({ ...OWN, code: own.code });
});

/** The ticket names goods of the shop by their code. */
const readAs = ({ tenantSpuId, code }: Own) => ({
  localTenantSpuId: tenantSpuId,
  localDresCode: code,
  localStdPrice: 70,
  providerStyleCode: code,
});

test('goods that the editor saved for a ticket are no conflict for servers that look at covered codes only', async () => {
  const { store, style } = await open(StorageType.AI);
  const own = await ownGoods('OWN-COVERED');
  store.edits.updateGoods(style, edited(own));
  const [line] = store.bill.genDetails();
  expect(line).toMatchObject({
    localTenantSpuId: own.tenantSpuId,
    dresCode: own.code,
    coverFlag: 1,
    updateSpuFlag: 0,
  });
});

const READS_PRICES = { ai_recognize_graph_retail_price: '2' };

test.each<[string, priceThere: number, Decide]>([
  [
    'goods whose code was typed keep their price',
    70,
    ({ edits }, style, { code }) => edits.updateSPUCode(style, code),
  ],
  [
    'also where the server could not be asked about that code',
    70,
    ({ edits }, style, { code }) => {
      vi.spyOn(ScanStorageApi, 'getBeanByCode').mockRejectedValueOnce(new Error('closed'));
      return edits.updateSPUCode(style, code);
    },
  ],
  [
    'new goods under a free code have that of the ticket, though the code that was read is taken',
    199,
    ({ edits }, style, own) => {
      Object.assign(style.record, readAs(own));
      return edits.updateSPUCode(style, `FREE ${own.code}`);
    },
  ],
  [
    'where no sale price was read, theirs becomes what the delivery says',
    88,
    (_store, style, own) =>
      Object.assign(style.record, readAs(own), { aiStdPrice: undefined, stdprice1: 88 }),
  ],
])(
  'a photographed ticket covers known goods without their sale price: %s',
  async (_case, price, decide) => {
    const { commonStore } = stores;
    await setParameters(READS_PRICES);
    const { store, style } = await open(StorageType.AI);
    style.record.aiStdPrice = 199;
    const own = await ownGoods(`READ-${_case.length}`);
    store.edits.updateCoverAllState(true);
    await decide(store, style, own);
    const { code } = style;
    expect(commonStore.businessParams).toMatchObject(READS_PRICES);
    expect(store.prices.pricesOf(style).stdprice1).toBe(price);
    await submitScanStorage(store);
    const { rows } = ask('vx-dres-spu-list', { searchToken: code });
    expect(rows.find((row: { code: string }) => row.code === code).stdprice1).toBe(price);
  },
);

test('the editor that a delivery opens lets prices follow that nobody decided there, and begins with its pieces', async () => {
  const { store, style } = await open(StorageType.SCAN);
  const { tenantSpuId: goodsId } = await ownGoods('EDITED-1');
  Object.assign(style.record, {
    isStrictMatch: 1,
    localTenantSpuId: goodsId,
    stdprice1: 70,
    stdprice2: 67,
  });
  store.prices.savePrices(style, { stdprice1: 80, stdprice2: 67 });
  const navigate = vi.fn();
  openScannedGoods({ store, style, goodsId, navigation: { navigate } as never });
  const editor = new GoodsEditStore(navigate.mock.lastCall?.[1]);
  await editor.load();
  editor.setProperty('stdprice2', 67);
  editor.changeProperty('stdprice1', 200);
  editor.prices.commonCalPrice('stdprice1', 200, true);
  await editor.prices.settled();
  expect(editor.getPropertyFormValue('stdprice2')).toBe(190);

  const { handBack, colors, sizes } = editor;
  const spread = new GoodsScanInvAllocationStore({
    colors,
    sizes,
    invAllocation: handBack.allocation,
    totalInvNum: handBack.totalInvNum,
    onAllocationCompleted: handBack.allocate,
  });
  expect([spread.numbers.sumOf(), spread.numbers.sumOf()]).toEqual([
    style.num,
    handBack.totalInvNum,
  ]);
});

test('pieces that go back are spread over sizes like those that come', () => {
  const spec = (codeValue: number) => ({ codeValue, codeName: `${codeValue}`, name: '' });
  const onAllocationCompleted = vi.fn();
  const [colors, sizes] = [[spec(1)], [spec(7), spec(8)]];
  const invAllocation = [{ colorId: 1, sizeId: 7, stockNum: -3 }];
  const params = { colors, sizes, invAllocation, totalInvNum: -3, onAllocationCompleted };
  const spread = new GoodsScanInvAllocationStore(params);
  spread.numbers.change(2, colors[0], sizes[0]);
  expect(() => spread.confirm()).toThrow();
  spread.numbers.change(1, colors[0], sizes[1]);
  spread.confirm();
  const [rows] = onAllocationCompleted.mock.calls[0];
  expect(rows.map(({ stockNum }: { stockNum: number }) => stockNum)).toEqual([-2, -1]);
});
