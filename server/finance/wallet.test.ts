/*
 * Checks how money gets from the wallet to the bank, and how `openWallets` gives a shop its
 * wallet. Money is compared by the totals of the ledger, before and after. Both tests run in the
 * one test shop opened beforehand, the first with shop 11, the second with shop 12.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { decideOutside } from '../core/background/outsideWork';
import { post, total } from '../core/records/ledger';
import { dateText, insert, records, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { openWallets, signBankContract, walletOf } from './wallet';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test('what is drawn from the wallet is in the bank afterwards, and which account that is is asked once', () => {
  const { ask } = logIn();
  const wallet = Number(walletOf(11, BOSS)?.id);
  const [bank] = records('account', { shopId: 11, acctType: 13, flag: 1 }, BOSS);
  const began = insert('withdrawal', {}, BOSS).id;
  post(began, dateText(), [{ what: 'account', a: wallet, num: 500 }]);
  const money = () => [wallet, bank.id].map((id) => total('account', id));
  const [inWallet, inBank] = money();
  signBankContract(ask('vx-mdm-merchant-getSignContract').signData);
  const asked = () => ask('vx-mdm-merchant-getSubMchBankInfo').ownAccountId;
  const draw = (form: object) => {
    ask('vx-mdm-merchant-finCashBill-create', form);
    // Two minutes ahead, so that the withdrawal just made is decided without waiting.
    decideOutside(Date.now() + 120_000);
  };
  expect(asked()).toBeNull();
  draw({ money: 100, ownAccountId: bank.id });
  expect([asked(), money()]).toEqual([bank.id, [inWallet - 100, inBank + 100]]);
  // No account is named here, so the 50 has to follow the account named before.
  draw({ money: 50 });
  expect(money()).toEqual([inWallet - 150, inBank + 150]);
  // His own card is none of the shop's.
  draw({ money: 20, ownAccountId: 0 });
  expect(money()).toEqual([inWallet - 170, inBank + 150]);
});

test('a shop that may take online payments has the account for them', () => {
  const old = Number(walletOf(12, { ...BOSS, shopId: 12 })?.id);
  // Switched off, the account is still found by its type, and comes back under the same id.
  update('account', old, { flag: 0 }, BOSS);
  openWallets([12], BOSS);
  expect(walletOf(12, BOSS)?.id).toBe(old);
  // With another type it no longer counts as the wallet, so a new one is made.
  update('account', old, { acctType: 14 }, BOSS);
  openWallets([12], BOSS);
  expect(walletOf(12, BOSS)).toMatchObject({ name: '扫码收款', shopId: 12, onlineFlag: 1 });
});
