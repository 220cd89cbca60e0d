/*
 * Most of these tests send requests through the server's own entry, mostly with the `ask` and
 * `post` that `logIn` returns: `ask` hands back the data of an answer, `post` the whole answer
 * with its code and message. One test shop is opened for the whole file, so rows, registered
 * methods and daily work outlive the test that made them. For this reason tests delete the methods
 * they add, empty time zones they set and give back the real clock. Several register a small
 * method or job of their own and then watch from outside what a request does to it.
 */
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { AppConfig } from '../src/core/AppConfig';
import { DictType } from '../src/db/DictType';
import { NetClient } from '../src/net/NetClient';
import { call } from './call';
import { daily } from './core/background/daily';
import { askedFrom } from './core/people/askedFrom';
import { publicGatewayKey } from './core/people/gatewayKey';
import { allow, everybody } from './core/people/rights';
import { type Form, refuse, type Session, writing } from './core/people/session';
import { sentCode } from './core/people/smsCodes';
import { onWrite, run } from './core/records/db';
import { annotate, flag, get, insert, records, timeText, update } from './core/records/record';
import { collectMethods, methods } from './methods';
import { closeTestShop, localAdapter, logIn, openTestShop } from './testShop';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

const CLERK = '13800000003';
const ONE_DEVICE = '13800000007';

// The last column is text that the error has to contain. In the first case it is the name of the
// second file, where the repeated method turns up.
test.each<[string, Record<string, Form>, string]>([
  [
    'lies in two files',
    { a: { default: { 'vx-x': Date } }, b: { default: { 'vx-x': Date } } },
    'b',
  ],
  ['writes for whoever calls it', { a: { default: { 'vx-x': flag('role', 0) } } }, 'allow'],
  ['doesn’t reach the server', { a: { methods: { 'vx-x': Date } } }, 'exports no methods'],
])('the server doesn’t start with a method that %s', (_reason, files, message) => {
  expect(() => collectMethods(files)).toThrow(message);
});

test.each([
  ['deep', '['.repeat(100) + ']'.repeat(100)],
  ['wide', `[${'{},'.repeat(500_000)}{}]`],
])('a form too %s for any screen is refused before it is read', (_how, jsonParam) => {
  // The spy still parses, it only counts. That it stays uncalled shows that the form was judged by
  // its text, before any objects were built from it.
  const parse = vi.spyOn(JSON, 'parse');
  expect(call({ apiKey: 'vx-mdm-session-valid', jsonParam }).msg).toContain('分批');
  expect(parse).not.toHaveBeenCalled();
  parse.mockRestore();
});

test('after a refusal only what it had changed is read anew', () => {
  const { ask, post } = logIn();
  // The first request of an hour does what is due by then.
  ask('vx-om-getPositionList');
  const heard = vi.fn();
  onWrite(heard);
  expect(post('vx-dres-spu-list', { nonsense: 5 }).code).not.toBe(0);
  expect(heard).not.toHaveBeenCalled();
  // Here the insert comes before the refusal. Unlike the request above, this one has already
  // changed something when it is refused, so the listener has to be called.
  const half = writing((_form, session) => {
    insert('role', { name: 'x' }, session);
    return refuse('x');
  });
  methods['vx-test-half'] = allow(everybody, half);
  expect(post('vx-test-half', {}).msg).toBe('x');
  expect(heard.mock.lastCall?.[0]).toBe('');
  // `methods` is shared by the whole process, so the entry would otherwise still be callable in
  // later tests.
  delete methods['vx-test-half'];
});

test('a method that doesn’t say who may call it changes nothing', () => {
  const { ask, post } = logIn();
  // It is put in without `allow`, unlike the method of the test before. The caller gets only the
  // code -500; the hint at what is lacking goes to the log, which is silenced and searched here.
  methods['vx-test-careless'] = (form, session) => update('role', form.id, { name: 'x' }, session);
  const log = vi.spyOn(console, 'error').mockReturnValue();
  expect(post('vx-test-careless', { id: 1003 }).code).toBe(-500);
  expect(String(log.mock.calls)).toContain('allow');
  log.mockRestore();
  expect(ask('vx-om-role-getWithPrivs', { id: 1003 }).name).not.toBe('x');
  delete methods['vx-test-careless'];
});

