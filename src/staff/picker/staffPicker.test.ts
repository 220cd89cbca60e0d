import { beforeAll, expect, test } from 'vitest';
import { StaffItem } from '../../bill/editor/StaffItem';
import { openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { StaffQuery } from '../../db/StaffQuery';
import { StaffAuthStore } from '../StaffAuthStore';
import { filterForNormalAuth, filterForSpecialAuth } from './filterStaffForAuth';
import { StaffSelectionStore } from './StaffSelectionStore';
import { StaffSelectStore } from './StaffSelectStore';

beforeAll(async () => {
  await openTestShop();
  stores.staffAuthStore = new StaffAuthStore();
  await DbSyncSvc.execTask('hr_staff', true);
});

const known = {
  shopId: 11,
  ownMobile: '1',
  authorizationList: [
    { id: 11, name: '总店', staffs: [{ id: 5, userName: '', mobile: '5' }] },
    { id: 12, name: '分店', staffs: [{ id: 6, userName: '', mobile: '6' }] },
  ],
  specialList: [
    { id: 7, userName: '', mobile: '7' },
    { id: 8, userName: '' },
  ],
};

test.each([
  ['the user himself', { id: 1, mobile: '1' }, false, false],
  ['nobody has authorised him', { id: 2, mobile: '2' }, true, true],
  ['staff of another shop', { id: 3, mobile: '3', shopId: 12 }, false, true],
  ['logs in here alone', { id: 5, mobile: '5' }, false, true],
  ['his phone logs in to another shop', { id: 9, mobile: '6' }, true, false],
  ['authorised for several shops', { id: 7, mobile: '77' }, false, false],
  ['his phone logs in to several shops', { id: 9, mobile: '7' }, false, false],
  ['that phone written with a dash', { id: 9, mobile: '-7' }, false, false],
  ['without a phone, as others are', { id: 9, mobile: '' }, true, true],
])('who can be authorised: %s', (_reason, staff, forThisShop, forSeveral) => {
  const staffs = [{ shopId: 11, userName: '', ...staff }];
  expect(filterForNormalAuth(staffs, known)).toHaveLength(forThisShop ? 1 : 0);
  expect(filterForSpecialAuth(staffs, known)).toHaveLength(forSeveral ? 1 : 0);
});

test('the staff of the shop are found by name, pinyin and phone', async () => {
  const store = new StaffSelectionStore();
  const search = async (text: string) => {
    store.setSearchToken(text);
    await store.initStaffItems();
    return store.list.map(({ userName }) => userName);
  };
  expect(await search('')).toContain('吴婷');
  expect(await search('wt')).toEqual(['吴婷']);
  expect(await search(String(store.list[0].mobile))).toEqual(['吴婷']);
  expect(await search('没有这个人')).toEqual([]);
});

test('another shop’s people are offered where that shop is meant', async () => {
  const store = new StaffSelectionStore({ shopId: 12 });
  await store.initStaffItems();
  expect(store.list.length).toBeGreaterThan(0);
  expect(new Set(store.list.map(({ shopId }) => shopId))).toEqual(new Set([12]));
});

test('salespeople are chosen once each and offered again next time', async () => {
  const store = new StaffSelectStore();
  expect(store.historyStaffDes).toBe(stores.userStore.user?.userName);
  await store.loadStaffs();
  const [a, b, c] = store.staffsList;
  store.selectStaffs([a, b]);
  store.selectStaff(new StaffItem({ id: a.id, name: '改名' }));
  expect(store.staffDes).toBe(`改名 ${b.name} `);
  store.removeStaff(c);
  store.removeStaff(a);
  store.selectStaff(c);
  await store.saveHistory();

  const next = new StaffSelectStore();
  await next.loadHistory();
  expect(next.historyStaffDes).toBe(`${b.name} ${c.name}`);
  next.useHistory();
  expect(next.selectedStaff).toEqual([b, c]);
});

test('whom somebody chose in another shop isn’t offered in this one', async () => {
  const store = new StaffSelectStore();
  const people = await StaffQuery.getStaffItems('', false);
  const here = people.find(({ shopId }) => shopId === 11);
  const there = people.find(({ shopId }) => shopId === 12);
  store.selectStaffs([here, there].map((person) => new StaffItem({ id: person?.id })));
  await store.saveHistory();
  await store.loadHistory();
  expect(store.historyStaffs.map(({ id }) => id)).toEqual([here?.id]);
});

test('the advice about the even split is given until it was read', async () => {
  const store = new StaffSelectStore();
  await store.loadAverageTip();
  expect(store.averageTip).toBe(true);
  await store.saveAverageTip();
  const next = new StaffSelectStore();
  await next.loadAverageTip();
  expect(next.averageTip).toBe(false);
});
