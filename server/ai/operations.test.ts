/*
 * Tests the lists of goods to order, return and move, the shop's days and the daily messages
 * through the API calls that a client makes. Bills dated some days back give a colour and size its
 * history, and then the lists are read. All tests share one shop opened at the start, so their
 * order matters: the messages at the end count goods that earlier tests left behind, under the
 * days that the test before them saved.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { callAs } from '../call';
import { doAtOnce } from '../core/background/daily';
import { doLongWork } from '../core/background/longWork';
import type { Form, Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { annotate, dateText, records } from '../core/records/record';
import { type Sku, skuKey } from '../stock/openGoods';
import { closeTestShop, openTestShop } from '../testShop';

const DAY_MS = 24 * 60 * 60 * 1000;
const HERE: Session = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
/**
 * The same user in another shop of the same unit, where goods can sell better than here.
 */
const THERE = { ...HERE, shopId: 12 };

/**
 * Throws on a refusal, so a bill that fails during preparation isn't taken for a wrong list later.
 * Tests that expect a refusal use callAs directly.
 */
function ask(session: Session, apiKey: string, form: Form = {}): Form {
  const reply = callAs(session, apiKey, form);
  if (reply.code) throw new Error(`${apiKey}: ${reply.msg}`);
  return reply.data;
}

/**
 * Colours and sizes without any stock row, filled before the tests. The cases take the first nine,
 * the single tests numbers 20 and 21, so none disturbs another.
 */
let skus: Form[];
/**
 * Makes each `hashKey` unique, as saving uses it to recognise a form.
 */
let bills = 0;

/** A bill of some days ago on which a piece cost 10. */
function bill(session: Session, apiKey: string, sku: Form, num: number, daysAgo: number) {
  bills += 1;
  const { tenantSpuId, colorId, sizeId } = sku;
  const proDate = dateText(new Date(Date.now() - daysAgo * DAY_MS));
  const [{ id: accountId }] = records('account', { shopId: session.shopId, name: '现金' }, session);
  // Line, total and payment must agree, or saving is refused. It is paid in full because a sale
  // without a customer can't leave a debt.
  const money = 10 * num;
  const [{ id: supplier }] = records('sc_org_supp', {}, session);
  // Only purchases name a partner; 0 stands for a sale to an unknown customer.
  const compId = apiKey.includes('Purchase') ? supplier : 0;
  ask(session, apiKey, {
    isPend: 0,
    fin: { balance: 0 },
    main: { hashKey: `bill ${bills}`, proDate, compId, totalMoney: money, totalNum: num },
    details: [{ tenantSpuId, colorId, sizeId, num, price: 10, realPrice: 10, money }],
    payways: [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }],
  });
}
const buy = (session: Session, sku: Form, num: number, daysAgo: number) =>
  bill(session, 'vx-rofa-savePurchaseBill', sku, num, daysAgo);
const sell = (session: Session, sku: Form, num: number, daysAgo: number) =>
  bill(session, 'vx-rofa-saveBill', sku, num, daysAgo);

/** What the shops have already, or had. */
const openStock = () => rows<Sku>('SELECT tenantSpuId, colorId, sizeId FROM stock');

beforeAll(() => {
  openTestShop();
  const styles = records('dres_style', { flag: 1, servFlag: 0 }, HERE);
  // Dates every style earlier than any bill made here.
  for (const { id } of styles) annotate('dres_style', id, { marketDate: '2020-01-01' }, HERE);
  const known = new Set(styles.map(({ id }) => id));
  // Stock rows of all shops count, so a piece left over in the other shop can't slip into a case.
  const bought = new Set(openStock().map(skuKey));
  skus = records('dres_style_detail', {}, HERE).filter(
    (sku) => known.has(sku.tenantSpuId) && !bought.has(skuKey(sku as never)),
  );
});
afterAll(closeTestShop);

const isSame = (sku: Form) => (other: Form) =>
  ['tenantSpuId', 'colorId', 'sizeId'].every((name) => other[name] === sku[name]);

const listed = (session: Session, apiKey: string, sku: Form): Form | undefined => {
  const found: Form[] = ask(session, apiKey, { shopId: session.shopId, pageSize: 0 }).rows;
  // Some lists put the colours and sizes under their style in `skus`, others give them as rows of
  // their own. What isn't listed comes out as undefined.
  return found.flatMap((row: Form) => row.skus ?? row).find(isSame(sku));
};
const ordered = (session: Session, sku: Form) =>
  listed(session, 'vx-rofa-fetchSpuReplenishmentList', sku)?.replenishNum;
const returned = (session: Session, sku: Form) =>
  listed(session, 'vx-rofa-fetchSpuReturnList', sku)?.returnNum;
const moved = (session: Session, sku: Form) =>
  listed(session, 'vx-rofa-operations-assistant-moveSpuList', sku)?.moveSuggestions;

interface Case {
  /** Pieces bought, and how many days ago; the same for those sold. */
  bought?: [num: number, daysAgo: number];
  sold?: [num: number, daysAgo: number];
  boughtThere?: [num: number, daysAgo: number];
  soldThere?: [num: number, daysAgo: number];
  /**
   * Pieces expected in each of the three lists; when left out, the goods must not be listed there
   * at all.
   */
  order?: number;
  back?: number;
  move?: number;
}

/**
 * Goods rest after 60 days without a sale. One piece sold 59 days ago keeps the other 3 off the
 * return list, while one sold 60 days ago doesn't, so 4 - 1 = 3 go back. Moving also needs demand
 * elsewhere: with 6 bought and 6 sold there nothing is left, so all 4 move. With 9 bought and 4
 * sold there, 5 are left, which is enough, and sales of 40 days ago no longer count as demand.
 */
