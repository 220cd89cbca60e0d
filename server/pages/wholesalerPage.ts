import { randomUUID } from 'node:crypto';
import { DictType } from '../../src/db/DictType';
import { callAs } from '../call';
import { caption } from '../core/captions';
import { row } from '../core/db';
import { escaped } from '../core/html';
import { insert, type Rec, records, roundMoney, update } from '../core/record';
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

const priceOf = (tenantSpuId: number, session: Session) =>
  styleOf(tenantSpuId, session)?.stdprice1 ?? 0;

/** Sells pieces to the shop, or takes them back. */
function sellGoods(pieces: [sku: Rec, num: number][], { session, buyer }: Trade) {
  const details = pieces.map(([{ tenantSpuId, colorId, sizeId }, num]) => {
    const price = priceOf(tenantSpuId, session);
    return { tenantSpuId, colorId, sizeId, num, price, realPrice: price, money: price * num };
  });
  const money = roundMoney(details.reduce((sum, line) => sum + line.money, 0));
  const { code, msg, data } = callAs(session, 'vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: randomUUID(), shopId: session.shopId, compId: buyer.id, totalMoney: money },
    details,
    payways: [],
    fin: { balance: -money },
  });
  if (code) return msg;
  const num = pieces.reduce((sum, [, some]) => sum + some, 0);
  return `${data.billNo}：${num}件，¥${money}。小票：${ticketAddress(data.val, session)}`;
}

const wholeNumber = (given: unknown) => Math.trunc(Number(given)) || 1;

function sell({ sku, num }: Form, trade: Trade) {
  const [goods] = records('dres_style_detail', { id: sku }, trade.session);
  return sellGoods([[goods, wholeNumber(num)]], trade);
}

/** A style of his, in so many colours and sizes that he has. */
function addStyle(code: string, name: string, skus: number, { session }: Trade, barcode = '') {
  const [pattern] = records('dres_style', {}, session);
  const { id: _id, tenantSpuId: _own, ver: _ver, ...fields } = pattern;
  const entry = insert('dres_style', { ...fields, code, name, stdprice1: 59 }, session);
  update('dres_style', entry.id, { tenantSpuId: entry.id }, session);
  const codes = (typeId: number) =>
    records('sc_dict', { typeId }, session).map(({ codeValue }) => Number(codeValue));
  const specs = codes(DictType.color).flatMap((colorId) =>
    codes(DictType.size).map((sizeId) => ({ colorId, sizeId })),
  );
  return specs.slice(0, skus).map((spec, index) => {
    const own = index ? `${entry.id}${String(index).padStart(3, '0')}` : '';
    const sku = { tenantSpuId: entry.id, ...spec, barcode: own || barcode || `${entry.id}000` };
    return insert('dres_style_detail', sku, session);
  });
}

const SKUS_OF_MANY = 20;

/** A delivery as large as they come. */
function sellMany({ num }: Form, trade: Trade) {
  const day = randomUUID().slice(0, 4).toUpperCase();
  const skus = Array.from({ length: Math.min(500, wholeNumber(num)) }, (_, index) =>
    addStyle(`D${day}-${index + 1}`, `新款${index + 1}`, SKUS_OF_MANY, trade),
  ).flat();
  return sellGoods(
    skus.map((sku) => [sku, 1]),
    trade,
  );
}

/** Goods with codes and barcodes that the shop uses for others. */
function sellClashing(_form: Form, trade: Trade) {
  const { buyerUnitId: unitId, buyerShopId: shopId } = trade.buyer;
  const shop = { ...trade.session, unitId, shopId };
  const [used, other] = records('dres_style', { flag: 1 }, shop);
  const stopped = records('dres_style', { flag: 0 }, shop)[0] ?? other;
  const [{ barcode }] = records('dres_style_detail', { tenantSpuId: used.id }, shop);
  const [sameCode] = addStyle(used.code, '同款号的新货', 2, trade);
  const [sameAsStopped] = addStyle(stopped.code, '同停用款号的新货', 2, trade);
  const [sameBarcode] = addStyle(`T${randomUUID().slice(0, 6)}`, '同条码的新货', 2, trade, barcode);
  return sellGoods(
    [sameCode, sameAsStopped, sameBarcode].map((sku) => [sku, 3]),
    trade,
  );
}

/** What he can do for the shop to see; each area that deals with suppliers adds its part. */
const DEEDS: Record<string, Deed> = {
  sell: {
    title: '卖货给木子服饰（赊账）',
    fields: (trade) =>
      `<select name="sku">${skus(trade)
        .map((sku) => `<option value="${sku.id}">${escaped(skuName(sku, trade.session))}</option>`)
        .join('')}</select> <input name="num" type="number" value="3"> 件（退货填负数）`,
    run: sell,
  },
  many: {
    title: '一次卖出很多新款',
    fields: () => '<input name="num" type="number" min="1" max="500" value="50"> 款',
    run: sellMany,
  },
  clash: {
    title: '卖出与店里款号、条码冲突的货品',
    fields: () => '',
    run: sellClashing,
  },
};

const STYLE = `<style>
body { margin: 24px auto; max-width: 560px; padding: 0 16px; text-align: left; color: CanvasText }
h2 { font-size: 22px } h3 { font-size: 16px; margin-top: 28px }
form { display: flex; flex-wrap: wrap; gap: 8px; align-items: center }
select { flex: 1 1 100% } input { width: 72px }
.done { background: #ff550022; padding: 12px; border-radius: 6px; overflow-wrap: anywhere }
table { width: 100%; border-collapse: collapse; font-size: 14px }
td { padding: 8px 0; border-bottom: 1px solid #8884 } td:nth-child(n+3) { text-align: right }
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
