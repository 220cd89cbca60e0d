import type { Session } from '../core/people/session';

const shown = new Set<string>();

const keyOf = (custId: number, { unitId, userId }: Session) => [unitId, userId, custId].join();

/** The customer has shown somebody his card, and buys something. After a restart he shows it again. */
export const noteShown = (custId: number, session: Session) => shown.add(keyOf(custId, session));

export const wasShown = (custId: number, session: Session) => shown.has(keyOf(custId, session));
