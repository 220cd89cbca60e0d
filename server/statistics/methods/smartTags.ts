import { Features } from '../../../src/core/rights/Features';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow, may } from '../../core/people/rights';
import type { Handler, Session } from '../../core/people/session';
import { rows } from '../../core/records/db';
import { stockIn } from '../../core/records/ledger';
import { dateText, roundMoney } from '../../core/records/record';
import { reportShops } from '../../core/records/reportScope';
import { allStyles, type Style } from '../../goods/styleFilter';
import {
  SALES_DAYS,
  type Suggestion,
  saveSmartTagRule,
  smartTagRule,
  suggestions,
} from '../../stock/replenishment';
import { sellingPrice } from '../sellingPrice';
import { byStyle } from '../suggestedGoods';
import { taggedGoods } from '../taggedGoods';

const DAY_MS = 24 * 60 * 60 * 1000;

const purchasesOf = (shops: number[], { unitId }: Session) =>
  new Map(
    rows<{ id: number; purCount: number; lastPurDate: string }>(
      `SELECT tenantSpuId id, count(DISTINCT bill) purCount, max(proDate) lastPurDate FROM line
       WHERE kind = 'purchase' AND flag = 1 AND num > 0 AND unitId = ?
       AND shopId IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId`,
      unitId,
      JSON.stringify(shops),
    ).map(({ id, ...purchases }) => [id, purchases]),
  );

/** What a style is sold at, for who may see that. */
function unitPriceOf(style: Style, session: Session) {
  const { priceOf, right } = sellingPrice(session);
  return may(right, session) ? { unitPrice: priceOf(style) } : {};
}

const ratio = (part: number, whole: number) =>
  whole > 0 ? Math.min(1, Math.max(0, Math.round((part / whole) * 10_000) / 10_000)) : undefined;

const sumOf = (skus: Suggestion[] = []) =>
  skus.reduce((sum, { replenishNum }) => sum + replenishNum, 0);

const tagGoods: Handler<Fields<'shopIds' | 'tagName'>> = (form, session) => {
  const shops = reportShops(form, session);
  const ofTag = taggedGoods(form.tagName, shops, session);
  const ids = new Set(ofTag.map(({ id }) => id));
  const stock = stockIn(shops);
  const purchases = purchasesOf(shops, session);
  // What one shop lacks isn't made up for by what lies in another.
  const suggested = byStyle(shops.flatMap((shopId) => suggestions({ ...session, shopId }, ids)));
  const styles = allStyles(session);
  const today = Date.parse(dateText());
  const found = ofTag.map((sold) => {
    const style = styles.get(sold.id) as Style;
    const stockNum = roundMoney(stock.get(sold.id) ?? 0);
    const onSaleSince = Date.parse(String(style.marketDate || style.createdDate).slice(0, 10));
    return {
      id: sold.id,
      tenantSpuId: sold.id,
      name: style.name,
      code: style.code,
      docId: style.docId,
      day7salesNum: sold.day7salesNum,
      day30salesNum: sold.day30salesNum,
      stockNum,
      replenishNum: sumOf(suggested.get(sold.id)),
      ...unitPriceOf(style, session),
      totalDiscount: ratio(sold.money, sold.money + sold.discount),
      turnoverDays: Math.max(0, Math.round((stockNum * SALES_DAYS) / sold.day30salesNum)),
      sellThroughRate: ratio(sold.num, sold.num + Math.max(0, stockNum)),
      ...purchases.get(sold.id),
      marketDays: Math.max(0, Math.round((today - onSaleSince) / DAY_MS)),
    };
  });
  return { rows: found, total: found.length };
};

const { diary, funcSetting } = Features;

export default {
  'vx-rofa-fetchSmartTagGoods': allow(diary.goodsAnalyze, tagGoods),
  'vx-rofa-getSmartTagRule': (_form, session) => smartTagRule(session),
  'vx-rofa-saveSmartTagRule': allow(funcSetting.setting, saveSmartTagRule),
} satisfies Handlers;
