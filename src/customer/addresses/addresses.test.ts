import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { RecordForm } from '../care/RecordForm';
import {
  addressFault,
  type CustomerAddress,
  CustomerAddressBookStore,
} from './CustomerAddressBookStore';
import { contactIn, type PastedContact } from './contactIn';
import { beginAddress, takeContact } from './fillAddress';

beforeAll(() => openTestShop());
afterEach(() => vi.restoreAllMocks());

const LIN = { contactName: '林晚', contactPhone: '13700001111', province: '浙江省' };

async function openBook() {
  const custId = ask('vx-mdm-saveCustomer', { userCust: { userName: `收件人${Date.now()}` } }).val;
  const store = new CustomerAddressBookStore(custId);
  await store.reload();
  return store;
}

/** The save arrives, and its answer doesn't. */
function loseAnswer() {
  const { post } = NetClient;
  return vi.spyOn(NetClient, 'post').mockImplementationOnce(async (...request) => {
    await post.apply(NetClient, request);
    throw new Error('no answer');
  });
}

const shown = async (store: CustomerAddressBookStore) => {
  await store.reload();
  return store.dataSource.map((one) => `${one.detailAddress} ${one.isDefault}`);
};

test.each<[string, Partial<CustomerAddress>, string | undefined]>([
  ['nothing', {}, '请输入联系人'],
  ['blanks for a name', { ...LIN, contactName: '  ' }, '请输入联系人'],
  ['no number', { ...LIN, contactPhone: '' }, '请输入联系电话'],
  ['no area', { ...LIN, province: '', detailAddress: '一号' }, '请选择省市区'],
  ['no street', LIN, '请输入详细地址'],
  ['a province without cities', { ...LIN, detailAddress: '一号' }, undefined],
])('an address with %s', (_reason, address, fault) => {
  expect(addressFault(address)).toBe(fault);
});

test('abroad an address is what people write', async () => {
  ask('vx-config-currency-save', { abbr: 'EUR' });
  await stores.commonStore.loadPriceUnit();
  const store = await openBook();
  const address = { ...LIN, province: undefined, detailAddress: 'Calle Mayor 3, 2º\n28013 Madrid' };
  expect(addressFault(address)).toBeUndefined();
  await store.save(address, new SaveKey());
  expect(await shown(store)).toEqual(['Calle Mayor 3, 2º\n28013 Madrid undefined']);
  ask('vx-config-currency-save', { abbr: 'CNY' });
  await stores.commonStore.loadPriceUnit();
});

test('a new address begins with its customer’s, and takes a line from a chat into all fields', async () => {
  const { val: custId } = ask('vx-mdm-saveCustomer', {
    userCust: { userName: '林小雨', mobile: '13826471935' },
    address: { detailAddr: '浙江省杭州市西湖区文三路90号' },
  });
  const form = new RecordForm<CustomerAddress>();
  await beginAddress(form, custId);
  const own = { contactName: '林小雨', contactPhone: '13826471935' };
  const place = {
    province: '浙江省',
    city: '杭州市',
    district: '西湖区',
    detailAddress: '文三路90号',
  };
  expect([form.record, form.hasChanges]).toEqual([{ ...own, ...place }, false]);
  const contact = contactIn('陈静 13900001111 广东省广州市海珠区新港西路135号');
  await takeContact(form, contact as PastedContact);
  expect(form.record).toEqual({
    contactName: '陈静',
    contactPhone: '13900001111',
    province: '广东省',
    city: '广州市',
    district: '海珠区',
    detailAddress: '新港西路135号',
  });
});

test('a line from a chat that stands as a customer’s address is split', async () => {
  const { val: custId } = ask('vx-mdm-saveCustomer', {
    userCust: { userName: '晴天小猪' },
    address: { detailAddr: '朱晴 13812345678 浙江省杭州市西湖区文三路100号3幢201' },
  });
  const form = new RecordForm<CustomerAddress>();
  await beginAddress(form, custId);
  expect(form.record).toEqual({
    contactName: '朱晴',
    contactPhone: '13812345678',
    province: '浙江省',
    city: '杭州市',
    district: '西湖区',
    detailAddress: '文三路100号3幢201',
  });
});

test('an address whose answer was lost is there once, as it was changed since', async () => {
  const store = await openBook();
  const key = new SaveKey();
  loseAnswer();
  const address = { ...LIN, detailAddress: '一号', isDefault: 1 };
  await expect(store.save(address, key)).rejects.toThrow('no answer');
  await store.save({ ...address, detailAddress: '二号' }, key);
  expect(await shown(store)).toEqual(['二号 1']);
});

test('a change leaves alone what others changed meanwhile, and a deleted address is gone', async () => {
  const store = await openBook();
  await store.save({ ...LIN, detailAddress: '一号', isDefault: 0 }, new SaveKey());
  await store.reload();
  const [known] = store.dataSource;
  const form = new RecordForm<CustomerAddress>(known);
  ask('vx-mdm-receiver-addr-save', { id: known.id, contactPhone: '13900002222' });
  form.change({ detailAddress: '三号', contactName: '林晚' });
  expect(form.changes).toEqual({ detailAddress: '三号' });
  await store.save({ ...form.changes, id: known.id }, new SaveKey());
  await store.reload();
  expect(store.dataSource[0]).toMatchObject({ detailAddress: '三号', contactPhone: '13900002222' });
  await store.softDelete(store.dataSource[0]);
  expect(await shown(store)).toEqual([]);
});
