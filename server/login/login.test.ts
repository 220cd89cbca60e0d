/*
 * Plays the login calls of phones and tills through `call`, against one shop that is opened before
 * the first test and closed after the last. `askedFrom` names the address that a call seems to
 * come from, on which the limits for strangers depend. Sessions, codes and counts of wrong tries
 * outlive a single test; so the tests in which time matters fake `Date` alone, and four of them
 * set it one to four hours ahead, each by another number. Faked time stands still until it is
 * moved on.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { call } from '../call';
import { askedFrom } from '../core/people/askedFrom';
import { sentCode } from '../core/people/smsCodes';
import { records, update } from '../core/records/record';
import { demoLogins } from '../demo/seed';
import { closeTestShop, logIn, openTestShop } from '../testShop';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

const ONE_DEVICE = '13800000007';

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
  // A session is open for this number before anybody asks, so an answer that depended on logins
  // elsewhere would differ from the stranger's.
  logIn(ONE_DEVICE);
  const stranger = ask('13900000000');
  for (const account of [demoLogins[0].account, ONE_DEVICE]) expect(ask(account)).toEqual(stranger);
});

test('who tries many passwords keeps no till waiting', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const attempt = (number: number) => {
    const mobile = String(13700000000 + number);
    return call({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password: 'wrong1' }).msg;
  };
  // At most six wrong tries a second are heard from one address. What the test before has used up
  // in the same second counts too, so only one of the ten answers has to be the ordinary one.
  expect(Array.from({ length: 10 }, (_, number) => attempt(number))).toContain('账号或密码错误');
  expect(attempt(10)).toBe('登录过于频繁，请稍后再试');
  // Wrong tries count while they are younger than 1000 ms; one more than that empties the list.
  vi.advanceTimersByTime(1001);
  expect(() => logIn()).not.toThrow();
  vi.useRealTimers();
});

test.each(['+86 138 0000 0007', '008613800000007', '86 13800000007', '013800000007'])(
  'whose phone writes his number as %s logs in all the same',
  (mobile) => {
    // The first demo login lends its password to another number, so both have to be seeded with
    // the same one.
    const { password } = demoLogins[0];
    const ask = (apiKey: string, form: object) => call({ apiKey, mobile, force: true, ...form });
    expect(ask('vx-mdm-rofa-loginByPassword', { password }).code).toBe(0);
    expect(ask('vx-mdm-staff-sendCode', {}).code).toBe(0);
    // The code is looked up under the plain number, though it was asked for in another spelling:
    // `accountMeant` has to lead both to one account.
    const verifyCode = sentCode(ONE_DEVICE);
    expect(ask('vx-mdm-rofa-login', { verifyCode }).code).toBe(0);
  },
);

test('who guesses passwords and asks for codes keeps only himself out', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_000 });
  const [{ account, password }] = demoLogins;
  const attempt = (from: string, given: string, mobile = account) =>
    askedFrom(from, () =>
      call({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password: given, force: true }),
    );
  // This login proves the address for the account. What is expected of "owner" further down rests
  // on it.
  expect(attempt('owner', password).code).toBe(0);
  // Each of five addresses tries 20 times: 10 times the owner's account, for odd numbers, and 10
  // times numbers made up on the way.
  for (let number = 0; number < 100; number += 1) {
    attempt(`thief ${number % 5}`, 'wrong1', number % 2 ? account : `${13700000000 + number}`);
  }
  // Nor does a guest of the shop keep its people out, whose address he has.
  for (let number = 0; number < 20; number += 1)
    attempt('owner', 'wrong1', `${13800100000 + number}`);
  // Kept for comparison: a wrong password for the real account has to get exactly this answer at
  // the same address.
  const stranger = attempt('owner', 'wrong1', '13800100099');
  expect(stranger.msg).toContain('过于频繁');
  expect(attempt('owner', password).code).toBe(0);
  // Whoever guesses is kept out with the right one, too; its owner isn't, nor on a new phone.
  expect(attempt('thief 1', password).code).toBe(-1);
  expect(attempt('owner', password).code).toBe(0);
  expect(attempt('new phone', password).code).toBe(0);
  // Nor does a guest hear anything from which he could tell who works there.
  expect(attempt('owner', 'wrong1')).toEqual(stranger);

  // Of many addresses together some more are heard, and then none where the owner hasn't been.
  const heard = Array.from({ length: 100 }, (_, number) => {
    // A new second for each try keeps the limit per second out of it; what refuses now is the
    // longer count of wrong tries.
    vi.advanceTimersByTime(1001);
    return attempt(`botnet ${number}`, 'wrong1').msg;
  }).filter((message) => message === '账号或密码错误');
  expect(heard.length).toBeLessThan(60);
  expect(attempt('stranger', password).msg).toContain('错误次数过多');
  expect(attempt('owner', password).code).toBe(0);

  // A number is the same however it is written, whether somebody has it or not.
  for (const mobile of [ONE_DEVICE, '13900000001']) {
    vi.advanceTimersByTime(1001);
    // Five wrong tries in one second stay below the six that an address has, so the next refusal
    // comes from the count for this number, not from the flood limit.
    for (let number = 0; number < 5; number += 1) attempt('thief', 'wrong1', mobile);
    const spaced = `${mobile.slice(0, 3)} ${mobile.slice(3)}`;
    for (const written of [spaced, `+86 ${spaced}`, `0086${mobile}`, `0${mobile}`]) {
      expect(attempt('thief', 'wrong1', written).msg).toContain('错误次数过多');
    }
  }

  const code = (from: string, mobile: number) =>
    askedFrom(from, () => call({ apiKey: 'vx-mdm-staff-sendCode', mobile: String(mobile) }));
  // Each request names another number, so it is the address that runs out; the next line but one
  // shows that a second address doesn't.
  for (let number = 0; number < 50; number += 1) code('thief', 13600000000 + number);
  expect(code('thief', 13600000099).msg).toContain('过于频繁');
  expect(code('owner', 13600000099).code).toBe(0);

  // Many devices use up what is sent to invented numbers, and nobody's who works here.
  for (let number = 0; number < 100; number += 1)
    code(`thief ${number % 20}`, 13600000100 + number);
  // The answers mustn't tell which number is known, so the log has to show for which of them a
  // code went out.
  const written = vi.spyOn(console, 'log').mockReturnValue();
  vi.stubEnv('VITEST', '');
  const answers = [13600000300, ONE_DEVICE].map((mobile) => code('new phone', Number(mobile)));
  expect(answers[0]).toEqual(answers[1]);
  expect(written.mock.calls.flat().join()).toContain(ONE_DEVICE);
  expect(written.mock.calls.flat().join()).not.toContain('13600000300');
  written.mockRestore();
  vi.unstubAllEnvs();
  vi.useRealTimers();
});

test('who guesses codes keeps nobody out where he has shown his password', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 14_400_000 });
  const [{ account, password }] = demoLogins;
  const ask = (from: string, apiKey: string, form: object = {}) =>
    askedFrom(from, () => call({ apiKey, mobile: account, force: true, ...form }));
  expect(ask('till', 'vx-mdm-rofa-loginByPassword', { password }).code).toBe(0);
  ask('till', 'vx-mdm-staff-sendCode');
  for (let number = 0; number < 60; number += 1) {
    ask(`botnet ${number}`, 'vx-mdm-rofa-login', { verifyCode: 'wrong' });
  }
  const verifyCode = sentCode(account);
  // The code is right and refused all the same. It must not be used up by that, because the till
  // logs in with it next.
  expect(ask('stranger', 'vx-mdm-rofa-login', { verifyCode }).msg).toContain('错误次数过多');
  expect(ask('till', 'vx-mdm-rofa-login', { verifyCode }).code).toBe(0);
  vi.useRealTimers();
});

test('a code proves nothing about another country’s phone with the same digits', () => {
  // With a "+" before them the same eleven digits are a number of another country, so its code
  // mustn't open the account at home.
  const mobile = `+${ONE_DEVICE}`;
  const ask = (apiKey: string, form: object = {}) => call({ apiKey, mobile, force: true, ...form });
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 7_200_000 });
  ask('vx-mdm-staff-sendCode');
  // If nothing was sent, a text that can't be a code stands in, and the login still has to fail.
  const verifyCode = sentCode(mobile) ?? 'none came';
  expect(ask('vx-mdm-rofa-login', { verifyCode }).code).toBeLessThan(0);
  vi.useRealTimers();
});

test('whose phone is from abroad logs in with its digits, with or without the "+"', () => {
  const [home, abroad] = ['13800000005', '+4791234567'];
  const nobody = { id: '', unitId: 0, shopId: 0, userId: 0, isBoss: false, origin: '' };
  // A login is tied to its workplaces by the account's text alone, so both records have to change.
  // Logins belong to no unit, authorizations to unit 1; hence the two sessions.
  const move = (from: string, to: string) => {
    const [login] = records('login', { mobile: from }, nobody);
    update('login', login.id, { mobile: to }, nobody);
    const own = { ...nobody, unitId: 1 };
    for (const { id } of records('authorization', { account: from }, own)) {
      update('authorization', id, { account: to }, own);
    }
  };
  move(home, abroad);
  // The password login looks for the digits as typed and then with a "+" before them, which finds
  // the second spelling.
  for (const typed of [abroad, '4791234567', '004791234567']) {
    expect(logIn(typed).record.sessionId, typed).toBeTruthy();
  }
  // The tests share the shop, so the number goes back to what the others expect.
  move(abroad, home);
});

test('whose login was answered in vain needs no second code, and nobody else can use the first', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 10_800_000 });
  const ask = (from: string, apiKey: string, form: object = {}) =>
    askedFrom(from, () => call({ apiKey, mobile: ONE_DEVICE, force: true, ...form }).code);
  ask('phone', 'vx-mdm-staff-sendCode');
  const verifyCode = sentCode(ONE_DEVICE);
  const logInFrom = (from: string, code = verifyCode) =>
    ask(from, 'vx-mdm-rofa-login', { verifyCode: code });
  // The same address may use its code again, as if the first answer had been lost on the way.
  expect([logInFrom('phone'), logInFrom('phone')]).toEqual([0, 0]);
  // One wrong code ends that: afterwards the right one is refused at the same address, too.
  expect(logInFrom('phone', 'wrong')).toBeLessThan(0);
  expect(logInFrom('phone')).toBeLessThan(0);
  vi.advanceTimersByTime(61_000);
  ask('phone', 'vx-mdm-staff-sendCode');
  const next = sentCode(ONE_DEVICE);
  // The second code is used by the phone first; from then on another address gets -1 for it.
  expect([logInFrom('phone', next), logInFrom('thief', next)]).toEqual([0, -1]);
  vi.useRealTimers();
});
