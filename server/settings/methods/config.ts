import { TenantParamKeys } from '../../../src/core/parameters/TenantParamKeys';
import { Features } from '../../../src/core/rights/Features';
import { DictType } from '../../../src/db/DictType';
import { editorRights } from '../../../src/goods/editor/goodsRights';
import { ownerOf, param, saveParam, tenantOf } from '../../core/params';
import { givingOwn, needShops } from '../../core/people/giving';
import { allow, anyOf, functionsOf, type Right, rolesOf } from '../../core/people/rights';
import { checkSecurityCode, SECURITY_CODE, withoutCode } from '../../core/people/securityCode';
import { type Form, type Handler, refuse, type Session, saying } from '../../core/people/session';
import { CURRENCIES, currencyOf } from '../../core/places/currencies';
import { initials } from '../../core/places/pinyin';
import { exportRegions } from '../../core/places/regions';
import { once } from '../../core/records/once';
import {
  find,
  flag,
  idsIn,
  list,
  listRecords,
  records,
  save,
  update,
} from '../../core/records/record';
import type { FieldOf, Kind } from '../../core/records/recordFields';
import { inWords } from '../../core/texts/say';
import { visitorAddress } from '../../core/visitorAddress';
import { push } from '../../core/work/push';
import { setupModels } from '../../devices/madeDevices';
import { brandRatios, priceRules, readBy } from '../../goods/costRatios';
import { allStyles } from '../../goods/styleFilter';
import { hasConfirmed } from '../../login/methods/login';

const ids = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .map(Number)
    .filter((id) => Number.isFinite(id));

/** Nobody reads or changes the parameters of another unit. */
function ownersOf({ ownerKind, ownerId }: Form, session: Session) {
  const owner = ownerOf(ownerKind) ?? refuse('没有这种参数');
  const isOwn = {
    system: () => true,
    tenant: (id: number) => id === tenantOf(session),
    unit: (id: number) => id === session.unitId,
    shop: (id: number) => find('shop', id, session),
    role: (id: number) => find('role', id, session),
    user: (id: number) => find('hr_staff', id, session),
  }[owner];
  return { owner, ids: ids(ownerId).filter(isOwn) };
}

function readParams(form: Form, codes: string[], session: Session) {
  const { owner, ids: owners } = ownersOf(form, session);
  // With several positions the first one that says something counts.
  const values = codes.map((code) => [
    code,
    withoutCode(
      code,
      owners.map((id) => param(owner, id, code)).find((val) => val !== undefined),
    ),
  ]);
  return Object.fromEntries(values.filter(([, val]) => val !== undefined));
}

const entriesIn = ({ data, list: entries = data }: Form): Form[] =>
  [entries].flat().filter(Boolean);

/** Points are either cleared once a year or end one by one. */
function checkScoreUpkeep(form: Form, session: Session) {
  const isOn = (code: string) => {
    const given = entriesIn(form).find((entry) => entry.code === code)?.val;
    const val = given ?? param('unit', session.unitId, code);
    const setting = typeof val === 'string' ? JSON.parse(val || '{}') : val;
    return Number(setting?.flag) === 1;
  };
  const isMeant = entriesIn(form).some(({ code }) => SCORE_UPKEEP.includes(code));
  if (isMeant && SCORE_UPKEEP.every(isOn)) refuse('积分年度清零与积分有效期不能同时开启');
}

const saveParams: Handler = (form, session) => {
  checkScoreUpkeep(form, session);
  for (const entry of entriesIn(form)) {
    const { owner, ids: owners } = ownersOf({ ownerKind: form.ownerKind, ...entry }, session);
    if (owner === 'system' || !owners.length) refuse('没有权限修改此参数');
    if (owner === 'shop') needShops(owners, session);
    const saveEach = () => {
      for (const id of owners) saveParam(owner, id, entry.code, entry.val, session);
    };
    if (owner === 'role') givingOwn(session, saveEach);
    else saveEach();
    if (entry.code === TenantParamKeys.rofa_close_scan_pay) {
      push({ type: 'KZMessageEPaymentResult' }, { unitId: session.unitId });
    }
  }
  return { val: 1 };
};

const SCORE_UPKEEP = ['score_auto_clear_config', 'score_auto_expire_config'];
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
    const isOwn = owner === 'user' && owners.every((id) => id === session.userId);
    if (isOwn) return [];
    if (owner === 'role') return Features.position.permission;
    if (OF_THE_BOSS.includes(entry.code) && !session.isBoss) refuse('只有老板可以修改此设置');
    if (entry.code === SECURITY_CODE && !hasConfirmed(session)) refuse('请先验证登录密码');
    return PARAM_RIGHTS[entry.code] ?? Features.funcSetting.setting;
  });

