// @vitest-environment jsdom
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { Rec } from '../../../server/core/records/record';
import { localAdapter } from '../../../server/testShop';
import { answerWith, ask, openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { t } from '../../core/texts/i18n';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { NetClient } from '../../net/NetClient';
import { UploadSvc } from '../../net/UploadSvc';
import type { TicketRow } from '../ticket/TicketApiSvc';
import { openScanStorage } from './openScanStorage';
import { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import { submitScanStorage } from './submitScanStorage';

beforeAll(async () => {
  await openTestShop();
  NetClient.setRequestConfig({ adapter: localAdapter });
  await DbSyncSvc.execTasks(['sc_org_supp'], true);
});

beforeEach(() => {
  vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons = []) => {
    // The double presses the first button with one of these texts and ignores `onSuppressed`.
    // `choose` settles only through a press or `onSuppressed`, so a question offering neither text
    // would leave `openScanStorage` waiting.
    buttons.find(({ text }) => ['直接入库', '不恢复'].includes(text ?? ''))?.onPress?.();
  });
});

/** A sale of the wholesaler whose goods aren't in stock yet. */
async function open() {
  const { rows } = ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1, doneFlag: 0 });
  const { sn, epid, billId } = rows.find(({ type }: TicketRow) => type === '1');
  const store = new ScanStorageStoreV2({ sn, epid, billid: billId });
  // The page counts as open throughout, so no step of the entry flow is cut short by `isActive`.
  await openScanStorage(store, () => true);
  return store;
}

test.each<[string, (store: ScanStorageStoreV2) => void]>([
  ['that the goods are shared', (store) => store.setPublic(true)],
  [
    'that a style has barcodes of its own',
    ({ edits, styles }) => edits.updateUseProviderBarcodeState(styles[0], false),
  ],
])('a draft remembers %s, if nothing else', async (_case, decide) => {
  const store = await open();
  // Opening a bill must not count as an edit by itself, otherwise the check after `decide` would
  // prove nothing.
  expect(store.stash.hasUserEditedStashData).toBe(false);
  decide(store);
  expect(store.stash.hasUserEditedStashData).toBe(true);
});

test('what the goods editor saved is taken over while pictures are on their way', async () => {
  // This promise never settles, so the upload is still under way when the editor's result comes
  // in.
  vi.spyOn(UploadSvc, 'uploadPicture').mockReturnValue(new Promise(() => undefined));
  const store = await open();
  const [style] = store.styles;
  const asset = { id: 'a', uri: 'a', width: 1, height: 1 };
  store.batchImageUpload.start(
    [{ spuOrigId: style.id, docIds: [] }],
    [{ spuOrigId: style.id, asset }],
  );
  // The editor hands back pictures as well. Its id and code are taken over, but 'former' must not
  // replace what is being uploaded.
  store.edits.updateGoods(style, { goodsId: 5, code: 'SAVED-1', flag: true, docIds: 'former' });
  expect(style.edit).toMatchObject({ goodsId: 5, code: 'SAVED-1' });
  expect(style.docIds).not.toContain('former');
});

test('goods with several fabrics keep them all when the editor has saved them', async () => {
  const store = await open();
  const [style] = store.styles;
  // No style is named here, and the value 9 comes first. The line below must still carry the
  // style's own '3,7', so the editor's later result wins over it.
  await store.updateProps(undefined, 'inmaterial', { value: 9, showValue: '棉' });
  const restoreProps = {
    inmaterial: { value: '3,7', showValue: '麻,丝' },
    brandId: { value: '0', showValue: '' },
  };
  store.edits.updateGoods(style, { goodsId: 5, flag: true, restoreProps });
  const [line] = store.bill.genDetails();
  expect(line).toMatchObject({ inmaterial: '3,7' });
  // A brand with the value '0' is left out of the line altogether, not sent as '0'.
  expect(line).not.toHaveProperty('brandId');
});

test('pictures that were on their way when the list was closed arrive when it is opened again', async () => {
  const upload = vi.spyOn(UploadSvc, 'uploadPicture').mockReturnValue(new Promise(() => undefined));
  const store = await open();
  const [{ id: spuOrigId }] = store.styles;
  const asset = { id: 'b', uri: 'b', width: 1, height: 1 };
  store.batchImageUpload.start([{ spuOrigId, docIds: ['former'] }], [{ spuOrigId, asset }]);
  // The draft is written while the upload still hangs, so it has to hold the picture that was not
  // finished.
  await store.stash.stash();
  // This serves later calls only, as the first promise stays open. 'new' can therefore come only
  // from an upload that the reopened list starts itself.
  upload.mockResolvedValue('new');
  // The default answer from `beforeEach` turns drafts down, so this test needs its own, which
  // takes the draft back.
  vi.mocked(AppAlert.alert).mockImplementation((_title, _message, buttons = []) => {
    buttons.find(({ text }) => text === '恢复')?.onPress?.();
  });
  const later = await open();
  // The upload goes on after `open` has returned, hence the waiting. The new picture has to come
  // after the former one.
  await vi.waitFor(() => expect(later.styles[0].docIds).toEqual(['former', 'new']));
  await later.stash.disableStashAfterCommit();
});

