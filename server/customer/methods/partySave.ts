import { discountIn } from '../../../src/core/numbers/discount';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { plainName } from '../../../src/core/texts/plainName';
import { isDiscountAllowed } from '../../../src/customer/isDiscountAllowed';
import { isDiscountGoverned } from '../../../src/customer/isDiscountGoverned';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { saveParam, shopParam } from '../../core/params';
import {
  isApart,
  isKnownTo,
  joinShop,
  type PartyKind,
  stateFields,
  stateIn,
} from '../../core/people/knownTo';
import { lowestDiscount } from '../../core/people/limits';
import { waysToWrite } from '../../core/people/phoneNumbers';
import { addOrEdit, allow, everybody, may, maySee, need } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { initials } from '../../core/places/pinyin';
import { amount } from '../../core/records/amounts';
import { askFirst } from '../../core/records/consent';
import { rows, value } from '../../core/records/db';
import { type Counted, countedBy, post, total } from '../../core/records/ledger';
import { isOwnSave, once, wasMadeBy } from '../../core/records/once';
import { onlyFields } from '../../core/records/onlyFields';
import {
  dateText,
  daysAgo,
  get,
  idsIn,
  pageOf,
  type Rec,
  records,
  saveRecord,
  update,
} from '../../core/records/record';
import type { FieldOf } from '../../core/records/recordFields';
import { noteChange } from '../../core/records/stopping';
import { say } from '../../core/texts/say';
import { celebrateCustomer, welcomeCustomer } from '../../marketing/couponPlans';
import { rewardReferrer } from '../../marketing/referralRewards';
import { birthdaysBetween } from '../../points/birthdays';
import { raiseLevel } from '../../points/vipLevels';
import { settleCustomer } from '../../standing/settle';
import { mergedProps, noteCustomerChange } from '../customerChanges';
import { isOnlyOnPhone, joinPhone } from '../onPhone';
import { checkNumber, getParty, openingMoneyOf, partyIds } from '../parties';
import { hasPoints } from '../takeCard';

const { customer, provider } = Features;

interface Kind {
  name: FieldOf<PartyKind>;
  phone: FieldOf<PartyKind>;
  /** What forms say of him. The rest comes from before, or has methods of its own. */
  given: string;
  /** Who may stop one, and bring him back. */
  stops: string;
  /** What a new one has from the start. */
  standard: Given;
  /** Refuses money and points from before that somebody could give away. */
  checkOpening: (money: number, score: number, session: Session) => void;
  /** What a change of him needs beside the right to save; nobody is `known` as long as he is new. */
  check?: (given: Given, known: Party | undefined, isNew: boolean, session: Session) => void;
  /** What follows once he is saved. */
  saved?: (known: Party | undefined, now: Party, session: Session) => void;
}

type Party = Rec<PartyKind>;

/** What a form says of him, with what he brings from before. */
type Given = Partial<Party> & Fields<'balance' | 'initScore' | 'openingMoney'>;

/**
 * Another party of the unit with the same value in a field. Where shops keep their customers apart, two of
 * them may have the same name in different shops.
 */
const namesakes = (kind: PartyKind, field: string, name: string, { unitId }: Session) =>
  rows<{ id: number }>(
    `SELECT id FROM rec WHERE kind = ? AND unitId = ? AND flag >= 0
     AND plainName(json_extract(data, ?)) = ?`,
    kind,
    unitId,
    `$.${field}`,
    plainName(name),
  ).map(({ id }) => id);

function sameIn(kind: PartyKind, field: string, given: unknown, ownId: unknown, session: Session) {
  const text = String(given ?? '').trim();
  if (!text) return;
  const isOwnMatter = field === 'userName' && isApart(kind, session);
  const isNumber = field === KINDS[kind].phone;
  const alike = isNumber
    ? { [`${field}In`]: waysToWrite(text, session).join() }
    : { ids: namesakes(kind, field, text, session).join() || '0' };
  return records(kind, alike, session).find(
    (other) =>
      other.id !== Number(ownId) && (!isOwnMatter || isKnownTo(other, Number(session.shopId))),
  );
}

