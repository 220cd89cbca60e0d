import { Features } from '../../../src/core/rights/Features';
import { searchFor } from '../../../src/core/texts/searchable';
import type { SkuId } from '../../../src/goods/editor/GoodsDetail';
import { guardStock } from '../../bill/postBill';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, may } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { askFirst } from '../../core/records/consent';
import { rows } from '../../core/records/db';
import { post, stockFlows, total } from '../../core/records/ledger';
import { once, wasMadeBy } from '../../core/records/once';
import {
  annotate,
  belongsToShop,
  type Condition,
  find,
  get,
  insert,
  listRecords,
  type Rec,
  roundMoney,
} from '../../core/records/record';
import { bringBack } from '../../goods/deletedGoods';
import { allStyles } from '../../goods/styleFilter';
import { isKnownIn } from '../../goods/styleShops';
import { comesIn, skuTitle, styleOf } from '../../goods/styles';
import { forgetDifference, settleCounts } from '../checks';
import { lineKey, type Sku } from '../openGoods';

belongsToShop('stockAdjust');

interface Recount extends Sku {
  /** What there is from now on. */
  commitNum: number;
}

interface Adjusted extends Recount {
  beforeAdjustNum: number;
}

/** What somebody says of a colour and size, as it comes, with how many there were when he began. */
type GivenRecount = Fields<keyof Recount | 'seenNum'>;

function checked(line: GivenRecount, shopId: number, session: Session): Adjusted {
  const style = get('dres_style', line.tenantSpuId, session);
  if (!isKnownIn(style, shopId)) refuse(`本店没有${style.name}`);
  const colorId = Number(line.colorId) || 0;
  const sizeId = Number(line.sizeId) || 0;
  const before = total('stock', shopId, style.id, colorId, sizeId);
  // Pieces of a colour that the style no longer has can still be written off.
  if (!comesIn(style, colorId, sizeId) && !before) refuse(`${style.name}没有此颜色尺码`);
  if (line.commitNum === '' || line.commitNum == null) refuse('金额或数量不正确');
  return {
    tenantSpuId: style.id,
    colorId,
    sizeId,
    beforeAdjustNum: before,
    commitNum: roundMoney(amount(line.commitNum)),
  };
}

function postAdjustment({ id, shopId, createdDate }: Rec<'stockAdjust'>, details: Adjusted[]) {
  const moved = details.map(({ commitNum, beforeAdjustNum, ...sku }) => ({
    ...sku,
    commitNum: roundMoney(commitNum - beforeAdjustNum),
  }));
  post(id, createdDate.slice(0, 10), stockFlows(moved, shopId, 1));
}

/** Keeps what somebody has changed, and who he is. */
function keepAdjusted(shopId: number, details: Adjusted[], session: Session, bizType?: number) {
  const adjusted = insert('stockAdjust', { shopId, details, bizType }, session);
  postAdjustment(adjusted, details);
  bringBack(details, session);
  settleCounts(
    shopId,
    details.filter(({ commitNum, beforeAdjustNum }) => commitNum !== beforeAdjustNum),
    session,
  );
  return adjusted;
}

/** Makes the stock of a shop what somebody says it is, and keeps who said so. */
export function adjustStock(
  shopId: number,
  recounts: readonly GivenRecount[],
  session: Session,
  /** What the lists of stock changes call it, where it is no correction. */
  bizType?: number,
) {
  const details = recounts.map((line) => checked(line, shopId, session));
  return guardStock(shopId, details, session, () =>
    keepAdjusted(shopId, details, session, bizType),
  );
}

/** Pieces of a shop turn out to be of another colour or size: as many are there as before. */
export function renamePieces(
  shopId: number,
  pieces: readonly (Sku & { num: number; correct: SkuId })[],
  session: Session,
) {
  const details = new Map<string, Adjusted>();
  const add = (sku: Sku, num: number) => {
    const { tenantSpuId, colorId, sizeId } = sku;
    const there = total('stock', shopId, tenantSpuId, colorId, sizeId);
    const { beforeAdjustNum, commitNum } = details.get(lineKey(sku)) ?? {
      beforeAdjustNum: there,
      commitNum: there,
    };
    details.set(lineKey(sku), {
      tenantSpuId,
      colorId,
      sizeId,
      beforeAdjustNum,
      commitNum: sum([commitNum, num]),
    });
  };
  for (const { num, correct, ...sku } of pieces) {
    add(sku, -num);
    add({ ...sku, ...correct }, num);
  }
  keepAdjusted(shopId, [...details.values()], session);
}

/**
 * The differences of a stock check are about to be taken back. Where somebody has said since how many pieces there
 * are, that many stay: his correction began without the difference, and the count has no say any more.
 */
export function keepCorrections(planId: number, session: Session) {
  const corrected = rows<Sku & { id: number; num: number }>(
    `SELECT min(later.id), later.bill id, own.b tenantSpuId, own.c colorId, own.d sizeId, own.num
     FROM flow own CROSS JOIN flow later ON (later.what, later.a, later.b, later.c, later.d)
       = (own.what, own.a, own.b, own.c, own.d) AND later.id > own.id
     JOIN rec ON rec.id = later.bill AND rec.kind = 'stockAdjust'
     WHERE own.bill = ? AND own.what = 'stock' GROUP BY own.id`,
    planId,
  );
  for (const { id, num, ...sku } of corrected) {
    const adjusted = get('stockAdjust', id, session);
    const details = (adjusted.details as Adjusted[]).map((line) =>
      lineKey(line) === lineKey(sku)
        ? { ...line, beforeAdjustNum: sum([line.beforeAdjustNum, -num]) }
        : line,
    );
    postAdjustment(annotate('stockAdjust', id, { details }, session), details);
    forgetDifference(planId, sku, adjusted.createdBy);
  }
}

