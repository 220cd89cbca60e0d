import { randomUUID } from 'node:crypto';
import { buyCredits, findShare, tryOnCredits } from '../ai/tryOn';
import { caption } from '../core/captions';
import { transaction } from '../core/db';
import { escaped } from '../core/html';
import { sessionOfPage } from '../core/pageTokens';
import type { Form } from '../core/session';
import { styleOf } from '../goods/styles';

/** What a customer opens who got goods to try on. */
export const tryOnPath = '/web/aiFitting';

const STYLE = `<style>
body { margin: 0 auto; padding: 28px 16px; max-width: 560px }
ul { display: grid; grid-template-columns: repeat(auto-fill, minmax(150px, 1fr)); gap: 12px; margin: 20px 0; padding: 0 }
li { overflow: hidden; border-radius: 12px; list-style: none; text-align: left; background: light-dark(#fff, #1c1e21); box-shadow: 0 1px 4px #0002 }
img { display: block; width: 100%; aspect-ratio: 1; object-fit: cover }
li p { margin: 8px 12px; color: CanvasText; overflow-wrap: anywhere } li b { color: light-dark(#d3232f, #f26d6d) }
</style>`;

/** The goods of a share: pictures of somebody wearing them are made elsewhere. */
export function tryOnPage({ searchParams }: URL) {
  const share = findShare(searchParams.get('shareId') ?? '');
  if (!share) return '<p>此分享不存在或已失效。</p>';
  const goods = String(share.tenantSpuIds)
    .split(',')
    .flatMap((id) => {
      const style = styleOf(id, share);
      return style?.flag === 1 ? style : [];
    })
    .map(({ name, docId, stdprice1 }) => {
      const [picture] = String(docId ?? '').split(',');
      const price = share.showPriceFlag ? `<p><b>¥${escaped(stdprice1)}</b></p>` : '';
      const address = `/doc/stream/${escaped(encodeURIComponent(picture))}!h360`;
      return `<li><img src="${address}" alt=""><p>${escaped(name)}</p>${price}</li>`;
    });
  return `${STYLE}<h3>${escaped(caption('shopId', share.shopId, share))}</h3>
<p>为您挑选的货品</p><ul>${goods.join('')}</ul><p>本机服务器不能生成试穿图片，请到店试穿。</p>`;
}

/** What stands behind the "#" reaches no server. */
const FORWARD = `<script>
location.replace('/web/aigc/recharge?' + (location.hash.split('?')[1] || ''));
</script>`;

const PACKAGE = 100;

/** Where a shop buys credits for its customers to try goods on. */
export function creditsPage({ pathname, searchParams }: URL, sent?: Form) {
  if (!pathname.endsWith('/recharge')) return FORWARD;
  const session = sessionOfPage(searchParams.get('mktToken') ?? '');
  if (!session) return '<p>页面已过期，请返回后重新打开。</p>';
  if (sent?.order) transaction(() => buyCredits(PACKAGE, String(sent.order), session));
  const balance = `<h3>试衣点数</h3><p>剩余${tryOnCredits(session)}点</p>`;
  if (sent?.order) return `${balance}<p>充值成功，点数已到账。</p>`;
  return `${balance}<form method="post"><input type="hidden" name="order" value="${randomUUID()}">
<button>充值${PACKAGE}点</button></form>`;
}
