import '../../core/saving/watchChanges';
import { DeviceEventEmitter } from 'react-native';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { CustomerApiSvc, type Party } from '../CustomerApiSvc';
import { CustomerEditStore, type CustomerEdits } from '../edit/CustomerEditStore';
import { PartyChangeEvents } from '../PartyChangeEvents';
import { PartyPageMode } from '../PartyPageMode';
import type { ConfigItem } from './ConfigItem';
import { CustomerPageConfig } from './CustomerPageConfig';
import { formatDiscount } from './formatters';
import { SupplierPageConfig } from './SupplierPageConfig';

const { customerUniquenessCheck, saveCustomer } = CustomerApiSvc;

beforeAll(openTestShop);
afterEach(() => {
  Object.assign(CustomerApiSvc, { customerUniquenessCheck, saveCustomer });
  vi.useRealTimers();
  // What one page still wants to check is no matter of the next test.
  for (const page of filled) page.stopObserver();
  filled.clear();
});

type Page = CustomerPageConfig | SupplierPageConfig;

const filled = new Set<Page>();

function fill(page: Page, values: Record<string, string>) {
  filled.add(page);
  for (const [key, text] of Object.entries(values)) {
    const item = page.getItemForKey(key);
    if (!item) throw new Error(`no row ${key}`);
    page.type(item, text);
    expect(item.refusal).toBeUndefined();
  }
}

const list = (filter: object): Promise<{ data: { rows?: Party[] } }> =>
  CustomerApiSvc.fetchCustomerList({
    wrapper: true,
    pageNo: 1,
    pageSize: 0,
    includeBalance: true,
    jsonParam: filter,
  });

test('a customer whose saving got no answer is there once after the next try', async () => {
  const page = new CustomerPageConfig(PartyPageMode.add);
  fill(page, { userName: '答复丢失', mobile: '13712340001', discount: '85', balance: '50' });
  CustomerApiSvc.saveCustomer = async (params) => {
    await saveCustomer(params);
    CustomerApiSvc.saveCustomer = saveCustomer;
    throw new Error('没有网络');
  };
  await expect(page.save()).rejects.toThrow('没有网络');
  expect(page.hasChanges).toBe(true);
  const saved = await page.save();
  expect(page.hasChanges).toBe(false);
  const { data } = await list({ searchToken: '13712340001' });
  expect(data.rows).toHaveLength(1);
  expect(data.rows?.[0]).toMatchObject({ id: saved.id, discount: 0.85, balance: 50 });
});

test.each([
  ['a customer', CustomerPageConfig, 'saveCustomer', 'userName', 'vx-mdm-user-cust-list'],
  ['a supplier', SupplierPageConfig, 'saveSupplier', 'name', 'vx-mdm-fetchSupplierList'],
] as const)('%s whose answer was lost is there once, renamed meanwhile', async (...row) => {
  const [, Page, method, key, listed] = row;
  const page = new Page(PartyPageMode.add);
  fill(page, { [key]: '答复又丢失' });
  const send = CustomerApiSvc[method];
  const loseAnswer = async (params: never) => {
    await send(params);
    Object.assign(CustomerApiSvc, { [method]: send });
    throw new Error('没有网络');
  };
  Object.assign(CustomerApiSvc, { [method]: loseAnswer });
  await expect(page.save()).rejects.toThrow('没有网络');
  fill(page, { [key]: '答复又丢失了' });
  const { id } = await page.save();
  expect(ask(listed, { searchToken: '答复又丢失' }).rows).toMatchObject([{ id }]);
});

test('what somebody else changed meanwhile isn’t undone', async () => {
  const id = ask('vx-mdm-saveCustomer', { userCust: { userName: '两人同改' } }).val;
  const [party] = (await list({ id })).data.rows ?? [];
  const page = new CustomerPageConfig(PartyPageMode.edit, party);
  fill(page, { discount: '80' });
  ask('vx-mdm-saveCustomer', { userCust: { id, rem: '新备注' }, address: { detailAddr: '城西' } });
  expect(await page.save()).toMatchObject({ id, name: '两人同改', discount: 0.8 });
  expect(ask('vx-mdm-user-cust-getFullDtoById', { id })).toMatchObject({
    userCust: { rem: '新备注', discount: 0.8 },
    address: { detailAddr: '城西' },
  });
});