/** What a new party brings from before: stands in the books under his own record. */
function bringFromBefore(
  kind: PartyKind,
  id: number,
  { balance, initScore }: Given,
  session: Session,
) {
  const money = amount(balance);
  const score = kind === 'sc_user_cust' ? amount(initScore) : 0;
  KINDS[kind].checkOpening(money, score, session);
  open(kind, id, dateText(), money, score);
  if (score > 0) raiseLevel(id, score, session);
}

function open(kind: PartyKind, id: number, day: string, money: number, score: number) {
  // What a customer has is for spending; what he owes, and all that concerns suppliers, is a balance.
  const what: Counted = kind === 'sc_user_cust' && money > 0 ? 'stored' : 'balance';
  post(id, day, [
    { what, a: id, num: money },
    { what: 'score', a: id, num: score },
  ]);
}

/** Whether a form says otherwise what he brought from before. */
const bringsOther = (id: number, { balance, initScore }: Given) =>
  openingMoneyOf(id) !== amount(balance) || countedBy(id, 'score', id) !== amount(initScore);

/** What he brought from before was read or typed wrongly: it is another amount on the same day. */
function correctOpening(kind: PartyKind, known: Party, openingMoney: unknown, session: Session) {
  const { id, createdDate } = known;
  const money = amount(openingMoney);
  if (openingMoney === undefined || money === openingMoneyOf(id)) return;
  if (!session.isBoss) refuse('期初余额只能由老板更正');
  const day = value<string>('SELECT min(proDate) FROM flow WHERE bill = ?', id);
  open(kind, id, day ?? createdDate.slice(0, 10), money, countedBy(id, 'score', id));
  if (kind !== 'sc_user_cust') return;
  if (total('stored', id) < 0) refuse('期初余额不能少于客户已用掉的钱');
  settleCustomer(id, session);
}

/** The part of a supplier's form that says how the shop trades with him. */
const TRADING_PART = '2';

type PartyForm = Given & Fields<'userCust' | 'org' | 'consent' | typeof TRADING_PART>;

/** The fields of the record out of the parts in which some forms come. */
function fieldsOf({ userCust, org, address, [TRADING_PART]: trading, ...form }: PartyForm): Given {
  const { typeId: _type, shopId: _shop, calcPriceConfig, ...own } = trading ?? {};
  const { addrId, staffId, ...fields } = { ...form, ...userCust, ...org, ...own };
  return {
    ...fields,
    ...(staffId !== undefined && { staffIds: Number(staffId) ? String(staffId) : '' }),
    ...(calcPriceConfig !== undefined && { calcPriceConfig: JSON.stringify(calcPriceConfig) }),
    // An emptied address comes as an empty id without its own part.
    ...((address || addrId !== undefined) && { address: address?.detailAddr ?? '' }),
  };
}

/** A customer's discount is what every sale to him may fall to. */
export function checkDiscount(discount: number, session: Session) {
  if (!isDiscountAllowed(discount)) refuse('客户折扣不可大于10000%或小于1%');
  const lowest = lowestDiscount(session);
  if (discount < lowest) refuse(`折扣不能低于${discountIn('percent', lowest)}%`);
}

/** His price type says at which prices he buys, whoever serves him. */
export function checkPriceType(type: unknown, session: Session) {
  if (Number(type)) need(Features.goods[`stdprice${type}` as 'stdprice1'] ?? '', session);
}

export function refuseGovernedDiscount(session: Session) {
  if (isDiscountGoverned(shopParam('cust_discount_recharge_config', session) ?? '')) {
    refuse('客户折扣由充值余额决定，不能修改');
  }
}