test('changed rows come once, in pages, and a synchronisation that broke off goes on', () => {
  const { ask } = logIn();
  const sync = (lastSyncTime: string, pageSize: number, table = 'dres_style') =>
    ask('vx-syncdata', { table, lastSyncTime, pageSize });
  // The second request starts from the `lastSyncTime` that the first page of 10 returned. Rows
  // that share a time at the edge of a page must neither repeat nor get lost: the set of ids would
  // be smaller than the list if one came twice.
  const first = sync('', 10);
  const rest = sync(first.lastSyncTime, 1000);
  expect([first.more, rest.more]).toEqual([true, false]);
  const ids = [...first.rows, ...rest.rows].map(({ id }: Form) => id);
  expect(new Set(ids).size).toBe(ids.length);
  expect(sync(rest.lastSyncTime, 1000).rows).toEqual([]);

  // A page this large is meant to reach the end of the table, so that the next synchronisation
  // brings nothing but the entry saved in between.
  const { lastSyncTime } = sync('', 10_000, 'sc_dict');
  ask('vx-config-save-dict', { typeId: 606, codeName: '新品牌' });
  const dict = sync(lastSyncTime, 1000, 'sc_dict');
  expect(dict.rows).toMatchObject([{ codeName: '新品牌', flag: 1, codeValue: expect.any(Number) }]);
});

test('a name is taken when it is the same, not when a part of it is', () => {
  const { ask, post } = logIn();
  const save = (codeName: string) => ({ typeId: 606, codeName });
  ask('vx-config-save-dict', save('红房子'));
  // This name contains the first one whole, followed by a comma. It would clash with it if names
  // were compared by part, or split at commas.
  ask('vx-config-save-dict', save('红房子,童装'));
  expect(post('vx-config-save-dict', save('红房子')).msg).toContain('已存在');
});

test('a colour, brand or expense that was stopped starts again when somebody adds it', () => {
  const { ask } = logIn();
  for (const [typeId, parentCode] of [[DictType.color, 1], [DictType.brand], [DictType.expense]]) {
    const entry = { typeId, parentCode, codeName: '停用过的' };
    const { val: id } = ask('vx-config-save-dict', entry);
    ask('vx-config-disable-dict', {}, { id });
    // The same id means that the stopped row itself was started again, and no second one was made
    // beside it.
    expect(ask('vx-config-save-dict', entry).val).toBe(id);
    expect(ask('vx-config-list-dict', { id, flag: 1 }).rows).toMatchObject([
      { codeName: '停用过的' },
    ]);
  }
});

test('a statement that failed works the next time', () => {
  // The number differs each time, so it is the repeated name that breaks the unique key. The
  // second failure matters most: it shows that the first left the statement usable.
  const count = (num: number) => run('INSERT INTO counter VALUES(?, ?)', 'test', num);
  count(1);
  expect(() => count(2)).toThrow('UNIQUE');
  expect(() => count(3)).toThrow('UNIQUE');
});

test('an account for one device ends its old session only when it is told to', () => {
  const old = logIn(ONE_DEVICE);
  expect(() => logIn(ONE_DEVICE)).toThrow('其他设备');
  const { ask } = logIn();
  const form = { mobile: ONE_DEVICE, password: 'Quillo2026', force: true };
  expect(ask('vx-mdm-rofa-loginByPassword', form).userName).toBe('孙慧');
  expect(old.post('vx-rofa-hasTodo').msg).toContain('会话已失效');
  // Asking whether a session is valid is answered with false even for an ended one, whereas other
  // work with it is refused with a message.
  expect(old.ask('vx-mdm-session-valid')).toEqual({ val: false });
});

