/*
 * Checks what the shop's readings say after records are stopped or renamed. The setup collects the
 * forms that the boss can send without changing anything and keeps their answers as a baseline.
 * Each test then changes records inside undone, reads everything again there and compares the two
 * sets of answers place by place, a place being a method name with the path of fields below it.
 * The baseline is shared, so changes must not outlast their test, and places that differ without
 * any change are found first and left out.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { NEEDS_CONSENT } from '../src/bill/saveRefusals';
import { callAs } from './call';
import type { Form, Session } from './core/people/session';
import { rows } from './core/records/db';
import { dateText, type Rec, records, update } from './core/records/record';
import type { Kind } from './core/records/recordFields';
import { attempt, changes, openFullShop, undone } from './everyForm';
import { closeTestShop } from './testShop';

let boss: Session;
/** All that can be read: with the forms of the boss, and lists with their rows of a year. */
let readings: [method: string, form: Form][];
/**
 * The answers of readings from before any change, matched by index, so neither list may be
 * reordered or filtered alone.
 */
let before: unknown[];
/** Places that say something else each time. */
let unsteady: Set<string>;

const readAll = () => readings.map(([name, form]) => attempt(boss, name, form).data);

beforeAll(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  const full = openFullShop();
  boss = full.boss;
  const proDateGte = `${Number(dateText().slice(0, 4)) - 1}-01-01`;
  // Each form is tried as it stands and once more over a long span of days, so one method can be
  // in readings twice.
  readings = [...full.formsOfBoss].flatMap(([name, form = {}]) => {
    // A talk goes on by itself.
    if (name.startsWith('vx-assistant-')) return [];
    // An id would narrow the second try to one record, and only the conditions of a list are
    // wanted there.
    const { id: _id, hashKey: _key, ...conditions } = form;
    const year = { ...conditions, proDateGte, proDateLte: dateText() };
    return [form, year].flatMap((one): typeof readings => {
      // The counter of changes tells readings from writings: a form whose attempt has moved it by
      // the time the callback runs is dropped, whatever its method is called.
      const start = changes();
      let isReading = false;
      const { code, data } = attempt(boss, name, one, () => {
        isReading = changes() === start;
      });
      // The wider form is kept just when it brings rows. Otherwise it would add nothing to the
      // plain one.
      return code === 0 && isReading && (one === form || data?.rows?.length) ? [[name, one]] : [];
    });
  });
  // Answers say when something was saved, and a second may pass meanwhile.
  vi.setSystemTime(Date.now());
  // The order matters: changedPlaces compares with before, so that has to be filled first. Nothing
  // has been changed between the two readings, so whatever differs now is unsteady.
  before = readAll();
  unsteady = new Set(changedPlaces());
});
afterAll(() => {
  vi.useRealTimers();
  closeTestShop();
});

type Compare = (one: unknown, other: unknown) => boolean;

/**
 * Lists whose entries all have an id are compared record by record, so a row that vanishes or
 * moves doesn't shift the others against each other. With a repeated id the last entry counts, and
 * an empty list becomes an empty object. Anything else passes through as it is.
 */
const byId = (part: unknown): Form =>
  Array.isArray(part) && part.every((one) => one?.id)
    ? Object.fromEntries(part.map((one) => [one.id, one]))
    : (part as Form);

/** The places of two answers whose texts and numbers a test finds fault with. */
function faults(one: unknown, other: unknown, isFault: Compare, path: string): string[] {
  // Once one side is missing, empty or plain, there is nothing to descend into. A row that has
  // gone is therefore judged as a whole and reported under the path of its list.
  if (!one || !other || typeof one !== 'object' || typeof other !== 'object') {
    return isFault(one, other) ? [path] : [];
  }
  const [a, b] = [byId(one), byId(other)];
  // Names from both sides are walked, so added fields count as well as lost ones. Indexes and ids
  // are left out of the path: rows, 17, name becomes ".rows.name", the same place for each row.
  return [...new Set([...Object.keys(a), ...Object.keys(b)])].flatMap((name) =>
    faults(a[name], b[name], isFault, Number(name) >= 0 ? path : `${path}.${name}`),
  );
}

/**
 * Reads everything again and must run while the changes are still in force. While the setup is
 * working out unsteady it is still undefined, hence the optional call, and nothing is filtered
 * then.
 */
function placesWhere(isFault: Compare) {
  const found = readAll().flatMap((data, at) =>
    faults(before[at], data, isFault, readings[at][0].replace('vx-', '')),
  );
  return [...new Set(found)].filter((place) => !unsteady?.has(place));
}

/** What any change of a record changes, and the switch itself. */
const OF_THE_SWITCH =
  /\.(ver|flag|stoppedShops|flagName|groupFlag|updatedBy|updatedDate|lastSyncTime)$/;
