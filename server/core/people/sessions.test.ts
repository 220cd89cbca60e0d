import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

beforeAll(() => openTestShop());
afterEach(() => {
  vi.useRealTimers();
});
afterAll(closeTestShop);

test('a login that nobody uses for two months ends, and one in use goes on', () => {
  const [till, lost] = [logIn(), logIn('13800000002')];
  const begun = Date.now();
  for (let day = 0; day <= 70; day += 7) {
    vi.setSystemTime(begun + day * 24 * 60 * 60_000);
    expect(till.post('vx-mdm-session-valid').data.val).toBe(true);
  }
  expect(lost.post('vx-mdm-session-valid').data.val).toBe(false);
});
