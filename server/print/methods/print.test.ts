import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SECOND_SHOP = '13800000004';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

const printers = ({ ask, record }: ReturnType<typeof logIn>) =>
  ask('vx-printer-fetchPrintPrinter', { clientDeviceNo: record.shopId }).rows as Form[];

test('nobody changes another shop’s printers, nor hides one from somebody else', () => {
  const boss = logIn();
  const [{ id }] = printers(boss);
  const { userId } = boss.record;
  const other = logIn(SECOND_SHOP);
  const own = { id, userId: other.record.userId, hide: true };
  const calls: [ReturnType<typeof logIn>, string, Form][] = [
    [other, 'vx-printer-savePrintPrinter', { id, code: 'YH1' }],
    [other, 'vx-printer-deletePrintPrinter', { id }],
    [other, 'vx-printer-hidePrintPrinter', own],
    [boss, 'vx-printer-hidePrintPrinter', own],
  ];
  for (const [who, method, form] of calls) expect(who.post(method, form).code).toBeLessThan(0);
  expect(printers(boss)[0]).toMatchObject({ id, code: 'YH20260001', hideUsers: [] });
  boss.ask('vx-printer-hidePrintPrinter', { id, userId: String(userId), hide: true });
  expect(printers(boss)[0].hideUsers).toEqual([userId]);
});
