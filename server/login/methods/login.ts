import { isBossRecord } from '../../../src/core/rights/isBossRecord';
import { Validators } from '../../../src/core/texts/Validators';
import { registerDevice } from '../../core/background/push';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { askingAddress } from '../../core/people/askedFrom';
import {
  authorizationOf,
  authorizations,
  endLogin,
  placesOf,
  shopsOf,
  withdraw,
} from '../../core/people/authorizations';
import { exchangeKey } from '../../core/people/gateway';
import { isPassword } from '../../core/people/passwords';
import { allow, bossOnly, everybody } from '../../core/people/rights';
import { type Handler, Refusal, refuse, type Session } from '../../core/people/session';
import {
  changeSession,
  endSession,
  openSession,
  sessionsOf,
  storedId,
} from '../../core/people/sessions';
import { checkCode, letInWithCode, sendCode } from '../../core/people/smsCodes';
import { countStrangersTries, isProvenHere } from '../../core/people/wrongTries';
import { chooseIndustry, setIndustry } from '../../core/places/industry';
import { atShop, learnTimeZone } from '../../core/places/shopClock';
import { run } from '../../core/records/db';
import { find, get, type Rec, timeText } from '../../core/records/record';
import { testControl } from '../../core/testControl';
import { listed, say } from '../../core/texts/say';
import { resetUnit } from '../../settings/resetUnit';
import {
  accountMeant,
  findLogin,
  hasLogin,
  type Login,
  plainAccount,
  removeLogin,
  setPassword,
} from '../accounts';

/** With what the person of a session has logged in. */
export const accountOf = (session: Session) =>
  authorizationOf(session.userId, session)?.account ?? refuse('您的登录授权已取消');

function loginRecord(staff: Rec<'hr_staff'>, shopId: number, sessionId: string, loginTime: string) {
  const unit = get('unit', staff.unitId, staff);
  const account = authorizationOf(staff.id, staff)?.account;
  const roles = String(staff.roleIds ?? '')
    .split(',')
    .flatMap((id) => find('role', id, staff) ?? []);
  const industry = staff.extProps?.commonIndustry ?? unit.commonIndustry;
  return {
    userId: staff.id,
    userName: staff.userName,
    loginName: account,
    mobile: staff.mobile,
    deviceNo: account,
    uniCode: unit.uniCode,
    partialCode: `${unit.uniCode}-${staff.id}`,
    tenantId: unit.tenantId,
    unitId: staff.unitId,
    shopId,
    shopName: get('shop', shopId, staff).name,
    roleIds: staff.roleIds ?? '',
    roleCodes: staff.roleCodes ?? '',
    roleNames: listed(roles.map(({ name }) => name)),
    sessionId,
    loginTime,
    extProps: { ...staff.extProps, commonIndustry: industry },
  };
}

const ELSEWHERE = -610;

function workplace({ mobile }: Login, { unitId }: Fields<'unitId'>) {
  const places = placesOf(mobile);
  const staff = places.find((place) => place.unitId === Number(unitId)) ?? places[0];
  return staff ?? refuse('账号已停用');
}

/** The sessions that have to end before another one may begin. */
function surplusSessions(
  staff: Rec<'hr_staff'>,
  { sessionLimit }: Login,
  { force }: Fields<'force'>,
) {
  const others = sessionsOf(staff.id);
  if (!sessionLimit || others.length < sessionLimit) return [];
  if (!force) refuse('该账号已在其他设备登录，是否继续登录？', ELSEWHERE);
  return others.slice(0, others.length - sessionLimit + 1);
}

function logIn(login: Login, form: Fields<'unitId' | 'timeZone' | 'deviceTime' | 'force'>) {
  const staff = workplace(login, form);
  learnTimeZone(form, staff);
  const loginTime = atShop(staff, () => timeText());
  for (const former of surplusSessions(staff, login, form)) {
    endLogin(former, '您的账号已在其他设备登录');
  }
  const { unitId: unit, shopId } = staff;
  const sessionId = openSession(staff.id, { unitId: unit, shopId, loginTime });
  return loginRecord(staff, shopId, sessionId, loginTime);
}

function serverLines({ origin }: Session) {
  return { urls: [`${origin}/`], clusterId: 1, proAuthType: '0' };
}

const MOST_WRONG_A_SECOND = { atAddress: 6, inAll: 10 };
const TOO_OFTEN = '登录过于频繁，请稍后再试';
let wrongLately: { time: number; from: string; mobile: string }[] = [];

