import { afterAll, beforeAll, expect, test } from 'vitest';
import { pageToken } from '../core/people/pageTokens';
import type { Session } from '../core/people/session';
import { findSession } from '../core/people/sessions';
import { update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { inLanguageOf } from './inLanguageOf';
import { merchantServicePage } from './merchantPages';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test.each([
  ['CNY', /余额 ¥\d+\.\d\d</, /Balance ¥\d+\.\d\d</],
  ['EUR', /余额 €\d+\.\d\d</, /Balance €\d+\.\d\d</],
])('the wallet holds %s', (currency, chinese, english) => {
  const session = findSession(logIn().record.sessionId, 'http://shop.test') as Session;
  update('unit', session.unitId, { currency }, session);
  const address = `http://shop.test/web/merchantPage?page=walletHome&token=${pageToken(session)}`;
  const page = merchantServicePage(new URL(address)) ?? '';
  expect(page).toMatch(chinese);
  expect(inLanguageOf('en', page)).toMatch(english);
});
