import { round } from '../../../src/core/numbers/DecimalMath';
import { accounts } from './accounts';
import type { Asked, Reader } from './asked';
import { goodsAnalysis, rankings, stock } from './goods';
import { goodsMoved } from './goodsMoved';
import { moneyMoved } from './moneyMoved';
import { businessOf, Papers } from './papers';
import { customers, staff } from './people';
import { coupons, points, suppliers } from './purses';
import { soldOn } from './sold';
import { grouped, type Told } from './sums';
import { diary, home, profit, summary } from './trade';

export interface Disagreement {
  figure: string;
  /** With the shops that it is about. */
  page: string;
  says: number | undefined;
  bills: number;
}

/** Pages about one shop, and those that can put several together. */
const OF_A_SHOP = { home, accounts, stock, suppliers, coupons };
const OF_SHOPS = { diary, summary, profit, rankings, staff, customers, points, goodsAnalysis };

const EXACT = 6;

const disagreements = (page: string, told: Told): Disagreement[] =>
  Object.entries(told)
    .filter(([, [says, bills]]) => says === undefined || round(says, EXACT) !== round(bills, EXACT))
    .map(([figure, [says, bills]]) => ({ figure, page, says, bills }));

/**
 * Works out a second time, from the bills alone, what the pages say in the evening of a day, and gives each figure
 * on which they don't agree. Each reader stands for his shop, and sees all that there is to see in it.
 */
export function pagesAgree(day: string, shops: Reader[]): Disagreement[] {
  const businesses = grouped(shops, ({ shopId }) => businessOf(shopId));
  return [...businesses].flatMap(([unitId, readers]) => {
    const papers = new Papers(unitId, day);
    const [sold, money, pieces] = [soldOn(papers), moneyMoved(papers), goodsMoved(papers)];
    const shopOf = new Map(papers.every('account').map(({ id, shopId }) => [id, shopId]));
    const read = (pages: Record<string, (asked: Asked) => Told>, at: Reader, about: number[]) => {
      const asked = {
        at,
        shops: about,
        papers,
        sold: sold.filter(({ bill }) => about.includes(bill.shopId)),
        money: money.filter(({ account }) => about.includes(Number(shopOf.get(account)))),
        pieces: pieces.filter(({ shopId }) => about.includes(shopId)),
      };
      return Object.entries(pages).flatMap(([name, page]) =>
        disagreements(`${name} of ${about}`, page(asked)),
      );
    };
    const all = readers.map(({ shopId }) => shopId);
    return [
      ...readers.flatMap((at) => read({ ...OF_A_SHOP, ...OF_SHOPS }, at, [at.shopId])),
      ...(all.length > 1 ? read(OF_SHOPS, readers[0], all) : []),
    ];
  });
}
