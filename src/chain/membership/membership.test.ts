/*
 * Runs the membership stores against a test shop that is opened before each test. The tests check
 * what the stores show and also which shops the joinRequest records hold after confirmJoin. The
 * first test is one long path, in which each new store builds on the request left by the one
 * before.
 */
import { beforeEach, expect, test } from 'vitest';
import { insert, records } from '../../../server/core/records/record';
import { ask, openTestShop } from '../../bill/testShop';
import { ChainSetDetailStore } from './ChainSetDetailStore';
import { ChainSetListStore } from './ChainSetListStore';
import { ConnectHeadquartersShopStore } from './ConnectHeadquartersShopStore';
import { RequestAddChainShopStore } from './RequestAddChainShopStore';

/**
 * Passed when the tests read or insert records directly. Its shop 11 is not among the rows offered
 * below, which are 12 and 13.
 */
const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const CHAIN = 'QL1004';
/**
 * Reads the records anew on each call, and gives undefined when no request has flag 1.
 */
const waiting = () => records('joinRequest', { flag: 1 }, BOSS)[0]?.shops;

beforeEach(async () => {
  await openTestShop();
  // A second shop outside the chain, so that a request can hold one and leave out the other.
  insert('shop', { id: 13, name: '城西店' }, BOSS);
});

test('ticks and typed names outlive a reload, and go with the request', async () => {
  const store = new RequestAddChainShopStore(CHAIN);
  await store.reload();
  expect(store.dataSource.map(({ shopId }) => shopId)).toEqual([12, 13]);
  expect(store.selectedShops).toEqual([]);
  store.ticked.toggle(store.dataSource[1]);
  store.editShopName(store.dataSource[1], ' 城西旗舰店 ');
  // A name of blanks is ignored, and since shop 12 is not ticked either, the request below holds
  // 13 alone.
  store.editShopName(store.dataSource[0], ' ');
  await store.reload();
  expect(await store.confirmJoin()).toBe(false);
  expect(waiting()).toEqual([{ shopId: 13, shopName: '城西旗舰店' }]);

  const chains = new ChainSetListStore();
  await chains.reload();
  expect((await chains.checkChainState(CHAIN)).data.val).toBe(true);
  const [{ waitJoinShops }] = chains.dataSource;
  // This store has no typed names of its own, so the long name expected below can only come from
  // the saved request.
  const again = new RequestAddChainShopStore(CHAIN, '', waitJoinShops);
  await again.reload();
  expect(again.selectedShops).toMatchObject([{ shopId: 13, shopName: '城西旗舰店' }]);
  again.ticked.toggleAll(again.dataSource);
  await again.confirmJoin();
  expect(waiting()).toHaveLength(2);

  const last = new RequestAddChainShopStore(CHAIN, '', waiting());
  await last.reload();
  // The rows are 12 and 13, both ticked as waiting, so toggling index 1 takes 13 back and leaves
  // 12.
  last.ticked.toggle(last.dataSource[1]);
  await last.confirmJoin();
  expect(waiting()).toMatchObject([{ shopId: 12 }]);
});

test('after a head office was accepted the shop of the owner joins first', async () => {
  const store = new ConnectHeadquartersShopStore(CHAIN);
  await store.reload();
  // The first shop to tick is not among the rows, so nothing is ticked yet.
  expect(store.selectedShops).toEqual([]);
  const chosen = [
    { id: 13, name: '城西店' },
    { id: 11, name: '人民路店' },
  ];
  expect(store.choose(chosen)).toEqual(['人民路店']);
  expect(store.selectedShops.map(({ shopId }) => shopId)).toEqual([13]);
  // Asked for on another phone.
  ask('vx-rofa-chain-confirmJoin', { chainUniCode: CHAIN, shops: [{ shopId: 12 }] });
  // This store was told of no waiting shops, so it withdraws none: 12 stays in the request beside
  // 13.
  await store.confirmJoin();
  expect(waiting()).toMatchObject([{ shopId: 12 }, { shopId: 13 }]);
});

test('a chain is shown before anybody belongs to it, and an unknown one says so', async () => {
  const known = new ChainSetDetailStore(CHAIN);
  await known.load();
  expect(known.chainSetDetailModel?.chainName).toBe('木子连锁总部');
  await expect(new ChainSetDetailStore('QL1003').load()).rejects.toThrow('没有找到该连锁');
});
