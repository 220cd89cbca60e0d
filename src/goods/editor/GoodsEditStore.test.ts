/*
 * Drives the goods editor's store through opening, changing and saving goods, and compares what it
 * shows with what the server's records hold afterwards. The server's actions are called in the
 * same process: ask() plays a colleague or reads a result, while records, update and post reach
 * the tables directly. A typical test saves a new style, opens it again by its id, changes
 * something on both sides and saves once more. Lost answers are played by letting the real
 * saveGoods finish and throwing afterwards. One shop is opened for all tests, so parameters,
 * switches and dictionary entries that a test changes stay for the following ones unless it puts
 * them back.
 */
import '../../core/saving/watchChanges';
import { runInAction } from 'mobx';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { saveParam } from '../../../server/core/params';
import type { Session } from '../../../server/core/people/session';
import { post, total } from '../../../server/core/records/ledger';
import { find, insert, records, update } from '../../../server/core/records/record';
import { ask, openTestShop, openTestShopAs, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { AppStorage } from '../../core/AppStorage';
import { reloadParameters } from '../../core/parameters/parameterLoaders';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { DbSvc } from '../../db/DbSvc';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { DictSvc } from '../../db/DictSvc';
import { DictType } from '../../db/DictType';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ProviderQuery } from '../../db/ProviderQuery';
import { HomeFiguresStore } from '../../home/HomeFiguresStore';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { GoodsApi } from '../GoodsApi';
import { GoodsEditCloudImportStore } from './cloudImport/GoodsEditCloudImportStore';
import { GoodsEditStore } from './GoodsEditStore';
import { goodsDefaults } from './goodsDefaults';
import { goodsDraft } from './goodsDraft';
import { goodsForm } from './goodsForm';
import { skuPriceKey } from './skuKey';
import { withPropertyNames } from './withPropertyNames';

/**
 * Passed to the direct calls on the records. Shop 11 is also the shop whose stock the ledger
 * totals below are read for.
 */
const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };

// Runs once, not before each test: the styles a test saves remain, and later tests have to find
// their own by id or by a unique name.
beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  stores.homeFigures = new HomeFiguresStore();
  await stores.commonStore.getNoSizeColorItem();
});
// The spies sit on objects that all tests share, such as GoodsApi and AppAlert. One set with
// mockImplementation would otherwise go on answering in the next test.
afterEach(() => vi.restoreAllMocks());

/**
 * Without parameters this gives the form for new goods. With a goodsId the type decides: 'check'
 * to look, 'edit' to change, 'add' to copy. The store is handed out after load() has ended, so
 * tests may read its fields at once.
 */
async function opened(params: ConstructorParameters<typeof GoodsEditStore>[0] = {}) {
  const store = new GoodsEditStore(params);
  await store.load();
  return store;
}

/**
 * Makes the name of each shirt unique, so that a search for the current one finds a single style.
 * Because it counts upwards, a name that contains the current one, as 12 contains 1, can only
 * belong to a later shirt.
 */
let number = 0;

/** A new style with two colours and three sizes, of which there are two pieces each. */
async function newShirt() {
  number += 1;
  const store = await opened();
  const [colors, sizes] = await Promise.all([DictSvc.getItems('color'), DictSvc.getItems('size')]);
  // Takes the first entries that have no props, in the order of the dictionary. Every shirt
  // therefore has the same colours and sizes as long as the dictionary is unchanged.
  const chosen = (entries: typeof colors, count: number) =>
    entries
      .filter(({ props }) => !props)
      .slice(0, count)
      .map(({ codeValue, codeName }) => ({ codeValue, codeName, name: codeName }));
  runInAction(() => {
    // The blanks around the name are deliberate: the test that reads the name back from the server
    // expects it without them.
    store.setProperty('name', ` 亚麻长衫${number} `);
    store.setProperty('stdprice1', 199);
    store.setProperty('enableColorSize', true);
    store.colors = chosen(colors, 2);
    store.sizes = chosen(sizes, 3);
  });
  // Two colours times three sizes give 6 rows of 2 pieces. The 12 pieces that later tests expect
  // come from here.
  const data = store.colors.flatMap(({ codeValue: colorId }) =>
    store.sizes.map(({ codeValue: sizeId }) => ({ colorId, sizeId, stockNum: 2 })),
  );
  // The rows are handed over instead of being read by an id, which new goods don't have yet.
  // Colours and sizes must be set before, as the rows are built from them.
  await store.stock.refreshInv({ spuId: '', data });
  return store;
}

/** A new style of one colour and size, of which there are five pieces. */
async function newScarf() {
  const store = await opened();
  store.setProperty('name', '丝巾');
  // Has to be switched off explicitly, since new clothes are taken to come in colours and sizes
  // and would be refused without them.
  store.setProperty('enableColorSize', undefined);
  store.stock.setSingle('5');
  return store;
}

/**
 * Asks the server anew at each call, so it tells what was really stored and not what an open store
 * believes.
 */
const fields = (id: number) => ask('vx-dres-fetchGoodsDetails', { id });

test('new goods are sold for what their tag says, until another price is entered', async () => {
  const store = await opened();
  const sold = () => store.getPropertyFormValue('stdprice1');
  // The numbers come as from a keyboard, 4 and then 49. The retail price has to follow each of
  // them, not stay at the first.
  for (const typed of [4, 49]) store.changeTagPrice(typed);
  expect(sold()).toBe(49);
  // From here on the retail price is one that was entered by hand, so the tag price of 59 must
  // leave the 39 alone.
  store.changeProperty('stdprice1', 39);
  store.changeTagPrice(59);
  expect(sold()).toBe(39);
});

test('a price that is 0 is shown as none: the retail price holds', async () => {
  const { val: goodsId } = await (await newShirt()).saving.save();
  // Writes the 0 directly into the record, past the editor, to have it there whatever a form would
  // send.
  update('dres_style', goodsId, { stdprice2: 0 }, SESSION);
  const page = await opened({ type: 'check', goodsId });
  const shown = ['stdprice1', 'stdprice2'].map((key) => page.getPropertyShowValue(key));
  expect(shown).toEqual([199, '']);
});

test('what is chosen to be kept from the last goods comes into the open form, not over what stands there', async () => {
  const [[season], [unit, other]] = await Promise.all([
    DictSvc.getItems('season'),
    DictSvc.getItems('unit'),
  ]);
  const of = ({ codeName: name, codeValue }: typeof season) => ({ name, codeValue });
  await goodsDefaults.rememberLast({ season: of(season), unit: of(unit) });
  const store = await opened();
  // The switch is set after the form was opened, so the season can only come in through
  // takeDefaults().
  await goodsDefaults.setReuseSwitches({ season: true });
  await store.takeDefaults();
  // A default that was filled in doesn't count as a change: leaving the form now would lose
  // nothing that somebody typed.
  expect([store.getPropertyFormValue('season'), store.hasChanges]).toEqual([
    season.codeValue,
    false,
  ]);
  // This unit differs from the remembered one. When the switch for units goes on, the typed one
  // has to win.
  store.setProperty('unit', other.codeValue);
  await goodsDefaults.setReuseSwitches({ season: true, unit: true });
  await store.takeDefaults();
  expect([store.getPropertyFormValue('unit'), store.hasChanges]).toEqual([other.codeValue, true]);
  // The switches outlive the form, so they are cleared for the tests that expect an empty one.
  await goodsDefaults.setReuseSwitches({});
});

