import { Features } from '../../src/core/rights/Features';
import { may } from '../core/people/rights';
import type { Session } from '../core/people/session';

/** Who may look at the stock of other shops needn't know what they buy and sell. */
export const seesTrade = (shopId: number, session: Session) =>
  shopId === session.shopId || may(Features.diary.multiShop, session);
