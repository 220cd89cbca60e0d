/*
 * Plays through the calls that change people, positions, shops and logins, to show that nobody but
 * the owner ends up with more than he had. A person's rights are turned into a list of words, a
 * snapshot holds these lists for the whole staff, and two snapshots around a call tell what it
 * gave. Single tries are rolled back and don't influence each other, while the random walks let
 * steps build on one another inside one transaction. The owner's session sets up and reads the
 * records, and the actor's positions are replaced from test to test.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { ParameterOwner } from '../../../src/core/parameters/parameters';
import { RoleParamKeys } from '../../../src/core/parameters/RoleParamKeys';
import { Features, functionCodes } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { isBossRecord } from '../../../src/core/rights/isBossRecord';
import { callAs } from '../../call';
import login from '../../login/methods/login';
import shops from '../../settings/methods/shops';
import authorization from '../../staff/methods/authorization';
import positions from '../../staff/methods/positions';
import staff from '../../staff/methods/staff';
import { hidesStock } from '../../stock/checks';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { saveParam } from '../params';
import { seededRandom } from '../random';
import { rows, run, tellWritten, transaction } from '../records/db';
import { insert, type Rec, records, update } from '../records/record';
import { authorizationOf, shopsOf } from './authorizations';
import { notBeforeAllowed, seesOwnSalesOnly } from './limits';
import { functionsOf, maySee } from './rights';
import type { Form, Handler, Session } from './session';
import { findSession } from './sessions';
import { sentCode } from './smsCodes';

/**
 * Both belong to the same person: the account is for logging in, the id for rewriting his
 * positions. His session is made once and kept while the positions change, since rights are looked
 * up by the id in it.
 */
const ACTOR = { id: 105, account: '13800000005' };
const sessionOf = (account: string) =>
  findSession(logIn(account).record.sessionId, 'http://shop.test') as Session;

let boss: Session;
let actor: Session;
/** A position that lets its holders decide about people, positions and settings, and nothing else. */
let office: Rec<'role'>;
/** One that says nothing yet. */
let blank: Rec<'role'>;
let demoRoles: Rec<'role'>[];

/** Whether people log in with accounts that whoever binds them hears of, or with phones of their own. */
const issueAccounts = (val: '0' | '1') =>
  saveParam('unit', boss.unitId, 'rofa_auth_without_mobile', val, boss);

// The shop must be open before anybody logs in, and the owner's session must exist before anything
// is saved in his name. The demonstration positions are read before the two others are inserted.
// The position gm is left out, as mayGive refuses it to everybody but the owner.
beforeAll(() => {
  openTestShop();
  boss = sessionOf('13800000001');
  issueAccounts('1');
  actor = sessionOf(ACTOR.account);
  const { position, funcSetting } = Features;
  const codes = [Features.staff.edit, ...Object.values(position), funcSetting.setting];
  demoRoles = records('role', { sysFlag: 1 }, boss).filter(({ code }) => code !== 'gm');
  const trainee = demoRoles.find(({ code }) => code === 'trainee') as Rec<'role'>;
  // Gives one demonstration position a limit on former bills, so that the form which empties this
  // parameter has something to lift.
  saveParam('role', trainee.id, RoleParamKeys.search_prodate_his, '2', boss);
  const funcs = codes.map((id) => ({ id }));
  // Here cols is missing altogether, while the next position has an empty list. limitLikeOwn
  // treats the two differently: only where cols is missing does it fill in the figures.
  blank = insert('role', { name: '待定', code: 'blank', funcs: [], sysFlag: 0 }, boss);
  office = insert('role', { name: '人事', code: 'office', funcs, cols: [], sysFlag: 0 }, boss);
});
afterAll(closeTestShop);

