import { refuse, type Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { hasWord } from '../core/records/hasWord';
import { type Condition, find, get, type Rec, records, settingOf } from '../core/records/record';
import { styleOf } from '../goods/styles';
import type { Sku } from '../stock/openGoods';
import { barcodeOf } from './wholesale';

/** The businesses with which this one exchanges goods. */
const partnersOf = (session: Session): number[] => settingOf('chain', session).units ?? [];

/** Another business as it sees its own records. */
export const asUnit = (unitId: number, shopId: number, session: Session): Session => ({
  ...session,
  unitId,
  shopId,
  isBoss: true,
});

export interface ChainShop {
  id: number;
  name: string;
  unitId: number;
}

/** The shops of the other businesses in the chain. */
export const chainShops = (session: Session): ChainShop[] =>
  partnersOf(session).flatMap((unitId) =>
    records('shop', { flag: 1 }, asUnit(unitId, 0, session)).map(({ id, name }) => ({
      id,
      name: String(name),
      unitId,
    })),
  );

export const chainShop = (id: unknown, session: Session) =>
  chainShops(session).find((shop) => shop.id === Number(id)) ??
  refuse('没有选择接收门店，不允许保存！');

export const shopName = (id: unknown, session: Pick<Session, 'unitId'>) =>
  String(find('shop', id, session)?.name ?? '');

/** What a shop of either business is called now. */
export const partnerShopName = (
  id: unknown,
  { unitId, chainUnitId }: Pick<Rec<'chainTransfer'>, 'unitId' | 'chainUnitId'>,
) => shopName(id, { unitId }) || shopName(id, { unitId: Number(chainUnitId) || 0 });

/** By that name its transfers and requests are found, too: they still say what it was called then. */
export const calledNow =
  (...shops: string[]) =>
  (word: string) =>
    shops.map(
      (field): Condition => [
        `json_extract(data, '$.${field}') IN (
           SELECT id FROM rec WHERE kind = 'shop' AND ${hasWord("json_extract(data, '$.name')")})`,
        word,
      ],
    );

/**
 * The same lines as another business calls the goods, which it knows by their barcodes. Refuses what it
 * doesn't have.
 */
export function linesFor<Line extends Sku>(lines: Line[], partner: Session, session: Session) {
  const missing = new Set<string>();
  const found = lines.map((line): Line => {
    const barcode = barcodeOf(line);
    // A deleted style has given its barcodes back: another one may carry them.
    const sku = (barcode ? records('dres_style_detail', { barcode }, partner) : []).find(
      (own) => Number(styleOf(own.tenantSpuId, partner)?.flag) >= 0,
    );
    if (!sku) {
      const style = styleOf(line.tenantSpuId, session);
      missing.add(`${style?.name ?? ''}(${style?.code ?? ''})`);
      return line;
    }
    const { tenantSpuId, colorId, sizeId } = sku;
    return { ...line, tenantSpuId, colorId, sizeId };
  });
  if (missing.size) refuse(`对方没有以下货品：${[...missing].join('、')}`);
  return found;
}

/** The shop's own styles that another business has, too: what else can be exchanged with it. */
export const stylesKnownTo = (partner: Session, session: Session) =>
  rows<{ id: number }>(
    `SELECT DISTINCT json_extract(own.data, '$.tenantSpuId') id FROM rec own
     WHERE own.kind = 'dres_style_detail' AND own.unitId = ?
     AND json_extract(own.data, '$.barcode') IN (
       SELECT json_extract(their.data, '$.barcode') FROM rec their
       JOIN rec style ON style.id = json_extract(their.data, '$.tenantSpuId')
       WHERE their.kind = 'dres_style_detail' AND their.unitId = ? AND style.flag >= 0
       AND json_extract(their.data, '$.barcode') <> '')`,
    session.unitId,
    partner.unitId,
  ).map(({ id }) => id);

/** A record of the chain as one of two businesses has it. */
export interface Side {
  record: Rec<'chainTransfer' | 'requisition'>;
  owner: Session;
}

/**
 * A transfer or requisition that went from one shop to another, and the record that the other business has
 * of the same.
 */
export function bothSides(
  kind: 'chainTransfer' | 'requisition',
  record: Side['record'],
  { from, to }: { from: number; to: number },
  session: Session,
): Side[] {
  const own = { record, owner: session };
  if (!record.twinId) return [own];
  const partner = asUnit(record.chainUnitId, record.side === 'in' ? from : to, session);
  return [own, { record: get(kind, record.twinId, partner), owner: partner }];
}
