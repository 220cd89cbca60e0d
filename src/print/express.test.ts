/*
 * Tests how waybills are printed: which printer is taken, and what happens without one.
 * BillPrintSvc runs against a test shop with templates saved there, while popups and the print
 * method of PrintManager are replaced by mocks. setUp gives each case its printers. The single
 * print calls are expected to show an alert, the calls in a loop to reject, so that the loop can
 * deal with the reason.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { records, update } from '../../server/core/records/record';
import { openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { NetClient } from '../net/NetClient';
import { BillPrintSvc } from './BillPrintSvc';
import { PrintApi } from './PrintApi';
import type { PrintJob } from './PrintJob';
import { PrintManager } from './PrintManager';
import { templateFrom } from './PrintTemplate';
import { SceneType } from './SceneType';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const job: PrintJob = { printType: 'express', id: 7 };

const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
const dismiss = vi.spyOn(Toast, 'dismiss').mockReturnValue();
/**
 * Stands in for the printing itself, so the tests read from its calls which job would have gone to
 * which printer.
 */
const print = vi.fn(async (_job: PrintJob) => {});

beforeAll(async () => {
  vi.spyOn(Toast, 'loading').mockReturnValue();
  await openTestShop();
  // Only print is replaced; the loader of the same manager stays real, and the last test needs it.
  vi.spyOn(PrintManager.shared(), 'print').mockImplementation(print);
});

// Forgets the calls of the test before but keeps the replaced behaviour, which is set up only
// once.
beforeEach(() => vi.clearAllMocks());

async function setUp(...printers: { connectTypeId: 1 | 3; printerMac?: string }[]) {
  // Templates of earlier tests would count as printers too, so they are flagged before the new
  // ones are saved.
  for (const { id } of records('printTemplate', {}, boss)) {
    update('printTemplate', id, { flag: -1 }, boss);
  }
  for (const printer of printers) {
    const template = { ...templateFrom({}), ...printer, name: '面单' };
    await PrintApi.saveTemplate({
      ...template,
      clientDeviceNo: 11,
      scene: SceneType.express,
    });
  }
  // Comes after the saving: the manager is shared by all tests and must not go on with templates
  // it got before.
  PrintManager.shared().print3TemplateManager.reset();
}

// A printer with connectTypeId 3 counts as none for waybills, so both cases expect the same
// reason.
test.each([
  ['no printer for waybills', [], '还没有设置用于此类单据的打印机'],
  ['only a cloud box', [{ connectTypeId: 3 as const }], '还没有设置用于此类单据的打印机'],
])(
  'with %s the user is led to the settings, and a loop gets the reason',
  async (_case, printers, reason) => {
    await setUp(...printers);
    await BillPrintSvc.doPrintExpress(job);
    expect(alert).toHaveBeenCalledWith(expect.anything(), reason, expect.anything());
    expect(dismiss).toHaveBeenCalled();
    // The alert of the first call must not count for the loop, which is expected to show none.
    alert.mockClear();
    await expect(BillPrintSvc.printExpressInLoop(job)).rejects.toThrow(reason);
    expect(alert).not.toHaveBeenCalled();
  },
);

test('one printer prints at once; of several a loop takes the first', async () => {
  await setUp({ connectTypeId: 1, printerMac: 'A' });
  await BillPrintSvc.doPrintExpress(job);
  expect(print).toHaveBeenCalledWith(expect.objectContaining({ id: 7, mac: 'A' }));
  await setUp({ connectTypeId: 1, printerMac: 'B' }, { connectTypeId: 1, printerMac: 'C' });
  await BillPrintSvc.printExpressInLoop(job);
  // B was saved before C, and A of the first half is gone through the second setUp.
  expect(print).toHaveBeenLastCalledWith(expect.objectContaining({ mac: 'B' }));
});

test('templates that can’t be loaded leave no loading behind', async () => {
  await setUp();
  // Set after setUp and for one call only, so that just the next fetching of templates fails.
  vi.spyOn(PrintApi, 'fetchTemplates').mockRejectedValueOnce(new Error('网络不通'));
  await BillPrintSvc.doPrintExpress(job);
  expect(dismiss).toHaveBeenCalled();
  expect(alert).toHaveBeenCalledWith(expect.anything(), '网络不通');
});

test('the older way of printing knows no waybills', async () => {
  await PrintManager.shared().setIsPrinterV3(false);
  await expect(BillPrintSvc.printExpressInLoop(job)).rejects.toThrow('请先切换');
  // The manager is shared, so the setting has to go back for the test that follows.
  await PrintManager.shared().setIsPrinterV3(true);
});

test('a waybill is asked for by its sale, in fields of their own', async () => {
  const post = vi.spyOn(NetClient, 'post').mockResolvedValue({ code: 0, data: { val: '面单' } });
  const extParams = { hideSendInfoFlag: 1 };
  const [commands] = await PrintManager.shared().loader.loadData({ ...job, extParams });
  // What extParams holds stands beside billId in the form, not nested under a name of its own.
  const form = { apiKey: 'vx-logis-printLogisOrder', billId: 7, hideSendInfoFlag: 1 };
  expect(post).toHaveBeenCalledWith('/api.do', form, undefined);
  expect(commands).not.toBe('');
  // Clearing the mocks would leave the canned answer in place; restoring brings back the real
  // post.
  post.mockRestore();
});
