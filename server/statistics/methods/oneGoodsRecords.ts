import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import zhHansCn from '../../../src/resource/texts/zhHansCn';
import { MOVEMENT_TITLES } from '../../../src/statistics/stock/movementTitles';
import { LINE_WORTH } from '../../bill/sold';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, maySee } from '../../core/people/rights';
import type { Handler } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows, value } from '../../core/records/db';
import { rounded } from '../../core/records/ranking';
import { get, page } from '../../core/records/record';
import { say } from '../../core/texts/say';
import {
  type AskedStyle,
  IN,
  IN_SCOPE,
  MOVE_IN_SCOPE,
  MOVES,
  OTHER_SHOP,
  OUT,
  open,
  type Scope,
  SOLD,
  SOLD_TO,
  scopeOf,
  stockRight,
} from '../oneGoodsScope';
import { BIZ_TYPE } from './stockFlow';

const { statisticalSale, statisticalPurchase, statisticalCust, statisticalTransfer } =
  Features.goods;

/** By what stock moved, in words. */
function movementCaption(bizType: unknown) {
  const known = MOVEMENT_TITLES.find(([key]) => key === String(bizType));
  return known ? say(zhHansCn[known[1]]) : '';
}

/** By what some pieces came or went. */
interface StyleRecord {
  id: number;
  billId: number;
  shopId: number;
  colorId: number;
  sizeId: number;
}

interface Records {
  columns: string;
  source: string;
  given: Scope['given'];
}

type AskedRecords = AskedStyle & Fields<'colorId' | 'sizeId'> & Paged;

/** One page of records, the newest first, with how many there are; of one colour and size if asked for. */
function recordsOf<Row>({ columns, source, given }: Records, form: AskedRecords) {
  const { size, offset } = page(form);
  const isOfSku = form.colorId !== undefined;
  const found = isOfSku ? `${source} AND colorId = ? AND sizeId = ?` : source;
  const values = isOfSku ? [...given, Number(form.colorId), Number(form.sizeId) || 0] : given;
  const [{ total }] = rows<{ total: number }>(`SELECT count(*) total ${found}`, ...values);
  const shown = rows<Row>(
    `SELECT ${columns} ${found} ORDER BY 2 DESC, 1 DESC LIMIT ? OFFSET ?`,
    ...values,
    size,
    offset,
  );
  return { found: shown, total };
}

const flowRecords: HandlerOf<'vx-dres-loadGoodsStatisticalInvFlow'> = (form, session) => {
  const { given } = scopeOf(form, session);
  const { found, total } = recordsOf<StyleRecord & { bizType: number }>(
    {
      columns: `move.id, move.proDate bizDate, move.bill billId, move.shopId, colorId, sizeId,
     move.num, ${BIZ_TYPE} bizType, bill.kind kind,
     ifnull(json_extract(bill.data, '$.ownerId'), json_extract(bill.data, '$.createdBy')) ownerId`,
      source: `FROM stockMove move JOIN rec bill ON bill.id = move.bill WHERE ${MOVE_IN_SCOPE}`,
      given,
    },
    form,
  );
  const shown = withCaptions(found, session).map(({ vxCaption, ...move }) => ({
    ...move,
    vxCaption: { ...vxCaption, bizType: movementCaption(move.bizType) },
  }));
  return { rows: shown, total };
};

/** The lines of sales or purchases with these goods: those that went out, or those that came back. */
const lineRecords =
  (kind: 'sale' | 'purchase', isBack: boolean): Handler<AskedRecords> =>
  (form, session) => {
    const { bought, sold } = scopeOf(form, session);
    const isPurchase = kind === 'purchase';
    const price = isPurchase ? 'realPrice' : `${LINE_WORTH} / num`;
    const num = isBack ? 'backNum' : { sale: 'salesNum', purchase: 'purNum' }[kind];
    const { found, total } = recordsOf<StyleRecord & { compId: number; price: number }>(
      {
        columns: `id, proDate, bill billId, shopId, compId, colorId, sizeId, abs(num) ${num}, ${price} price`,
        source: `FROM line WHERE kind = '${kind}' AND flag = 1 AND num ${isBack ? '<' : '>'} 0 AND ${isPurchase ? IN_SCOPE : SOLD}`,
        given: isPurchase ? bought : sold,
      },
      form,
    );
    const bizType = isPurchase ? 1300 : 1112;
    const shown = found.map((line) => ({
      ...(isPurchase ? open(line, session) : rounded(line)),
      bizType,
      ...(isPurchase && !maySee(Generals.provider, session) && { compId: undefined }),
    }));
    return { rows: withCaptions(shown, session), total };
  };

/** The sales to one customer in which he bought the goods or brought them back. */
const customerRecords: HandlerOf<'vx-dres-loadGoodsStatisticalCustDetails'> = (form, session) => {
  const { sold } = scopeOf(form, session);
  const source = `${SOLD_TO} AND compId = ?`;
  const asked = [...sold, Number(form.compId) || 0];
  const { size, offset } = page(form);
  const found = rows<{ id: number; shopId: number; totalNum: number; totalMoney: number }>(
    `SELECT bill id, bill billId, proDate, shopId, sum(soldLine.num) totalNum,
       sum(soldLine.money) totalMoney ${source}
     GROUP BY bill ORDER BY proDate DESC, bill DESC LIMIT ? OFFSET ?`,
    ...asked,
    size,
    offset,
  );
  const total = value(`SELECT count(DISTINCT bill) ${source}`, ...asked) ?? 0;
  const shown = found.map((sums) => {
    const { billNo, ownerId } = get('sale', sums.id, session);
    return { ...rounded(sums), billNo, ownerId, bizType: 1112 };
  });
  return { rows: withCaptions(shown, session), total };
};

const moveRecords =
  (type: number): Handler<AskedRecords> =>
  (form, session) => {
    const { given } = scopeOf(form, session);
    const { found, total } = recordsOf<
      StyleRecord & { bizType: number; otherShopId: number; num: number }
    >(
      {
        columns: `move.id, move.proDate, move.bill billId, bill.kind kind, move.shopId,
       ${OTHER_SHOP} otherShopId, abs(move.num) num, colorId, sizeId, ${BIZ_TYPE} bizType`,
        source: `${MOVES} AND move.num ${type === OUT ? '<' : '>'} 0`,
        given,
      },
      form,
    );
    return { rows: withCaptions(found, session), total };
  };

export default {
  'vx-dres-loadGoodsStatisticalInvFlow': allow(stockRight, flowRecords),
  'vx-dres-loadGoodsStatisticalSaleDetail': allow(statisticalSale, lineRecords('sale', false)),
  'vx-dres-loadGoodsStatisticalSaleBackDetail': allow(statisticalSale, lineRecords('sale', true)),
  'vx-dres-loadGoodsStatisticalPurDetail': allow(
    statisticalPurchase,
    lineRecords('purchase', false),
  ),
  'vx-dres-loadGoodsStatisticalPurBackDetail': allow(
    statisticalPurchase,
    lineRecords('purchase', true),
  ),
  'vx-dres-loadGoodsStatisticalCustDetails': allow(statisticalCust, customerRecords),
  'vx-dres-loadGoodsStatisticalMoveOutDetails': allow(statisticalTransfer, moveRecords(OUT)),
  'vx-dres-loadGoodsStatisticalMoveInDetails': allow(statisticalTransfer, moveRecords(IN)),
} satisfies Handlers;
