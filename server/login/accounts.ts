import { Validators } from '../../src/core/texts/Validators';
import { allUnits } from '../core/background/daily';
import { endSessionsOf, placesOf } from '../core/people/authorizations';
import { hashPassword, isPassword } from '../core/people/passwords';
import { waysToWrite } from '../core/people/phoneNumbers';
import { refuse, type Session } from '../core/people/session';
import { storedId } from '../core/people/sessions';
import { row } from '../core/records/db';
import { insert, records, update } from '../core/records/record';

export interface Login {
  id: number;
  /** The phone number or issued account that is typed. */
  mobile: string;
  /** Empty until one is set: with a code one can log in all the same. */
  password: string;
  /** How many devices may be logged in at once; 0 for any number. */
  sessionLimit: number;
  /** The person's shops in his own order. */
  shopOrder?: number[];
}

/** Accounts belong to no unit, because they may work in several. */
const NOBODY: Session = { id: '', unitId: 0, shopId: 0, userId: 0, isBoss: false, origin: '' };

const loginNamed = (account: string) =>
  row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'login' AND flag = 1 AND json_extract(data, '$.mobile') = ?",
    account,
  );

/** Phones fill in their own number with its country's code. */
export function plainAccount(typed: string) {
  const number = Validators.getRealPhone(typed);
  return Validators.isAnyPhone(number) ? number : typed;
}

/** The same number with its country's code, or without: who works in a shop there has one of them. */
function loginAtHome(typed: string) {
  for (const unitId of allUnits()) {
    const account = waysToWrite(typed, { unitId }).find((written) =>
      placesOf(written).some((place) => place.unitId === unitId),
    );
    if (account) return loginNamed(account);
  }
}

function loginOf(account: unknown) {
  const typed = String(account ?? '').replace(/\s/g, '');
  return loginNamed(typed) ?? loginNamed(plainAccount(typed)) ?? loginAtHome(typed);
}

export const hasLogin = (account: string) => Boolean(loginOf(account));

/** What the login that is meant is called itself: whoever has that phone gets its codes, however it was typed. */
export function accountMeant(typed: string): string {
  const found = loginOf(typed);
  return found ? JSON.parse(found.data).mobile : plainAccount(typed);
}

export function findLogin(account: unknown): Login {
  const found = loginOf(account);
  return found ? JSON.parse(found.data) : refuse('账号不存在');
}

export function addLogin(account: string, passwordHash: string, sessionLimit = 0) {
  insert('login', { mobile: account, password: passwordHash, sessionLimit }, NOBODY);
}

/** Whoever got in with the old password has to show the new one, but for the session that sets it. */
export function setPassword(login: Login, password: unknown, ownSessionId = '') {
  if (!Validators.isAccountPwd(String(password ?? ''))) refuse('密码须为6到16位字母或数字');
  update('login', login.id, { password: hashPassword(String(password)) }, NOBODY);
  for (const { id } of placesOf(login.mobile)) {
    endSessionsOf(id, '您的密码已修改，请重新登录', (other) => other.id !== storedId(ownSessionId));
  }
}

export const keepShopOrder = ({ id }: Login, shopOrder: number[]) =>
  update('login', id, { shopOrder }, NOBODY);

/** The account is no more; the same number may begin anew. */
export const removeLogin = ({ id }: Login) =>
  update('login', id, { password: '', flag: 0 }, NOBODY);

/** The account stays, and nobody knows how to log in with it. */
export const dropPassword = (login: Login) => update('login', login.id, { password: '' }, NOBODY);

export const allAccounts = () => records('login', {}, NOBODY).map(({ mobile }) => String(mobile));

/** Accounts that still have one password get another one. */
export function replacePassword(old: string, next: string) {
  const password = hashPassword(next);
  for (const login of records('login', {}, NOBODY)) {
    if (isPassword(old, login.password)) update('login', login.id, { password }, NOBODY);
  }
}
