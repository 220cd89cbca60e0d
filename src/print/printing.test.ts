/*
 * Prints bills and labels end to end and checks what comes out: jobs go through BillPrintSvc to
 * lab printers over Bluetooth, to the test server's cloud printer or to a print program behind a
 * real WebSocket. The results are read as received bytes, printed papers, alerts and the printFlag
 * of a sale. PrintManager.shared(), the shop's records and its parameters outlive a single test,
 * so setUp replaces the templates, and tests that leave the V3 mode switch it on again at their
 * end. A new lab, an empty paper list and a cleared alert spy come before each test.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { records, update } from '../../server/core/records/record';
import { startPrintProgram } from '../../server/pages/printProgram';
import { clearPapers, printedPapers } from '../../server/print/printedPapers';
import { ask, openTestShop, setParameters } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { Base64 } from '../core/Base64';
import { loadAgain } from '../core/loading/loadAgain';
import { LocalEventKeys, LocalSettings } from '../core/parameters/LocalSettings';
import { KZError } from '../net/KZError';
import { NetErrorType } from '../net/NetErrorType';
import { timers } from '../platform/timers';
import { BillPrintSvc } from './BillPrintSvc';
import { DeviceLab } from './bluetooth/DeviceLab';
import { dealPrintError } from './dealPrintError';
import { PrintApi } from './PrintApi';
import type { PrintJob } from './PrintJob';
import { PrintLog } from './PrintLog';
import { PrintManager } from './PrintManager';
import { PrintMode } from './PrintMode';
import { ConnectType, templateFrom } from './PrintTemplate';
import { SceneType } from './SceneType';
import { sendXML2PC } from './sendXML2PC';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
/**
 * The Bluetooth template of setUp and the printers of the lab share this address, which ties a job
 * to its printer.
 */
const MAC = '00:11:22:33:44:55';

/**
 * Calls its third argument at once, so wherever the code asks the user to choose, the answer is an
 * immediate cancel.
 */
const cancelSheet = vi.fn((_config, _choose, onCancel: () => void) => onCancel());
vi.mock('../components/popup/ActionSheet', () => ({
  ActionSheet: {
    // The wrapper looks up cancelSheet only when a sheet is shown. vi.mock is hoisted above the
    // constant, so naming it directly in the factory would read it before it has a value.
    showActionSheetWithOptions: (...given: Parameters<typeof cancelSheet>) => cancelSheet(...given),
  },
}));

let lab: DeviceLab;
/**
 * Ids of two sales, filled in beforeAll. They are undefined while tests are being collected, so
 * tables of cases may use them only inside functions.
 */
let sales: number[];
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();

beforeAll(async () => {
  vi.spyOn(Toast, 'innerShow').mockReturnValue({ destroy() {} });
  vi.spyOn(PrintLog, 'printResult').mockReturnValue();
  // sendXML2PC creates its socket from the global WebSocket. With the class from ws it really
  // connects to the local programs that the tests start.
  vi.stubGlobal('WebSocket', WebSocket);
  await openTestShop();
  sales = ask('vx-rofa-sales-bill-list', { pageSize: 2 }).rows.map(({ id }: { id: number }) => id);
});

beforeEach(() => {
  lab = new DeviceLab().install();
  clearPapers();
  alert.mockClear();
});

// Runs after a failed test as well, so a test that switched PC printing on can't leave it on for
// the next.
afterEach(() => setParameters({ enable_pc_print: '0' }));

/** The only template for bills prints over Bluetooth, or in the cloud. */
async function setUp(...connectTypeIds: (1 | 3)[]) {
  // Templates of earlier tests are flagged as removed first; otherwise the number of templates, on
  // which asking and automatic printing depend, would not be the one given. Without arguments none
  // is left.
  for (const { id } of records('printTemplate', {}, boss))
    update('printTemplate', id, { flag: -1 }, boss);
  for (const connectTypeId of connectTypeIds) {
    await PrintApi.saveTemplate({
      ...templateFrom({}),
      clientDeviceNo: 11,
      scene: SceneType.bill,
      connectTypeId,
      name: '小票',
      ...(connectTypeId === ConnectType.bluetooth
        ? { printerTypeId: 270, printerMac: MAC }
        : { printerTypeId: 400, code: 'BOX1' }),
    });
  }
  // The manager keeps its own list, so it has to read again after the records changed, or jobs
  // would go by the templates of the test before.
  await PrintManager.shared().print3TemplateManager.loadTemplate();
}