test('new goods come in the colours and sizes of the last ones, where somebody wants that, less what was stopped', async () => {
  await goodsDefaults.setReuseSwitches({ colorIds: true, sizeIds: true });
  const last = await newShirt();
  await last.saving.save();
  // Compares by codes and in order, colours first and sizes second.
  const codes = ({ colors, sizes }: GoodsEditStore) =>
    [colors, sizes].map((specs) => specs.map(({ codeValue }) => codeValue));
  const [colors, sizes] = codes(last);
  expect(codes(await opened())).toEqual([colors, sizes]);
  const [{ id }] = records('sc_dict', { typeId: 630, codeValue: colors[0] }, SESSION);
  // Flag 0 stops the colour on the server. The editor offers what the device has, so the
  // dictionary is copied again before the next form opens.
  update('sc_dict', id, { flag: 0 }, SESSION);
  await DbSyncSvc.execTasks(['sc_dict'], true);
  expect(codes(await opened())).toEqual([colors.slice(1), sizes]);
  // The same colour is among those the next shirts choose, so it is put back in use on the server
  // and on the device.
  update('sc_dict', id, { flag: 1 }, SESSION);
  await DbSyncSvc.execTasks(['sc_dict'], true);
  await goodsDefaults.setReuseSwitches({});
});

test('goods that are entered with a delivery are from whoever brings it', async () => {
  // The suppliers are read from the device's copy, which has to be filled first.
  await DbSyncSvc.execTask('sc_org_supp', true);
  const [{ id, name }] = await ProviderQuery.getProviderItems();
  const store = await opened({ supplierId: id });
  // The supplier is shown by name although only its id was given, and this too leaves the form
  // without changes.
  expect([store.getPropertyShowValue('orgSuppId'), store.hasChanges]).toEqual([name, false]);
});

test('new goods are on the device at once, with barcode, pinyin and stock', async () => {
  const store = await newShirt();
  expect(store.hasChanges).toBe(true);
  const { val } = await store.saving.save();
  expect(store.hasChanges).toBe(false);
  const { spuBarcodes, spuCommonDto } = fields(val);
  expect(spuCommonDto.name).toBe(`亚麻长衫${number}`);
  // These are the first letters of the name in pinyin: ya ma chang shan. The search runs over the
  // goods on the device, so a hit also shows that the save has copied the style there.
  const found = await GoodsSvc.fetchGoodsItemsWithParams({ filterStr: 'ymcs' });
  expect(found.some(({ tenantSpuId }) => tenantSpuId === val)).toBe(true);
  // One barcode for each of the 2 × 3 combinations.
  expect(spuBarcodes).toHaveLength(6);
});

test('pieces that are typed while the stock is read stay', async () => {
  const { val } = await (await newScarf()).saving.save();
  const store = await opened({ goodsId: val, type: 'edit' });
  // Deliberately not awaited. The 9 is typed while the answer, which still says 5, is under way,
  // and that answer must not replace it.
  const reading = store.stock.refreshInv();
  store.stock.setSingle('9');
  await reading;
  expect(store.stock.single.stockNum).toBe(9);
});

test('new goods that are corrected after a lost answer don’t get back what was sold since', async () => {
  const store = await newShirt();
  const { saveGoods } = GoodsApi;
  // The order matters: the server stores the goods first, and then the caller is told of a
  // timeout. The store can't know that its save succeeded.
  vi.spyOn(GoodsApi, 'saveGoods').mockImplementationOnce(async (form) => {
    await saveGoods(form);
    throw new KZError(NetErrorType.TimeOut, '超时');
  });
  await expect(store.saving.save()).rejects.toThrow();
  // The store never learned the id, so the style is taken as the last record of the table.
  const [{ id, tenantSpuId, colorIds, sizeIds }] = records('dres_style', {}, SESSION).slice(-1);
  const [sold, corrected, other] = sizeIds.split(',').map(Number);
  const [colorId] = colorIds.split(',').map(Number);
  const left = (sizeId: number) => total('stock', 11, id, colorId, sizeId);
  const sale = insert('sale', { form: {} }, SESSION);
  // One piece each of two sizes is sold after the lost save, which brings both from 2 to 1 on the
  // server. The third size is left alone for comparison.
  const flows = [sold, corrected].map((d) => ({ a: 11, b: tenantSpuId, c: colorId, d, num: -1 }));
  post(
    sale.id,
    '2026-12-01',
    flows.map((flow) => ({ what: 'stock', ...flow })),
  );
  // The user changes one row from 2 to 5, which means 3 more, without knowing of the sale.
  const changed = [...store.storages.values()].map((row) =>
    row.colorId === colorId && row.sizeId === corrected ? { ...row, stockNum: 5 } : row,
  );
  await store.stock.refreshInv({ spuId: '', data: changed });
  store.setProperty('stdprice1', 188);
  // The same id comes back: the second attempt changes the style of the first one instead of
  // adding another.
  expect((await store.saving.save()).val).toBe(id);
  // Sold: stays at 1, as its row wasn't touched. Corrected: 1 left plus the 3 added makes 4, not
  // 5. Other: still 2. Sending the plain numbers again would have brought back the sold pieces.
  expect([sold, corrected, other].map(left)).toEqual([1, 4, 2]);
});

test('a national barcode leaves the colours and sizes that were chosen, with their pieces and prices', async () => {
  const store = await newShirt();
  const [{ codeValue: colorId }] = store.colors;
  const [{ codeValue: sizeId }] = store.sizes;
  store.setProperty('priceBySku', true);
  // A price of a single colour and size is kept under a key of its own, beside the price of the
  // whole style.
  store.stashPrices.set(skuPriceKey('stdprice1', { colorId, sizeId }), 188);
  const found = new GoodsEditCloudImportStore('6901234567892');
  await found.load();
  // The found goods are merged into a form that is already filled. Its chosen colours, its rows of
  // stock and the price stored above must all survive this.
  await store.addWithGbCode((await found.importGoods()).data);
  const { val } = await store.saving.save();
  const { spuStockNum, spuBarcodes, skuPrices } = fields(val);
  expect(spuStockNum.map(({ stockNum }: { stockNum: number }) => stockNum)).toEqual([
    2, 2, 2, 2, 2, 2,
  ]);
  expect(spuBarcodes).toHaveLength(6);
  expect(skuPrices).toContainEqual(expect.objectContaining({ colorId, sizeId, stdprice1: 188 }));
});

