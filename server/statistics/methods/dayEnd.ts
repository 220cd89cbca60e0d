/*
 * Builds the closing report of shops in three forms: the summed figures of a period, the same
 * figures as a PDF, and a list with one row for each shop and day. Each handler turns form and
 * session into a scope, which supplies the bound values of the queries. The summary takes ready
 * figures from the diary and adds what was received, paid and spent. The PDF calls that summary
 * and only lays it out, so a figure withheld there is missing on paper too. The list reads the day
 * tables by itself.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { savePdf } from '../../core/documents/files';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { seesOwnSalesOnly } from '../../core/people/limits';
import { allow, may, maySee } from '../../core/people/rights';
import type { Session } from '../../core/people/session';
import { shownMoney } from '../../core/places/shownMoney';
import { withCaptions } from '../../core/records/captions';
import { rows, value } from '../../core/records/db';
import { checkConditions } from '../../core/records/ranking';
import { count, dateText, find, roundMoney } from '../../core/records/record';
import {
  bound,
  boundDays,
  IN_SCOPE,
  SALES_IN_SCOPE,
  type Scope,
  scopeOf,
} from '../../core/records/reportScope';
import { listed, say, sayFigure } from '../../core/texts/say';
import { allStyles } from '../../goods/styleFilter';
import type { AskedDays } from '../askedReport';
import { diaryFigures, type Figures, type SectionFigures } from '../diaryFigures';
import { cashOf, operatingProfit } from '../operatingProfit';
import { soldWithoutCost } from '../soldWithoutCost';
import { performanceIn } from './staffFigures';

const { diary, inExp } = Features;

/** What customers paid in some days and shops. */
const RECEIVED_IN = `proDate BETWEEN ? AND ? AND shopId IN (SELECT value FROM json_each(?))
  AND kind IN ('sale', 'recharge', 'order', 'timesCard', 'svipBill')`;

interface Received {
  name: string;
  money: number;
}

/** What customers paid, by the account on which it came in; shops name theirs alike. */
function receivedIn(scope: Scope): Received[] {
  // Who sees only his own sales isn't told what the others brought.
  if (seesOwnSalesOnly(scope.session)) return [];
  // The unit comes first in the bound values, but its placeholder stands last in the query, so it
  // is split off and passed after the two days and the shops.
  const [unitId, ...days] = boundDays(scope);
  // Money is summed by account id first and by name afterwards: 120 in one shop's account and 80
  // in another's of the same name become one row of 200.
  const found = rows<Received>(
    `SELECT json_extract(account.data, '$.name') name, sum(received.money) money
     FROM rec account JOIN (SELECT accountId, sum(money) money FROM accountDay
       WHERE ${RECEIVED_IN} GROUP BY accountId) received ON account.id = received.accountId
     WHERE account.kind = 'account' AND account.unitId = ? GROUP BY name ORDER BY money DESC`,
    ...days,
    unitId,
  );
  return found.map(({ name, money }) => ({ name, money: roundMoney(money) }));
}

/** What suppliers got, with purchases, orders or by themselves. */
function paidToSuppliers(scope: Scope) {
  const [, ...days] = boundDays(scope);
  // Money going out is stored as negative, so the sum is negated: payments of -300 and a repayment
  // of 50 give 250. Without matching rows the sum is null and counts as 0.
  const paid = value(
    `SELECT -sum(money) FROM accountDay WHERE proDate BETWEEN ? AND ?
     AND shopId IN (SELECT value FROM json_each(?))
     AND kind IN ('purchase', 'purchaseOrder', 'supplierPayment')`,
    ...days,
  );
  return roundMoney(paid ?? 0);
}

/** Of how many styles more pieces were sold than came back; the index knows each one's lines. */
const soldStyles = (scope: Scope) =>
  value(
    `SELECT count(*) FROM json_each(?) style WHERE (
       SELECT sum(num) FROM soldLine INDEXED BY soldLine_by_style
       WHERE ${IN_SCOPE} AND tenantSpuId = style.value) > 0`,
    JSON.stringify([...allStyles(scope.session).keys()]),
    ...bound(scope),
  );