/** To compare a password takes some time on purpose, and tills don't wait for somebody who tries many. */
function isFlooded(account?: string) {
  const from = askingAddress();
  wrongLately = wrongLately.filter(({ time }) => time > Date.now() - 1000);
  const own = wrongLately.filter(
    (wrong) => wrong.from === from && (!account || wrong.mobile === account),
  );
  // However many are wrong elsewhere, the first try of an address is heard.
  return (
    own.length >= MOST_WRONG_A_SECOND.atAddress ||
    (own.length > 0 && wrongLately.length >= MOST_WRONG_A_SECOND.inAll)
  );
}

function checkPasswordOf(
  { mobile, password }: Pick<Login, 'mobile' | 'password'>,
  given: unknown,
  message: string,
) {
  const isCrowded = isFlooded();
  const isRight = () => {
    // A shop's guests may share its address: who has logged in there doesn't wait for what they try.
    if (isProvenHere(mobile) ? isFlooded(mobile) : isCrowded) refuse(TOO_OFTEN);
    if (isPassword(given, password)) return true;
    wrongLately.push({ time: Date.now(), from: askingAddress(), mobile });
    return false;
  };
  try {
    countStrangersTries(mobile, isRight, message);
  } catch (error) {
    // Any other answer would tell them who works there.
    if (isCrowded && error instanceof Refusal) refuse(TOO_OFTEN);
    throw error;
  }
}

const LONGEST_ACCOUNT = 40;

/** A number without an account is refused as a wrong password is, however it is written. */
const loginByPassword: HandlerOf<'vx-mdm-rofa-loginByPassword'> = (form) => {
  const typed = String(form.mobile).replace(/\s/g, '').slice(0, LONGEST_ACCOUNT);
  // Whose phone is from abroad may leave out its "+": his password says who he is.
  const known = [typed, `+${typed}`].find(hasLogin);
  const account = known ? findLogin(known) : { mobile: plainAccount(typed), password: '' };
  checkPasswordOf(account, form.password, '账号或密码错误');
  return logIn(findLogin(known), form);
};

/** Only who has the phone hears that nobody is registered with its number. */
const loginByCode: HandlerOf<'vx-mdm-rofa-login'> = (form) =>
  letInWithCode(accountMeant(form.mobile), form.verifyCode, () => {
    if (!hasLogin(form.mobile))
      refuse('您的手机号尚未注册', -1, { data: { isUnknownNumber: true } });
    return logIn(findLogin(form.mobile), form);
  });

/** Whether somebody has to leave another device is a question for who shows the code. */
const sendLoginCode: HandlerOf<'vx-mdm-staff-sendCode'> = ({ mobile, phone, deviceNo }) => {
  const number = String(mobile ?? phone ?? deviceNo ?? '');
  return sendCode(accountMeant(number), 'login', { isKnown: hasLogin(number) });
};

/** Only a carrier knows whose phone it is; tests play one, whose token is the number itself. */
function numberOfPhone(token: unknown) {
  if (!testControl.isOn) refuse('本机服务器不支持一键登录，请使用验证码登录');
  return String(token);
}

function sessionRecord(session: Session) {
  const staff = get('hr_staff', session.userId, session);
  const own = sessionsOf(staff.id).find(({ id }) => id === storedId(session.id));
  return loginRecord(staff, session.shopId, session.id, own?.loginTime ?? timeText());
}

const changeUnit: HandlerOf<'vx-mdm-rofa-change-unit'> = ({ unitId, shopId }, session) => {
  const staff = placesOf(accountOf(session)).find((place) => place.unitId === Number(unitId));
  if (!staff) refuse('您没有该店铺的权限');
  const shop = get('shop', shopId || staff.shopId, staff);
  if (!staff.shopIds.split(',').includes(String(shop.id))) refuse('您没有该店铺的权限');
  const loginTime = timeText();
  run('UPDATE session SET userId = ? WHERE id = ?', staff.id, storedId(session.id));
  changeSession(session.id, { unitId: staff.unitId, shopId: shop.id, loginTime });
  return { ...loginRecord(staff, shop.id, session.id, loginTime), ...serverLines(session) };
};

const CONFIRMED_MS = 10 * 60_000;

/** Until when a session may set a new password without the old one in the same form. */
const confirmed = new Map<string, number>();

const ownLogin = (session: Session) => findLogin(accountOf(session));

const checkPassword: HandlerOf<'vx-mdm-staff-checkPassword'> = ({ password }, session) => {
  checkPasswordOf(ownLogin(session), password, '密码错误');
  confirmed.set(session.id, Date.now() + CONFIRMED_MS);
  return { val: 1 };
};

/** Whether the person has just shown the password. */
export const hasConfirmed = ({ id }: Session) => (confirmed.get(id) ?? 0) > Date.now();