const job = (id: number): PrintJob => ({ printType: 'bill', billType: 'sale', id });

/** The bytes that a printer of 58 mm gets for a sale. */
async function bytesOf(id: number) {
  // Type 270 is also the printerTypeId of the Bluetooth template in setUp, so this drawing can be
  // compared byte by byte with what a lab printer received.
  const { content } = ask('vx-printer-saleBillPrint', { id, printerType: 270 });
  const [commands] = await PrintManager.shared().loader.billParser.parseXml(content);
  return Base64.decodeBytes(commands);
}

test('two receipts asked for at once come out whole, one after the other', async () => {
  await setUp(ConnectType.bluetooth);
  const printer = lab.addPrinter('Receipts', MAC);
  // Neither print waits for the other, so only the code under test can keep their bytes apart.
  await Promise.all(sales.map((id) => BillPrintSvc.printBill(job(id))));
  const [first, second] = await Promise.all(sales.map(bytesOf));
  // Expects all bytes of the first sale and then all of the second. Mixed chunks, a lost chunk or
  // the reverse order would each fail here.
  expect([...printer.received]).toEqual([...first, ...second]);
  expect(printer.text).toContain('销售单');
  expect(alert).not.toHaveBeenCalled();
});

test('a printer is asked whether it keeps up, unless this device is told not to', async () => {
  await setUp(ConnectType.bluetooth);
  const printer = lab.addPrinter('Receipts', MAC);
  await BillPrintSvc.printBill(job(sales[0]));
  expect(printer.questions).toBeGreaterThan(0);
  // Copies the count as it is now, to show after the second print that it hasn't grown.
  const { questions } = printer;
  const choose = (value: string) =>
    LocalSettings.setLocalSettingByKey(LocalEventKeys.PRINT_CHECK_PACK, value);
  await choose('0');
  // Takes away what was printed so far, so that received holds the second receipt alone and can
  // equal a single bytesOf.
  printer.tearOff();
  await BillPrintSvc.printBill(job(sales[0]));
  expect([printer.questions, printer.received]).toEqual([questions, await bytesOf(sales[0])]);
  // The setting is stored for the device and not for the test, so it is put back for the tests
  // that follow.
  await choose('1');
});

test('an iPhone prints the same bytes over Low Energy, and says what keeps it from printing', async () => {
  await setUp(ConnectType.bluetooth);
  // Installed over the Android-or-default lab of beforeEach, so this printer has to be added to
  // the new lab and not to the shared variable.
  const iPhone = new DeviceLab('iOS').install();
  const printer = iPhone.addPrinter('Receipts', MAC);
  iPhone.switchAdapter(false);
  await BillPrintSvc.printBill(job(sales[0]));
  expect(alert).toHaveBeenCalledWith(expect.anything(), '蓝牙未开启，请开启蓝牙');
  iPhone.switchAdapter(true);
  await BillPrintSvc.printBill(job(sales[0]));
  expect(printer.received).toEqual(await bytesOf(sales[0]));
});

test('a broken connection is told, and the next print is complete', async () => {
  await setUp(ConnectType.bluetooth);
  const printer = lab.addPrinter('Receipts', MAC);
  // Breaks the connection partway through the receipt. Setting infinity below lifts the limit
  // again.
  printer.breaksAfter = 50;
  await BillPrintSvc.printBill(job(sales[0]));
  expect(alert).toHaveBeenCalledWith(expect.anything(), '蓝牙数据发送失败，请重试！');
  printer.breaksAfter = Number.POSITIVE_INFINITY;
  // Removes the torn half of the first attempt. The comparison below then shows that the second
  // print starts from the beginning and doesn't continue where the first broke off.
  printer.tearOff();
  await BillPrintSvc.printBill(job(sales[0]));
  expect(printer.received).toEqual(await bytesOf(sales[0]));
});

