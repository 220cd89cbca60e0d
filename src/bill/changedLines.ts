import type { Json } from '../core/Json';
import { goodsKeyOf } from './editor/styleMap';

const MOST = 5;

/** Several shops may ask for the same goods. */
const byGoods = (lines: readonly Json[]) =>
  new Map(lines.map((line) => [`${line.shopId} ${goodsKeyOf(line)}`, line] as const));

const numOf = (line?: Json) => Number(line?.commitNum ?? line?.num) || 0;

function nameOf({ dresName, name = dresName, vxCaption = {} }: Json) {
  const specs = [vxCaption.colorId, vxCaption.sizeId].filter(Boolean).join('/');
  return [name, specs].filter(Boolean).join(' ');
}

/** The goods of a bill whose number is another one by now, with both numbers. */
export function changedLines(before: readonly Json[], now: readonly Json[]): string[] {
  const [old, current] = [before, now].map(byGoods);
  const changed = [...new Map([...old, ...current])].flatMap(([key, line]) => {
    const [was, is] = [old, current].map((lines) => numOf(lines.get(key)));
    return was === is ? [] : `${nameOf(line)} ${was} → ${is}`;
  });
  return changed.length > MOST ? [...changed.slice(0, MOST), '…'] : changed;
}
