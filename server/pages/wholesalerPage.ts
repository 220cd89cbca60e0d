import { randomUUID } from 'node:crypto';
import { callAs } from '../call';
import { caption } from '../core/captions';
import { row } from '../core/db';
import { escaped } from '../core/html';
import { type Rec, records } from '../core/record';
import type { Form, Session } from '../core/session';
import { styleOf } from '../goods/styles';
import { ticketAddress, ticketPaper } from '../purchase/ticketPaper';

/** Only who was told the address plays the wholesaler; it changes with each start. */
const key = randomUUID();

export const wholesalerPath = `/web/wholesaler?key=${key}`;

interface Trade {
  session: Session;
  /** The customer that stands for the demonstration shop. */
  buyer: Rec;
}

/** One thing that the wholesaler does: what his form asks, and what follows when it is sent. */
interface Deed {
  title: string;
  fields(trade: Trade): string;
  /** Gives a sentence on how it went. */
  run(form: Form, trade: Trade): string;
}

const skus = ({ session }: Trade) => records('dres_style_detail', {}, session);

const skuName = ({ tenantSpuId, colorId, sizeId }: Rec, session: Session) => {
  const style = styleOf(tenantSpuId, session);
  const parts = [caption('colorId', colorId, session), caption('sizeId', sizeId, session)];
  return [style?.code, style?.name, ...parts].join(' ');
};

function sell({ sku, num }: Form, { session, buyer }: Trade) {
  const goods = records('dres_style_detail', { id: sku }, session)[0];
  const price = styleOf(goods.tenantSpuId, session)?.stdprice1 ?? 0;
  const pieces = Math.max(1, Math.floor(Number(num)) || 1);
  const { tenantSpuId, colorId, sizeId } = goods;
  const money = price * pieces;
  const line = { tenantSpuId, colorId, sizeId, num: pieces, price, realPrice: price, money };
  const { code, msg, data } = callAs(session, 'vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: randomUUID(), shopId: session.shopId, compId: buyer.id, totalMoney: money },
    details: [line],
    payways: [],
    fin: { balance: -money },
  });
  if (code) return msg;
  const ticket = ticketAddress(data.val, session);
  return `${data.billNo}：${pieces}件，¥${money}。小票：${ticket}`;
}

/** What he can do for the shop to see; each area that deals with suppliers adds its part. */
const DEEDS: Record<string, Deed> = {
  sell: {
    title: '卖货给木子服饰（赊账）',
    fields: (trade) =>
      `<select name="sku">${skus(trade)
        .map((sku) => `<option value="${sku.id}">${escaped(skuName(sku, trade.session))}</option>`)
        .join('')}</select> <input name="num" type="number" min="1" value="3"> 件`,
    run: sell,
  },
};

const STYLE = `<style>
body { margin: 24px auto; max-width: 560px; padding: 0 16px; text-align: left; color: #333 }
h2 { font-size: 22px } h3 { font-size: 16px; margin-top: 28px }
form { display: flex; flex-wrap: wrap; gap: 8px; align-items: center }
select { flex: 1 1 100% } input { width: 72px }
select, input, button { font: inherit; padding: 8px 10px; border: 1px solid #ccc; border-radius: 6px }
button { background: #f50; border-color: #f50; color: #fff; padding: 8px 20px }
.done { background: #fff3ec; padding: 12px; border-radius: 6px; overflow-wrap: anywhere }
table { width: 100%; border-collapse: collapse; font-size: 14px }
td { padding: 8px 0; border-bottom: 1px solid #eee } td:nth-child(n+3) { text-align: right }
</style>`;

function findTrade(origin: string): Trade | undefined {
  const found = row<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'sc_user_cust' AND flag = 1
     AND json_extract(data, '$.buyerUnitId') IS NOT NULL`,
  );
  if (!found) return;
  const buyer = JSON.parse(found.data) as Rec;
  const { unitId, shopId, createdBy: userId } = buyer;
  return { buyer, session: { id: '', unitId, shopId, userId, isBoss: true, origin } };
}

/** Gives the paper as a photo: a shop has nothing else of it. */
const AS_PHOTO = `<p><a id="photo" download="ticket.png">下载图片</a></p>
<script>
const image = new Image();
image.onload = () => {
  const canvas = document.createElement('canvas');
  canvas.width = image.width + 60;
  canvas.height = image.height + 60;
  const context = canvas.getContext('2d');
  context.fillStyle = 'white';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(image, 30, 30);
  document.getElementById('photo').href = canvas.toDataURL();
};
const paper = new XMLSerializer().serializeToString(document.querySelector('svg'));
image.src = 'data:image/svg+xml,' + encodeURIComponent(paper);
</script>`;

/** The shop as it sees what he sold it. */
const buyerOf = ({ buyer, session }: Trade): Session => ({
  ...session,
  ...{ unitId: buyer.buyerUnitId, shopId: buyer.buyerShopId },
});

function ticketOf(billId: number, trade: Trade) {
  const paper = ticketPaper(billId, buyerOf(trade));
  return paper ? `${paper}${AS_PHOTO}` : '<p>没有这张小票。</p>';
}

/** The page on which one plays the wholesaler of the demonstration shop. */
export function wholesalerPage(url: URL, form: Form) {
  const trade = url.searchParams.get('key') === key && findTrade(url.origin);
  if (!trade) return '<p>此页面的地址已失效，请使用启动时显示的地址。</p>';
  const ticket = Number(url.searchParams.get('ticket'));
  if (ticket) return ticketOf(ticket, trade);
  const done = Object.hasOwn(DEEDS, form.deed ?? '') ? DEEDS[form.deed].run(form, trade) : '';
  const sales = records('sale', { compId: trade.buyer.id, flag: 1 }, trade.session).slice(-10);
  const forms = Object.entries(DEEDS).map(
    ([name, deed]) => `<h3>${escaped(deed.title)}</h3>
<form method="post"><input type="hidden" name="deed" value="${name}">${deed.fields(trade)}
<button>确定</button></form>`,
  );
  const lines = sales.reverse().map(({ id, proDate, billNo, totalNum, totalMoney }) => {
    const cells = [proDate, billNo, `${totalNum}件`, `¥${totalMoney.toFixed(2)}`];
    const paper = `<td><a href="${escaped(wholesalerPath)}&amp;ticket=${id}">小票</a></td>`;
    return `<tr>${cells.map((cell) => `<td>${escaped(cell)}</td>`).join('')}${paper}</tr>`;
  });
  return `${STYLE}<h2>锦绣服饰批发</h2>${done && `<p class="done">${escaped(done)}</p>`}${forms.join('')}
<h3>最近销售</h3><table>${lines.join('')}</table>`;
}
