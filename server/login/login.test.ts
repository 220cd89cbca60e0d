import { afterAll, beforeAll, expect, test } from 'vitest';
import { call } from '../call';
import { demoLogins } from '../demo/seed';
import { closeTestShop, openTestShop } from '../testShop';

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
