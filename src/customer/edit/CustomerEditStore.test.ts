import '../../core/saving/watchChanges';
import { runInAction } from 'mobx';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { logIn } from '../../../server/testShop';
import { ask, openTestShop, openTestShopAs, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadRoleParams } from '../../core/parameters/parameterLoaders';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { CustomerQuery } from '../../db/CustomerQuery';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { CustomerFileSvc } from '../file/CustomerFileSvc';
import { PartyPageMode } from '../PartyPageMode';
import { CustomerPageConfig } from '../page/CustomerPageConfig';
import { CustomerEditStore } from './CustomerEditStore';
import type { FormKey } from './editorItems';

const { saveCustomer } = CustomerApiSvc;

beforeAll(() => openTestShop());
afterEach(() => {
  CustomerApiSvc.saveCustomer = saveCustomer;
  vi.restoreAllMocks();
});

const itemOf = (store: CustomerEditStore, key: FormKey) => {
  const item = store.dataSource.find((one) => one.key === key);
  if (!item) throw new Error(`no row ${key}`);
  return item;
};

function fill(
  store: CustomerEditStore,
  values: Partial<Record<FormKey, string | number | boolean>>,
) {
  for (const [key, value] of Object.entries(values)) {
    store.typeField(itemOf(store, key as FormKey), value);
  }
}

const add = (userCust: object) => ask('vx-mdm-saveCustomer', { userCust }).val as number;
const recordOf = (id: number) => ask('vx-mdm-user-cust-getFullDtoById', { id });

async function opened(custId?: number) {
  const store = new CustomerEditStore(custId);
  await store.loadCustDetails();
  return store;
}

test.each([
  ['number', '085 777 1234', ['0857771234', 'Niamh']],
  ['name', 'Aoife Byrne ', ['', 'Aoife Byrne']],
])(
  'the %s that was searched for stands in the form of a new customer, and is saved',
  async (_what, sought, saved) => {
    const savedAs = (id: number) => {
      const { mobile, userName } = recordOf(id).userCust;
      return [mobile ?? '', userName];
    };
    const older = new CustomerPageConfig(PartyPageMode.add);
    older.beginWith(sought);
    expect(older.hasChanges).toBe(false);
    const name = older.getItemForKey('userName');
    if (name?.isEmpty) name.set('Niamh');
    const { id: olderId } = await older.save();
    expect(savedAs(olderId)).toEqual(saved);
    ask('vx-mdm-saveCustomer', { userCust: { id: olderId, userName: `${sought} 1`, mobile: '' } });

    const store = await opened();
    store.beginWith(sought);
    expect(store.hasChanges).toBe(false);
    if (!store.propsData.get('userName')) fill(store, { userName: 'Niamh' });
    expect(await store.check()).toEqual({ result: true });
    expect(savedAs((await store.save()).id)).toEqual(saved);
  },
);

test('a new customer with everything is saved, and on the device at once', async () => {
  const store = await opened();
  fill(store, { userName: '许 一', mobile: '137 0077-0011', discount: '85', address: '文三路' });
  fill(store, { vipFlag: true, balance: '-20', rem: '喜欢亚麻' });
  fill(store, { initScore: '30' });
  expect(await store.optionsOf(itemOf(store, 'gender'))).toEqual(['男', '女']);
  fill(store, { gender: 1 });
  // The leap month after the fifth one of 1990; most years have no such month.
  store.updateBirthday(new Date(1990, 5, 23), [1990, -5, 1]);
  store.updateProperty({ key: 'bodyHeight', name: '', unitName: '' }, 168);
  store.updateProperty({ key: 'prop1', name: '', unitName: '' }, '文艺');

  expect(await store.check()).toEqual({ result: true });
  const saved = await store.save();
  expect(saved).toMatchObject({ name: '许 一', mobile: '13700770011', discount: 0.85 });
  expect(store.hasChanges).toBe(false);
  expect(await CustomerQuery.getCustomerItems('许一')).toMatchObject([{ userName: '许 一' }]);
  expect(recordOf(saved.id)).toMatchObject({
    userCust: {
      gender: 2,
      bodyHeight: 168,
      vipFlag: 1,
      rem: '喜欢亚麻',
      birthday: '1990-06-23',
      birthMd: '1990-05-01',
      birthLunarFlag: 1,
    },
    address: { detailAddr: '文三路' },
    extProps: [{ propName: 'prop1', propVal: '文艺' }],
  });
  const party = { traderKind: 2, traderId: saved.id };
  expect(ask('vx-acct-get-balanceAndScore', party)).toMatchObject({ balance: -20, score: 30 });
});