const DICT_RIGHTS: Record<number, string> = {
  [DictType.color]: Features.color.edit,
  [DictType.colorGroup]: Features.color.edit,
  [DictType.size]: Features.size.edit,
  [DictType.sizeGroup]: Features.size.edit,
  [DictType.brand]: Features.brand.edit,
  // The standard one stands behind quantities everywhere.
  [DictType.unit]: Features.brand.edit,
  [DictType.lining]: Features.material.edit,
  [DictType.inmaterial]: Features.material.edit,
  [DictType.style]: Features.style.edit,
  [DictType.vipRank]: Features.vip.edit,
  [DictType.priceType]: Features.funcSetting.setting,
};

/** Bills of income and expenses name their category by its `bizCode`. */
const CASH_CATEGORIES: number[] = [DictType.income, DictType.expense];

/** Seasons, standards and the like are entered with the goods that have them. */
const editsGoods = anyOf(editorRights);

const dictRight =
  (cashRight: (form: Form) => string): Right =>
  (form, session) => {
    const known = [form.id, ...idsIn(form)].map((id) => find('sc_dict', id, session)?.typeId);
    const types = [Number(form.typeId), ...known].filter(Boolean);
    return types.flatMap((typeId) =>
      CASH_CATEGORIES.includes(typeId)
        ? cashRight(form)
        : (DICT_RIGHTS[typeId] ?? editsGoods(form, session)),
    );
  };

const { add, update: change, disable } = Features.inExpType;
const saveRight = dictRight(({ id }) => (Number(id) > 0 ? change : add));
const stateRight = dictRight(() => disable);

/** A unit of measure saved as the standard one takes that mark from the others. */
function prepareDict(form: Form, session: Session) {
  const typeId = Number(form.typeId);
  const props = typeof form.props === 'string' && form.props ? JSON.parse(form.props) : form.props;
  if (typeId === DictType.unit && String(props?.isDef) === '1') {
    for (const entry of records('sc_dict', { typeId }, session)) {
      if (entry.id === Number(form.id)) continue;
      const others = JSON.parse(entry.props || '{}');
      if (String(others.isDef) !== '1') continue;
      update('sc_dict', entry.id, { props: JSON.stringify({ ...others, isDef: '0' }) }, session);
    }
  }
  const sameName = records('sc_dict', { typeId }, session).find(
    ({ id, codeName, parentCode }) =>
      codeName === form.codeName &&
      id !== Number(form.id) &&
      Number(parentCode ?? 0) === Number(form.parentCode ?? 0),
  );
  if (form.codeName && sameName) refuse(`“${form.codeName}”已存在`);
  return {
    ...form,
    ...(form.typeId !== undefined && { typeId }),
    ...(form.codeName && { namepy: initials(form.codeName) }),
    ...(props !== undefined && { props: JSON.stringify(props) }),
  };
}

/** Who may rename a category can't disable it on the way. */
function cashCategory({ id, hashKey, ...form }: Form, typeId: number): Form {
  const codeName = String(form.codeName ?? '').trim();
  return codeName ? { id, hashKey, typeId, codeName } : refuse('请输入名称');
}

/** Goods have a price for each type by its number: types are neither added nor renumbered. */
function keepPriceType(form: Form, session: Session): Form {
  const entry = find('sc_dict', form.id, session);
  if (entry?.typeId !== DictType.priceType) return refuse('价格类型不能新增');
  // The form may be older than the choice of this price as a default.
  if (entry.flag === 1 && form.flag !== undefined && !Number(form.flag)) mayStop(entry, session);
  const { codeValue: _number, bizCode: _code, ...fields } = form;
  return { ...fields, typeId: DictType.priceType };
}

/** A price at which some shop sells by default has to stay. */
function mayStop({ codeValue, codeName }: Form, session: Session) {
  const shop = records('shop', {}, session).find(
    ({ id }) => (param('shop', id, 'default_stdprice') ?? '1') === String(codeValue),
  );
  if (shop) refuse(`“${codeName}”是${shop.name}的默认价格类型，不能停用`);
}

const stopDict: Handler = (form, session) => {
  for (const id of idsIn(form)) {
    const entry = find('sc_dict', id, session);
    if (entry?.typeId === DictType.priceType) mayStop(entry, session);
  }
  return flag('sc_dict', 0)(form, session);
};

/** The form as far as it may change an entry of this kind. */
function dictForm(given: Form, session: Session): Form {
  const typeId = Number(find('sc_dict', given.id, session)?.typeId ?? given.typeId);
  if (typeId === DictType.priceType) return keepPriceType(given, session);
  return CASH_CATEGORIES.includes(typeId) ? cashCategory(given, typeId) : given;
}