test('with one template a saved bill is printed by itself, with two the user is asked', async () => {
  const { print3TemplateManager: manager } = PrintManager.shared();
  const autoPrint = () => PrintManager.shared().autoPrint('sale');
  await setUp(ConnectType.cloudBox);
  expect(await autoPrint()).toBe(false);
  // One template alone isn't enough: the call before this line gives false and the one after it
  // true, with the same template.
  await manager.setSingleTpAutoPrint(true);
  expect(await autoPrint()).toBe(true);
  await BillPrintSvc.printBill(job(sales[0]));
  expect(printedPapers()).toHaveLength(1);
  // The setting is still on here, so the false that follows comes from the second template alone.
  await setUp(ConnectType.cloudBox, ConnectType.bluetooth);
  expect(await autoPrint()).toBe(false);
});

test('one printer for many phones is let go after each paper; no labels are no job', async () => {
  const manager = PrintManager.shared();
  await setUp(ConnectType.bluetooth);
  const printer = lab.addPrinter('Receipts', MAC);
  // With this on, the connection is given up after the paper, so another phone can take the
  // printer. With it off, the second print below leaves the printer connected.
  await manager.printTemplateManager.setOTM(true);
  await BillPrintSvc.printBill(job(sales[0]));
  expect(printer.received.length).toBeGreaterThan(0);
  expect(printer.isConnected).toBe(false);
  await manager.printTemplateManager.setOTM(false);
  await BillPrintSvc.printBill(job(sales[0]));
  expect(printer.isConnected).toBe(true);
  const [template] = manager.print3TemplateManager.templates ?? [];
  // The template is given, so the rejection comes from the empty list of items and not from a
  // missing printer.
  const labels: PrintJob = { printType: 'tag', template, extParams: { printItems: [] } };
  await expect(BillPrintSvc.printTag(labels)).rejects.toThrow('没有可打印的内容');
});

test('a paper for which there is no printer is none that was printed', async () => {
  const { printTemplateManager } = PrintManager.shared();
  const draw = vi.spyOn(PrintApi, 'saleBillPrint');
  await setUp(ConnectType.bluetooth);
  lab.addPrinter('Receipts', MAC).isOn = false;
  // Only Date is faked. Real timers and sockets go on working, which the rest of the print needs.
  vi.useFakeTimers({ toFake: ['Date'] });
  // Each sleep returns at once but moves the clock by the time asked for: sleep(500) makes
  // Date.now() 500 ms later. Code that waits for the printer until a deadline gets there without
  // real waiting.
  const sleep = vi.spyOn(timers, 'sleep').mockImplementation(async (ms) => {
    vi.setSystemTime(Date.now() + ms);
  });
  await BillPrintSvc.printBill(job(sales[0]));
  sleep.mockRestore();
  vi.useRealTimers();
  await setParameters({ enable_pc_print: '1' });
  await PrintManager.shared().setIsPrinterV3(false);
  await printTemplateManager.setPrintMode(PrintMode.PC);
  // Stands for a PC on which no program answers. The socket doesn't open, so sendXML2PC doesn't
  // call its load function.
  await printTemplateManager.updatePCPrinterConfig({ ip: '127.0.0.1', port: '1' });
  await BillPrintSvc.printBill(job(sales[0]));
  await PrintManager.shared().setIsPrinterV3(true);
  // One alert for the printer that is off and one for the PC that doesn't answer.
  expect(alert).toHaveBeenCalledTimes(2);
  // In both ways to print, the paper must not even be drawn before there is a printer to take it.
  expect(draw).not.toHaveBeenCalled();
  draw.mockRestore();
});