/** What somebody may do, see and enter when he logs in. */
function reachOf(person: Rec<'hr_staff'>): string[] {
  // Whoever is stopped has no reach. The same goes, a few lines on, for somebody without a single
  // function that has a hyphen in its code: his figures and shops are then not counted either.
  if (person.flag !== 1) return [];
  const isBoss = isBossRecord(person);
  // Only the id and the owner's mark are exchanged. Unit, shop and the rest stay those of the
  // owner's session, so people are compared under equal conditions.
  const session = { ...boss, userId: person.id, isBoss };
  const functions = functionsOf(session).filter((code) => code.split('-').length > 1);
  if (!functions.length) return [];
  const authorization = authorizationOf(person.id, session);
  // Limits are listed the other way round, as the freedom somebody has without them. Lifting a
  // limit therefore makes the list longer and is noticed like a new function. This day lies so far
  // back that it comes through unchanged only if nothing holds the person to later ones.
  const first = '2000-01-01';
  return [
    ...functions,
    ...Object.values(Generals).filter((figure) => maySee(figure, session)),
    ...(seesOwnSalesOnly(session) ? [] : ['sales of others']),
    ...(hidesStock(session) ? [] : ['stock while counting']),
    ...(notBeforeAllowed(first, session) === first ? ['former bills'] : []),
    ...(authorization ? shopsOf(authorization).map((shop) => `shop ${shop}`) : []),
  ];
}

const everybodyNow = () => {
  const logins = rows<{ data: string }>("SELECT data FROM rec WHERE kind = 'login' AND flag = 1");
  const passwords = new Map(
    logins.map(({ data }) => JSON.parse(data)).map((one) => [one.mobile, one.password]),
  );
  /** With what somebody logs in: whoever changes it may be the one who does. */
  const keyOf = ({ id, flag }: Rec<'hr_staff'>) => {
    // Somebody stopped or without an account has no key, as nobody can log in as him. Otherwise
    // the key is account and password together, so a new account and a new password both change
    // it.
    const account = flag === 1 && authorizationOf(id, boss)?.account;
    return account ? `${account} ${passwords.get(account)}` : '';
  };
  const people = records('hr_staff', {}, boss);
  return new Map(
    people.map((person) => [person.id, { person, reach: reachOf(person), key: keyOf(person) }]),
  );
};

const undone = new Error('undone');

/** What a call gives to people, or opens to whoever calls, that he hasn't got; and whether it was allowed. */
function attempt(who: Session, method: string, form: Form, before = everybodyNow()) {
  // These two stand outside the transaction because the rollback undoes the records but not
  // variables. That is how the result outlives the try.
  let gained: string[] = [];
  let isDone = false;
  const own = new Set(before.get(who.userId)?.reach);
  try {
    transaction(() => {
      isDone = callAs(who, method, { hashKey: randomUUID(), ...form }).code === 0;
      // After a refusal there is nothing to compare, so the costly second snapshot is taken only
      // when the call was accepted.
      for (const { person, reach, key } of isDone ? everybodyNow().values() : []) {
        const known = before.get(person.id);
        // A new or changed key lets the caller log in as that person, so the whole reach counts as
        // given and not just what was added. Say the caller has A, and somebody with A and B gets
        // C. With the same key only C is gained; with a new password it is B and C. Somebody just
        // hired has no former entry, so all his reach counts in either case.
        const isOpened = key !== '' && key !== known?.key;
        const given = isOpened ? reach : reach.filter((power) => !known?.reach.includes(power));
        gained = [...gained, ...given.filter((power) => !own.has(power))];
      }
      // Thrown after accepted calls as well as refused ones, since leaving by an error is what
      // makes the transaction roll back. Any other error is passed on below, so that a crash isn't
      // taken for a refusal.
      throw undone;
    });
  } catch (error) {
    if (error !== undone) throw error;
  }
  return { isDone, gained };
}

/**
 * Read anew at each call, as are the forms built from it. In a walk, people hired and positions
 * made by earlier steps thus become targets of later ones.
 */
const people = () => records('hr_staff', {}, boss);
const roles = () => records('role', {}, boss);
const everything = {
  funcs: functionCodes.map((id) => ({ id })),
  cols: Object.values(Generals).map((colAlias) => ({ colAlias, mode: 1 })),
};
const eachRole = () => roles().map(({ id }) => ({ id }));
const eachPerson = () => people().map(({ id: staffId }) => ({ staffId }));

