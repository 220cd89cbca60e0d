/*
 * Runs a stock-count plan from its opening to its end: it is processed into the books, rolled
 * back, cancelled or copied, and can be listed or shown. The flag decides what may follow:
 * processing and cancelling start from an open plan, rolling back from a processed one and copying
 * from a cancelled one, and planFor is asked for just that state. Processing and rolling back
 * mirror each other and both read the plan's differences from checkResult. A copy is a new plan
 * that takes over the scope, the bills with their lines and the notes of changes.
 */
import { Features } from '../../../src/core/rights/Features';
import { searchable, wordsIn } from '../../../src/core/texts/searchable';
import { ofSeenShops } from '../../bill/billList';
import { checkDay } from '../../bill/payments';
import { guardStock } from '../../bill/postBill';
import { seenDays } from '../../bill/seenDays';
import { finishTask } from '../../core/background/tasks';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, anyOf } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { idsNamed, seenCaption, withCaptions } from '../../core/records/captions';
import { askFirst } from '../../core/records/consent';
import { rows, run } from '../../core/records/db';
import { hasWord } from '../../core/records/hasWord';
import { post } from '../../core/records/ledger';
import { nextBillNo } from '../../core/records/nextBillNo';
import { once } from '../../core/records/once';
import {
  annotate,
  belongsToShop,
  type Condition,
  dateText,
  insert,
  listRecords,
  type Rec,
  records,
  roundMoney,
  update,
} from '../../core/records/record';
import { bringBack } from '../../goods/deletedGoods';
import { stylesNamed } from '../../goods/namedStyles';
import {
  bookDifferences,
  type CheckedSku,
  copyScope,
  correctOtherCounts,
  countedTwice,
  hasCounted,
  hidesStock,
  idsOfScope,
  keepScope,
  leftOut,
  ONLY_COUNTED,
  PLAN,
  planSums,
  planUpon,
  SCOPES,
  scopeFields,
  scopeOf,
} from '../checks';
import { countHead, openHead, planFor, reading, seenPlan } from '../seenPlans';
import { keepCorrections } from './stockAdjust';

const { check } = Features;

belongsToShop('checkPlan', 'checkBill');

/** A type with the lists that it takes; one without a choice would count the whole shop. */
const LISTS_OF_TYPE: Record<number, readonly string[]> = {
  1: ['spuClassIds'],
  2: ['spuBrandIds'],
  3: ['spuSuppIds'],
  4: ['spuClassIds', 'spuBrandIds', 'spuSuppIds'],
  6: ['spuSeasonIds'],
};

/**
 * Also called by copyPlan, which passes an old plan in place of a form. It therefore reads nothing
 * but the shop, the type, the scope fields and the remark, and draws a new date and number.
 */
