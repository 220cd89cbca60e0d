import '../../core/saving/watchChanges';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop, openTestShopAs } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { AppStorage } from '../../core/AppStorage';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { stores } from '../../core/stores';
import { i18n, t } from '../../core/texts/i18n';
import { getCusLanguage } from '../../login/launch/getCusLanguage';
import { device } from '../../platform/device';
import { ClipboardPermissionSvc } from './ClipboardPermissionSvc';
import { chooseLanguage } from './chooseLanguage';
import { hourFault } from './hourFault';
import { LocalSettingStore } from './LocalSettingStore';

beforeAll(() => openTestShop());
afterEach(() => vi.restoreAllMocks());

const read = (key: keyof typeof LocalEventKeys) =>
  LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys[key]);

async function openStore() {
  const store = new LocalSettingStore();
  await store.load();
  return store;
}

test('what was never saved holds on the page as it does elsewhere', async () => {
  const { values, range, hasChanges } = await openStore();
  expect(read('ENABLE_BACK_HOME')).toBe(2);
  expect(await LocalSettings.getLocalSettingByKey(LocalEventKeys.ONLINE_PLAY_MUSIC)).toBe('1');
  expect(values).toMatchObject({
    enableBackHome: true,
    onlinePlayMusic: true,
    // A browser's keyboard of numbers has no letters, and goods have names.
    useNumericWhereSearchGoods: false,
    allowSound: true,
    salePageGoods: false,
    forceSync: false,
  });
  expect([range, hasChanges]).toEqual([[0, 23], false]);
});

test('nothing is written before it is saved, and readers then take it', async () => {
  const store = await openStore();
  store.set('salePageGoods', true);
  store.set('enableBackHome', false);
  store.set('shopMultiShopBill', true);
  store.setDateRange('0-6');
  store.setHour(0, 9);
  expect([store.hasChanges, read('SALE_JUMP_PAGE')]).toEqual([true, undefined]);
  await store.save();
  expect(store.hasChanges).toBe(false);
  const kept = ['SALE_JUMP_PAGE', 'ENABLE_BACK_HOME'] as const;
  expect(kept.map(read)).toEqual(['goods', 0]);
  expect([read('FILTER_DEFAULT_DATE_RANGE'), read('REMIND_HOURS')]).toEqual(['0-6', [9, 23]]);

  store.backToDefault();
  await store.save();
  expect(kept.map(read)).toEqual(['', 2]);
  // Nobody's default: it stays.
  expect(read('SHOW_MULTI_SHOP_BILL')).toBe('1');
  expect((await openStore()).range).toEqual([0, 23]);
});

test('switching reminders off and on again gives them the whole day', async () => {
  const store = await openStore();
  store.setHour(1, 8);
  store.set('alert', false);
  store.set('alert', true);
  expect(store.range).toEqual([0, 23]);
});

test.each<[string, 0 | 1, boolean]>([
  ['24', 0, false],
  ['24', 1, false],
  ['1.5', 0, false],
  ['-1', 0, false],
  ['', 0, false],
  ['19', 0, false],
  ['7', 1, false],
  ['18', 0, true],
  ['8', 1, true],
])('the hour "%s" for end %i of 8 to 18', (typed, end, isGood) => {
  expect(hourFault(typed, end, [8, 18]) === undefined).toBe(isGood);
});

test('a phone that warns of it is asked once for the clipboard', async () => {
  await AppStorage.remove({ key: 'cliPermissionKey' });
  expect(await ClipboardPermissionSvc.requestPermission()).toBe('granted');
  Object.assign(device, { os: 'ios', systemVersion: '13.7' });
  expect(ClipboardPermissionSvc.isIOS14()).toBe(false);
  Object.assign(device, { systemVersion: '14.0' });
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const first = ClipboardPermissionSvc.requestPermission();
  await vi.waitFor(() => expect(alert).toHaveBeenCalledOnce());
  expect(await ClipboardPermissionSvc.requestPermission()).toBe('asking');
  alert.mock.calls[0][2]?.[1].onPress?.();
  await vi.waitFor(() => expect(alert).toHaveBeenCalledTimes(2));
  alert.mock.calls[1][2]?.[0].onPress?.();
  expect(await first).toBe('granted');
  await ClipboardPermissionSvc.savePermission(false);
  expect(await ClipboardPermissionSvc.requestPermission()).toBe('denied');

  // The question was never shown: the next one may be.
  await AppStorage.remove({ key: 'cliPermissionKey' });
  const store = await openStore();
  await store.save();
  expect(await ClipboardPermissionSvc.getPermission()).toBe('');
  for (const isOn of [true, false]) {
    store.set('clipPermission', isOn);
    await store.save();
    expect(await ClipboardPermissionSvc.getPermission()).toBe(isOn ? 'granted' : 'denied');
  }
  await AppStorage.remove({ key: 'cliPermissionKey' });
  alert.mockImplementation((_title, _text, _buttons, options) => options?.onSuppressed?.());
  expect(await ClipboardPermissionSvc.requestPermission()).toBe('denied');
  expect(ClipboardPermissionSvc.isAsking).toBe(false);
  Object.assign(device, { os: 'web', systemVersion: '' });
});

test('a chosen language holds at once and on the user’s next phone, not for the next user', async () => {
  await chooseLanguage('en');
  expect([i18n.locale, t('save')]).toEqual(['en', 'Save']);
  await expect.poll(() => stores.commonStore.curMoneyUnit).toBe(' CNY');
  const { commonStore } = stores;
  const known = { abbr: 'HKD', name: '港币', unit: '港元', symbol: 'HK$' };
  expect(Object.assign(commonStore, { moneyUnitData: known }).curMoneyUnit).toBe(' HKD');
  await openTestShopAs('13800000003');
  await getCusLanguage();
  expect(i18n.locale).toBe('zh-Hans-CN');
});
