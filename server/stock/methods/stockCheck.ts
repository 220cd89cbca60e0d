import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { checkInForce, guardStock } from '../../bill/bill';
import { checkShops, ownShopIfNeeded } from '../../bill/billList';
import { checkDay } from '../../bill/payments';
import { saveCsv } from '../../core/documents/files';
import { shopParam } from '../../core/params';
import { allow, anyOf, may, maySee, type Right } from '../../core/people/rights';
import {
  type Form,
  type Handler,
  refuse,
  refuseEnded,
  type Session,
} from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { caption, idsNamed, withCaptions } from '../../core/records/captions';
import { rows, run } from '../../core/records/db';
import { post, total } from '../../core/records/ledger';
import { nextBillNo } from '../../core/records/nextBillNo';
import { once } from '../../core/records/once';
import {
  belongsToShop,
  type Condition,
  dateText,
  find,
  get,
  insert,
  listRecords,
  type Rec,
  records,
  roundMoney,
  update,
} from '../../core/records/record';
import { say } from '../../core/texts/say';
import { finishTask } from '../../core/work/tasks';
import { bringBack } from '../../goods/deletedGoods';
import { allStyles } from '../../goods/styleFilter';
import { isKnownIn } from '../../goods/styleShops';
import { comesIn, styleOf } from '../../goods/styles';
import {
  bookDifferences,
  type CheckedSku,
  checkedSkus,
  checkedStyles,
  correctOtherCounts,
  hidesStock,
  idsOfScope,
  isShown,
  ONLY_COUNTED,
  PLAN,
  planSums,
  planUpon,
  SCOPES,
  type Shown,
  scopeFields,
  scopeOf,
} from '../checks';

const { check } = Features;

belongsToShop('checkPlan', 'checkBill');

interface CheckLine {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  num: number;
  stockNum: number;
  rem: string;
  isSettled: number;
  countedAt: number;
}

// --- Plans -------------------------------------------------------------------------------------

/** A type with the lists that it takes; one without a choice would count the whole shop. */
const LISTS_OF_TYPE: Record<number, readonly string[]> = {
  1: ['spuClassIds'],
  2: ['spuBrandIds'],
  3: ['spuSuppIds'],
  4: ['spuClassIds', 'spuBrandIds', 'spuSuppIds'],
  6: ['spuSeasonIds'],
};

