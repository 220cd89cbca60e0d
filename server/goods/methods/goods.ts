import { Features } from '../../../src/core/rights/Features';
import type { SkuId } from '../../../src/goods/editor/GoodsDetail';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow, everybody, need } from '../../core/people/rights';
import type { Handler } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { find, idsIn, records } from '../../core/records/record';
import { seesTrade } from '../seesTrade';
import { shareStyle } from '../sharedStyle';
import { specOrder } from '../specOrder';

interface StockFigures extends SkuId {
  invId: number;
  stockNum: number;
  salesNum: number;
  backNum: number;
  purNum: number;
  moveOutNum: number;
  moveInNum: number;
}

/** The figures of every colour and size of a style, in one shop or in all of them. */
const stockSheet: Handler<Fields<'tenantSpuId' | 'id' | 'shopId'>> = (form, session) => {
  const spuId = Number(form.tenantSpuId ?? form.id);
  const shopId = Number(form.shopId) || 0;
  if (shopId !== session.shopId) need(Features.other.showMultiShopStock, session);
  const found = rows<StockFigures>(
    `SELECT part.shopId invId, part.colorId, part.sizeId, sum(stockNum) stockNum,
       sum(salesNum) salesNum, sum(backNum) backNum, sum(purNum) purNum,
       sum(moveOutNum) moveOutNum, sum(moveInNum) moveInNum
     FROM (
       SELECT shopId, colorId, sizeId, num stockNum, 0 salesNum, 0 backNum, 0 purNum,
         0 moveOutNum, 0 moveInNum
       FROM stock WHERE tenantSpuId = ?
       UNION ALL
       SELECT shopId, colorId, sizeId, 0, CASE WHEN kind = 'sale' THEN max(num, 0) ELSE 0 END,
         CASE WHEN kind = 'sale' THEN -min(num, 0) ELSE 0 END,
         CASE WHEN kind = 'purchase' THEN num ELSE 0 END, 0, 0
       FROM line WHERE tenantSpuId = ? AND flag = 1
       UNION ALL
       SELECT move.shopId, colorId, sizeId, 0, 0, 0, 0, -min(num, 0), max(num, 0)
       FROM stockMove move JOIN rec ON rec.id = move.bill
         AND rec.kind IN ('transfer', 'chainTransfer')
       WHERE tenantSpuId = ?
     ) part JOIN rec shop ON shop.id = part.shopId AND shop.unitId = ?
     WHERE ? <= 0 OR part.shopId = ?
     GROUP BY part.shopId, part.colorId, part.sizeId`,
    spuId,
    spuId,
    spuId,
    session.unitId,
    shopId,
    shopId,
  );
  const order = specOrder(session);
  found.sort((a, b) => a.invId - b.invId || order(a, b));
  const seen = found.map(({ salesNum, backNum, purNum, ...stock }) => ({
    ...stock,
    ...(seesTrade(stock.invId, session) && { salesNum, backNum, purNum }),
  }));
  return { rows: withCaptions(seen, session) };
};

export default {
  'vx-dres-stockSheet': stockSheet,
  'vx-dres-fetchGoodsImages': (form, session) => ({
    rows: withCaptions(
      idsIn({ list: form.list, ids: form.tenantSpuIds ?? form.ids, id: form.id }).flatMap((id) => {
        const style = find('dres_style', id, session);
        return style ? { id, docId: style.docId } : [];
      }),
      session,
    ),
  }),
  'vx-dres-getShareId': allow(everybody, ({ tenantSpuId }, session) =>
    shareStyle(tenantSpuId, session),
  ),
  'vx-mdm-checkChainAllowCreateSpu': () => ({ val: true }),
  'vx-dres-speicalSpu-getByCode': ({ code }, session) =>
    records('specialGoods', { code }, session)[0],
  'vx-dres-speicalSpu-list': (_form, session) => ({ rows: records('specialGoods', {}, session) }),
} satisfies Handlers;
