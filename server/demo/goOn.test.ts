import { afterAll, expect, test, vi } from 'vitest';
import { closeDb, rows, value } from '../core/records/db';
import { dateText } from '../core/records/record';
import { resetUnit } from '../settings/resetUnit';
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
  expect(value('SELECT count(*) FROM sold WHERE unitId = 1 AND money = 0')).toBe(0);
  const running = logIn().ask('vx-act-list', { flag: 1 }).rows;
  expect(running.length).toBeGreaterThan(0);
});

test('whoever cleared it and sells his own goods finds nothing else there after his holidays', () => {
  openTestShop({ styles: 130, sales: 20 });
  resetUnit({ id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' }, []);
  const { ask } = logIn();
  const [{ tenantSpuId, colorId, sizeId }] = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const { val } = ask('vx-rofa-saveBill', {
    isPend: 0,
    payways: [],
    fin: { balance: 0 },
    main: { hashKey: 'own', compId: 0, totalMoney: 0, proDate: dateText() },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: 9, realPrice: 0, money: 0 }],
  });
  vi.setSystemTime(Date.now() + 10 * 24 * 60 * 60 * 1000);
  prepareShop();
  expect(value('SELECT count(*) FROM sold WHERE unitId = 1 AND bill <> ?', val)).toBe(0);
});

test('an English shop goes on in English, and so do its messages', () => {
  vi.useRealTimers();
  openTestShop({ styles: 130, sales: 20, language: 'en' });
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 5 * 24 * 60 * 60 * 1000 });
  prepareShop();
  const { ask } = logIn();
  const written = rows("SELECT data FROM rec WHERE kind <> 'message'");
  const read = ask('vx-rofa-message-findMsgList', { pageSize: 200 }, { language: 'en' });
  expect(read.rows.length).toBeGreaterThan(0);
  expect(JSON.stringify([written, read]).match(/[\u4e00-\u9fff]+/g)).toBeNull();
});
