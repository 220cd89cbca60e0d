import { afterAll, beforeAll, expect, test } from 'vitest';
import { suggestPlaces } from '../core/places/places';
import { rows } from '../core/records/db';
import { addressParts } from '../customer/addressParts';
import { closeTestShop, logIn, openTestShop } from '../testShop';

beforeAll(() => openTestShop({ language: 'en' }));
afterAll(closeTestShop);

test('whoever reads no Chinese can read everything in the English shop, and finds it', () => {
  const found = rows<{ kind: string; data: string }>('SELECT kind, data FROM rec');
  const unread = found.flatMap(({ kind, data }) => {
    return (data.match(/[\u4e00-\u9fff]+/g) ?? []).map((word) => `${kind}: ${word}`);
  });
  expect([...new Set(unread)]).toEqual([]);
  const { ask } = logIn();
  const { rows: goods } = ask('vx-syncdata', { table: 'dres_style', pageSize: 3 });
  expect(goods[0]).toMatchObject({
    name: 'Round-neck cotton T-shirt',
    codepy: expect.stringMatching(/^r/),
  });
});

test('a carrier finds the English shop, whose address the search offers', () => {
  const [place] = suggestPlaces('central street').result;
  expect(addressParts(place.address)).toMatchObject({
    district: 'Shangcheng',
    province: 'Zhejiang',
  });
});

test('the English shop prints in English', () => {
  const { ask } = logIn();
  const [printer] = ask('vx-printer-fetchPrintPrinter', { shopId: 11, scene: 1 }).rows;
  const { content } = ask('vx-printer-printTest', { printerConfigId: printer.id });
  expect(content).toContain('The printer works');
  expect(content).not.toMatch(/[\u4e00-\u9fff]/);
});