test('who was being typed in when the application ended is there again, and is one customer', async () => {
  const first = await opened();
  expect(await first.draft.open()).toBe(false);
  fill(first, { userName: '断电客户', mobile: '13700779922' });
  CustomerApiSvc.saveCustomer = async (params) => {
    await saveCustomer(params);
    CustomerApiSvc.saveCustomer = saveCustomer;
    throw new Error('没有网络');
  };
  await expect(first.save()).rejects.toThrow('没有网络');
  first.draft.close(false);

  const again = await opened();
  expect(await again.draft.open()).toBe(true);
  fill(again, { rem: '喜欢亚麻' });
  expect(await again.check()).toEqual({ result: true });
  const { id } = await again.save();
  again.draft.close(true);
  expect(ask('vx-mdm-user-cust-list', { searchToken: '断电客户' }).rows).toMatchObject([{ id }]);
  expect(recordOf(id).userCust.rem).toBe('喜欢亚麻');
  expect(await (await opened()).draft.open()).toBe(false);
});

test('two people change one customer, and neither loses or undoes anything', async () => {
  const id = add({ userName: '许二', mobile: '13700770021', discount: 0.9, rem: '旧备注' });
  const [first, second] = [await opened(id), await opened(id)];
  const stop = first.follow();
  fill(first, { userName: '许二二' });
  fill(second, { mobile: '13700770022', discount: '80' });
  await second.save();
  await expect.poll(() => first.propsData.get('mobile')?.showVal).toBe('13700770022');
  expect(first.propsData.get('userName')?.showVal).toBe('许二二');
  stop();
  // Whoever never heard of the other's change doesn't undo it either.
  const told = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined);
  const third = await opened(id);
  ask('vx-mdm-saveCustomer', { userCust: { id, rem: '新备注' }, address: { detailAddr: '城西' } });
  fill(third, { vipFlag: true });
  await third.save();
  expect(told.mock.calls[0][1]).toMatch(/地址.*备注|备注.*地址/);
  await first.save();
  expect(recordOf(id)).toMatchObject({
    userCust: {
      userName: '许二二',
      mobile: '13700770022',
      discount: 0.8,
      rem: '新备注',
      vipFlag: 1,
    },
    address: { detailAddr: '城西' },
  });
});

test.each([
  [0, '喜欢棉'],
  [1, '喜欢羊毛'],
])(
  'where two people changed the same of a customer, the second one decides: %i',
  async (choice, rem) => {
    const id = add({ userName: `许同${choice}`, rem: '旧备注' });
    const store = await opened(id);
    const stop = store.follow();
    fill(store, { rem: '喜欢羊毛', vipFlag: true });
    ask('vx-mdm-saveCustomer', { userCust: { id, rem: '喜欢棉', gender: 2 } });
    EventBus.emit(EventTypes.SYNC_CUSTOMER);
    await expect.poll(() => store.propsData.get('gender')?.serVal).toBe(2);
    stop();
    const asked = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
      buttons?.[choice]?.onPress?.();
    });
    await store.save();
    expect(asked.mock.calls[0][1]).toMatch(/喜欢棉.*喜欢羊毛/);
    expect(recordOf(id).userCust).toMatchObject({ rem, gender: 2, vipFlag: 1 });
  },
);

test.each([
  ['a new customer', undefined],
  ['one who is changed', '13700770030'],
])('%s whose answer was lost is there once, with what was typed afterwards', async (_who, old) => {
  const store = await opened(old ? add({ userName: '许三', mobile: old }) : undefined);
  const mobile = old ? '13700770031' : '13700770032';
  fill(store, { userName: `许三${mobile}`, mobile });
  CustomerApiSvc.saveCustomer = async (form) => {
    await saveCustomer(form);
    CustomerApiSvc.saveCustomer = saveCustomer;
    throw new Error('没有网络');
  };
  await expect(store.save()).rejects.toThrow('没有网络');
  expect(store.hasChanges).toBe(true);
  fill(store, { userName: '许三三' });
  expect(await store.check()).toEqual({ result: true });
  const { id } = await store.save();
  const { rows } = ask('vx-mdm-user-cust-list', { searchToken: mobile });
  expect(rows).toMatchObject([{ id, userName: '许三三' }]);
});

