/*
 * Takes a shop's application to be a WeChat merchant, shows it again and offers the categories to
 * choose from. The application is a subMerchant record found by its cardId, but its state lives on
 * the card as subMchAuditFlag. Saving therefore writes both, and reading joins them with what the
 * bank and the shop's record say about the business.
 */
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { needService } from '../../core/outside';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { annotate, get, insert, records, update } from '../../core/records/record';
import { say } from '../../core/texts/say';
import {
  asMarketUser,
  cardOfShop,
  editWXAuth,
  hasApplied,
  MERCHANT_AUDIT,
  marketStep,
  savedOnce,
} from '../memberCards';

/* A shop with a card applies to be a merchant of WeChat. */

const CATEGORIES: [id: number, name: string, parts: string[]][] = [
  [1, '服装鞋包', ['服装', '鞋类箱包', '其他']],
  [2, '生活服务', ['洗染', '家政', '其他']],
  [3, '零售批发', ['便利店', '批发业', '其他']],
];

/**
 * The second number is made from the position of the part: the second part of category 3 gets 3 *
 * 100 + 1 + 1 = 302. Applications store these numbers, so a new part belongs at the end of its
 * list; put in between, it would shift the meaning of those already saved.
 */
const categories = CATEGORIES.map(([id, category_name, parts]) => ({
  primary_category_id: id,
  category_name,
  secondary_category: parts.map((name, index) => ({
    secondary_category_id: id * 100 + index + 1,
    category_name: name,
  })),
}));

type Category = (typeof categories)[number];

/**
 * Returns translated copies and leaves the constant as it is, because saveApplication compares the
 * untranslated name with REFUSED_CATEGORY.
 */
const inWords = ({
  category_name,
  secondary_category: parts,
  ...category
}: Category): Category => ({
  ...category,
  category_name: say(category_name),
  secondary_category: parts.map((part) => ({ ...part, category_name: say(part.category_name) })),
});

/**
 * The part is looked for only inside the chosen category, so 2 with 301 finds nothing although 301
 * exists under 3.
 */
const categoryOf = (primaryId: unknown, secondaryId: unknown) =>
  categories
    .find((primary) => primary.primary_category_id === Number(primaryId))
    ?.secondary_category.find((part) => part.secondary_category_id === Number(secondaryId));

/** No licence says "other": whoever chooses that is refused, so that a shop can see this too. */
const REFUSED_CATEGORY = '其他';

const applicationOf = (cardId: unknown, session: Session) =>
  records('subMerchant', { cardId: Number(cardId) }, session).at(-1);

/** The state of an application for online payment that the bank has accepted. */
const ACCEPTED_BY_BANK = 5;

/** The business as the bank knows it. Who applied there without a licence gave the number of his identity card. */
const licensedBusiness = (session: Session) =>
  records('payApplication', { status: ACCEPTED_BY_BANK, flag: 1 }, session).findLast(
    ({ licenceNo, identityNo }) => licenceNo !== identityNo,
  );

const getApplication: Handler<Fields<'cardId'>> = ({ cardId }, session) => {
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
  // The order of the spreads decides: what the bank, the shop and the card say now replaces fields
  // of the same name in the stored application.
  const answer = { ...own, rem: say(own?.rem ?? ''), ...licensee, cardId: card?.id, auditFlag };
  return withCaptions([answer], session)[0];
};

const saveApplication: Handler<
  Fields<
    | 'cardId'
    | 'primaryCategoryId'
    | 'secondaryCategoryId'
    | 'operatorDocId'
    | 'agreementDocId'
    | 'protocolDocId'
  >
> = (form, session) => {
  needService('messenger', session);
  const card = get('cardTemplate', form.cardId, session);
  if (hasApplied(card.subMchAuditFlag)) refuse('申请已提交，不能重复提交');
  const { primaryCategoryId, secondaryCategoryId, operatorDocId, agreementDocId, protocolDocId } =
    form;
  const category = categoryOf(primaryCategoryId, secondaryCategoryId);
  if (!category) refuse('请选择一级和二级类目');
  if (!operatorDocId || !agreementDocId || !protocolDocId) refuse('请上传全部三张图片');
  // A refused application is stored all the same, with the reason and the picture concerned, so
  // that the shop can read why it failed.
  const isRefused = category.category_name === REFUSED_CATEGORY;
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
  // An application sent again overwrites the last one of this card instead of adding another.
  const old = applicationOf(card.id, session);
  const { id } = old
    ? update('subMerchant', old.id, record, session)
    : insert('subMerchant', record, session);
  const subMchAuditFlag = isRefused ? MERCHANT_AUDIT.failed : MERCHANT_AUDIT.running;
  // Comes after the record is written, since this state is what hasApplied looks at on the next
  // attempt.
  annotate('cardTemplate', card.id, { subMchAuditFlag, looks: 0 }, session);
  return { val: id };
};

export default {
  'vx-amkt-subMerchant-get': marketStep(editWXAuth, getApplication),
  'vx-amkt-subMerchant-save': marketStep(editWXAuth, savedOnce(saveApplication)),
  'vx-amkt-subMerchant-categories': asMarketUser(() => ({ rows: categories.map(inWords) })),
} satisfies Handlers;
