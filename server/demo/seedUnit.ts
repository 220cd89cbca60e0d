/*
 * Builds the base of a demo business: the unit with its shops, then staff, dictionary entries,
 * accounts, settings and roles. makeUnit comes first, as the Unit it returns carries the session
 * and shops that the other functions write with. Ids of units, shops and users are computed from
 * the unit's number, so callers can name them beforehand, while dictionary entries take the next
 * free id. hireBoss joins roles and staff for businesses that need just one person.
 */
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { saveParam, tenantOf } from '../core/params';
import { authorize } from '../core/people/authorizations';
import type { Session } from '../core/people/session';
import { initials } from '../core/places/pinyin';
import { value } from '../core/records/db';
import { post } from '../core/records/ledger';
import { dateText, insert, type Rec } from '../core/records/record';
import { addLogin } from '../login/accounts';
import { SCORE_RULES } from '../points/points';
import { LATER_SETTINGS } from '../settings/laterSettings';
import { demoPositions } from '../staff/demoPositions';

export interface Unit {
  session: Session;
  shops: Rec<'shop'>[];
  uniCode: string;
}

/**
 * A session put together by hand, without a login, so that records can be written before any
 * account exists.
 */
const unitSession = (unitId: number, shopId: number, userId: number): Session => ({
  id: '',
  unitId,
  shopId,
  userId,
  isBoss: true,
  origin: '',
});

export function makeUnit(unitId: number, name: string, shopNames: string[]): Unit {
  // Unit 3 gets shop 31 and user 301. A boss hired for the unit should have that same user id, as
  // the callers' 301, 401 and 501 do.
  const session = unitSession(unitId, unitId * 10 + 1, unitId * 100 + 1);
  const unit = { id: unitId, unitId, name, tenantId: 9000 + unitId, uniCode: `QL${1000 + unitId}` };
  insert('unit', { ...unit, currency: 'CNY', commonIndustry: 1 }, session);
  const shops = shopNames.map((shopName, index) => {
    // Ids count on from the one in the session: 31, 32 and so on. An eleventh shop of unit 3 would
    // get 41, the first of unit 4.
    const id = unitId * 10 + index + 1;
    return insert(
      'shop',
      {
        id,
        shopId: id,
        name: shopName,
        nameShort: shopName,
        namePy: initials(shopName),
        telephone: `0571-8800${unitId}${index}88`,
        mobile: '13800000001',
        showOrder: index,
        detailAddr: ['浙江省杭州市上城区人民路168号', '万象城3楼B12', '解放街25号'][index],
        fileId: index ? '' : 'goods-bag-b98d62',
        logoFileId: 'goods-dress-b6a2cc',
        shopArea: 86,
        annualRent: 180000,
      },
      session,
    );
  });
  return { session, shops, uniCode: unit.uniCode };
}

/**
 * The first of the shops becomes the person's own shop, so the list must not be empty.
 */
interface StaffSpec {
  id: number;
  name: string;
  mobile: string;
  role: Rec<'role'> | Rec<'role'>[];
  shops: Rec<'shop'>[];
  sessionLimit?: number;
  extProps?: object;
  flag?: number;
  /** Works here without logging in. */
  hasNoLogin?: boolean;
}

export function makeStaff({ session }: Unit, specs: StaffSpec[], passwordHash?: string) {
  // The fields not named here, flag and hasNoLogin, stay in spec.
  for (const { id, name, mobile, role, shops, sessionLimit, extProps, ...spec } of specs) {
    // Takes one role or several and makes a list of either.
    const roles = [role].flat();
    const staff = insert(
      'hr_staff',
      {
        id,
        shopId: shops[0].id,
        flag: spec.flag ?? 1,
        userName: name,
        nickName: name,
        namePy: initials(name),
        mobile,
        code: '',
        rem: '',
        roleIds: roles.map((own) => own.id).join(),
        roleCodes: roles.map((own) => own.code).join(),
        ...(extProps && { extProps }),
      },
      session,
    );
    // Leaves out the login and the authorization alike; the staff record is already stored.
    if (spec.hasNoLogin) continue;
    // Without a hash no login is added, yet the person is still authorized below under the mobile
    // number.
    if (passwordHash) addLogin(mobile, passwordHash, sessionLimit);
    const ids = shops.map((shop) => shop.id);
    authorize({ staff, account: mobile, shops: ids, special: ids.length > 1 }, session);
  }
}

/**
 * Returns a function that adds entries and keeps the running order between calls. The order runs
 * on across types, so call this once for a unit and share the result; a second call would start at
 * 1 again.
 */
export function makeDict({ session }: Unit) {
  let order = 0;
  return (typeId: number, codeName: string, fields: Partial<Rec<'sc_dict'>> = {}) => {
    order += 1;
    const entry = {
      typeId,
      codeName,
      namepy: initials(codeName),
      bizCode: '',
      accode: '',
      rootId: 0,
      parentCode: 0,
      showOrder: order,
      props: '',
      rem: '',
      ...fields,
    };
    // Most entries are known by their id.
    const id = (value('SELECT max(id) FROM rec') ?? 0) + 1;
    // The entry is spread last, so a caller may set its own codeValue while the id stays the next
    // free one. On an empty table the first id is 1.
    return insert('sc_dict', { id, codeValue: id, ...entry }, session);
  };
}

/**
 * The order here gives showOrder, from 1. Fields left out are filled in by makeAccounts.
 */