test('nothing can be saved of a customer who could not be read', async () => {
  vi.spyOn(CustomerFileSvc, 'load').mockRejectedValue(new Error('没有网络'));
  const store = new CustomerEditStore(add({ userName: '许四' }));
  await expect(store.loadCustDetails()).rejects.toThrow();
  expect(store.isReady).toBe(false);
});

test('names and numbers that others have are refused, a look at the own ones is not', async () => {
  add({ userName: '许五', mobile: '13700770051' });
  const store = await opened();
  await expect(store.check()).rejects.toThrow('请设置名称');
  fill(store, { userName: '许五', mobile: '137' });
  await expect(store.check()).rejects.toThrow('手机号');
  fill(store, { mobile: '13700770051' });
  await setParameters({ name_allow_repeat: '0' });
  expect(await store.check()).toMatchObject({ result: false, data: { msg: '名称已存在' } });
  await setParameters({ name_allow_repeat: '1' });
  expect(await store.check()).toMatchObject({ result: false, data: { msg: '手机号已存在' } });
  expect(store.faults.get('mobile')).toBe('手机号已存在');
  fill(store, { mobile: '' });
  expect(store.faults.has('mobile')).toBe(false);
  expect(await store.check()).toEqual({ result: true });
});

test('rows come and go with what they depend on, and a governed discount is closed', async () => {
  const keys = (store: CustomerEditStore) => store.dataSource.map(({ key }) => key);
  const store = await opened();
  expect(keys(store)).not.toContain('rank');
  fill(store, { vipFlag: true });
  expect(keys(store)).toEqual(
    expect.arrayContaining(['rank', 'initScore', 'discount', 'birthday']),
  );
  fill(store, { initScore: '9' });
  fill(store, { vipFlag: false });
  expect(store.formData().userCust).not.toHaveProperty('initScore');
  store.updateBirthday(new Date(1990, 0, 27), [1990, 1, 1]);
  expect(keys(store)).toContain('birthMd');
  expect(keys(store)).not.toContain('birthday');
  store.updateBirthday(new Date(1990, 0, 28));
  expect(keys(store)).not.toContain('birthMd');

  await setParameters({ cust_discount_recharge_config: '{"control":"true"}' });
  expect(keys(store)).not.toContain('discount');
  const known = await opened(add({ userName: '许六', discount: 0.9 }));
  expect(itemOf(known, 'discount')).toMatchObject({ enableEdit: false });
  await setParameters({ cust_discount_recharge_config: '' });
  expect(itemOf(known, 'discount')).toMatchObject({ enableEdit: true });
  // What it shows may be rounded: looked at, it stays as it is.
  fill(known, { discount: '90' });
  expect(known.hasChanges).toBe(false);
});

test('a change that comes from an editor itself reloads no form', async () => {
  const store = await opened(add({ userName: '许七' }));
  const load = vi.spyOn(CustomerFileSvc, 'load');
  const stop = store.follow();
  EventBus.emit(EventTypes.SYNC_CUSTOMER, { from: 'edit' });
  expect(load).not.toHaveBeenCalled();
  EventBus.emit(EventTypes.SYNC_CUSTOMER);
  expect(load).toHaveBeenCalledOnce();
  stop();
});

test('somebody of another shop can belong to this one too, and bills know him at once', async () => {
  await setParameters({ client_search_diffby_shop: '1' });
  const userCust = { userName: '许八', mobile: '13700770081' };
  const other = logIn('13800000004').ask('vx-mdm-saveCustomer', { userCust }).val;
  const store = await opened();
  fill(store, { userName: '许八八', mobile: '13700770081' });
  const { data } = await store.check();
  expect(data).toMatchObject({ flag: 1, allowJoin: 1, custId: other });
  expect(await store.syncCustToCurrShop(other)).toMatchObject({ id: other, name: '许八' });
  expect(store.hasChanges).toBe(false);
  await setParameters({ client_search_diffby_shop: '0' });
});

