/*
 * Recounts what staff sold and took in and what customers bought and paid in, and sets it beside
 * the rows and sum lines of the reports. Sales arrive already worked out in asked.sold, and money
 * paid in comes from moneyTaken; both are handled as bills with sums, grouped by person or
 * customer and added up by name. For staff, a setting decides whether each person on a bill gets a
 * part or the whole, while the sum lines count each bill once.
 */
import { divide, minus, plus, round, times } from '../../../src/core/numbers/DecimalMath';
import type { Bill } from '../../core/billKinds';
import { type Asked, report } from './asked';
import { ownersOf } from './goods';
import { moneyTaken } from './moneyTaken';
import { isPurchase } from './sold';
import { type Figures, grouped, shared, sumOf, type Told, told, toldByRow } from './sums';

const addUp = (all: readonly { sums: Figures }[], names: string[]): Figures =>
  Object.fromEntries(names.map((name) => [name, sumOf(all, ({ sums }) => sums[name])]));

interface Done {
  bill: Bill;
  sums: Figures;
}

/** What each of several people did: his part to the cent, or the whole of it. */
function partsOf(done: Done[], isWhole: boolean) {
  // The owners of a bill are ids joined by commas. Of a sum of 90, three people get 30 each, or 90
  // each if isWhole, and then the rows add up to more than the sum line.
  return done.flatMap(({ bill, sums }) => {
    const people = ownersOf(bill).split(',').map(Number);
    const names = Object.keys(sums);
    const shares = names.map((name) =>
      isWhole
        ? people.map(() => sums[name])
        : shared(
            sums[name],
            people.map(() => 1),
          ),
    );
    // The shares are listed by figure first and by person second, so they are turned round here.
    return people.map((person, place) => ({
      person,
      sums: Object.fromEntries(names.map((name, index) => [name, shares[index][place]])),
    }));
  });
}

/** What the staff sold and took in. */
export function staff(asked: Asked): Told {
  const { at, papers, sold } = asked;
  const isOn = (code: string) => papers.setting(code, at.shopId) === '1';
  const counts = (way: string) => isOn(`performance_inc_${way}`);
  const isWhole = isOn('seller_achieve_stat_full_bill');
  // Only '0' leaves gifts out, whereas the settings read through isOn need a '1' to count.
  const countsGifts = papers.setting('buy_sum_avg_inc_gift', at.shopId) !== '0';
  // With 100 sold, 30 of it from stored money, performance is 70 unless store_value_cost is on.
  // Points go the other way and are added when their setting is on. The figure counted serves only
  // the averages.
  const sales = sold.map(({ bill, money, num, gifts, stored, giftMoney, vouchers, points }) => ({
    bill,
    sums: {
      // Sales less what was paid in ways that don't count.
      performance: plus(
        money,
        counts('store_value_cost') ? 0 : -stored,
        counts('gift_pay') ? 0 : -giftMoney,
        counts('groupon_favor') ? 0 : -vouchers,
        counts('score_deduction') ? points : 0,
      ),
      totalMoney: money,
      totalNum: num,
      counted: countsGifts ? num : minus(num, gifts),
    },
  }));
  // People who always sell together share the sum, not each bill.
  const together = [...grouped(sales, ({ bill }) => ownersOf(bill)).values()].map((own) => ({
    bill: own[0].bill,
    sums: addUp(own, ['performance', 'totalMoney', 'totalNum']),
  }));
  const ranking = report(asked, 'fetchStatisticsStaffPerformanceData');
  // This goes through the single sales, because the groups in together no longer tell how many
  // bills there were.
  const averages = (person: number) => {
    const own = sales
      .map(({ bill, sums }) => ({
        sums,
        people: ownersOf(bill).split(',').map(Number),
        bill,
      }))
      .filter(({ people }) => people.includes(person));
    // Sales that aren't purchases still bring their money and pieces into the averages, but don't
    // add to the number of bills.
    const purchases = own.filter(({ bill }) => isPurchase(bill, papers));
    // A bill has so many parts that two, three, four or five people can share it.
    const partsOfBill = ({ people }: (typeof own)[number]) => (isWhole ? 60 : 60 / people.length);
    // Somebody alone on a sale of 90 and with one other on a sale of 60 has an average of (90 * 60
    // + 60 * 30) / (60 + 30) = 80. With isWhole it is 150 / 2 = 75.
    const bills = sumOf(purchases, partsOfBill);
    const average = (name: 'totalMoney' | 'counted') =>
      round(
        divide(
          sumOf(own, (one) => times(one.sums[name], partsOfBill(one))),
          bills,
        ),
        2,
      );
    return {
      billNum: purchases.length,
      avgMoney: average('totalMoney'),
      buySumAvg: average('counted'),
    };
  };
  const taken = moneyTaken(asked);
  // All entries of moneyTaken have the same names, so the first one is enough; when nothing was
  // taken in, there are no names to add up.
  const names = Object.keys(taken[0]?.sums ?? {});
  const recharges = report(asked, 'fetchRechargeRankingData');
  return {
    ...toldByRow(
      ranking.rows,
      'ownerId',
      partsOf(together, isWhole),
      ({ person }) => person,
      (own, person) => ({
        ...addUp(own, ['performance', 'totalMoney', 'totalNum']),
        ...averages(person),
      }),
    ),
    ...told(ranking.sum, addUp(sales, ['performance', 'totalMoney', 'totalNum'])),
    ...toldByRow(
      recharges.rows,
      'ownerId',
      partsOf(taken, isWhole),
      ({ person }) => person,
      (own) => addUp(own, names),
    ),
    ...told(recharges.sum, addUp(taken, names)),
  };
}

/** What customers bought and paid in. */
export function customers(asked: Asked): Told {
  const { sold, papers } = asked;
  const bought = (own: typeof sold) => {
    const totalMoney = sumOf(own, ({ money }) => money);
    const salesCount = own.filter(({ bill }) => isPurchase(bill, papers)).length;
    const sums = { salesCount, totalMoney, totalNum: sumOf(own, ({ num }) => num) };
    return { ...sums, avgTransValue: round(divide(totalMoney, salesCount), 2) };
  };
  const purchases = report(asked, 'fetchStatisticsCustomerAnalyseData');
  // The average is compared for each customer but not in the sum line, which is itself left out
  // when nothing was sold.
  const { avgTransValue: _average, ...sums } = bought(sold);
  // This report is compared under the name recharge, where that of the staff has rechargeMoney;
  // the other names stay.
  const taken = moneyTaken(asked).map(({ bill, sums: { rechargeMoney, ...others } }) => ({
    bill,
    sums: { recharge: rechargeMoney, ...others } as Figures,
  }));
  const names = Object.keys(taken[0]?.sums ?? {});
  const recharges = report(asked, 'fetchCustomerAnalyseDataWithRecharge');
  return {
    ...toldByRow(purchases.rows, 'compId', sold, ({ bill }) => bill.compId, bought),
    ...(sold.length > 0 && told(purchases.sum, sums)),
    ...toldByRow(
      recharges.rows,
      'compId',
      taken,
      ({ bill }) => bill.compId,
      (own) => addUp(own, names),
    ),
    ...told(recharges.sum, addUp(taken, names)),
  };
}
