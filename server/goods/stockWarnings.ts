import { Features } from '../../src/core/rights/Features';
import { shopParam } from '../core/params';
import { peopleWith } from '../core/people/people';
import { ownerOfShop, type Session } from '../core/people/session';
import { caption } from '../core/records/captions';
import { rows } from '../core/records/db';
import { type Loss, stockOf, takeLosses } from '../core/records/ledger';
import { insert, roundMoney } from '../core/records/record';
import { styleOf } from './styles';
import { skuBounds } from './warningBounds';

/** How many goods a warning names; after a stock check it can be hundreds. */
const MOST_NAMED = 20;

/** The stock was at its bound or above, and isn't any more: further sales tell nothing new. */
const hasFallen = (left: number, lostNum: number, bound: unknown) =>
  Number(bound) > 0 && left < Number(bound) && roundMoney(left + lostNum) >= Number(bound);

const sum = (list: { num: number }[]) => roundMoney(list.reduce((all, { num }) => all + num, 0));

/** The goods that have fallen, or each of their colours and sizes that has, with what is left. */
function fallenIn(shopId: number, losses: Loss[], session: Session) {
  const styleIds = [...new Set(losses.map(({ tenantSpuId }) => tenantSpuId))];
  // The shop keeps an eye on whole styles, or on their colours and sizes: former bounds of the other kind rest.
  const mode = shopParam('rofa_inv_warning_mode', session);
  const lowerBounds = mode === '2' ? skuBounds(session).filter(({ lower }) => lower > 0) : [];
  return styleIds.flatMap((id) => {
    const style = styleOf(id, session);
    const bounds = lowerBounds.filter(({ tenantSpuId }) => tenantSpuId === id);
    const ofStyle = mode === '1' ? Number(style?.invWarnMin) : 0;
    if (!style || !(ofStyle > 0 || bounds.length)) return [];
    const stock = stockOf(id).filter((sku) => sku.shopId === shopId);
    const lost = losses.filter(({ tenantSpuId }) => tenantSpuId === id);
    const all = sum(stock);
    const { name } = style;
    if (hasFallen(all, sum(lost), ofStyle)) return { id, name, spec: '', num: all };
    return bounds.flatMap(({ colorId, sizeId, lower }) => {
      const isThis = (sku: Loss | (typeof stock)[0]) =>
        sku.colorId === colorId && sku.sizeId === sizeId;
      const num = sum(stock.filter(isThis));
      if (!hasFallen(num, sum(lost.filter(isThis)), lower)) return [];
      const specs = [caption('colorId', colorId, session), caption('sizeId', sizeId, session)];
      return { id, name, spec: specs.filter(Boolean).join(' '), num };
    });
  });
}

function warn(shopId: number, losses: Loss[]) {
  const [shop] = rows<{ unitId: number }>('SELECT unitId FROM rec WHERE id = ?', shopId);
  if (!shop) return;
  const session = ownerOfShop({ ...shop, shopId });
  const fallen = fallenIn(shopId, losses, session);
  if (!fallen.length) return;
  const named = fallen.slice(0, MOST_NAMED);
  const styles = new Map(fallen.map(({ id, name }) => [id, name]));
  const more = fallen.length > named.length ? `等${styles.size}款` : '';
  const titles = named.map(({ id, name, spec }, place) =>
    // Its name stands before the first of a style's colours and sizes.
    id === named[place - 1]?.id ? spec : [name, spec].filter(Boolean).join(' '),
  );
  const content = named.map(({ num }, place) => `${titles[place]}剩${num}件`).join('，') + more;
  const goods = [...styles].slice(0, MOST_NAMED).map(([id, name]) => ({ id, name }));
  const message = { title: '库存低于下限', content, tagOne: 'invWarning', body: { goods } };
  for (const { userId } of peopleWith([Features.goods.checkInv], shopId, session)) {
    insert('message', { ...message, readFlag: 0, userId }, session);
  }
}

/** Tells who looks after a shop's goods which of them have fallen below the number that was set. */
export function warnOfLowStock() {
  const losses = takeLosses();
  for (const shopId of new Set(losses.map((loss) => loss.shopId))) {
    const own = losses.filter((loss) => loss.shopId === shopId);
    warn(shopId, own);
  }
}
