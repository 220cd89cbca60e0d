import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { sentCode } from '../../server/core/people/smsCodes';
import { get, update } from '../../server/core/records/record';
import { testControl } from '../../server/core/testControl';
import { signIn } from '../../server/staff/methods/attendance';
import { localAdapter } from '../../server/testShop';
import { StaffItem } from '../bill/editor/StaffItem';
import { ask, openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { shopNow } from '../core/numbers/DateUtl';
import { stores } from '../core/stores';
import { IncomeEditStore } from '../finance/inExp/IncomeEditStore';
import { InExpType } from '../finance/inExp/InExpType';
import { NetClient } from '../net/NetClient';
import {
  AttendanceStatisticsStore,
  StaffAttendanceStatisticsStore,
} from './attendance/attendanceStores';
import { convertContacts } from './contacts/contactSections';
import { changeFault } from './detail/changeFault';
import { getPendingDateFromPickerValues } from './detail/dateWheel';
import { StaffDetailStore } from './detail/StaffDetailStore';
import { StaffEditStore } from './edit/StaffEditStore';
import { StaffAuthForm } from './login/StaffAuthForm';
import { StaffAuthStore } from './StaffAuthStore';
import { StaffStore } from './StaffStore';
import { bd09ToGcj02 } from './shops/profile/bd09ToGcj02';
import { ShopForm } from './shops/profile/ShopForm';
import { ShopManageStore } from './shops/ShopManageStore';
import { shopApi } from './shops/shopApi';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  stores.staffStore = new StaffStore();
  stores.staffAuthStore = new StaffAuthStore();
  stores.shopManageStore = new ShopManageStore();
  await stores.staffStore.loadAllStaff();
});
afterEach(() => vi.useRealTimers());

test('somebody saved over a lost answer is there once, and who changes no position keeps it', async () => {
  const form = new StaffEditStore();
  form.change({ staffName: '小方', staffMobile: '137-0000-0001' });
  form.setRole({ id: 1003, name: '店员' });
  testControl.set('vx-mdm-saveStaff', { drop: 'after', times: 1 });
  await expect(form.save()).rejects.toThrow();
  form.change({ rem: '周末' });
  await form.save();
  await stores.staffStore.loadAllStaff();
  const found = stores.staffStore.staffs.filter(({ userName }) => userName === '小方');
  expect(found).toHaveLength(1);
  expect(found[0]).toMatchObject({ rem: '周末', roleNames: '店员' });
});

test('who gets another name goes on under it at once, if it is the user himself', async () => {
  const { user } = stores.userStore;
  const self = stores.staffStore.getStaffInfo(user?.userId ?? 0);
  const colleague = stores.staffStore.staffs.find(({ id }) => id !== self?.id);
  for (const [staff, staffName] of [
    [self, '李桂芬'],
    [colleague, '小芬'],
  ] as const) {
    const form = new StaffEditStore(staff);
    form.change({ staffName });
    await form.save();
    expect(new IncomeEditStore(InExpType.EXPENSES).company).toBe('李桂芬');
  }
  await stores.staffStore.loadAllStaff();
  const again = new StaffEditStore(stores.staffStore.getStaffInfo(self?.id ?? 0));
  again.change({ staffName: self?.userName });
  await again.save();
});

test('somebody new works in the shop that is chosen for him, once there are several', async () => {
  const { shopManageStore } = stores;
  const form = new StaffEditStore();
  expect(form.shops).toEqual([]);
  await Promise.all([shopManageStore.loadAllShops(), shopManageStore.getShopList()]);
  expect(form.shopName).toBe('人民路店');
  form.change({ staffName: '小何', shopId: 12 });
  form.setRole({ id: 1003, name: '店员' });
  const { id } = await form.save();
  expect(get('hr_staff', id, BOSS).shopId).toBe(12);
});

