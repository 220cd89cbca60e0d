import { Features } from '../../../src/core/rights/Features';
import { wordsIn } from '../../../src/core/texts/searchable';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, may } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { caption } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { once } from '../../core/records/once';
import { gather, ranked, rounded } from '../../core/records/ranking';
import { dateText, get, saveRecord, update } from '../../core/records/record';
import { namedToday, spuListOf } from '../../goods/goodsRange';
import { cashBackRule } from '../cashBack';
import { RECEIVE_CHANNEL } from '../grantCoupons';
import { customersNamed } from '../heldCoupons';
import { COUPON_STATE } from '../promotions';

const BY_PROPORTION = 31;
const BY_LADDER = 32;
const MOST_STEPS = 20;
const CHOSEN_GOODS = 3;
const ROUND_MODES = [-1, 0, 1, 4];

const isRising = (numbers: number[]) =>
  numbers.every((number, index) => !index || number > numbers[index - 1]);

function checkedSteps(execType: number, execOther: Fields<'num' | 'value'>[]) {
  const steps = execOther.map(({ num, value }) => ({ num: Number(num), value: Number(value) }));
  const isProportion =
    steps.length === 1 && steps[0].num >= 0 && steps[0].value >= 1 && steps[0].value <= 100;
  const isLadder =
    steps.length > 0 &&
    steps.length <= MOST_STEPS &&
    steps.every(({ num, value }) => value > 0 && value <= num) &&
    [steps.map(({ num }) => num), steps.map(({ value }) => value)].every(isRising);
  const isRight = execType === BY_LADDER ? isLadder : execType === BY_PROPORTION && isProportion;
  return isRight ? steps : refuse('返现规则有误，请检查后重试');
}

/** A rule of the shop's own. One that another shop made for all is that shop's to change. */
function ownRule(id: unknown, session: Session) {
  const rule = get('cashBackRule', id, session);
  return rule.shopId === session.shopId ? rule : refuse('请切换到创建规则的门店后再操作');
}

/** Saved as a whole: nothing of the former rule remains. */
const saveRule: Handler<
  Fields<
    | 'id'
    | 'execVal'
    | 'spuRange'
    | 'spuList'
    | 'spuRangeParam'
    | 'includeGiftPay'
    | 'roundMode'
    | 'shopIds'
  >
> = once((form, session) => {
  const known = cashBackRule(session);
  const id = Number(form.id) || (known?.shopId === session.shopId ? known.id : 0);
  if (id) ownRule(id, session);
  const { execVal = {}, spuRange = 1, includeGiftPay, roundMode, shopIds } = form;
  const execType = Number(execVal.execType);
  const isProportion = execType === BY_PROPORTION;
  if (isProportion && !ROUND_MODES.includes(Number(roundMode ?? 4))) refuse('请选择取整方式');
  if (![1, 2, CHOSEN_GOODS].includes(Number(spuRange))) refuse('请选择返现货品');
  const rule = {
    id,
    execVal: { execType, execOther: checkedSteps(execType, execVal.execOther ?? []) },
    shopIds: String(shopIds) === '-1' ? '-1' : undefined,
    spuRange: Number(spuRange),
    spuList: Number(spuRange) === CHOSEN_GOODS ? spuListOf(form, session) : [],
    includeGiftPay: Number(includeGiftPay) === 1 ? 1 : 0,
    roundMode: isProportion ? Number(roundMode ?? 4) : undefined,
    ...(!id && { flag: 0 }),
  };
  const saved = saveRecord('cashBackRule', rule, session);
  return { val: saved.id, ver: saved.ver };
});

const switchRule = (flag: 0 | 1) =>
  allow(
    Features.coupons.rules,
    writing(({ id }, session) => ({
      val: update('cashBackRule', ownRule(id, session).id, { flag }, session).id,
    })),
  );

interface Gift {
  compId: number;
  giftsMoney: number;
  couponNum: number;
}

/** Gift money and coupons that sales gave back, with their customers. */
function given(
  { grantDateGte, grantDateLte, shopIds }: Fields<'grantDateGte' | 'grantDateLte' | 'shopIds'>,
  session: Session,
) {
  const shops = String(shopIds ?? '-1');
  const isElsewhere = shops.split(',').some((id) => Number(id) !== session.shopId);
  if (isElsewhere && !may(Features.customer.multiShopCheck, session)) {
    refuse('您没有查看其它门店客户数据的权限');
  }
  const isInShops = shops.split(',').includes('-1')
    ? ''
    : 'AND shopId IN (SELECT value FROM json_each(?))';
  const period = [grantDateGte || dateText(), `${grantDateLte || dateText()} 23:59:59`];
  const bound = isInShops ? [JSON.stringify(shops.split(',').map(Number))] : [];
  const field = (name: string) => `json_extract(data, '$.${name}')`;
  const cash = rows<Gift>(
    `SELECT ${field('compId')} compId, ${field('giftsMoney')} giftsMoney, 0 couponNum
     FROM rec INDEXED BY rec_heads WHERE kind = 'recharge' AND unitId = ? AND flag = 1
       AND ${field('proDate')} BETWEEN ? AND ? AND ${field('srcType')} = 5 ${isInShops}`,
    session.unitId,
    ...period,
    ...bound,
  );
  const coupons = rows<Gift>(
    `SELECT ${field('custId')} compId, 0 giftsMoney, 1 couponNum
     FROM rec WHERE kind = 'custCoupon' AND unitId = ? AND flag <> ${COUPON_STATE.void}
       AND ${field('receiveChannel')} = ${RECEIVE_CHANNEL.sale}
       AND ${field('createdDate')} BETWEEN ? AND ? ${isInShops}`,
    session.unitId,
    ...period,
    ...bound,
  );
  return gather([...cash, ...coupons], ({ compId }) => compId);
}

const listGiven: HandlerOf<'vx-rofa-billedGifts-stat'> = (form, session) => {
  const words = String(form.searchToken ?? '').trim();
  const found = words && new Set(customersNamed(words, session));
  const all = given(form, session)
    .filter(({ id }) => !found || found.has(id))
    .map(({ id, compId: _sum, ...sums }) => ({
      id,
      compId: id,
      userName: caption('custId', id, session),
      ...rounded(sums),
      ...(words && { matchedTokens: wordsIn(words) }),
    }));
  return ranked(all, form, 'giftsMoney desc');
};

export default {
  'vx-act-billedCashPlan-get': (_form, session) => {
    const rule = cashBackRule(session);
    return rule ? { ...rule, spuList: namedToday(rule.spuList, session) } : {};
  },
  'vx-act-billedCashPlan-save': allow(Features.coupons.rules, saveRule),
  'vx-act-billedCashPlan-enable': switchRule(1),
  'vx-act-billedCashPlan-disable': switchRule(0),
  'vx-rofa-billedGifts-stat': allow(Features.customer.query, listGiven),
} satisfies Handlers;
