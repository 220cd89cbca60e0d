import { randomBytes } from 'node:crypto';
import { Features } from '../../../src/core/rights/Features';
import { isBossRecord } from '../../../src/core/rights/isBossRecord';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import {
  type Authorization,
  authorizationOf,
  authorizations,
  authorize,
  bossGrant,
  issuesAccounts,
  placesOf,
  shopsOf,
  withdraw,
} from '../../core/people/authorizations';
import { needShops } from '../../core/people/giving';
import { allow, everybody, may } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { endSession } from '../../core/people/sessions';
import { withCode } from '../../core/people/smsCodes';
import { withCaptions } from '../../core/records/captions';
import { find, get, pageOf, type Rec, records } from '../../core/records/record';
import { releaseScannersOf } from '../../devices/scanners';
import {
  accountMeant,
  addLogin,
  allAccounts,
  dropPassword,
  findLogin,
  hasLogin,
  setPassword,
} from '../../login/accounts';
import { businessOf, ownBusinesses } from '../ownBusinesses';
import { inList, staffToChange } from './staff';

const passwordOnce = () => randomBytes(6).toString('hex');

/** Issued accounts of the unit begin with its own number. */
const issuedAccounts = (session: Session) => {
  const { uniCode } = get('unit', session.unitId, session);
  return allAccounts()
    .filter((account) => account.startsWith(`${uniCode}-`))
    .sort();
};

const freeAccounts = (session: Session) =>
  issuedAccounts(session).filter((account) => !placesOf(account).length);

function newAccount(session: Session) {
  const { uniCode } = get('unit', session.unitId, session);
  const numbers = issuedAccounts(session).map((issued) => Number(issued.split('-').at(-1)));
  const account = `${uniCode}-${String(Math.max(0, ...numbers) + 1).padStart(2, '0')}`;
  addLogin(account, '');
  return account;
}

/**
 * An account for somebody without a phone, with a first password that is told once. Asked again, since
 * the answer was lost, it is the same account with another password. A phone number is the person's
 * own, also in other units: nobody here gives it a password.
 */
function issueAccount(staff: Rec<'hr_staff'>, wanted: unknown, session: Session) {
  if (wanted && !freeAccounts(session).includes(String(wanted))) refuse('此账号已被使用');
  const known = authorizationOf(staff.id, session)?.account;
  const isIssued = known && issuedAccounts(session).includes(known);
  const account = String(wanted || (isIssued && known) || newAccount(session));
  const password = passwordOnce();
  setPassword(findLogin(account), password);
  return { account, password };
}

interface Binding {
  shops: number[];
  special: boolean;
  /** Whether the page that asks shows an account and its password, or has a phone confirmed. */
  isIssued: boolean;
}

/** Lets a person log in, with the number that says yes by its code. */
function bind(
  form: Fields<'staffId' | 'authPhone' | 'account' | 'verifyCode'>,
  { shops, special, isIssued }: Binding,
  session: Session,
) {
  const staff = staffToChange(form.staffId, session);
  for (const id of shops) get('shop', id, session);
  if (!shops.length) refuse('请选择授权门店');
  needShops(shops, session);
  if (isIssued) {
    const known = authorizationOf(staff.id, session);
    // Other shops for an account leave its password alone.
    const isKept = special && known?.account === form.authPhone;
    const { account, password = '' } = isKept
      ? { account: known?.account as string }
      : issueAccount(staff, form.account, session);
    authorize({ staff, account, shops, special }, session);
    return { phone: account, password, staffName: staff.userName };
  }
  const account = accountMeant(String(form.authPhone ?? ''));
  // The answer was lost, and with it the code is used up.
  const known = authorizationOf(staff.id, session);
  const isDone = known?.account === account && Boolean(known.special) === special;
  if (isDone && shopsOf(known).join() === shops.join()) {
    return { phone: account, password: '', staffName: staff.userName };
  }
  return withCode(account, form.verifyCode, () => {
    if (!hasLogin(account)) addLogin(account, '');
    // Whoever had the number before knows its password.
    else if (!placesOf(account).length) dropPassword(findLogin(account));
    authorize({ staff, account, shops, special }, session);
    return { phone: account, password: '', staffName: staff.userName };
  });
}

const confirmAuthorization: HandlerOf<'vx-mdm-confirmAuthorization'> = (form, session) => {
  const there = businessOf(form.unitId, session);
  const staff = staffToChange(form.staffId, there);
  const isIssued = issuesAccounts(session);
  if (isBossRecord(staff)) return bind(form, { ...bossGrant(there), isIssued }, there);
  const known = authorizationOf(staff.id, there);
  if (known?.special) refuse('该员工已有多店授权');
  // Who gets his first login works in the shop that he belongs to, whichever is open.
  const shopId = Number(form.shopId) || (known ? there : staff).shopId;
  const shops = new Set([...(known ? shopsOf(known) : []), shopId]);
  return bind(form, { shops: [...shops], special: false, isIssued }, there);
};

const saveSpecialAuthorization: HandlerOf<'vx-mdm-saveSepcialAuthStaff'> = (
  { shopIds, ...form },
  session,
) => {
  const shops = [shopIds ?? []].flat().map((shop) => Number(shop?.id ?? shop));
  return bind(form, { shops, special: true, isIssued: issuesAccounts(session) }, session);
};