test('a typed number is bound in its plain form, and a failed code frees the button', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const form = new StaffAuthForm(false);
  const colleague = stores.staffStore.staffs.find(({ userName }) => userName === '何叶');
  form.chooseStaff(new StaffItem({ id: colleague?.id, name: '何叶' }));
  expect(form.typePhone('12')).toBe('inputLegalPhoneNum');
  form.typePhone('+86 139-1234-5678');
  expect(form.phone).toBe('13912345678');
  expect(form.typePhone('07700 900123')).toBeUndefined();
  expect(form.phone).toBe('07700900123');
  form.typePhone('13912345678');

  testControl.set('vx-mdm-staff-sendCode', { refuse: '发送失败', times: 1 });
  await expect(form.sendCode()).rejects.toThrow('发送失败');
  expect(await form.sendCode()).toBe(true);
  expect(await form.sendCode()).toBe(false);
  form.typePhone('13912345679');
  expect(form.secondsLeft).toBeUndefined();
  form.typePhone('13912345678');
  expect(await form.sendCode()).toBe(true);
  vi.advanceTimersByTime(60_000);
  expect(form.secondsLeft).toBe(0);
  vi.advanceTimersByTime(1000);
  expect(form.secondsLeft).toBeUndefined();

  expect(form.fault).toBe('inputVerificationCode');
  form.setCode(sentCode(form.phone) ?? '');
  expect(await form.bind()).toMatchObject({ phone: '13912345678' });
});

test('what a colleague sold stands by day, and only on his own page for who sees only his own', async () => {
  const lines = ask('vx-rofa-loadSeleDetailBill', { pageSize: 0 }).rows as Record<
    'num' | 'ownerId',
    number
  >[];
  const [returned] = lines.filter(({ num }) => num < 0);
  const store = new StaffDetailStore(stores.staffStore, returned.ownerId);
  store.pageSize = 0;
  store.setRange('2000-01-01', '2050-01-01');
  await store.reload();
  const days = store.sections.map(({ key }) => key);
  expect(days).toEqual([...new Set(days)].sort().reverse());
  expect(store.sections[0].data[0]).toMatchObject({
    title: expect.any(String),
    num: expect.any(Number),
  });
  const back = store.sections.flatMap(({ data }) => data).filter(({ num }) => num < 0);
  expect([...new Set(back.map(({ money }) => money[0]))]).toEqual(['-']);
});

test('a month of signing in comes at once', async () => {
  const shop = get('shop', 11, BOSS);
  for (let day = 1; day <= 25; day += 1) signIn(shop, '小方', new Date(2026, 2, day, 9, 30));
  const [person] = ask('vx-mdm-attendance-findEmployees', { shopId: 11 }).rows.slice(-1);
  const store = new StaffAttendanceStatisticsStore(person.id);
  await store.turnTo('2026-03');
  expect([store.count('isLate'), store.count('isMissing'), store.isNoMoreData]).toEqual([
    25,
    25,
    true,
  ]);
});

test('who has left isn’t missed when the others sign in', async () => {
  const linked = ask('vx-mdm-attendance-findEmployees', { shopId: 11 }).rows as Record<
    'id' | 'staffId',
    number
  >[];
  const [{ id, staffId }] = linked.filter((person) => person.staffId).slice(-1);
  const absent = async () => {
    const store = new AttendanceStatisticsStore();
    store.pageSize = 0;
    await store.reload();
    return store.dataSource.some((day) => day.id === id);
  };
  expect(await absent()).toBe(true);
  update('hr_staff', staffId, { flag: 0 }, BOSS);
  expect(await absent()).toBe(false);
  update('hr_staff', staffId, { flag: 1 }, BOSS);
});

test('contacts stand under their letters, and names without one at the end', () => {
  const person = (givenName: string, phone = '') => ({ givenName, phones: phone ? [phone] : [] });
  const sections = convertContacts([person('王五'), person('bob', '139 1234 5678'), person('Ann')]);
  expect(sections.map(({ key }) => key)).toEqual(['A', 'B', '#']);
  expect(sections[1].data[0]).toMatchObject({ title: 'bob', phone: '13912345678' });
});

test('contacts are named and sorted as their language does it', () => {
  const people = [
    'Иванова Мария',
    'Áñez Élodie',
    'ბერიძე ანა',
    '佐藤 ゆき',
    'さとう ゆき',
    '7 Даша',
  ];
  const sections = convertContacts(
    people.map((name) => {
      const [familyName, givenName] = name.split(' ');
      return { familyName, givenName, phones: [] };
    }),
  );
  const shown = sections.map(({ key, data }) => [key, ...data.map(({ title }) => title)].join());
  expect(shown).toEqual([
    'E,Élodie Áñez',
    'Д,Даша 7',
    'М,Мария Иванова',
    'ა,ანა ბერიძე',
    'さ,さとうゆき',
    '#,佐藤ゆき',
  ]);
});

