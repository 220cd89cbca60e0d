import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { mayRead } from '../../bill/billList';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow, everybody, may, maySee } from '../../core/people/rights';
import type { Session } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { rows, value } from '../../core/records/db';
import {
  count,
  dateText,
  daysAgo,
  find,
  insert,
  records,
  roundMoney,
  update,
} from '../../core/records/record';
import {
  bound,
  boundDays,
  dayOf,
  IN_SCOPE,
  reportShops,
  SALES_IN_SCOPE,
  type Scope,
} from '../../core/records/reportScope';
import { say } from '../../core/texts/say';
import { partyOptions } from '../../customer/parties';
import { allStyles } from '../../goods/styleFilter';
import { birthdaysBetween } from '../../points/birthdays';
import { newCustomersOf, stockAt } from '../diaryFigures';
import { unpaidSales } from './todo';

type AskedFigures = Fields<'startDate' | 'endDate' | 'shopId'>;

/** The days and shops that the figures are about: the own shop, or those that the form names. */
function scopeAsked(form: AskedFigures, session: Session): Scope {
  const startDate = dayOf(form.startDate);
  const period = { startDate, endDate: dayOf(form.endDate || startDate) };
  const asked = Math.max(0, Number(form.shopId ?? session.shopId) || 0);
  const shops = asked === session.shopId ? [asked] : reportShops({ shopIds: asked || '' }, session);
  return { period, shops, session };
}

const BILLS = `FROM rec INDEXED BY rec_heads WHERE kind = ? AND flag = 1 AND unitId = ?
  AND json_extract(data, '$.proDate') BETWEEN ? AND ?
  AND shopId IN (SELECT value FROM json_each(?))`;

const MAX_BIRTH_DAYS = 7;

/** Customers whose birthday is today or in the next days. */
function nearBirthdays(session: Session) {
  const last = daysAgo(-MAX_BIRTH_DAYS);
  const near = birthdaysBetween(dateText(), last, session).map(({ id }) => id);
  return near.length ? countCustomers({ ids: near.join() }, session) : 0;
}

/** As many as the list of customers has: where each shop has its own, those of others don't count. */
const countCustomers = (asked: { ids?: string }, session: Session) =>
  count('sc_user_cust', { flag: 1, ...asked }, session, partyOptions('sc_user_cust'));

/** What was sold of each class of goods, the best one first. */
function soldByClass(scope: Scope) {
  const { session } = scope;
  const styles = allStyles(session);
  const classes = new Map<number, { classId: number; salesNum: number; salesMoney: number }>();
  for (const { tenantSpuId, num, money } of rows<Record<string, number>>(
    `SELECT tenantSpuId, num, money FROM soldLine WHERE ${IN_SCOPE}`,
    ...bound(scope),
  )) {
    const style = styles.get(tenantSpuId);
    if (!style) continue;
    const classId = Number(style.classId) || 0;
    const sums = classes.get(classId) ?? { classId, salesNum: 0, salesMoney: 0 };
    sums.salesNum += num;
    sums.salesMoney += money;
    classes.set(classId, sums);
  }
  return [...classes.values()]
    .map(({ classId, salesNum, salesMoney }) => ({
      classId,
      name: find('dres_style_class', classId, session)?.name ?? say('无类别'),
      salesNum: roundMoney(salesNum),
      salesMoney: Math.round(salesMoney * 100) / 100,
    }))
    .filter(({ salesMoney }) => salesMoney > 0)
    .sort((a, b) => b.salesMoney - a.salesMoney);
}

interface Sales {
  salesBillNum: number;
  maxSalesNum: number;
  maxSalesMoney: number;
  salesNum: number;
  salesMoney: number;
}

/** What the home screen covers up for lack of a right isn't in the answer either. */
const NO_SALES_MONEY = { salesMoney: 0, maxSalesMoney: 0, totalMoney: 0 };
const NO_SALES = { salesBillNum: 0, maxSalesNum: 0, salesNum: 0 };
const NO_PURCHASES = { purBillNum: 0, purNum: 0, purMoney: 0 };