function checkClosedFields(
  known: Rec<'sc_user_cust'>,
  { mobile, discount, vipFlag }: Given,
  session: Session,
) {
  checkNumber(known.mobile, mobile, session);
  const isTakenOut = Number(known.vipFlag) === 1 && String(vipFlag) === '0';
  if (isTakenOut && Number(known.vipId)) refuse('该客户持有会员卡，请先解绑');
  if (isTakenOut && hasPoints(known.id, session)) refuse('客户积分不为0，不能取消会员');
  const isOther = discount !== undefined && Number(discount) !== Number(known.discount ?? 0);
  if (isOther) refuseGovernedDiscount(session);
}

const KINDS: Record<PartyKind, Kind> = {
  sc_user_cust: {
    name: 'userName',
    phone: 'mobile',
    given:
      'userName mobile code gender birthday birthMd birthLunarFlag vipFlag rank discount priceType staffIds referrerId address rem extProps bodyHeight bodyWeight bodyBust bodyWaistline bodyHips footSizeId',
    stops: customer.add,
    standard: { traderKind: 2, rank: 0 },
    checkOpening(money, score, session) {
      if (money > 0 && !session.isBoss) refuse('客户的期初余额只能由老板录入');
      if (score) need(customer.adjustScore, session);
    },
    check(given, known, isNew, session) {
      if (known && !isNew) checkClosedFields(known, given, session);
      const rank = Number(known?.rank ?? 0);
      if (Number(given.rank ?? rank) !== rank) need(customer.editCustomerRank, session);
    },
    saved(known, now, session) {
      noteCustomerChange(known, now, session);
      welcomeCustomer(known, now, session);
      celebrateCustomer(known, now, session);
      rewardReferrer(known, now, session);
    },
  },
  sc_org_supp: {
    name: 'name',
    phone: 'telephone',
    given: 'name nameShort telephone code birthMd address calcPriceConfig fileId rem remark',
    stops: provider.update,
    standard: { traderKind: 1 },
    checkOpening(money, _score, session) {
      if (money && !maySee(Generals.providerBalance, session)) refuse('您当前暂无该权限');
    },
  },
};

/** Somebody who has a number on his phone alone may be the customer to whom it is added, in whichever shop he took it. */
const mayBeSame = (kind: PartyKind, other: Party) =>
  kind === 'sc_user_cust' && isOnlyOnPhone(other);

/** Whom this shop doesn't know, another one has. */
const isOthersOnly = (kind: PartyKind, party: Party, session: Session) =>
  isApart(kind, session) && !isKnownTo(party, session.shopId);

/** No list shows whom this shop has stopped. */
const isStoppedHere = (kind: PartyKind, party: Party, session: Session) =>
  !isOthersOnly(kind, party, session) && stateIn(kind, party, session) === 0;

/** Says who has a name or number already: whoever is looked for in vain isn't entered again. */
const refuseTaken = (kind: PartyKind, other: Party, taken: string, session: Session): never =>
  refuse(isStoppedHere(kind, other, session) ? `“${other[KINDS[kind].name]}”已停用` : taken);

/** Refuses a number that another one has, unless both are the same: then he is found on his phone. */
function ownPhone(
  kind: PartyKind,
  number: unknown,
  form: Fields<'id' | 'consent'>,
  session: Session,
) {
  const other = sameIn(kind, KINDS[kind].phone, number, form.id, session);
  if (!other) return undefined;
  if (!mayBeSame(kind, other)) refuseTaken(kind, other, IS_KNOWN.phone.taken, session);
  askFirst(['已有人用此手机号领取会员卡或优惠券。如果是同一位客户，两份资料将合并。'], form);
  return other;
}

function checkNames(kind: PartyKind, given: Given, known: Party | undefined, session: Session) {
  const { name } = KINDS[kind];
  if (!String(given[name] ?? known?.[name] ?? '').trim()) refuse('请输入名称');
  if (shopParam('name_allow_repeat', session) === '1' || (known && given[name] === known[name]))
    return;
  const other = sameIn(kind, name, given[name], given.id, session);
  if (other) refuseTaken(kind, other, IS_KNOWN.name.taken, session);
}

