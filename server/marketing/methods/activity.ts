import { Features } from '../../../src/core/rights/Features';
import { nameLimit } from '../../../src/core/texts/nameLimit';
import { ActivityType, readRule, ruleRecord } from '../../../src/marketing/activities/activityRule';
import { isRuleComplete } from '../../../src/marketing/activities/stepFault';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { mayEnter } from '../../core/people/authorizations';
import { addOrEdit, allow, type Right } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { caption } from '../../core/records/captions';
import {
  dateText,
  find,
  flag,
  get,
  idsIn,
  pageOf,
  type Rec,
  records,
  save,
  settingOf,
  timeText,
} from '../../core/records/record';
import { say } from '../../core/texts/say';
import { namedToday, type OfferedGoods, spuListOf } from '../../goods/goodsRange';
import { listGoods } from '../../goods/methods/goodsList';
import { keepTerms } from '../actTerms';
import { grouponPlatforms } from '../groupon';
import { isTime } from '../isTime';
import { refuseForeign } from '../ownOffers';
import { ACT_GROUP, actGroup, activities, isInShop, matchActs } from '../promotions';
import { offersNow } from '../saleTerms';

const { fullReduction, timeLimitD, buyXFreeYAct, countLimitAct } = Features;

/** The stored state of an activity as its readers know it. */
const STATE = { [ACT_GROUP.notStarted]: 1, [ACT_GROUP.running]: 3, [ACT_GROUP.ended]: 0 };
const STATE_NAMES = {
  [ACT_GROUP.notStarted]: '未开始',
  [ACT_GROUP.running]: '进行中',
  [ACT_GROUP.ended]: '已结束',
};

function shown(act: Rec<'activity'>, withGoods: boolean, session: Session) {
  const groupFlag = actGroup(act, timeText());
  const orgs = String(act.shopIds ?? '-1')
    .split(',')
    .map((id) => ({ value: Number(id), name: caption('shopIds', id, session) }));
  const { spuList, ...head } = act;
  return {
    ...head,
    ...(withGoods && { spuList: namedToday(spuList, session) }),
    ...(act.actType === ActivityType.timeLimitDiscount && { spuNum: spuList?.length ?? 0 }),
    flag: STATE[groupFlag],
    groupFlag,
    flagName: say(STATE_NAMES[groupFlag]),
    orgs,
    netOrgs: { orgs },
    mayChange: mayEnter(act.shopId, session),
  };
}

const listActs =
  (actType: number): Handler<Fields<'incDetails' | 'groupFlag' | 'searchToken'> & Paged> =>
  (form, session) => {
    // With their goods they are for counting, and count in their shops only.
    const isForTill = String(form.incDetails) === '1';
    const found = records('activity', { actType, searchToken: form.searchToken }, session, {
      search: ['actName'],
    })
      .filter((act) => !isForTill || isInShop(act, session))
      .map((act) => shown(act, isForTill, session))
      .filter(
        ({ groupFlag }) => form.groupFlag === undefined || groupFlag === Number(form.groupFlag),
      )
      .reverse();
    const rows = pageOf(found, form);
    return { rows, total: found.length, ...(isForTill && { offers: offersNow(session) }) };
  };

const getAct: Handler<Fields<'id'>> = ({ id }, session) =>
  shown(get('activity', id, session), true, session);

/** What adding and changing an activity of a kind asks. */
const RIGHTS: Record<number, { add: string; edit: string }> = {
  [ActivityType.fullReduction]: fullReduction,
  [ActivityType.timeLimitDiscount]: timeLimitD,
  [ActivityType.buyXFreeY]: { add: buyXFreeYAct.create, edit: buyXFreeYAct.update },
  [ActivityType.countPrice]: { add: countLimitAct.create, edit: countLimitAct.update },
  [ActivityType.nthPiece]: fullReduction,
};

const stopRight: Right = (form, session) =>
  idsIn(form).map((id) => {
    refuseForeign('activity', id, session);
    return RIGHTS[get('activity', id, session).actType].edit;
  });

const MOST_CHARACTERS = 49;
const CHOSEN_GOODS = 3;
const ALL_SHOPS = '-1';

/** No shop at all stands for every one. */
const shopsOf = (shopIds: unknown) => String(shopIds || ALL_SHOPS).split(',');

/** Discounts change what goods cost, the others take money off the bill: one of each may hold for a piece. */
const changesPrices = (actType: unknown) => Number(actType) === ActivityType.timeLimitDiscount;

/** The goods of a discount say what each of them costs. */
type ActGoods = OfferedGoods & Fields<'execVal'>;

