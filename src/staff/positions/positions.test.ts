import '../../core/saving/watchChanges';
import { beforeAll, expect, test, vi } from 'vitest';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { ask, openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import {
  FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE as FORBIDDEN,
  RoleParamKeys,
} from '../../core/parameters/RoleParamKeys';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { PositionAddStore } from './PositionAddStore';
import { PositionManageStore } from './PositionManageStore';

const positions = new PositionManageStore();

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  stores.syncRequireData = async () => undefined;
  await positions.getPositionList();
});

const positionOf = (code: string) =>
  positions.positionManageList.find((position) => position.code === code);

async function open(code?: string) {
  const store = new PositionAddStore(positions, code ? positionOf(code) : undefined);
  await store.load();
  return store;
}

test('a position has the same ticks when it is opened again, headings too', async () => {
  const store = await open('clerk');
  const before = store.finallyList;
  const heading = store.funcList[0];
  store.ticks.toggle(heading);
  expect(store.ticks.isTicked(heading)).toBe(true);
  const [group] = heading.items ?? [];
  store.ticks.toggle(group.items?.[0] ?? group);
  expect([heading, group].map(store.ticks.isTicked)).toEqual([false, false]);
  expect(store.finallyList.length).toBeGreaterThan(before.length);

  await store.updateOrCreatePosition();
  expect(store.hasChanges).toBe(false);
  expect((await open('clerk')).finallyList).toEqual(store.finallyList);
});

test('what the server enforces can be seen and changed, the lowest discount too', async () => {
  const { SALES_MIN_DISCOUNT, rofa_spu_list_stat_all_shop: ALL_SHOPS } = RoleParamKeys;
  const limits = async () => {
    const { params } = await open('clerk');
    return [SALES_MIN_DISCOUNT, ALL_SHOPS, FORBIDDEN].map((code) => params.roleParams.get(code));
  };
  expect(await limits()).toEqual(['0.7', '0', '0']);
  const store = await open('clerk');
  store.params.set(SALES_MIN_DISCOUNT, '');
  store.params.set(ALL_SHOPS, true);
  store.params.set(FORBIDDEN, true);
  expect(store.hasChanges).toBe(true);
  await store.updateOrCreatePosition();
  expect(store.hasChanges).toBe(false);
  expect(await limits()).toEqual(['', '1', '1']);
});

test('who renames a position doesn’t give back the right that was just taken from it', async () => {
  vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const [own, colleague] = [await open('manager'), await open('manager')];
  colleague.ticks.replace(
    colleague.finallyList.map(({ id }) => id).filter((id) => id !== Features.sale.invalidate),
  );
  await colleague.updateOrCreatePosition();
  own.setName('店长助理');
  await own.updateOrCreatePosition();
  await positions.getPositionList();
  const now = await open('manager');
  expect(now.name).toBe('店长助理');
  expect(now.finallyList).not.toContainEqual({ id: Features.sale.invalidate });
});

test('a list that is behind brings no position its former name back', async () => {
  const item = positionOf('clerk');
  const colleague = new PositionAddStore(new PositionManageStore(), item);
  await colleague.load();
  colleague.setName('导购员');
  await colleague.updateOrCreatePosition();
  const store = new PositionAddStore(positions, item);
  await store.load();
  expect([store.name, store.hasChanges]).toEqual(['导购员', false]);
  store.setGeneral(Generals.brand, true);
  await store.updateOrCreatePosition();
  expect((await open('clerk')).name).toBe('导购员');
  store.setName(item?.name ?? '');
  await store.updateOrCreatePosition();
});

test('nothing is saved before the rights are there', async () => {
  testControl.set('vx-om-role-getWithPrivs', { refuse: '服务器繁忙' });
  const store = new PositionAddStore(positions, positionOf('trainee'));
  await expect(store.load()).rejects.toThrow('服务器繁忙');
  expect(store.canSave).toBe(false);
  testControl.set('vx-om-role-getWithPrivs', {});
  await store.load();
  expect(store.canSave).toBe(true);
});

test('a new position whose parameters are refused, and whose answer got lost, exists once', async () => {
  const store = await open();
  store.setName('收银员');
  store.ticks.replace([Features.sale.query]);
  store.params.set(RoleParamKeys.search_prodate_his, '7');
  testControl.set('vx-om-role-saveWithPrivs', { drop: 'after', times: 1 });
  await expect(store.updateOrCreatePosition()).rejects.toThrow();
  testControl.set('vx-config-saveSystemParam', { refuse: '参数保存失败', times: 1 });
  await expect(store.updateOrCreatePosition()).rejects.toThrow('参数保存失败');
  await store.updateOrCreatePosition();

  await positions.getPositionList();
  const saved = positions.positionManageList.filter(({ name }) => name === '收银员');
  expect(saved).toHaveLength(1);
  const codes = [RoleParamKeys.search_prodate_his, RoleParamKeys.MODIFY_SALE_BILL_PRODATE_ENABLE];
  const values = ask('vx-config-param-getParamVals', {
    ownerKind: '11',
    ownerId: saved[0].id,
    codes: codes.join(),
  });
  // What nobody touched goes on following the standard.
  expect(values).toEqual({ [codes[0]]: '7', [codes[1]]: '1' });
});

test('a name typed before the rights are reset still waits to be saved', async () => {
  const store = await open('clerk');
  store.setName('导购');
  await store.resetFunctions();
  expect(store.hasChanges).toBe(true);
  expect(store.name).toBe('导购');
});

test('figures turned on and off again ask nobody to log in anew', async () => {
  const store = await open('clerk');
  const turn = (isOn: boolean) => store.setGeneral(Generals.purprice, isOn);
  turn(true);
  expect(store.hasGeneralPermissionChanged()).toBe(true);
  turn(false);
  expect(store.hasGeneralPermissionChanged()).toBe(false);
});

test('whoever chooses sees positions in use, and the boss’s only as a boss', async () => {
  const trainee = positionOf('trainee');
  const consent = '职位“实习店员”还有1名店员，停用后他们将失去权限\n是否继续？';
  ask('vx-om-role-disable', { id: trainee?.id, consent });
  const choice = new PositionManageStore(true);
  await choice.reload();
  const codes = () => choice.dataSource.map(({ code }) => code);
  expect(codes()).toContain('gm');
  expect(codes()).not.toContain('trainee');
});