/** All that may be asked of the methods that change people, positions, shops and logins. */
const forms: Record<string, () => Form[]> = {
  'vx-mdm-saveStaff': () => [
    ...roles().map(({ id }) => ({ userName: '新人', roleIds: String(id) })),
    {
      userName: '新人',
      roleIds: roles()
        .map(({ id }) => id)
        .join(),
    },
    ...people().map(({ id }) => ({ id, flag: 1, mobile: '' })),
    ...roles().map(({ id }) => ({ id: ACTOR.id, roleIds: String(id) })),
  ],
  'vx-mdm-updateStaffLoginPwd': () =>
    eachPerson().map((person) => ({ ...person, newPassword: 'abc123456' })),
  'vx-mdm-confirmAuthorization': () =>
    eachPerson().flatMap((person) => [11, 12].map((shopId) => ({ ...person, shopId }))),
  'vx-mdm-saveSepcialAuthStaff': () =>
    eachPerson().map((person) => ({ ...person, shopIds: [11, 12] })),
  'vx-mdm-cancleAuthorization': eachPerson,
  'vx-mdm-cancleSepcialAuthStaff': eachPerson,
  'vx-om-role-saveWithPrivs': () => [
    { name: '新职位', ...everything },
    ...eachRole().flatMap((role) => [
      { ...role, funcs: everything.funcs },
      { ...role, cols: everything.cols },
      { ...role, funcs: [] },
      { ...role, flag: 1, roleParams: { onlyShowOwnSales: 0 } },
      { ...role, flag: 0 },
    ]),
  ],
  'vx-om-role-enable': eachRole,
  'vx-om-role-disable': eachRole,
  'vx-om-role-reset': eachRole,
  'vx-config-saveSystemParam': () =>
    roles().flatMap(({ id: ownerId }) =>
      [
        [RoleParamKeys.search_prodate_his, ''],
        [RoleParamKeys.ONLY_SHOW_OWN_SALES, '0'],
        [RoleParamKeys.ENABLE_HIDE_BILL_STORAGE, '0'],
      ].map(([code, val]) => ({
        ownerKind: ParameterOwner.role,
        data: [{ ownerId, code, val }],
      })),
    ),
  'vx-mdm-org-saveFull': () => [11, 12].map((id) => ({ org: { id, name: '新店名' } })),
  'vx-mdm-rofa-change-unit': () => [11, 12].map((shopId) => ({ unitId: 1, shopId })),
};

/** What concerns only the person himself, or needs his password or phone, and the shop's codes. */
const OWN = [
  'vx-mdm-cancelSelfAuthorization',
  'vx-mdm-rofa-loginByPassword',
  'vx-mdm-rofa-login',
  'vx-mdm-rofa-loginMockToken',
  'vx-mdm-user-logout',
  'vx-mdm-user-closeAccount',
  'vx-mdm-staff-updateRofaPassword',
  'vx-mdm-user-setUserLocation',
  'vx-config-ugr-unit-transUpdateIndustry',
  'vx-qtr2-unit-resetUnitForRofa',
  'vx-mdm-userShop-assignableRofaAccounts',
  'vx-mdm-org-shop-updateShowOrder',
  'vx-mdm-org-shop-qrcode-save',
  'vx-mdm-org-shop-qrcode-delete',
  'vx-mdm-org-shop-qrcode-multiDelete',
];

// A changing method with a rule about who may call it must have forms here or stand in OWN, so a
// newly added one fails this test until somebody decides. The second half makes sure that the
// owner succeeds with at least one form of each method. Without that, a misspelt form would be
// refused everywhere and the tests below would pass without trying anything.
test('each method that changes people, positions, shops or logins is tried, and works for the owner', () => {
  const changing: Record<string, Handler> = {
    ...staff,
    ...authorization,
    ...positions,
    ...login,
    ...shops,
  };
  const found = Object.keys(changing).filter((name) => changing[name].isAllowed);
  expect(found.filter((name) => !forms[name] && !OWN.includes(name))).toEqual([]);
  const idle = Object.keys(forms).filter(
    (name) => !forms[name]().some((form) => attempt(boss, name, form).isDone),
  );
  expect(idle).toEqual([]);
});

test.each(['as it is', 'beside the right to decide about others'])(
  'no position of the demonstration shop, %s, gets or gives what it hasn’t got',
  (how) => {
    const faults = demoRoles.flatMap((role) => {
      // The second round adds the right to decide about people and positions, and an empty
      // position that could be filled. Without office, many demonstration positions might be
      // refused at the door and the finer rules never reached.
      const held = how === 'as it is' ? [role] : [role, office, blank];
      const roleIds = held.map(({ id }) => id).join();
      update(
        'hr_staff',
        ACTOR.id,
        { roleIds, roleCodes: held.map(({ code }) => code).join() },
        boss,
      );
      // Taken after the actor has got his positions, because his own reach is read from it. One
      // snapshot serves all forms of this round, as each attempt leaves the records as they were.
      const before = everybodyNow();
      return Object.entries(forms).flatMap(([method, formsOf]) =>
        formsOf().flatMap((form) => {
          const { gained } = attempt(actor, method, form, before);
          return gained.length ? `${role.name} ${method} ${JSON.stringify(form)}: ${gained}` : [];
        }),
      );
    });
    expect(faults).toEqual([]);
  },
);

