import { Features } from '../../../src/core/rights/Features';
import { nameLimit } from '../../../src/core/texts/nameLimit';
import { cancel } from '../../bill/bill';
import { ownShopIfNeeded, seenBill } from '../../bill/billList';
import { checkPay, launchPay } from '../../bill/onlinePay';
import { checkOperator } from '../../bill/operators';
import { allowBill } from '../../bill/readBill';
import { isPaidUp } from '../../bill/rechargeMoney';
import { fullBill } from '../../bill/saleBill';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { lowestDiscount } from '../../core/people/limits';
import { allow, may } from '../../core/people/rights';
import { seenNumber } from '../../core/people/seenNumber';
import { type Handler, refuse, refuseEnded, type Session } from '../../core/people/session';
import { caption } from '../../core/records/captions';
import { total } from '../../core/records/ledger';
import { once } from '../../core/records/once';
import {
  type Condition,
  find,
  get,
  list,
  listRecords,
  type Rec,
  save,
  update,
} from '../../core/records/record';
import { styleOf } from '../../goods/styles';
import { sellInAdvance } from '../paidInAdvance';
import { type TimesCardBill, USES_LEFT, useCard } from '../timesCards';

const { timesCard } = Features.timesCard;
const { chargeCancel } = Features.customer;

/** In a card's name. */
const MOST_CHARACTERS = 10;

const isCount = (given: unknown) => Number.isInteger(Number(given)) && Number(given) > 0;

/** A card as it is offered. */
type Offered = Partial<Rec<'offeredCard'>>;

function offered(form: Offered, session: Session) {
  const title = String(form.title ?? '');
  const price = Number(form.price);
  const times = Number(form.times);
  const longest = nameLimit(title, MOST_CHARACTERS);
  if (!title.trim() || title.length > longest) refuse(`请输入次卡名称，最多${longest}个字`);
  if (!isCount(price) || !isCount(times)) refuse('价格和次数须为大于0的整数');
  const service = styleOf(Number(form.servGoods?.id), session);
  if (service?.servFlag !== 1) refuse('请选择服务项目');
  const old = Number(form.id) ? get('offeredCard', form.id, session) : undefined;
  if (old && old.flag !== 1) refuseEnded('次卡已停售，不能修改');
  // A pass is another way to sell a service.
  const lowest = may(Features.sale.modifyPrice, session) ? 0 : lowestDiscount(session);
  const isCheaper =
    !old || price / times < old.price / old.times || service.id !== old.servGoods.id;
  if (isCheaper && price < times * service.stdprice1 * lowest) {
    refuse(`您没有修改售价的权限，请核对货品${service.code}的价格`);
  }
  const { id, name } = service;
  return { id: form.id, title, price, times, servGoods: { id, name } };
}

/** The service is read as it is now. */
const withService = ({ servGoods, ...card }: Offered, session: Session) => {
  const { name, docId = '', code = '' } = styleOf(servGoods?.id, session) ?? servGoods ?? {};
  return { ...card, servGoods: { ...servGoods, name, docId, code } };
};

/** A held card as screens read it: 1 while somebody can come with it. */
function heldCard(record: Rec<'timesCard'>, session: Session) {
  const bill = record as TimesCardBill;
  const { id, ver, billNo, compId, title, price, totalTimes, proDate, shopId, servGoods } = bill;
  const customer = find('sc_user_cust', compId, session);
  const remainTimes = total('uses', id);
  return {
    id,
    ver,
    billNo,
    compId,
    title,
    price,
    totalTimes,
    proDate,
    shopId,
    remainTimes,
    compName: caption('compId', compId, session),
    mobile: may(Features.customer.checkPhone, session) ? (customer?.mobile ?? '') : '',
    avatar: customer?.avatar ?? '',
    gender: customer?.gender,
    isPaid: isPaidUp(bill) ? 1 : 0,
    flag: bill.flag === 1 && remainTimes > 0 ? 1 : 0,
    servGoods: withService({ servGoods }, session).servGoods,
  };
}

