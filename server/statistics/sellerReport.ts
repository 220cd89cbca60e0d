import { countsWhole, partFor } from '../bill/sharedSale';
import { param } from '../core/params';
import { rolesHeldBy } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { gather } from '../core/records/ranking';
import { get, records, roundMoney } from '../core/records/record';
import { dayOf, reportShops, type Scope } from '../core/records/reportScope';
import { eveningReport } from './eveningReport';
import { salesByStaff } from './methods/staffFigures';

const NOTHING = { performance: 0, totalNum: 0, billNum: 0, avgMoney: 0 };

/** People of several shops can share a sale: each reads all of his part, wherever he may log in. */
const allShops = (session: Session) => records('shop', { flag: 1 }, session).map(({ id }) => id);

const figuresOfStaff = (scope: Scope, ownerIds = '') =>
  salesByStaff({ ownerIds, pageSize: 10_000 }, scope.session, scope).rows;

/** How many styles the summary names. */
const MOST_STYLES = 5;

function bestSellers(staffId: number, day: string, { shops, session }: Scope) {
  const isWhole = countsWhole(session);
  const sold = rows<{ id: number; ownerIds: string; num: number }>(
    `SELECT tenantSpuId id, ownerIds, sum(soldLine.num) num FROM soldLine JOIN sold USING (bill)
     WHERE sold.unitId = ? AND sold.proDate = ? AND tenantSpuId > 0
       AND sold.shopId IN (SELECT value FROM json_each(?))
       AND instr(',' || ownerIds || ',', ',' || ? || ',')
     GROUP BY tenantSpuId, ownerIds ORDER BY tenantSpuId`,
    session.unitId,
    day,
    JSON.stringify(shops),
    staffId,
  ).map(({ id, ownerIds, num }) => ({
    id,
    num: partFor(staffId, ownerIds, { num }, isWhole)?.num ?? 0,
  }));
  return gather(sold, ({ id }) => id)
    .filter(({ num }) => num > 0)
    .sort((one, other) => other.num - one.num)
    .slice(0, MOST_STYLES)
    .map(({ id, num }) => ({
      id,
      num: roundMoney(num),
      name: get('dres_style', id, session).name,
    }));
}

/** What somebody sold on a day, and how far he got in the month. */
export function sellerSummary(staffId: number, given: unknown, session: Session) {
  const day = dayOf(given);
  const { userName, shopId } = get('hr_staff', staffId, session);
  const shops = staffId === session.userId ? allShops(session) : reportShops({}, session);
  const since = (startDate: string): Scope => ({
    period: { startDate, endDate: day },
    shops,
    session,
  });
  const figures = (startDate: string) => figuresOfStaff(since(startDate), String(staffId)).at(0);
  const { performance, totalNum, billNum, avgMoney } = figures(day) ?? NOTHING;
  const { monthlyGoal, monthlyGoalAchieveRate } = figures(`${day.slice(0, 7)}-01`) ?? {};
  return {
    proDate: day,
    userName,
    shopName: get('shop', shopId, session).name,
    performance,
    totalNum,
    billNum,
    avgMoney,
    ...(monthlyGoal && { monthlyGoal, monthlyGoalAchieveRate }),
    goods: bestSellers(staffId, day, since(day)),
  };
}

/** Who holds a position that gets the report reads what he sold that day. */
eveningReport('sellerReport', 'sellerAchieve', (session, day) => {
  const setting = JSON.parse(param('unit', session.unitId, 'seller_daily_report') || '{}');
  if (Number(setting.flag) !== 1) return [];
  const chosen: string[] = [setting.roleIds ?? []].flat().map(String);
  const people = records('hr_staff', { flag: 1, shopId: session.shopId }, session).filter((one) =>
    rolesHeldBy(one, session).some(({ id, flag }) => flag === 1 && chosen.includes(String(id))),
  );
  if (!people.length) return [];
  const period = { startDate: day, endDate: day };
  const figures = figuresOfStaff({ period, shops: allShops(session), session });
  return people.map(({ id }) => {
    const own = figures.find((row) => row.id === id) ?? NOTHING;
    const content = `业绩${own.performance}元，销售${own.totalNum}件，共${own.billNum}单`;
    return { userId: id, title: `${day} 销售日报`, content, staffId: id };
  });
});