test('a code from the phone lets nobody in who saw it and is elsewhere', () => {
  const { ask, post } = logIn();
  ask('vx-mdm-staff-sendCode', { mobile: CLERK });
  const verifyCode = sentCode(CLERK) as string;
  // Chosen so that it can't happen to be the code that was really sent.
  const wrong = verifyCode === '000000' ? '111111' : '000000';
  expect(post('vx-mdm-rofa-login', { mobile: CLERK, verifyCode: wrong }).msg).toBe('验证码错误');
  expect(ask('vx-mdm-rofa-login', { mobile: CLERK, verifyCode }).userName).toBe('王小燕');
  const elsewhere = () => post('vx-mdm-rofa-login', { mobile: CLERK, verifyCode });
  expect(askedFrom('192.168.1.9', elsewhere).code).toBeLessThan(0);
});

test('the first device whose clock is right tells where the shop stands, and on which day its books began', () => {
  const { record } = logIn();
  const session = record as Session;
  // Months count from 0, so this is 20 December, 20:30 on the clock of the test's process.
  const made = new Date(2026, 11, 20, 20, 30);
  const [{ id: accountId }] = records('account', { shopId: record.shopId }, session);
  annotate('account', accountId, { createdDate: timeText(made) }, session);
  const own = () => records('shop', { id: record.shopId }, session)[0].timeZone;
  // Logs in as a device that names its zone and whose clock is `hoursOff` hours wrong, then
  // returns the zone the shop has afterwards.
  const logInFrom = (timeZone: string, hoursOff = 0) => {
    const device = { timeZone, deviceTime: Date.now() + hoursOff * 3_600_000 };
    call({
      apiKey: 'vx-mdm-rofa-loginByPassword',
      mobile: CLERK,
      password: 'Quillo2026',
      ...device,
    });
    return own();
  };
  update('shop', record.shopId, { timeZone: '' }, session);
  // None of these three settles the zone: a clock 16 hours off, a name that is no zone, and plain
  // UTC. The shop stays open for the next device.
  expect(logInFrom('America/Los_Angeles', 16)).toBe('');
  expect(logInFrom('Nowhere')).toBe('');
  expect(logInFrom('UTC')).toBe('');
  expect(logInFrom('Asia/Shanghai')).toBe('Asia/Shanghai');
  const { createdDate } = get('account', accountId, session);
  // The text of the date was rewritten so that it means the same moment in the shop's zone. Where
  // the process runs in UTC, 20:30 on the 20th becomes 04:30 on the 21st.
  expect(new Date(`${createdDate.replace(' ', 'T')}+08:00`)).toEqual(made);
  expect(logInFrom('Europe/Madrid')).toBe('Asia/Shanghai');
  update('shop', record.shopId, { timeZone: '' }, session);
});

test('another code brings no other tries, and comes after a minute', () => {
  // Only `Date` is faked; real timers and promises go on as usual.
  vi.useFakeTimers({ toFake: ['Date'] });
  const { ask, post } = logIn();
  const send = () => {
    ask('vx-mdm-staff-sendCode', { mobile: CLERK });
    return sentCode(CLERK);
  };
  const attempt = (verifyCode?: string) =>
    post('vx-mdm-rofa-login', { mobile: CLERK, verifyCode }).msg;
  const first = send();
  expect(send()).toBe(first);
  // Each round waits a minute and asks for another code before guessing wrong. If a new code reset
  // the count of tries, the five wrong guesses would never add up to the pause below.
  for (let guess = 0; guess < 5; guess += 1) {
    vi.advanceTimersByTime(60_000);
    send();
    expect(attempt('guess')).toBe('验证码错误');
  }
  // No time has passed since the last round, so this gives that round's code again. It differs
  // from the first, yet even the right code is turned away until 30 seconds are over.
  expect(send()).not.toBe(first);
  expect(attempt(sentCode(CLERK))).toContain('30秒后');
  vi.advanceTimersByTime(30_000);
  expect(attempt(sentCode(CLERK))).toBe('');
  vi.useRealTimers();
});