const saveParty =
  (kind: PartyKind): Handler<PartyForm> =>
  (form, session) => {
    const { name, phone, given: fieldNames, standard, check, saved } = KINDS[kind];
    const given = fieldsOf(form);
    const known = Number(given.id) > 0 ? getParty(kind, given.id, session) : undefined;
    // A form knows only the first of those who look after him.
    const [staffId] = idsIn({ ids: known?.staffIds });
    if (staffId && String(staffId) === given.staffIds) given.staffIds = known?.staffIds;
    checkNames(kind, given, known, session);
    const { consent } = form;
    const isOtherNumber = !known || given[phone] !== known[phone];
    const onPhone =
      isOtherNumber && ownPhone(kind, given[phone], { id: given.id, consent }, session);
    if (known && Number(given.referrerId) === known.id) refuse('推荐人不能是客户本人');
    const isNew = !known || isOwnSave(form, known.id, session);
    const isLate = known && !isNew && wasMadeBy(form, known.id, session);
    if (isLate && bringsOther(known.id, given)) refuse('期初余额和积分已入账，不能修改');
    check?.(given, known, isNew, session);
    const discount = Number(given.discount);
    if (discount && discount !== Number(known?.discount)) checkDiscount(discount, session);
    const isOtherType = Number(given.priceType ?? 0) !== Number(known?.priceType ?? 0);
    if (given.priceType !== undefined && isOtherType) checkPriceType(given.priceType, session);
    const fields: Given = onlyFields(given, fieldNames);
    if (fields.extProps) fields.extProps = mergedProps(known?.extProps, fields.extProps);
    const begins = { namePy: '', rem: '', typeId: 1, ...standard };
    const namePy = fields[name] && { namePy: initials(fields[name]) };
    // The application has no field for it.
    if (known?.nameShort && given[name] !== known[name]) fields.nameShort ??= fields[name];
    const fresh = saveRecord(
      kind,
      { ...(!known && begins), ...fields, ...namePy, id: known?.id },
      session,
    );
    const now = onPhone ? joinPhone(onPhone, fresh, session) : fresh;
    if (isNew) bringFromBefore(kind, now.id, given, session);
    else correctOpening(kind, now, given.openingMoney, session);
    saved?.(known, now, session);
    return { val: now.id, id: now.id, ver: now.ver };
  };

const NAME_CHECK = 1;

const IS_KNOWN = {
  name: { joins: '其他门店已有此名称，是否同步到本店？', taken: '名称已存在' },
  phone: { joins: '其他门店已有此手机号，是否同步到本店？', taken: '手机号已存在' },
};

/** Says who has the name or number already; one whom this shop doesn't know can be joined, one whom it stopped comes back. */
const checkUnique =
  (kind: PartyKind): Handler<Fields<'checkToken' | 'checkType' | 'curId'>> =>
  ({ checkToken, checkType, curId }, session) => {
    const { name, phone } = KINDS[kind];
    const isName = Number(checkType) === NAME_CHECK;
    if (isName && shopParam('name_allow_repeat', session) === '1') return { flag: 0 };
    const other = sameIn(kind, isName ? name : phone, checkToken, curId, session);
    if (!other || (!isName && mayBeSame(kind, other))) return { flag: 0 };
    // Who is known already can't become somebody else.
    const isNew = !(Number(curId) > 0);
    const own = kind === 'sc_user_cust' ? { custId: other.id } : { suppId: other.id };
    if (isStoppedHere(kind, other, session)) {
      const mayResume = isNew && may(KINDS[kind].stops, session);
      const msg = `“${other[name]}”已停用${mayResume ? '，是否恢复使用？' : ''}`;
      return { flag: 1, msg: say(msg), isStopped: 1, allowJoin: Number(mayResume), ...own };
    }
    const mayJoin = isNew && isOthersOnly(kind, other, session);
    const { joins, taken } = IS_KNOWN[isName ? 'name' : 'phone'];
    return { flag: 1, msg: say(mayJoin ? joins : taken), allowJoin: mayJoin ? 1 : 0, ...own };
  };

