import { peopleWith } from '../people/people';
import type { Session } from '../people/session';
import { insert, type Rec } from '../records/record';

/** Everybody who may work in the shop and has one of these rights finds it in his message centre. */
export function tellPeople(
  rights: string[],
  message: Partial<Rec<'message'>>,
  shop: Session,
  exceptUser?: number,
) {
  for (const { userId } of peopleWith(rights, shop.shopId, shop)) {
    if (userId === exceptUser) continue;
    insert('message', { ...message, readFlag: 0, createdBy: 0, userId }, shop);
  }
}