test('goods opened right after the start are shown as soon as the device’s file is open', async () => {
  const shirt = await newShirt();
  const { val: goodsId } = await shirt.saving.save();
  // The cast is needed to reach close(), which the tests use to put the device's file back into
  // the state before its first use.
  const database = DbSvc.getInstance() as unknown as { close(): Promise<void> };
  await database.close();
  // Nothing opens the file in between, so loading the goods has to wait for it by itself instead
  // of showing an empty page.
  const { isReady, colors } = await opened({ type: 'check', goodsId });
  expect(isReady).toBe(true);
  expect(colors).toHaveLength(2);
});

test('a new style that was being typed when the application ended is there again, as it was', async () => {
  const first = await newShirt();
  const draft = goodsDraft(first);
  // The draft is opened before the save, so it exists at the moment when the answer is lost.
  await draft.open();
  const { saveGoods } = GoodsApi;
  vi.spyOn(GoodsApi, 'saveGoods').mockImplementationOnce(async (form) => {
    await saveGoods(form);
    throw new Error('no answer');
  });
  await expect(first.saving.save()).rejects.toThrow();
  // Ends the draft as if the application had stopped: what was kept stays and is found by the next
  // new form.
  draft.close(false);
  const again = await opened();
  // open() answers whether there was a draft to take over, and has filled the form by then.
  expect(await goodsDraft(again).open()).toBe(true);
  expect(again.hasChanges).toBe(true);
  // Compares the whole form as it would be sent, not just the fields that are visible.
  expect(goodsForm(again)).toEqual(goodsForm(first));
  again.setProperty('stdprice1', 188);
  const { val } = await again.saving.save();
  expect(fields(val).spuStockNum).toHaveLength(6);
  const { rows } = ask('vx-dres-spu-list', { searchToken: `亚麻长衫${number}` });
  // One row, though the goods were sent twice: the draft has to carry along what makes the server
  // recognise them. The 12 pieces were not counted twice either.
  expect(rows).toMatchObject([{ id: val, stdprice1: 188, invNum: 12 }]);
});

test('what stands in a field that is still being typed in is there again, too, and changes nothing before', async () => {
  const store = await opened();
  const draft = goodsDraft(store);
  await draft.open();
  // These are texts of a field that hasn't been left yet. They go into the draft but not into the
  // form, which is why the name is still undefined and nothing counts as changed.
  store.noteTyped('name', '羊毛围');
  store.noteTyped('name', '羊毛围巾');
  expect([store.getPropertyFormValue('name'), store.hasChanges]).toEqual([undefined, false]);
  draft.close(false);
  const again = await opened();
  const kept = goodsDraft(again);
  // After the restart the last typed text is an ordinary value of the form.
  expect([await kept.open(), again.getPropertyFormValue('name')]).toEqual([true, '羊毛围巾']);
  kept.close(true);
});

test('an application that ends while the device still copies a saved style begins with an empty one', async () => {
  const store = await newShirt();
  const draft = goodsDraft(store);
  await draft.open();
  // A promise that never settles stands for a copying that is cut off. The save therefore never
  // ends, and awaiting it would hang the test.
  const copying = vi
    .spyOn(DbSyncSvc, 'execTasks')
    .mockReturnValueOnce(new Promise(() => undefined));
  store.saving.save();
  // Once the copying has been asked for, the server has answered. Ending earlier would test a
  // different case, in which the draft has to stay.
  await vi.waitFor(() => expect(copying).toHaveBeenCalled());
  draft.close(false);
  // The style is already on the server. Offering it again as a draft would invite somebody to
  // enter it twice.
  expect(await goodsDraft(await opened()).open()).toBe(false);
});

test('a style is no draft any more as soon as it is saved, though the application ends at once', async () => {
  // Only watches; the calls still reach the storage.
  const kept = vi.spyOn(AppStorage, 'save');
  const scarf = await newScarf();
  await goodsDraft(scarf).open();
  const isDraft = ({ key }: { key: string }) => key.startsWith('draft');
  // Waits until the draft was really written. Otherwise there might be nothing for the save to
  // remove, and the test would pass without proving anything.
  await vi.waitFor(() => expect(kept.mock.calls.some(([item]) => isDraft(item))).toBe(true), 5000);
  // There is no close() after this: the save alone has to get rid of the draft.
  await scarf.saving.save();
  expect(await goodsDraft(await opened()).open()).toBe(false);
});

test('a lost answer: one style in the end, with what was changed meanwhile', async () => {
  const store = await newShirt();
  const { saveGoods } = GoodsApi;
  vi.spyOn(GoodsApi, 'saveGoods').mockImplementationOnce(async (form) => {
    await saveGoods(form);
    throw new Error('no answer');
  });
  await expect(store.saving.save()).rejects.toThrow();
  // The change comes after the lost answer, so the second save has to find the stored style and
  // also bring it the new price.
  store.setProperty('stdprice1', 188);
  const { val } = await store.saving.save();
  const { rows } = ask('vx-dres-spu-list', { searchToken: `亚麻长衫${number}` });
  expect(rows).toMatchObject([{ id: val, stdprice1: 188, invNum: 12 }]);
});

test('answers lost again and again: still one style', async () => {
  const store = await newShirt();
  const { saveGoods } = GoodsApi;
  // Counts down with each attempt: 2 becomes 1 and 1 becomes 0, which both throw, then 0 becomes
  // -1 and the third attempt gets its answer. The server stores the goods all three times.
  let lost = 2;
  vi.spyOn(GoodsApi, 'saveGoods').mockImplementation(async (form) => {
    const answer = await saveGoods(form);
    lost -= 1;
    if (lost >= 0) throw new Error('no answer');
    return answer;
  });
  for (const price of [188, 187, 186]) {
    store.setProperty('stdprice1', price);
    // The first two attempts fail as planned, and the loop has to go on.
    await store.saving.save().catch(() => undefined);
  }
  const { rows } = ask('vx-dres-spu-list', { searchToken: `亚麻长衫${number}` });
  // One row with the last price. Attempts that were counted separately would show up as more rows
  // or as 24 or 36 pieces.
  expect(rows).toMatchObject([{ stdprice1: 186, invNum: 12 }]);
});