test.each([
  ['another month has fewer days', [2023, 2, 31], 3, 1, '2023-4-30'],
  ['February of a leap year', [2024, 0, 31], 1, 1, '2024-2-29'],
  ['a year without 29 February', [2024, 1, 29], 2023, 0, '2023-3-1'],
  ['no number', [2024, 1, 29], Number.NaN, 0, '2024-2-29'],
  ['past the last day', [2050, 11, 11], 2051, 0, '2050-12-11'],
  ['before the first day', [2000, 5, 1], 1999, 0, '2000-1-1'],
])('a wheel turned: %s', (_what, [year, month, day], value, column, shown) => {
  const date = getPendingDateFromPickerValues(
    new Date(year, month, day),
    [year, month, day].with(column, value),
    column,
  );
  expect([date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-')).toBe(shown);
});

test.each([
  ['', 'abc123', 'oldPassCantBeNull'],
  ['abc123', '', 'newPassCantBeNull'],
  ['abc123', 'abc12', 'passwordLimit'],
  ['abc123', 'abc123', 'cantSameWithOld'],
  ['abc123', 'abc124', undefined],
])('changing "%s" to "%s" says %s', (old, next, fault) => {
  expect(changeFault(old, next)).toBe(fault);
});

test('a suggested place is where the other maps have it', () => {
  const { lng, lat } = bd09ToGcj02(116.404, 39.915);
  expect([lng.toFixed(6), lat.toFixed(6)]).toEqual(['116.397627', '39.908657']);
});

test('a shop that stands elsewhere is put right on its page, and devices go by its clock', async () => {
  const { shopId } = stores.commonStore;
  const form = new ShopForm(shopId);
  await form.load();
  const own = form.fields?.timeZone;
  const { data } = await shopApi.timeZones({ id: shopId });
  expect(data.rows).toContainEqual(expect.objectContaining(own));
  form.change({ timeZone: data.rows?.find(({ name }) => name.includes('夏威夷')) });
  await form.save();
  const inHawaii = new Date().toLocaleString('sv', { timeZone: 'Pacific/Honolulu' });
  expect(Math.abs(shopNow().getTime() - Date.parse(inHawaii))).toBeLessThan(60_000);
  expect(form.fields?.timeZone?.name).toContain('GMT-10');
  form.change({ timeZone: own });
  await form.save();
  expect(Math.abs(shopNow().getTime() - Date.now())).toBeLessThan(60_000);
});

test('home and bills name the shop as its record does now', async () => {
  const { shopManageStore, commonStore } = stores;
  await shopManageStore.loadAllShops();
  const form = new ShopForm(commonStore.shopId);
  await form.load();
  const former = form.fields?.name;
  for (const name of ['周敏服饰', former]) {
    form.change({ name });
    await form.save();
    await vi.waitFor(() => expect(shopManageStore.shopHere).toBe(name));
  }
});

test('a typed address has no place on the map, and a code that was taken off is gone', async () => {
  const shopId = stores.commonStore.shopId;
  const place = () => ask('vx-mdm-org-getFull', { id: shopId }).address;
  const form = new ShopForm(shopId);
  await form.load();
  form.change({ address: '西湖大道1号', lng: 120.1, lat: 30.2 });
  await form.save();
  expect(place()).toMatchObject({ detailAddr: '西湖大道1号', longitude: 120.1 });
  form.change({ address: '延安路', lng: undefined, lat: undefined });
  await form.save();
  expect(place()).toMatchObject({ detailAddr: '延安路', longitude: null, latitude: null });

  const other = new ShopForm(shopId);
  await other.load();
  form.change({ houseNo: '3楼' });
  await form.save();
  const told = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  other.change({ remark: '周一休息' });
  await other.save();
  expect(told.mock.calls[0][1]).toContain('门牌号');
  expect(place()).toMatchObject({ detailAddr: '延安路', houseNo: '3楼' });

  const codes = () => ask('vx-mdm-org-shop-qrcode-findByShopId', { shopId }).rows;
  const id = ask('vx-mdm-org-shop-qrcode-save', { qrContent: 'https://shop', shopId }).val;
  expect(codes()).toHaveLength(1);
  ask('vx-mdm-org-shop-qrcode-delete', { id });
  expect(codes()).toEqual([]);
});
