/*
 * Tries the printer settings from pairing to paper layout, mostly through the stores that the
 * screens use. The test shop is opened once for all tests, while spies are restored before each of
 * them. Tests of saving read the result back through a fresh load or a second store, so that they
 * see what was kept and not what the first store remembers. Tests of pairing and firmware put a
 * simulated printer in place of Bluetooth, and wait for the work that the store leaves running in
 * the background.
 */
import '../../core/saving/watchChanges';
import { autorun } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { BillType } from '../../bill/BillType';
import { openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { AppConfig } from '../../core/AppConfig';
import { stores } from '../../core/stores';
import { updateLanguage } from '../../core/texts/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import { DeviceLab } from '../bluetooth/DeviceLab';
import { FirmwareUpgradeSvc } from '../FirmwareUpgradeSvc';
import type { ShopTemplate } from '../Print3TemplateManager';
import { PrintApi } from '../PrintApi';
import { PrintManager } from '../PrintManager';
import { PrintSettingStore } from '../PrintSettingStore';
import { ConnectType } from '../PrintTemplate';
import { SceneType } from '../SceneType';
import { BillPrintSettingState } from './BillPrintSettingState';
import { fetchPrinterTypeName } from './fetchPrinterTypeName';
import { layoutOpener } from './layoutOpener';
import { PrinterSettingStore } from './PrinterSettingStore';
import { PrinterTypeStore } from './PrinterTypeStore';
import { PrintTemplateEditStore } from './PrintTemplateEditStore';

beforeAll(() => openTestShop());
beforeEach(() => vi.restoreAllMocks());

const manager = () => PrintManager.shared();

/**
 * Loads the list anew each time, so a check sees what was saved. Without a list the result is
 * undefined, hence the fallbacks of the callers.
 */
async function templatesNamed(name: string) {
  await manager().print3TemplateManager.loadTemplate();
  return manager().print3TemplateManager.templates?.filter((template) => template.name === name);
}

test('a new cloud box that is saved, changed and saved again is one printer', async () => {
  const store = new PrintTemplateEditStore(ConnectType.cloudBox);
  await store.loadTypes();
  expect(store.hasChanges).toBe(false);
  // The code is asked for before the type: each refusal names the next thing to fill in.
  await expect(store.save()).rejects.toThrow('请输入云盒编号');
  // The spaces around the code must be gone once it is saved, as the last lines check.
  store.change({ code: ' YH20260009 ', scene: SceneType.barcode });
  await expect(store.save()).rejects.toThrow('请选择打印机类型');
  store.change({ printerTypeId: 400 });
  await store.save();
  expect(store.hasChanges).toBe(false);
  store.setTemplateName('楼上');
  await store.loadShopCopies();
  expect(store.copiesOf('1')).toBe(1);
  store.setCopies('1', 3);
  expect(store.hasChanges).toBe(true);
  await store.save();
  // Nothing may be left under 标签 and just one template under 楼上: the second save has to change the
  // first one's template, not add another.
  expect(await templatesNamed('标签')).toEqual([]);
  const [saved, ...others] = (await templatesNamed('楼上')) ?? [];
  expect(others).toEqual([]);
  expect(saved).toMatchObject({ code: 'YH20260009', scene: SceneType.barcode });
  expect(saved.printNumMap.get('1')).toBe(3);
});

test.each([
  ['en', 'EN'],
  ['ru', 'ru'],
  ['ja', 'EN'],
  ['zh-Hant-TW', 'zh-TW'],
  ['zh-Hans-CN', 'zh'],
])('the papers of a new printer are for people who read %s', async (locale, language) => {
  // Must come before the store is made, which picks the language of its papers at once. The last
  // row leaves the app in Chinese, which texts expected further down rely on.
  await updateLanguage(locale);
  expect(new PrintTemplateEditStore(ConnectType.bluetooth).model.printLanguage).toBe(language);
});

test('a cloud printer’s code says of what type it is; what is typed next counts', async () => {
  const store = new PrintTemplateEditStore(ConnectType.cloudBox);
  // Both questions are under way together. The code typed last decides, whichever answer comes
  // first, so the type is 410.
  await Promise.all([store.takeCode('QL30001'), store.takeCode(' QP20001 ')]);
  expect(store.model.printerTypeId).toBe(410);
  // An unknown code leaves the type that was found before.
  await store.takeCode('nobody’s');
  expect(store.model.printerTypeId).toBe(410);
});

test('also where printers have no templates, a code says of what type its printer is', async () => {
  const types = new PrinterTypeStore();
  types.connectType = ConnectType.cloudBox;
  // typeOf searches the loaded types of this connection only; before loading it would find none.
  await types.load();
  expect((await types.typeOf('QP20001'))?.id).toBe(410);
  expect(await types.typeOf('nobody’s')).toBeUndefined();
});

test('a new label printer is set up for labels, unless something else was chosen for it', async () => {
  const store = new PrintTemplateEditStore(ConnectType.cloudBox);
  await store.takeCode('QL30001');
  expect(store.model.scene).toBe(SceneType.barcode);
  await store.takeCode('QP20001');
  expect(store.model.scene).toBe(SceneType.bill);
  // Until here the scene followed the code. Once chosen by hand it stays, even when a label
  // printer's code comes next.
  store.change({ scene: SceneType.box });
  await store.takeCode('QL30001');
  expect(store.model.scene).toBe(SceneType.box);

  // With an id the template counts as saved, so its scene is kept although the code is a label
  // printer's.
  const template = { ...store.model, id: 7, scene: SceneType.bill };
  const saved = new PrintTemplateEditStore(ConnectType.cloudBox, template);
  await saved.takeCode('QL30001');
  expect(saved.model.scene).toBe(SceneType.bill);
});

test('only a printer that the maker knows takes the place of the paired one', async () => {
  const lab = new DeviceLab().install();
  lab.addPrinter('QL-80', '00:15:83:2A:61:02');
  const store = new PrinterSettingStore();
  const settings = manager().printTemplateManager;
  await store.choosePrinter({ id: '00:15:83:2A:61:02', name: 'QL-80' });
  // choosePrinter resolves once the printer is stored; its type is fetched and set afterwards, so
  // the test has to wait for it.
  await vi.waitFor(() => expect(settings.printerType?.name).toBe('80mm小票机'), 30_000);
  expect(store.mayNotMatch).toBe(false);
  // checkPrinter throws before setPrinter is reached, so the former printer stays paired.
  await expect(store.choosePrinter({ id: '11:11', name: '耳机' })).rejects.toThrow('尚未登记');
  expect(settings.deviceName).toBe('QL-80');
  // The type told by the maker stays as it was, so choosing 270 by hand makes the two differ.
  await store.chooseType({ id: 270, name: '58mm' });
  expect(store.mayNotMatch).toBe(true);
});

test('firmware is asked for by the type that the new printer has, not by the former one’s', async () => {
  new DeviceLab().install().addPrinter('QL-58', '00:15:83:2A:61:01');
  const ask = vi.spyOn(PrintApi, 'firmwareCheckUpgrade');
  const store = new PrinterSettingStore();
  // The former printer's type, 280, is still set when the new one is paired. Asking before the
  // type is replaced would send 280 in place of 270.
  await manager().printTemplateManager.setPrinterType({ id: 280, name: '80mm' });
  const printerMac = '00:15:83:2A:61:01';
  await store.choosePrinter({ id: printerMac, name: 'QL-58' });
  await expect.poll(() => store.firmware, { timeout: 30_000 }).toBeDefined();
  expect(ask.mock.calls).toEqual([[{ jsonParam: { printerMac, printerType: 270 } }]]);
  await store.chooseType({ id: 280, name: '80mm' });
  // Can be checked at once: checkFirmware clears the old answer before its first await. Then it
  // stops, as 280 isn't the printer's type 270, so the maker isn't asked a second time.
  expect(store.firmware).toBeUndefined();
  expect(ask).toHaveBeenCalledTimes(1);
}, 40_000);

test('a paper waits until the printer has all of its new firmware', async () => {
  const printer = new DeviceLab().install().addPrinter('QL-80', '00:15:83:2A:61:02');
  const firmware = 'F'.repeat(40_000);
  vi.spyOn(FirmwareUpgradeSvc, 'downloadFirmware').mockResolvedValue(btoa(firmware));
  // The check after the upgrade fails here, and the upgrade must still count as done.
  vi.spyOn(PrintApi, 'firmwareCheckUpgrade').mockRejectedValue(new Error('offline'));
  const store = new PrinterSettingStore();
  // The upgrade looks for its device by the stored id, so the printer has to be paired first.
  await manager().printTemplateManager.setPrinter({ id: printer.address, name: printer.name });
  const printerType = { id: 280, name: '80mm' };
  let paper: Promise<void> | undefined;
  await store.upgradeFirmware(() => {
    // Progress may be told many times, but only the first starts a paper. It isn't awaited here,
    // because its turn comes only after the firmware has gone out.
    paper ??= manager().print({ printType: 'bill', isPrintTest: true, printerType });
  });
  await paper;
  // The first 40,000 characters are the firmware, unbroken; whatever the paper sent comes after
  // them.
  expect(printer.text.startsWith(firmware)).toBe(true);
  expect(printer.received.length).toBeGreaterThan(firmware.length);
}, 30_000);

test('settings that exclude each other are never on together, and are kept', async () => {
  const state = new BillPrintSettingState(BillType.SALE);
  await state.load();
  // Keeps hasChanges observed, so MobX recomputes it on changes as it would for a screen.
  autorun(() => state.hasChanges);
  state.setSuppressing(true);
  state.setSeparateLines(true);
  // Each of the two switches turns the other off, whichever was set last; a size head of 1 also
  // ends the suppressing.
  expect(state.suppressesRepetition).toBe(false);
  state.setSuppressing(true);
  expect(state.settings.enableSeparateLinePrint).toBe(false);
  state.setSizeHead('1');
  expect(state.suppressesRepetition).toBe(false);
  expect(['price', 'name'].map((name) => state.isColumnFixed(name))).toEqual([false, true]);
  state.columns[0].change({ enable: false });
  state.settings.setValue('printTitle', '木子');
  state.settings.setTicketPaperInterval(3);
  await state.save();
  expect(state.hasChanges).toBe(false);
  expect(stores.commonStore).toMatchObject({ salesPrintSizehead: '1', goodsSelectionMode: 'SPU' });

  // A second state starts from what was saved, so nothing can come from the first one's memory.
  const again = new BillPrintSettingState(BillType.SALE);
  await again.load();
  expect(again.columns[0].enable).toBe(false);
  expect(again.settings.ticketPaperInterval).toBe(3);
  expect(again.settings.setting.get('printTitle')).toBe('木子');
  expect(again.printSizeHead).toBe('1');
});

test('who changes how bills are printed leaves what others have changed meanwhile', async () => {
  const tell = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined);
  const state = new BillPrintSettingState(BillType.PURCHASE);
  await state.load();
  // Saves the footer after the other state was loaded, which therefore knows nothing of it.
  const theirs = new PrintSettingStore(BillType.PURCHASE);
  theirs.setupBillPrintConfig();
  await theirs.fetchSetting();
  theirs.setValue('printFooter', '谢谢惠顾');
  await theirs.saveSetting();
  state.settings.setValue('printCount', 2);
  await state.save();
  const { setting } = await PrintApi.fetchPrintSetting('2');
  // Both changes are there: the footer saved meanwhile and the count of 2. Sending all that was
  // loaded earlier would have lost the footer.
  expect(setting).toEqual({ printFooter: '谢谢惠顾', printCount: 2 });
  expect(state.settings.setting.get('printFooter')).toBe('谢谢惠顾');
  // The user is told which setting someone else has changed.
  expect(String(tell.mock.lastCall)).toMatch(/：小票底部文字$/);
  expect(state.hasChanges).toBe(false);
});

