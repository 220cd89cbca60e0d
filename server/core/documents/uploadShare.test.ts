import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { closeTestShop, openTestShop } from '../../testShop';
import { ownerOfShop } from '../people/session';
import { noteUpload } from './uploadShare';

beforeAll(() => openTestShop());
afterEach(() => {
  vi.useRealTimers();
});
afterAll(closeTestShop);

test('one business fills no disk with its films, and goes on tomorrow', () => {
  const upload = (unitId: number) => () => noteUpload(64e6, ownerOfShop({ unitId }));
  for (let film = 0; film < 31; film += 1) upload(1)();
  expect(upload(1)).toThrow('请明天再上传');
  expect(upload(2)).not.toThrow();
  vi.setSystemTime(Date.now() + 24 * 60 * 60_000);
  expect(upload(1)).not.toThrow();
});
