import { escaped, typed } from '../core/documents/html';
import { atShop } from '../core/places/shopClock';
import { shownMoney } from '../core/places/shownMoney';
import { get } from '../core/records/record';
import { sharedStyle } from '../goods/sharedStyle';
import { priceNow } from '../sale/priceNow';
import { customerPage, pictureAddress, shopHead } from './customerPage';

const TITLE = '货品';

const STYLE = `<style>
article { overflow: hidden; border-radius: 14px; background: var(--card) }
article img { display: block; width: 100%; border-radius: 0 }
article h2 { margin: 16px 16px 0; text-align: start } article h2:last-child { margin-bottom: 16px }
article p { margin: 4px 16px 16px; font-size: 22px; font-weight: 600 }
</style>`;

/** One style that somebody in the shop has sent to a customer. */
export function goodsPage({ searchParams }: URL) {
  const shared = sharedStyle(searchParams.get('shareId'));
  if (!shared) return customerPage(TITLE, '<header><p>此分享不存在或已失效。</p></header>');
  const { style, shop, isPriced } = shared;
  // Goods that have no price yet aren't free.
  const price = isPriced && atShop(shop, () => priceNow({ tenantSpuId: style.id }, shop));
  const [picture] = String(style.docId ?? '').split(',');
  const image = picture ? `<img src="${pictureAddress(picture)}" alt="">` : '';
  const { detailAddr, telephone } = get('shop', shop.shopId, shop);
  const place = [detailAddr, telephone].filter(Boolean).map((fact) => `<p>${typed(fact)}</p>`);
  const cost = price ? `<p>${escaped(shownMoney(price, shop))}</p>` : '';
  return customerPage(
    String(style.name),
    `${STYLE}${shopHead(shop, place.join(''))}
<article>${image}<h2>${typed(style.name)}</h2>${cost}</article>
<footer>喜欢的话，欢迎到店选购。</footer>`,
  );
}
