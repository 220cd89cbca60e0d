/*
 * Checks what a stock check plan tells about the work of others: who changed or deleted a count,
 * which counted lines a later figure has overtaken, and which goods the plan covers or leaves out.
 * Two people are logged in to one shop, and small helpers send their requests and read plans,
 * counts and change records back. The shop is opened once and its records stay from test to test,
 * so a test makes its own plans and sets the stock that it compares. Saving a count leaves the
 * stock alone; processing the plan changes it.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Form, Session } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { find, records, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SHOP = 11;
/**
 * Holds just the business and the shop, which is enough for the lookups here; the cast hides the
 * other fields.
 */
const SESSION = { unitId: 1, shopId: SHOP } as Session;
const OWNER: Session = { ...SESSION, userId: 101, isBoss: true };

let boss: ReturnType<typeof logIn>;
/** Counts, and corrects the stock. */
let receiver: ReturnType<typeof logIn>;
let skus: Form[];

beforeAll(() => {
  openTestShop();
  boss = logIn();
  receiver = logIn('13800000009');
  const isPlain = ({ tenantSpuId }: Form) => {
    const { servFlag, flag } = find('dres_style', tenantSpuId, SESSION) as Form;
    return !servFlag && flag === 1;
  };
  // The map below is keyed by style, so the last colour and size of a style wins and no two
  // entries share a style.
  const all = records('dres_style_detail', {}, SESSION).filter(isPlain);
  // One of each style.
  skus = [...new Map(all.map((sku) => [sku.tenantSpuId, sku])).values()].map(
    ({ tenantSpuId, colorId, sizeId }) => ({ tenantSpuId, colorId, sizeId }),
  );
});
afterAll(closeTestShop);

const stock = ({ tenantSpuId, colorId, sizeId }: Form) =>
  total('stock', SHOP, tenantSpuId, colorId, sizeId);
/**
 * Sets the stock to commitNum instead of adding it. The default person is looked up at the call,
 * when beforeAll has already logged him in.
 */
const setStock = (sku: Form, commitNum: number, who = boss) =>
  who.ask('vx-dres-adjustInv', { invId: SHOP, billDetails: [{ ...sku, commitNum }] });

/**
 * The default form is built anew at each call, so two plans don't share a remark.
 */
const makePlan = (form: Form = { checkType: 5, rem: randomUUID() }): number =>
  boss.ask('vx-rofa-saveCheckPlan', form).val;
/**
 * Without more this makes a new count; with the id and ver of a former one it saves that count
 * again.
 */
const count = (who: typeof boss, planId: number, lines: [sku: Form, num: number][], more?: Form) =>
  who.ask('vx-rofa-saveCheckBill', {
    planId,
    billDetails: lines.map(([sku, commitNum]) => ({ ...sku, commitNum })),
    ...more,
  });
const planOf = (id: number) => boss.ask('vx-rofa-fetchCheckPlanDetail', { id });
const linesOf = (id: number) =>
  boss.ask('vx-rofa-fetchCheckBillDetail', { id }).billDetails as Form[];
const process = (id: number) => boss.ask('vx-rofa-dealCheckPlan', { id });

const changesOf = (modelId: number) =>
  boss.ask('vx-rofa-getBillModifyRecord', { model: 'check_bill', modelId }).rows as Form[];

test('a count says who else has changed it, and from what', () => {
  const [sku, other] = skus;
  const plan = makePlan();
  // Sent along when the receiver saves, so that the count stays the boss's although somebody else
  // changed it.
  const deliver = boss.record.userId;
  const { val: id, ver } = count(boss, plan, [[sku, 5]]);
  // He goes on counting.
  const { ver: later } = count(
    boss,
    plan,
    [
      [sku, 5],
      [other, 2],
    ],
    { id, ver },
  );
  // A second save by the one who counted is no change by others.
  expect(planOf(plan).rows[0].changedBy).toBeUndefined();

  // Only the first line differs, 5 becoming 10, so the record must hold a single update.
  count(
    receiver,
    plan,
    [
      [sku, 10],
      [other, 2],
    ],
    { id, ver: later, deliver },
  );
  expect(planOf(plan).rows[0].vxCaption).toMatchObject({ deliver: '李木子', changedBy: '何平' });
  const [{ vxCaption, details }, ...more] = changesOf(id);
  // One record in all: the boss's own second save, which added a line, isn't among them.
  expect(more).toEqual([]);
  expect(vxCaption.createdBy).toBe('何平');
  expect(details.updates).toMatchObject([{ num: { ov: { val: 5 }, nv: { val: 10 } } }]);
});