test('a removed size comes back with its own price, and a new one costs what the goods do', async () => {
  const store = await newShirt();
  store.setProperty('priceBySku', true);
  const [{ codeValue: colorId }] = store.colors;
  const { codeValue: sizeId } = store.sizes[2];
  store.stashPrices.set(skuPriceKey('stdprice1', { colorId, sizeId }), 259);
  const { val: goodsId } = await store.saving.save();
  // Reads from the server each time and gives undefined when the combination has no row of prices.
  const priceOf = () =>
    fields(goodsId).skuPrices.find(
      (sku: typeof store.uniformSku) => sku.colorId === colorId && sku.sizeId === sizeId,
    )?.stdprice1;
  expect(priceOf()).toBe(259);
  const edited = await opened({ type: 'edit', goodsId });
  runInAction(() => {
    // Drops the third size, the one with the price of 259, while both colours stay.
    edited.sizes = edited.sizes.slice(0, 2);
  });
  // The size still has pieces, and without this consent the save would be refused.
  edited.saving.confirmDeleteHasStockSpec = true;
  // True keeps the editor open on the same goods, which the restoring below needs, as the store
  // remembers what it deleted.
  await edited.saving.save(true);
  expect(priceOf()).toBeUndefined();
  await edited.restoreDeletedSkus();
  // The own price returns with the size instead of falling back to the 199 of the style.
  expect(priceOf()).toBe(259);
  expect(fields(goodsId).skuPrices).toContainEqual(expect.objectContaining({ stdprice1: 199 }));
});

test('a discount is shown in percent, also when the goods are opened again', async () => {
  const { val: goodsId } = await (await newShirt()).saving.save();
  // The server keeps a fraction. The form must keep it too and only the display multiplies: 0.85
  // is shown as 85. A form that held 85 would send a hundredfold discount back.
  ask('vx-dres-saveGoods', { id: goodsId, spuCommonDto: { discount: 0.85 } });
  const store = await opened({ type: 'edit', goodsId });
  expect(store.getPropertyShowValue('discount')).toBe(85);
  expect(store.getPropertyFormValue('discount')).toBe(0.85);
});

test('a save that stays goes on with the same goods, and asks again only after changes', async () => {
  const store = await newShirt();
  const { val } = await store.saving.save(true);
  // The form for new goods has turned into one that edits the saved style. A second save without
  // this would add another.
  expect([store.type, store.goodsId, store.hasChanges]).toEqual(['edit', val, false]);
  store.setProperty('name', '改名');
  expect(store.hasChanges).toBe(true);
  expect((await store.saving.save()).val).toBe(val);
  expect(fields(val).spuCommonDto.name).toBe('改名');
});

test('a correction of the stock that is saved asks nothing, and neither does looking', async () => {
  expect((await opened()).hasChanges).toBe(false);
  const { val: goodsId } = await (await newShirt()).saving.save();
  const store = await opened({ type: 'edit', goodsId });
  const [sku] = store.storages.values();
  // One combination is set to 9 past the store, as from another page. It had 2 of the 12 pieces,
  // so the total becomes 12 - 2 + 9 = 19.
  const billDetails = [{ ...sku, tenantSpuId: goodsId, commitNum: 9 }];
  ask('vx-dres-adjustInv', { billDetails });
  await store.stock.refreshInv({ spuId: goodsId });
  // The new numbers come from the server and are already saved, so they must not look like
  // something the user changed.
  expect([store.stockNum, store.hasChanges]).toEqual([19, false]);
});

test('goods of another trade have no sizes, and are sold like all others', async () => {
  const { user } = stores.userStore;
  // Replaces the user with a changed copy, so that whatever observes the user notices the other
  // trade.
  const setIndustry = (commonIndustry: number) =>
    runInAction(() => {
      if (user) stores.userStore.user = { ...user, extProps: { ...user.extProps, commonIndustry } };
    });
  setIndustry(2);
  const store = await opened();
  store.setProperty('name', '保温杯');
  store.stock.setSingle('7');
  store.setSingleBarcode('6901');
  const { val } = await store.saving.save();
  const [item] = await GoodsSvc.fetchGoodsItemsWithParams({ filterStr: '保温杯' });
  // Goods without sizes are stored under size 0 and still appear in the list from which goods are
  // sold.
  expect(item).toMatchObject({ tenantSpuId: val, sizeID: 0 });
  expect(fields(val)).toMatchObject({
    spuStockNum: [{ stockNum: 7, sizeId: 0 }],
    spuBarcodes: [{ barcode: '6901' }],
  });
  const edited = await opened({ type: 'edit', goodsId: val });
  edited.stock.setSingle('4');
  await edited.saving.save();
  // The match also checks the length: the correction has to meet the existing row, not add a
  // second one beside it.
  expect(fields(val).spuStockNum).toMatchObject([{ stockNum: 4 }]);

  // What came in colours and sizes before, or was added with the uniform one.
  for (const hasSizes of [true, false]) {
    setIndustry(1);
    const shirt = await newShirt();
    shirt.setProperty('enableColorSize', hasSizes);
    // Without sizes the pieces go into the single uniform row; with sizes the shirt keeps its 6
    // rows of 2.
    if (!hasSizes) shirt.stock.setSingle('3');
    const { val: goodsId } = await shirt.saving.save();
    const { spuCommonDto: former, spuStockNum } = fields(goodsId);
    setIndustry(2);
    // The same goods are now edited in a trade that shows no colours or sizes. A renaming must not
    // rewrite those codes to 0 or touch the pieces.
    const renamed = await opened({ type: 'edit', goodsId });
    renamed.setProperty('name', '改名');
    await renamed.saving.save();
    const { colorIds, sizeIds } = former;
    expect(fields(goodsId)).toMatchObject({
      spuCommonDto: { name: '改名', colorIds, sizeIds },
      spuStockNum,
    });
  }
  // Back to clothes, because the following tests choose colours and sizes again.
  setIndustry(1);
});

test('a copy has everything but code, barcodes and stock of its own', async () => {
  const { val: goodsId } = await (await newShirt()).saving.save();
  // An old date on the original makes it visible whether the copy took it over.
  ask('vx-dres-saveGoods', { id: goodsId, spuCommonDto: { marketDate: '2020-03-01' } });
  const copy = await opened({ type: 'add', goodsId });
  expect([copy.goodsId, copy.barCodes.size, copy.stockNum, copy.sizes.length]).toEqual([
    '',
    0,
    0,
    3,
  ]);
  const { val } = await copy.saving.save();
  expect(val).not.toBe(goodsId);
  // The original keeps its 2 pieces: a copy that starts at 0 must not be written to the old id.
  expect(fields(goodsId).spuStockNum[0].stockNum).toBe(2);
  expect(fields(val).spuCommonDto.marketDate).toBe(copy.getPropertyFormValue('marketDate'));
  // Dates of this form compare correctly as text. A copied '2020-03-01' would be smaller than
  // '2026' and fail here.
  expect(fields(val).spuCommonDto.marketDate > '2026').toBe(true);
});