test('who may not see numbers and set levels changes neither', async () => {
  await openTestShopAs('13800000003');
  const id = add({ userName: '许九', mobile: '13700770091', vipFlag: 1 });
  runInAction(() => {
    const { commonStore } = stores;
    const { checkPhone, editCustomerRank } = Features.customer;
    commonStore.features = commonStore.features.filter(
      (right) => right.id !== checkPhone && right.id !== editCustomerRank,
    );
  });
  const store = await opened(id);
  expect(itemOf(store, 'mobile')).toMatchObject({ enableEdit: false });
  expect(store.propsData.get('mobile')?.showVal).toBe('***');
  expect(itemOf(store, 'rank')).toMatchObject({ enableEdit: false });
  fill(store, { rem: '常来' });
  expect(store.formData().userCust).toEqual({ id, rem: '常来', capability: 2 });
});

test('a member with points stays one on either page, as long as the shop gives points', async () => {
  await openTestShop();
  const id = add({ userName: '许十一', mobile: '13700770111', vipFlag: 1, initScore: 300 });
  const leave = async () => {
    const store = await opened(id);
    await store.switchMember(itemOf(store, 'vipFlag'), false);
    return store.formData().userCust;
  };
  await expect(leave()).rejects.toThrow('积分不为0');
  const form = { userCust: { id, vipFlag: 0 } };
  expect(() => ask('vx-mdm-saveCustomer', form)).toThrow('积分不为0');
  await setParameters({ usescore: '0' });
  expect(await leave()).toMatchObject({ id, vipFlag: 0 });
  const shown = new CustomerPageConfig(PartyPageMode.detail, {
    id,
    shopId: 11,
    flag: 1,
    score: 300,
  });
  const asked = new CustomerPageConfig(PartyPageMode.add);
  expect([...shown.items, ...asked.items].filter(({ key }) => /score/i.test(key))).toEqual([]);
  await setParameters({ usescore: '1' });
});

test('who may neither recharge nor change points is offered no opening balance and no points', async () => {
  const { add: adds, charge, adjustScore } = Features.customer;
  const offered = async (...codes: string[]) => {
    const rights = vi.spyOn(stores.commonStore, 'hasPermission');
    rights.mockImplementation((code) => [adds, ...codes].includes(code));
    const store = await opened();
    fill(store, { vipFlag: true });
    const page = new CustomerPageConfig(PartyPageMode.add);
    const rows = [...store.dataSource, ...page.items].map(({ key }) => key);
    rights.mockRestore();
    return ['balance', 'initScore'].map((key) => rows.filter((one) => one === key).length);
  };
  expect(await offered()).toEqual([0, 0]);
  expect(await offered(charge)).toEqual([2, 0]);
  expect(await offered(adjustScore)).toEqual([0, 2]);
});

test('on either page a clerk enters what a new customer owes, but no credit', async () => {
  await openTestShopAs('13800000003');
  const store = await opened();
  fill(store, { userName: '许十', balance: '900' });
  await expect(store.check()).rejects.toThrow('由老板录入');
  fill(store, { balance: '-50' });
  expect(await store.check()).toEqual({ result: true });
  const balance = new CustomerPageConfig(PartyPageMode.add).getItemForKey('balance');
  expect(['900', '-50'].map((text) => balance?.options.format?.(text))).toEqual([
    { message: expect.stringContaining('由老板录入') },
    { value: '-50', paramValue: '-50' },
  ]);
});

test('who may not change prices hears at the field which discounts aren’t his to give', async () => {
  await openTestShopAs('13800000005');
  await loadRoleParams();
  const store = await opened();
  const faultOf = (discount: string) => {
    fill(store, { discount });
    return store.faultOf(itemOf(store, 'discount'));
  };
  const fault = '折扣不能低于70%，更低请找店长或老板';
  expect(['69', '70', ''].map(faultOf)).toEqual([fault, undefined, undefined]);
  const [row] = new CustomerPageConfig(PartyPageMode.add).items.filter(
    ({ key }) => key === 'discount',
  );
  expect(row.options.format?.('69')).toEqual({ message: fault });
  await openTestShop();
  expect(faultOf('69')).toBeUndefined();
});
