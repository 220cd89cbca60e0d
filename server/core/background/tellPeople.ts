import { peopleWith } from '../people/people';
import type { Session } from '../people/session';
import { atShop } from '../places/shopClock';
import { insert, type Rec } from '../records/record';

/** Everybody who may work in the shop and has one of these rights finds it in his message centre. */
export function tellPeople(
  rights: string[],
  message: Partial<Rec<'message'>>,
  shop: Session,
  exceptUser?: number,
) {
  const people = peopleWith(rights, shop.shopId, shop).filter(
    ({ userId }) => userId !== exceptUser,
  );
  // Another business may have caused it elsewhere: they read the time by their own clock.
  atShop(shop, () => {
    for (const { userId } of people) {
      insert('message', { ...message, readFlag: 0, createdBy: 0, userId }, shop);
    }
  });
}
