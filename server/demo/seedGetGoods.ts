import { annotate, type Rec, records } from '../core/record';
import { makeStaff, type Unit } from './seedUnit';

const MOST_PICTURES = 4;

/** Each of a wholesaler's styles is shown in the colours of the next ones too. */
function takeMorePictures({ session }: Unit) {
  const styles = records('dres_style', { flag: 1 }, session);
  const colors = styles.map(({ docId }) => String(docId).split('-').at(-1));
  for (const [index, { id, docId }] of styles.entries()) {
    const shape = String(docId).split('-')[1];
    const others = Array.from(
      { length: 1 + (index % (MOST_PICTURES - 1)) },
      (_, step) => `goods-${shape}-${colors[(index + step + 1) % colors.length]}`,
    );
    annotate('dres_style', id, { docId: [docId, ...others].join() }, session);
  }
}

/** Somebody who only buys from wholesalers, and what these show of their goods. */
export function seedGetGoods(buyer: Unit, wholesaler: Unit, role: Rec, passwordHash: string) {
  const shops = buyer.shops.slice(0, 1);
  const person = { id: 113, name: '方圆', mobile: '13800000013', role, shops };
  makeStaff(buyer, [{ ...person, extProps: { freeFlag: 1 } }], passwordHash);
  takeMorePictures(wholesaler);
}