/**
 * The pattern is tied to the end of the path, so ".rows.flag" is dropped while a field below
 * something called flag would stay.
 */
const changedPlaces = () =>
  placesWhere((one, other) => one !== other).filter((place) => !OF_THE_SWITCH.test(place));

/**
 * How things of a kind are stopped, where there is a method for it, and what tells of it: lists to choose from, and
 * what is counted today.
 */
const STOPPED: [things: string, Kind, method: string, tellers: string[]][] = [
  [
    'customers',
    'sc_user_cust',
    'vx-mdm-user-cust-disable',
    [
      'amkt-findByLabelId',
      'mdm-fetchCustomerOperationsForNums',
      'mdm-fetchCustomerOperationsRuleList.rows.custNum',
      'mdm-listCustForCouponV2',
      'mdm-listCustWithoutVip',
      'rofa-changeLog-listByCust',
      'rofa-customerOperations-listCustByRule',
      'rofa-fetchCustomerAnalyseDataWithScore',
      'rofa-fetchListCustForCoup',
      'rofa-fetchSpuIntelligentCustomers',
      'rofa-index-diary.userCustSumDiary.sumNum',
      'rofa-market-home.vip.freeVipCustNum',
    ],
  ],
  [
    'suppliers',
    'sc_org_supp',
    'vx-mdm-org-disable',
    // Nobody stands for the sender of a receipt any more, and nothing is to be ordered from them.
    [
      'mp-getUserShopBuyData.supp',
      'mp-shopList.dataList.supp',
      'rofa-chain-supp-list',
      'rofa-fetchSpuReplenishmentList.rows.skus',
      'rofa-loadAItoragePreData.compId',
      'rofa-loadOrcStoragePreData.compId',
      'rofa-loadScanOrderPreData.compId',
      'rofa-loadScanPreData.compId',
      'rofa-serviceAccount-bind',
      'rofa-ticketBrief-list.rows',
    ],
  ],
  [
    'people',
    'hr_staff',
    '',
    [
      'mdm-attendance-stat',
      'mdm-fetchChainStaffList',
      'mdm-loadAuthorizationList.rows.staffs',
      'mdm-loadSpecialAuthList.staffList',
      'rofa-achieveGoal-findYear.rows',
      // Who has sold nothing stands there for his goal.
      'rofa-fetchStatisticsStaffPerformanceData.rows',
      'rofa-fetchStatisticsStaffPerformanceData.total',
      'rofa-payNotifyConfig.shopStaffsList.staffs',
    ],
  ],
  ['positions', 'role', 'vx-om-role-disable', []],
  [
    'goods',
    'dres_style',
    '',
    [
      'dres-spu-list.sum.inValid',
      'rofa-area-diary-for-diary.goodsDiary',
      'rofa-chain-spu-listReplenishmentProposal',
      'rofa-fetchDayEndSum.goods',
      'rofa-fetchMatStatisticsUnsalesData',
      'rofa-fetchSmartTagGoods',
      'rofa-fetchSpuReplenishmentList',
      'rofa-fetchStatUnsalableDataV2',
      'rofa-getBeginnerTasks.compulsory.state',
      'rofa-index-diary.invDiary',
      'rofa-operations-assistant-marketSpuList',
      'rofa-trend-diary.goodsQuota.stockMoney.current',
      'rofa-trend-diary.goodsQuota.stockMoney.linkRatio',
      'rofa-trend-diary.goodsQuota.stockNum.current',
      'rofa-trend-diary.goodsQuota.stockNum.linkRatio',
      'rofa-trend-diary.goodsQuotaShops.stockMoney.current',
      'rofa-trend-diary.goodsQuotaShops.stockMoney.linkRatio',
      'rofa-trend-diary.goodsQuotaShops.stockNum.current',
      'rofa-trend-diary.goodsQuotaShops.stockNum.linkRatio',
    ],
  ],
  ['classes', 'dres_style_class', 'vx-dres-class-disable', ['dres-class-getById.stoppedWith']],
  ['accounts', 'account', 'vx-fin-acct-disable', ['fin-acct-list-by-tenantReal.rows.defaultFlag']],
  [
    'coupons',
    'coupon',
    'vx-rofa-coupon-disable',
    [
      'rofa-fetchListForSeller',
      // Rules say that they give nothing any more.
      ...['birthdayCoupPlan', 'memberDayCoupPlan', 'newUserCoupPlan', 'rechargeCoupsPlan'].map(
        (plan) => `rofa-giveCoupsPlan.${plan}.endedFlag`,
      ),
      'rofa-market-home.coupon.ingNum',
      'rofa-simulateBirthdayGrantCoup',
    ],
  ],
  ['paid ranks', 'svip', 'vx-rofa-svip-disable', []],
  ['visit passes', 'offeredCard', 'vx-rofa-timesCard-stop', []],
  ['activities', 'activity', 'vx-act-disable', []],
  ['carriers', 'logistics', 'vx-mdm-org-disable', []],
  ['entries of dictionaries', 'sc_dict', 'vx-config-disable-dict', ['mdm-cust-rule-get.rows']],
];

