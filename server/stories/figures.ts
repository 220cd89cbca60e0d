/*
 * Turns what the server answers about two shops into one flat record from name to number. Small
 * readers each ask about one field, such as money, trade, goods or customers, and `figures`
 * spreads their records into one and rounds the result. A later spread overwrites an equal name,
 * so readings of the other shop, or of today alone, get an ending of their own.
 */
import type { Form } from '../core/people/session';
import { rows as read } from '../core/records/db';
import { dateText } from '../core/records/record';
import { partnerFigures } from './partners';
import { as, ask, HERE, THERE } from './people';

export type Figures = Record<string, number>;

const ALL = { pageSize: 0 };
/** Before it, nobody has done anything. */
const FIRST_DAY = '2027-03-10';
const ACCOUNTS: Record<string, string> = { 现金: 'drawer', 银行卡: 'card', 扫码收款: 'wallet' };

/**
 * Adding EPSILON lets 1.005 become 1.01 and not 1. The closing `|| 0` turns NaN and -0 into a
 * plain 0.
 */
const cents = (money = 0) => Math.round((money + Number.EPSILON) * 100) / 100 || 0;

function moneyFigures(shopId: number): Figures {
  const { rows } = as('the owner', shopId).ask('vx-fin-acct-list-by-tenantReal', { shopId });
  // An account that `ACCOUNTS` doesn't list keeps its own name, so it still shows up among the
  // figures.
  return Object.fromEntries(
    rows.map(({ name, balMoney }: Form) => [ACCOUNTS[name] ?? name, balMoney]),
  );
}

/** What some days have brought to the shop, up to now unless it says otherwise. */
export function tradeFigures(shopId: number, proDateGte: string, proDateLte = dateText()): Figures {
  // One span goes to all three requests, so that sales, money and what is left are about the same
  // days.
  const days = { proDateGte, proDateLte, shopIds: String(shopId), ...ALL };
  const boss = as('the owner', shopId);
  const { money, costMoney, profit } = boss.ask('vx-rofa-diary-findProfitSum', days);
  const { cash, goods } = boss.ask('vx-rofa-fetchDayEndSum', days);
  const left = boss.ask('vx-rofa-diary-findOperatingProfit', days);
  return {
    sales: money,
    'cost of goods': costMoney,
    profit,
    taken: cash.accounts.reduce((sum: number, account: Form) => sum + account.money, 0),
    income: cash.inMoney,
    expenses: cash.outMoney,
    left: left.profit,
    purchases: goods.purMoney,
  };
}

function staffFigures(proDateGte: string): Figures {
  const days = { proDateGte, proDateLte: dateText(), shopIds: String(HERE), ...ALL };
  const { rows } = ask('vx-rofa-fetchStatisticsStaffPerformanceData', days);
  // Somebody who isn't listed here appears under his id.
  const names: Record<number, string> = { 101: 'the owner', 102: 'Mei', 103: 'Tom' };
  return Object.fromEntries(
    rows.map(({ id, performance }: Form) => [`performance of ${names[id] ?? id}`, performance]),
  );
}

function goodsFigures(shopId: number): Figures {
  const form = { shopId, flag: 1, ...ALL };
  const { rows, sum } = as('the owner', shopId).ask('vx-dres-spu-list', form);
  const all: Figures = { worth: sum.invTotalCost };
  for (const { name, invNum, purPrice, movingNum } of rows) {
    all[`stock of ${name}`] = invNum;
    all[`${name} on the way`] = movingNum;
    // Only the shop `HERE` gives a cost, so no cost of single goods appears with the ending for
    // the other shop.
    if (shopId === HERE) all[`cost of ${name}`] = purPrice;
  }
  return all;
}

const COUPONS = 'vx-rofa-salesbill-usableCoups';

function customerFigures() {
  const all: Figures = {};
  for (const { id, userName, rank } of ask('vx-mdm-user-cust-list', ALL).rows) {
    // Anna goes without a name: `points` are hers, `points of Ben` are his.
    const whose = userName === 'Anna' ? '' : ` of ${userName}`;
    const purse = ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: id });
    all[`balance${whose}`] = purse.balance;
    all[`gift money${whose}`] = purse.giftBalance;
    all[`points${whose}`] = purse.score;
    all[`level${whose}`] = rank;
    const { usableCoups } = ask(COUPONS, { main: { compId: id }, details: [] });
    all[`coupons${whose}`] = usableCoups.length;
  }
  return all;
}

function supplierFigures(): Figures {
  const { rows } = ask('vx-mdm-fetchSupplierList', ALL);
  const owed = rows.map(({ id, name }: Form) => {
    const { balance } = ask('vx-acct-get-balanceAndScore', { traderKind: 1, traderId: id });
    // The sign is turned: a balance of -50 reads as 50 owed.
    return [`owed to ${name}`, -balance];
  });
  const ordered = ask('vx-rofa-loadPurOrderBills', { flag: 1, ...ALL }).sum.diffNum;
  return { ...Object.fromEntries(owed), ordered };
}

/** What the pages of the sales say, by the goods that stand first on them. */
function unpaidFigures() {
  const all: Figures = {};
  // The ids come straight from the stored records; what is unpaid is then asked for sale by sale.
  for (const { id } of read<{ id: number }>(
    "SELECT id FROM rec WHERE kind = 'sale' AND flag = 1 AND unitId = 1",
  )) {
    const { main, details } = ask('vx-rofa-getBillFull', { id });
    // A sale with nothing open adds no name at all, not a 0.
    if (!main.unpaidMoney) continue;
    const name = `unpaid for ${details[0]?.vxCaption?.tenantSpuId ?? 'no goods'}`;
    // Sales that begin with the same goods share one name: 400 and 200 open for coats give 600.
    all[name] = (all[name] ?? 0) + main.unpaidMoney;
  }
  return all;
}

const named = (all: Figures, ending: string): Figures =>
  Object.fromEntries(Object.entries(all).map(([name, figure]) => [name + ending, figure]));

/** All figures that somebody looks at, as the owner sees them. */
export function figures(since = FIRST_DAY): Figures {
  // Taken once for the three readings that begin today; they end today as well, so they cover a
  // single day.
  const today = dateText();
  const all = {
    ...moneyFigures(HERE),
    ...named(moneyFigures(THERE), ' there'),
    ...tradeFigures(HERE, since),
    ...named(tradeFigures(THERE, since), ' there'),
    ...named(tradeFigures(HERE, today), ' today'),
    ...named(tradeFigures(THERE, today), ' there today'),
    ...staffFigures(since),
    ...named(staffFigures(today), ' today'),
    ...goodsFigures(HERE),
    ...named(goodsFigures(THERE), ' there'),
    ...customerFigures(),
    ...supplierFigures(),
    ...unpaidFigures(),
    ...partnerFigures(),
  };
  // Rounded after all the adding up, so that no fraction of a cent from the sums remains. A figure
  // that is undefined becomes 0 here.
  return Object.fromEntries(Object.entries(all).map(([name, figure]) => [name, cents(figure)]));
}
