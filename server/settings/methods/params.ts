/*
 * Reads and saves parameters by code for an owner: the system, a tenant, a unit, a shop, a role or
 * a user. Both ways go through `ownersOf`, which turns the owner fields of a form into the ids
 * that the session may touch. A read takes the first defined value among those owners, and some
 * codes are then answered with what this server works out itself. A save is guarded by
 * `paramRight`, which names the right for each entry; `saveParams` then checks the score settings
 * as a whole before it writes entry by entry.
 */
import { TenantParamKeys } from '../../../src/core/parameters/TenantParamKeys';
import { Features } from '../../../src/core/rights/Features';
import { push } from '../../core/background/push';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { unreached } from '../../core/outside';
import { ownerOf, param, saveParam, tenantOf } from '../../core/params';
import { givingOwn, needShops } from '../../core/people/giving';
import { allow, type Right } from '../../core/people/rights';
import { checkSecurityCode, SECURITY_CODE, withoutCode } from '../../core/people/securityCode';
import { refuse, type Session } from '../../core/people/session';
import { find } from '../../core/records/record';
import { visitorAddress } from '../../core/visitorAddress';
import { setupModels } from '../../devices/madeDevices';
import { checkPriceType } from '../../goods/usablePriceType';
import { hasConfirmed } from '../../login/methods/login';

/**
 * Pieces that aren't numbers are dropped: '12,x,15' gives [12, 15]. An empty or missing text gives
 * [0], because `Number('')` is 0, so the `system` owner still has one id to read by.
 */
const ids = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .map(Number)
    .filter((id) => Number.isFinite(id));

/** Nobody reads or changes the parameters of another unit. */
function ownersOf({ ownerKind, ownerId }: Fields<'ownerKind' | 'ownerId'>, session: Session) {
  const owner = ownerOf(ownerKind) ?? refuse('没有这种参数');
  const isOwn = {
    system: () => true,
    tenant: (id: number) => id === tenantOf(session),
    unit: (id: number) => id === session.unitId,
    shop: (id: number) => find('shop', id, session),
    role: (id: number) => find('role', id, session),
    user: (id: number) => find('hr_staff', id, session),
  }[owner];
  // Ids that aren't the session's vanish without an error, so a caller that writes must check
  // whether the list is empty.
  return { owner, ids: ids(ownerId).filter(isOwn) };
}

function readParams(form: Fields<'ownerKind' | 'ownerId'>, codes: string[], session: Session) {
  const { owner, ids: owners } = ownersOf(form, session);
  // With several positions the first one that says something counts.
  const values = codes.map((code) => [
    code,
    withoutCode(
      code,
      owners.map((id) => param(owner, id, code)).find((val) => val !== undefined),
    ),
  ]);
  // A code for which no owner has a value is left out of the answer instead of being sent as
  // undefined.
  return Object.fromEntries(values.filter(([, val]) => val !== undefined));
}

type ParamEntry = Fields<'code' | 'val' | 'ownerKind' | 'ownerId'>;

/**
 * `list` counts before `data`, and either may be one entry or an array. A form with neither gives
 * [], since the undefined entry is filtered out.
 */
const entriesIn = ({ data, list: entries = data }: Fields<'data' | 'list'>): ParamEntry[] =>
  [entries].flat().filter(Boolean);

/** Points are either cleared once a year or end one by one. */
function checkScoreUpkeep(form: Fields<'data' | 'list'>, session: Session) {
  // What is about to be saved counts before what the unit has stored. If the form brings
  // `score_auto_clear_config` with flag 1 while the stored `score_auto_expire_config` has flag 1
  // too, the save is refused; sending the second with flag 0 in the same form lets it through.
  const isOn = (code: string) => {
    const given = entriesIn(form).find((entry) => entry.code === code)?.val;
    const val = given ?? param('unit', session.unitId, code);
    const setting = typeof val === 'string' ? JSON.parse(val || '{}') : val;
    return Number(setting?.flag) === 1;
  };
  const isMeant = entriesIn(form).some(({ code }) => SCORE_UPKEEP.includes(code));
  if (isMeant && SCORE_UPKEEP.every(isOn)) refuse('积分年度清零与积分有效期不能同时开启');
}

const PRICE_TYPES = ['default_stdprice', 'sales_special_stdprice', 'movesumprice'];