test('what was typed outlives a fresh record, and the rest follows it', async () => {
  const { data } = await list({});
  const [party] = data.rows ?? [];
  const page = new CustomerPageConfig(PartyPageMode.edit, party);
  fill(page, { userName: '改了一半' });
  page.setModel({ ...party, userName: '别处改名', mobile: '13712340002' });
  expect(page.getItemForKey('userName')?.value).toBe('改了一半');
  expect(page.getItemForKey('mobile')?.value).toBe('13712340002');
});

test('what was changed behind "more" is saved with the rest, and kept as long as it', async () => {
  const page = new CustomerPageConfig(PartyPageMode.add);
  fill(page, { userName: '资料齐全' });
  const row = page.getItemForKey('more') as ConfigItem;
  const first = new CustomerEditStore();
  first.setField({ key: 'staffId' }, '陈晨', 103);
  row.set(first.typedText, first.typed);
  const again = new CustomerEditStore(undefined, row.paramValue as CustomerEdits);
  again.updateProperty({ key: 'bodyHeight', name: '身高', unitName: 'cm' }, 168);
  again.updateProperty({ key: 'shoes', name: '鞋型', unitName: '' }, '宽');
  row.set(again.typedText, again.typed);
  expect(row.value).toBe('陈晨、身高168、宽');
  const { id } = await page.save();
  expect(ask('vx-mdm-user-cust-getFullDtoById', { id })).toMatchObject({
    userCust: { userName: '资料齐全', staffId: 103, bodyHeight: 168 },
    extProps: [{ propName: 'shoes', propVal: '宽' }],
  });
});

test('a late answer about half a number says nothing about the whole one', async () => {
  vi.useFakeTimers();
  const answers: ((isTaken: boolean) => void)[] = [];
  CustomerApiSvc.customerUniquenessCheck = (params) =>
    new Promise((resolve) => {
      // Pages of the tests before may ask now, too.
      if (!/"(1371234|13712340003)"/.test(JSON.stringify(params))) return;
      answers.push((isTaken) =>
        resolve({
          data: { flag: Number(isTaken), msg: '已存在', allowJoin: Number(isTaken), custId: 7 },
        } as never),
      );
    });
  const page = new CustomerPageConfig(PartyPageMode.add);
  fill(page, { mobile: '1371234' });
  await vi.runAllTimersAsync();
  fill(page, { mobile: '13712340003' });
  await vi.runAllTimersAsync();
  expect(answers).toHaveLength(2);
  answers[1](false);
  await vi.runAllTimersAsync();
  answers[0](true);
  await vi.runAllTimersAsync();
  expect(page.getItemForKey('mobile')?.unique).toMatchObject({
    isRepeat: false,
    joinId: undefined,
  });
});

test('what can’t be taken stays in the form, and is never left out of a save', async () => {
  const page = new CustomerPageConfig(PartyPageMode.add);
  fill(page, { userName: '号码不全' });
  const mobile = page.getItemForKey('mobile') as ConfigItem;
  page.type(mobile, '137');
  expect(page.hasChanges).toBe(true);
  await expect(page.save()).rejects.toThrow('手机号');
  page.type(mobile, '');
  expect(await page.save()).toMatchObject({ name: '号码不全' });
});

test.each([
  [PartyPageMode.add, 7],
  [PartyPageMode.edit, undefined],
])('on a page to %s, somebody of another shop is offered as %s', async (mode, joinId) => {
  CustomerApiSvc.customerUniquenessCheck = async () =>
    ({ data: { flag: 1, msg: '其他门店已有', allowJoin: 1, custId: 7 } }) as never;
  const page = new CustomerPageConfig(mode, (await list({})).data.rows?.[0]);
  fill(page, { mobile: '13712349999' });
  await vi.waitFor(() => expect(page.getItemForKey('mobile')?.unique?.isRepeat).toBe(true));
  expect(page.joinable?.joinId).toBe(joinId);
});

test('who is joined from another shop takes the place of what was typed', async () => {
  const { data } = await list({});
  const [party] = data.rows ?? [];
  const page = new CustomerPageConfig(PartyPageMode.add);
  fill(page, { userName: '打到一半' });
  expect(await page.join(party.id)).toMatchObject({ id: party.id, name: party.userName });
  expect(page.hasChanges).toBe(false);
});

