// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { BillDetailItem } from '../bill/editor/BillDetailItem';
import { SaleEditorStore } from '../bill/sale/SaleEditorStore';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { CommonStore } from '../core/CommonStore';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { setupLogger } from '../core/usage/AppLogger';
import { DbSyncCore } from '../db/DbSyncCore';
import { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { afterPaint } from '../platform/afterPaint';
import { sounds } from '../platform/sounds';
import { OperationSounds } from './OperationSounds';
import { ScanBillAdaptor } from './ScanBillAdaptor';
import { SmartScannerAddGoodsSvc } from './SmartScannerAddGoodsSvc';
import { SmartScannerSvc } from './SmartScannerSvc';

setupLogger();
stores.commonStore = new CommonStore();

const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
const toast = vi.spyOn(Toast, 'show').mockReturnValue();
vi.spyOn(Toast, 'showAtTop').mockImplementation(toast);
const sound = vi.spyOn(sounds, 'play').mockResolvedValue();
vi.spyOn(GoodsSvc, 'fetchGoodsItemWithBarcode').mockImplementation(async (code) => {
  if (code !== 'unknown') return new GoodsItem({ code, name: '衬衫', unitName: '件' });
  // The goods before it are seen by then.
  await new Promise<void>(afterPaint);
  return undefined;
});

vi.spyOn(GoodsSvc, 'fetchStoppedGoods').mockResolvedValue(undefined);
vi.spyOn(GoodsSvc, 'fetchStyleVariants').mockResolvedValue([]);
vi.spyOn(DbSyncCore, 'isWholeSync').mockResolvedValue(false);

beforeEach(() => vi.clearAllMocks());

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

test('codes are added one after the other, and each gets its answer', async () => {
  const added: string[] = [];
  const service = new SmartScannerAddGoodsSvc();
  service.start(async ({ code }) => {
    if (code === 'A1') await wait(30);
    if (code === 'soldOut') throw new Error('库存不足');
    added.push(code);
  });
  for (const code of ['A1', 'unknown', 'soldOut', 'A|2\r\n']) SmartScannerSvc.dispatch(code);
  await vi.waitFor(() => expect(added).toEqual(['A1', 'A2']));
  // Who hears nothing finds what was refused still on the screen, and the next goods under it.
  expect(alert.mock.calls).toEqual([
    ['没有匹配的结果', expect.stringContaining('unknown')],
    ['库存不足'],
  ]);
  const confirmed = ['[A1] 衬衫，成功添加一件', '[A2] 衬衫，成功添加一件'];
  await vi.waitFor(() => expect(toast.mock.calls.map(([text]) => text)).toEqual(confirmed));
  await vi.waitFor(() => expect(sound).toHaveBeenCalledTimes(4));
  service.stop();
});

test('whoever leaves stopped goods out goes on scanning', async () => {
  const stopped = { code: 'S1', name: '旧款' } as never;
  vi.mocked(GoodsSvc.fetchStoppedGoods).mockResolvedValueOnce(stopped);
  vi.spyOn(PermissionSvc, 'hasPermission').mockReturnValueOnce(true);
  const scan = new ScanBillAdaptor(new SaleEditorStore()).parse('unknown');
  await vi.waitFor(() => expect(alert).toHaveBeenCalled());
  const buttons = alert.mock.calls[0][2] ?? [];
  buttons.find(({ text }) => text === '取消')?.onPress?.();
  expect(await scan).toBe(true);
});

test('whoever types codes reads what came last, and how many of it the bill has', async () => {
  const details: SaleEditorStore['details'] = new Map();
  const adaptor = new ScanBillAdaptor({ details, giftDetails: new Map() });
  adaptor.setResultCb(async (goodsItem) => {
    const num = details.size + 1;
    details.set(String(num), new BillDetailItem(goodsItem, { num }));
    return true;
  });
  expect(adaptor.describeLast()).toBe('');
  for (const code of ['A1', 'A1']) await adaptor.parse(code);
  expect(adaptor.describeLast()).toBe('[A1] 衬衫\n该货品本单共3件');
});

test('only who asked last gets a code, and nobody after all have gone', async () => {
  const got: string[] = [];
  const behind = SmartScannerSvc.addObserver((code) => got.push(`behind ${code}`));
  const service = new SmartScannerAddGoodsSvc();
  const add = async ({ code }: GoodsItem) => void got.push(code);
  service.start(add);
  service.start(add);
  SmartScannerSvc.dispatch('1');
  service.stop();
  service.stop();
  SmartScannerSvc.dispatch('2');
  SmartScannerSvc.removeObserver(behind);
  SmartScannerSvc.dispatch('3');
  await vi.waitFor(() => expect(got).toEqual(['behind 2', '1']));
});

test('sounds can be switched off on the device', async () => {
  await OperationSounds.setAllowSound(false);
  await OperationSounds.playSuccessSound();
  expect(sound).not.toHaveBeenCalled();
  await OperationSounds.setAllowSound(true);
  await OperationSounds.playSuccessSound();
  expect(sound).toHaveBeenCalledExactlyOnceWith('opreation_success.mp3');
});