/** The business of some days by its sides; one that the person may not see is left out. */
function summary(form: AskedDays, session: Session) {
  // Conditions are checked before anything is read, so an unsuitable one ends in an error instead
  // of figures that silently ignore it.
  checkConditions(form);
  const scope = scopeOf(form, session);
  // Keyed by section name. A section that the diary doesn't deliver stays undefined here, and the
  // spreads below then add nothing for it.
  const sections: Partial<Record<SectionFigures['name'], Figures>> = Object.fromEntries(
    diaryFigures(scope, false).map(({ name, all }) => [name, all]),
  );
  // Profit and goods are taken out because they get further fields below; the remaining sections
  // go into the answer as they are.
  const { profit: earned, goods, ...others } = sections;
  const cost = value(`SELECT sum(cost) FROM soldDay WHERE ${SALES_IN_SCOPE}`, ...bound(scope)) ?? 0;
  // Undefined, not 0, for a person who may not see purchase prices: the paper skips undefined
  // figures but would print a zero.
  const costMoney = maySee(Generals.purprice, session) ? roundMoney(cost) : undefined;
  return {
    ...others,
    ...(earned && {
      profit: {
        profit: earned.profit,
        grossProfitMargin: earned.grossProfitMargin,
        costMoney,
        withoutCostNum: soldWithoutCost(scope),
        operatingProfit: operatingProfit(scope).profit,
      },
    }),
    ...(goods && { goods: { ...goods, soldStyleNum: soldStyles(scope) } }),
    ...(may(diary.staffPerformance, session) && {
      staff: { performance: performanceIn(scope) },
    }),
    cash: {
      accounts: receivedIn(scope),
      ...(maySee(Generals.purprice, session) && { supplierMoney: paidToSuppliers(scope) }),
      isOwnShop: scope.shops.every((id) => id === session.shopId),
      ...(may(inExp.inExp, session) && {
        inMoney: roundMoney(cashOf('income', scope)),
        outMoney: roundMoney(cashOf('expense', scope)),
      }),
    },
  };
}

/**
 * Order and wording of the printed lines. Section and field must match the keys of the summary,
 * except for margin, which is made for the paper alone. The ending of a field matters: a number is
 * printed as money unless its field ends in Num.
 */
const PAPER: [section: string, title: string, lines: [field: string, title: string][]][] = [
  [
    'sales',
    '销售',
    [
      ['salesMoney', '销售额'],
      ['salesNum', '销售数量'],
      ['billNum', '销售单数'],
      ['backMoney', '退换货额'],
    ],
  ],
  [
    'profit',
    '利润',
    [
      ['costMoney', '销售成本'],
      ['profit', '毛利润'],
      ['margin', '毛利率'],
      ['operatingProfit', '经营利润'],
    ],
  ],
  [
    'cust',
    '客户',
    [
      ['buyerNum', '记名消费客户'],
      ['addNum', '新增客户'],
      ['rechargeMoney', '充值金额'],
    ],
  ],
  ['staff', '员工', [['performance', '业绩合计']]],
  [
    'goods',
    '货品',
    [
      ['soldStyleNum', '动销款数'],
      ['stockNum', '库存数量'],
      ['purNum', '进货数量'],
      ['purMoney', '进货额'],
    ],
  ],
  [
    'cash',
    '资金',
    [
      ['supplierMoney', '已付供应商'],
      ['inMoney', '其他收入'],
      ['outMoney', '其他支出'],
    ],
  ],
];

/** The shops by their names, as long as they aren't all that there are. */
function placeOf(shops: number[], session: Session) {
  // One shop is always called by its name, even if it is the only one. Several count as the whole
  // only if they are as many as the shops with flag 1.
  const isWhole = shops.length > 1 && shops.length === count('shop', { flag: 1 }, session);
  return isWhole ? say('全部门店') : listed(shops.map((id) => find('shop', id, session)?.name));
}