/** Cards in customers' hands; `flag` 1 asks for those that can be used. */
const heldCards: Handler<Fields<'id' | 'compId' | 'flag' | 'searchToken'> & Paged> = (
  { flag, ...form },
  session,
) =>
  listRecords('timesCard', { ...form, flag: 1 }, session, {
    orderBy: 'proDate desc',
    search: ['compId', 'title', 'billNo'],
    conditions: () =>
      flag === undefined || flag === '' || Number(flag) === -1
        ? []
        : [[`${USES_LEFT} ${Number(flag) === 1 ? '>' : '<='} 0`]],
    each: heldCard,
  });

const usesOf = (card: number): Condition =>
  card
    ? ["id IN (SELECT bill FROM flow WHERE what = 'uses' AND num < 0 AND a = ?)", card]
    : ["id IN (SELECT bill FROM flow WHERE what = 'uses' AND num < 0)"];

/** The uses that were booked, of one card or of all. */
const useList: Handler<
  Fields<'id' | 'compId' | 'searchToken' | 'proDateGte' | 'proDateLte' | 'shopId'> & Paged
> = ({ id, ...form }, session) =>
  listRecords('sale', ownShopIfNeeded(form, session), session, {
    orderBy: 'proDate desc,billNo desc',
    search: ['billNo', 'compId'],
    conditions: () => [usesOf(Number(id))],
    each(bill) {
      const { billNo, compId, proDate, createdDate, ownerId, rem, shopId } = bill;
      const card = find('timesCard', bill.timesCardId, session);
      return {
        id: bill.id,
        billNo,
        compId,
        proDate,
        createdDate,
        ownerId,
        rem,
        shopId,
        title: card?.title ?? '',
        useTimes: bill.timesCardDeductionNum,
        money: bill.timesCardDeductionMoney,
      };
    },
  });

const cardBill: Handler<Fields<'id'>> = ({ id }, session) => {
  const bill = seenBill('timesCard', id, session) as TimesCardBill;
  const full = fullBill(bill, session);
  const mobile = find('sc_user_cust', bill.compId, session)?.mobile ?? '';
  const { title, price, offeredId } = bill;
  const line = { timesCardId: offeredId, price, num: 1, money: price };
  return {
    ...full,
    main: { ...withService(full.main, session), mobile: seenNumber(mobile, session) },
    details: [{ ...line, vxCaption: { timesCardId: title } }],
  };
};

export default {
  'vx-rofa-timesCard-list': list('offeredCard', { search: ['title'], each: withService }),
  'vx-rofa-timesCard-save': allow(
    timesCard,
    save('offeredCard', 'title price times servGoods', offered),
  ),
  'vx-rofa-timesCard-stop': allow(
    timesCard,
    once(({ id }, session) => ({
      val: update('offeredCard', Number(id), { flag: 0 }, session).id,
    })),
  ),
  'vx-rofa-timesCardRecharge-saveBill': allowBill(
    'timesCard',
    timesCard,
    sellInAdvance('timesCard'),
  ),
  'vx-rofa-timesCardRecharge-cancel': allow(chargeCancel, cancel('timesCard')),
  'vx-rofa-timesCardRecharge-getFull': allow(timesCard, cardBill),
  'vx-rofa-cardRechargeBill-launchMisOnlinePay': allow(timesCard, launchPay('timesCard')),
  'vx-rofa-cardRechargeBill-checkOnlinePayFlag': allow(timesCard, checkPay('timesCard')),
  'vx-rofa-custTimesCard-list': allow(timesCard, heldCards),
  'vx-rofa-custTimesCard-holders': allow(timesCard, heldCards),
  'vx-rofa-timesCard-use': allow(
    timesCard,
    once((form, session) => {
      checkOperator(form, true, session);
      return useCard(form, session);
    }),
  ),
  'vx-rofa-timesCard-useList': allow(timesCard, useList),
} satisfies Handlers;