const ACCOUNTS = [
  { name: '现金', acctType: 12, chanId: AccountsTypes.CASH, defaultFlag: 1 },
  { name: '微信', acctType: 14, chanId: AccountsTypes.WECHAT },
  { name: '支付宝', acctType: 14, chanId: AccountsTypes.ALIPAY },
  { name: '银行卡', acctType: 13, chanId: AccountsTypes.CARD },
  { name: '扫码收款', acctType: 15, chanId: AccountsTypes.ONLINE_PAY, onlineFlag: 1 },
  { name: '线上商城', acctType: 16, chanId: AccountsTypes.MALL, onlineFlag: 1 },
  { name: '旧收款码', acctType: 14, chanId: AccountsTypes.WECHAT, flag: 0 },
];

/** What lay there when the shop began to keep its books a year ago. The largest business buys most. */
const openingOf = (name: string, unitId: number) =>
  ({ 现金: 2000, 银行卡: unitId === 1 ? 3_000_000 : 300_000 })[name] ?? 0;
const YEAR_MS = 365 * 24 * 60 * 60 * 1000;

/**
 * Each shop gets its own set of accounts, all opened on the same day a year back.
 */
export function makeAccounts({ session, shops }: Unit) {
  const begin = dateText(new Date(Date.now() - YEAR_MS));
  for (const shop of shops) {
    for (const [index, account] of ACCOUNTS.entries()) {
      const common = { defaultFlag: 0, printFlag: 0, onlineFlag: 0, payCap: 1024, rem: '' };
      // The account's own fields come after the common ones, so 现金 keeps its defaultFlag of 1 and
      // the others fall back to 0.
      const own = { shopId: shop.id, showOrder: index + 1, ...account };
      const opened = { ...common, ...own, createdDate: `${begin} 09:00:00` };
      const { id, name } = insert('account', opened, session);
      // The opening amount goes to the ledger, not into the account record. Each shop of unit 1
      // starts with 2000 in cash and 3,000,000 at the bank; accounts without an amount are posted
      // with 0.
      post(id, begin, [{ what: 'account', a: id, num: openingOf(name, session.unitId) }]);
    }
  }
}

/**
 * Later settings are spread last, so one with the same code replaces the value given here.
 */
const PARAMS = {
  rofa_sales_pend_bill_notify: '1',
  inv_check_allownegative: '1',
  price_by_sku: '1',
  ...LATER_SETTINGS.unit,
};

/** Asked before money goes back. */
export const demoSecurityCode = '8888';

const SHOP_PARAMS = {
  rofa_security_code: demoSecurityCode,
  // The picker of goods lists styles, not each of their colours and sizes.
  merge_color_and_size: '1',
  rofa_dres_sales_warning_days: '7',
  ...LATER_SETTINGS.shop,
};

/**
 * Settings are saved at three levels, tenant, shop and unit, and the rules for points follow.
 */
export function makeParams({ session, shops }: Unit) {
  for (const [code, text] of Object.entries(LATER_SETTINGS.tenant)) {
    saveParam('tenant', tenantOf(session), code, text, session);
  }
  for (const { id } of shops) {
    for (const [code, text] of Object.entries(SHOP_PARAMS)) {
      saveParam('shop', id, code, text, session);
    }
    // The first unit is warned by style, the others by colour and size.
    if (session.unitId > 1) saveParam('shop', id, 'rofa_inv_warning_mode', '2', session);
  }
  for (const [code, text] of Object.entries(PARAMS)) {
    saveParam('unit', session.unitId, code, text, session);
  }
  if (session.unitId === 2) {
    saveParam('unit', session.unitId, 'enable_province_proxy', '1', session);
  }
  // Spending 1 earns 1 point, and 100 points stand against 1 when they are redeemed. The rule for
  // recharging is stored with flag 0, unlike the other two.
  const rules = [
    { domainKind: SCORE_RULES.consumption, money: 1, score: 1, flag: 1 },
    { domainKind: SCORE_RULES.recharge, money: 1, score: 1, flag: 0 },
    { domainKind: SCORE_RULES.deduction, money: 1, score: 100, flag: 1 },
  ];
  for (const rule of rules) insert('scoreRule', rule, session);
}

/**
 * Taken from the positions themselves, so a key renamed there shows up as a type error where it is
 * used.
 */
type RoleKey = (typeof demoPositions)[number]['key'];

/** Their ids begin with a known one, unless the unit is made when that is taken. */
export function makeRoles({ session }: Unit, firstId = session.unitId * 1000 + 1) {
  // An id of 0 stays 0 for each role instead of counting up to 1, 2 and so on; hireBoss passes it.
  // Otherwise unit 2 numbers its roles from 2001.
  const roles = demoPositions.map(({ key, ...position }, index) => [
    key,
    insert('role', { id: firstId && firstId + index, sysFlag: 1, ...position }, session),
  ]);
  // Object.fromEntries loses the link between keys and roles, so the type is stated again here.
  return Object.fromEntries(roles) as Record<RoleKey, Rec<'role'>>;
}

/** Who runs a business that sells to others. */
export const hireBoss = (
  unit: Unit,
  boss: Pick<StaffSpec, 'id' | 'name' | 'mobile'>,
  passwordHash: string,
) => makeStaff(unit, [{ ...boss, role: makeRoles(unit, 0).boss, shops: unit.shops }], passwordHash);
