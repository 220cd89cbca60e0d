import { plus } from '../core/numbers/DecimalMath';
import { moneyText } from '../core/texts/moneyText';
import { listed } from '../core/texts/punctuation';
import { goodsKeyOf } from './editor/styleMap';

interface Line {
  /** Several shops may ask for the same goods. */
  shopId?: number;
  tenantSpuId?: number;
  colorId?: number;
  sizeId?: number;
  commitNum?: number;
  num?: number;
  realPrice?: number;
  dresName?: string;
  name?: string;
  vxCaption?: { colorId?: string; sizeId?: string };
}

const MOST = 5;

const numOf = ({ num = 0, commitNum = num }: Line) => Number(commitNum) || 0;

function byGoods(lines: readonly Line[]) {
  const goods = new Map<string, Line & { sum: number; prices: Set<string> }>();
  for (const line of lines) {
    const key = `${line.shopId} ${goodsKeyOf(line)}`;
    const { sum = 0, prices = [] } = goods.get(key) ?? {};
    const price = moneyText(Number(line.realPrice) || 0);
    goods.set(key, { ...line, sum: plus(numOf(line), sum), prices: new Set([...prices, price]) });
  }
  return goods;
}

function nameOf({ dresName, name = dresName, vxCaption = {} }: Line) {
  const specs = [vxCaption.colorId, vxCaption.sizeId].filter(Boolean).join('/');
  return [name, specs].filter(Boolean).join(' ');
}

/** The goods of a bill of which the number or the price is another one by now, with both. */
export function changedLines(before: readonly Line[], now: readonly Line[]): string[] {
  const [old, current] = [before, now].map(byGoods);
  const changed = [...new Map([...old, ...current])].flatMap(([key, line]) => {
    const [was, is] = [old.get(key), current.get(key)];
    const change = (from: unknown, to: unknown) => `${nameOf(line)} ${from} → ${to}`;
    if (was?.sum !== is?.sum) return change(was?.sum ?? 0, is?.sum ?? 0);
    const [price, newPrice] = [was, is].map((one) => listed([...(one?.prices ?? [])]));
    return price === newPrice ? [] : change(price, newPrice);
  });
  return changed.length > MOST ? [...changed.slice(0, MOST), '…'] : changed;
}
