// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { stores } from '../../core/stores';
import { CheckBillCell } from './CheckBillCell';

beforeAll(() => {
  stores.goodPropsStore = { defUnit: '件' } as never;
});
afterEach(cleanup);

test.each([
  ['by himself', { createdBy: 1 }, null],
  ['by somebody else', { createdBy: 2 }, '何平录入'],
  ['on a server that doesn’t say by whom', {}, null],
])('a count that was entered %s', (_how, more, note) => {
  const names = { deliver: '李木子', createdBy: '何平' };
  const head = { id: 1, ver: 1, billNo: 'PC1', planId: 1, shopId: 1, rem: '', totalNum: 10 };
  const dates = { proDate: '2026-12-24', createdDate: '2026-12-24 10:00:00' };
  const bill = { ...head, ...dates, deliver: 1, vxCaption: names, ...more };
  render(<CheckBillCell bill={bill} onPress={() => undefined} />);
  expect(screen.queryByText(/录入/)?.textContent ?? null).toBe(note);
});