/**
 * Kinds without a method get their flag set directly. Otherwise the method may first ask for
 * consent: its message is then sent back as the consent, with a new hashKey, and that second call
 * has to succeed.
 */
function stop(kind: Kind, id: number, method: string) {
  if (!method) return void update(kind, id, { flag: 0 }, boss);
  const ask = (consent?: string) => callAs(boss, method, { id, consent, hashKey: randomUUID() });
  const { code, msg } = ask();
  if (code === NEEDS_CONSENT) expect(ask(msg).code).toBe(0);
}

test.each(STOPPED)('sums and names stay when %s are stopped', (_things, kind, method, tellers) => {
  const places = undone(() => {
    // Coupons are picked by flag 0, the other kinds by flag 1.
    const inUse = records(kind, { flag: kind === 'coupon' ? 0 : 1 }, boss);
    // The boss is spared because the readings are made in his session.
    for (const { id } of inUse) if (id !== boss.userId) stop(kind, id, method);
    return changedPlaces();
  });
  // Whoever has sold nothing yet in a month has no figures once he is stopped.
  const told = places.filter((place) => !place.startsWith('rofa-sellerAchieve-get.monthlyGoal'));
  // Each place is shortened to the first teller it begins with, so "mp-shopList.dataList.supp"
  // also stands for longer field names such as suppId. A place without a teller stays whole and
  // fails the comparison. So does a teller that no place matches any more, which keeps the lists
  // exact in both directions. The result is sorted, so tellers must be written in sorted order.
  const expected = told.map((place) => tellers.find((one) => place.startsWith(one)) ?? place);
  expect([...new Set(expected)].sort()).toEqual(tellers);
});

/** The fields that a new name changes. */
const NAMED: [Kind, ...string[]][] = [
  ['sc_user_cust', 'userName'],
  ['sc_org_supp', 'name', 'nameShort'],
  ['hr_staff', 'userName', 'nickName'],
  ['shop', 'name', 'nameShort'],
  ['role', 'name'],
  ['account', 'name'],
  ['dres_style', 'name', 'code'],
  ['dres_style_class', 'name'],
  ['spuGroup', 'name'],
  ['svip', 'name'],
  ['offeredCard', 'title'],
  ['activity', 'actName'],
  ['custLabel', 'labelName'],
  ['customerCrowd', 'name'],
  ['logistics', 'name'],
  ['sc_dict', 'codeName'],
];

/** What was sold under a name, and what somebody typed who signed in for work. */
const STAYS = [
  'rofa-svipBill-getFull.main.svipName',
  'rofa-timesCardRecharge-getFull.main.title',
  'rofa-timesCardRecharge-getFull.details.vxCaption.timesCardId',
  'rofa-custTimesCard-list.rows.title',
  'rofa-custTimesCard-holders.rows.title',
  'mdm-attendance-stat.rows.nickName',
  'mdm-attendance-findEmployees.rows.nickName',
];

// Renames the records of many kinds at once and looks for answers that still carry a former name.
test('no reading has an old name', () => {
  const others = rows<{ data: string }>('SELECT data FROM rec WHERE unitId <> 1');
  const theirs = others.map(({ data }) => data).join();
  const old = new Set<string>();
  const places = undone(() => {
    for (const [kind, ...fields] of NAMED) {
      for (const record of records(kind, {}, boss) as (Rec & Form)[]) {
        const names = fields.flatMap((field) => (record[field] ? [[field, record[field]]] : []));
        // A name that also stands in the data of another unit isn't looked for, since it could
        // rightly appear after the renaming.
        for (const [, name] of names) if (!theirs.includes(`"${name}"`)) old.add(name);
        // Empty fields were left out above and stay empty. The others get one more character, so a
        // renamed text can't equal its old self.
        const given = Object.fromEntries(names.map(([field, name]) => [field, `${name}新`]));
        update(kind, record.id, given, boss);
      }
    }
    // Here a fault is a text that has not changed. Joined names are split at commas, so "A,B" is
    // found if either is old, but a name inside a longer text isn't, as a piece has to match as a
    // whole.
    return placesWhere(
      (one, other) =>
        one === other &&
        String(one)
          .split(',')
          .some((name) => old.has(name)),
    );
  });
  // Nothing is sorted here, so STAYS has to follow the order in which the readings and their
  // fields come.
  expect(places).toEqual(STAYS);
});
