import type { Session } from '../core/people/session';

type Priced = (styleId: number, session: Session) => void;

export let tellCosts: Priced = () => undefined;

/** Hears of goods of which somebody may have said what they cost. */
export function onCosts(listener: Priced) {
  tellCosts = listener;
}
