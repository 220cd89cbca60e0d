import { round } from '../../../src/core/DecimalMath';
import { type Asked, accounts, diary, home, type Reader, type Told } from './pages';
import { businessOf, readPapers } from './papers';
import { grouped } from './sums';

export interface Disagreement {
  figure: string;
  /** With the shops that it is about. */
  page: string;
  says: number | undefined;
  bills: number;
}

/** Pages about one shop, and those that put several together. */
const OF_A_SHOP = { home, accounts };
const OF_SHOPS = { diary };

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
    const papers = readPapers(unitId, day);
    const all = readers.map(({ shopId }) => shopId);
    const ask = (pages: Record<string, (asked: Asked) => Told>, at: Reader, about: number[]) =>
      Object.entries(pages).flatMap(([name, page]) =>
        disagreements(`${name} of ${about}`, page({ at, shops: about, papers })),
      );
    return [
      ...readers.flatMap((at) => ask({ ...OF_A_SHOP, ...OF_SHOPS }, at, [at.shopId])),
      ...(readers.length > 1 ? ask(OF_SHOPS, readers[0], all) : []),
    ];
  });
}