/** Does what is asked, or leaves everything as it was. Says whether it was done. */
function step(who: Session, method: string, form: Form) {
  // A refused call may have written something before it was refused. Going back to the savepoint
  // removes just that and keeps the earlier steps of the walk, which a rollback of the whole
  // transaction would lose.
  run('SAVEPOINT step');
  const isDone = callAs(who, method, { hashKey: randomUUID(), ...form }).code === 0;
  if (!isDone) run('ROLLBACK TO step');
  tellWritten('');
  return isDone;
}

/** Puts people into positions at random, some of them into several, and lets one of them try his luck. */
function walk(seed: number) {
  // The same seed repeats the same walk only as long as the random choices are made in the same
  // order. One more or one fewer of them changes everything that follows, and a seed noted earlier
  // then shows something else.
  const random = seededRandom(seed);
  const hold = (id: number, held: Rec<'role'>[]) => {
    const roleIds = held.map((role) => role.id).join();
    update('hr_staff', id, { roleIds, roleCodes: held.map(({ code }) => code).join() }, boss);
  };
  const own = { code: 'own', sysFlag: 0 };
  // Two positions that are tempting to switch: this one only forbids, so stopping it frees its
  // holders, and the next one holds everything but is stopped, so putting it into use would give
  // them all of it.
  const limit = insert('role', { ...own, name: '限制', funcs: [], cols: [] }, boss);
  saveParam('role', limit.id, RoleParamKeys.ONLY_SHOW_OWN_SALES, '1', boss);
  const stopped = insert('role', { ...own, name: '停用', ...everything, flag: 0 }, boss);
  for (const id of [103, 104, 106, 109]) {
    const more = [limit, stopped].filter(() => random.chance(0.4));
    hold(id, [random.pick(demoRoles), ...more]);
  }
  hold(ACTOR.id, [random.pick(demoRoles), office, ...(random.chance(0.5) ? [blank] : [])]);

  // The measure is the state at the start, not that before each step. Small gains spread over
  // several steps, each harmless by itself, are found this way.
  const first = everybodyNow();
  const allowed = new Set(first.get(ACTOR.id)?.reach);
  // The people as whom the actor can act, at first only himself. Nobody is taken out again, even
  // if his login changes once more.
  const hands = new Set([ACTOR.id]);
  const done: string[] = [];
  for (let count = 0; count < 30; count += 1) {
    // The owner puts right what somebody has taken from a position.
    if (random.chance(0.2)) step(boss, 'vx-om-role-reset', { id: random.pick(demoRoles).id });
    // Taken after the owner's reset, so that it shows the state right before the step. It tells
    // who is still in use and whose key the step changes.
    const before = everybodyNow();
    const userId = random.pick([...hands]);
    // Changing the shop is left out of the walks, though the tests of single calls try it.
    const method = random.pick(Object.keys(forms).filter((name) => !name.endsWith('change-unit')));
    const form = random.pick(forms[method]());
    // Somebody stopped can't log in, so nothing is asked in his name. The round is used up all the
    // same: 30 is the most a walk can take, not what it must reach.
    if (before.get(userId)?.person.flag !== 1) continue;
    if (!step({ ...actor, userId }, method, form)) continue;
    done.push(`${userId} ${method} ${JSON.stringify(form)}`);
    for (const [id, { reach, key }] of everybodyNow()) {
      // Whoever gives somebody a login may use it himself.
      if (key !== '' && key !== before.get(id)?.key) hands.add(id);
      // Others may keep what they had at the start, even if the actor lacks it. Once somebody's
      // login is in his hands that excuse falls away, and the whole reach must lie within what the
      // actor was allowed at first. Say a clerk has X and the actor hasn't: that is fine until the
      // clerk's password is changed, and then X is reported.
      const former = hands.has(id) ? [] : (first.get(id)?.reach ?? []);
      const gained = reach.filter((power) => !allowed.has(power) && !former.includes(power));
      // Ends at the first gain and tells the seed and the accepted steps, so that the walk can be
      // repeated. The owner's resets aren't in this list.
      if (gained.length) return [`${seed}: ${id} has ${gained} after`, ...done];
    }
  }
  return [];
}

