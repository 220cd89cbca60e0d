import { plainName } from '../../src/core/texts/plainName';
import type { NamedSku } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { caption } from '../core/records/captions';
import { rows } from '../core/records/db';
import { groupedBy } from '../core/records/groupedBy';
import { hasWord } from '../core/records/hasWord';
import { type Condition, find, get, type Rec, records, settingOf } from '../core/records/record';
import { originsOf } from '../goods/originsOf';
import { allStyles, type Style } from '../goods/styleFilter';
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

/** What a manufacturer prints means the same goods for everybody. */
const isMakersLabel = (barcode: string) => /^[013-9]\d{7,12}$/.test(barcode);

/** A business has numbered the goods for itself, and nobody else has them under that number. */
const isOwnNumber = (barcode: unknown) => /^2\d{12}$/.test(String(barcode));

/** Whether two businesses mean the same goods: by their name, or since one has them from the other, or both from a third. */
function areSame(own: Style, their: Style) {
  const origins = [their.id, ...originsOf(their)];
  return (
    plainName(own.name) === plainName(their.name) ||
    [own.id, ...originsOf(own)].some((id) => origins.includes(id))
  );
}

/** Whether the label of a style means the other business's one that carries it, too. One that is deleted has given it back. */
const isLabelled = (barcode: string, own: Style, their?: Style) =>
  their !== undefined && their.flag >= 0 && (isMakersLabel(barcode) || areSame(own, their));

/** The colour and size of a style that another business calls the same. */
export function skuCalledSame(line: NamedSku, styleId: number, there: Session, session: Session) {
  const nameOf = ({ colorId, sizeId }: NamedSku, whose: Session) =>
    [caption('colorId', colorId, whose), caption('sizeId', sizeId, whose)].map(plainName).join();
  const wanted = nameOf(line, session);
  return records('dres_style_detail', { tenantSpuId: styleId, flag: 1 }, there).find(
    (sku) => nameOf(sku as unknown as Sku, there) === wanted,
  );
}

/**
 * Which goods of another business are a style of this one. Where neither has them from the other, nor both from a third,
 * they are called the same, and have the same code, or nothing else is called so.
 */
function styleFinder(partner: Session, session: Session) {
  const kept = (whose: Session) => [...allStyles(whose).values()].filter(({ flag }) => flag >= 0);
  const nameOf = ({ name }: Style) => plainName(name);
  const theirs = kept(partner);
  const byOrigin = new Map(
    theirs.flatMap((their) => [their.id, ...originsOf(their)].map((id) => [id, their] as const)),
  );
  const [calledThere, calledHere] = [theirs, kept(session)].map((all) => groupedBy(all, nameOf));
  return (own: Style) => {
    const origin = [own.id, ...originsOf(own)].find((id) => byOrigin.has(id));
    if (origin) return byOrigin.get(origin);
    const name = nameOf(own);
    const called = calledThere.get(name) ?? [];
    const isOnly = name && called.length === 1 && calledHere.get(name)?.length === 1;
    return called.find(({ code }) => code === own.code) ?? (isOnly ? called[0] : undefined);
  };
}

type FindStyle = ReturnType<typeof styleFinder>;

/** The goods that carry the label there, if they are the same, or else those that are called so. */
function skuThere(line: Sku, findStyle: () => FindStyle, partner: Session, session: Session) {
  const own = styleOf(line.tenantSpuId, session);
  if (!own) return;
  const barcode = barcodeOf(line);
  const labelled = (barcode ? records('dres_style_detail', { barcode }, partner) : []).find(
    ({ tenantSpuId }) => isLabelled(barcode, own, styleOf(tenantSpuId, partner)),
  );
  if (labelled || !isOwnNumber(barcode)) return labelled;
  const found = findStyle()(own);
  return found && skuCalledSame(line, found.id, partner, session);
}

/** The same lines as another business calls the goods. Refuses what it doesn't have. */
export function linesFor<Line extends Sku>(lines: Line[], partner: Session, session: Session) {
  const missing = new Set<string>();
  let finder: FindStyle | undefined;
  const findStyle = () => {
    finder ??= styleFinder(partner, session);
    return finder;
  };
  const found = lines.map((line): Line => {
    const sku = skuThere(line, findStyle, partner, session);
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
export function stylesKnownTo(partner: Session, session: Session) {
  const labels = rows<{ id: number; barcode: string; theirId: number | null }>(
    `SELECT DISTINCT json_extract(own.data, '$.tenantSpuId') id, json_extract(own.data, '$.barcode') barcode,
       json_extract(their.data, '$.tenantSpuId') theirId
     FROM rec own LEFT JOIN rec their INDEXED BY rec_by_barcode
       ON their.kind = 'dres_style_detail' AND their.unitId = ?
       AND json_extract(their.data, '$.barcode') = json_extract(own.data, '$.barcode')
     WHERE own.kind = 'dres_style_detail' AND own.unitId = ?`,
    partner.unitId,
    session.unitId,
  );
  const findStyle = styleFinder(partner, session);
  const known = labels.filter(({ id, barcode, theirId }) => {
    const own = styleOf(id, session);
    if (!own) return false;
    const their = theirId ? styleOf(theirId, partner) : undefined;
    return isLabelled(barcode, own, their) || (isOwnNumber(barcode) && findStyle(own));
  });
  return [...new Set(known.map(({ id }) => id))];
}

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
