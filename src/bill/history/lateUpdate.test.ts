import { beforeAll, expect, test, vi } from 'vitest';
import { BillType } from '../BillType';
import { openTestShop } from '../testShop';
import { BillHistoryStore } from './BillHistoryStore';

beforeAll(openTestShop);

type Answer = Awaited<ReturnType<BillHistoryStore['executeRequest']>>;

test('a late answer about an edited bill changes nothing that is newer', async () => {
  const answer = (ver: number, totalMoney: number) =>
    ({
      data: { rows: [{ id: 7, ver, totalMoney }], total: 1, sum: { totalMoney } },
    }) as unknown as Answer;
  const bills = new BillHistoryStore(BillType.SALE);
  const load = vi.spyOn(bills, 'executeRequest');
  const shown = () => [bills.rowsByKey.get('7')?.totalMoney, bills.sumInfo.totalMoney];
  load.mockResolvedValueOnce(answer(1, 100));
  await bills.reload();

  const late: ((value: Answer) => void)[] = [];
  const wait = () => new Promise<Answer>((resolve) => late.push(resolve));
  for (const newer of [() => bills.updateBill(7), () => bills.reload()]) {
    load.mockImplementationOnce(wait).mockImplementationOnce(wait);
    const first = bills.updateBill(7);
    load.mockResolvedValue(answer(3, 300));
    await newer();
    expect(shown()).toEqual([300, 300]);
    for (const settle of late.splice(0)) settle(answer(2, 200));
    await first;
    expect(shown()).toEqual([300, 300]);
  }
});