test('a count that somebody else has deleted stays in the plan; one’s own slip goes', () => {
  const plan = makePlan();
  // The boss made the first count and the receiver the second; the receiver then deletes both.
  const [taken, slip] = [count(boss, plan, [[skus[0], 5]]), count(receiver, plan, [[skus[1], 5]])];
  for (const { val: id } of [taken, slip]) receiver.ask('vx-rofa-deleteCheckBill', { id });
  const { rows, sum } = planOf(plan);
  // Matching an array also compares its length, so the receiver's own count must be gone
  // altogether. The boss's stays with flag -1 and adds nothing to the sum.
  expect(rows).toMatchObject([{ id: taken.val, flag: -1, vxCaption: { updatedBy: '何平' } }]);
  expect(sum.totalNum).toBe(0);
});

test('what others made of counts is told in a copy of their plan, too', () => {
  const plan = makePlan();
  const [changed, taken] = skus.slice(0, 2).map((sku) => count(boss, plan, [[sku, 5]]));
  const deliver = boss.record.userId;
  count(receiver, plan, [[skus[0], 10]], { id: changed.val, ver: changed.ver, deliver });
  receiver.ask('vx-rofa-deleteCheckBill', { id: taken.val });
  receiver.ask('vx-rofa-cancellationCheckPlan', { id: plan });
  const { rows, sum } = planOf(receiver.ask('vx-rofa-copyCheckPlan', { id: plan }).val);
  // Sorted by flag, the deleted count (-1) comes before the changed one (1), whatever order the
  // plan gives them in.
  const [gone, other] = rows.toSorted((one: Form, two: Form) => one.flag - two.flag);
  expect([gone, other]).toMatchObject([
    { flag: -1, vxCaption: { updatedBy: '何平' } },
    { flag: 1, vxCaption: { changedBy: '何平' } },
  ]);
  expect(changesOf(other.id)).toMatchObject([
    { details: { updates: [{ num: { ov: { val: 5 }, nv: { val: 10 } } }] } },
  ]);
  // Only the changed count adds to the sum, with its 10; the deleted 5 is left out.
  expect(sum.totalNum).toBe(10);
});

test('a count that was overtaken says by whom', () => {
  const [corrected, recounted, plain] = skus;
  for (const sku of skus.slice(0, 3)) setStock(sku, 10);
  const plan = makePlan();
  const { val: id } = count(boss, plan, [
    [corrected, 5],
    [recounted, 5],
    [plain, 5],
  ]);
  expect(planOf(plan).rows[0].overtakenNum).toBe(0);
  // The stock ends at 10 as it began. The line is overtaken all the same, because somebody has
  // said a figure since, not because the total differs.
  setStock(corrected, 9, receiver);
  setStock(corrected, 10, receiver);
  const newer = makePlan();
  // Counts just what the books say, so this plan overtakes the line without any difference to
  // post.
  count(receiver, newer, [[recounted, 10]]);
  process(newer);

  const { billNo: planNo } = find('checkPlan', newer, SESSION) as Form;
  // A direct correction names only the person, a newer plan also its number, and an untouched line
  // has nothing.
  const overtaken = [{ by: '何平' }, { by: '何平', planNo }, undefined];
  expect(linesOf(id).map((line) => line.overtaken)).toEqual(overtaken);
  expect(planOf(plan).rows[0].overtakenNum).toBe(2);
  // It is still told when the plan is done, and what comes later has no part in it.
  process(plan);
  // Begins after the first plan was processed and counts the same 5 that it left, so neither the
  // list nor the stock may change.
  const latest = makePlan();
  count(receiver, latest, [[plain, 5]]);
  process(latest);
  expect(linesOf(id).map((line) => line.overtaken)).toEqual(overtaken);
  // The first plan's 5 counts only for the line that nobody overtook; the other two keep their 10.
  expect([corrected, recounted, plain].map(stock)).toEqual([10, 10, 5]);
});

test('who goes on with a cancelled plan misses nothing that others have counted since it began', () => {
  const [counted, found] = skus;
  for (const sku of [counted, found]) setStock(sku, 10);
  // Only the date is faked, so timers go on as usual.
  vi.useFakeTimers({ toFake: ['Date'] });
  // Two seconds lie between the steps, so that their recorded times differ and their order can be
  // told.
  const later = () => vi.setSystemTime(Date.now() + 2000);
  try {
    later();
    const plan = makePlan({ checkType: 0 });
    count(boss, plan, [[counted, 9]]);
    later();
    // Another plan finds 12 pieces and is processed while the first one is still open.
    const other = makePlan();
    count(receiver, other, [[found, 12]]);
    process(other);
    boss.ask('vx-rofa-cancellationCheckPlan', { id: plan });
    later();
    // The copy has no count of the found goods. Their 12 must stay all the same, as they were
    // counted after the cancelled plan began; the other goods get the 9 of the copied count.
    process(boss.ask('vx-rofa-copyCheckPlan', { id: plan }).val);
  } finally {
    // Has to happen even when a step fails, or later tests would go on with the faked date.
    vi.useRealTimers();
  }
  expect([counted, found].map(stock)).toEqual([9, 12]);
});