/** From now on the party is one of this shop's, also if it had been stopped. */
function join(kind: PartyKind, id: unknown, session: Session) {
  const party = get(kind, id, session);
  if (isStoppedHere(kind, party, session)) need(KINDS[kind].stops, session);
  const joined = joinShop(kind, party, session);
  if (stateIn(kind, joined, session) === 0) changeState(kind, joined.id, 1, session);
  return { val: joined.id };
}

/** Changes a party that this shop knows, and notes who did it. */
export function changeParty(
  kind: PartyKind,
  id: unknown,
  fields: Partial<Party>,
  session: Session,
) {
  const old = getParty(kind, id, session);
  const now = update(kind, old.id, fields, session);
  KINDS[kind].saved?.(old, { ...now, flag: stateIn(kind, now, session) }, session);
  return now;
}

/** Stops a party, or brings it back. */
export function changeState(kind: PartyKind, id: unknown, state: 0 | 1, session: Session) {
  const party = get(kind, id, session);
  const now = changeParty(kind, id, stateFields(kind, party, state, session), session);
  // Others have it still, and yet this shop gets it out of sight.
  if (now.flag && !state) noteChange(kind, party, { ...now, flag: 0 });
  return now;
}

/** Whoever serves a customer notes the number that he hasn't left yet. */
const saveNumber: Handler<Fields<'custId' | 'mobile' | 'consent'>> = (form, session) => {
  const { custId, mobile, consent } = form;
  const number = String(mobile ?? '').trim() || refuse('请输入手机号');
  const known = getParty('sc_user_cust', custId, session);
  const onPhone = ownPhone('sc_user_cust', number, { id: custId, consent }, session);
  checkNumber(known.mobile, number, session);
  if (onPhone) noteCustomerChange(known, joinPhone(onPhone, known, session), session);
  return { val: changeParty('sc_user_cust', custId, { mobile: number }, session).id };
};

const BIRTH_DAYS = 7;

/** Whose birthday is today or within a week, the next one first. */
const byBirthday: HandlerOf<'vx-mdm-customerListByBirth'> = (form, session) => {
  const last = daysAgo(-BIRTH_DAYS);
  const own = new Set(partyIds('sc_user_cust', { flag: 1 }, session));
  const people = birthdaysBetween(dateText(), last, session).filter(({ id }) => own.has(id));
  const shown = pageOf(people, form);
  return {
    total: people.length,
    rows: shown.map(({ id, day }) => {
      const { userName } = get('sc_user_cust', id, session);
      return { id, userName, nextBirthday: day };
    }),
  };
};

export default {
  'vx-mdm-saveCustomer': allow(customer.add, once(saveParty('sc_user_cust'))),
  'vx-mdm-userCust-checkUq': checkUnique('sc_user_cust'),
  'vx-mdm-syncCustToCurrShop': allow(customer.query, ({ id }, session) =>
    join('sc_user_cust', id, session),
  ),
  'vx-mdm-updateCustomerAvatar': allow(customer.query, ({ id, avatar }, session) => ({
    val: update('sc_user_cust', getParty('sc_user_cust', id, session).id, { avatar }, session).id,
  })),
  'vx-config-updateMobile': allow(customer.query, saveNumber),
  'vx-mdm-customerListByBirth': byBirthday,
  'vx-mdm-user-cust-updateNewCustFront': allow(everybody, ({ mode }, session) => {
    const isNew = Number(mode) === 1 ? '1' : '0';
    saveParam('user', session.userId, 'rofa_new_cust_front', isNew, session);
    return { val: 1 };
  }),

  'vx-mdm-saveSupplier': allow(
    addOrEdit(provider.add, provider.update),
    once(saveParty('sc_org_supp')),
  ),
  'vx-mdm-suppUniquenessCheck': checkUnique('sc_org_supp'),
  'vx-mdm-syncSuppToCurrShop': allow(provider.query, ({ suppId }, session) =>
    join('sc_org_supp', suppId, session),
  ),
} satisfies Handlers;
