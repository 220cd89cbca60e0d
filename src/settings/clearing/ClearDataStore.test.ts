import { beforeEach, expect, test, vi } from 'vitest';
import { sentCode } from '../../../server/core/people/smsCodes';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { ruleSetApi } from '../ruleSetApi';
import { ClearDataStore } from './ClearDataStore';
import { offerVipCardAgain } from './vipCardMark';

const CARRY = 'vx-qtr2-unit-carryUnit';

beforeEach(async () => {
  await openTestShop();
  NetClient.setRequestConfig({ adapter: localAdapter });
  testControl.start(true);
});

const cardIsOn = () => stores.commonStore.businessParams.enable_vip_card === '1';

async function choose(store: ClearDataStore, code: string) {
  await store.loadOptions();
  const option = store.carryOptions.find((one) => one.code === code);
  if (option) store.toggle(option);
}

test('what an option requires goes along, and can’t be left out while it is chosen', async () => {
  const store = new ClearDataStore();
  await choose(store, 'goods');
  const [bills, goods] = store.carryOptions;
  const chosen = () => store.chosen.map(({ code }) => code);
  expect(chosen()).toEqual(['bills', 'goods']);
  store.toggle(bills);
  expect([bills.selected, store.isForced(bills), chosen()]).toEqual([
    false,
    true,
    ['bills', 'goods'],
  ]);
  store.toggle(goods);
  expect(chosen()).toEqual([]);
});

test('options that others require come along over several steps', async () => {
  const store = new ClearDataStore();
  const rows = [
    { code: 'a', name: 'a', requireds: ['b'] },
    { code: 'b', name: 'b', requireds: ['c'] },
    { code: 'c', name: 'c' },
    { code: 'd', name: 'd', mustCheck: true },
  ];
  vi.spyOn(ruleSetApi, 'clearDataCarryOptions').mockResolvedValueOnce({ data: { rows } } as never);
  await choose(store, 'a');
  expect(store.chosen.map(({ code }) => code)).toEqual(['a', 'b', 'c', 'd']);
});

test('an answer that got lost doesn’t clear twice: asked again, it is done', async () => {
  const store = new ClearDataStore();
  await choose(store, 'bills');
  const code = async () => {
    await ruleSetApi.sendVerifyCodeToBoss();
    return sentCode('13800000001', 'clearing') ?? '';
  };
  testControl.set(CARRY, { drop: 'after', times: 1 });
  await expect(store.clear(await code())).rejects.toThrow();
  expect([store.isCleared, store.isClearing]).toEqual([false, false]);
  await store.clear(await code());
  expect(store.isCleared).toBe(true);
});

test('the member card is off only while the page needs it', async () => {
  await setParameters({ enable_vip_card: '1' });
  const store = new ClearDataStore();
  await store.loadCardState();
  expect([store.isCardOn, store.isPending]).toEqual([true, false]);
  await store.switchCard(0);
  expect([cardIsOn(), store.isPending]).toEqual([false, true]);
  await store.switchCard(1);
  expect([cardIsOn(), store.isPending]).toEqual([true, false]);

  testControl.set('vx-config-saveSystemParam', { refuse: '服务器繁忙', times: 1 });
  await expect(store.switchCard(0)).rejects.toThrow('服务器繁忙');
  expect([cardIsOn(), store.isPending]).toEqual([true, false]);
});

test('after a crash the next start offers to switch the member card on again', async () => {
  const question = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _text, buttons) => {
    buttons?.at(-1)?.onPress?.();
  });
  await setParameters({ enable_vip_card: '1' });
  await new ClearDataStore().switchCard(0);
  await offerVipCardAgain();
  expect([question.mock.calls.length, cardIsOn()]).toEqual([1, true]);
  await offerVipCardAgain();
  expect(question).toHaveBeenCalledOnce();
  question.mockRestore();
});