/** An activity as it comes to be. */
type Act = Omit<Partial<Rec<'activity'>>, 'spuList'> & { spuList?: ActGoods[] };

/** The activities that stand in the way of one: in its shops, at some time of its days. */
function others({ id, actType, startDate = '', endDate = '', shopIds }: Act, session: Session) {
  const asked = shopsOf(shopIds);
  return activities(session).filter((act) => {
    const shops = shopsOf(act.shopIds);
    const shares =
      [shops, asked].some((own) => own.includes(ALL_SHOPS)) ||
      shops.some((shop) => asked.includes(shop));
    const isRival = changesPrices(act.actType) === changesPrices(actType);
    return (
      act.id !== Number(id) &&
      isRival &&
      shares &&
      act.startDate <= endDate &&
      startDate <= act.endDate
    );
  });
}

const hasChosenGoods = ({ spuRange }: Act) => Number(spuRange) === CHOSEN_GOODS;

const styleIds = ({ spuList = [] }: Act): number[] => spuList.map(({ spuId }) => Number(spuId));

/** The styles that take part in such an activity, -1 for all of them, and in which ones they do. */
const conflicts: HandlerOf<'vx-act-findConflictSpus', 'actType'> = (
  { actId, ...form },
  session,
) => {
  const found = others({ ...form, id: actId }, session);
  return {
    rows: found.every(hasChosenGoods) ? [...new Set(found.flatMap(styleIds))] : [-1],
    actNames: found.map(({ actName }) => actName),
  };
};

/** Nobody could tell which of two such offers holds for a piece. */
function refuseClash(act: Act, session: Session) {
  const own = new Set(styleIds(act));
  const clash = others(act, session).find(
    (other) =>
      !hasChosenGoods(act) || !hasChosenGoods(other) || styleIds(other).some((id) => own.has(id)),
  );
  if (clash) refuse(`与活动“${clash.actName}”的时间、门店和货品冲突，请修改`);
}

function checkPeriod({ startDate, endDate }: Act, old?: Rec<'activity'>) {
  if (!isTime(startDate) || !isTime(endDate)) refuse('请选择活动的开始和结束时间');
  if (startDate > endDate) refuse('活动结束时间不能早于开始时间');
  if (endDate.slice(0, 10) < dateText()) refuse('活动结束时间不能早于今天');
  const isRunning = old && actGroup(old, timeText()) === ACT_GROUP.running;
  if (isRunning && startDate !== old.startDate) refuse('活动进行中，不能修改开始时间');
}

/** Whether the headquarters of a chain decides about the shop's offers. */
const isChainControlled = (session: Session) =>
  Boolean(settingOf('chainMarketing', session).isControlled);

type ActForm = Act & Fields<'spuRangeParam'>;

/** What the goods of a discount cost: each has a percentage off or a price of its own. */
function discountedGoods(form: ActForm, session: Session) {
  const known = new Map(spuListOf(form, session).map((entry) => [entry.spuId, entry]));
  const { spuList = refuse('请选择活动货品') } = form;
  return spuList.flatMap(({ spuId, execVal }) => {
    const entry = known.get(Number(spuId));
    if (!entry) return [];
    const { execType, execNum } = execVal ?? {};
    const isDiscount = Number(execType) === 1;
    const num = Number(execNum);
    if (!(num > 0) || (isDiscount && num >= 10)) refuse(`请设置“${entry.spuName}”的折扣或折扣价`);
    return { ...entry, execVal: { execType: isDiscount ? 1 : 2, execNum: num } };
  });
}

/** A shop in which another one's activity holds may add goods to it. */
function checkForeign(old: Rec<'activity'>, act: Act, session: Session) {
  if (mayEnter(old.shopId, session)) return;
  const rest = ({ actName, startDate, endDate, shopIds, spuRange, actType, ...form }: Act) =>
    JSON.stringify([actName, startDate, endDate, shopIds, spuRange, readRule(actType, form)]);
  const entry = ({ spuId, execVal }: ActGoods) => JSON.stringify([Number(spuId), execVal]);
  const goods = new Set(act.spuList?.map(entry));
  const isMoreOnly = (old.spuList ?? []).every((own: ActGoods) => goods.has(entry(own)));
  if (!isInShop(old, session) || !isMoreOnly || rest(old) !== rest(act)) {
    refuseForeign('activity', old.id, session);
  }
}