const savePlan: Handler = (form, session) => {
  const shopId = Number(form.shopId) || session.shopId;
  if (shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  const checkType = Number(form.checkType ?? 0);
  if (![0, ONLY_COUNTED].includes(checkType) && !LISTS_OF_TYPE[checkType]) {
    refuse('盘点类型不正确');
  }
  const lists = LISTS_OF_TYPE[checkType] ?? [];
  const scopes = Object.fromEntries(
    scopeFields.map((field) => [field, lists.includes(field) ? idsOfScope(form[field]) : []]),
  );
  if (lists.length && !Object.values(scopes).some(({ length }) => length)) {
    refuse('请选择盘点范围');
  }
  const proDate = dateText();
  const billNo = nextBillNo('PD', proDate, session);
  const fields = { shopId, checkType, ...scopes, proDate, hasDiff: 0, diffNum: 0, billNo };
  return { val: insert('checkPlan', { ...fields, rem: form.rem ?? '' }, session).id, billNo };
};

/** Whoever counts what is at hand goes on in the plan that he left empty. */
const startPlan: Handler = (form, session) => {
  const { userId: createdBy, shopId } = session;
  const own = { flag: PLAN.open, checkType: ONLY_COUNTED, shopId, createdBy };
  const isQuick = Number(form.checkType) === ONLY_COUNTED && !form.rem;
  const empty = isQuick
    ? records('checkPlan', own, session).findLast(
        (plan) => !plan.rem && !records('checkBill', { planId: plan.id }, session).length,
      )
    : undefined;
  if (!empty || (form.shopId && Number(form.shopId) !== shopId)) return savePlan(form, session);
  const { id, billNo } = update('checkPlan', empty.id, { proDate: dateText() }, session);
  return { val: id, billNo };
};

const STATES: Record<number, string> = {
  [PLAN.open]: '还未处理',
  [PLAN.processed]: '已处理',
  [PLAN.cancelled]: '已作废',
};

/** A plan of this shop, in the state that the step needs. */
function planFor(id: unknown, state: number, session: Session) {
  const plan = get('checkPlan', id, session);
  if (plan.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (plan.flag !== state) refuseEnded(`盘点计划${plan.billNo}${STATES[plan.flag]}`);
  return plan;
}

const processPlan: Handler = ({ id, bizDate }, session) => {
  const plan = planFor(id, PLAN.open, session);
  const day = String(bizDate || dateText()).slice(0, 10);
  checkDay(day);
  const { profitNum, lossNum } = planSums(plan, session);
  bookDifferences(plan, day, session);
  correctOtherCounts(plan, 1);
  bringBack(surplusOf(plan), session);
  const hasDiff = profitNum || lossNum ? 1 : 2;
  const diffNum = roundMoney(profitNum + lossNum);
  update('checkPlan', plan.id, { flag: PLAN.processed, bizDate: day, diffNum, hasDiff }, session);
  finishTask('execCheckP', session);
  return { val: plan.id };
};

const surplusOf = (plan: Rec<'checkPlan'>) =>
  rows<CheckedSku>('SELECT * FROM checkResult WHERE plan = ? AND diffNum > 0', plan.id);

const rollBackPlan: Handler = ({ id }, session) => {
  const plan = planFor(id, PLAN.processed, session);
  const later = planUpon(plan);
  if (later) refuse(`盘点计划${later}在此之后处理了相同货品，请先撤销${later}`);
  guardStock(plan.shopId, surplusOf(plan), session, () => post(plan.id, plan.bizDate, []));
  correctOtherCounts(plan, -1);
  run('DELETE FROM checkResult WHERE plan = ?', plan.id);
  update('checkPlan', plan.id, { flag: PLAN.open, diffNum: 0, hasDiff: 0 }, session);
  finishTask('execCheckP', session);
  return { val: plan.id };
};

const cancelPlan: Handler = ({ id }, session) => {
  const plan = planFor(id, PLAN.open, session);
  update('checkPlan', plan.id, { flag: PLAN.cancelled }, session);
  finishTask('cancCheckP', session);
  return { val: plan.id };
};

/** What was counted counts on, against what the shop had then. */
const copyPlan: Handler = ({ id }, session) => {
  const plan = planFor(id, PLAN.cancelled, session);
  const saved = savePlan(plan, session) as { val: number };
  for (const { id: former, ...bill } of records('checkBill', { planId: plan.id }, session)) {
    const billNo = nextBillNo('PC', dateText(), session);
    const copy = insert('checkBill', { ...bill, planId: saved.val, billNo, ver: 1 }, session);
    run(
      `INSERT INTO checkLine SELECT ?, tenantSpuId, colorId, sizeId, ?, place, num, stockNum, rem,
         isSettled, countedAt FROM checkLine WHERE bill = ?`,
      saved.val,
      copy.id,
      former,
    );
  }
  return saved;
};

const ids = (list: unknown[]) => JSON.stringify(list);

const COUNTS =
  'id IN (SELECT plan FROM checkLine WHERE tenantSpuId IN (SELECT value FROM json_each(?)))';
const NAMED = `(instr(lower(json_extract(data, '$.billNo')), ?)
  OR instr(lower(ifnull(json_extract(data, '$.rem'), '')), ?)
  OR json_extract(data, '$.createdBy') IN (SELECT value FROM json_each(?))
  OR id IN (SELECT json_extract(bill.data, '$.planId') FROM rec bill
    WHERE bill.kind = 'checkBill' AND bill.flag = 1
    AND instr(lower(ifnull(json_extract(bill.data, '$.rem'), '')), ?))
  OR ${COUNTS})`;

/** A plan is found by its number, its maker, a remark, or by goods that were counted under it. */
function isNamed(word: string, session: Session): Condition {
  const styles = [...allStyles(session).values()].filter(({ name, code }) =>
    [name, code].some((text) => String(text).toLowerCase().includes(word)),
  );
  const people = idsNamed('createdBy', word, session).map(Number);
  return [NAMED, word, word, ids(people), word, ids(styles.map(({ id }) => id))];
}

const wordsOf = ({ searchKey, searchToken }: Form) =>
  String(searchKey || searchToken || '')
    .split(/\s+/)
    .filter(Boolean);

/** Who isn't told the stock isn't told the difference either. */
const openHead = (head: Form, session: Session): Form => {
  if (!hidesStock(session)) return head;
  const { diffNum: _diff, hasDiff: _has, profitLose: _lose, ...rest } = head;
  return rest;
};

const listPlans: Handler = (given, session) => {
  const { searchKey: _key, searchToken: _token, ...form } = ownShopIfNeeded(given, session);
  if (form.hasDiff && hidesStock(session)) refuse('您当前暂无该权限');
  const words = wordsOf(given);
  const open = `${PLAN.open},${PLAN.processed}`;
  return listRecords('checkPlan', { ...form, flag: form.flag || open }, session, {
    orderBy: 'id desc',
    ignore: ['showDel', 'tenantSpuId'],
    conditions: ({ tenantSpuId }) => [
      ...(Number(tenantSpuId) > 0 ? [[COUNTS, ids([Number(tenantSpuId)])] as Condition] : []),
      ...words.map((word) => isNamed(word.toLowerCase(), session)),
    ],
    each: (plan) => ({
      ...openHead(plan, session),
      ...(words.length && { matchedTokens: words }),
    }),
  });
};

function seenPlan({ planId, id }: Form, session: Session) {
  const plan = get('checkPlan', planId ?? id, session);
  checkShops([plan.shopId], session);
  return plan;
}

const loadPlan: Handler = (form, session) => {
  const plan = seenPlan(form, session);
  const [head] = withCaptions([plan], session);
  const names = SCOPES.map(([field, of]) => [
    field,
    field === 'spuSuppIds' && !maySee(Generals.provider, session)
      ? ''
      : caption(of, idsOfScope(plan[field]).join(), session),
  ]);
  const { pageNo, pageSize } = form;
  const bills = listRecords('checkBill', { pageNo, pageSize, planId: plan.id }, session, {
    optional: ['planId'],
    each: (bill) => openHead(bill, session),
  });
  const { totalNum, ...others } = planSums(plan, session);
  return {
    main: {
      ...openHead(head, session),
      vxCaption: { ...head.vxCaption, ...Object.fromEntries(names) },
    },
    ...bills,
    sum: { totalNum, ...(!hidesStock(session) && others) },
  };
};

// --- Bills -------------------------------------------------------------------------------------

const keyOf = ({ tenantSpuId, colorId, sizeId }: Form) =>
  [tenantSpuId, Number(colorId) || 0, Number(sizeId) || 0].join('_');

const linesOf = (bill: number) =>
  rows<CheckLine>('SELECT * FROM checkLine WHERE bill = ? ORDER BY place', bill);

/** The lines as they are kept: each with what the shop had when it was counted. */
function countedLines(
  given: Form[],
  plan: Rec<'checkPlan'>,
  former: CheckLine[],
  session: Session,
) {
  const isWanted = scopeOf(plan);
  const mayOwe = shopParam('inv_check_allownegative', session) === '1';
  const known = new Map(former.map((line) => [keyOf(line), line]));
  const lines = new Map<string, CheckLine>();
  for (const { commitNum, beforeNum, rem, ...sku } of given) {
    const style = styleOf(sku.tenantSpuId, session) ?? refuse('货品不存在');
    const { id: tenantSpuId, name, code } = style;
    if (style.servFlag === 1 || !isKnownIn(style, plan.shopId)) refuse(`${name}(${code})不能盘点`);
    if (isWanted && !isWanted(style)) refuse(`${name}(${code})不在盘点计划内`);
    if (commitNum === '' || commitNum == null) refuse('金额或数量不正确');
    const key = keyOf(sku);
    const num = sum([lines.get(key)?.num ?? 0, amount(commitNum)]);
    const colorId = Number(sku.colorId) || 0;
    const sizeId = Number(sku.sizeId) || 0;
    const inStock = total('stock', plan.shopId, tenantSpuId, colorId, sizeId);
    // Pieces of a colour that the style no longer has can still be counted.
    if (!comesIn(style, colorId, sizeId) && !inStock && !known.has(key)) {
      refuse(`${name}(${code})没有此颜色尺码`);
    }
    // Sales go on between a count and its save, and only the device knows what there was then.
    const stockNum = beforeNum == null || beforeNum === '' ? inStock : amount(beforeNum);
    lines.set(key, {
      tenantSpuId,
      colorId,
      sizeId,
      num,
      stockNum,
      rem: String(rem ?? ''),
      isSettled: 0,
      countedAt: Date.now(),
    });
  }
  for (const [key, line] of lines) {
    if (line.num < 0 && !mayOwe) refuse('盘点数量不能小于0');
    const before = known.get(key);
    // Counted anew, it is compared with what the shop has now.
    if (before?.num !== line.num) continue;
    line.stockNum = before.stockNum;
    line.isSettled = before.isSettled;
    line.countedAt = before.countedAt;
  }
  return [...lines.values()];
}

/** Who processes the plan has to have seen them. */
const countsChanged = (plan: Rec<'checkPlan'>, session: Session) =>
  update('checkPlan', plan.id, {}, session);

const saveCheck: Handler = (form, session) => {
  const plan = planFor(form.planId, PLAN.open, session);
  const given = (form.billDetails ?? []) as Form[];
  if (!Array.isArray(given) || !given.length) refuse('货品不能为空');
  const old = Number(form.id) > 0 ? find('checkBill', form.id, session) : undefined;
  if (Number(form.id) > 0 && old?.planId !== plan.id) refuse('盘点单不存在或已被删除');
  if (old) checkInForce(old);
  const lines = countedLines(given, plan, old ? linesOf(old.id) : [], session);
  const deliver = Number(form.deliver) || session.userId;
  get('hr_staff', deliver, session);
  const fields = {
    planId: plan.id,
    shopId: plan.shopId,
    deliver,
    rem: String(form.rem ?? ''),
    totalNum: sum(lines.map(({ num }) => num)),
    profitLose: lines.some(({ num, stockNum }) => num !== stockNum) ? 1 : 0,
  };
  const billNo = old?.billNo ?? nextBillNo('PC', dateText(), session);
  const saved = old
    ? update('checkBill', old.id, fields, session)
    : insert('checkBill', { ...fields, proDate: dateText(), billNo }, session);
  run('DELETE FROM checkLine WHERE bill = ?', saved.id);
  for (const [place, line] of lines.entries()) {
    run(
      'INSERT INTO checkLine VALUES(?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)',
      plan.id,
      line.tenantSpuId,
      line.colorId,
      line.sizeId,
      saved.id,
      place,
      line.num,
      line.stockNum,
      line.rem,
      line.isSettled,
      line.countedAt,
    );
  }
  countsChanged(plan, session);
  return { val: saved.id, billNo, ver: saved.ver, createdDate: saved.createdDate };
};

const deleteCheck: Handler = ({ id }, session) => {
  const bill = get('checkBill', id, session);
  const plan = planFor(bill.planId, PLAN.open, session);
  if (bill.flag !== 1) refuse('盘点单不存在或已被删除');
  // It can still be looked at, but counts nothing.
  run('UPDATE checkLine SET plan = -plan WHERE bill = ?', bill.id);
  countsChanged(plan, session);
  return { val: update('checkBill', bill.id, { flag: -1 }, session).id };
};

/** What people read of a style. */
function describe(tenantSpuId: number, session: Session) {
  const { code = '', name = '', docId = '', unit }: Form = styleOf(tenantSpuId, session) ?? {};
  return { tenantSpuId, dresCode: code, dresName: name, docId, unit };
}

const loadCheck: Handler = ({ id }, session) => {
  const bill = get('checkBill', id, session);
  checkShops([bill.shopId], session);
  const isHidden = hidesStock(session);
  const lines = linesOf(bill.id).map(({ tenantSpuId, colorId, sizeId, num, stockNum, rem }) => {
    const sku = { ...describe(tenantSpuId, session), colorId, sizeId, commitNum: num, rem };
    return isHidden ? sku : { ...sku, stockNum, diffNum: roundMoney(num - stockNum) };
  });
  const [head] = withCaptions([bill], session);
  return { ...openHead(head, session), billDetails: withCaptions(lines, session) };
};

/** Its plan says whether what nobody counted is set to 0. */
const IS_PARTIAL = `json_extract(data, '$.planId') IN (SELECT id FROM rec
  WHERE kind = 'checkPlan' AND json_extract(data, '$.checkType') = ?)`;

/** The shop's bills over all plans; the goods of each stand on its own page. */
const listBills: Handler = (given, session) => {
  const form = ownShopIfNeeded(given, session);
  if (form.profitLose && hidesStock(session)) refuse('您当前暂无该权限');
  return listRecords('checkBill', { ...form, flag: form.flag || 1 }, session, {
    orderBy: 'id desc',
    sum: ['totalNum'],
    search: ['billNo', 'deliver', 'rem'],
    ignore: ['clearOutFlag'],
    optional: ['planId', 'deliver', 'profitLose'],
    conditions: ({ clearOutFlag }) =>
      ['', undefined].includes(clearOutFlag)
        ? []
        : [[Number(clearOutFlag) ? `NOT ${IS_PARTIAL}` : IS_PARTIAL, ONLY_COUNTED]],
    each: (bill) => openHead(bill, session),
  });
};

// --- What a plan comes to ----------------------------------------------------------------------

const skuRow = ({ num, diffNum, ...sku }: CheckedSku, isHidden: boolean) => ({
  colorId: sku.colorId,
  sizeId: sku.sizeId,
  isCounted: sku.isCounted,
  commitNum: num,
  ...(!isHidden && { stockNum: roundMoney(num - diffNum), diffNum }),
});

const summary =
  (only?: Shown): Handler =>
  (form, session) => {
    const plan = seenPlan(form, session);
    const shown = only ?? (isShown(form.loadType) ? form.loadType : 'all');
    const isHidden = hidesStock(session);
    if (isHidden && shown === 'diff') refuse('您当前暂无该权限');
    const found = checkedStyles(plan, form, shown, session);
    const { totalNum, ...differences } = found.sum;
    const list = found.rows.map(({ tenantSpuId, num, diffNum, skus }) => ({
      ...describe(tenantSpuId, session),
      commitNum: roundMoney(num),
      ...(!isHidden && { stockNum: roundMoney(num - diffNum), diffNum: roundMoney(diffNum) }),
      details: withCaptions(
        skus.map((sku) => skuRow(sku, isHidden)),
        session,
      ),
    }));
    return {
      rows: withCaptions(list, session),
      total: found.total,
      sum: {
        totalNum,
        ...(!isHidden && {
          ...differences,
          ...(maySee(Generals.purprice, session) && found.worth()),
        }),
      },
    };
  };

const STOCK_COLUMNS = [
  { field: 'stockNum', title: '库存' },
  { field: 'diffNum', title: '盈亏' },
];

const exportSummary: Handler = (form, session) => {
  const plan = seenPlan(form, session);
  const isHidden = hidesStock(session);
  const shown = isShown(form.loadType) && !isHidden ? form.loadType : 'all';
  const table = {
    title: `盘点汇总${plan.billNo}`,
    columns: [
      { field: 'dresCode', title: '款号' },
      { field: 'dresName', title: '品名' },
      { field: 'color', title: '颜色' },
      { field: 'size', title: '尺码' },
      { field: 'commitNum', title: '盘点数' },
      ...(isHidden ? [] : STOCK_COLUMNS),
    ],
    rows: checkedSkus(plan, shown, session).map((sku) => ({
      ...describe(sku.tenantSpuId, session),
      ...skuRow(sku, isHidden),
      color: caption('colorId', sku.colorId, session),
      size: caption('sizeId', sku.sizeId, session),
      commitNum: sku.isCounted ? sku.num : say('未盘'),
    })),
  };
  return { val: saveCsv(table, session) };
};

/** Whoever counts has to see the plan as well. */
const reading: Right = (_form, session) => (may(check.add, session) ? [] : check.query);

export default {
  'vx-rofa-saveCheckPlan': allow(check.add, once(startPlan)),
  'vx-rofa-copyCheckPlan': allow(check.add, once(copyPlan)),
  'vx-rofa-fetchCheckPlanList': allow(reading, listPlans),
  'vx-rofa-fetchCheckPlanDetail': allow(reading, loadPlan),
  'vx-rofa-dealCheckPlan': allow(check.deal, once(processPlan)),
  'vx-rofa-rollBackCheckPlan': allow(check.rollback, once(rollBackPlan)),
  'vx-rofa-cancellationCheckPlan': allow(anyOf([check.add, check.deal]), once(cancelPlan)),

  'vx-rofa-saveCheckBill': allow(check.add, once(saveCheck)),
  'vx-rofa-deleteCheckBill': allow(check.add, once(deleteCheck)),
  'vx-rofa-fetchCheckBillDetail': allow(reading, loadCheck),
  'vx-rofa-checkBill-list': allow(reading, listBills),
  'vx-rofa-loadCheckedSkus': allow(reading, (form, session) => ({
    rows: rows(
      `SELECT tenantSpuId, colorId, sizeId, sum(num) num FROM checkLine WHERE plan = ?
       GROUP BY tenantSpuId, colorId, sizeId`,
      seenPlan(form, session).id,
    ),
  })),

  'vx-rofa-fetchCheckPlanPL': allow(reading, summary()),
  'vx-rofa-fetchUnCheckGoods': allow(reading, summary('unCheck')),
  'vx-rofa-exportBillForSkuListByPlanId': allow(reading, exportSummary),
} satisfies Record<string, Handler>;
