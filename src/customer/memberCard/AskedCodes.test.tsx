// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { sendCode, sentCode } from '../../../server/core/people/smsCodes';
import { ask, openTestShop } from '../../bill/testShop';
import { CouponsListScreen } from '../../marketing/coupons/CouponsListScreen';
import { renderPages } from '../../navigation/renderPages';
import { AskedCodes } from './AskedCodes';
import { UnbindVipCardCustomerScreen } from './UnbindVipCardCustomerScreen';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

beforeAll(() => openTestShop());
afterEach(cleanup);

test('a customer’s page has the code with which she takes her card, and nobody else’s', async () => {
  const mobiles = ['13711118881', '13711118882'];
  const [ann, bea] = mobiles.map((mobile) => {
    const { val } = ask('vx-mdm-saveCustomer', { userName: `客户${mobile}`, mobile });
    sendCode(mobile, 'card', { unitId: 1 });
    return { custId: val as number, code: sentCode(mobile, 'card') as string };
  });
  render(<AskedCodes custId={ann.custId} />);
  await screen.findByText(ann.code);
  expect(screen.queryByText(bea.code)).toBeNull();
  cleanup();
  render(<AskedCodes />);
  await screen.findByText(ann.code);
  await screen.findByText(bea.code);
});

function scrolls(element: HTMLElement | null): boolean {
  if (!element) return false;
  return getComputedStyle(element).overflowY === 'auto' || scrolls(element.parentElement);
}

test.each([
  ['coupons', CouponsListScreen],
  ['new card holders', UnbindVipCardCustomerScreen],
])('however many wait for their codes, one scrolls past them: %s', async (_page, Page) => {
  const mobile = '13711118883';
  sendCode(mobile, 'claim', { unitId: 1 });
  await renderPages({ Page });
  expect(scrolls(await screen.findByText(String(sentCode(mobile, 'claim'))))).toBe(true);
});
