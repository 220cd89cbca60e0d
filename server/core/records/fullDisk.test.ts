import fs from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { copyDemoShop } from '../../demo/demoShop';
import { logIn } from '../../testShop';
import { closeDb, openDb } from './db';

const folder = fs.mkdtempSync(join(tmpdir(), 'quillo-full-'));

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  closeDb();
  fs.rmSync(folder, { recursive: true });
});

test('a full disk says what to do, and the shop goes on when there is room again', () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const file = copyDemoShop(folder, { styles: 12, customers: 5, sales: 0 });
  openDb(file);
  const boss = logIn();
  const save = () =>
    boss.post('vx-mdm-saveCustomer', { userCust: { userName: '新客', mobile: '13712345678' } });
  const full = vi.spyOn(fs, 'writeSync').mockImplementation(() => {
    throw new Error('ENOSPC');
  });
  expect(save()).toMatchObject({ code: -500, msg: expect.stringContaining('磁盘空间') });
  full.mockRestore();
  expect(save().code).toBe(0);

  // The claim on the file can't be written either.
  fs.rmSync(`${file}.pid`);
  fs.mkdirSync(`${file}.pid`);
  vi.advanceTimersByTime(60_000);
  fs.rmdirSync(`${file}.pid`);
});
