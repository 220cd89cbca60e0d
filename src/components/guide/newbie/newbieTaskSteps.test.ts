import { expect, test } from 'vitest';
import { isStepReady, NewbieTaskSteps, type TaskStepKey } from './newbieTaskSteps';

test.each<
  [
    string,
    'createSalesBill' | 'createSalesBackBill' | 'createPurBackBill',
    TaskStepKey,
    TaskStepKey[],
    boolean,
  ]
>([
  ['the first step waits for nothing', 'createSalesBill', 'createSalesBill', [], true],
  ['the second one for the first', 'createSalesBill', 'createSalesBillSelGoods', [], false],
  ['then it is its turn', 'createSalesBill', 'createSalesBillSelGoods', ['createSalesBill'], true],
  [
    'a step that may be left out holds up nobody',
    'createSalesBill',
    'createSalesBillPay',
    [],
    true,
  ],
  [
    'with a choice before it, none won’t do',
    'createPurBackBill',
    'createPurBackBillPay',
    [],
    false,
  ],
  [
    'one of them will',
    'createPurBackBill',
    'createPurBackBillPay',
    ['createPurBackBillToPay'],
    true,
  ],
  [
    'each return has its sale',
    'createSalesBackBill',
    'createSalesBackBillConfirmRefund',
    [],
    false,
  ],
])('%s', (_rule, task, key, done, expected) => {
  const steps = NewbieTaskSteps[task];
  const step = steps.find((one) => one.key === key);
  if (!step) throw new Error(key);
  expect(isStepReady(step, steps, (one) => done.includes(one))).toBe(expected);
});

test('a task ends with its last step, a purchase return with either of two', () => {
  const lastOf = (code: keyof typeof NewbieTaskSteps) =>
    NewbieTaskSteps[code].filter(({ isLast }) => isLast).map(({ key }) => key);
  expect(lastOf('createSalesBill')).toEqual(['createSalesBillPay']);
  expect(lastOf('createPurBackBill')).toEqual(['createPurBackBillPay', 'createPurBackBillPay2']);
  expect(lastOf('createSpu')).toEqual(['createSpuEditSave']);
});