/** The figures of the home screen for some days, worked out from the bills. */
export function figuresOfHome(form: AskedFigures, session: Session) {
  const scope = scopeAsked(form, session);
  const [sales] = rows<Sales>(
    `SELECT count(*) salesBillNum, ifnull(max(0, max(num)), 0) maxSalesNum,
       ifnull(max(0, max(money)), 0) maxSalesMoney, ifnull(sum(num), 0) salesNum,
       ifnull(round(sum(money), 2), 0) salesMoney FROM sold WHERE ${SALES_IN_SCOPE}`,
    ...bound(scope),
  );
  const [bought] = rows<typeof NO_PURCHASES>(
    `SELECT count(*) purBillNum, ifnull(sum(json_extract(data, '$.totalNum')), 0) purNum,
       ifnull(round(sum(json_extract(data, '$.totalMoney')), 2), 0) purMoney ${BILLS}`,
    'purchase',
    ...boundDays(scope),
  );
  const stock = [...stockAt(scope).values()];
  const [, ...days] = boundDays(scope);
  const change = value(
    `SELECT sum(num) FROM stockMoveByDay
     WHERE proDate BETWEEN ? AND ? AND shopId IN (SELECT value FROM json_each(?))`,
    ...days,
  );
  const added = [...newCustomersOf(scope).values()];
  const seesSales = may(Features.homePage.saleSum, session);
  const readsSales = mayRead('sale', session) || may(Features.diary.sale, session);
  return {
    salesDiary: {
      ...sales,
      totalMoney: sales.salesMoney,
      ...(!seesSales && NO_SALES_MONEY),
      ...(!readsSales && NO_SALES),
    },
    clssDiarys: seesSales ? soldByClass(scope) : [],
    userCustSumDiary: {
      addNum: sum(added.map(({ addNum }) => addNum)),
      sumNum: countCustomers({}, session),
      recentBirthNum: nearBirthdays(session),
    },
    invDiary: {
      stockNum: sum(stock.map(({ stockNum }) => stockNum)),
      stockMoney: maySee(Generals.purprice, session)
        ? roundMoney(sum(stock.map(({ stockMoney }) => stockMoney)))
        : 0,
      addNum: change ?? 0,
      ...(may(Features.homePage.purchaseSum, session) ? bought : NO_PURCHASES),
      ...(!maySee(Generals.purprice, session) && { purMoney: 0 }),
    },
  };
}

const ownShortcuts = (session: Session) =>
  records('shortcut', { userId: session.userId }, session)[0];

/** What a new member of staff finds on the home screen, until it chooses itself. */
const FIRST_SHORTCUTS = [1, 2, 7, 15, 3, 4, 8];

export default {
  'vx-rofa-index-diary': (form, session) => ({
    ...figuresOfHome(form, session),
    unpaidSales: unpaidSales(session),
    // The clock of this computer is behind, or it was ahead.
    soldAhead: value(
      'SELECT max(proDate) FROM soldDay WHERE unitId = ? AND shopId = ? AND proDate > ?',
      session.unitId,
      session.shopId,
      dateText(),
    ),
  }),

  'vx-config-func-shortcut-findByOwnerShortcuts': (_form, session) => ({
    rows: (ownShortcuts(session)?.ids ?? FIRST_SHORTCUTS).map((id: number, index: number) => ({
      shortcutId: id,
      showOrder: index + 1,
    })),
  }),
  'vx-config-func-shortcut-updateOwnerShortcut': allow(everybody, ({ shortcutIds }, session) => {
    const ids = String(shortcutIds ?? '')
      .split(',')
      .filter(Boolean)
      .map(Number);
    const known = ownShortcuts(session);
    if (known) update('shortcut', known.id, { ids }, session);
    else insert('shortcut', { userId: session.userId, ids }, session);
    return { val: ids.length };
  }),
} satisfies Handlers;
