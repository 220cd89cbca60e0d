import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { call } from '../call';
import { demoLogins } from '../demo/seed';
import { closeTestShop, logIn, openTestShop } from '../testShop';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test('nobody learns whether a number has an account', () => {
  const ask = (mobile: string) =>
    [
      { apiKey: 'vx-config-ugr-tenant-device-getServerURLByDevice' },
      { apiKey: 'vx-config-ugr-unit-findDeviceUnit' },
      { apiKey: 'vx-mdm-staff-sendCode' },
      { apiKey: 'vx-mdm-rofa-login', verifyCode: 'x' },
      { apiKey: 'vx-mdm-rofa-loginByPassword', password: 'wrong1' },
    ].map((form) => {
      const { code, msg, data } = call({ ...form, mobile, deviceNo: mobile });
      return { code, msg, data };
    });
  expect(ask('13900000000')).toEqual(ask(demoLogins[0].account));
});

test('who tries many passwords keeps no till waiting', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const attempt = (number: number) => {
    const mobile = String(13700000000 + number);
    return call({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password: 'wrong1' }).msg;
  };
  expect(Array.from({ length: 10 }, (_, number) => attempt(number))).toContain('账号或密码错误');
  expect(attempt(10)).toBe('登录过于频繁，请稍后再试');
  vi.advanceTimersByTime(1001);
  expect(() => logIn()).not.toThrow();
  vi.useRealTimers();
});
