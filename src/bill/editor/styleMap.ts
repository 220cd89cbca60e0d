import type { BillDetailItem } from './BillDetailItem';
import type { SPUItem } from './SPUItem';

/** The styles of a bill by their id as text, in the order in which they were added. */
export type StyleMap = Map<string, SPUItem>;

/** How the server names a colour and size. */
interface Goods {
  tenantSpuId?: number | string;
  colorId?: number | string;
  sizeId?: number | string;
}

/** The key of the goods that a server's row names by their ids, as in `GoodsItem`. */
export const goodsKeyOf = ({ tenantSpuId, colorId, sizeId }: Goods) =>
  [tenantSpuId, colorId || 0, sizeId || 0].join('_');

/** Goods that are taken and returned on one bill stand on two lines. */
export const lineKey = (goodsKey: string, num: number) => `${goodsKey}_${num < 0 ? 0 : 1}`;

/** The same goods stand on a bill once for each price: whatever comes after the first line has a key of its own. */
export function ownKey(key: string, taken: Pick<ReadonlyMap<string, unknown>, 'has'>) {
  let own = key;
  for (let place = 2; taken.has(own); place += 1) own = `${key}_${place}`;
  return own;
}

/** The id of the style under which a line or its goods stand. */
export const styleKey = (key: string) => key.slice(0, key.indexOf('_'));

export function linesOf(styles: Iterable<[string, SPUItem]>) {
  const lines = new Map<string, BillDetailItem>();
  for (const [, style] of styles) {
    for (const [key, line] of style.details) lines.set(key, line);
  }
  return lines;
}

/** A style goes with its last line. */
export function removeLine(styles: StyleMap, key: string) {
  const id = styleKey(key);
  const style = styles.get(id);
  style?.details.delete(key);
  if (style?.details.size === 0) styles.delete(id);
}

/** A style as it is stored, with its lines by their keys. */
export interface PlainStyle
  extends Pick<SPUItem, 'goodsItem' | 'isCollapse' | 'price' | 'realPrice'> {
  details: Record<
    string,
    Pick<BillDetailItem, 'goodsItem' | 'price' | 'realPrice' | 'typedPrice' | 'isPriced' | 'num'>
  >;
}

export type PlainStyles = Record<string, PlainStyle>;

/** The styles as plain records that can be stored. */
export function toPlainStyles(styles: Iterable<[string, SPUItem]>): PlainStyles {
  return Object.fromEntries(
    Array.from(styles, ([id, { goodsItem, isCollapse, price, realPrice, details }]) => [
      id,
      {
        goodsItem,
        isCollapse,
        price,
        realPrice,
        details: Object.fromEntries(
          Array.from(details, ([key, line]) => {
            const { goodsItem, price, realPrice, typedPrice, isPriced, num } = line;
            return [key, { goodsItem, price, realPrice, typedPrice, isPriced, num }];
          }),
        ),
      },
    ]),
  );
}