test('a bill counts as printed once the PC has its paper, not when that goes off meanwhile', async () => {
  const { printTemplateManager } = PrintManager.shared();
  const [id] = sales;
  // Reads the record anew at each call, so it tells the server's present state and not a copy from
  // the start.
  const printFlag = () => records('sale', { id }, boss)[0].printFlag;
  update('sale', id, { printFlag: 0 }, boss);
  await setParameters({ enable_pc_print: '1' });
  await PrintManager.shared().setIsPrinterV3(false);
  await printTemplateManager.setPrintMode(PrintMode.PC);
  // Port 0 lets the system pick a free port, which program.port then tells.
  const program = await startPrintProgram(0);
  const address = { ip: '127.0.0.1', port: `${program.port}` };
  await printTemplateManager.updatePCPrinterConfig(address);
  // Keeps the real function, so that the replacement below can still draw a real paper.
  const { saleBillPrint } = PrintApi;
  // Closes the program after the paper was drawn but before its markup is sent. The socket was
  // open by then, since sendXML2PC loads on open, so this is the case where drawing succeeds and
  // printing doesn't.
  const draw = vi.spyOn(PrintApi, 'saleBillPrint').mockImplementationOnce(async (form) => {
    const paper = await saleBillPrint(form);
    await program.close();
    return paper;
  });
  await BillPrintSvc.printBill(job(id));
  expect(alert).toHaveBeenCalledTimes(1);
  expect(printFlag()).toBe(0);
  draw.mockRestore();
  // Uses the same port as before, so the address saved in the configuration still fits.
  const again = await startPrintProgram(program.port);
  await BillPrintSvc.printBill(job(id));
  // The paper list wasn't cleared in between, so a single paper also shows that the failed attempt
  // printed none.
  expect([printedPapers().length, printFlag()]).toEqual([1, 1]);
  await again.close();
  await PrintManager.shared().setIsPrinterV3(true);
});

test('a bill counts as printed once its paper has come out over Bluetooth, not when that breaks off', async () => {
  await setUp(ConnectType.bluetooth);
  const [id] = sales;
  const printFlag = () => records('sale', { id }, boss)[0].printFlag;
  update('sale', id, { printFlag: 0 }, boss);
  const printer = lab.addPrinter('Receipts', MAC);
  printer.breaksAfter = 50;
  await BillPrintSvc.printBill(job(id));
  // The broken attempt is told once and leaves the flag at 0, though part of the receipt was sent.
  expect([alert.mock.calls.length, printFlag()]).toEqual([1, 0]);
  printer.breaksAfter = Number.POSITIVE_INFINITY;
  printer.tearOff();
  await BillPrintSvc.printBill(job(id));
  expect(printFlag()).toBe(1);
});

test('papers don’t wait for a slow line, and count as printed when it is back after a break', async () => {
  await setUp(ConnectType.bluetooth);
  lab.addPrinter('Receipts', MAC);
  const printFlags = () => sales.map((id) => records('sale', { id }, boss)[0].printFlag);
  for (const id of sales) update('sale', id, { printFlag: 0 }, boss);
  // Must be taken before the spy is set; called through PrintApi, the replacement would call
  // itself without end.
  const { saleBillPrint } = PrintApi;
  // saleBillPrint serves two purposes here: a form that contains isPrinted reports a finished
  // paper, any other draws one.
  const isNote = (form?: object) => JSON.stringify(form).includes('isPrinted');
  const cuts: (() => void)[] = [];
  const draw = vi.spyOn(PrintApi, 'saleBillPrint').mockImplementation((form) => {
    // Holds back the first note of each sale. With two sales, notes one and two hang until they
    // are cut, and from the third on they reach the server.
    if (!isNote(form) || cuts.length === sales.length) return saleBillPrint(form);
    return new Promise((_, reject) => {
      cuts.push(() => reject(new KZError(NetErrorType.TimeOut, '请求超时')));
    });
  });
  // Nothing has been cut yet, so this loop can finish only if printBill doesn't wait for its note.
  for (const id of sales) await BillPrintSvc.printBill(job(id));
  for (const cut of cuts) cut();
  // Both notes have failed and nothing has repeated them so far, so the server still counts
  // neither sale as printed.
  expect(printFlags()).toEqual([0, 0]);
  // The repetition runs in the background, so it is triggered and checked until both flags are
  // set.
  await vi.waitFor(async () => {
    await loadAgain();
    expect(printFlags()).toEqual([1, 1]);
  });
  const notes = draw.mock.calls.filter(([form]) => isNote(form));
  // Two sales make four notes: two that were cut and one repetition for each. A higher number
  // would mean that a note was sent again after it had arrived.
  expect(notes).toHaveLength(2 * sales.length);
  draw.mockRestore();
});

test('without a printer the message leads to the settings', async () => {
  await setUp();
  await BillPrintSvc.printBill(job(sales[0]));
  expect(alert).toHaveBeenCalledWith(
    expect.anything(),
    '还没有设置用于此类单据的打印机',
    expect.arrayContaining([expect.objectContaining({ text: '去设置' })]),
  );
});

