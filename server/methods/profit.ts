/*
 * Works out the profit on sold goods, as one total for a period or as rankings by style, shop,
 * supplier, brand, bill, customer or seller. Each ranking is built from two functions: one gives
 * raw sums per id, the other describes an id for the screen. In between, profit is computed for
 * every group, since the order may depend on it, and only the page shown gets descriptions and
 * captions. The scope of the form and session limits the sums in each query through the same
 * condition.
 */
import { Features } from '../../src/core/Features';
import { type General, Generals } from '../../src/core/Generals';
import { withCaptions } from '../captions';
import { row, rows } from '../db';
import { profitOf } from '../diaryFigures';
import { checkConditions, conditionsIn, gather, ranked } from '../ranking';
import { find, get, roundMoney } from '../record';
import { bound, IN_SCOPE, scopeOf } from '../reportScope';
import { allow, maySee } from '../rights';
import { type Form, type Handler, refuse, type Session } from '../session';
import { spread } from '../sold';
import { allStyles, propertyFilter } from '../styleFilter';

/**
 * One group before rounding, where id is whatever the query grouped by. Rounding waits until the
 * ranking, except for shares of sellers.
 */
interface Sums {
  id: number;
  money: number;
  cost: number;
  num: number;
  discount: number;
}

const SUMS = 'sum(money) money, sum(cost) cost, sum(num) num, sum(discount) discount';

const byStyle = (form: Form, session: Session) =>
  rows<Sums & Form>(
    `SELECT tenantSpuId id, ${SUMS} FROM soldLine WHERE ${IN_SCOPE} GROUP BY tenantSpuId`,
    ...bound(scopeOf(form, session)),
  );

/**
 * The column goes into the SQL text itself, which can't be bound as a value. The union type limits
 * it to fixed names, so it must not be widened to a plain string.
 */
const byColumn = (column: 'shopId' | 'compId' | 'bill') => (form: Form, session: Session) =>
  rows<Sums & Form>(
    `SELECT ${column} id, ${SUMS} FROM sold WHERE ${IN_SCOPE} GROUP BY ${column}`,
    ...bound(scopeOf(form, session)),
  );

const byProperty = (field: 'suppId' | 'brandId') => (form: Form, session: Session) => {
  const styles = allStyles(session);
  // Style sums are gathered once more by the style's supplier or brand. A style that isn't found
  // or has none falls under 0, the id that NOBODY has names for.
  return gather(byStyle(form, session), ({ id }) => Number(styles.get(id)?.[field]) || 0);
};

/** What several people sold together is shared, so that all of them come to what was sold. */
function bySeller(form: Form, session: Session) {
  const shared = rows<Omit<Sums, 'id'> & { ownerIds: string }>(
    `SELECT ownerIds, ${SUMS} FROM sold WHERE ${IN_SCOPE} GROUP BY ownerIds`,
    ...bound(scopeOf(form, session)),
  ).flatMap(({ ownerIds, money, cost, num, discount }) => {
    const owners = ownerIds.split(',').map(Number);
    // Each of the four sums is split with equal weights: 100 sold by "3,5" gives 50 to each.
    // Splitting them separately keeps every one adding up to its own whole.
    const parts = [money, cost, num, discount].map((whole) =>
      spread(
        roundMoney(whole),
        owners.map(() => 1),
      ),
    );
    return owners.map((id, index) => {
      const [ownMoney, ownCost, ownNum, ownDiscount] = parts.map((part) => part[index]);
      return { id, money: ownMoney, cost: ownCost, num: ownNum, discount: ownDiscount };
    });
  });
  // A seller can occur in several groups, alone as "3" and together as "3,5", so the shares are
  // brought together by id.
  return gather(shared, ({ id }) => id);
}

/** Names for what has none. */
const NOBODY: Record<string, string> = {
  compId: '散客',
  suppId: '无供应商',
  brandId: '无品牌',
  ownerId: '未指定店员',
};

const named = (row: Form, session: Session) => {
  // Only a field that is exactly 0 gets such a name; a ranking whose rows lack the field isn't
  // touched. These names are spread last and so win over captions found before.
  const missing = Object.entries(NOBODY).filter(([field]) => row[field] === 0);
  const [shown] = withCaptions([row], session);
  return { ...shown, vxCaption: { ...shown.vxCaption, ...Object.fromEntries(missing) } };
};

/** A ranking of whatever the sums are grouped by; only the shown page is described. */
const ranking =
  (
    sums: (form: Form, session: Session) => Form[],
    describe: (id: number, session: Session) => Form,
    numName = 'num',
  ): Handler =>
  (form, session) => {
    // All groups are computed, not just a page, because sorting by profit needs each one's figure.
    // The number goes out under numName, as the goods ranking calls it salesNum.
    const all = sums(form, session).map(({ id, money, cost, num, discount }) => ({
      id: Number(id),
      ...profitOf(money, cost),
      costMoney: roundMoney(cost),
      money: roundMoney(money),
      [numName]: roundMoney(num),
      totalFavorMoney: roundMoney(discount),
    }));
    const { rows: shown, total } = ranked(all, form, 'profit desc');
    return {
      rows: shown.map((sum) => named({ ...sum, ...describe(sum.id, session) }, session)),
      total,
    };
  };