test.each<[string, Form, (row: Form) => boolean]>([
  ['equal, though one is text', { typeId: '402' }, (row) => row.typeId === 402],
  ['one of several', { typeIdIn: '402,632' }, (row) => [402, 632].includes(row.typeId)],
  ['none of several', { typeIdNotIn: '402,632' }, (row) => ![402, 632].includes(row.typeId)],
  ['at least', { typeIdGte: 700 }, (row) => row.typeId >= 700],
  [
    'words in any order of fields',
    { searchToken: '会员 hy' },
    (row) => row.codeName.includes('会员'),
  ],
])('a list is filtered by a value that is %s', (_reason, form, fits) => {
  const { rows, total } = logIn().ask('vx-config-list-dict', form);
  // `every` is true for an empty list, so without this line a filter that finds nothing would
  // pass.
  expect(total).toBeGreaterThan(0);
  expect(rows.every(fits)).toBe(true);
});

// The first name is misspelt, the second has a known ending on an unknown field, and the third is
// SQL. The five rows afterwards show that the table is still there.
test.each(['typId', 'typeIdsGte', "x'); DROP TABLE rec; --"])(
  'a list that doesn’t know the condition %s says so, and doesn’t list everything',
  (name) => {
    const { post } = logIn();
    expect(post('vx-config-list-dict', { [name]: 1 }).msg).toContain(name);
    expect(post('vx-config-list-dict', { typeId: 402 }).data.rows).toHaveLength(5);
  },
);

test('the first record of a kind is found by its id at once', () => {
  const session = logIn().record as Session;
  const { id } = insert('feedback', { content: 'a' }, session);
  expect(records('feedback', { id }, session)).toHaveLength(1);
  expect(records('feedback', { id: id + 1 }, session)).toHaveLength(0);
});

test('daily work is done once a day, and what a server missed that was off', () => {
  const done: string[] = [];
  daily({ name: 'greet', hour: 8, work: ({ unitId }, day) => done.push(`${unitId} ${day}`) });
  const { ask } = logIn();
  // Two requests at the same moment must leave one entry. `splice(0)` returns what was done and
  // empties the list for the next step.
  const dayAt = (time: string) => {
    vi.setSystemTime(`${time}:00`);
    for (let calls = 0; calls < 2; calls += 1) ask('vx-rofa-hasTodo');
    return done.splice(0);
  };
  // At 07:59 the hour of 8 has not come, so the latest day due is yesterday. A job that never ran
  // starts with that one day and doesn't catch up on earlier ones.
  expect(dayAt('2030-05-01T07:59')).toEqual(['1 2030-04-30']);
  expect(dayAt('2030-05-01T08:00')).toEqual(['1 2030-05-01']);
  expect(dayAt('2030-05-01T23:00')).toEqual([]);
  expect(dayAt('2030-05-04T09:00')).toEqual(['1 2030-05-02', '1 2030-05-03', '1 2030-05-04']);
  // The clock is put right again.
  expect(dayAt('2030-05-02T09:00')).toEqual([]);
  // The 3rd was already done while the clock stood at the 4th. Once the clock went back to the
  // 2nd, counting goes on from there, so the 3rd is done again.
  expect(dayAt('2030-05-03T09:00')).toEqual(['1 2030-05-03']);
  vi.useRealTimers();
});

test('in the nights in which the clocks change no day of daily work is left out, or done twice', () => {
  const { TZ } = process.env;
  process.env.TZ = 'America/New_York';
  onTestFinished(() => {
    process.env.TZ = TZ;
    vi.useRealTimers();
  });
  const done: string[] = [];
  daily({ name: 'thank', hour: 8, work: ({ unitId }, day) => unitId === 1 && done.push(day) });
  const { ask } = logIn();
  const dayAt = (time: string) => {
    vi.setSystemTime(`${time}:00`);
    ask('vx-rofa-hasTodo');
    return done.splice(0);
  };
  dayAt('2031-03-07T09:00');
  // The night before the 9th lacks an hour: 48 hours before 08:10 on the 10th it is 07:10 on the
  // 8th, which is before 8. Days have to be counted by the calendar, or the 8th would be left out.
  expect(dayAt('2031-03-10T08:10')).toEqual(['2031-03-08', '2031-03-09', '2031-03-10']);
  dayAt('2031-10-31T09:00');
  // This day has 25 hours. Eight hours before 07:30 it is 00:30 on the same day, so taking off
  // hours would make the 2nd due too early. Likewise, 48 hours before 23:30 on the 3rd it is still
  // the 2nd.
  expect(dayAt('2031-11-02T07:30')).toEqual(['2031-11-01']);
  expect(dayAt('2031-11-03T23:30')).toEqual(['2031-11-02', '2031-11-03']);
});

