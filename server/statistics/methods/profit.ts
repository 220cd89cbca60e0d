import { Features } from '../../../src/core/rights/Features';
import { type General, Generals } from '../../../src/core/rights/Generals';
import { comparedPeriod, periodOf } from '../../../src/statistics/periods';
import { CompareChooseMode, DateChooseMode } from '../../../src/statistics/statisticsConstants';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow, maySee } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { row } from '../../core/records/db';
import { gather, ranked } from '../../core/records/ranking';
import { find, get, roundMoney } from '../../core/records/record';
import { bound, dayOf, reportShops, SALES_IN_SCOPE, scopeOf } from '../../core/records/reportScope';
import { say } from '../../core/texts/say';
import type { AskedDays } from '../askedReport';
import { describeGoods } from '../describeGoods';
import { profitOf } from '../diaryFigures';
import { operatingProfit } from '../operatingProfit';
import {
  type AskedProfit,
  isNarrowed,
  isProfitGroup,
  leadingBills,
  NOBODY,
  type ProfitGroup,
  profitSums,
  STANDARD_ORDER,
} from '../profitSums';
import { soldWithoutCost } from '../soldWithoutCost';

const named = (record: Record<string, unknown>, session: Session) => {
  const missing = Object.entries(NOBODY).filter(([field]) => record[field] === 0);
  const names = Object.fromEntries(missing.map(([field, name]) => [field, say(name)]));
  const [shown] = withCaptions([record], session);
  return { ...shown, vxCaption: { ...shown.vxCaption, ...names } };
};

/** Figures as they may be seen: what goods cost isn't for everybody who sees profit. */
function seen(figures: Record<string, unknown>, session: Session) {
  if (maySee(Generals.purprice, session)) return figures;
  const { costMoney: _cost, costMoneyRate: _rate, ...others } = figures;
  return others;
}

/** A ranking of whatever the sums are grouped by; only the shown page is described. */
const ranking =
  (group: ProfitGroup, describe: (id: number, session: Session) => object): Handler<AskedProfit> =>
  (form, session) => {
    checkSight(group, form, session);
    // Not even their order may tell what goods cost.
    const showsCost = maySee(Generals.purprice, session);
    const leading = group === 'bill' ? leadingBills(form, session) : undefined;
    const sums = leading?.bills ?? profitSums(group, form, session);
    const all = sums.map(({ id, money, cost, num, discount }) => ({
      id: Number(id),
      ...profitOf(money, cost),
      ...(showsCost && { costMoney: roundMoney(cost) }),
      money: roundMoney(money),
      num: roundMoney(num),
      ...(group === 'spu' && { salesNum: roundMoney(num) }),
      totalFavorMoney: roundMoney(discount),
    }));
    const { rows: shown, total } = ranked(all, form, STANDARD_ORDER);
    return {
      rows: shown.map((sum) => named({ ...sum, ...describe(sum.id, session) }, session)),
      total: leading?.total ?? total,
    };
  };

function describeBill(id: number, session: Session) {
  const { billNo, compId, shopId } = get('sale', id, session);
  const first = row<{ tenantSpuId: number }>(
    'SELECT tenantSpuId FROM soldLine WHERE bill = ? ORDER BY place',
    id,
  );
  return {
    billId: id,
    billNo,
    shopId,
    tenantSpuId: first?.tenantSpuId,
    ...(maySee(Generals.custProfit, session) && { compId }),
  };
}

/** What not everybody who sees profit may see it by. */
const SEEN_WITH: Partial<Record<ProfitGroup, [General, string]>> = {
  supp: [Generals.provider, '您没有查看供应商的权限'],
  brand: [Generals.brand, '您没有查看品牌的权限'],
  cust: [Generals.custProfit, '您没有查看客户利润的权限'],
};