/** An activity as it is kept. Nothing of its old rule remains. */
function checked(actType: ActivityType, form: ActForm, session: Session) {
  if (isChainControlled(session)) refuse('营销活动由连锁总部管理，门店不能操作');
  const old = Number(form.id) > 0 ? get('activity', form.id, session) : undefined;
  if (old && old.actType !== actType) refuse('数据不存在或已被删除');
  if (old && actGroup(old, timeText()) === ACT_GROUP.ended) refuse('活动已结束，请复制后新建');
  const actName = String(form.actName ?? '').trim() || refuse('请输入活动名称');
  if (actName.length > nameLimit(actName, MOST_CHARACTERS)) refuse('活动名称过长');
  checkPeriod(form, old);
  const shopIds = shopsOf(form.shopIds);
  if (!shopIds.includes(ALL_SHOPS) && !shopIds.every((id) => find('shop', id, session))) {
    refuse('请选择活动门店');
  }
  if (old) keepTerms(old, session);
  const isDiscount = actType === ActivityType.timeLimitDiscount;
  const rule = readRule(actType, form);
  if (!isDiscount && !isRuleComplete(actType, rule)) refuse('活动规则有误，请检查后重试');
  const spuRange = form.spuRangeParam || isDiscount ? CHOSEN_GOODS : Number(form.spuRange);
  const goodsOf = isDiscount ? discountedGoods : spuListOf;
  if (![1, 2, CHOSEN_GOODS].includes(spuRange)) refuse('请选择活动货品');
  const act = {
    id: form.id,
    actType,
    actName,
    flag: 1,
    startDate: form.startDate,
    endDate: form.endDate,
    shopIds: shopIds.join(),
    spuRange,
    spuList: spuRange === CHOSEN_GOODS ? goodsOf(form, session) : [],
    groupValueLimit: undefined,
    num: undefined,
    price: undefined,
    ruleType: undefined,
    ...ruleRecord(actType, rule),
  };
  if (old) checkForeign(old, act, session);
  refuseClash(act, session);
  return act;
}

const saveAct = (actType: ActivityType) =>
  allow(
    addOrEdit(RIGHTS[actType].add, RIGHTS[actType].edit),
    save(
      'activity',
      'actType actName flag startDate endDate shopIds spuRange spuList groupValueLimit num price ruleType execVal',
      (form, session) => checked(actType, form, session),
    ),
  );

/** The goods for which an activity or a coupon holds, as the goods page lists them. */
const listOfferedGoods: HandlerOf<'vx-mkt-findDimSpuByEventPlanId'> = (
  { planId, ...form },
  session,
) => {
  const { spuRange, spuList = [] } =
    find('activity', planId, session) ?? get('coupon', planId, session);
  const ids = spuList.map((entry: OfferedGoods) => Number(entry.spuId ?? entry)).join();
  const ranges: Record<number, Fields<'special' | 'tenantSpuIds' | 'flags'>> = {
    2: { special: 0 },
    [CHOSEN_GOODS]: { tenantSpuIds: ids, flags: '0,1' },
  };
  return listGoods({ searchSum: 0, flag: 1, ...form, ...ranges[Number(spuRange)] }, session);
};

export default {
  'vx-act-list': listActs(ActivityType.fullReduction),
  'vx-act-getById': getAct,
  'vx-act-saveFull': saveAct(ActivityType.fullReduction),
  'vx-act-disable': allow(stopRight, flag('activity', 0)),
  'vx-act-fullCountPrice-list': listActs(ActivityType.countPrice),
  'vx-act-fullCountPrice-save': saveAct(ActivityType.countPrice),
  'vx-act-fullExempt-list': listActs(ActivityType.buyXFreeY),
  'vx-act-fullExempt-get': getAct,
  'vx-act-fullExempt-save': saveAct(ActivityType.buyXFreeY),
  'vx-act-timeLimitDiscountAct-list': listActs(ActivityType.timeLimitDiscount),
  'vx-act-timeLimitDiscountAct-get': getAct,
  'vx-act-timeLimitDiscountAct-save': saveAct(ActivityType.timeLimitDiscount),
  'vx-act-commonAct-list': listActs(ActivityType.nthPiece),
  'vx-act-commonAct-get': getAct,
  'vx-act-commonAct-save': saveAct(ActivityType.nthPiece),
  'vx-act-findConflictSpus': conflicts,
  'vx-rofa-chain-shop-chainCtrlMkt': (_form, session) => ({ val: isChainControlled(session) }),
  'vx-mkt-findDimSpuByEventPlanId': listOfferedGoods,
  'vx-config-loadFullReductionResult': (form, session) => ({
    rows: matchActs(form as Parameters<typeof matchActs>[0], session),
  }),
  'vx-qtr-groupon-platforms': (_form, session) => ({ platforms: grouponPlatforms(session) }),
} satisfies Handlers;
