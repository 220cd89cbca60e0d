/*
 * Sorts the styles that shops sold into three tags by how many pieces went lately. One query sums
 * up the sales per style, the list is ranked, and the percentages of the tag rule say where it is
 * cut.
 */
import { refuse, type Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { allStyles } from '../goods/styleFilter';
import { lastDays, SALES_DAYS, smartTagRule } from '../stock/replenishment';

const WEEK = 7;

interface Sold {
  id: number;
  money: number;
  discount: number;
  num: number;
  day7salesNum: number;
  day30salesNum: number;
}

/** What each style sold in these shops, ever and in the last days. */
const soldStyles = (shops: number[], { unitId }: Session) =>
  rows<Sold>(
    `SELECT tenantSpuId id, sum(money) money, sum(discount) discount, sum(num) num,
       sum(CASE WHEN proDate >= ? THEN num ELSE 0 END) day7salesNum,
       sum(CASE WHEN proDate >= ? THEN num ELSE 0 END) day30salesNum
     FROM soldLine WHERE unitId = ? AND shopId IN (SELECT value FROM json_each(?))
     GROUP BY tenantSpuId`,
    lastDays(WEEK).startDate,
    lastDays(SALES_DAYS).startDate,
    unitId,
    JSON.stringify(shops),
  );

type Tag = 'hot' | 'popular' | 'regular';

/** The goods of a tag: those that sold in the last days, the best first, cut where the next tag begins. */
export function taggedGoods(tag: unknown, shops: number[], session: Session): Sold[] {
  const { hotRate, popularRate } = smartTagRule(session);
  const styles = allStyles(session);
  const sold = soldStyles(shops, session)
    .filter(({ id, day30salesNum }) => {
      const style = styles.get(id);
      // Only styles with flag 1 that are no service are ranked, and the percentages are taken of
      // what remains here.
      return day30salesNum > 0 && style?.flag === 1 && !style.servFlag;
    })
    .sort((a, b) => b.day30salesNum - a.day30salesNum || a.id - b.id);
  // Rounds up, and both rates count from the top: with 7 styles and rates of 20 and 50 the cuts
  // are at 2 and 4, so hot has two styles, popular two and regular three.
  const upTo = (percent: number) => Math.ceil((sold.length * percent) / 100);
  const ends: Record<Tag, [number, number?]> = {
    hot: [0, upTo(hotRate)],
    popular: [upTo(hotRate), upTo(popularRate)],
    regular: [upTo(popularRate)],
  };
  const [from, to] = ends[tag as Tag] ?? refuse('没有这个标签');
  return sold.slice(from, to);
}