test('a look at a field changes nothing: its fraction may be finer than what it shows', async () => {
  const { data } = await list({});
  const [party] = data.rows ?? [];
  const page = new CustomerPageConfig(PartyPageMode.edit, { ...party, discount: 0.975 });
  const discount = page.getItemForKey('discount') as ConfigItem;
  page.type(discount, discount.value);
  expect(page.hasChanges).toBe(false);
  expect(discount.paramValue).toBe(0.975);
});

test.each<[string, () => Promise<unknown>]>([
  [
    'a customer',
    async () => {
      const id = ask('vx-mdm-saveCustomer', { userName: '旧账一', balance: -150 }).val as number;
      const store = new CustomerEditStore(id);
      await store.loadCustDetails();
      const item = store.dataSource.find(({ key }) => key === 'openingMoney');
      if (item) store.typeField(item, '-180');
      await store.save();
      return (await list({ id })).data.rows?.[0].balance;
    },
  ],
  [
    'a customer on the older page',
    async () => {
      const id = ask('vx-mdm-saveCustomer', { userName: '旧账二', balance: -150 }).val as number;
      const page = new CustomerPageConfig(PartyPageMode.edit, (await list({ id })).data.rows?.[0]);
      fill(page, { openingMoney: '-180' });
      await page.save();
      return (await list({ id })).data.rows?.[0].balance;
    },
  ],
  [
    'a supplier',
    async () => {
      const id = ask('vx-mdm-saveSupplier', { name: '旧账厂', balance: -150 }).val as number;
      const read = () => ask('vx-mdm-fetchSupplierList', { id }).rows[0];
      const page = new SupplierPageConfig(PartyPageMode.edit, read());
      fill(page, { openingMoney: '-180' });
      await page.save();
      return read().balance;
    },
  ],
])('an owner puts right what %s owed from before', async (_who, correct) => {
  expect(await correct()).toBe(-180);
});

test('a supplier starts with a balance, and is asked for a name', async () => {
  const page = new SupplierPageConfig(PartyPageMode.add);
  await expect(page.save()).rejects.toThrow('名称');
  fill(page, { name: '南风制衣', telephone: '0571-8888123', balance: '500', code: ' S9 ' });
  const { id } = await page.save();
  const params = { pageNo: 1, pageSize: 1, includeBalance: true, jsonParam: { id } };
  const { data } = await CustomerApiSvc.fetchSupplierList(params);
  expect(data.rows).toMatchObject([{ name: '南风制衣', balance: 500, code: 'S9' }]);
});

test('a supplier keeps his name where a server replaces records and its user may not see it', async () => {
  const { val: id } = ask('vx-mdm-saveSupplier', { name: '隐名制衣' });
  const [supplier] = ask('vx-mdm-fetchSupplierList', { id }).rows;
  const rights = vi.spyOn(PermissionSvc, 'hasGeneralPermission').mockReturnValue(false);
  const page = new SupplierPageConfig(PartyPageMode.edit, supplier);
  const save = vi.spyOn(CustomerApiSvc, 'saveSupplier');
  fill(page, { telephone: '0571-8888124' });
  await page.save();
  expect(save.mock.lastCall?.[0]).toMatchObject({ jsonParam: { org: { id, name: '隐名制衣' } } });
  save.mockRestore();
  rights.mockRestore();
});

test('a supplier’s code that didn’t come says so, is read by a tap, and can be changed then', async () => {
  const { val: id } = ask('vx-mdm-saveSupplier', { name: '西风制衣', code: 'X1' });
  const [{ code: _unread, ...supplier }] = ask('vx-mdm-fetchSupplierList', { id }).rows;
  const page = new SupplierPageConfig(PartyPageMode.edit, supplier);
  expect(page.getItemForKey('code')).toMatchObject({
    kind: 'choice',
    isClosed: false,
    options: { placeholder: 'supplierCodeUnread' },
  });
  fill(page, { telephone: '0571-8888125' });
  await page.readCode();
  expect(page.getItemForKey('code')).toMatchObject({ kind: 'text', value: 'X1' });
  fill(page, { code: 'X2' });
  await page.save();
  expect(ask('vx-mdm-fetchSupplierList', { id }).rows).toMatchObject([
    { code: 'X2', telephone: '05718888125' },
  ]);
});

