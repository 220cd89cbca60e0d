/*
 * Checks how print settings, label templates and the chosen way to print are stored and read back.
 * What was saved is mostly read through a new store or a fresh load, so that the server or the
 * storage is tested and not memory. The shop is opened once and shared, so parameters and
 * templates carry over from test to test.
 */
import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop, setParameters } from '../bill/testShop';
import { AppStorage } from '../core/AppStorage';
import { ParameterSvc } from '../core/parameters/ParameterSvc';
import { stores } from '../core/stores';
import { OldPrintTemplateManager } from './OldPrintTemplateManager';
import { PrintApi } from './PrintApi';
import { PrintManager } from './PrintManager';
import { PrintMode } from './PrintMode';
import { PrintSettingStore } from './PrintSettingStore';
import { templateFrom } from './PrintTemplate';

beforeAll(async () => {
  await openTestShop();
});

/**
 * Writes the visible columns in their order as one line, with a plus after those that are switched
 * on: "code+ color" means that code is printed and color is merely offered.
 */
const shown = (store: PrintSettingStore) =>
  [...store.billShowConfig.values()]
    .filter(({ show }) => show)
    .map(({ col, enable }) => `${col.name}${enable ? '+' : ''}`)
    .join(' ');

test.each([
  [
    'sale',
    'code+ name+ color size num+ price discount realprice+ total+ remark serialNumber balance score',
  ],
  ['purchase', 'code+ name+ color size num+ realprice+ total+ remark serialNumber balance'],
  ['transfers', 'code+ name+ color size num+ realprice remark serialNumber'],
  ['pay', ''],
] as const)('the columns of %s', (billType, columns) => {
  const store = new PrintSettingStore(billType);
  store.setupBillPrintConfig();
  expect(shown(store)).toBe(columns);
});

test('settings are saved for a kind of bill, and only after they were loaded', async () => {
  const store = new PrintSettingStore('sale');
  store.setupBillPrintConfig();
  // The store holds only defaults so far. Saving them would overwrite what the shop has stored, so
  // it is refused until fetchSetting has run.
  await expect(store.saveSetting()).rejects.toThrow('尚未加载');
  await store.fetchSetting();
  const name = store.billShowConfig.get('名称');
  Object.assign(name ?? {}, { weight: 50, enable: false });
  store.setting.set('printCount', 2);
  await store.saveSetting();

  // A second store knows nothing of the changes above, so its values can only come from what was
  // saved.
  const other = new PrintSettingStore('sale');
  other.setupBillPrintConfig();
  await other.fetchSetting();
  expect(other.billShowConfig.get('名称')).toMatchObject({ weight: 50, enable: false });
  expect(other.setting.get('printCount')).toBe(2);
  // Settings under another key are still empty, so the save didn't spill over.
  expect((await PrintApi.fetchPrintSetting('2')).setting).toEqual({});
});

test('sizes as columns change how sales are entered; saved as they are, they ask no right', async () => {
  const store = new PrintSettingStore('sale');
  await store.savePrintSizeHead('1');
  const { commonStore } = stores;
  expect([commonStore.salesPrintSizehead, commonStore.goodsSelectionMode]).toEqual(['1', 'SPU']);
  // Set after the first save, so it sees only the second one, which changes nothing and must not
  // reach ParameterSvc.
  const save = vi.spyOn(ParameterSvc, 'save');
  await store.savePrintSizeHead('1');
  expect(save).not.toHaveBeenCalled();
  await store.savePrintSizeHead('0');
});

test('a shop has five label templates, one of them the default', async () => {
  const store = new PrintSettingStore('tag');
  await store.fetchSetting();
  const before = (await store.fetchTagPrintTemplates()).length;
  // Fills up from however many templates there are: with two at the start, it adds 样式2, 样式3 and
  // 样式4.
  for (let place = before; place < 5; place += 1) {
    store.setting.replace({ name: `样式${place}`, width: 40, high: 30, defaultFlag: 1 });
    await store.saveSetting();
  }
  const templates = await store.fetchTagPrintTemplates();
  // Every template added asks to be the default. Only the last keeps that, so saving one takes the
  // flag from the one before.
  expect(templates.map(({ defaultFlag }) => defaultFlag).join('')).toBe('00001');
  store.setting.replace({ name: '第六个', width: 40, high: 30 });
  await expect(store.saveSetting()).rejects.toThrow('最多5个');
});

test('the stored way to print holds as far as the shop allows it', async () => {
  await AppStorage.save({ key: 'storagePMode', data: PrintMode.PC });
  const { printTemplateManager } = PrintManager.shared();
  await setParameters({ enable_pc_print: '1' });
  await printTemplateManager.restoreConfig();
  expect(printTemplateManager.printMode).toBe(PrintMode.PC);
  await setParameters({ enable_pc_print: '0' });
  await printTemplateManager.restoreConfig();
  expect(printTemplateManager.printMode).toBe(PrintMode.LOCAL);
  await printTemplateManager.setPrintMode(PrintMode.LOCAL_AND_CLOUD);
  expect(printTemplateManager.printMode).toBe(PrintMode.PC);
});

test('as long as nobody knows what the shop allows, the stored way to print stays', async () => {
  const key = 'storagePMode';
  await AppStorage.save({ key, data: PrintMode.PC });
  // Empty parameters stand for a shop whose rights aren't known yet, which must not be taken for a
  // shop that forbids PC printing.
  runInAction(() => {
    stores.commonStore.systemParam = {};
  });
  const manager = new OldPrintTemplateManager();
  await manager.restoreConfig();
  // restoreConfig must leave the stored choice alone here; falling back and saving would lose it
  // for good.
  expect(await AppStorage.load({ key })).toBe(PrintMode.PC);
  await setParameters({ enable_pc_print: '1' });
  // restoreConfig isn't called again. The manager takes up the stored mode by itself once the
  // parameters are there, so the test polls.
  await expect.poll(() => manager.printMode).toBe(PrintMode.PC);
});

test('a template is saved once, hidden from one person, and deleted', async () => {
  const { shopId, userId } = stores.commonStore;
  const { print3TemplateManager: manager } = PrintManager.shared();
  const scene = 8 as const;
  const printer = { connectTypeId: 1 as const, printerMac: 'AA:BB', scene, clientDeviceNo: shopId };
  const id = await PrintApi.saveTemplate({
    ...templateFrom({}),
    ...printer,
    name: '面单',
  });
  await manager.loadTemplate();
  expect(manager.expressPrintSections).toMatchObject([{ data: [{ id, name: '面单' }] }]);
  // Hides the template for this user only. The record remains and is deleted further down.
  await PrintApi.hideTemplate({ jsonParam: { id, userId: String(userId), hide: true } });
  await manager.loadTemplate();
  // A section whose last template is hidden disappears altogether and doesn't stay behind empty.
  expect(manager.expressPrintSections).toEqual([]);
  await PrintApi.deleteTemplate({ jsonParam: { id } });
  await manager.loadTemplate();
  expect(manager.templates?.some((template) => template.id === id)).toBe(false);
});