const cases: Record<string, Case> = {
  'sold out: half a month of sales is ordered': { bought: [6, 90], sold: [6, 5], order: 3 },
  'enough of it left': { bought: [20, 90], sold: [6, 5] },
  'resting for long': { bought: [4, 90], back: 4 },
  'sold until the last day that counts': { bought: [4, 90], sold: [1, 59] },
  'not sold since the day before': { bought: [4, 90], sold: [1, 60], back: 3 },
  'it has only just come': { bought: [4, 10] },
  'sold elsewhere, and more is wanted there than there is': {
    bought: [4, 90],
    boughtThere: [6, 90],
    soldThere: [6, 5],
    back: 4,
    move: 4,
  },
  'sold elsewhere, where a month’s sales are left': {
    bought: [4, 90],
    boughtThere: [9, 90],
    soldThere: [4, 5],
    back: 4,
  },
  'sold elsewhere long ago': {
    bought: [4, 90],
    boughtThere: [6, 90],
    soldThere: [6, 40],
    back: 4,
  },
};

test.each(Object.entries(cases))('%s', (reason, found) => {
  // The position of a case picks its goods, so the cases don't add up in one stock.
  const sku = skus[Object.keys(cases).indexOf(reason)];
  // Purchases come before sales, since a shop that checks its stock refuses to sell what it
  // doesn't have.
  if (found.bought) buy(HERE, sku, ...found.bought);
  if (found.boughtThere) buy(THERE, sku, ...found.boughtThere);
  if (found.sold) sell(HERE, sku, ...found.sold);
  if (found.soldThere) sell(THERE, sku, ...found.soldThere);
  expect([ordered(HERE, sku), returned(HERE, sku)]).toEqual([found.order, found.back]);
  // A case without `move` expects no entry, not an empty list.
  const to = found.move && [{ shopId: 12, name: '万象城店', num: found.move }];
  expect(moved(HERE, sku)).toEqual(to || undefined);
});

test('what a customer waits for goes neither back nor elsewhere', () => {
  const sku = skus[20];
  buy(HERE, sku, 4, 90);
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 3, price: 10, realPrice: 10, money: 30 };
  const [{ id: compId }] = records('sc_user_cust', {}, HERE);
  ask(HERE, 'vx-rofa-saveSaleOrder', {
    isPend: 0,
    details: [line],
    payways: [],
    fin: { balance: 0 },
    main: { hashKey: 'waiting', compId, proDate: dateText(), totalMoney: 30, totalNum: 3 },
  });
  // An order moves no stock, so 4 pieces still lie there; 3 are promised and 4 - 3 = 1 may go
  // back.
  expect(returned(HERE, sku)).toBe(1);
});

test('the days are the shop’s, and those of the smart tags are the same', () => {
  const sku = skus[21];
  buy(HERE, sku, 4, 20);
  // Bought 20 days ago, the goods rest too briefly for the 60 days but long enough for the 15
  // saved next.
  expect(returned(HERE, sku)).toBeUndefined();
  const save = 'vx-rofa-operations-assistant-saveStrategy';
  ask(HERE, save, { salesWarningDays: 15, planSalesDays: 21 });
  expect(returned(HERE, sku)).toBe(4);
  expect(ask(HERE, 'vx-rofa-getSmartTagRule').planDays).toBe(21);
  // Too small, not whole and too large. The check of salesWarningDays below shows that the refused
  // forms left the 15 in place.
  for (const wrong of [{ salesWarningDays: 0 }, { actPreSetDays: 1.5 }, { planSalesDays: 100 }]) {
    expect(callAs(HERE, save, wrong).code).toBeLessThan(0);
  }
  const { salesWarningDays } = ask(HERE, 'vx-rofa-operations-assistant-getStrategy');
  expect(salesWarningDays).toBe(15);
});

test('each shop has its own messages of the day, with the numbers of the lists behind them', async () => {
  const list = (session: Session): Form[] =>
    ask(session, 'vx-rofa-message-findMsgList', { bizType: '5000', pageSize: 0 }).rows;
  // Twice, as after a day on which the server was off before all were told.
  for (const _time of [1, 2]) doAtOnce('suggestions');
  // The daily job only plans; nothing is written until the long work has run.
  expect(list(HERE)).toEqual([]);
  await doLongWork();
  // As many kinds as messages: planning twice has told nobody the same thing twice.
  expect(new Set(list(HERE).map(({ tagOne }) => tagOne)).size).toBe(list(HERE).length);
  const returns: Form[] = ask(HERE, 'vx-rofa-fetchSpuReturnList', { pageSize: 0 }).rows;
  const here = list(HERE);
  const back = here.find(({ tagOne }) => tagOne === 'backSpu');
  // The message counts colours and sizes, so the styles of the list are opened up before
  // comparing.
  expect(back?.body.num).toBe(returns.flatMap(({ skus: own }) => own).length);
  expect(new Set(here.map(({ shopId }) => shopId))).toEqual(new Set([11]));
  expect(new Set(list(THERE).map(({ shopId }) => shopId))).toEqual(new Set([12]));

  const counts = () => ask(HERE, 'vx-rofa-operations-assistant-msgCenter');
  expect(counts().SPU.backSpu).toEqual({ unReadCnt: 1 });
  ask(HERE, 'vx-rofa-message-makeMsg2Read', { msgIds: back?.id });
  // A kind with nothing unread is left out, not given as 0.
  expect(counts().SPU.backSpu).toBeUndefined();
});
