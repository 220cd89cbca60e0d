import { randomUUID } from 'node:crypto';
import { addCredits, findShare, tryOnCredits } from '../ai/tryOn';
import { escaped, script, typed } from '../core/documents/html';
import { sessionOfPage } from '../core/people/pageTokens';
import { ownerOfShop } from '../core/people/session';
import { atShop } from '../core/places/shopClock';
import { shownMoney } from '../core/places/shownMoney';
import { transaction } from '../core/records/db';
import { styleOf } from '../goods/styles';
import { priceNow } from '../sale/priceNow';
import { customerPage, pictureAddress, shopHead } from './customerPage';
import type { PageForm } from './PageForm';

/** What a customer opens who got goods to try on. */
export const tryOnPath = '/web/aiFitting';

const STYLE = `<style>
ul { display: grid; grid-template-columns: repeat(auto-fill, minmax(150px, 1fr)); gap: 12px; margin: 20px 0; padding: 0 }
li { overflow: hidden; border-radius: 14px; list-style: none; background: var(--card) }
li img { display: block; width: 100%; aspect-ratio: 1; object-fit: cover; border-radius: 0 }
li p { margin: 8px 12px }
</style>`;

/** The goods of a share: pictures of somebody wearing them are made elsewhere. */
export function tryOnPage({ searchParams }: URL) {
  const ended = '<p>此分享不存在或已失效。</p>';
  const share = findShare(searchParams.get('shareId') ?? '');
  if (!share) return customerPage('试穿', `<header>${ended}</header>`);
  const shop = ownerOfShop(share);
  const goods = String(share.tenantSpuIds)
    .split(',')
    .flatMap((id) => {
      const style = styleOf(id, share);
      return style?.flag === 1 ? style : [];
    })
    .map((style) => {
      const { name, docId } = style;
      const [picture] = String(docId ?? '').split(',');
      const cost =
        share.showPriceFlag && atShop(shop, () => priceNow({ tenantSpuId: style.id }, shop));
      const price = cost ? `<p><b>${escaped(shownMoney(cost, share))}</b></p>` : '';
      return `<li><img src="${pictureAddress(picture)}" alt=""><p>${typed(name)}</p>${price}</li>`;
    });
  if (!goods.length) return customerPage('试穿', shopHead(share, ended));
  return customerPage(
    '试穿',
    `${STYLE}${shopHead(share, '<p>为您挑选的货品</p>')}<ul>${goods.join('')}</ul>
<footer>喜欢的话，欢迎到店试穿。</footer>`,
  );
}

/** What stands behind the "#" reaches no server. */
const FORWARD = script(`
location.replace('/web/aigc/recharge?' + (location.hash.split('?')[1] || ''));
`);

const PACKAGE = 100;

/** Where a shop gets credits for its customers to try goods on. Nobody is paid here. */
export function creditsPage({ pathname, searchParams }: URL, sent?: PageForm) {
  if (!pathname.endsWith('/recharge')) return FORWARD;
  const session = sessionOfPage(searchParams.get('mktToken') ?? '');
  if (!session) return '<p>页面已过期，请返回后重新打开。</p>';
  const add = () => transaction(() => addCredits(PACKAGE, String(sent?.order), session));
  if (sent?.order) atShop(session, add);
  const balance = `<h3>试衣点数</h3><p>剩余${tryOnCredits(session)}点Pelmo</p>`;
  if (sent?.order) return `${balance}<p>点数已增加，无需付款。</p>`;
  return `${balance}<form method="post"><input type="hidden" name="order" value="${randomUUID()}">
<button>免费增加${PACKAGE}点</button></form>`;
}
