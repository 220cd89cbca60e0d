import { type TextKey, t } from '../../core/texts/i18n';
import type { CardSetting, CardTemplate } from '../card/memberCardApi';

type Audits = Pick<CardTemplate, 'subMchAuditFlag' | 'wxAuditFlag'>;

export const NEVER_APPLIED = -9;
const PASSED_BY_WECHAT = 2;

const isUnderReview = ({ subMchAuditFlag: flag }: Audits) => flag === 0 || flag === 3;

/** Why the card's name can't be changed; nothing where it can. */
export function getVipCardNameLockTip(card: Audits) {
  if (isUnderReview(card)) return t('cardNameUnderReview');
  if (card.subMchAuditFlag === 1 || card.wxAuditFlag === PASSED_BY_WECHAT) {
    return t('cardNameApproved');
  }
  return '';
}

const BY_WECHAT: Record<number, [TextKey, TextKey]> = {
  [-1]: ['wechatCardReviewFail', 'merchantAuthSuccess'],
  [PASSED_BY_WECHAT]: ['successUpgradedWechatCard', 'clickToViewAuthInfo'],
};

/** How far WeChat has come with it, and what a tap does about it. */
export function reviewTips(card: Audits): [headline: TextKey, action: TextKey] {
  if (isUnderReview(card)) return ['alreadySubmitMerchantAuth', 'UnderReviewClickToView'];
  if (card.subMchAuditFlag === 1) {
    return BY_WECHAT[Number(card.wxAuditFlag)] ?? ['wechatCardUnderReview', 'merchantAuthSuccess'];
  }
  if (card.subMchAuditFlag === -1) return ['merchantAuthFail', 'reviewFailClickToView'];
  return ['upgradeExclusiveCard', 'openWechatToView'];
}

const QUIET_MS = 72 * 60 * 60 * 1000;

/** A failed application is mentioned, unless somebody has had enough of it lately. */
export const remindsOfFailure = (flag: unknown, quietSince: unknown, now = Date.now()) =>
  flag === -1 && (!Number(quietSince) || now - Number(quietSince) > QUIET_MS);

export const SHOWN_ON_CARD = [
  'showScore',
  'showScoreFlow',
  'showBal',
  'showBalFlow',
  'showConsRecord',
] as const;

/** What its holder sees: all there is, until the shop hides some of it. */
export const shownOnCard = (setting?: Partial<CardSetting>) =>
  Object.fromEntries(
    SHOWN_ON_CARD.map((name) => [name, Number(setting?.[name] ?? 1)]),
  ) as unknown as CardSetting;