function cancel(authorization: Authorization | undefined, shops: number[], session: Session) {
  if (!authorization) refuse('登录授权已取消');
  if (isBossRecord(get('hr_staff', authorization.staffId, session)))
    refuse('老板的登录授权不能取消');
  withdraw(authorization, shops, session);
  const { account, staffId } = authorization;
  if (!authorizationOf(staffId, session)) releaseScannersOf(staffId, session);
  // The next one to get it must not share it with whoever knew its password.
  if (issuesAccounts(session) && !placesOf(account).length) dropPassword(findLogin(account));
  return { val: 1 };
}

/** Whoever leads a shop takes from it also who works in others. */
const cancelOne: HandlerOf<'vx-mdm-cancleAuthorization'> = (
  { staffId, shopId, unitId },
  session,
) => {
  const there = businessOf(unitId, session);
  const shops = [Number(shopId) || there.shopId];
  const { id } = staffToChange(staffId, there, shops);
  return cancel(authorizationOf(id, there), shops, there);
};

const cancelAll: HandlerOf<'vx-mdm-cancleSepcialAuthStaff'> = ({ staffId }, session) => {
  const known = authorizationOf(staffToChange(staffId, session).id, session);
  return cancel(known, known ? shopsOf(known) : [], session);
};

/** The people behind authorisations; their numbers only for who may change them. */
function authorizedStaff(found: Authorization[], session: Session, shops?: number[]) {
  const seesNumbers = may(Features.staff.edit, session);
  return found.flatMap(({ staffId, account, special }) => {
    const staff = find('hr_staff', staffId, session);
    if (staff?.flag !== 1) return [];
    const { mobile, ...person } = inList(staff, session, shops);
    const numbers = seesNumbers ? { mobile, code: account } : { code: '' };
    return { ...person, ...numbers, isSpecialMode: special };
  });
}

/** The shops of a business, each with whom it lets in. */
function shopsWithStaff(session: Session) {
  const known = authorizations({ special: 0 }, session);
  return records('shop', { flag: 1 }, session).map((shop) => {
    const here = known.filter((one) => shopsOf(one).includes(shop.id));
    const staffs = authorizedStaff(here, session, [shop.id]).map((one) => ({
      ...one,
      shopId: shop.id,
    }));
    return { id: shop.id, unitId: shop.unitId, name: shop.name, staffs };
  });
}

const authorizationList: HandlerOf<'vx-mdm-loadAuthorizationList'> = ({ authType }, session) => ({
  rows: (authType === 'assign' ? ownBusinesses(session) : [session]).flatMap(shopsWithStaff),
});

/** Shops to choose from. */
const inChoice = (shops: Rec<'shop'>[], session: Session) =>
  withCaptions(shops, session).map(({ id, unitId, name, detailAddr, logoFileId }) => ({
    id,
    unitId,
    name,
    logoFileId,
    addr: detailAddr,
  }));

const specialShops: HandlerOf<'vx-mdm-loadSpecialAuthStaff'> = ({ staffId }, session) => {
  const known = authorizationOf(Number(staffId), session);
  const shops = known ? shopsOf(known).map((id) => get('shop', id, session)) : [];
  return { shopList: inChoice(shops, session) };
};

const chainShopsToOpen: HandlerOf<'vx-mdm-staff-staffAuthAbleChainAuthShop'> = (
  _form,
  session,
) => ({
  rows: ownBusinesses(session).flatMap((there) =>
    inChoice(records('shop', { flag: 1 }, there), there),
  ),
});

/** Who works in a shop of the chain and can't log in there yet. */
const chainStaff: HandlerOf<'vx-mdm-fetchChainStaffList'> = ({ unitId, shopId }, session) => {
  const there = businessOf(unitId, session);
  const shop = Number(shopId) || there.shopId;
  const people = records('hr_staff', { flag: 1, shopId: shop }, there).filter((person) => {
    const known = authorizationOf(person.id, there);
    return !known?.special && !(known && shopsOf(known).includes(shop));
  });
  return { rows: people.map((person) => inList(person, there)) };
};

const assignableAccounts: HandlerOf<'vx-mdm-userShop-assignableRofaAccounts'> = (form, session) => {
  const free = freeAccounts(session);
  const rows = pageOf(free, form);
  return { rows: rows.map((account) => ({ account })), total: free.length };
};

export default {
  'vx-mdm-loadAuthorizationList': authorizationList,
  'vx-mdm-loadSpecialAuthList': (_form, session) => ({
    staffList: authorizedStaff(authorizations({ special: 1 }, session), session),
  }),
  'vx-mdm-loadSpecialAuthStaff': specialShops,
  'vx-mdm-confirmAuthorization': allow(Features.staff.edit, confirmAuthorization),
  'vx-mdm-saveSepcialAuthStaff': allow(Features.staff.edit, saveSpecialAuthorization),
  'vx-mdm-cancleAuthorization': allow(Features.staff.edit, cancelOne),
  'vx-mdm-cancleSepcialAuthStaff': allow(Features.staff.edit, cancelAll),
  'vx-mdm-cancelSelfAuthorization': allow(everybody, (_form, session) => {
    // The device that asks needs no message about it.
    endSession(session.id);
    return cancel(authorizationOf(session.userId, session), [session.shopId], session);
  }),
  'vx-mdm-staff-staffAuthAbleChainAuthShop': chainShopsToOpen,
  'vx-mdm-fetchChainStaffList': chainStaff,
  'vx-mdm-userShop-assignableRofaAccounts': allow(Features.staff.edit, assignableAccounts),
} satisfies Handlers;
