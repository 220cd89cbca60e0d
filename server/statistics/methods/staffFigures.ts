import { round } from '../../../src/core/numbers/DecimalMath';
import { Features } from '../../../src/core/rights/Features';
import { countsWhole, partsOf } from '../../bill/sharedSale';
import { IS_PURCHASE } from '../../bill/sold';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { countsGifts, shopParam } from '../../core/params';
import { seesOwnSalesOnly } from '../../core/people/limits';
import { allow, anyOf, may } from '../../core/people/rights';
import type { Session } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { checkConditions, gather, perBill, ranked, rounded } from '../../core/records/ranking';
import { find, records, roundMoney } from '../../core/records/record';
import { bound, SALES_IN_SCOPE, type Scope, scopeOf } from '../../core/records/reportScope';
import { say } from '../../core/texts/say';
import { monthlyGoals, yearlyGoal } from '../../staff/goals';
import type { AskedDays, AskedRows } from '../askedReport';
import type { Figures } from '../diaryFigures';
import { moneyTaken } from '../moneyTaken';

const { staffPerformance } = Features.diary;

const isOn = (code: string, session: Session) => shopParam(code, session) === '1';

/** What sales came to, and what of it was paid otherwise than with money. */
interface Earned {
  money: number;
  storedPaid: number;
  giftPaid: number;
  grouponPaid: number;
  scoreMoney: number;
}

/** What of a sale counts as performance: the shop says which ways to pay do. */
function performanceOf(sums: Earned, session: Session) {
  const counts = (code: string) => isOn(`performance_inc_${code}`, session);
  return (
    sums.money -
    (counts('store_value_cost') ? 0 : sums.storedPaid) -
    (counts('gift_pay') ? 0 : sums.giftPaid) -
    (counts('groupon_favor') ? 0 : sums.grouponPaid) +
    (counts('score_deduction') ? sums.scoreMoney : 0)
  );
}

/** The people to whom a ranking is narrowed; all if none are named. */
export const ownersAsked = ({ ownerIds }: Fields<'ownerIds'>) =>
  String(ownerIds ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number);

/** Whether somebody gets more figures than his own. */
export const seesColleagues = (session: Session) =>
  may(staffPerformance, session) && !seesOwnSalesOnly(session);

/** Whose figures somebody gets: of all whom he asks for, or only his own. */
function shownTo(form: Fields<'ownerIds'>, session: Session) {
  const asked = ownersAsked(form);
  const seesAll = seesColleagues(session);
  return (id: number) =>
    (!asked.length || asked.includes(id)) && (seesAll || id === session.userId);
}

interface Shared {
  owners: number[];
  sums: Figures;
}

/**
 * Ranks people by what they did. The sums are those of everything that the people shown took part in:
 * what counts wholly for two of them is there once.
 */
function rankPeople(shared: Shared[], isWhole: boolean, isShown: (id: number) => boolean) {
  const parts = shared.map(({ owners, sums }) =>
    partsOf(owners, sums, isWhole).filter(({ id }) => isShown(id)),
  );
  const counted = parts.flatMap((own) => (isWhole ? own.slice(0, 1) : own));
  return {
    people: gather(parts.flat(), ({ id }) => id),
    sum: rounded(gather(counted, () => 0)[0] ?? {}),
  };
}

/** What somebody's bills come to on average. Parts in cents would be off where three share a few. */
function averageOf(id: number, shared: Shared[], isWhole: boolean, figure: string) {
  const own = shared.filter(({ owners }) => owners.includes(id));
  const sharers = new Set(own.map(({ owners }) => (isWhole ? 1 : owners.length)));
  // So much of each bill that everybody's part is a whole number of it.
  const whole = [...sharers].reduce((all, count) => all * count, 1);
  const part = (name: string) =>
    sum(own.map(({ owners, sums }) => sums[name] * (isWhole ? 1 : whole / owners.length)));
  return perBill(part(figure), part('billNum'));
}

const person = <Row extends { id: number }>(row: Row, session: Session) => {
  const shopId = find('hr_staff', row.id, session)?.shopId;
  const [shown] = withCaptions([{ ...row, ownerId: row.id, shopId }], session);
  return row.id ? shown : { ...shown, vxCaption: { ownerId: say('未指定店员') } };
};

/** What somebody was to sell in the month and the year in which the days begin, and how far he got. */
function goalsReached(userId: number, performance: number, day: string, session: Session) {
  const months = monthlyGoals(userId, Number(day.slice(0, 4)), session);
  const monthlyGoal = months[Number(day.slice(5, 7)) - 1] ?? 0;
  const yearly = yearlyGoal(months) ?? 0;
  const rate = (goal: number) => (goal ? round((performance / goal) * 100, 1) : 0);
  return {
    monthlyGoal,
    monthlyGoalAchieveRate: rate(monthlyGoal),
    yearlyGoal: yearly,
    yearlyGoalAchieveRate: rate(yearly),
  };
}

interface SoldByPeople extends Earned {
  ownerIds: string;
  num: number;
  giftNum: number;
}