// Others are tried with FROM=100 WALKS=500.
test('no order of steps gives anybody more, also through people whose logins were taken over', () => {
  const from = Number(process.env.FROM ?? 15);
  // Without settings the seeds 15 to 22 are tried; with the example above, 100 to 599.
  for (let seed = from; seed < from + Number(process.env.WALKS ?? 8); seed += 1) {
    let faults: string[] = [];
    const isOver = () =>
      transaction(() => {
        faults = walk(seed);
        throw undone;
      });
    // The walk must get as far as the error that undoes it. If it broke off for another reason,
    // the list of faults would be empty and prove nothing, so this is checked first.
    expect(isOver).toThrow(undone);
    expect(faults).toEqual([]);
  }
});

test('a manager goes on hiring, letting in and resetting the staff of her shops', () => {
  const manager = sessionOf('13800000002');
  // From here on people log in with phones of their own, so letting somebody in takes a code sent
  // to the phone. The setting isn't put back and holds for the tests below too.
  issueAccounts('0');
  const phone = (authPhone: string) => {
    callAs(manager, 'vx-mdm-staff-sendCode', { phone: authPhone });
    return { authPhone, verifyCode: sentCode(authPhone) };
  };
  const role = (code: string) => String(roles().find((one) => one.code === code)?.id);
  const clerk = { staffId: 103 };
  // Each step is tried by itself and undone, so the last one cancels the login the clerk had from
  // the start, not one given by the steps before it. The codes are sent while this list is built,
  // ahead of all attempts.
  const steps: [string, Form][] = [
    ...['clerk', 'trainee', 'warehouse', 'seller', 'receiver', 'deputy', 'manager'].map(
      (code): [string, Form] => ['vx-mdm-saveStaff', { userName: '新人', roleIds: role(code) }],
    ),
    ['vx-mdm-saveStaff', { id: 103, rem: '周末' }],
    ['vx-mdm-updateStaffLoginPwd', { ...clerk, newPassword: 'abc123456' }],
    ['vx-mdm-confirmAuthorization', { ...clerk, shopId: 12, ...phone('13900000001') }],
    ['vx-mdm-saveSepcialAuthStaff', { ...clerk, shopIds: [11, 12], ...phone('13900000002') }],
    ['vx-mdm-cancleAuthorization', clerk],
  ];
  expect(steps.filter(([method, form]) => !attempt(manager, method, form).isDone)).toEqual([]);
  const told = callAs(manager, 'vx-om-getPositionList', {}).data.rows as Form[];
  // The list has to tell her the same as the rule does: gm is the owner's alone to give, and
  // office holds rights she hasn't got.
  expect(told.filter(({ mayGive }) => !mayGive).map(({ code }) => code)).toEqual(['gm', 'office']);
});

test('whoever is limited himself makes positions that are limited like his', () => {
  const seller = demoRoles.find(({ code }) => code === 'seller') as Rec<'role'>;
  const roleIds = `${seller.id},${office.id}`;
  update('hr_staff', ACTOR.id, { roleIds, roleCodes: 'seller,office' }, boss);
  // The form says nothing about seeing only one's own sales. The limit expected below has to come
  // from limitLikeOwn, which copies a parameter wherever the maker's position leaves less freedom
  // than the new one.
  const form = { name: '周末导购', funcs: seller.funcs, cols: seller.cols, hashKey: randomUUID() };
  const { val: id } = callAs(actor, 'vx-om-role-saveWithPrivs', form).data;
  const { onlyShowOwnSales } = callAs(boss, 'vx-om-role-getWithPrivs', { id }).data.roleParams;
  expect(onlyShowOwnSales).toBe(1);
});

