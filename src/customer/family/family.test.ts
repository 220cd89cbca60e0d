import '../../core/saving/watchChanges';
import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { NetClient } from '../../net/NetClient';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { FamilyListStore, type FamilyMember } from './FamilyMember';
import { FamilyMemberStore } from './FamilyMemberStore';

let list: FamilyListStore;
beforeAll(async () => {
  await openTestShop();
  list = new FamilyListStore(ask('vx-mdm-saveCustomer', { userCust: { userName: '有家人' } }).val);
});

async function open(id?: number) {
  const store = new FamilyMemberStore(list, id);
  await store.load();
  await vi.waitFor(() => expect(store.allPropsData).not.toEqual([]));
  return store;
}

const recordOf = (id: number) => ask('vx-mdm-getFamilyDetail', { id }) as FamilyMember;

async function saved(store: FamilyMemberStore) {
  const heard = new Promise<number | undefined>((resolve) => {
    const listener = ({ id }: { id?: number }) => {
      EventBus.off(EventTypes.SYNC_FAMILY_MEMBER, listener);
      resolve(id);
    };
    EventBus.on(EventTypes.SYNC_FAMILY_MEMBER, listener);
  });
  await store.submit();
  expect(store.form.hasChanges).toBe(false);
  return recordOf(Number(await heard));
}

test('a new member has the birthday of the calendar that was chosen last', async () => {
  const store = await open();
  expect(store.fault).toBe('请输入名称');
  expect(store.birthDate.getFullYear()).toBe(new Date().getFullYear() - 35);
  store.form.change({ name: '小宝', relation: '女儿' });
  store.chooseGender(1);
  store.updateBirthday(new Date(2016, 5, 1));
  store.updateBirthday(new Date(2016, 5, 1), [2016, 4, 26]);
  const [height] = store.allPropsData;
  store.updateProperty(height, 110);
  const member = await saved(store);
  expect(member).toMatchObject({ name: '小宝', gender: 2, bodyHeight: 110, birthLunarFlag: 1 });
  expect([member.birthMd, member.birthday]).toEqual(['2016-04-26', undefined]);

  const again = await open(member.id);
  expect([again.gender, again.birthday]).toEqual(['女', '2016四月廿六']);
  expect(again.birthDate).toEqual(new Date(2016, 5, 1));
  again.updateBirthday(new Date(2016, 5, 2));
  const post = vi.spyOn(NetClient, 'post');
  expect(await saved(again)).toMatchObject({ birthLunarFlag: 0, birthday: '2016-06-02' });
  const sent = post.mock.calls.map(([, form]) => JSON.stringify(form));
  expect(sent.filter((form) => form.includes('2016-04-26'))).toEqual([]);
});

test('what the shop doesn’t show of its customers stays, and what others changed too', async () => {
  const hidden = { propName: 'prop2', propVal: '36' };
  const form = { custId: list.custId, name: '大宝', extProps: [hidden] };
  const { val: id } = ask('vx-mdm-saveFamilyInfo', { id: '', ...form });
  const store = await open(id);
  const own = store.allPropsData.find(({ key }) => key === 'prop1');
  if (!own) throw new Error('no property of the shop');
  expect(store.allPropsData.map(({ key }) => key)).not.toContain('prop2');
  ask('vx-mdm-saveFamilyInfo', { id, relation: '儿子' });
  store.updateProperty(own, '文艺');
  const shown = { propName: 'prop1', propVal: '文艺' };
  expect(await saved(store)).toMatchObject({ relation: '儿子', extProps: [hidden, shown] });
});

test('a member who wasn’t loaded can’t be saved', async () => {
  const { getFamilyDetail } = CustomerApiSvc;
  CustomerApiSvc.getFamilyDetail = () => Promise.reject(new Error('no network'));
  const store = new FamilyMemberStore(list, 5);
  await expect(store.load()).rejects.toThrow('no network');
  CustomerApiSvc.getFamilyDetail = getFamilyDetail;
  expect(store.isReady).toBe(false);
});
