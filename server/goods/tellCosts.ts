import type { SkuId } from '../../src/goods/editor/GoodsDetail';
import type { Session } from '../core/people/session';

/** `formerCost` says what each colour and size has cost, where somebody has typed what they do by now. */
type Priced = (styleId: number, session: Session, formerCost?: (sku: SkuId) => number) => void;

export let tellCosts: Priced = () => undefined;

/** Hears of goods of which somebody may have said what they cost. */
export function onCosts(listener: Priced) {
  tellCosts = listener;
}