/** Who has said how many pieces there are since somebody saw so many, if there were so many only before that. */
function correctedSince(sku: Sku, seenNum: number, now: number, shopId: number, own: number) {
  const moves = rows<{ num: number; who: number; isSaid: number }>(
    `SELECT num, json_extract(data, '$.createdBy') who, kind IN ('stockAdjust', 'checkPlan') isSaid
     FROM flow JOIN rec ON rec.id = bill
     WHERE what = 'stock' AND a = ? AND b = ? AND c = ? AND d = ? AND bill <> ?
     ORDER BY flow.id DESC`,
    shopId,
    sku.tenantSpuId,
    sku.colorId,
    sku.sizeId,
    own,
  );
  let had = now;
  for (const { num, who, isSaid } of moves) {
    if (had === seenNum) return undefined;
    if (isSaid) return who;
    had = sum([had, -num]);
  }
  return undefined;
}

/**
 * What somebody corrects, less the pieces that came and went while he did so, or since a save whose answer got lost. Two
 * who say at once how many there are would both be right: the second one is asked.
 */
function asOfNow(form: Fields<'id' | 'billDetails' | 'consent'>, shopId: number, session: Session) {
  const lines: GivenRecount[] = form.billDetails;
  const isAgain = wasMadeBy(form, form.id, session);
  const former: Adjusted[] = isAgain ? get('stockAdjust', form.id, session).details : [];
  const warnings: string[] = [];
  const changed = lines.map((line) => {
    const { commitNum, seenNum } = line;
    const sku = {
      tenantSpuId: Number(line.tenantSpuId),
      colorId: Number(line.colorId) || 0,
      sizeId: Number(line.sizeId) || 0,
    };
    const own = former.find((one) => lineKey(one) === lineKey(line));
    const isSeen = seenNum !== undefined && seenNum !== '';
    if ((!own && !isSeen) || commitNum === '' || commitNum == null) return line;
    const now = total('stock', shopId, sku.tenantSpuId, sku.colorId, sku.sizeId);
    const seen = isSeen ? amount(seenNum) : (own?.beforeAdjustNum ?? 0);
    const before = sum([now, -(own?.commitNum ?? 0), own?.beforeAdjustNum ?? 0]);
    const typed = amount(commitNum);
    // Where there is nothing left, nothing is missing besides.
    const num = Math.max(Math.min(0, typed), sum([before, typed, -seen]));
    const by = isSeen && correctedSince(sku, seen, before, shopId, own ? Number(form.id) : 0);
    if (by) {
      const name = find('hr_staff', by, session)?.userName;
      warnings.push(`${skuTitle(sku, session)}刚被${name}改为${before}件，继续后为${num}件。`);
    }
    return { ...line, commitNum: num };
  });
  askFirst(warnings, form);
  return changed;
}

const adjust: HandlerOf<'vx-dres-adjustInv', 'id' | 'consent'> = (form, session) => {
  const { invId, billDetails } = form;
  const shopId = Number(invId) || session.shopId;
  if (shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (!Array.isArray(billDetails) || !billDetails.length) refuse('货品不能为空');
  const keys = billDetails.map(lineKey);
  if (new Set(keys).size < keys.length) refuse('同一颜色尺码出现了两次');
  const { id, ver } = adjustStock(shopId, asOfNow(form, shopId, session), session);
  return { val: id, ver };
};

const hasLine = (condition: string) =>
  `EXISTS (SELECT 1 FROM json_each(data, '$.details') line WHERE ${condition})`;
const OF_STYLE = hasLine("json_extract(line.value, '$.tenantSpuId') = ?");
const OF_STYLES = hasLine(
  "json_extract(line.value, '$.tenantSpuId') IN (SELECT value FROM json_each(?))",
);

function stylesCoded(typed: unknown, session: Session) {
  const isFound = searchFor(typed);
  return [...allStyles(session).values()].filter(({ code }) => isFound(code)).map(({ id }) => id);
}

/** Who corrected what; of one style only its own lines. */
const listAdjustments: HandlerOf<'vx-dres-goodsStockModifyRecord', 'code' | 'shopId'> = (
  form,
  session,
) => {
  const { existTenantSpuId, code } = form;
  const styleId = Number(existTenantSpuId) || 0;
  const seesOthers = may(Features.other.showMultiShopStock, session);
  const shopId = (seesOthers && Number(form.shopId)) || session.shopId;
  const conditions: Condition[] = [];
  if (existTenantSpuId) conditions.push([OF_STYLE, styleId]);
  if (code) conditions.push([OF_STYLES, JSON.stringify(stylesCoded(code, session))]);
  return listRecords('stockAdjust', { ...form, shopId }, session, {
    ignore: ['existTenantSpuId', 'code'],
    conditions: () => conditions,
    each: (record) => {
      const lines = (record.details as Recount[])
        .filter(({ tenantSpuId }) => !styleId || tenantSpuId === styleId)
        .map((line) => ({ ...line, dresCode: styleOf(line.tenantSpuId, session)?.code }));
      return { ...record, details: withCaptions(lines, session) };
    },
  });
};

export default {
  'vx-dres-adjustInv': allow(Features.goods.modifyInv, once(adjust)),
  'vx-dres-goodsStockModifyRecord': listAdjustments,
} satisfies Handlers;