/** Narrowed to a supplier or a brand, any ranking would tell their profit too. */
function checkSight(group: ProfitGroup, form: AskedProfit, session: Session) {
  const groups: ProfitGroup[] = [group];
  if (form.suppId) groups.push('supp');
  if (form.brandId) groups.push('brand');
  for (const one of groups) {
    const [general, refusal] = SEEN_WITH[one] ?? [];
    if (general && !maySee(general, session)) refuse(String(refusal));
  }
}

/** What the sales of some days came to, what led there and what they brought. */
function wholeSum(form: AskedProfit, session: Session) {
  const scope = scopeOf(form, session);
  const found = row<Record<string, number | null>>(
    `SELECT sum(money) money, sum(cost) costMoney, sum(favorMoney) faverMoney,
       sum(scoreMoney) scoreDedu, sum(actMoney) actMoney, sum(coupMoney) coupMoney,
       sum(giftPaid) giftPayMoney FROM soldDay WHERE ${SALES_IN_SCOPE}`,
    ...bound(scope),
  );
  const sums = Object.fromEntries(
    Object.entries(found ?? {}).map(([name, number]) => [name, roundMoney(number ?? 0)]),
  );
  return {
    ...sums,
    ...profitOf(sums.money, sums.costMoney),
    showGiftPay: sums.giftPayMoney !== 0,
    withoutCostNum: soldWithoutCost(scope),
  };
}

/** The sums of a ranking that search or filter narrow: what was taken off whole bills isn't among them. */
function profitSum(form: AskedProfit, session: Session) {
  if (!isNarrowed(form)) return wholeSum(form, session);
  const { groupType = 'spu' } = form;
  if (!isProfitGroup(groupType)) refuse('统计方式不正确');
  checkSight(groupType, form, session);
  const [all] = gather(profitSums(groupType, form, session), () => 0);
  const { money = 0, cost = 0 } = all ?? {};
  return { money: roundMoney(money), costMoney: roundMoney(cost), ...profitOf(money, cost) };
}

/** A day, week, month or year beside the one before, or any days. */
function operating(form: AskedDays & Fields<'timeKind' | 'now'>, session: Session) {
  if (form.timeKind === undefined) return operatingProfit(scopeOf(form, session));
  const mode: DateChooseMode = Number(form.timeKind) - 1;
  if (mode === DateChooseMode.other || !(mode in DateChooseMode)) refuse('统计周期不正确');
  const now = dayOf(form.now);
  const shops = reportShops(form, session);
  return operatingProfit(
    { period: periodOf(now, mode), shops, session },
    { period: comparedPeriod(now, mode, CompareChooseMode.chain), shops, session },
  );
}

const seller = (ownerId: number, session: Session) => ({
  ownerId,
  sellerId: ownerId,
  shopId: find('hr_staff', ownerId, session)?.shopId,
});

const { profit } = Features.diary;

export default {
  'vx-rofa-diary-findProfitSum': allow(profit, (form, session) =>
    seen(profitSum(form, session), session),
  ),
  'vx-rofa-diary-findOperatingProfit': allow(profit, (form, session) =>
    seen(operating(form, session), session),
  ),
  'vx-rofa-fetchProfitBySku': allow(profit, ranking('spu', describeGoods)),
  'vx-rofa-fetchShopProfitData': allow(
    profit,
    ranking('shop', (shopId) => ({ shopId })),
  ),
  'vx-rofa-fetchProfitBySupp': allow(
    profit,
    ranking('supp', (suppId) => ({ suppId })),
  ),
  'vx-rofa-fetchProfitByBrand': allow(
    profit,
    ranking('brand', (brandId) => ({ brandId })),
  ),
  'vx-rofa-fetchProfitByBill': allow(profit, ranking('bill', describeBill)),
  'vx-rofa-fetchProfitByCust': allow(
    profit,
    ranking('cust', (compId) => ({ compId })),
  ),
  'vx-rofa-fetchProfitBySeller': allow(profit, ranking('seller', seller)),
} satisfies Handlers;
