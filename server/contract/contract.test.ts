/*
 * Sends forms through byContract with a stub in place of the server and checks both directions:
 * which forms are refused, what the stub gets to read, and what is left of its answer. What counts
 * as known comes from methods.jsonl, so a change to these methods there can fail the tests while
 * the code stays the same.
 */
import { expect, test } from 'vitest';
import { byContract, type Sent } from './contract';

const ask = (form: object, answer: object) =>
  byContract(form as Sent, () => ({ code: 0, msg: '', data: answer }), { tell: () => undefined });

// An id inside jsonParam counts as misplaced, not as missing too. The second pattern spans the
// whole message, so a further fault on a line of its own would fail it.
test.each([
  ['stands inside', { jsonParam: '{"id":7,"incSpus":1}' }, /id belongs beside jsonParam/],
  ['is missing', { id: 7 }, /^vx-act-fullExempt-get: incSpus is missing$/],
])('a form is refused when a parameter %s', (_reason, fields, msg) => {
  const reply = ask({ apiKey: 'vx-act-fullExempt-get', ...fields }, { id: 7 });
  expect(reply).toEqual({ code: -1, msg: expect.stringMatching(msg), data: null });
});

test('an answer holds what is promised, in lists too, and what only our own server understands harms nothing', () => {
  const form = { apiKey: 'vx-act-fullExempt-get', id: 7, incSpus: 1, ver: 3 };
  // The form may carry ver, but the answer loses it, since ask names no ownFields.
  const answer = { id: 7, ver: 3, execVal: { buyNum: 2, own: 1 }, orgs: [{ value: 11, own: 1 }] };
  expect(ask(form, answer).data).toEqual({ id: 7, execVal: { buyNum: 2 }, orgs: [{ value: 11 }] });
});

test('the handler gets what the contract knows of a form, also within its fields', () => {
  const conditions = { couponId: 7, haveCard: 1, cardRecFlag: 1 };
  const selectAll = JSON.stringify({ selectParam: { jsonParam: conditions }, excludeIds: '' });
  const jsonParam = JSON.stringify([{ couponId: 7, num: 1, own: 1 }]);
  const form = { apiKey: 'vx-rofa-grantCoupsV2', hashKey: 'once', own: '1', selectAll, jsonParam };
  const read: Record<string, string>[] = [];
  // push returns 1, so the reply isn't a success and passes uncut; only what was read matters
  // here.
  byContract(form, (one) => ({ code: read.push(one), msg: '', data: {} }), {
    tell: () => undefined,
  });
  const [{ selectAll: kept, jsonParam: entries, ...others }] = read;
  expect(others).toEqual({ apiKey: 'vx-rofa-grantCoupsV2', hashKey: 'once' });
  expect(JSON.parse(kept).selectParam.jsonParam).toEqual({ couponId: 7, haveCard: 1 });
  expect(JSON.parse(entries)).toEqual([{ couponId: 7, num: 1 }]);
});

test.each(['srcType', 'srcTypeIn'])(
  'sums by account are those of a list asked for by %s',
  (name) => {
    const apiKey = 'vx-rofa-sales-bill-accountPaySum';
    const jsonParam = JSON.stringify({ [name]: '7', orderBy: 'proDate desc', flag: 1 });
    expect(ask({ apiKey, jsonParam }, { rows: [{ money: 5 }] }).data).toEqual({
      rows: [{ money: 5 }],
    });
  },
);
