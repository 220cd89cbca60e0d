/*
 * Feeds small, self-contained pieces of the scan flow with hand-made input: the lookup of an
 * already stored bill, the address in a QR code, the conversion of drafts, the order of the
 * opening steps and the merging of album pages. Whatever these pieces would ask a server or a page
 * is passed in as a function, so no shop is opened here. The opening flow is judged by the names
 * its fake steps leave in a list.
 */
import { observable } from 'mobx';
import { expect, test, vi } from 'vitest';
import { resolveScanStorageQrParams } from '../aiTicket/supplierBillOnPhoto';
import { queryScanStorageSubmission } from './queryScanStorageSubmission';
import { runScanStorageEntryDecisionFlow } from './runScanStorageEntryDecisionFlow';
import { appendUniqueBatchPhotos, createBatchPhotoPageIndex } from './sheets/batchPhotos';
import { restoreScanStorageStashValue, serializeScanStorageStashValue } from './stashValue';

/**
 * The shop is the text '007' here and the number 7 in the details below, so the first case passes
 * only if both are compared as numbers. The hash key, by contrast, has to match in its exact
 * letters: 'KEY' is not 'key'.
 */
const sent = { unitId: 1, shopId: '007', hashKey: 'key', proDate: '2026-02-28' };
const main = { id: 5, hashKey: 'key', unitId: 1, shopId: 7, billNo: 'CG1' };

test.each<[string, object, object, object, number | string]>([
  ['the one bill with the key is the stored one', {}, { rows: [{ id: 5 }], total: 1 }, main, 5],
  ['without one nothing is stored', {}, { rows: [] }, main, 0],
  ['two bills are none', {}, { rows: [{ id: 5 }, { id: 6 }] }, main, '没能确认'],
  [
    'a list that counts more than it shows is none',
    {},
    { rows: [{ id: 5 }], total: 3 },
    main,
    '没能确认',
  ],
  ['another key is none', {}, { rows: [{ id: 5 }] }, { ...main, hashKey: 'KEY' }, '没能确认'],
  ['another shop is none', {}, { rows: [{ id: 5 }] }, { ...main, shopId: 8 }, '没能确认'],
  ['a shop without a number can’t be asked', { shopId: '7a' }, { rows: [] }, main, '缺少'],
  ['nor can a day that never was', { proDate: '2026-02-30' }, { rows: [] }, main, '缺少'],
])('%s', async (_case, change, found, details, outcome) => {
  const answer = (data: object) => async () => ({ code: 0, data }) as never;
  const asked = queryScanStorageSubmission(
    { ...sent, ...change },
    { findBills: answer(found), loadDetails: answer({ main: details }) },
  );
  // A text is part of the expected error message, a number the expected id in data.val. There 0
  // means that the bill is known not to be stored, which differs from the error for an unclear
  // answer.
  if (typeof outcome === 'string') await expect(asked).rejects.toThrow(outcome);
  else expect((await asked).data.val).toBe(outcome);
});

test.each([
  ['a bill’s own address', ' https://b.example/x?sn=1&epid=2&billid=3 ', true],
  ['an address of somebody else', 'https://c.example/x?sn=1&epid=2&billid=3', false],
  ['an address without a bill', 'https://b.example/x?sn=1', false],
  ['no text', 7, false],
])('a code on a photo opens a bill only where it names one: %s', (_case, code, isBill) => {
  expect(Boolean(resolveScanStorageQrParams(code, undefined, ['b.example']))).toBe(isBill);
});

test('a draft comes back with its maps and sets, in their order', () => {
  const draft = {
    map: observable.map([
      ['b', { rows: new Map([['x', 1]]) }],
      ['a', {}],
    ] as [string, object][]),
    set: new Set([[2, 1]]),
    odd: { __stashType: 'other' },
    none: undefined,
  };
  // The trip through JSON is what a kept draft goes through, and it drops the undefined field. The
  // object with its own __stashType must come back as it was, not be taken for a packed map or
  // set.
  const kept = JSON.parse(JSON.stringify(serializeScanStorageStashValue(draft)));
  expect(restoreScanStorageStashValue(kept)).toEqual({
    map: new Map([
      ['b', { rows: new Map([['x', 1]]) }],
      ['a', {}],
    ] as [string, object][]),
    set: new Set([[2, 1]]),
    odd: { __stashType: 'other' },
  });
});

interface Opening {
  pending?: boolean;
  draft?: boolean;
  order?: boolean;
  leavesAt?: string;
}

test.each<[string, Opening, string[]]>([
  ['a bill that was sent before ends it', { pending: true }, ['pending']],
  ['so does a draft', { draft: true }, ['pending', 'load', 'draft']],
  [
    'an order is loaded anew',
    { order: true },
    ['pending', 'load', 'draft', 'kind', 'load', 'check'],
  ],
  ['whoever leaves is asked nothing more', { leavesAt: 'load' }, ['pending', 'load']],
])('the bill opens step by step: %s', async (_case, given, steps) => {
  const { pending = false, draft = false, order = false, leavesAt = '' } = given;
  const done: string[] = [];
  const step = (name: string, answer?: unknown) =>
    vi.fn(async () => {
      done.push(name);
      return answer as never;
    });
  await runScanStorageEntryDecisionFlow({
    restorePendingSubmission: step('pending', pending),
    loadScanData: step('load'),
    takeBackScanStashIfNeeded: step('draft', draft),
    selectScanStorageBillType: step('kind'),
    isConvertToOrder: () => order,
    getProviderId: () => 1,
    handleStorageConflictPreCheck: step('check'),
    // Turns false once the step named by leavesAt was the last one done. With 'load', the list
    // ends at pending and load, and the draft step isn't called. The empty default equals no step
    // name, so the flow runs on.
    isActive: () => done.at(-1) !== leavesAt,
  });
  expect(done).toEqual(steps);
});

test('an album that changes while it is read shows no photo twice', () => {
  const photo = (id: string, uri: string) => ({ id, uri, width: 1, height: 1 });
  const index = createBatchPhotoPageIndex();
  const first = appendUniqueBatchPhotos([], [photo('1', 'a'), photo('2', 'b')], index);
  // Photo 3 repeats the address 'a' and photo 2 repeats an id, so neither is new. The same array
  // must then come back, not an equal copy.
  expect(appendUniqueBatchPhotos(first, [photo('3', 'a'), photo('2', 'c')], index)).toBe(first);
  expect(appendUniqueBatchPhotos(first, [photo('4', 'd')], index)).toHaveLength(3);
});
