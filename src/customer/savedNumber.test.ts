import { afterAll, beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../bill/testShop';
import { stores } from '../core/stores';
import { savedNumber } from './savedNumber';

async function sellFor(abbr: string) {
  ask('vx-config-currency-save', { abbr });
  await stores.commonStore.loadPriceUnit();
}

beforeAll(() => openTestShop());
afterAll(() => sellFor('CNY'));

test.each([
  ['CNY', '+86 130 1555 1234', '13015551234'],
  ['USD', '+86 130 1555 1234', '+8613015551234'],
  ['USD', '0086 130 1555 1234', '+8613015551234'],
  ['USD', '1 (301) 555-1234', '13015551234'],
  ['USD', '+1 301 555 1234', '+13015551234'],
  ['CNY', '0130 1555 1234', '13015551234'],
  ['EUR', '(0151) 12345678', '015112345678'],
  ['EUR', '+49 151 12345678', '+4915112345678'],
  ['EUR', '+86 151 1234 5678', '15112345678'],
])('where money is %s, %s is saved as %s', async (money, typed, saved) => {
  await sellFor(money);
  expect(savedNumber(typed)).toBe(saved);
});
