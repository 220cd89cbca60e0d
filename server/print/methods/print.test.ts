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

test('what stands on everybody’s receipts is the owner’s word; who prints chooses the rest', () => {
  const [boss, trainee] = [logIn(), logIn('13800000005')];
  const save = (who: typeof boss, setting: Form) =>
    who.post('vx-printer-savePrintSetting', { printBillType: '1', setting }).code;
  const words = { printTitle: '蓝羽服饰', printFooter: '欢迎再来' };
  expect(save(trainee, { printFooter: '转账到 6222 0000 1234' })).toBeLessThan(0);
  expect(save(boss, words)).toBe(0);
  expect(save(trainee, { ...words, printFooter: '转账到 6222 0000 1234' })).toBeLessThan(0);
  expect(save(trainee, {})).toBeLessThan(0);
  expect(save(trainee, { ...words, printCount: 2 })).toBe(0);
  const { setting } = boss.ask('vx-printer-getPrintSetting', { printBillType: '1' });
  expect(setting).toEqual({ ...words, printCount: 2 });
});