test('the program on the PC prints what the older modes send there', async () => {
  const program = await startPrintProgram(0);
  const { printTemplateManager } = PrintManager.shared();
  await setParameters({ enable_pc_print: '1' });
  await PrintManager.shared().setIsPrinterV3(false);
  await printTemplateManager.setPrintMode(PrintMode.PC);
  await printTemplateManager.updatePCPrinterConfig({ ip: '127.0.0.1', port: `${program.port}` });
  // The first thing after a start is a print.
  const instance = PrintManager.shared();
  // Drops the shared manager, so the print below starts with a new one and has to find the mode
  // and the address of the PC by itself.
  Object.assign(PrintManager, { instance: undefined });
  await BillPrintSvc.printBill(job(sales[0]));
  // Puts the former manager back, because printTemplateManager above belongs to it and is used
  // further on.
  Object.assign(PrintManager, { instance });
  expect(printedPapers()).toMatchObject([{ printer: '电脑打印' }]);
  await program.close();
  await BillPrintSvc.printBill(job(sales[0]));
  expect(alert).toHaveBeenCalledWith(
    expect.anything(),
    '打印程序未支持WebSocket，请升级到最新版本！',
  );
  // The space and the characters after the number make the URL invalid, so the WebSocket
  // constructor throws. connect turns that into the same message as for a program that doesn't
  // answer.
  await expect(sendXML2PC(async () => 'x', { ip: '192.168.1.5 号机', port: '1' })).rejects.toThrow(
    '打印程序',
  );

  // With two printers the user is asked. Without an answer nothing is printed, and nothing waits.
  await setParameters({ support_multi_mode_simultaneous_print: '1' });
  // Together with the Bluetooth printer set below, this cloud printer gives the mode two places to
  // print to.
  ask('vx-printer-saveCloudPrinterNo', { printChannelId: 1, printerTypeId: 400, code: 'OWN' });
  await printTemplateManager.setPrintMode(PrintMode.LOCAL_AND_CLOUD);
  await printTemplateManager.setPrinter({ id: MAC });
  printTemplateManager.setPrintAlertChoosePrintModel(true);
  clearPapers();
  const printItems = [{ num: 1, goodsItem: { tenantSpuId: 1, colorID: 1, sizeID: 1 } }];
  // The mocked sheet cancels at once. The job must then end with false; a promise left open would
  // hang the test.
  expect(await BillPrintSvc.printTag({ printType: 'tag', extParams: { printItems } })).toBe(false);
  expect(cancelSheet).toHaveBeenCalled();
  expect(printedPapers()).toHaveLength(0);
  await PrintManager.shared().setIsPrinterV3(true);
});

// Each case is a function because sales is still empty when this table is built. In the test body,
// ask is that function and hides the imported helper. A rejected preview goes through
// dealPrintError, so both cases end in the same alert.
test.each([
  ['print', () => BillPrintSvc.printBill(job(sales[0]))],
  ['preview', () => BillPrintSvc.previewBill(sales[0]).catch(dealPrintError)],
])('a printer that another device removed is gone at the next try to %s', async (_case, ask) => {
  await setUp(ConnectType.cloudBox);
  const [{ id }] = PrintManager.shared().print3TemplateManager.templates ?? [];
  // Removes the template on the server only. The manager isn't told and still holds it, as on a
  // device that didn't do the removing.
  update('printTemplate', Number(id), { flag: -1 }, boss);
  await ask();
  expect(alert).toHaveBeenLastCalledWith(
    expect.anything(),
    '该打印机已删除或不属于本店，请重新选择',
  );
  // The list is read again in the background after the alert, so its change has to be waited for.
  await vi.waitFor(() =>
    expect(PrintManager.shared().print3TemplateManager.cloudBoxPrintTemplates).toHaveLength(0),
  );
});

test('who has no printer yet looks at a receipt, and is led to the settings to print it', async () => {
  const { print3TemplateManager } = PrintManager.shared();
  await setUp();
  const ledToSettings = [expect.anything(), '还没有设置用于此类单据的打印机', expect.anything()];
  expect((await BillPrintSvc.previewBill(sales[0]))?.data.val).toContain('<svg');
  expect(alert).not.toHaveBeenCalled();
  await BillPrintSvc.printBill(job(sales[0]));
  expect(alert).toHaveBeenLastCalledWith(...ledToSettings);

  // Another server has nothing to look at before there is a printer.
  alert.mockClear();
  // Empties only the manager's list. The preview then resolves to undefined and shows the alert
  // itself, where the one above gave a drawing.
  print3TemplateManager.templates = [];
  expect(await BillPrintSvc.previewBill(sales[0])).toBe(undefined);
  expect(alert).toHaveBeenLastCalledWith(...ledToSettings);
});