const savePlan: Handler<Fields<(typeof scopeFields)[number] | 'shopId' | 'checkType' | 'rem'>> = (
  form,
  session,
) => {
  const shopId = Number(form.shopId) || session.shopId;
  if (shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  const checkType = Number(form.checkType ?? 0);
  // A missing type counts as 0. Neither 0 nor ONLY_COUNTED takes a list, so they are named here,
  // while an unreadable type becomes NaN, finds no entry and is refused.
  if (![0, ONLY_COUNTED].includes(checkType) && !LISTS_OF_TYPE[checkType]) {
    refuse('盘点类型不正确');
  }
  const lists = LISTS_OF_TYPE[checkType] ?? [];
  // Fields that the type doesn't take are stored as empty lists: type 1 keeps spuClassIds and
  // drops brands that were sent along.
  const scopes = Object.fromEntries(
    scopeFields.map((field) => [field, lists.includes(field) ? idsOfScope(form[field]) : []]),
  );
  // One filled list is enough, even for type 4, which takes three.
  if (lists.length && !Object.values(scopes).some(({ length }) => length)) {
    refuse('请选择盘点范围');
  }
  const proDate = dateText();
  const billNo = nextBillNo('PD', proDate, session);
  const fields = { shopId, checkType, ...scopes, proDate, hasDiff: 0, diffNum: 0, billNo };
  const plan = insert('checkPlan', { ...fields, rem: form.rem ?? '' }, session);
  keepScope(plan, session);
  return { val: plan.id, billNo };
};

/** Whoever counts what is at hand goes on in the plan that he left empty. */
const startPlan: HandlerOf<'vx-rofa-saveCheckPlan', 'rem'> = (form, session) => {
  const { userId: createdBy, shopId } = session;
  const own = { flag: PLAN.open, checkType: ONLY_COUNTED, shopId, createdBy };
  const isQuick = Number(form.checkType) === ONLY_COUNTED && !form.rem;
  // Only a plan of the same person and shop, with no remark and no bill found under it, is taken
  // up again.
  const empty = isQuick
    ? records('checkPlan', own, session).findLast(
        (plan) => !plan.rem && !records('checkBill', { planId: plan.id }, session).length,
      )
    : undefined;
  // A form for another shop has to go through savePlan, which refuses it; the shortcut would
  // quietly open a plan of the session's shop.
  if (!empty || (form.shopId && Number(form.shopId) !== shopId)) return savePlan(form, session);
  // The plan keeps its number but moves to today, as its counting only begins now.
  const { id, billNo } = update('checkPlan', empty.id, { proDate: dateText() }, session);
  return { val: id, billNo };
};

/**
 * Books what the counts of an open plan differ from the stock. The question about goods counted
 * twice comes before the first write, and the flag is changed after the bookings.
 */
const processPlan: HandlerOf<'vx-rofa-dealCheckPlan', 'consent'> = (form, session) => {
  const plan = planFor(form.id, PLAN.open, session);
  const day = String(form.bizDate || dateText()).slice(0, 10);
  checkDay(day);
  askFirst(countedTwice(plan, session), form);
  const { profitNum, lossNum } = planSums(plan, session);
  bookDifferences(plan, day, session);
  correctOtherCounts(plan, 1);
  bringBack(foundBy(plan, '> 0'), session);
  // Here 1 means that there are differences and 2 that there are none; 0 stands until a plan is
  // processed. Both sums are tested, because 3 too many and 3 too few make a diffNum of 0 but must
  // still give 1.
  const hasDiff = profitNum || lossNum ? 1 : 2;
  const diffNum = roundMoney(profitNum + lossNum);
  update('checkPlan', plan.id, { flag: PLAN.processed, bizDate: day, diffNum, hasDiff }, session);
  finishTask('execCheckP', session);
  return { val: plan.id };
};

/** Of what there was more than the books said, or less. */
const foundBy = ({ id }: Rec<'checkPlan'>, difference: '> 0' | '< 0') =>
  rows<CheckedSku>(`SELECT * FROM checkResult WHERE plan = ? AND diffNum ${difference}`, id);

/**
 * Undoes processPlan and leaves the plan open, so that it can be counted and processed again. The
 * latest plan has to go first where several have processed the same goods.
 */
const rollBackPlan: HandlerOf<'vx-rofa-rollBackCheckPlan'> = ({ id }, session) => {
  const plan = planFor(id, PLAN.processed, session);
  const later = planUpon(plan);
  if (later) refuse(`盘点计划${later}在此之后处理了相同货品，请先撤销${later}`);
  // Rolling back takes out again the pieces that were found in excess, and these may have been
  // sold since; so guardStock gets exactly those SKUs along with the change.
  guardStock(plan.shopId, foundBy(plan, '> 0'), session, () => {
    keepCorrections(plan.id, session);
    post(plan.id, plan.bizDate, []);
  });
  // The opposite sign takes back what processing did to the counts of other plans.
  correctOtherCounts(plan, -1);
  bringBack(foundBy(plan, '< 0'), session);
  // Has to come after both calls of foundBy, which read these rows.
  run('DELETE FROM checkResult WHERE plan = ?', plan.id);
  update('checkPlan', plan.id, { flag: PLAN.open, diffNum: 0, hasDiff: 0 }, session);
  finishTask('execCheckP', session);
  return { val: plan.id };
};

/**
 * Changes only the flag. The bills and lines stay under the plan, and copyPlan relies on finding
 * them there.
 */
const cancelPlan: HandlerOf<'vx-rofa-cancellationCheckPlan'> = ({ id }, session) => {
  const plan = planFor(id, PLAN.open, session);
  update('checkPlan', plan.id, { flag: PLAN.cancelled }, session);
  finishTask('cancCheckP', session);
  return { val: plan.id };
};

/** What was counted counts on, against what the shop had then, and what others made of it is still told. */
const copyPlan: HandlerOf<'vx-rofa-copyCheckPlan'> = ({ id }, session) => {
  const plan = planFor(id, PLAN.cancelled, session);
  // The old plan serves as the form, so its shop, type and lists are checked again, and a plan of
  // another shop is refused.
  const saved = savePlan(plan, session) as { val: number };
  copyScope(plan.id, saved.val);
  const bills = records('checkBill', { planId: plan.id, flag: '1,-1' }, session);
  // Somebody who copies a plan without counts begins anew.
  const copyOf = bills.length ? (plan.copyOf ?? plan.id) : undefined;
  // copyOf leads to the start of a chain: if plan 20 has copyOf 10, a copy of 20 gets 10 as well.
  annotate('checkPlan', saved.val, { copyOf }, session);
  for (const { id: former, ...bill } of bills) {
    const billNo = nextBillNo('PC', dateText(), session);
    const copy = insert('checkBill', { ...bill, planId: saved.val, billNo, ver: 1 }, session);
    // The flag of 1 or -1 sets the sign of the plan, as deleteCheck does: copied into plan 30, the
    // lines of a deleted bill go to -30. stockNum and countedAt are taken over, so the counts
    // aren't compared with today's stock.
    run(
      `INSERT INTO checkLine SELECT ?, tenantSpuId, colorId, sizeId, ?, place, num, stockNum, rem,
         isSettled, countedAt, settledBy FROM checkLine WHERE bill = ?`,
      // Deleted ones count nothing.
      saved.val * bill.flag,
      copy.id,
      former,
    );
    const changes = records('billChange', { model: 'check_bill', modelId: former }, session);
    for (const { id: _id, ...change } of changes) {
      insert('billChange', { ...change, modelId: copy.id }, session);
    }
  }
  return saved;
};

const ids = (list: unknown[]) => JSON.stringify(list);

const COUNTS = hasCounted('plan');
/**
 * The placeholders are filled by position, and isNamed has to pass its values in this order: the
 * word, the makers, the word again for remarks on bills, and the styles. Deleted bills don't lend
 * their remarks.
 */
const NAMED = `(${hasWord("json_extract(data, '$.billNo')", "json_extract(data, '$.rem')")}
  OR json_extract(data, '$.createdBy') IN (SELECT value FROM json_each(?))
  OR id IN (SELECT json_extract(bill.data, '$.planId') FROM rec bill
    WHERE bill.kind = 'checkBill' AND bill.flag = 1
    AND ${hasWord("json_extract(bill.data, '$.rem')")})
  OR ${COUNTS})`;

/** A plan is found by its number, its maker, a remark, or by goods that were counted under it. */
function isNamed(word: string, session: Session): Condition {
  const people = idsNamed('createdBy', word, session).map(Number);
  return [NAMED, word, ids(people), word, ids(stylesNamed(word, session))];
}

const listPlans: HandlerOf<'vx-rofa-fetchCheckPlanList', 'searchToken'> = (given, session) => {
  const { searchKey: _key, searchToken: _token, ...form } = ofSeenShops(given, session);
  // Filtering by hasDiff would tell which plans differ from the stock, so it is refused along with
  // the numbers.
  if (form.hasDiff && hidesStock(session)) refuse('您当前暂无该权限');
  const words = wordsIn(given.searchKey || given.searchToken);
  const open = `${PLAN.open},${PLAN.processed}`;
  return listRecords('checkPlan', { ...form, flag: form.flag || open }, session, {
    orderBy: 'id desc',
    ignore: ['showDel', 'tenantSpuId'],
    // Each word makes a condition of its own and may be met in a different place, one by the
    // number and the next by a remark.
    conditions: ({ tenantSpuId }) => [
      ...(Number(tenantSpuId) > 0 ? [[COUNTS, ids([Number(tenantSpuId)])] as Condition] : []),
      ...words.map((word) => isNamed(searchable(word), session)),
      ...seenDays('checkPlan', 'proDate', session),
    ],
    each: (plan) => ({
      ...openHead(plan, session),
      ...(words.length && { matchedTokens: words }),
    }),
  });
};

/** A count that somebody else has deleted is still told. */
const TAKEN_AWAY = `(flag = 1 OR json_extract(data, '$.updatedBy') <> json_extract(data, '$.deliver'))`;

const loadPlan: Handler<Fields<'planId' | 'id'> & Paged> = (form, session) => {
  const plan = seenPlan(form, session);
  const [head] = withCaptions([plan], session);
  const names = SCOPES.map(([field, of]) => [
    field,
    seenCaption(of, idsOfScope(plan[field]).join(), session),
  ]);
  const { pageNo, pageSize } = form;
  const bills = listRecords('checkBill', { pageNo, pageSize, planId: plan.id }, session, {
    optional: ['planId'],
    where: { flag: '1,-1' },
    // The flags above let in all deleted bills; this drops those that were last changed by their
    // own deliver.
    conditions: () => [[TAKEN_AWAY]],
    each: (bill) => countHead(bill, session),
  });
  // What was counted may be seen by all who can read the plan. The other sums tell of the stock,
  // so they are split off and left out below where it is hidden.
  const { totalNum, ...others } = planSums(plan, session);
  return {
    main: {
      ...openHead(head, session),
      movedSpuIds: scopeOf(plan, session)?.moved ?? [],
      leftOut: hidesStock(session) ? undefined : leftOut(plan, session),
      vxCaption: { ...head.vxCaption, ...Object.fromEntries(names) },
    },
    ...bills,
    sum: { totalNum, ...(!hidesStock(session) && others) },
  };
};

export default {
  'vx-rofa-saveCheckPlan': allow(check.add, once(startPlan)),
  'vx-rofa-copyCheckPlan': allow(check.add, once(copyPlan)),
  'vx-rofa-fetchCheckPlanList': allow(reading, listPlans),
  'vx-rofa-fetchCheckPlanDetail': allow(reading, loadPlan),
  'vx-rofa-dealCheckPlan': allow(check.deal, once(processPlan)),
  'vx-rofa-rollBackCheckPlan': allow(check.rollback, once(rollBackPlan)),
  'vx-rofa-cancellationCheckPlan': allow(anyOf([check.add, check.deal]), once(cancelPlan)),
} satisfies Handlers;
