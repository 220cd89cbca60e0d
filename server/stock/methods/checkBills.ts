/*
 * Takes in stock counts as bills under a plan, keeps their lines in the table checkLine, and
 * shows, lists and deletes them. A save looks up the open plan, turns the given rows into one line
 * per SKU through countsFor and countedLines, writes the bill record and then replaces its lines
 * with storeLines. Each line holds the counted number beside the stock it is compared with, so a
 * difference is num minus stockNum. Saving and deleting both go through planFor with PLAN.open and
 * both touch the plan's record.
 */
import { Features } from '../../../src/core/rights/Features';
import { checkInForce } from '../../bill/bill';
import { noteCount } from '../../bill/billChanges';
import { ofSeenShops } from '../../bill/billList';
import { operatorOf } from '../../bill/operators';
import { seenDays } from '../../bill/seenDays';
import type { Fields, NamedSku, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { shopParam } from '../../core/params';
import { allow } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { caption, withCaptions } from '../../core/records/captions';
import { rows, run } from '../../core/records/db';
import { total } from '../../core/records/ledger';
import { nextBillNo } from '../../core/records/nextBillNo';
import { isOwnSave, once } from '../../core/records/once';
import {
  dateText,
  find,
  get,
  insert,
  listRecords,
  type Rec,
  roundMoney,
  update,
} from '../../core/records/record';
import { stylesNamed } from '../../goods/namedStyles';
import { isKnownIn } from '../../goods/styleShops';
import { comesIn, styleOf } from '../../goods/styles';
import {
  countedLately,
  hasCounted,
  hidesStock,
  ONLY_COUNTED,
  overtakenLines,
  PLAN,
  scopeOf,
} from '../checks';
import { lineKey, type Sku } from '../openGoods';
import { checkSight, describeStyle, openHead, planFor, reading, seenPlan } from '../seenPlans';

const { check } = Features;

/**
 * One row of the table. A num of 8 with a stockNum of 10 means that two pieces are missing.
 * stockNum is fixed when the line is counted and doesn't follow later sales.
 */
interface CheckLine extends Sku {
  num: number;
  stockNum: number;
  rem: string;
  isSettled: number;
  countedAt: number;
  settledBy: number;
}

const linesOf = (bill: number) =>
  rows<CheckLine>('SELECT * FROM checkLine WHERE bill = ? ORDER BY place', bill);

/** With `countedThen` a number is put right that was typed wrong; otherwise it was counted anew. */
type GivenCount = NamedSku & Fields<'commitNum' | 'beforeNum' | 'countedThen' | 'rem'>;

/** Counts of a plan, each as it is kept: with what the shop had when it was counted. */
function countsFor(plan: Rec<'checkPlan'>, former: Map<string, CheckLine>, session: Session) {
  // Worked out once and used for each row of the bill. Without a scope the plan takes any style
  // that the checks before it let through.
  const scope = scopeOf(plan, session);
  return ({ commitNum, beforeNum, rem, ...sku }: GivenCount): CheckLine => {
    const style = styleOf(sku.tenantSpuId, session) ?? refuse('货品不存在');
    const { id: tenantSpuId, name, code } = style;
    if (style.servFlag === 1 || !isKnownIn(style, plan.shopId)) refuse(`${name}(${code})不能盘点`);
    if (scope && !scope.takes(style)) refuse(`${name}(${code})不在盘点计划内`);
    // A blank has to be refused here, since 0 is a real count that says nothing was found.
    if (commitNum === '' || commitNum == null) refuse('金额或数量不正确');
    const num = amount(commitNum);
    const colorId = Number(sku.colorId) || 0;
    const sizeId = Number(sku.sizeId) || 0;
    const inStock = total('stock', plan.shopId, tenantSpuId, colorId, sizeId);
    // Pieces of a colour that the style no longer has can still be counted.
    if (!comesIn(style, colorId, sizeId) && !inStock && !former.has(lineKey(sku))) {
      refuse(`${name}(${code})没有此颜色尺码`);
    }
    // Sales go on between a count and its save, and only the device knows what there was then.
    const stockNum = beforeNum == null || beforeNum === '' ? inStock : amount(beforeNum);
    // These are the values of a fresh count. countedLines puts back the earlier stock, time and
    // settlement for a line that was not counted anew.
    return {
      tenantSpuId,
      colorId,
      sizeId,
      num,
      stockNum,
      rem: String(rem ?? ''),
      isSettled: 0,
      countedAt: Date.now(),
      settledBy: 0,
    };
  };
}

/** The lines of a bill: what was counted in several places is one, and what wasn't counted anew stays. */
function countedLines(
  given: GivenCount[],
  plan: Rec<'checkPlan'>,
  formerLines: CheckLine[],
  session: Session,
) {
  const former = new Map(formerLines.map((line) => [lineKey(line), line]));
  const countOf = countsFor(plan, former, session);
  const lines = new Map<string, CheckLine>();
  for (const row of given) {
    const key = lineKey(row);
    const count = countOf(row);
    // Rows of the same SKU add up: 3 on one shelf and 4 on another become 7. The other fields,
    // stockNum and rem among them, are those of the last such row.
    lines.set(key, { ...count, num: sum([lines.get(key)?.num ?? 0, count.num]) });
  }
  // One row with countedThen marks its whole SKU, even if the other rows of that SKU lack it.
  const ofThen = new Set(given.filter(({ countedThen }) => Number(countedThen) === 1).map(lineKey));
  const mayOwe = shopParam('inv_check_allownegative', session) === '1';
  return Array.from(lines, ([key, line]) => {
    // The sum is what counts here, so rows of 5 and -2 pass as 3 in a shop that allows no negative
    // counts.
    if (line.num < 0 && !mayOwe) refuse('盘点数量不能小于0');
    const before = former.get(key);
    // Counted anew, it is compared with what the shop has now.
    if (!before || (before.num !== line.num && !ofThen.has(key))) return line;
    // Say 8 was saved against a stock of 10, and a sale has since left 9. Sent again as 8, the
    // line stays against 10. Sent as 7 without countedThen and beforeNum, it is compared with 9;
    // with countedThen it is 7 against 10.
    const { stockNum, isSettled, countedAt, settledBy } = before;
    return { ...line, stockNum, isSettled, countedAt, settledBy };
  });
}

/**
 * Replaces all lines of the bill, so the caller has to pass the complete list. The index becomes
 * place, by which linesOf sorts when the bill is read again.
 */
function storeLines(lines: CheckLine[], bill: number, plan: number) {
  run('DELETE FROM checkLine WHERE bill = ?', bill);
  for (const [place, line] of lines.entries()) {
    // The statement names no columns, so the values must stay in the order of the table's columns.
    run(
      'INSERT INTO checkLine VALUES(?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)',
      plan,
      line.tenantSpuId,
      line.colorId,
      line.sizeId,
      bill,
      place,
      line.num,
      line.stockNum,
      line.rem,
      line.isSettled,
      line.countedAt,
      line.settledBy,
    );
  }
}

/** Who processes the plan has to have seen them. */
const countsChanged = (plan: Rec<'checkPlan'>, session: Session) =>
  update('checkPlan', plan.id, {}, session);

/**
 * Without a positive id in the form a new bill is made, otherwise the existing one is overwritten.
 * Everything is checked and computed before the first record is written, and the whole list of
 * goods is expected, not only what changed.
 */
const saveCheck: HandlerOf<'vx-rofa-saveCheckBill'> = (form, session) => {
  const plan = planFor(form.planId, PLAN.open, session);
  const given: GivenCount[] = form.billDetails ?? [];
  if (!Array.isArray(given) || !given.length) refuse('货品不能为空');
  const old = Number(form.id) > 0 ? find('checkBill', form.id, session) : undefined;
  // A bill that isn't found and one that belongs to another plan fail the same test, because
  // undefined also differs from plan.id. A save can therefore not move a bill between plans.
  if (Number(form.id) > 0 && old?.planId !== plan.id) refuse('盘点单不存在或已被删除');
  if (old) checkInForce(old);
  const former = old ? linesOf(old.id) : [];
  const lines = countedLines(given, plan, former, session);
  const deliver = operatorOf(form.deliver, old?.deliver, session);
  get('hr_staff', deliver, session);
  // profitLose looks at each line by itself: one line with 2 too many and another with 2 too few
  // still give 1, though together they cancel out.
  const fields = {
    planId: plan.id,
    shopId: plan.shopId,
    deliver,
    rem: String(form.rem ?? ''),
    totalNum: sum(lines.map(({ num }) => num)),
    profitLose: lines.some(({ num, stockNum }) => num !== stockNum) ? 1 : 0,
  };
  // The chain stops early: a new bill doesn't reach noteCount, and neither does a save for which
  // isOwnSave holds. Only a truthy result writes changedBy below, as spreading false or undefined
  // adds no field.
  const isChanged =
    old &&
    !isOwnSave(form, old.id, session) &&
    noteCount(old.id, { ...old, lines: former }, { ...fields, lines }, session);
  // A bill keeps its number through later saves. A new one is drawn only after the checks above,
  // so a count that they refuse uses none up.
  const billNo = old?.billNo ?? nextBillNo('PC', dateText(), session);
  const saved = old
    ? update(
        'checkBill',
        old.id,
        { ...fields, ...(isChanged && { changedBy: session.userId }) },
        session,
      )
    : insert('checkBill', { ...fields, proDate: dateText(), billNo }, session);
  // The lines need the id of the record, which a new bill has only after the insert.
  storeLines(lines, saved.id, plan.id);
  countsChanged(plan, session);
  return { val: saved.id, billNo, ver: saved.ver, createdDate: saved.createdDate };
};

/**
 * Keeps the record and its lines, and takes them out of the plan by turning the sign of plan:
 * lines under 7 go to -7, where a query for plan 7 misses them while linesOf still finds them by
 * their bill.
 */
const deleteCheck: Handler = ({ id }, session) => {
  const bill = get('checkBill', id, session);
  const plan = planFor(bill.planId, PLAN.open, session);
  // A second deletion has to stop here, as it would turn -7 back into 7 and make the lines count
  // again.
  if (bill.flag !== 1) refuse('盘点单不存在或已被删除');
  // It can still be looked at, but counts nothing.
  run('UPDATE checkLine SET plan = -plan WHERE bill = ?', bill.id);
  countsChanged(plan, session);
  return { val: update('checkBill', bill.id, { flag: -1 }, session).id };
};

const loadCheck: Handler = ({ id }, session) => {
  const bill = get('checkBill', id, session);
  checkSight(get('checkPlan', bill.planId, session), bill.proDate, session);
  const isHidden = hidesStock(session);
  const overtaken = new Map(overtakenLines(bill, session).map((line) => [lineKey(line), line]));
  const lines = linesOf(bill.id).map((line) => {
    const { tenantSpuId, colorId, sizeId, num, stockNum, rem } = line;
    const { by, planNo } = overtaken.get(lineKey(line)) ?? {};
    // Tells that the stock is no longer what the count was compared with, such as 10 then and 9
    // now. A line that overtakenLines reports gets the overtaken entry instead, and hasMoved stays
    // false.
    const hasMoved =
      by === undefined && total('stock', bill.shopId, tenantSpuId, colorId, sizeId) !== stockNum;
    const sku = {
      ...describeStyle(tenantSpuId, session),
      colorId,
      sizeId,
      commitNum: num,
      rem,
      hasMoved,
      ...(by !== undefined && { overtaken: { by: caption('deliver', by, session), planNo } }),
    };
    // The difference has to be held back together with the stock, since 8 counted and a difference
    // of -2 would give away the 10.
    return isHidden ? sku : { ...sku, stockNum, diffNum: roundMoney(num - stockNum) };
  });
  const [head] = withCaptions([bill], session);
  return { ...openHead(head, session), billDetails: withCaptions(lines, session) };
};

/** Its plan says whether what nobody counted is set to 0. */
const IS_PARTIAL = `json_extract(data, '$.planId') IN (SELECT id FROM rec
  WHERE kind = 'checkPlan' AND json_extract(data, '$.checkType') = ?)`;

/**
 * Takes a JSON list of style ids as its value. The search passes all styles that match a word, the
 * filter by goods a list of one, such as [5].
 */
const COUNTS = hasCounted('bill');

type AskedCounts = Paged &
  Fields<
    | 'billNo'
    | 'clearOutFlag'
    | 'deliver'
    | 'flag'
    | 'planId'
    | 'proDateGte'
    | 'proDateLte'
    | 'profitLose'
    | 'searchToken'
    | 'shopId'
    | 'tenantSpuId'
  >;

/** The shop's bills over all plans; the goods of each stand on its own page. */
const listBills: Handler<AskedCounts> = (given, session) => {
  const form = ofSeenShops(given, session);
  // The filter alone would tell which bills differ from the stock, so who may not see stock is
  // refused it too.
  if (form.profitLose && hidesStock(session)) refuse('您当前暂无该权限');
  // Deleted bills have flag -1 and show up only when the form asks for that flag.
  return listRecords('checkBill', { ...form, flag: form.flag || 1 }, session, {
    orderBy: 'id desc',
    sum: ['totalNum'],
    search: ['billNo', 'deliver', 'rem'],
    searchAlso: (word) => [[COUNTS, JSON.stringify(stylesNamed(word, session))]],
    ignore: ['clearOutFlag', 'tenantSpuId'],
    optional: ['planId', 'deliver', 'profitLose'],
    // clearOutFlag has three cases: missing or empty adds no condition, 0 keeps the bills of plans
    // that are ONLY_COUNTED, and another number keeps those of the other plans.
    conditions: ({ clearOutFlag, tenantSpuId }) => {
      const conditions = seenDays('checkBill', 'proDate', session);
      if (Number(tenantSpuId) > 0) conditions.push([COUNTS, `[${Number(tenantSpuId)}]`]);
      if (clearOutFlag === undefined || clearOutFlag === '') return conditions;
      return [
        [Number(clearOutFlag) ? `NOT ${IS_PARTIAL}` : IS_PARTIAL, ONLY_COUNTED],
        ...conditions,
      ];
    },
    each: (bill) => openHead(bill, session),
  });
};

export default {
  'vx-rofa-saveCheckBill': allow(check.add, once(saveCheck)),
  'vx-rofa-deleteCheckBill': allow(check.add, once(deleteCheck)),
  'vx-rofa-fetchCheckBillDetail': allow(reading, loadCheck),
  'vx-rofa-checkBill-list': allow(reading, listBills),
  'vx-rofa-loadCheckedSkus': allow(reading, (form, session) => {
    // Adds up all bills of the plan by SKU, so 3 in one and 4 in another give 7. Deleted bills
    // drop out by themselves, because their lines stand under the negative plan id.
    const plan = seenPlan(form, session);
    return {
      rows: rows(
        `SELECT tenantSpuId, colorId, sizeId, sum(num) num FROM checkLine WHERE plan = ?
         GROUP BY tenantSpuId, colorId, sizeId`,
        plan.id,
      ),
      ...(plan.checkType === ONLY_COUNTED && { others: countedLately(plan, session) }),
    };
  }),
} satisfies Handlers;
