import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop, setParameters } from '../bill/testShop';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { customerMoneyInWords } from './customerMoney';

beforeAll(() => openTestShop());

test.each([
  ['gift money stands beside his own', { balance: 332.8, giftBalance: 70 }, '¥332.80、赠金 ¥70.00'],
  ['who has only gift money has something', { balance: 0, giftBalance: 70 }, '¥0.00、赠金 ¥70.00'],
  [
    'what he overspent of it has a name',
    { balance: 0, giftBalance: '-14.85' },
    '¥0.00、多用赠金 ¥14.85',
  ],
  ['a debt is no balance', { balance: '-20', giftBalance: '0' }, '欠款 ¥20.00'],
  ['a deposit waits for its goods', { balance: 900, orderRestMoney: 700 }, '可用余额 ¥200.00'],
  ['it pays no debt', { balance: 0, orderRestMoney: 420 }, '欠款 ¥420.00'],
  ['what couldn’t be read isn’t nothing', {}, '未知'],
])('%s', (_reason, held, words) => {
  expect(customerMoneyInWords(held)).toBe(words);
});

test('what he recharged has its own name where the shop keeps it apart', async () => {
  await setParameters({ rofa_enable_verification: '1' });
  const held = { balance: -54.8, storedBalance: 500, giftBalance: 70 };
  expect(customerMoneyInWords(held)).toBe('欠款 ¥54.80、储值余额 ¥500.00、赠金 ¥70.00');
});

test('who may not see balances reads none', () => {
  vi.spyOn(PermissionSvc, 'hasGeneralPermission').mockReturnValue(false);
  expect(customerMoneyInWords({ balance: 332.8, giftBalance: 70 })).toBe('***');
});
