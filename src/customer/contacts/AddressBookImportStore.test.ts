import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { convertContacts } from '../../staff/contacts/contactSections';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { TargetType } from '../TargetType';
import { AddressBookImportStore } from './AddressBookImportStore';

beforeAll(() => openTestShop());

const people = (names: string[], first: number) =>
  convertContacts(
    names.map((familyName, index) => ({ familyName, phones: [`+86 ${first + index}`] })),
  ).flatMap(({ data }) => data);

const KINDS = [
  {
    type: TargetType.customer,
    first: 13_900_010_000,
    save: 'saveCustomer',
    formOf: (name: string, mobile: number) => ({ userName: name, mobile: String(mobile) }),
    method: 'vx-mdm-saveCustomer',
    list: 'vx-mdm-user-cust-list',
  },
  {
    type: TargetType.supplier,
    first: 13_900_020_000,
    save: 'saveSupplier',
    formOf: (name: string, telephone: number) => ({ name, telephone: String(telephone) }),
    method: 'vx-mdm-saveSupplier',
    list: 'vx-mdm-fetchSupplierList',
  },
] as const;

test.each(KINDS)(
  'of 200 people in a phone each new one becomes a $type once, also where an answer gets lost',
  async ({ type, first, save, formOf, method, list }) => {
    const names = Array.from({ length: 200 }, (_, index) => `通讯录${index}`);
    for (const [index, name] of names.slice(0, 20).entries())
      ask(method, formOf(name, first + index));
    const store = new AddressBookImportStore(type);
    await store.loadKnown();
    const found = people(names, first);
    expect(found.filter((person) => store.isKnown(person))).toHaveLength(20);

    const send = CustomerApiSvc[save] as unknown as (form: object) => Promise<never>;
    let sent = 0;
    const lossy = vi.spyOn(CustomerApiSvc, save).mockImplementation(async (form?: object) => {
      const answer = await send(form ?? {});
      sent += 1;
      if (sent === 50) throw new KZError(NetErrorType.TimeOut, '超时');
      return answer;
    });
    store.choose(found.filter((person) => !store.isKnown(person)));
    expect(await store.takeOver()).toEqual({ taken: 180, left: 0, reasons: [] });
    expect(store.chosen).toEqual([]);
    lossy.mockRestore();

    const { total, rows } = ask(list, { searchToken: '通讯录', pageSize: 500 });
    expect(total ?? rows.length).toBe(200);
  },
);

test('who is refused stays chosen with the reason, and nobody else waits for him', async () => {
  const store = new AddressBookImportStore(TargetType.customer);
  await store.loadKnown();
  const [good] = people(['钱好'], 13_900_030_000);
  const again = { ...good, key: 'again', title: '钱好（旧）' };
  const wrong = { ...good, key: 'wrong', title: '孙短', phone: '12' };
  store.choose([wrong, good, again]);
  const { taken, left, reasons } = await store.takeOver();
  expect([taken, left]).toEqual([1, 2]);
  expect(reasons).toEqual([expect.stringMatching(/^孙短/), expect.stringMatching(/^钱好（旧）/)]);
  expect(store.chosen.map(({ title }) => title)).toEqual(['孙短']);
});

test('without a connection the others are tried later, and nobody is there twice', async () => {
  const store = new AddressBookImportStore(TargetType.customer);
  await store.loadKnown();
  const all = people(['李断一', '李断二'], 13_900_040_000);
  store.choose(all);
  const { saveCustomer } = CustomerApiSvc;
  const { SavedRecordSvc } = await import('../../net/SavedRecordSvc');
  const cut = new KZError(NetErrorType.TimeOut, '超时');
  const save = vi.spyOn(CustomerApiSvc, 'saveCustomer').mockImplementation(async (form) => {
    await saveCustomer(form);
    throw cut;
  });
  const find = vi.spyOn(SavedRecordSvc, 'find').mockRejectedValue(cut);
  expect(await store.takeOver()).toMatchObject({ taken: 0, left: 2 });
  expect(save).toHaveBeenCalledTimes(1);
  save.mockRestore();
  find.mockRestore();
  expect(await store.takeOver()).toMatchObject({ taken: 2, left: 0 });
  const { rows } = ask('vx-mdm-user-cust-list', { searchToken: '李断', pageSize: 10 });
  expect(rows).toHaveLength(2);
});

test('once somebody else is logged in, nobody more is taken over', async () => {
  const store = new AddressBookImportStore(TargetType.customer);
  store.choose(people(['周换一', '周换二'], 13_900_050_000));
  const { saveCustomer } = CustomerApiSvc;
  const { userStore } = stores;
  const save = vi.spyOn(CustomerApiSvc, 'saveCustomer').mockImplementation(async (form) => {
    const answer = await saveCustomer(form);
    stores.userStore = { user: { userId: 0 } } as never;
    return answer;
  });
  expect(await store.takeOver()).toMatchObject({ taken: 1, left: 1 });
  expect(save).toHaveBeenCalledTimes(1);
  save.mockRestore();
  stores.userStore = userStore;
});