test('a copy has the class and the supplier of its original as long as they are in use', async () => {
  const { val: goodsId } = await (await newShirt()).saving.save();
  const [{ id: classId }] = records('dres_style_class', { flag: 1 }, SESSION);
  const [{ id: orgSuppId }] = records('sc_org_supp', { flag: 1 }, SESSION);
  update('dres_style', goodsId, { classId, suppId: orgSuppId }, SESSION);
  // Sets whether the supplier is in use, brings that to the device and opens a copy. The second
  // call below puts the supplier back in use for later tests.
  const copied = async (flag: number) => {
    update('sc_org_supp', orgSuppId, { flag }, SESSION);
    await DbSyncSvc.execTask('sc_org_supp', true);
    const copy = await opened({ type: 'add', goodsId });
    return ['classId', 'orgSuppId'].map((key) => copy.getPropertyFormValue(key));
  };
  // A stopped supplier is left empty in the copy, while the class, which is still in use, stays.
  expect(await copied(0)).toEqual([classId, undefined]);
  expect(await copied(1)).toEqual([classId, orgSuppId]);
});

test('a removed size with stock is asked about each time, and can be brought back', async () => {
  const { val: goodsId } = await (await newShirt()).saving.save();
  const store = await opened({ type: 'edit', goodsId });
  const all = store.sizes;
  // Takes the first size away in both colours: 2 combinations with 4 pieces together.
  const remove = () =>
    runInAction(() => {
      store.sizes = all.slice(1);
    });
  remove();
  // The refusal carries a code, so the page can tell this question from other errors.
  await expect(store.saving.save(true)).rejects.toMatchObject({
    extErrorInfo: { subCode: -1102 },
  });
  store.saving.confirmDeleteHasStockSpec = true;
  await store.saving.save(true);
  expect(store.deleteSkus).toHaveLength(2);
  await store.restoreDeletedSkus();
  // The combinations return with their stock: 8 pieces were left, and the 4 removed ones make 12
  // again.
  expect([store.deleteSkus.length, store.stockNum]).toEqual([0, 12]);
  expect(store.sizes).toEqual(all);
  remove();
  // The consent from above was for one save. Removing the size again has to ask again, or pieces
  // could vanish unnoticed.
  await expect(store.saving.save(true)).rejects.toThrow();
});

test('when only the stock fails, the next attempt saves only that', async () => {
  const { val: goodsId } = await (await newScarf()).saving.save();
  expect(fields(goodsId).spuStockNum).toMatchObject([{ stockNum: 5 }]);
  const store = await opened({ type: 'edit', goodsId });
  store.stock.setSingle('3');
  // Fails once. The goods themselves were saved before this step, and only the number of pieces is
  // still to be sent.
  vi.spyOn(GoodsApi, 'adjustInv').mockRejectedValueOnce(new Error('忙'));
  await expect(store.saving.save()).rejects.toThrow('忙');
  // Set after the failed attempt, so it counts only the calls of the second one.
  const saveGoods = vi.spyOn(GoodsApi, 'saveGoods');
  await store.saving.save();
  expect(saveGoods).not.toHaveBeenCalled();
  expect(fields(goodsId).spuStockNum).toMatchObject([{ stockNum: 3 }]);
});

test('when only the stock fails, what was saved beside it is nobody else’s change', async () => {
  const { val: goodsId } = await (await newScarf()).saving.save();
  const store = await opened({ type: 'edit', goodsId });
  store.stock.setSingle('3');
  store.setProperty('stdprice1', 90);
  vi.spyOn(GoodsApi, 'adjustInv').mockRejectedValueOnce(new Error('忙'));
  await expect(store.saving.save()).rejects.toThrow('忙');
  // Presses the first button of any question, so that an unexpected one can't leave the save
  // waiting. That none appeared is checked below.
  const alert = vi
    .spyOn(AppAlert, 'alert')
    .mockImplementation((_title, _message, buttons) => buttons?.[0].onPress?.());
  store.setProperty('stdprice1', 80);
  // The server now has 90, which differs from what was loaded. The store has to know that this 90
  // was its own, or it would ask whether to overwrite somebody's price.
  await store.saving.save();
  expect(alert).not.toHaveBeenCalled();
  expect(fields(goodsId)).toMatchObject({
    spuCommonDto: { stdprice1: 80 },
    spuStockNum: [{ stockNum: 3 }],
  });
});

test('when only the stock fails, what was typed meanwhile or changed back since is saved too', async () => {
  const { val: goodsId } = await (await newScarf()).saving.save();
  const store = await opened({ type: 'edit', goodsId });
  const { saveGoods } = GoodsApi;
  const setPrice = (price: number) => store.setProperty('stdprice1', price);
  store.stock.setSingle('3');
  setPrice(90);
  // The remark is typed while the stock is being saved, after the goods have been sent. It is in
  // no request so far and must still count as a change.
  vi.spyOn(GoodsApi, 'adjustInv').mockImplementationOnce(async () => {
    store.setProperty('rem', '橱窗');
    throw new Error('忙');
  });
  await expect(store.saving.save()).rejects.toThrow('忙');
  setPrice(80);
  // The server takes the 80, but the store only sees an error.
  vi.spyOn(GoodsApi, 'saveGoods').mockImplementationOnce(async (form) => {
    await saveGoods(form);
    throw new Error('no answer');
  });
  await expect(store.saving.save()).rejects.toThrow();
  // The 90 equals the last price that the server confirmed. Compared with that alone nothing would
  // have changed, and the 80 would remain on the server.
  setPrice(90);
  await store.saving.save();
  expect(fields(goodsId)).toMatchObject({
    spuCommonDto: { stdprice1: 90 },
    spuExtraDto: { rem: '橱窗' },
    spuStockNum: [{ stockNum: 3 }],
  });
});

test('what others change is shown, unless something typed would be lost', async () => {
  const { val: goodsId } = await (await newShirt()).saving.save();
  const store = await opened({ type: 'edit', goodsId });
  // A colleague's change goes straight to the server while this store stays open.
  ask('vx-dres-saveGoods', { id: goodsId, spuExtraDto: { rem: '新备注' } });
  await store.reload();
  expect(store.getPropertyShowValue('rem')).toBe('新备注');
  store.setProperty('name', '我的名字');
  ask('vx-dres-saveGoods', { id: goodsId, spuExtraDto: { rem: '更新' } });
  // Now there is unsaved input, so reloading must not replace the name with the one on the server.
  await store.reload();
  expect(store.getPropertyShowValue('name')).toBe('我的名字');
});