test('once the supplier is chosen, what stands in the way of his goods is marked until they are covered', async () => {
  const store = await open();
  const style = store.styles[0];
  const goods = (form: object) =>
    ask('vx-dres-spu-list', { pageSize: 0, ...form }).rows as Rec<'dres_style'>[];
  const own = new Set(goods({ ignoreChainSpu: 1 }).map(({ id }) => id));
  // Of the head office's goods, too.
  const code = goods({}).find(({ id }) => !own.has(id))?.code;
  // `isStrictMatch` 0 makes the style a target for a typed code; otherwise `errors` would drop
  // conflicts about the code. `style.id` was fixed in the constructor, so the edits still find the
  // style after `spuOrigId` changes.
  Object.assign(style.record, { isStrictMatch: 0, providerStyleCode: code, spuOrigId: -1 });
  const [supplier] = ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows;
  await store.updateProvider(supplier);
  expect(store.conflicts.preConflictSPUs).toEqual([style]);
  // Covering doesn't remove the repeated code from `errors`; it marks it as handled, and that is
  // enough to clear the list.
  store.edits.updateCoverState(style);
  expect(store.conflicts.preConflictSPUs).toEqual([]);
});

/** A style of the bill has the code of goods that the shop has stopped. */
async function openWithStopped(code: string) {
  const common = { name: '旧款', code, purPrice: 29, stdprice1: 70, colorIds: 1, sizeIds: 8 };
  const { val: tenantSpuId } = ask('vx-dres-saveGoods', { spuCommonDto: common });
  // The goods are stopped before the sync and before the bill is opened, so that the local table
  // is read again after the change.
  ask('vx-dres-spu-disableByWhere', { spuRange: { tenantSpuIds: tenantSpuId } });
  await DbSyncSvc.execTasks(['dres_style'], true);
  const store = await open();
  const [style] = store.styles;
  // The negated id of the goods just saved differs from one call to the next, so two tests don't
  // share a `spuOrigId`.
  const unknown = { isStrictMatch: 0, spuOrigId: -tenantSpuId };
  Object.assign(style.record, unknown, { providerStyleCode: code });
  // It asks the server afresh at each call, so it shows what storing did to the goods and not what
  // the store believes.
  const isStopped = () => ask('vx-dres-fetchGoodsDetails', { tenantSpuId }).spuCommonDto.flag === 0;
  return { store, style, isStopped };
}

test('goods whose code the shop has stopped get a new one, and nobody is asked to sell the old ones again', async () => {
  const { store, style, isStopped } = await openWithStopped('STOPPED-1');
  const asked = answerWith('取消');
  expect(await submitScanStorage(store)).toBeUndefined();
  // The whole list of titles is compared: one question about the open conflict, and none about
  // selling the stopped goods again.
  expect(asked.mock.calls.map(([title]) => title)).toEqual([
    t('num_conflicting_goods_unprocessed', { num: 1 }),
  ]);
  expect(store.dataSource.every((row) => row.style === style)).toBe(true);
  await store.plans.generateConflictBatchNew();
  // All goods are in sight again, also when another code clashes later.
  const all = () => new Set(store.dataSource.map((row) => row.style)).size;
  expect(all()).toBe(store.styles.length);
  // Typing the stopped code again brings the conflict back after it was solved. The list must keep
  // showing all styles this time, and not shrink to the one in conflict.
  store.edits.updateCustomEdit(style.id, { code: 'STOPPED-1' });
  expect([store.conflicts.preConflictSPUs.length, all()]).toEqual([1, store.styles.length]);
  await store.plans.generateConflictBatchNew();
  expect((await submitScanStorage(store))?.val).toBeGreaterThan(0);
  expect(isStopped()).toBe(true);
});

test('goods that become those that the shop has stopped are sold again, if somebody wants it', async () => {
  const { store, style, isStopped } = await openWithStopped('STOPPED-2');
  // Without the supplier's barcodes, a repeated barcode counts as handled and can't hold up the
  // submission.
  store.edits.updateUseProviderBarcodeState(style, false);
  store.prices.savePrices(style, { stdprice1: 70 });
  // The supplier's code now differs from the stopped one, so 'STOPPED-2' reaches the style only as
  // the code typed in the next step.
  style.record.providerStyleCode = 'NEW-2';
  await store.edits.updateSPUCode(style, 'STOPPED-2');
  store.edits.updateCoverState(style);
  answerWith('启用并继续');
  expect((await submitScanStorage(store))?.val).toBeGreaterThan(0);
  expect(isStopped()).toBe(false);
});

test('who got fewer pieces than the bill says is led to the setting that lets him change them', async () => {
  const { edits, styles } = await open();
  const [style] = styles;
  const [{ colorId, color, sizeId, size }] = style.rows;
  // One piece fewer than the bill says: with 10 on the bill, 9 are spread while 10 is still passed
  // as the total.
  const spread = [{ colorId, color, sizeId, size, stockNum: style.num - 1 }];
  const complete = () => edits.completeMergeReallocation(style, spread, style.num);
  // `complete` is handed over uncalled so that `expect` can catch the error. A text given to
  // `toThrow` need only be part of the message.
  expect(complete).toThrow(`设置里打开“${t('scanEditNumbers')}”`);
});