const saveParams: HandlerOf<'vx-config-saveSystemParam'> = (form, session) => {
  checkScoreUpkeep(form, session);
  for (const entry of entriesIn(form)) {
    // An entry's own `ownerKind` wins over the form's, because it is spread last. `paramRight`
    // finds the owners by the same expression; the two must stay alike, or the right would be
    // asked for other owners than those written.
    const { owner, ids: owners } = ownersOf({ ownerKind: form.ownerKind, ...entry }, session);
    if (owner === 'system' || !owners.length) refuse('没有权限修改此参数');
    if (owner === 'shop') needShops(owners, session);
    if (PRICE_TYPES.includes(entry.code)) checkPriceType(entry.val, session);
    const saveEach = () => {
      for (const id of owners) saveParam(owner, id, entry.code, entry.val, session);
    };
    if (owner === 'role') givingOwn(session, saveEach);
    else saveEach();
    // Comes after the save, so that the message doesn't go out ahead of the new value.
    if (entry.code === TenantParamKeys.rofa_close_scan_pay) {
      push({ type: 'KZMessageEPaymentResult' }, { unitId: session.unitId });
    }
  }
  return { val: 1 };
};

const SCORE_UPKEEP = ['score_auto_clear_config', 'score_auto_expire_config'];
/**
 * Spreads `SCORE_UPKEEP`, so it has to stand below it.
 */
const OF_THE_BOSS = ['usescore', SECURITY_CODE, ...SCORE_UPKEEP];

/** Parameters that don't belong to the general settings, and what changing them asks. */
const PARAM_RIGHTS: Record<string, string> = {
  [TenantParamKeys.rofa_close_scan_pay]: Features.shop.scanPay,
  ...Object.fromEntries(
    [
      'rofa_rounding_score',
      'sale_bill_score_config',
      'sale_bill_score_mode',
      'rofa_special_produce_score',
      'discount_not_produce_score',
      'store_value_cos_allow_cal_score',
      'rofa_gift_pay_money_cal_score',
      'discount_not_produce_score_limit',
    ].map((code) => [code, Features.score.edit]),
  ),
  multi_score_act_mode: Features.manyIntegral.settings,
  custRank_count: Features.vip.edit,
  enable_act_full_reduce: Features.fullReduction.add,
  pur_scan_code_config: Features.purchase.storage,
  unsalable_warning_days: Features.goods.statisticalStock,
};

/** Everybody arranges his own application; all else is the shop's. */
const paramRight: Right = (form, session) =>
  entriesIn(form).flatMap((entry) => {
    const { owner, ids: owners } = ownersOf({ ownerKind: form.ownerKind, ...entry }, session);
    // `every` also holds for an empty list: a user entry whose ids were all filtered out asks for
    // no right here, and `saveParams` refuses it.
    const isOwn = owner === 'user' && owners.every((id) => id === session.userId);
    if (isOwn) return [];
    if (owner === 'role') return Features.position.permission;
    if (OF_THE_BOSS.includes(entry.code) && !session.isBoss) refuse('只有老板可以修改此设置');
    if (entry.code === SECURITY_CODE && !hasConfirmed(session)) refuse('请先验证登录密码');
    return PARAM_RIGHTS[entry.code] ?? Features.funcSetting.setting;
  });

export default {
  'vx-config-param-getParamVals': (form, session) => {
    const codes = String(form.codes ?? '').split(',');
    const values = readParams(form, codes, session);
    // This server is the pay service and the one for devices too.
    const own: Record<string, string> = {
      vx_pay_url: `${session.origin}/`,
      visitor_url: visitorAddress(session, ''),
      unreached_services: JSON.stringify(unreached(session)),
      rofa_third_party_server_url: JSON.stringify({ printerUrl: session.origin }),
      rofa_cloud_device_net_config_models: JSON.stringify(setupModels),
    };
    // Goes through the values found, so an entry of `own` replaces a value but never adds a code
    // that wasn't asked for or has no value.
    return Object.fromEntries(
      Object.entries(values).map(([code, value]) => [code, own[code] ?? value]),
    );
  },
  'vx-config-param-getParamVal': (form, session) => ({
    val: readParams(form, [String(form.code)], session)[form.code],
  }),
  'vx-config-saveSystemParam': allow(paramRight, saveParams),
  'vx-config-checkSecurityCode': (form, session) => {
    checkSecurityCode(form, session);
    return { val: 1 };
  },
} satisfies Handlers;
