import { beforeAll, expect, test, vi } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import type { BillFullRecord } from '../details/BillFullRecord';
import { BillCopyAsOptions, type CopyAsOption } from './BillCopyAsOptions';
import { copyBillAs } from './copyBillAs';

const { SALE_BILL, SALE_ORDER, PURCHASE_BILL, PURCHASE_ORDER, PURCHASE_RETURN, TRANSFERS_BILL } =
  BillCopyAsOptions;

beforeAll(() => {
  stores.commonStore = new CommonStore();
  stores.userStore = { isBoss: () => true } as typeof stores.userStore;
});

test.each<[CopyAsOption, number[]]>([
  [SALE_BILL, [5, -2, 1]],
  [SALE_ORDER, [5, 1]],
  [PURCHASE_BILL, [5, -2]],
  [PURCHASE_ORDER, [5]],
  [TRANSFERS_BILL, [5]],
])('copied as %s, a bill brings only the lines that one can have', async (option, nums) => {
  const navigate = vi.fn();
  const details = [{ num: 5 }, { num: -2 }, { num: 1, servFlag: 1 }];
  const bill = { main: {}, details } as unknown as BillFullRecord;
  await copyBillAs(option, bill, { navigate } as never);
  const { data } = navigate.mock.lastCall?.[1] ?? {};
  expect(data.details.map(({ num }: { num: number }) => num)).toEqual(nums);
});

test('what goes back to the supplier is worth what was paid for it, whatever it costs now', async () => {
  const navigate = vi.fn();
  const details = [
    { id: 1, num: 2, price: 60, realPrice: 54 },
    { id: 2, num: 5 },
    { id: 3, num: -1 },
  ];
  const copied = async (option: CopyAsOption, keepsParty = false) => {
    const bill = { main: {}, details } as never;
    await copyBillAs(option, bill, { navigate } as never, { keepsParty });
    return navigate.mock.lastCall?.[1];
  };
  const { billItem, returning } = await copied(PURCHASE_RETURN);
  expect(billItem.details.map(({ id }: { id: number }) => id)).toEqual([1, 2]);
  const [, { data }] = await returning.make(new Map([[1, 1]]));
  expect(data.details).toMatchObject([{ num: -1, price: 60, realPrice: 54 }]);
  expect((await copied(PURCHASE_BILL)).data.details[0]).not.toHaveProperty('price');
  // The same supplier sells them for the same again.
  const [again] = (await copied(PURCHASE_BILL, true)).data.details;
  expect(again).toMatchObject({ num: 2, price: 60, realPrice: 54 });
});

test('who chooses what goes back to the supplier is told what it is worth without what he had let off', async () => {
  const navigate = vi.fn();
  const details = [{ id: 1, num: 2, price: 60, realPrice: 60, money: 120 }];
  const bill = { main: { favorMoney: 12 }, details } as never;
  await copyBillAs(PURCHASE_RETURN, bill, { navigate } as never);
  const { billItem, returning } = navigate.mock.lastCall?.[1] ?? {};
  expect(billItem.details[0].moneyForReturn).toBe(108);
  const [, { data }] = await returning.make(new Map([[1, 1]]));
  expect(data.details[0].realPrice).toBe(54);
});

test.each([
  ['a single piece comes back at once', [{ id: 1, num: 1 }], 'SaleBillEditor'],
  [
    'so does the only one that is left',
    [
      { id: 1, num: 3, returnNum: 2 },
      { id: 2, num: 1, returnNum: 1 },
    ],
    'SaleBillEditor',
  ],
  ['of two pieces the cashier says which', [{ id: 1, num: 2 }], 'SalesBillRefundSomeScreen'],
])('exchange: %s', async (_case, details, page) => {
  const navigate = vi.fn();
  const bill = { main: { compId: 7 }, details } as unknown as BillFullRecord;
  await copyBillAs(BillCopyAsOptions.EXCHANGE, bill, { navigate } as never);
  const [name, params] = navigate.mock.lastCall ?? [];
  expect(name).toBe(page);
  if (page !== 'SaleBillEditor') return;
  expect(params.data.main.compId).toBe(7);
  expect(params.data.details).toMatchObject([{ num: -1, relBillDetId: 1 }]);
});