/**
 * Checks the form's conditions before the handler runs. The goods ranking is registered without
 * it, since goodsSums applies the conditions itself.
 */
const only =
  (handler: Handler): Handler =>
  (form, session) => {
    checkConditions(form);
    return handler(form, session);
  };

function goodsSums(form: Form, session: Session) {
  const asked = conditionsIn(form);
  const all = byStyle(form, session);
  // Without conditions everything stays, including sums whose style isn't found. With conditions
  // those drop out, as there is no style to test.
  if (!Object.keys(asked).length) return all;
  const styles = allStyles(session);
  const isAsked = propertyFilter(asked, session);
  return all.filter(({ id }) => {
    const style = styles.get(id);
    return style && isAsked(style);
  });
}

function describeGoods(id: number, session: Session): Form {
  const style = allStyles(session).get(id);
  // Sums without a known style are shown as other fees, with the id 0 in place of their own.
  if (!style) return { tenantSpuId: 0, dresName: '其他费用', dresCode: '', servFlag: 1 };
  // Passes on price fields with a single digit: stdprice1 fits, stdprice10 doesn't.
  const prices = Object.entries(style).filter(([name]) => /^stdprice\d$/.test(name));
  return {
    ...Object.fromEntries(prices),
    tenantSpuId: id,
    dresName: style.name,
    dresCode: style.code,
    fileId: style.docId,
    servFlag: style.servFlag ?? 0,
    shopSpuFlag: style.flag >= 0 ? 1 : -1,
  };
}

function describeBill(id: number, session: Session): Form {
  const { billNo, compId, shopId } = get('sale', id, session);
  // The line with the lowest place lends the bill its style; a bill without lines leaves
  // tenantSpuId undefined.
  const first = row<{ tenantSpuId: number }>(
    'SELECT tenantSpuId FROM soldLine WHERE bill = ? ORDER BY place',
    id,
  );
  return { billId: id, billNo, compId, shopId, tenantSpuId: first?.tenantSpuId };
}

/** A ranking of what not everybody who sees profit may see. */
const seenWith =
  (general: General, refusal: string, handler: Handler): Handler =>
  (form, session) =>
    maySee(general, session) ? handler(form, session) : refuse(refusal);

/** What the sales of some days came to, what led there and what they brought. */
const profitSum: Handler = (form, session) => {
  const found = row<Form>(
    `SELECT sum(money) money, sum(cost) costMoney, sum(favorMoney) faverMoney,
       sum(scoreMoney) scoreDedu, sum(actMoney) actMoney, sum(coupMoney) coupMoney,
       sum(giftPaid) giftPayMoney FROM sold WHERE ${IN_SCOPE}`,
    ...bound(scopeOf(form, session)),
  );
  // Sums over no rows are null and become 0 here, before profitOf calculates with them. Rounding
  // first also lets the test of giftPayMoney against 0 ignore tiny remainders.
  const sums = Object.fromEntries(
    Object.entries(found ?? {}).map(([name, number]) => [name, roundMoney(number ?? 0)]),
  );
  return {
    ...sums,
    ...profitOf(sums.money, sums.costMoney),
    showGiftPay: sums.giftPayMoney !== 0,
  };
};

/**
 * Uses find with a fallback because id 0, the unnamed seller, may come in too; the shop is then
 * undefined and the row still shows.
 */
const seller = (ownerId: number, session: Session) => ({
  ownerId,
  shopId: find('hr_staff', ownerId, session)?.shopId,
});

const { profit } = Features.diary;

/**
 * The wrappers run from the outside in: first the right to see profit, then the extra right for
 * suppliers or customers, then the check of conditions, and the queries last.
 */
export default {
  'vx-rofa-diary-findProfitSum': allow(profit, only(profitSum)),
  'vx-rofa-fetchProfitBySku': allow(profit, ranking(goodsSums, describeGoods, 'salesNum')),
  'vx-rofa-fetchShopProfitData': allow(
    profit,
    only(ranking(byColumn('shopId'), (shopId) => ({ shopId }))),
  ),
  'vx-rofa-fetchProfitBySupp': allow(
    profit,
    seenWith(
      Generals.provider,
      '您没有查看供应商的权限',
      only(ranking(byProperty('suppId'), (suppId) => ({ suppId }))),
    ),
  ),
  'vx-rofa-fetchProfitByBrand': allow(
    profit,
    only(ranking(byProperty('brandId'), (brandId) => ({ brandId }))),
  ),
  'vx-rofa-fetchProfitByBill': allow(profit, only(ranking(byColumn('bill'), describeBill))),
  'vx-rofa-fetchProfitByCust': allow(
    profit,
    seenWith(
      Generals.custProfit,
      '您没有查看客户利润的权限',
      only(ranking(byColumn('compId'), (compId) => ({ compId }))),
    ),
  ),
  'vx-rofa-fetchProfitBySeller': allow(profit, only(ranking(bySeller, seller))),
} satisfies Record<string, Handler>;