const saveDict: Handler = (given, session) => {
  const form = dictForm(given, session);
  const saved = save('sc_dict', prepareDict)(form, session) as { val: number };
  const entry = find('sc_dict', saved.val, session);
  if (entry && !entry.codeValue) {
    const fields = { rootId: 0, parentCode: 0, showOrder: 0, ...entry, codeValue: entry.id };
    const bizCode = CASH_CATEGORIES.includes(entry.typeId) ? String(entry.id) : entry.bizCode;
    update('sc_dict', entry.id, { ...fields, bizCode }, session);
  }
  return { ...saved, codeValue: entry?.codeValue || saved.val };
};

const shownEntry = (entry: Form, session: Session) =>
  readBy(session, entry, brandRatios, priceRules);

const updateOrder =
  (kind: Kind): Handler =>
  ({ list: entries = [] }, session) => {
    for (const { id, showOrder } of entries) update(kind, id, { showOrder }, session);
    return { val: 1 };
  };

export default {
  'vx-config-param-getParamVals': (form, session) => {
    const codes = String(form.codes ?? '').split(',');
    const values = readParams(form, codes, session);
    // This server is the pay service and the one for devices too.
    const own: Form = {
      vx_pay_url: `${session.origin}/`,
      visitor_url: visitorAddress(session, ''),
      rofa_third_party_server_url: JSON.stringify({ printerUrl: session.origin }),
      rofa_cloud_device_net_config_models: JSON.stringify(setupModels),
    };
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

  'vx-config-syncUserFuncs': (_form, session) => ({
    rows: functionsOf(session).map((id) => ({ id })),
  }),
  // Of the positions that he holds now, whichever his device remembers.
  'vx-config-syncGeneralFuncs': (_form, session) => ({
    rows: rolesOf(session).flatMap(({ cols = [] }) => cols),
  }),
  'vx-config-syncImageServerUrl': (_form, { origin }) => ({
    val: `${origin}/`,
    docCenterUrl: `${origin}/`,
    docCenterUrls: [`${origin}/`],
  }),
  'vx-config-region-export': exportRegions,
  'vx-rofa-bot-status': () => ({ flag: '0' }),
  'vx-rofa-svip-available': () => ({ available: 1 }),
  'vx-rofa-chain-shop-useChainScore': () => ({ val: false }),

  'vx-config-currency-get': (_form, session) => inWords(currencyOf(session) ?? {}),
  'vx-config-currency-list': () => ({ rows: CURRENCIES.map(inWords) }),
  'vx-config-currency-save': allow(Features.funcSetting.setting, ({ abbr }, session) => {
    if (!CURRENCIES.some((currency) => currency.abbr === abbr)) refuse('不支持的货币');
    update('unit', session.unitId, { currency: abbr }, session);
    const { unitId } = session;
    push({ type: 'KZMessageSysParamsUpdate', body: { code: 'currency' } }, { unitId });
    return { val: 1 };
  }),

  'vx-config-list-dict': list('sc_dict', {
    orderBy: 'showOrder,id',
    search: ['codeName', 'namepy'],
    each: shownEntry,
  }),
  'vx-config-save-dict': allow(saveRight, once(saveDict)),
  'vx-config-enable-dict': allow(stateRight, saying('已启用', flag('sc_dict', 1))),
  'vx-config-disable-dict': allow(stateRight, saying('已停用', stopDict)),
  'vx-config-batchUpdateDictShowOrder': allow(saveRight, updateOrder('sc_dict')),
  'vx-qtr2-conf-dictListWithDresNum': (form, session) => {
    const counts = goodsCounts(PROPERTY_OF[Number(form.typeId)], session);
    return listRecords('sc_dict', form, session, {
      orderBy: 'showOrder,id desc',
      each: (entry) => ({
        ...shownEntry(entry, session),
        dresSpuCount: counts.get(Number(entry.codeValue)) ?? 0,
      }),
    });
  },
} satisfies Record<string, Handler>;

/** The field of a style that holds an entry of the dictionary. */
const PROPERTY_OF: Record<number, FieldOf<'dres_style'>> = {
  [DictType.brand]: 'brandId',
  [DictType.season]: 'season',
  [DictType.unit]: 'unit',
  [DictType.lining]: 'liningId',
  [DictType.style]: 'styleId',
};

/** How many styles carry each entry of a dictionary. */
function goodsCounts(field: FieldOf<'dres_style'> | undefined, session: Session) {
  const counts = new Map<number, number>();
  for (const style of field ? allStyles(session).values() : []) {
    const code = Number(field && style[field]) || 0;
    if (style.flag >= 0) counts.set(code, (counts.get(code) ?? 0) + 1);
  }
  return counts;
}
