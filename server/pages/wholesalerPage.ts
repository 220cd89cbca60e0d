/*
 * Serves a page on which one plays any seller that has a connected shop as customer. The address
 * must carry the key of this start; it also names the customer, and so the trade whose session
 * everything runs in. A posted deed runs first, then the page is drawn with its sentence, the
 * forms of all deeds and the latest sales. A ticket number in the address shows that ticket
 * instead.
 */
import { randomUUID } from 'node:crypto';
import { escaped } from '../core/documents/html';
import type { Session } from '../core/people/session';
import { atShop } from '../core/places/shopClock';
import { shownMoney } from '../core/places/shownMoney';
import { rows } from '../core/records/db';
import { get, type Rec, records } from '../core/records/record';
import { ticketPaper } from '../purchase/ticketPaper';
import type { PageForm } from './PageForm';
import { paperPhoto } from './paperPhoto';
import { askedDeeds } from './wholesale/askedDeeds';
import type { Deed, Trade } from './wholesale/Deed';
import { distributionDeeds } from './wholesale/distributionDeeds';
import { joiningDeeds } from './wholesale/joiningDeeds';
import { sellingDeeds } from './wholesale/sellingDeeds';

/** Only who was told the address plays the wholesaler; it changes with each start. */
const key = randomUUID();

export const wholesalerPath = `/web/wholesaler?key=${key}`;

/** Each area that deals with suppliers adds what they do there. */
const DEEDS: Record<string, Deed> = {
  ...sellingDeeds,
  ...distributionDeeds,
  ...askedDeeds,
  ...joiningDeeds,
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

/** Those who sell to shops, with the shops that buy from them. */
const findTrades = (origin: string) =>
  rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'sc_user_cust' AND flag = 1
     AND json_extract(data, '$.buyerUnitId') IS NOT NULL ORDER BY id`,
  ).map(({ data }): Trade => {
    const buyer = JSON.parse(data) as Rec<'sc_user_cust'>;
    // The customer record belongs to the seller, so its unit, shop and creator make up his
    // session; the buyer fields name the other side.
    const { unitId, shopId, createdBy: userId } = buyer;
    return { buyer, session: { id: '', unitId, shopId, userId, isBoss: true, origin } };
  });

/** The shop as it sees what he sold it. */
const buyerOf = ({ buyer, session }: Trade): Session => ({
  ...session,
  unitId: buyer.buyerUnitId,
  shopId: buyer.buyerShopId,
});

function ticketOf(billId: number, trade: Trade) {
  // The ticket is read with the buyer's session, so the bill has to be found from the shop's side.
  const paper = ticketPaper(billId, buyerOf(trade));
  return paper ? paperPhoto(paper, '小票') : '<p>没有这张小票。</p>';
}

const sellerName = ({ session }: Trade) => String(get('unit', session.unitId, session).name);

/** Whom one plays, and for which shop. */
const chooser = (trades: Trade[], chosen: Trade) => {
  const options = trades.map((trade) => {
    const name = `${sellerName(trade)} → ${trade.buyer.userName}`;
    const isChosen = trade === chosen ? ' selected' : '';
    return `<option value="${trade.buyer.id}"${isChosen}>${escaped(name)}</option>`;
  });
  // This form is sent by GET, which replaces the query of the address. Without the hidden key the
  // next page would count as expired.
  return `<form><input type="hidden" name="key" value="${key}">
<select name="buyer" data-sends>${options.join('')}</select></form>`;
};

/** The page on which one plays the wholesaler of the demonstration shop, or its head office. */
export function wholesalerPage(url: URL, form: PageForm) {
  // A wrong key gives no trades, which leads to the same sentence as having no connected
  // customers.
  const trades = url.searchParams.get('key') === key ? findTrades(url.origin) : [];
  const buyerId = Number(url.searchParams.get('buyer'));
  // A missing or unknown buyer falls back to the first trade.
  const trade = trades.find(({ buyer }) => buyer.id === buyerId) ?? trades[0];
  if (!trade) return '<p>此页面的地址已失效，请使用启动时显示的地址。</p>';
  return atShop(trade.session, () => tradePage(url, form, trades, trade));
}

function tradePage(url: URL, form: PageForm, trades: Trade[], trade: Trade) {
  const ticket = Number(url.searchParams.get('ticket'));
  // Comes before the deeds, so an address with a ticket never runs one.
  if (ticket) return ticketOf(ticket, trade);
  const { deed: chosen = '' } = form;
  // Looks at own names only, so that "constructor" finds no deed. It has to run before the sales
  // and forms below are read, or they would show the state before it.
  const done = Object.hasOwn(DEEDS, chosen) ? DEEDS[chosen].run(form, trade) : '';
  // Latest day first and, within a day, the higher id first; sorting comes before the cut to ten.
  const sales = records('sale', { compId: trade.buyer.id, flag: 1 }, trade.session)
    .sort((one, other) => other.proDate.localeCompare(one.proDate) || other.id - one.id)
    .slice(0, 10);
  // The form names no action, so it posts to the current address and keeps key and buyer. What
  // fields returns goes in as markup, so each deed must escape its own values.
  const forms = Object.entries(DEEDS).map(
    ([name, deed]) => `<h3>${escaped(deed.title)}</h3>
<form method="post"><input type="hidden" name="deed" value="${name}">${deed.fields(trade)}
<button>确定</button></form>`,
  );
  const lines = sales.map(({ id, proDate, billNo, totalNum, totalMoney }) => {
    const cells = [proDate, billNo, `${totalNum}件`, shownMoney(totalMoney, trade.session)];
    // The path already has its query with the key, so the rest is joined on with ampersands,
    // written as entities inside the attribute.
    const address = `${escaped(wholesalerPath)}&amp;buyer=${trade.buyer.id}&amp;ticket=${id}`;
    const paper = `<td><a href="${address}">小票</a></td>`;
    return `<tr>${cells.map((cell) => `<td>${escaped(cell)}</td>`).join('')}${paper}</tr>`;
  });
  // Deeds return plain text, which is escaped here; an empty sentence leaves the paragraph out.
  return `${STYLE}<h2>${escaped(sellerName(trade))}</h2>${chooser(trades, trade)}
${done && `<p class="done">${escaped(done)}</p>`}${forms.join('')}
<h3>最近销售</h3><table>${lines.join('')}</table>`;
}