test('a plan keeps the goods that it began with', () => {
  const suppliers = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows as Form[];
  const [first, second] = suppliers.map(({ id }) => id);
  const [gone, found, stays, comes] = skus.slice(4, 8);
  const give = ({ tenantSpuId: id }: Form, orgSuppId: number) =>
    boss.ask('vx-dres-saveGoods', { id, spuExtraDto: { orgSuppId } });
  // Three styles start with the first supplier and one with the second; after the plan is made,
  // two leave the first supplier and the fourth joins it.
  for (const sku of [gone, found, stays]) give(sku, first);
  give(comes, second);
  for (const sku of [gone, found, stays, comes]) setStock(sku, 15);
  const plan = makePlan({ checkType: 3, spuSuppIds: [first] });
  for (const sku of [gone, found]) give(sku, second);
  give(comes, first);

  const { movedSpuIds } = planOf(plan).main;
  // Both sides are sorted in the same way, so the order of the answer doesn't matter.
  expect(movedSpuIds.toSorted()).toEqual([gone.tenantSpuId, found.tenantSpuId].toSorted());
  count(boss, plan, [[found, 14]]);
  process(plan);
  // Goods that left the supplier still belong to the plan: uncounted they drop to 0, counted they
  // get 14. Goods that joined later keep their 15.
  expect([gone, found, stays, comes].map(stock)).toEqual([0, 14, 0, 15]);
});

test('a plan says what lies in the shop and isn’t counted', () => {
  const [putAway, stopped] = skus.slice(9, 11);
  const leftOut = (form: Form) => planOf(makePlan(form)).main.leftOut;
  const all = { checkType: 0 };
  // Taken first, because the shop may already have goods that are left out; only the increase is
  // compared.
  const before = leftOut(all);
  const nums = ({ tenantSpuId }: Form) =>
    boss.ask('vx-dres-spu-list', { id: tenantSpuId }).rows[0].invNum as number;
  for (const sku of [putAway, stopped]) setStock(sku, 7);
  // Read for the whole style instead of taking the 7, since its other colours and sizes may have
  // pieces too.
  const [seasonalNum, stoppedNum] = [putAway, stopped].map(nums);
  const range = ({ tenantSpuId }: Form) => ({ spuRange: { tenantSpuIds: String(tenantSpuId) } });
  boss.ask('vx-inv-trans-toSeasonalInv', range(putAway));
  boss.ask('vx-dres-spu-disableByWhere', range(stopped));
  expect(leftOut(all)).toEqual({
    seasonalNum: before.seasonalNum + seasonalNum,
    stoppedNum: before.stoppedNum + stoppedNum,
  });
  expect(leftOut({ checkType: 5, rem: 'some' })).toBeUndefined();
});

test('what a check takes below its bound is told, and what it finds of stopped goods is in use again', () => {
  const [missing, found] = skus.slice(12, 14);
  const told = () => records('message', { tagOne: 'invWarning', userId: 101 }, SESSION);
  setStock(missing, 10);
  const { tenantSpuId: id } = missing;
  // What the style has besides these ten. With a bound of 8 more than that, ten pieces lie above
  // it and the five counted below lie under it.
  const others = boss.ask('vx-dres-spu-list', { id }).rows[0].invNum - 10;
  update('dres_style', id, { invWarnMin: 8 + others }, OWNER);
  const before = told().length;
  const plan = makePlan();
  count(boss, plan, [
    [missing, 5],
    [found, stock(found) + 3],
  ]);
  // Nothing of it was left, so it has stopped by itself meanwhile.
  const { ver } = find('dres_style', found.tenantSpuId, SESSION) as Form;
  // The version is read first, because stoppedInVer is set to one more than it.
  update('dres_style', found.tenantSpuId, { flag: 0, stoppedInVer: ver + 1 }, OWNER);
  process(plan);
  expect(told()).toHaveLength(before + 1);
  expect(told().at(-1)?.body.goods).toMatchObject([{ id }]);
  // The count found three pieces more than the books had, which puts the stopped style in use
  // again.
  expect(find('dres_style', found.tenantSpuId, SESSION)?.flag).toBe(1);
});