test('two people who change a printer both find their changes', async () => {
  const tell = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined);
  const first = new PrintTemplateEditStore(ConnectType.cloudBox);
  first.change({ code: 'YH20260010', printerTypeId: 400, name: '门口' });
  await first.save();
  const [printer] = (await templatesNamed('门口')) ?? [];
  // Both start from the same loaded printer, so the mother's store doesn't know of the son's 3
  // copies when it saves.
  const [mother, son] = [1, 2].map(() => new PrintTemplateEditStore(ConnectType.cloudBox, printer));
  son.setCopies('1', 3);
  await son.save();
  mother.setCopies('2', 2);
  mother.change({ pauseTime: 4 });
  await mother.save();
  expect(mother.hasChanges).toBe(false);
  expect(String(tell.mock.lastCall)).toContain('打印份数');
  const [saved] = (await templatesNamed('门口')) ?? [];
  expect(saved).toMatchObject({ id: printer.id, pauseTime: 4 });
  // Copies are merged key by key: 3 from the son under 1, and 2 from the mother under 2.
  expect(Object.fromEntries(saved.printNumMap)).toEqual({ 1: 3, 2: 2 });
});

test('what wasn’t loaded isn’t saved over the shop’s settings', async () => {
  vi.spyOn(PrintApi, 'fetchPrintSetting').mockRejectedValue(new Error('offline'));
  const state = new BillPrintSettingState(BillType.PURCHASE);
  await expect(state.load()).rejects.toThrow('offline');
  expect(state.hasChanges).toBe(false);
  // Refusing to save keeps mere defaults from replacing settings that couldn't be read.
  await expect(state.save()).rejects.toThrow('尚未加载');
});