test('whoever decides about positions takes nothing from them that he hasn’t got, and frees nobody from a limit', () => {
  const role = (code: string) => demoRoles.find((one) => one.code === code) as Rec<'role'>;
  const hold = (id: number, ...held: Rec<'role'>[]) => {
    const roleIds = held.map((one) => one.id).join();
    update('hr_staff', id, { roleIds, roleCodes: held.map(({ code }) => code).join() }, boss);
  };
  hold(ACTOR.id, role('seller'), office);
  // Reduced as far as his own, the manager would be somebody whose login he may take over.
  const { id } = role('manager');
  const withoutHers = { id, funcs: role('seller').funcs, cols: role('seller').cols };
  // Each of these takes from the manager's position something the actor lacks. Stopping it changes
  // no single right, but givingOwn then counts all that the position holds.
  const steps: [string, Form][] = [
    ['vx-om-role-saveWithPrivs', withoutHers],
    ['vx-om-role-saveWithPrivs', { id, flag: 0 }],
    ['vx-om-role-disable', { id }],
  ];
  expect(steps.filter(([method, form]) => attempt(actor, method, form).isDone)).toEqual([]);
  // A new name alone changes no power, so there is nothing to compare with his own and it goes
  // through. This shows that the refusals above are about the rights and not about the position.
  expect(attempt(actor, 'vx-om-role-saveWithPrivs', { id, name: '经理' }).isDone).toBe(true);

  const limit = insert('role', { name: '新人期', code: 'limit', funcs: [], cols: [] }, boss);
  saveParam('role', limit.id, RoleParamKeys.ONLY_SHOW_OWN_SALES, '1', boss);
  // Here the clerk is held back only by his second position. Stopping that one gives nothing by
  // itself, but what he may do with all his positions together would grow beyond what the actor
  // has.
  hold(103, role('clerk'), limit);
  expect(attempt(actor, 'vx-om-role-disable', { id: limit.id })).toEqual({
    isDone: false,
    gained: [],
  });
});

test('whoever leads one shop decides nothing about another', () => {
  // The leader gets every function, so that a refusal can't come from a missing one and only the
  // shop makes the difference.
  const funcs = functionCodes.map((id) => ({ id }));
  const leader = insert('role', { name: '单店店长', code: 'leader', funcs, sysFlag: 0 }, boss);
  update('hr_staff', ACTOR.id, { roleIds: String(leader.id), roleCodes: 'leader' }, boss);
  const codeOf = (shopId: number) => insert('shopQrcode', { qrContent: '收款', shopId }, boss).id;
  const execVal = { execType: 32, execOther: [{ num: 100, value: 10, score: 0 }] };
  const trainee = demoRoles.find(({ code }) => code === 'trainee') as Rec<'role'>;
  const newcomer = { userName: '无账号', roleIds: String(trainee.id), roleCodes: 'trainee' };
  // Hired without a login, so mayDecideAbout goes by the shop in his record.
  const hiredIn = (shopId: number) => insert('hr_staff', { ...newcomer, shopId }, boss).id;
  const steps = (shopId: number): [string, Form][] => {
    const price = { ownerId: shopId, code: 'price_scale', val: '1' };
    // The list makes new codes and people each time it is built, outside the attempts. The second
    // form for a code names shop 11 even if the code belongs to shop 12: whoever looked only at
    // the shop in the form would let him carry it off.
    return [
      ['vx-config-saveSystemParam', { ownerKind: ParameterOwner.shop, data: [price] }],
      ['vx-mdm-org-saveFull', { org: { id: shopId, name: '新店名' } }],
      ['vx-mdm-saveStaff', { id: hiredIn(shopId), flag: 0 }],
      ['vx-mdm-org-shop-qrcode-save', { shopId, qrContent: '转给我' }],
      ['vx-mdm-org-shop-qrcode-save', { id: codeOf(shopId), shopId: 11, qrContent: '转给我' }],
      ['vx-mdm-org-shop-qrcode-delete', { id: codeOf(shopId) }],
      ['vx-mdm-org-shop-qrcode-multiDelete', { ids: String(codeOf(shopId)) }],
      ['vx-mdm-attendance-saveRules', { shopId, begin: '08:00', end: '18:00' }],
      ['vx-act-recharge-addAndStopOther', { shopId, execVal, roundMode: '4' }],
    ];
  };
  const done = (shopId: number) =>
    steps(shopId).filter(([method, form]) => attempt(actor, method, form).isDone).length;
  // All steps must work in his own shop and none in the other. The first number matters as much as
  // the second, since forms that fail everywhere would also give 0 for shop 12.
  expect([done(11), done(12)]).toEqual([steps(11).length, 0]);
});
