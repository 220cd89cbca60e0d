import { caption } from '../core/captions';
import { shownMoney } from '../core/currencies';
import { linked } from '../core/customerLinks';
import { escaped } from '../core/html';
import { styleOf } from '../goods/styles';
import { customerPage, pictureAddress } from './customerPage';

export const flashSalePath = '/web/flashSale';

const STYLE = `<style>
.goods { margin-top: 16px; overflow: hidden; border-radius: 14px; background: var(--card) } .goods p { margin: 10px 16px }
.goods img { display: block; width: 100%; aspect-ratio: 1; object-fit: cover; border-radius: 0 } .goods strong { font-size: 24px; color: var(--accent) }
</style>`;

/** What the poster of a flash sale leads to as long as nobody can buy it online. */
export function flashSalePage({ searchParams }: URL) {
  const { record: sale } = linked(searchParams.get('sale'), 'secondKill') ?? {};
  const goods = sale?.flag === 1 ? styleOf(sale.spuId, sale) : undefined;
  if (!sale || !goods) {
    return customerPage('限时秒杀', '<header><p>此秒杀活动已结束。</p></header>');
  }
  const [picture] = String(goods.docId ?? '').split(',');
  const hours = [sale.startDate, sale.endDate].map((time) => String(time).slice(5, 16));
  return customerPage(
    '限时秒杀',
    `${STYLE}<header><h1>${escaped(caption('shopId', sale.shopId, sale))}</h1></header>
<p role="status">网上商城尚未开通，暂时不能在线购买，请到店咨询。</p>
<div class="goods"><img src="${pictureAddress(picture)}" alt=""><p><strong>${escaped(shownMoney(sale.execNum, sale))}</strong></p>
<p>${escaped(goods.name)}</p><p class="note">${hours.join(' ~ ')}</p></div>`,
  );
}
