import { beforeAll, expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { openTestShop } from '../testShop';
import type { BillFullRecord } from './BillFullRecord';
import { copyBill, type Navigation } from './copyBill';

beforeAll(() => openTestShop());

const bill = {
  main: { id: 1, compId: 0 },
  acts: [{ actId: 404 }],
  details: [
    { id: 1, shopSpuFlag: 1 },
    { id: 2, shopSpuFlag: -1 },
  ],
} as unknown as BillFullRecord;

test('a sale with an ended activity and deleted goods is copied after two questions', async () => {
  const navigate = vi.fn();
  const navigation = { navigate } as unknown as Navigation;
  let answer = -1;
  const alert = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _text, buttons) => {
    buttons?.at(answer)?.onPress?.();
  });
  await copyBill(bill, navigation);
  expect(alert).toHaveBeenCalledTimes(2);
  const { data, type } = navigate.mock.lastCall?.[1] ?? {};
  expect(type).toBe('add');
  expect(data.details).toEqual([{ id: 1, shopSpuFlag: 1 }]);

  const line = { ...bill.details?.[0], timeLimitDiscountActId: 404, price: 100, realPrice: 80 };
  await copyBill({ ...bill, acts: [], details: [line] } as BillFullRecord, navigation);
  expect(alert).toHaveBeenCalledTimes(3);
  expect(navigate.mock.lastCall?.[1].data.details[0]).not.toHaveProperty('realPrice');

  answer = 0;
  await expect(copyBill(bill, navigation)).rejects.toThrow();
  expect(navigate).toHaveBeenCalledTimes(2);
  alert.mockRestore();
});
