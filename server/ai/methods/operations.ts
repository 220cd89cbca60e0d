/*
 * Serves the suggestions for running a shop: goods to return, to move to other shops or to offer
 * to customers, with the counts of unread messages about them. Returns and moves both start from
 * the sales warning days in operationDays, which the strategy requests read and save. Each list is
 * filtered by what was asked, sorted, and cut to a page before names and codes are added. `total`
 * in the lists made here counts what was found before the cut.
 */
import type { SuggestionHead, SuggestionKind } from '../../../src/ai/operations/suggestionKinds';
import { Features } from '../../../src/core/rights/Features';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, need } from '../../core/people/rights';
import { type Handler, type Session, writing } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { find, pageOf, roundMoney } from '../../core/records/record';
import { allStyles, type Style, searchedWords } from '../../goods/styleFilter';
import { unsalableGoods } from '../../goods/unsalable';
import { SUGGESTION } from '../../message/newMessages';
import type { AskedGoods } from '../../statistics/askedReport';
import { goodsTest } from '../../statistics/methods/goodsAnalysis';
import { skuIds, suggestedPage } from '../../statistics/suggestedGoods';
import { openBy, openGoods, skuKey } from '../../stock/openGoods';
import { moveSuggestions, restingSkus } from '../../stock/restingSkus';
import { operationDays, saveOperationDays } from '../operationDays';
import { mainTypeOf } from '../operationMessages';

/**
 * Both levels are partial: a head or kind without unread messages has no entry, rather than a
 * zero.
 */
type Counts = Partial<
  Record<SuggestionHead, Partial<Record<SuggestionKind, { unReadCnt: number }>>>
>;

/** What the assistant has told the person about this shop, and he hasn't read yet. */
const unreadCounts: Handler = (_form, { unitId, userId, shopId }) => {
  const counts: Counts = {};
  // The query groups by the first column, so each kind comes as one row with its count.
  for (const { kind, unReadCnt } of rows<{ kind: SuggestionKind; unReadCnt: number }>(
    `SELECT json_extract(data, '$.tagOne') kind, count(*) unReadCnt
     FROM rec INDEXED BY rec_of_messages WHERE kind = 'message' AND unitId = ?
     AND json_extract(data, '$.userId') = ? AND json_extract(data, '$.readFlag') = 0
     AND json_extract(data, '$.bizType') = ? AND shopId = ? AND flag > 0 GROUP BY 1`,
    unitId,
    userId,
    SUGGESTION,
    shopId,
  )) {
    const main = mainTypeOf(kind);
    // Several kinds may share a head, so those counted before are spread in again. Kinds with 2
    // and 3 unread under one head end up side by side there. A kind without a head is left out.
    if (main) counts[main] = { ...counts[main], [kind]: { unReadCnt } };
  }
  return counts;
};

/** The shop is the one that the person works in. */
const asked = ({ shopId: _shop, ...form }: AskedGoods & Fields<'shopId'> & Paged) => form;

const returns: HandlerOf<'vx-rofa-fetchSpuReturnList'> = (form, session) => {
  const resting = restingSkus(operationDays(session).salesWarningDays, session);
  // What is free to leave the shop is the number suggested for return, and suggestedPage receives
  // it as the figure of each row.
  const found = resting.map(({ freeNum: returnNum, ...sku }) => ({ ...sku, returnNum }));
  return suggestedPage(found, ({ returnNum }) => returnNum, asked(form), session);
};

/**
 * One article may go to several shops: 2 to one and 3 to another count as 5 in the order of the
 * list.
 */
const movedNum = ({ shops }: ReturnType<typeof moveSuggestions>[number]) =>
  shops.reduce((sum, { num }) => sum + num, 0);

const moves: HandlerOf<'vx-rofa-fetchSpuReturnList'> = (form, session) => {
  const isAsked = goodsTest(asked(form), session);
  const styles = allStyles(session);
  // The most pieces to move come first. Equal sums are ordered by key, so that an article keeps
  // its place from one page to the next.
  const found = moveSuggestions(operationDays(session).salesWarningDays, session)
    .filter(({ tenantSpuId }) => isAsked(styles.get(tenantSpuId) as Style))
    .sort((a, b) => movedNum(b) - movedNum(a) || skuKey(a).localeCompare(skuKey(b)));
  const shown = pageOf(found, form);
  // Looked up for the page shown only, and matched below by the same `skuKey`.
  const ids = skuIds(shown.map(({ tenantSpuId }) => tenantSpuId));
  const matchedTokens = searchedWords(form);
  const items = shown.map(({ shops, ...sku }) => {
    const { name, code, docId } = styles.get(sku.tenantSpuId) as Style;
    const targets = shops.map(({ shopId, num }) => ({
      shopId,
      num,
      name: find('shop', shopId, session)?.name,
    }));
    // Without searched words the length is 0, and spreading 0 adds no field.
    return {
      ...sku,
      tenantSkuId: ids.get(skuKey(sku)),
      name,
      code,
      docId,
      moveSuggestions: targets,
      ...(matchedTokens.length && { matchedTokens }),
    };
  });
  return { rows: withCaptions(items, session), total: found.length };
};

/** Goods that have rested for too long, the longest first. */
const offers: HandlerOf<'vx-rofa-fetchSpuReturnList'> = (form, session) => {
  // The right is checked in here, where the lists for returns and moves have it in the table of
  // handlers below.
  need(Features.customer.operations, session);
  const isAsked = goodsTest(asked(form), session);
  // Only the shop of the session is looked at. Equal days are ordered by the style's id, which
  // keeps the pages steady.
  const found = unsalableGoods([session.shopId], session)
    .filter(({ style }) => isAsked(style))
    .sort((a, b) => b.unsalableDay - a.unsalableDay || a.style.id - b.style.id);
  const shown = pageOf(found, form);
  // What is being bought or is on its way, gathered by style, since these rows are styles and not
  // single sizes or colours.
  const open = openBy(openGoods([session.shopId], session), ({ tenantSpuId }) => tenantSpuId);
  const matchedTokens = searchedWords(form);
  return {
    rows: shown.map(({ style: { id, name, code, docId }, ...figures }) => {
      // A style with nothing open has no entry and counts as 0. With 4 in stock, 2 being bought
      // and 1 being moved, the total is 7.
      const { puringNum = 0, movingNum = 0 } = open.get(id) ?? {};
      return {
        id,
        tenantSpuId: id,
        name,
        code,
        docId,
        ...figures,
        puringNum,
        movingNum,
        totalStockNum: roundMoney(figures.stockNum + puringNum + movingNum),
        ...(matchedTokens.length && { matchedTokens }),
      };
    }),
    total: found.length,
  };
};

const { purchase, transferOut, funcSetting } = Features;
/**
 * The first part of most request names below; the returns have a name of their own.
 */
const assistant = 'vx-rofa-operations-assistant-';

export default {
  [`${assistant}msgCenter`]: unreadCounts,
  [`${assistant}getStrategy`]: (_form: unknown, session: Session) => operationDays(session),
  [`${assistant}saveStrategy`]: allow(funcSetting.setting, writing(saveOperationDays)),
  'vx-rofa-fetchSpuReturnList': allow(purchase.add, returns),
  [`${assistant}moveSpuList`]: allow(transferOut.add, moves),
  [`${assistant}marketSpuList`]: offers,
} satisfies Handlers;