/** The same on paper. */
const paper: HandlerOf<'vx-rofa-fetchPdfData'> = (form, session) => {
  const found = summary(form, session);
  const { period, shops } = scopeOf(form, session);
  const { profit = 0, grossProfitMargin = 0 } = found.profit ?? {};
  // A margin of 0 beside a profit that isn't 0 means that there is none to state: -290 with margin
  // 0 prints a dash, while 0 with margin 0 prints 0.00% and a margin of 0.6 prints 60.00%.
  const hasMargin = Boolean(grossProfitMargin) || !profit;
  const margin = hasMargin ? sayFigure(`${(grossProfitMargin * 100).toFixed(2)}%`) : '–';
  const figures: Record<string, Record<string, unknown> | undefined> = {
    ...found,
    ...(found.profit && { profit: { ...found.profit, margin } }),
  };
  // A section in which no figure is left yields no lines, so its title disappears with it.
  const lines = PAPER.flatMap(([section, title, own]) => {
    const shown = own.flatMap(([field, name]) => {
      const figure = figures[section]?.[field];
      if (figure === undefined) return [];
      const isMoney = typeof figure === 'number' && !field.endsWith('Num');
      return [{ title: say(name), figure: isMoney ? shownMoney(figure, session) : figure }];
    });
    const accounts = section === 'cash' ? found.cash.accounts : [];
    const received = accounts.map(({ name, money }) => ({
      title: say(`${name}收款（含充值和定金，减退款）`),
      figure: shownMoney(money, session),
    }));
    // Accounts come before the fixed lines, and the section's title stands on whichever line turns
    // out to be first, since any of them may be missing.
    const all = [...received, ...shown];
    return all.map((line, index) => ({ ...line, section: index ? '' : say(title) }));
  });
  // The set merges equal days, so a period of one day shows a single date and no range.
  const days = [...new Set([period.startDate, period.endDate])].join(say('至'));
  const table = {
    title: `经营汇总 ${placeOf(shops, session)} ${days}`,
    columns: [
      { field: 'section', title: '类别' },
      { field: 'title', title: '项目' },
      { field: 'figure', title: '数值', isFigure: true },
    ],
    rows: lines,
  };
  return { val: savePdf(table, session) };
};

interface DayEnd {
  proDate: string;
  shopId: number;
  billNum: number;
  salesNum: number;
  salesMoney: number;
  receiveMoney: number;
}

/** What each shop did on each day that is over; a day without business has no record. */
const dayEnds: HandlerOf<'vx-rofa-fetchDayEndList'> = (form, session) => {
  const scope = scopeOf(form, session);
  const [, ...days] = boundDays(scope);
  // Sales and payments are stacked with zeros in each other's columns and then summed by day and
  // shop, so a day on which only a recharge was paid still gets its row. A join would lose it. The
  // values must be bound in the order of the placeholders: scope, switch for payments, days and
  // shops, today.
  const found = rows<DayEnd>(
    `SELECT proDate, shopId, sum(bills) billNum, sum(num) salesNum, sum(money) salesMoney,
       sum(received) receiveMoney
     FROM (
       SELECT proDate, shopId, billNum bills, num, money, 0 received
       FROM soldDay WHERE ${SALES_IN_SCOPE}
       UNION ALL
       SELECT proDate, shopId, 0, 0, 0, money FROM accountDay WHERE ? AND ${RECEIVED_IN})
     WHERE proDate < ? GROUP BY proDate, shopId ORDER BY proDate DESC, shopId`,
    ...bound(scope),
    seesOwnSalesOnly(session) ? 0 : 1,
    ...days,
    dateText(),
  );
  // Bill and piece counts travel in the rest of the row, so one right hides them together with the
  // sales money; what was received stays.
  const seesSales = may(diary.sale, session);
  const list = found.map(({ proDate, shopId, salesMoney, receiveMoney, ...sales }) => ({
    id: `${proDate} ${shopId}`,
    proDate: `${proDate} 00:00:00`,
    shopId,
    ...(seesSales && { ...sales, salesMoney: roundMoney(salesMoney) }),
    receiveMoney: roundMoney(receiveMoney),
  }));
  return { rows: withCaptions(list, session), total: list.length };
};

export default {
  'vx-rofa-fetchDayEndSum': allow(diary.businessSum, summary),
  'vx-rofa-fetchPdfData': allow(diary.businessSum, paper),
  'vx-rofa-fetchDayEndList': allow(diary.businessSum, dayEnds),
} satisfies Handlers;
