import { encode } from 'jpeg-js';
import { expect, test } from 'vitest';
import { doLongWork } from '../core/background/longWork';
import { takePicture } from '../core/documents/pictures';
import type { Session } from '../core/people/session';
import { run } from '../core/records/db';
import { update } from '../core/records/record';
import { logIn, openTestShop } from '../testShop';

function photo(...color: number[]) {
  const size = { width: 16, height: 16 };
  const data = Buffer.from(Array.from({ length: 256 }, () => [...color, 255]).flat());
  return takePicture('image/jpeg', encode({ ...size, data }, 90).data);
}

test('goods that the shop photographed itself are found by their colour', async () => {
  openTestShop();
  const boss = logIn();
  const [{ id }] = boss.ask('vx-dres-spu-list', { pageSize: 1 }).rows;
  const docId = `${await photo(10, 240, 30)},other`;
  update('dres_style', id, { docId }, boss.record as Session);
  const found = (docId: string) => boss.ask('vx-dres-findSpuByImage', { docId }).rows;
  expect(found(await photo(0, 250, 20))[0]).toEqual({ tenantSpuId: id });
  expect(found(await photo(240, 10, 240))).not.toContainEqual({ tenantSpuId: id });
  expect(await takePicture('image/jpeg', Buffer.from('broken'))).toMatch(/^[0-9a-f-]{36}$/);
});

test('goods with photos from before these named their colour are found soon after the first search', async () => {
  openTestShop();
  const boss = logIn();
  const goods = boss.ask('vx-dres-spu-list', { pageSize: 3 }).rows;
  for (const [index, { id }] of goods.entries()) {
    const docId = await photo(10, 240, 30 + index);
    const former = docId.slice(0, docId.lastIndexOf('-'));
    run('UPDATE file SET id = ? WHERE id = ?', former, docId);
    update('dres_style', id, { docId: former }, boss.record as Session);
  }
  const docId = await photo(0, 250, 20);
  const find = () => boss.ask('vx-dres-findSpuByImage', { docId }).rows;
  expect(find()).toHaveLength(0);
  await doLongWork();
  expect(find()).toHaveLength(3);
});