test('a business in several time zones waits for its last shop with what is for customers', () => {
  const { ask, record } = logIn();
  const { unitId } = record;
  const standAt = (...zones: string[]) => {
    for (const [index, { id }] of records('shop', { flag: 1 }, record as Session).entries()) {
      // The first shop gets the first zone and all others the last one; with a single zone, every
      // shop gets that.
      update('shop', id, { timeZone: zones[index && zones.length - 1] }, record as Session);
    }
  };
  onTestFinished(() => {
    standAt('');
    vi.useRealTimers();
  });
  const done: string[] = [];
  // An entry holds the day the work is for, then the day and hour on the clock it runs by, which
  // shows whose midnight was waited for.
  const work = (name: string) => (session: Session, day: string) =>
    session.unitId === unitId && done.push(`${name} ${day.slice(8)} at ${timeText().slice(8, 13)}`);
  daily({ name: 'end', hour: 0, isForCustomers: true, work: work('points') });
  daily({ name: 'tell', hour: 0, work: work('report') });
  const closed: string[] = [];
  daily({
    name: 'close',
    hour: 22,
    isOfShop: true,
    work: ({ shopId }, day) => closed.push(`${shopId} ${day.slice(8)}`),
  });
  const doneAt = (time: string) => {
    // Times here are in UTC. In February New York is 5 hours behind and Los Angeles 8.
    vi.setSystemTime(`2032-02-${time}:00Z`);
    ask('vx-rofa-hasTodo');
    return done.splice(0);
  };
  standAt('America/New_York', 'America/Los_Angeles');
  doneAt('10T20:00');
  // Each shop has its own evening.
  const closedAt = (time: string) => {
    closed.length = 0;
    doneAt(time);
    return closed.filter((one) => /^1[12] /.test(one));
  };
  // 03:30 is 22:30 on the 10th in New York but 19:30 in Los Angeles, so only shop 11 closes.
  expect(closedAt('11T03:30')).toEqual(['11 10']);
  expect(closedAt('11T04:30')).toEqual([]);
  // It is 00:30 in New York, and the report goes ahead. What is for customers waits until 08:30,
  // when it is 00:30 in Los Angeles as well.
  expect(doneAt('11T05:30')).toEqual(['report 11 at 11 00']);
  expect(doneAt('11T08:30')).toEqual(['points 11 at 11 00']);
  expect(closed.filter((one) => one.startsWith('12 '))).toEqual(['12 10']);
  // Who puts the time zone of his shops right has nothing done twice.
  standAt('Asia/Tokyo');
  expect(doneAt('11T16:00')).toEqual(['points 12 at 12 01', 'report 12 at 12 01']);
  standAt('America/New_York');
  // It is noon on the 11th again in New York, though the 12th was done by Tokyo's clock. That day
  // stays done, so the next work is for the 13th.
  expect(doneAt('11T17:00')).toEqual([]);
  expect(doneAt('12T17:00')).toEqual([]);
  expect(doneAt('13T06:00')).toEqual(['points 13 at 13 01', 'report 13 at 13 01']);
});

test('the client’s encryption opens what the gateway closed', async () => {
  AppConfig.gatewayKey = publicGatewayKey();
  const { record } = logIn();
  // Requests of the real client go through this adapter to the server under test. The five rows
  // match the unencrypted list for the same `typeId`, so the form was read correctly and the
  // answer opened again.
  NetClient.setRequestConfig({ adapter: localAdapter });
  NetClient.setCommonParams({ sessionId: record.sessionId });
  const { data } = await NetClient.post<{ rows: object[] }>(
    '/api.do',
    { apiKey: 'vx-config-list-dict', jsonParam: { typeId: 402 } },
    { needEncryption: true },
  );
  expect(data.rows).toHaveLength(5);
});