test('both people’s changes of a style stay, and what both changed is asked about', async () => {
  const { val: goodsId } = await (await newShirt()).saving.save();
  // Shows nothing and presses nothing. The first save has to get through without an answer, since
  // the two people changed different fields.
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const store = await opened({ type: 'edit', goodsId });
  store.setProperty('name', '我的名字');
  ask('vx-dres-saveGoods', {
    id: goodsId,
    spuCommonDto: { stdprice1: 188 },
    spuExtraDto: { rem: '更新' },
  });
  await store.saving.save(true);
  // Only the changed name may be sent. Sending the whole form would put the old price and the
  // empty remark over the colleague's.
  expect(fields(goodsId)).toMatchObject({
    spuCommonDto: { name: '我的名字', stdprice1: 188 },
    spuExtraDto: { rem: '更新' },
  });
  // The user is told which of the other person's changes were kept, by the names of the fields.
  expect(alert).toHaveBeenCalledWith('提示', expect.stringMatching(/保留.*备注/));
  expect(store.getPropertyShowValue('rem')).toBe('更新');

  // This time both change the same field, to 177 here and to 166 there, which nobody but the user
  // can decide.
  store.setProperty('stdprice1', 177);
  ask('vx-dres-saveGoods', { id: goodsId, spuCommonDto: { stdprice1: 166 } });
  alert.mockImplementation((_title, message, buttons) => {
    expect(message).toContain('166（您填写的是 177）');
    // The button is found by its text, so the test doesn't depend on the order of the buttons.
    buttons?.find(({ text }) => text === '保留他人的')?.onPress?.();
  });
  await store.saving.save();
  expect(fields(goodsId).spuCommonDto.stdprice1).toBe(166);
});

test('a style that was deleted while somebody edits it comes back, if he wants that', async () => {
  const { val: goodsId } = await (await newShirt()).saving.save();
  const store = await opened({ type: 'edit', goodsId });
  const session = { unitId: 1, userId: 101 } as Session;
  // Deleting sets a flag and leaves the record, which is why the style can come back under its old
  // id.
  update('dres_style', goodsId, { flag: -1 }, session);
  store.setProperty('stdprice1', 150);
  const alert = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
    buttons?.find(({ text }) => text === '继续')?.onPress?.();
  });
  await store.saving.save();
  // Each call becomes one text of its title, message and buttons, so the words are found wherever
  // they stand.
  expect(alert.mock.calls.map(String).join()).toContain('已被删除');
  // The flag is 1 again and the new price was stored in the same save.
  expect(find('dres_style', goodsId, session)).toMatchObject({ flag: 1, stdprice1: 150 });
});

test('after a lost answer nobody’s price is put back', async () => {
  const { val: goodsId } = await (await newShirt()).saving.save();
  vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const store = await opened({ type: 'edit', goodsId });
  store.setProperty('name', '第一次');
  const { saveGoods } = GoodsApi;
  vi.spyOn(GoodsApi, 'saveGoods').mockImplementationOnce(async (form) => {
    await saveGoods(form);
    throw new Error('没有网络');
  });
  await expect(store.saving.save()).rejects.toThrow('没有网络');
  // A colleague sets the price after the save whose answer was lost.
  ask('vx-dres-saveGoods', { id: goodsId, spuCommonDto: { stdprice1: 155 } });
  store.setProperty('name', '第二次');
  await store.saving.save();
  // The second attempt must send the new name without its old price of 199, or the colleague's 155
  // would be undone.
  expect(fields(goodsId).spuCommonDto).toMatchObject({ name: '第二次', stdprice1: 155 });
});

// Each row has one reason to be refused. A name of blanks counts as none, and 366 is the first
// number above the limit. That row also switches colours and sizes off, so that their absence
// can't be the reason.
test.each([
  ['no name', { name: '  ' }, '名称'],
  ['a year and a day', { name: 'a', saleCycle: 366, enableColorSize: false }, '365'],
  // Until somebody says otherwise, clothes come in some.
  ['no colours and sizes', { name: 'a' }, '颜色'],
])('refused before it is sent: %s', async (_reason, values, message) => {
  const store = await opened();
  for (const [key, value] of Object.entries(values)) store.setProperty(key, value);
  await expect(store.check()).rejects.toThrow(message);
});

test.each([
  ['colors', '请选择颜色，只有一种的选“均色”'],
  ['sizes', '请选择尺码，只有一种的选“均码”'],
] as const)(
  'who has chosen no %s reads what to choose for goods in a single one',
  async (kind, message) => {
    // Starts from a complete style and empties one list, so the message can only be about that
    // one.
    const store = await newShirt();
    runInAction(() => {
      store[kind] = [];
    });
    await expect(store.check()).rejects.toThrow(message);
  },
);

test('prices follow the supplier, exactly and by the newest purchase price', async () => {
  await setParameters({ init_price_from_supp_purprice: '1' });
  const store = await opened();
  const suppliers: { id: number; name: string; calcPriceConfig: string }[] = ask('vx-syncdata', {
    table: 'sc_org_supp',
  }).rows;
  // Takes the first supplier that has a rule for prices; with others the retail price wouldn't
  // follow.
  const supplier = suppliers.find(({ calcPriceConfig }) => calcPriceConfig);
  store.setProperty('orgSuppId', supplier?.id, supplier?.name);
  store.setProperty('purPrice', 50);
  // The second price comes before the first has been calculated. The result has to belong to 110,
  // whichever answer arrives last.
  store.setProperty('purPrice', 110);
  // The calculation runs in the background, and reading the price earlier could still show the old
  // one.
  await store.prices.settled();
  // 110 × 2.4 = 264, which ends in 9 then.
  expect(store.getPropertyFormValue('stdprice1')).toBe(269);
  await setParameters({ init_price_from_supp_purprice: '0' });
});

test('a price that was entered for the whole style holds for each colour and size', async () => {
  const store = await newShirt();
  store.setProperty('priceBySku', true);
  const [first] = store.storages.values();
  // One combination gets its own price. The others have none of their own and take the 199 of the
  // style, which gives the range from 199 to 209.
  store.stashPrices.set(skuPriceKey('stdprice1', first), 209);
  const { val } = await store.saving.save();
  const { priceRange } = fields(val);
  expect(priceRange.stdprice1).toEqual({ minPrice: 199, maxPrice: 209 });
});

test('with prices by colour and size each of them follows the brand', async () => {
  await setParameters({ enable_province_proxy: '1' });
  const store = await newShirt();
  // Takes a brand whose rules mention the retail price, since others would change nothing here.
  const [brand] = ask('vx-syncdata', { table: 'sc_dict' }).rows.filter(
    ({ props }: { props?: string }) => props?.includes('stdprice1'),
  );
  store.setProperty('priceBySku', true);
  store.setProperty('brandId', brand.codeValue, brand.codeName);
  store.setProperty('tagPrice', 110);
  await store.prices.settled();
  // The last colour and the last size: the rule has to reach every combination, not just the first
  // row.
  const sku = { colorId: store.colors[1].codeValue, sizeId: store.sizes[2].codeValue };
  expect(store.stashPrices.get(skuPriceKey('stdprice1', sku))).toBe(99);
  // With prices by colour and size the brand's price goes to the combinations, and the price of
  // the style itself stays.
  expect(store.getPropertyFormValue('stdprice1')).toBe(199);
  await setParameters({ enable_province_proxy: '0' });
});