/** On how many bills somebody bought something, by who sold it. */
const purchasesByStaff = (scope: Scope) =>
  new Map(
    rows<{ ownerIds: string; num: number }>(
      `SELECT ownerIds, count(*) num FROM sold WHERE ${IS_PURCHASE} AND ${SALES_IN_SCOPE}
       GROUP BY ownerIds`,
      ...bound(scope),
    ).map(({ ownerIds, num }) => [ownerIds, num]),
  );

/** What people sold in some days and shops, each of them and together. */
function soldByStaff(form: Fields<'ownerIds'>, session: Session, scope: Scope) {
  checkConditions(form, ['ownerIds']);
  const purchases = purchasesByStaff(scope);
  const shared = rows<SoldByPeople>(
    `SELECT ownerIds, sum(money) money, sum(num) num, sum(giftNum) giftNum,
       sum(storedPaid) storedPaid, sum(giftPaid) giftPaid, sum(grouponPaid) grouponPaid,
       sum(scoreMoney) scoreMoney FROM soldDay WHERE ${SALES_IN_SCOPE} GROUP BY ownerIds`,
    ...bound(scope),
  ).map(({ ownerIds, money, num, giftNum, ...paid }) => ({
    owners: ownerIds.split(',').map(Number),
    sums: {
      performance: performanceOf({ money, ...paid }, session),
      totalMoney: money,
      totalNum: num,
      // Averages can leave gifts out.
      countedNum: num - (countsGifts(session) ? 0 : giftNum),
      billNum: purchases.get(ownerIds) ?? 0,
    },
  }));
  const isWhole = countsWhole(session);
  return { shared, isWhole, ...rankPeople(shared, isWhole, shownTo(form, session)) };
}

/** Who is to sell something in the month, and hasn't yet, has his place in the ranking, too. */
function withGoals({ period, shops, session }: Scope) {
  const [year, month] = period.startDate.split('-').map(Number);
  return records('achieveGoal', { year }, session)
    .filter(({ months }) => Number(months[month - 1]) > 0)
    .map(({ userId }) => find('hr_staff', userId, session))
    .filter((one) => one?.flag === 1 && shops.includes(one.shopId))
    .flatMap((one) => one?.id ?? []);
}

/** What counts as performance of all the people together. */
export const performanceIn = (scope: Scope): number =>
  soldByStaff({}, scope.session, scope).sum.performance ?? 0;

/** What the people sold in the days and shops of the form, or of another scope. */
export function salesByStaff(
  form: AskedDays & AskedRows & Fields<'ownerIds'>,
  session: Session,
  scope = scopeOf(form, session),
) {
  const { shared, isWhole, people, sum: whole } = soldByStaff(form, session, scope);
  const hasGoals = isOn('rofa_enable_achieve_goal', session);
  const { period } = scope;
  const isShown = shownTo(form, session);
  const others = (hasGoals ? withGoals(scope) : []).filter(
    (id) => isShown(id) && !people.some((one) => Number(one.id) === id),
  );
  const nothing = { performance: 0, totalMoney: 0, totalNum: 0, billNum: 0 };
  const ranking = [...people, ...others.map((id): Figures => ({ id, ...nothing }))];
  const all = ranking.map(({ id, ...sums }) => ({
    id: Number(id),
    performance: roundMoney(sums.performance),
    totalMoney: roundMoney(sums.totalMoney),
    totalNum: roundMoney(sums.totalNum),
    billNum: roundMoney(sums.billNum),
    avgMoney: averageOf(id, shared, isWhole, 'totalMoney'),
    buySumAvg: averageOf(id, shared, isWhole, 'countedNum'),
    ...(hasGoals && goalsReached(Number(id), sums.performance, period.startDate, session)),
  }));
  const { rows: shown, total } = ranked(all, form, 'performance desc');
  const { performance = 0, totalMoney = 0, totalNum = 0 } = whole;
  return {
    rows: shown.map((row) => person(row, session)),
    total,
    sum: { performance, totalMoney, totalNum },
  };
}

const rechargesByStaff: HandlerOf<'vx-rofa-fetchRechargeRankingData', 'ownerIds'> = (
  form,
  session,
) => {
  checkConditions(form, ['ownerIds']);
  const shared = moneyTaken(form, session).map(({ bill, ...sums }) => ({
    owners: String(bill.ownerIds || bill.ownerId || 0)
      .split(',')
      .map(Number),
    sums,
  }));
  const isWhole = countsWhole(session);
  const { people, sum: whole } = rankPeople(shared, isWhole, shownTo(form, session));
  const all = people.map(rounded);
  const { rows: shown, total } = ranked(all, form, 'rechargeMoney desc');
  const { rechargeMoney = 0, giftsMoney = 0, receiveMoney = 0, recFavorMoney = 0 } = whole;
  const { cardRechargeMoney = 0, cashBackMoney = 0 } = whole;
  return {
    rows: shown.map((row) => person(row, session)),
    total,
    sum: {
      rechargeMoney,
      giftsMoney,
      cashBackMoney,
      receiveMoney,
      recFavorMoney,
      cardRechargeMoney,
    },
  };
};

/** Whoever sells may read what he sold himself. */
const sellers = anyOf([staffPerformance, Features.sale.add]);

export default {
  'vx-rofa-fetchStatisticsStaffPerformanceData': allow(sellers, salesByStaff),
  'vx-rofa-fetchRechargeRankingData': allow(sellers, rechargesByStaff),
} satisfies Handlers;
