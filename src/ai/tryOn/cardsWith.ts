import type { RecordCard } from './AiTryOnApi';
import type { RecordStatus } from './AiTryOnConstants';

/** The customers who bought some of what they tried on, or left some of it, with only that. */
export function cardsWith(status: RecordStatus, cards: RecordCard[]): RecordCard[] {
  if (status === 'ALL') return cards;
  const isBought = status === 'PURCHASED';
  return cards
    .map((card) => ({
      ...card,
      spuRows: card.spuRows.filter(({ purchasedFlag }) => (purchasedFlag === true) === isBought),
    }))
    .filter(({ spuRows }) => spuRows.length);
}
