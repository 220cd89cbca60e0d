import { randomUUID } from 'node:crypto';
import { Features } from '../../../src/core/rights/Features';
import { saveParam } from '../../core/params';
import { allow, everybody } from '../../core/people/rights';
import { seenNumber } from '../../core/people/seenNumber';
import { type Form, type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { once } from '../../core/records/once';
import {
  annotate,
  find,
  get,
  insert,
  listRecords,
  records,
  update,
} from '../../core/records/record';
import { say } from '../../core/texts/say';
import { visitorAddress } from '../../core/visitorAddress';
import { welcomeCustomer } from '../../marketing/couponPlans';
import {
  asMarketUser,
  builtInTemplates,
  CARD_AUDIT,
  cardFrom,
  cardOfShop,
  editVipCard,
  editWXAuth,
  lookAtReviews,
  MERCHANT_AUDIT,
  marketStep,
  memberCardAddress,
} from '../memberCards';
import { getParty } from '../parties';
import { joinCard } from '../takeCard';

const shown = (cards: Form[], session: Session) => withCaptions(cards as never, session);

/** What holders see of themselves, until the shop hides some of it. */
const ALL_SHOWN = { showScoreFlow: 1, showBalFlow: 1, showConsRecord: 1, showBal: 1, showScore: 1 };

const shopCard: Handler = ({ cardId }, session) => {
  const card = cardOfShop(cardId, session);
  if (!card) return undefined;
  const { setting, ...known } = lookAtReviews(card, session);
  return shown([{ ...known, setting: { ...ALL_SHOWN, ...setting } }], session)[0];
};

const templates: Handler = ({ cardId }, session) => {
  const own = find('cardTemplate', cardId, session);
  return { rows: shown([...builtInTemplates, ...(own ? [own] : [])], session) };
};

const saveCard: Handler = (form, session) => {
  const old = Number(form.id) ? get('cardTemplate', form.id, session) : undefined;
  const fields = cardFrom(form, old, session);
  const { id } = old
    ? update('cardTemplate', old.id, fields, session)
    : insert('cardTemplate', fields, session);
  return { val: id };
};

/** Keys are for those who know them: the maker's market works without. */
const savedOnce =
  (handler: Handler): Handler =>
  (form, session) =>
    once(handler)({ ...form, hashKey: form.hashKey || randomUUID() }, session);

const changeCard: Handler = ({ cardId }, session) => {
  const { id } = get('cardTemplate', cardId, session);
  annotate('shop', session.shopId, { cardId: id }, session);
  return { val: id };
};

const submitCard: Handler = ({ cardId }, session) => {
  const card = get('cardTemplate', cardId, session);
  if (!card.appId) refuse('会员卡未独立部署，不能提交微信');
  return {
    val: update('cardTemplate', card.id, { wxAuditFlag: CARD_AUDIT.running, looks: 0 }, session).id,
  };
};

const CARD_PARAMS = [
  'rofa_vip_card_hide_bill_pics',
  'rofa_vip_send_recharge_msg',
  'rofa_vip_send_sales_bill_msg',
];

const saveCardParams: Handler = (form, session) => {
  for (const code of CARD_PARAMS) {
    if (['0', '1'].includes(String(form[code]))) {
      saveParam('shop', session.shopId, code, String(form[code]), session);
    }
  }
  return { val: 1 };
};

// --- The shop as a merchant of WeChat -----------------------------------------------------------

const CATEGORIES: [id: number, name: string, parts: string[]][] = [
  [1, '服装鞋包', ['服装', '鞋类箱包', '其他']],
  [2, '生活服务', ['洗染', '家政', '其他']],
  [3, '零售批发', ['便利店', '批发业', '其他']],
];

const categories = CATEGORIES.map(([id, category_name, parts]) => ({
  primary_category_id: id,
  category_name,
  secondary_category: parts.map((name, index) => ({
    secondary_category_id: id * 100 + index + 1,
    category_name: name,
  })),
}));

type Category = (typeof categories)[number];

const named = ({ category_name, secondary_category: parts, ...category }: Category): Category => ({
  ...category,
  category_name: say(category_name),
  secondary_category: parts.map((part) => ({ ...part, category_name: say(part.category_name) })),
});

const REFUSED_NAME = '其他';

const applicationOf = (cardId: unknown, session: Session) =>
  records('subMerchant', { cardId: Number(cardId) }, session).at(-1);

/** What the bank says of an application for online payment. */
const ACCEPTED = 5;

/** The business as the bank knows it. Who applied there without a licence gave the number of his identity card. */
const licensedBusiness = (session: Session) =>
  records('payApplication', { status: ACCEPTED, flag: 1 }, session).findLast(
    ({ licenceNo, identityNo }) => licenceNo !== identityNo,
  );

const application: Handler = ({ cardId }, session) => {
  const card = cardOfShop(cardId, session);
  const own = applicationOf(card?.id, session);
  const shop = get('shop', session.shopId, session);
  const business = licensedBusiness(session);
  const licensee = {
    vxEntName: business?.mchName ?? shop.name,
    vxBizLicenceNo: business?.licenceNo ?? '',
    vxWechatOfficialAccounts: shop.name,
    vxAppId: card?.appId ?? '',
  };
  const auditFlag = card?.subMchAuditFlag;
  return shown(
    [{ ...own, rem: say(own?.rem ?? ''), ...licensee, cardId: card?.id, auditFlag }],
    session,
  )[0];
};

const apply: Handler = (form, session) => {
  const card = get('cardTemplate', form.cardId, session);
  if ([0, 1, 3].includes(card.subMchAuditFlag)) refuse('申请已提交，不能重复提交');
  const { primaryCategoryId, secondaryCategoryId, operatorDocId, agreementDocId, protocolDocId } =
    form;
  const primary = categories.find((one) => one.primary_category_id === Number(primaryCategoryId));
  const part = primary?.secondary_category.find(
    (one) => one.secondary_category_id === Number(secondaryCategoryId),
  );
  if (!part) refuse('请选择一级和二级类目');
  if (!operatorDocId || !agreementDocId || !protocolDocId) refuse('请上传全部三张图片');
  const isRefused = part.category_name === REFUSED_NAME;
  const record = {
    cardId: card.id,
    primaryCategoryId,
    secondaryCategoryId,
    operatorDocId,
    agreementDocId,
    protocolDocId,
    rem: isRefused ? '类目与营业执照不符，如有疑问请联系客服' : '',
    remImgs: isRefused ? [operatorDocId] : [],
  };
  const old = applicationOf(card.id, session);
  const { id } = old
    ? update('subMerchant', old.id, record, session)
    : insert('subMerchant', record, session);
  const subMchAuditFlag = isRefused ? MERCHANT_AUDIT.failed : MERCHANT_AUDIT.running;
  annotate('cardTemplate', card.id, { subMchAuditFlag, looks: 0 }, session);
  return { val: id };
};

// --- People who took the card -------------------------------------------------------------------

/** Those who are no customers yet; with `withKnown` all others too, each with his customer. */
const visitors: Handler = ({ pageNo, pageSize, searchToken, withKnown }, session) =>
  listRecords(
    'cardVisitor',
    { pageNo, pageSize, searchToken, flag: Number(withKnown) === 1 ? '0,1' : 1 },
    session,
    {
      search: ['nickName', 'mobile'],
      orderBy: 'flag desc,id desc',
      each: (visitor) => ({ ...visitor, mobile: seenNumber(visitor.mobile, session) }),
    },
  );

/** His card is that of a customer whom the shop knows already. */
const linkVisitor: Handler = ({ id, localCustId }, session) => {
  const visitor = get('cardVisitor', id, session);
  return joinCard(visitor, getParty('sc_user_cust', localCustId, session), session).id;
};

const addVisitor: Handler = ({ id }, session) => {
  const { nickName: userName, mobile = '' } = get('cardVisitor', id, session);
  const customer = insert('sc_user_cust', { userName, mobile, rank: 0 }, session);
  linkVisitor({ id, localCustId: customer.id }, session);
  welcomeCustomer(customer.id, session);
  return { val: customer.id };
};

export default {
  'vx-amkt-getShopCardId': (_form, session) => ({
    val: find('shop', session.shopId, session)?.cardId ?? 0,
  }),
  'vx-amkt-fetchDefaultCardTemplate': allow(everybody, asMarketUser(shopCard)),
  'vx-amkt-fetchCardTemplate': asMarketUser(templates),
  'vx-amkt-saveTemplate': marketStep(editVipCard, savedOnce(saveCard)),
  'vx-amkt-editCardTemplate': marketStep(
    editVipCard,
    savedOnce(({ id: _id, ...form }, session) => saveCard(form, session)),
  ),
  'vx-amkt-changeCard': marketStep(editVipCard, changeCard),
  'vx-amkt-loadCardList': asMarketUser((_form, session) => ({
    rows: shown(records('cardTemplate', { flag: 1 }, session), session),
  })),
  'vx-amkt-getShareType': asMarketUser(() => ({ val: 0 })),
  'vx-amkt-fetchVIPCardShareURL': allow(
    everybody,
    asMarketUser((_form, session) => ({
      val: visitorAddress(session, memberCardAddress(session.shopId)),
    })),
  ),
  'vx-amkt-loadVipCardConnWxRelList': asMarketUser((_form, session) => ({
    rows: records('wechatApp', { flag: 1 }, session).map(({ appId, name }) => ({ appId, name })),
  })),
  'vx-amkt-commitCardToWX': marketStep(editVipCard, submitCard),
  'vx-amkt-saveVipCardParams': allow(editVipCard, saveCardParams),
  'vx-amkt-subMerchant-get': marketStep(editWXAuth, application),
  'vx-amkt-subMerchant-save': marketStep(editWXAuth, savedOnce(apply)),
  'vx-amkt-subMerchant-categories': asMarketUser(() => ({ rows: categories.map(named) })),
  'vx-amkt-fetchUnbindCustomer': marketStep(Features.customer.query, visitors),
  'vx-mdm-loadVisitorList': allow(Features.customer.query, visitors),
  'vx-mdm-relevanceVisitor': allow(Features.customer.add, linkVisitor),
  'vx-mdm-createCustomerByVisitor': allow(Features.customer.add, addVisitor),
} satisfies Record<string, Handler>;