test('the device names the properties of goods of which the server tells only the codes', async () => {
  // Needs a style with codes in all these fields, as an empty field would have no name to compare.
  const [style] = records('dres_style', { flag: 1, servFlag: 0 }, SESSION).filter(
    ({ spuProps, season, suppId }) => spuProps?.length && season && suppId,
  );
  await DbSyncSvc.execTasks(['dres_style_class', 'sc_org_supp'], true);
  const named = await GoodsApi.fetchGoodsDetails(style.id, SESSION.shopId);
  // Takes the server's names out of its answer. What remains is an answer with codes only, which
  // the device then has to complete.
  const { vxCaption, ...spuExtraDto } = named.spuExtraDto;
  const known = Object.fromEntries(Object.entries(vxCaption ?? {}).filter(([, name]) => name));
  // Makes sure that there are names to compare. Two empty lists would be equal as well.
  expect(Object.keys(known)).toEqual(expect.arrayContaining(['classId', 'brandId', 'season']));
  const goods = await withPropertyNames({ ...named, spuExtraDto });
  expect(goods.spuExtraDto.vxCaption).toEqual(known);
});

/** What a label has to say, and what few shops enter: at first the editor has no rows for it. */
const UNSEEN = [
  'gradeId',
  'safetyCatId',
  'inspecterId',
  'originId',
  'execStdId',
  'liningId',
] as const;

test('goods that were on sale for longer than can be entered are changed and copied, with all that no row shows', async () => {
  const known = records('dres_style', { flag: 1 }, SESSION);
  // Takes for each field the code of the first style that has one, so the values are real entries
  // of the shop.
  const codes = UNSEEN.map((name) => [name, known.find((style) => style[name])?.[name]]);
  const spuProps = known.find((style) => style.spuProps?.length)?.spuProps;
  const { val: goodsId } = await (await newShirt()).saving.save();
  // Written directly, because the editor refuses more than 365 days for a value that is entered.
  update(
    'dres_style',
    goodsId,
    { ...Object.fromEntries(codes), spuProps, saleCycle: 1200 },
    SESSION,
  );

  const edited = await opened({ type: 'edit', goodsId });
  edited.setProperty('stdprice1', 210);
  // The 1200 days were not changed here, so the check has to let them pass. Otherwise such goods
  // could never be edited again.
  await edited.check();
  await edited.saving.save();
  expect(find('dres_style', goodsId, SESSION)).toMatchObject({ stdprice1: 210, saleCycle: 1200 });

  const copy = await opened({ type: 'add', goodsId });
  await copy.check();
  const { val } = await copy.saving.save();
  // The copy is new goods and falls under the limit: 1200 becomes 365. The codes that no row shows
  // come along unchanged.
  const saved = { ...Object.fromEntries(codes), spuProps, saleCycle: 365 };
  expect(find('dres_style', val, SESSION)).toMatchObject(saved);
});

test('new goods keep their national barcode, and are shared, though the shop hides these rows', async () => {
  const { commonStore, shopManageStore } = stores;
  const before = commonStore.goodUIConfig;
  await shopManageStore.loadAllShops();
  runInAction(() => {
    // Leaves three rows in the form. Hiding a row must not keep its value from being sent.
    commonStore.goodUIConfig = { selfView: { tds: 'name,code,stdprice1' } };
  });
  const store = await opened();
  const found = new GoodsEditCloudImportStore('6901234567892');
  await found.load();
  await store.addWithGbCode((await found.importGoods()).data);
  store.setProperty('isPublic', true);
  const { val } = await store.saving.save();
  runInAction(() => {
    commonStore.goodUIConfig = before;
  });
  expect(find('dres_style', val, SESSION)).toMatchObject({ gbCode: '6901234567892', isPublic: 1 });
});

test('prices that follow from two others come from both, whichever answer is the later', async () => {
  const [wholesale] = records('sc_dict', { typeId: DictType.priceType, codeValue: 3 }, SESSION);
  // Makes the third price follow from the purchase price with a factor of 2, while the second one
  // follows from the retail price.
  const fromCost = {
    autoCountSalesPrice: 1,
    srcPriceType: 0,
    discount: 2,
    fixedNum: 0,
    isRound: 1,
  };
  update('sc_dict', wholesale.id, { props: JSON.stringify(fromCost) }, SESSION);
  // The price types were loaded before the rule changed, so they are read again.
  await stores.priceTypeStore.getPriceItems();
  const { val: goodsId } = await (await newShirt()).saving.save();
  const store = await opened({ type: 'edit', goodsId });
  const { calculatePrices } = GoodsApi;
  const calculation = vi.spyOn(GoodsApi, 'calculatePrices');
  // Gets its real value when the promise below is created, since that function runs at once. It is
  // never called before that.
  let answerFirst = () => {};
  const isWanted = new Promise<void>((resolve) => {
    answerFirst = resolve;
  });
  // The first calculation is done at once but its answer is held back until answerFirst() is
  // called. The second one passes it on the way.
  calculation.mockImplementationOnce(async (form) => {
    const answer = await calculatePrices(form);
    await isWanted;
    return answer;
  });
  // The order decides which answer is late: that of the purchase price is held, that of the retail
  // price comes through.
  for (const [key, price] of [
    ['purPrice', 100],
    ['stdprice1', 1000],
  ] as const) {
    store.changeProperty(key, price);
    store.prices.commonCalPrice(key, price);
  }
  // 95 percent of 1000 arrives while the other answer is still held.
  await vi.waitFor(() => expect(store.getPropertyFormValue('stdprice2')).toBe(950));
  answerFirst();
  // Nothing waits for the late answer explicitly, so the save has to do it. Then both results are
  // there: 950 from the retail price and 100 × 2 = 200 from the purchase price.
  await store.saving.save();
  expect(fields(goodsId).spuCommonDto).toMatchObject({
    stdprice1: 1000,
    stdprice2: 950,
    stdprice3: 200,
  });
  // Puts the former rule back, as the wholesale price of other tests would follow it too.
  update('sc_dict', wholesale.id, { props: wholesale.props }, SESSION);
});