test('a program that closes without an answer has failed, and a silent one after a minute', async () => {
  const program = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  // The port chosen by the system is known only once the server listens.
  await new Promise((resolve) => program.once('listening', resolve));
  const { port } = program.address() as { port: number };
  const address = { ip: '127.0.0.1', port: `${port}` };
  // Taken off after one connection, so the second part of the test can handle its connection
  // differently.
  program.once('connection', (socket) => socket.close());
  await expect(sendXML2PC(async () => 'x', address)).rejects.toThrow('打印程序未支持');

  // Resolves when the server sees its client leave. Awaiting it below shows that sendXML2PC closes
  // the socket after a timeout, so a late paper can't be sent.
  const closed = new Promise((resolve) => {
    program.once('connection', (socket) => {
      // Moves the clock by exactly LONGEST_MS once the markup has arrived, so the timeout strikes
      // while only the answer is outstanding.
      socket.once('message', () => vi.advanceTimersByTime(60_000));
      socket.once('close', resolve);
    });
  });
  // Has to come before sendXML2PC starts its clock, or that would be a real timer of a minute. The
  // sockets themselves aren't faked.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    await expect(sendXML2PC(async () => 'x', address)).rejects.toThrow('连接超时');
    await closed;
  } finally {
    vi.useRealTimers();
    program.close();
  }
});

test('of two loads the newest counts for both callers; a shop that was left gets nothing', async () => {
  await setUp(ConnectType.cloudBox);
  const { print3TemplateManager: manager } = PrintManager.shared();
  // Holds one function per request in the order of the calls, so the test decides when and in
  // which order they are answered.
  const answers: ((names: string[]) => void)[] = [];
  const fetch = vi.spyOn(PrintApi, 'fetchTemplates').mockImplementation(
    () =>
      new Promise((resolve) => {
        answers.push((names) =>
          resolve(names.map((name) => ({ params: JSON.stringify({ name }), scene: 1 }))),
        );
      }),
  );
  const loads = [manager.loadTemplate(), manager.loadTemplate()];
  // The second request is answered first. The older answer that follows must not replace the newer
  // list, yet its caller is told true as well.
  answers[1](['new']);
  answers[0](['old']);
  expect(await Promise.all(loads)).toEqual([true, true]);
  expect(manager.templates).toMatchObject([{ name: 'new' }]);

  const late = manager.loadTemplate();
  // Resets the manager between the request and its answer. The late answer then gives false, and
  // templates stays undefined, which is different from an empty list.
  manager.reset();
  answers[2](['late']);
  expect(await late).toBe(false);
  expect(manager.templates).toBeUndefined();
  fetch.mockRestore();
});

