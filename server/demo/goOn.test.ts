import { afterAll, expect, test, vi } from 'vitest';
import { closeDb, value } from '../core/db';
import { dateText } from '../core/record';
import { logIn, openTestShop } from '../testShop';
import { prepareShop } from './seed';

afterAll(() => {
  vi.useRealTimers();
  closeDb();
});

test('a shop that nobody opened for a month has sold every day, and has offers', () => {
  openTestShop({ styles: 130, sales: 20 });
  const soldOn = (day: string) => value('SELECT count(*) FROM sold WHERE proDate = ?', day) ?? 0;
  prepareShop();
  const before = value('SELECT count(*) FROM sold');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 35 * 24 * 60 * 60 * 1000 });
  prepareShop();
  expect(soldOn(dateText())).toBeGreaterThan(5);
  expect(soldOn(dateText(new Date(Date.now() - 10 * 24 * 60 * 60 * 1000)))).toBeGreaterThan(20);
  expect(value('SELECT count(*) FROM sold')).toBeGreaterThan(Number(before) + 600);
  const running = logIn().ask('vx-act-list', { flag: 1 }).rows;
  expect(running.length).toBeGreaterThan(0);
});
