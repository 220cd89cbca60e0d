import { randomUUID } from 'node:crypto';
import { Features } from '../../src/core/rights/Features';
import { nameLimit } from '../../src/core/texts/nameLimit';
import { reaches } from '../core/outside';
import { linkTo } from '../core/people/customerLinks';
import { sessionOfPage } from '../core/people/pageTokens';
import { allow, everybody, need } from '../core/people/rights';
import { type Handler, refuse, type Session } from '../core/people/session';
import { once } from '../core/records/once';
import { annotate, find, get, type Rec, records } from '../core/records/record';

/** How far WeChat has come with a card or an application. */
export const CARD_AUDIT = { failed: -1, running: 1, passed: 2 } as const;
export const MERCHANT_AUDIT = { failed: -1, running: 0, passed: 1 } as const;

/** Whether an application is under review, for which there are two numbers, or has passed. */
export const hasApplied = (flag: number) =>
  [MERCHANT_AUDIT.running, 3, MERCHANT_AUDIT.passed].includes(flag);

/** Everybody can begin with one of these backgrounds. */
export const builtInTemplates = ['2b2d42', '7a1f3d', '1d5c4d', '8a6a2f'].map((color, index) => ({
  id: -1 - index,
  unitId: 0,
  flag: 1,
  docId: `card-${color}`,
}));

/** The app market knows a person by a token, not by a session. */
export const asMarketUser =
  (handler: Handler): Handler =>
  ({ mktToken, ...form }, session) => {
    const user = session.userId ? session : sessionOfPage(String(mktToken ?? ''));
    return handler(form, user ?? refuse('应用市场未开通'));
  };

/** The same for what asks a right, which is the person's own. */
export const marketStep = (right: string, handler: Handler): Handler =>
  allow(
    everybody,
    asMarketUser((form, user) => {
      need(right, user);
      return handler(form, user);
    }),
  );

/** Keys are for those who know them: the maker's market works without. */
export const savedOnce =
  (handler: Handler): Handler =>
  (form, session) =>
    once(handler)({ ...form, hashKey: form.hashKey || randomUUID() }, session);

export const memberCardPath = '/web/memberCard';

/** Where customers of a shop take its card. */
export const memberCardAddress = (shopId: number) =>
  `${memberCardPath}?shop=${linkTo('shop', shopId)}`;

/** The card that the shop uses: what it was bound to, or what was made there first. */
export function cardOfShop(cardId: unknown, session: Session): Rec<'cardTemplate'> | undefined {
  const { shopId } = session;
  if (Number(cardId)) return find('cardTemplate', cardId, session);
  const bound = find('cardTemplate', get('shop', shopId, session).cardId, session);
  return (
    bound ?? records('cardTemplate', { flag: 1 }, session).find((own) => own.shopId === shopId)
  );
}

/** What WeChat was once asked about a card; without it nobody will ever answer. */
const withoutReviews: (card: Rec<'cardTemplate'>) => Rec<'cardTemplate'> = ({
  subMchAuditFlag: _merchant,
  wxAuditFlag: _card,
  ...card
}: Rec<'cardTemplate'>) => card;

/** Under review at the first look, passed at the second. */
export function lookAtReviews(card: Rec<'cardTemplate'>, session: Session): Rec<'cardTemplate'> {
  if (!reaches('messenger', session)) return withoutReviews(card);
  const isRunning = card.wxAuditFlag === CARD_AUDIT.running;
  const isApplying = card.subMchAuditFlag === MERCHANT_AUDIT.running;
  if (!isRunning && !isApplying) return card;
  const looks = (card.looks ?? 0) + 1;
  const passed = looks > 1 && {
    looks: 0,
    ...(isRunning && { wxAuditFlag: CARD_AUDIT.passed }),
    ...(isApplying && { subMchAuditFlag: MERCHANT_AUDIT.passed }),
  };
  return annotate('cardTemplate', card.id, passed || { looks }, session);
}

const MOST_CHARACTERS = 12;

/** What of a card somebody can make or change. */
export function cardFrom(
  form: Partial<Rec<'cardTemplate'>>,
  saved: Rec<'cardTemplate'> | undefined,
  session: Session,
) {
  const old = saved && !reaches('messenger', session) ? withoutReviews(saved) : saved;
  const { logoDocId, modelDocId = '', modelId, setting } = form;
  const shopName = String(form.shopName ?? '').trim();
  if (!logoDocId) refuse('请上传会员卡头像');
  const longest = nameLimit(shopName, MOST_CHARACTERS);
  if (!shopName || shopName.length > longest) refuse(`请输入会员卡名称，最多${longest}个字`);
  if (old?.wxAuditFlag === CARD_AUDIT.running) refuse('会员卡审核中，不能修改');
  const isLocked = hasApplied(old?.subMchAuditFlag) || old?.wxAuditFlag === CARD_AUDIT.passed;
  if (isLocked && shopName !== old?.shopName) refuse('微信会员卡申请中或已通过，不能修改名称');
  const appId = old ? old.appId : String(form.appId ?? '');
  if (!old && appId && !records('wechatApp', { appId }, session).length) refuse('公众号不存在');
  return {
    shopName,
    logoDocId,
    modelDocId,
    modelId: modelId ?? 0,
    appId,
    ...(setting && { setting }),
  };
}

export const { editVipCard, editWXAuth } = Features.appMarket;