test('every job that screens have leads to the paper of its kind', async () => {
  await setUp(ConnectType.cloudBox);
  const first = (list: string, fields = {}) => ask(list, { pageSize: 1, ...fields }).rows[0];
  const { id: supplier } = first('vx-mdm-fetchSupplierList');
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, boss);
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 9, realPrice: 9, money: 9 };
  // Creates a purchase order, and the next lines a payment, so that the lists read below have a
  // row for these kinds.
  ask('vx-rofa-savePurchaseOrderBillBatch', { details: [{ ...line, compId: supplier }] });
  const [{ id: accountId }] = records('account', { shopId: 11 }, boss);
  ask('vx-mdm-payForGiveMoney', { compId: supplier, accountId, payMoney: 9 });
  // A statement has no id of its own; what it covers is told in jsonParam.
  const statement = { extParams: { jsonParam: { compId: supplier, hasOnlinePay: 0, shopId: 11 } } };
  // Each row holds a pattern for the title, the fields of the job, the list that supplies an id
  // and a condition for that list. The title is a regular expression: 进货(退货)?单 fits both 进货单 and
  // 进货退货单.
  const jobs: [string, Partial<PrintJob>, string?, object?][] = [
    ['销售单', { billType: 'sale' }, 'vx-rofa-sales-bill-list', { srcType: 1 }],
    ['收款单', { billType: 'receipt' }, 'vx-mdm-searchCollectMoneyList'],
    ['销售订单', { billType: 'order' }, 'vx-rofa-sales-order-list'],
    ['订单汇总', { billType: 'summary' }, 'vx-rofa-sales-order-list'],
    ['充值单', { billType: 'recharge' }, 'vx-rofa-finInVipRechargeBill-listWithPayWays'],
    ['付款单', { billType: 'pay' }, 'vx-mdm-payMoneyList'],
    ['进货(退货)?单', { billType: 'purchase' }, 'vx-trade-purBill-findBill'],
    [
      '进货订单',
      { billType: 'purchase', billSubType: 'purchaseoOrder' },
      'vx-rofa-loadPurOrderBills',
    ],
    ['调拨单', { billType: 'transfers' }, 'vx-inv-move-bill-list', { inOutType: 1 }],
    ['对账单', { billType: 'statements', billSubType: 'statements_details', ...statement }],
    ['对账单', { billType: 'statements', billSubType: 'statements_batch', ...statement }],
  ];
  for (const [title, fields, list, condition] of jobs) {
    clearPapers();
    const id = list && first(list, condition)?.id;
    // Without a list, id is undefined and the spread adds nothing, so statements go out without an
    // id.
    await BillPrintSvc.printBill({ printType: 'bill', ...fields, ...(id && { id }) });
    // The array has one element, so exactly one paper must have come out. The title as second
    // argument names the kind that failed.
    expect(
      printedPapers().map(({ markup }) => markup),
      title,
    ).toEqual([expect.stringMatching(`\\|"${title}"\\|`)]);
  }
  expect(alert).not.toHaveBeenCalled();
});

test('what another device asks for waits for its turn, and a failure stops nobody', async () => {
  const manager = PrintManager.shared();
  const fail = vi.spyOn(Toast, 'fail').mockReturnValue();
  const printer = lab.addPrinter('Labels', MAC);
  const task = (contentType: string, content: string) =>
    manager.printDispatchTask({ content: { contentType, content } });
  await manager.selectDevice({ id: MAC });
  printer.breaksAfter = 1;
  // Resolves though the printer breaks off: the failure is told in a toast and not thrown, so the
  // tasks after it still get their turn.
  await task('barcode', '标签');
  expect(fail).toHaveBeenCalled();
  printer.breaksAfter = Number.POSITIVE_INFINITY;
  printer.tearOff();
  // Both tasks start together. The text must hold the two labels in the order in which they were
  // asked for.
  await Promise.all([task('barcode', '标签一'), task('barcode', '标签二')]);
  expect(printer.text).toBe('标签一标签二');
  expect(manager.isPrinting).toBe(false);
});

test('a paper that takes long is said to be still tried, until it is there', async () => {
  await setUp(ConnectType.cloudBox);
  // Calls back at once, so the message for a slow print appears without any waiting. The function
  // returned takes the place of the one that stops the timer.
  const start = vi.spyOn(timers, 'start').mockImplementation((_ms, callback) => {
    callback();
    return () => undefined;
  });
  const destroy = vi.fn();
  // beforeEach doesn't clear this spy, so calls from earlier tests have to be dropped before the
  // texts are compared.
  const show = vi.mocked(Toast.innerShow).mockClear().mockReturnValue({ destroy });
  await BillPrintSvc.printBill(job(sales[0]));
  const told = () => show.mock.calls.map(([text]) => text);
  expect(told()).toEqual(['正在打印', '打印还没有完成，正在继续']);
  expect(destroy).toHaveBeenCalledOnce();

  show.mockClear();
  const [template] = PrintManager.shared().print3TemplateManager.templates ?? [];
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, boss);
  const goodsItem = { tenantSpuId, colorID: colorId, sizeID: sizeId };
  const extParams = { printItems: [{ num: 1, goodsItem }] };
  await BillPrintSvc.printTag({ printType: 'tag', template, extParams });
  start.mockRestore();
  expect(told()).toEqual(['打印还没有完成，正在继续']);
  // destroy wasn't cleared after the bill, so two is one call for the bill and one for the labels.
  expect(destroy).toHaveBeenCalledTimes(2);
});
