import { afterAll, beforeAll, expect, test } from 'vitest';
import { saveParam, tenantOf } from '../../core/params';
import type { Session } from '../../core/people/session';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const LIST = 'vx-printer-device-config-list';
const SAVE = 'vx-printer-device-config-save';

type Person = ReturnType<typeof logIn>;
let clerk: Person;
let colleague: Person;
let otherShop: Person;

beforeAll(() => {
  openTestShop();
  clerk = logIn('13800000003');
  colleague = logIn('13800000005');
  otherShop = logIn('13800000004');
});
afterAll(closeTestShop);

/** What the application sends when somebody begins to work with a scanner. */
const occupationOf = ({ record }: Person, fields = {}) =>
  JSON.stringify({ userId: String(record.userId), shopId: String(record.shopId), ...fields });

function keepShopsApart(isApart: boolean) {
  const session = { unitId: 1, shopId: 11, userId: 101 } as Session;
  const code = 'rofa_cloud_scan_gun_shop_isolation';
  saveParam('tenant', tenantOf(session), code, isApart ? '1' : '0', session);
}

const bind = (person: Person, code: string, params = '') =>
  person.ask(SAVE, { code, name: '', flag: 1, params }).val as number;

test('where shops share their scanners, one belongs to whoever works with it', () => {
  keepShopsApart(false);
  const id = bind(clerk, 'QS10001');
  clerk.ask(SAVE, { id, flag: 1, params: occupationOf(clerk) });
  const said = (form: object) => colleague.post(SAVE, { id, flag: 1, ...form }).msg;
  expect(said({ params: occupationOf(colleague) })).toContain('他人占用');
  expect(said({ params: '' })).toContain('他人占用');
  expect(clerk.post(SAVE, { id, flag: -1, params: '' }).msg).toContain('正在使用');
  clerk.ask(SAVE, { id, flag: 1, params: '' });
  colleague.ask(SAVE, { id, flag: -1, params: '' });
  expect(clerk.ask(LIST).rows).toEqual([]);
});

test('where shops keep them apart, one belongs to its shop', () => {
  keepShopsApart(false);
  // Somebody took it before.
  const id = bind(otherShop, 'QS10002');
  otherShop.ask(SAVE, { id, flag: 1, params: occupationOf(otherShop, { shopId: '' }) });
  keepShopsApart(true);
  clerk.ask(SAVE, { id, flag: 1, params: occupationOf(clerk) });
  expect(otherShop.post(SAVE, { code: 'QS10002', flag: 1 }).msg).toContain('其他门店');
  expect(otherShop.post(SAVE, { id, flag: 1, params: '' }).msg).toContain('其他门店');
  colleague.ask(SAVE, { id, flag: 1, params: JSON.stringify({ shopId: '11' }) });
  expect(otherShop.post(SAVE, { id, flag: 1, params: occupationOf(otherShop) }).msg).toContain(
    '其他门店',
  );
});

test('one person’s scanner works with the device on which he took it last', () => {
  keepShopsApart(false);
  const id = bind(clerk, 'QS10003');
  const phone = logIn('13800000003');
  const take = (person: Person, deviceId: string) =>
    person.ask(SAVE, { id, flag: 1, params: occupationOf(person, { deviceId }) });
  const connect = (person: Person, deviceId: string) =>
    person.post('vx-printer-getDeviceMqttInfo', { code: 'QS10003', deviceId }).msg;
  take(clerk, 'till');
  expect([connect(clerk, 'till'), connect(phone, 'phone')]).toEqual([
    expect.not.stringContaining('另一台'),
    expect.stringContaining('另一台'),
  ]);
  take(phone, 'phone');
  expect(connect(clerk, 'till')).toContain('另一台');
});

test.each([
  ['may log in nowhere any more', 'QS20001', '13800000004', 'vx-mdm-cancleSepcialAuthStaff'],
  ['is stopped', 'QS20002', '13800000005', 'vx-mdm-saveStaff'],
])('whoever %s leaves his scanner to the others', (_case, code, mobile, method) => {
  keepShopsApart(false);
  const leaving = logIn(mobile);
  const id = bind(leaving, code);
  leaving.ask(SAVE, { id, flag: 1, params: occupationOf(leaving) });
  const staffId = leaving.record.userId;
  logIn('13800000001').ask(method, { id: staffId, staffId, flag: 0, hashKey: method });
  clerk.ask(SAVE, { id, flag: 1, params: occupationOf(clerk) });
  expect(clerk.post('vx-printer-getDeviceMqttInfo', { code }).data).toBeTruthy();
});