test('a purchase that is cancelled behind a supplier’s page is off his balance there', async () => {
  const { val: id } = ask('vx-mdm-saveSupplier', { name: '北风制衣' });
  const [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 90, realPrice: 90, money: 90 };
  const main = { hashKey: 'bought', compId: id, totalMoney: 90 };
  const form = { isPend: 0, main, details: [line], payways: [], fin: {} };
  const purchase = ask('vx-rofa-savePurchaseBill', form).val;
  const page = new SupplierPageConfig(PartyPageMode.detail, {
    id,
    shopId: 11,
    flag: 1,
    name: '北风制衣',
    balance: -90,
  });
  const balance = () => page.getItemForKey('ownBalance')?.value;
  const stop = page.followMoney();
  expect(balance()).toBe('欠款 ¥90.00');
  ask('vx-rofa-cancelPurchaseBill', { id: purchase });
  EventBus.emit(EventTypes.SYNC_PURCHASE);
  await expect.poll(balance).toBe('¥0.00');
  stop();
});

test.each([
  ['85', { paramValue: 0.85 }],
  ['40', { paramValue: 0.4 }],
  ['', { value: '', paramValue: 0 }],
  ['0.5', { message: '客户折扣不可大于10000%或小于1%' }],
])('a discount typed as "%s" is %j', (text, taken) => {
  expect(formatDiscount(text)).toMatchObject(taken);
});

test('a saved supplier who can’t be read is asked for again, and saved once', async () => {
  const page = new SupplierPageConfig(PartyPageMode.add);
  fill(page, { name: '读取失败' });
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const read = vi.spyOn(CustomerApiSvc, 'fetchSupplierList').mockRejectedValue(new Error('断网'));
  await page.save();
  await vi.waitFor(() => expect(alert).toHaveBeenCalledOnce());
  const [title, , buttons] = alert.mock.calls[0];
  expect(title).toBe('供应商已保存，资料刷新失败');
  read.mockRestore();
  const told = new Promise<Party>((resolve) => {
    DeviceEventEmitter.addListener(PartyChangeEvents.supplierDidChanged, resolve);
  });
  buttons?.[1].onPress?.();
  expect(await told).toMatchObject({ name: '读取失败' });
  expect(ask('vx-mdm-fetchSupplierList', { searchToken: '读取失败' }).rows).toHaveLength(1);
  alert.mockRestore();
});

test.each([
  ['0.85', '85', 0.85],
  ['0.00', '', 0],
])('a discount that comes as the text %j is a number on the page', (text, shown, sent) => {
  const party = { id: 1, discount: text } as unknown as Party;
  const row = new CustomerPageConfig(PartyPageMode.edit, party).getItemForKey('discount');
  expect([row?.value, row?.paramValue]).toEqual([shown, sent]);
});

test('a half-typed member has his first points after a restart, too', async () => {
  const first = new CustomerPageConfig(PartyPageMode.add);
  await first.draft.open();
  await first.switchMember(first.getItemForKey('vipFlag') as ConfigItem, true);
  fill(first, { userName: '积分会员', initScore: '120' });
  first.draft.close(false);
  const again = new CustomerPageConfig(PartyPageMode.add);
  expect(await again.draft.open()).toBe(true);
  const { id } = await again.save();
  expect(ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: id }).score).toBe(120);
  again.draft.close(true);
});

test('a supplier’s page tells whether prices follow from his', async () => {
  await setParameters({ init_price_from_supp_purprice: '1' });
  const shown = (calcPriceConfig?: string) =>
    new SupplierPageConfig(PartyPageMode.edit, { calcPriceConfig } as Party).getItemForKey(
      'calcPriceConfig',
    )?.value;
  const none = '{"stdprice1":0,"mantissa":"","priceIntegerMethod":1}';
  const texts = [shown(), shown(none), shown('{"stdprice1":2.5}')];
  expect(texts).toEqual(['', '', t('chosen')]);
  await setParameters({ init_price_from_supp_purprice: '0' });
});