// Id 280 is found directly; id 1 isn't among the types of kind 3, so the first of that kind is
// taken. Kind 77 has no types, and without a kind nobody is asked: both fall back to the list's
// name.
test.each([
  ['its own type', { printerType: '1', printerTypeId: 280 }, '80mm小票机'],
  ['the first of its kind', { printerType: '3', printerTypeId: 1 }, '便携标签机'],
  ['what the list says', { printerType: '77', templateName: '云盒' }, '云盒'],
  ['the same without a type', { printerType: '', templateName: '云盒' }, '云盒'],
  ['nothing', undefined, undefined],
])('a template’s printer is called by %s', async (_name, template, expected) => {
  expect(await fetchPrinterTypeName(template)).toBe(expected);
});

test.each([
  ['receipts', SceneType.bill, 'scenes=1&ticketTypes=1', ['OldPrinTemplateListScreen']],
  ['labels', SceneType.barcode, 'scenes=2', ['TagPrintSettingScreen']],
  ['boxes', SceneType.box, 'scenes=4', []],
  ['parcels', SceneType.express, undefined, []],
])('the layout of %s is the print centre’s page for this printer, or the shop’s own', (...row) => {
  const [, scene, query, ownPages] = row;
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue(undefined);
  const printer = { id: 7, printerTypeId: 280, scene } as ShopTemplate;
  // Parcels have no opener at all, hence the optional call.
  layoutOpener(printer)?.();
  expect(navigate.mock.calls.flat()).toEqual(ownPages);
  // Forgets the first call, so that the second check sees only what the print centre's address
  // leads to.
  navigate.mockClear();
  vi.spyOn(AppConfig, 'printWebUrl', 'get').mockReturnValue('https://print.test/#/layout');
  layoutOpener(printer)?.();
  const address = 'https://print.test/#/layout?jwCode=9999&printerConfigId=7&printerConnType=280&';
  const page = ['WebScreen', { url: address + query, title: '模版配置' }];
  // The calls are flattened into one list of arguments, so an empty list means that nothing was
  // opened. Boxes get a page only here, parcels in neither case.
  expect(navigate.mock.calls.flat()).toEqual(query ? page : []);
});
