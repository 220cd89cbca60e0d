import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../bill/testShop';
import { SaveKey } from '../core/saving/SaveKey';
import { stores } from '../core/stores';
import { AccountEditStore } from '../finance/accounts/AccountEditStore';
import { NetClient } from '../net/NetClient';
import { CustomerAddressBookStore } from './addresses/CustomerAddressBookStore';
import { CustomerApiSvc } from './CustomerApiSvc';
import { FamilyListStore } from './family/FamilyMember';

beforeAll(() => openTestShop());

const newCustomer = (userCust: object) => ask('vx-mdm-saveCustomer', { userCust }).val as number;

/** What goes out under the method while something is saved. */
async function sentBy(method: string, save: () => Promise<unknown>) {
  const post = vi.spyOn(NetClient, 'post');
  await save();
  const form = post.mock.calls.map(([, params]) => params).find((one) => one?.apiKey === method);
  post.mockRestore();
  return form?.jsonParam as Record<string, object>;
}

test('a server that replaces records keeps all of a customer and of what belongs to him', async () => {
  const custId = newCustomer({
    userName: '整份资料',
    mobile: '13700990088',
    rank: 0,
    bodyHeight: 168,
  });
  const customer = await sentBy('vx-mdm-saveCustomer', () =>
    CustomerApiSvc.saveCustomer({
      jsonParam: { userCust: { id: custId, rem: '喜欢棉' }, hashKey: 'whole' },
    }),
  );
  expect(customer.userCust).toMatchObject({
    userName: '整份资料',
    mobile: '13700990088',
    bodyHeight: 168,
    rem: '喜欢棉',
  });

  const member = ask('vx-mdm-saveFamilyInfo', { custId, name: '小宝', relation: '女儿' }).val;
  const family = new FamilyListStore(custId);
  const sentMember = await sentBy('vx-mdm-saveFamilyInfo', () =>
    family.save({ id: member, name: '大宝' }, new SaveKey()),
  );
  expect(sentMember).toMatchObject({ id: member, name: '大宝', relation: '女儿' });

  const lin = { contactName: '林晚', contactPhone: '13700001111', province: '浙江省' };
  const place = { custId, ...lin, detailAddress: '一号' };
  const { val: id } = ask('vx-mdm-receiver-addr-save', place);
  const sentAddress = await sentBy('vx-mdm-receiver-addr-save', () =>
    new CustomerAddressBookStore(custId).save({ id, detailAddress: '二号' }, new SaveKey()),
  );
  expect(sentAddress).toMatchObject({ ...lin, id, detailAddress: '二号' });
});

test('an account goes back with what its form doesn’t show', async () => {
  const [account] = ask('vx-fin-acct-list-by-tenantReal', {
    shopId: stores.commonStore.shopId,
  }).rows;
  const store = new AccountEditStore(account);
  store.change({ rem: '柜台' });
  const sent = await sentBy('vx-fin-simple-acct-save', () => store.saveAccount());
  const { showOrder, balMoney, shopId, defaultFlag, flag } = account;
  expect(sent).toMatchObject({ showOrder, balMoney, shopId, defaultFlag, flag, rem: '柜台' });
});