test('a colour that is corrected takes its pieces and their labels along, also those sold meanwhile', async () => {
  const { val: goodsId } = await (await newShirt()).saving.save();
  const store = await opened({ type: 'edit', goodsId });
  const [former, other] = store.colors;
  const [{ codeValue: sizeId }] = store.sizes;
  const labelOf = (colorId: number) =>
    fields(goodsId).spuBarcodes.find(
      (row: typeof store.uniformSku) => row.colorId === colorId && row.sizeId === sizeId,
    )?.barcode;
  // Reads the ledger of the one shop, so it shows the pieces of a colour even when the style no
  // longer lists it.
  const numOf = (colorId: number) => total('stock', 11, goodsId, colorId, sizeId);
  const label = labelOf(former.codeValue);
  const colors = await DictSvc.getItems('color');
  // A shirt takes the first two of these colours, so the third is one that this style doesn't
  // have.
  const { codeValue, codeName } = colors.filter(({ props }) => !props)[2];
  runInAction(() => {
    // The new colour takes the place of the former one in the list, which marks it as a correction
    // instead of a removal and an addition.
    store.colors = [{ codeValue, codeName, name: codeName }, other];
  });
  // All 12 pieces are still counted, now with some under the new colour, and this counts as a
  // correction of the stock.
  expect([store.stockNum, store.stock.isCorrected]).toEqual([12, true]);
  // Meanwhile the server's number for the former colour goes from 2 to 1, as after a sale.
  ask('vx-dres-adjustInv', {
    invId: 11,
    billDetails: [{ tenantSpuId: goodsId, colorId: former.codeValue, sizeId, commitNum: 1 }],
  });
  // Where only other shops have some, these change, too.
  store.storages.replace([...store.storages].map(([key, row]) => [key, { ...row, stockNum: 0 }]));
  // With nothing in this shop there is no number to correct, yet the move still has to be sent for
  // the sake of the others.
  expect(store.stock.isCorrected).toBe(true);
  // Reads the real numbers again in place of the zeros, and with them the piece that is missing
  // now.
  await store.stock.refreshInv();
  store.saving.confirmDeleteHasStockSpec = true;
  await store.saving.save(true);
  // The new colour gets the 1 piece that is left, not the 2 that were there on opening. The
  // barcode moves with it, so labels already on the goods stay valid.
  expect([numOf(codeValue), numOf(former.codeValue), labelOf(codeValue)]).toEqual([1, 0, label]);
  // 12 less the one that went leaves 11. The former colour isn't offered for restoring, as it was
  // not deleted but replaced.
  expect([store.stockNum, store.deleteSkus]).toEqual([11, []]);
});

test('pieces of goods that lose their colours and sizes are counted once', async () => {
  const { val: goodsId } = await (await newShirt()).saving.save();
  const store = await opened({ type: 'edit', goodsId });
  store.setProperty('enableColorSize', undefined);
  // The six rows are added up into the single one: 6 × 2 = 12.
  expect(store.stockNum).toBe(12);
  store.stock.setSingle('10');
  store.saving.confirmDeleteHasStockSpec = true;
  await store.saving.save(true);
  // The 10 replace the former 12. If the old rows still counted, the total would be 22.
  expect([store.stockNum, store.deleteSkus]).toEqual([10, []]);
});

test('a copy of goods on offer is sold at its own price', async () => {
  // Makes the third price the one at which goods on offer are sold.
  await setParameters({ sales_special_stdprice: '3' });
  const original = await newShirt();
  original.setProperty('special', true);
  original.setProperty('stdprice3', 80);
  const { val: goodsId } = await original.saving.save();
  const copy = await opened({ type: 'add', goodsId });
  // Neither the offer nor its price of 80 comes along, so the copy costs its retail price of 199.
  expect(
    ['special', 'stdprice3', 'stdprice1'].map((key) => copy.getPropertyFormValue(key)),
  ).toEqual([undefined, undefined, 199]);
  await setParameters({ sales_special_stdprice: '' });
});

test('the member price follows the retail price also for who may not type it, and nothing else passes', async () => {
  // Changes who is logged in for the rest of the run, which is why this test stands at the end.
  await openTestShopAs('13800000002');
  const { id: roleId, funcs } = records('role', { code: 'manager' }, SESSION)[0];
  // The right is taken away on both sides: in the role, by which the server decides, and in the
  // device's list, by which the editor does.
  const isGiven = ({ id }: { id: string }) => id !== Features.goods.goodsEditStdprice2;
  update('role', roleId, { funcs: funcs.filter(isGiven) }, SESSION);
  const { commonStore } = stores;
  runInAction(() => {
    commonStore.features = commonStore.features.filter(isGiven);
  });
  const [one, other] = records('dres_style', { flag: 1, priceBySku: 0, servFlag: 0 }, SESSION);
  const store = await opened({ type: 'edit', goodsId: one.id });
  store.changeProperty('stdprice1', 1000);
  store.prices.commonCalPrice('stdprice1', 1000);
  await store.prices.settled();
  // The user can't type this price, but it follows as 95 percent of 1000 and the server has to
  // accept it.
  expect(store.getPropertyFormValue('stdprice2')).toBe(950);
  await store.saving.save();
  expect(find('dres_style', one.id, SESSION)).toMatchObject({ stdprice1: 1000, stdprice2: 950 });

  const shirt = await newShirt();
  shirt.setProperty('priceBySku', true);
  const { val: goodsId } = await shirt.saving.save();
  const edited = await opened({ type: 'edit', goodsId });
  const [sku] = edited.storages.values();
  // The same for a single combination: 2000 is entered, and the member price of 1900 has to come
  // with it.
  edited.stashPrices.set(skuPriceKey('stdprice1', sku), 2000);
  await edited.saving.save();
  const { colorId, sizeId } = sku;
  expect(fields(goodsId).skuPrices).toContainEqual(
    expect.objectContaining({ colorId, sizeId, stdprice1: 2000, stdprice2: 1900 }),
  );

  // Written to the server directly, so the device has to load the parameter again before the next
  // form opens.
  saveParam('unit', SESSION.unitId, 'enable_province_proxy', '1', SESSION);
  await reloadParameters(['enable_province_proxy']);
  const brand = records('sc_dict', { typeId: DictType.brand, flag: 1 }, SESSION)[0];
  // With a tag price of 500 this gives 500 × 0.9 = 450 for retail and 500 × 0.8 = 400 for members.
  const ratios = { stdprice1: '0.9', stdprice2: '0.8', priceIntegerMethod: 1, mantissa: '' };
  update('sc_dict', brand.id, { props: JSON.stringify(ratios) }, SESSION);
  const branded = await opened({ type: 'edit', goodsId });
  branded.setProperty('brandId', brand.codeValue, brand.codeName);
  branded.setProperty('tagPrice', 500);
  await branded.prices.settled();
  // The brand's price takes the place of the 1900 that the combination had before.
  expect(branded.stashPrices.get(skuPriceKey('stdprice2', sku))).toBe(400);
  await branded.saving.save();
  expect(fields(goodsId).skuPrices).toContainEqual(
    expect.objectContaining({ colorId, sizeId, stdprice1: 450, stdprice2: 400 }),
  );
  saveParam('unit', SESSION.unitId, 'enable_province_proxy', '0', SESSION);

  // A member price of 1 doesn't follow from 1000, so it counts as typed and the server has to
  // refuse the whole form.
  const typed = { id: other.id, spuCommonDto: { stdprice1: 1000, stdprice2: 1 } };
  // Wrapped in a function because ask() throws at once instead of returning a promise that fails.
  expect(() => ask('vx-dres-saveGoods', typed)).toThrow();
  // The missing right must not block a save that leaves the prices out.
  ask('vx-dres-saveGoods', { id: other.id, spuCommonDto: { name: 'Only the name' } });
  expect(find('dres_style', other.id, SESSION)?.stdprice2).toBe(other.stdprice2);
});