/** One's own password changes with the old one, with a code from the phone, or soon after `checkPassword`. */
export const changePassword: HandlerOf<'vx-mdm-staff-updateRofaPassword'> = (
  { oldPassword, verifyCode, newPassword },
  session,
) => {
  const login = ownLogin(session);
  const isConfirmed = !login.password || hasConfirmed(session);
  if (verifyCode) checkCode(login.mobile, verifyCode);
  else if (!isConfirmed) checkPasswordOf(login, oldPassword, '原密码错误');
  setPassword(login, newPassword, session.id);
  confirmed.delete(session.id);
  return { val: 1 };
};

/** Somebody else still works in the unit, which nobody would lead any more. */
const leavesStaff = (boss: Rec<'hr_staff'>) =>
  isBossRecord(boss) &&
  authorizations({}, boss).some(
    ({ staffId }) => staffId !== boss.id && find('hr_staff', staffId, boss)?.flag === 1,
  );

/** The account ends for good, in all units; what its owner did there stays. */
const closeAccount: Handler = ({ verifyCode }, session) => {
  const login = ownLogin(session);
  const places = placesOf(login.mobile);
  if (places.some(leavesStaff)) refuse('店铺还有其他员工在使用，不能注销老板账号');
  // An account that the shop issued has no phone: its owner has just shown its password.
  if (Validators.isAnyPhone(login.mobile)) checkCode(login.mobile, verifyCode);
  else if (!hasConfirmed(session)) refuse('密码错误');
  // This device knows it already.
  endSession(session.id);
  for (const place of places) {
    const own = authorizationOf(place.id, place);
    const there = { ...session, unitId: place.unitId, userId: place.id };
    if (own) withdraw(own, shopsOf(own), there);
  }
  removeLogin(login);
  return { val: 1 };
};

const INDUSTRIES = [
  { code: 1, name: '服装' },
  { code: 2, name: '鞋帽箱包' },
  { code: 3, name: '母婴用品' },
  { code: 4, name: '家纺布艺' },
  { code: 5, name: '百货超市' },
  { code: 6, name: '其他行业' },
];

export default {
  'vx-config-ugr-tenant-device-getServerURLByDevice': (_form, session) => serverLines(session),
  'vx-config-ugr-tenant-device-getServerURLByFlashToken': ({ flashToken }, session) => ({
    ...serverLines(session),
    deviceNo: numberOfPhone(flashToken),
    mockToken: String(flashToken),
  }),
  // Everybody may ask for any number, and hears the same. The login itself finds the person's unit.
  'vx-config-ugr-unit-findDeviceUnit': () => ({ rows: [{ id: 0, isDefault: 1 }] }),
  'vx-mdm-staff-sendCode': sendLoginCode,
  'vx-mdm-rofa-loginByPassword': allow(everybody, loginByPassword),
  'vx-mdm-rofa-login': allow(everybody, loginByCode),
  'vx-mdm-rofa-loginMockToken': allow(everybody, (form) =>
    logIn(findLogin(numberOfPhone(form.mockToken ?? form.token)), form),
  ),
  'vx-mdm-session-valid': (_form, session) =>
    session.id ? { val: true, sessionBean: sessionRecord(session) } : { val: false },
  'vx-gateway-getTimeStamp': () => ({ val: Date.now(), isProd: true }),
  'vx-gateway-security-getAuthKey': exchangeKey,
  'vx-mdm-user-logout': allow(everybody, (_form, session) => {
    endSession(session.id);
    return { val: 1 };
  }),
  'vx-mdm-user-closeAccount': allow(everybody, closeAccount),
  'vx-mdm-rofa-change-unit': allow(everybody, changeUnit),
  'vx-mdm-staff-checkPassword': checkPassword,
  'vx-mdm-staff-updateRofaPassword': allow(everybody, changePassword),
  'vx-config-checkHasPassword': (_form, session) => ({
    hasPassword: Boolean(ownLogin(session).password),
  }),
  'vx-mdm-user-registerMessageCid': ({ cid }, session) => ({
    deviceEmbGuid: registerDevice(String(cid), session.id),
  }),
  'vx-config-sysDictTree': () => ({
    options: INDUSTRIES.map(({ code, name }) => ({ code, name: say(name) })),
  }),
  'vx-config-ugr-unit-transUpdateIndustry': allow(everybody, ({ industryId }, session) => {
    chooseIndustry(Number(industryId), session);
    return { val: 1 };
  }),
  'vx-qtr2-unit-resetUnitForRofa': allow(bossOnly, ({ verifyCode, newIndustryId }, session) => {
    if (!session.isBoss) refuse('只有老板可以变更行业');
    checkCode(accountOf(session), verifyCode);
    resetUnit(session);
    setIndustry(Number(newIndustryId), session);
    return { val: 1 };
  }),
} satisfies Handlers;
