import { escaped, typed, withNonce } from '../core/documents/html';
import { linked, linkTo } from '../core/people/customerLinks';
import { keepsCookies } from '../core/people/phoneCookies';
import { ownerOfShop } from '../core/people/session';
import { atShop } from '../core/places/shopClock';
import { shownMoney } from '../core/places/shownMoney';
import { caption } from '../core/records/captions';
import { transaction } from '../core/records/db';
import type { Rec } from '../core/records/record';
import { sayDay } from '../core/texts/say';
import { onThisPhone } from '../customer/ownPage';
import { phonePaper } from '../print/methods/printBills';
import { hasKnownBuyer, type Sold, takeTickets, ticketLink, ticketsOf } from '../sale/tickets';
import { customerPage, keepAddress, shopHead } from './customerPage';
import { numberSteps } from './numberSteps';
import type { PageForm } from './PageForm';
import { paperPhoto } from './paperPhoto';

export const ticketPath = '/web/eTicket';

const TITLE = '电子小票';

/** It says whose they are; they open on his phone alone. */
const ownAddress = ({ id }: Rec<'sc_user_cust'>) =>
  `${ticketPath}?of=${linkTo('sc_user_cust', id)}`;

function ownTickets(customer: Rec<'sc_user_cust'>, nonce: string) {
  // Whoever comes back where nothing is kept would be asked for his number again.
  const elsewhere = keepsCookies() ? '' : ' target="_blank"';
  const tickets = ticketsOf(customer).map((sold) => {
    const { id, kind, billNo, proDate, shopId, due, totalMoney, payMoney } = sold;
    // Nothing is due for a visit with a pass, nor when somebody repays his debt.
    const money = typed(shownMoney(due || totalMoney || payMoney, customer));
    const shop = caption('shopId', shopId, customer);
    const what = kind === 'order' ? '<span>订单</span> · ' : '';
    return `<a href="${ticketLink(kind, id)}"${elsewhere}><b>${what}${typed(sayDay(proDate))} · ${money}</b>
<small>${typed(shop)} · ${escaped(billNo)}</small></a>`;
  });
  const later = keepsCookies() ? '<p>以后的小票也会出现在这里，请收藏此页面。</p>' : '';
  return `${shopHead(customer, `<h2>我的小票</h2>${later}`)}
${tickets.join('') || '<p class="note">还没有小票。</p>'}${keepAddress(ownAddress(customer), nonce)}`;
}

/** The paper of a sale on the phone of who bought there; once he has proved his number, later ones too. */
export function ticketPage({ searchParams }: URL, nonce: string, form?: PageForm) {
  const { record: owner } = linked(searchParams.get('of'), 'sc_user_cust') ?? {};
  if (owner?.ebUserShopId) return atShop(owner, () => ticketsPage(owner, nonce, form));
  const { record: sold } = linked(searchParams.get('ticket'), 'sale', 'order') ?? {};
  // Bills of a shop that has begun anew are no longer there.
  if (!sold?.flag) return customerPage(TITLE, '<header><p>此小票不存在或已失效。</p></header>');
  const address = `${ticketPath}?ticket=${encodeURIComponent(String(searchParams.get('ticket')))}`;
  return atShop(sold, () => paperPage(sold, address, nonce, form));
}

/** Where a phone finds its owner's tickets again. Any other one is asked for a number. */
function ticketsPage(owner: Rec<'sc_user_cust'>, nonce: string, form?: PageForm) {
  const customer = onThisPhone(owner);
  if (customer?.ebUserShopId && !form) {
    const tickets = transaction(() => ownTickets(customer, nonce));
    return customerPage(TITLE, tickets);
  }
  const { html, isDone } = numberSteps({
    address: ownAddress(owner),
    button: '查看我的小票',
    unit: owner,
    purpose: 'ticket',
    form,
    done: (mobile) => ownTickets(takeTickets(mobile, ownerOfShop(owner)), nonce),
  });
  return customerPage(TITLE, isDone ? html : shopHead(owner) + html);
}

function paperPage(sold: Sold, address: string, nonce: string, form?: PageForm) {
  const paper = withNonce(paperPhoto(phonePaper(sold), String(sold.billNo)), nonce);
  const head = shopHead(sold);
  if (!hasKnownBuyer(sold)) return customerPage(TITLE, head + paper);
  const { html: steps, isDone } = numberSteps({
    address,
    button: '查看我的小票',
    unit: sold,
    purpose: 'ticket',
    form,
    done: (mobile) => ownTickets(takeTickets(mobile, ownerOfShop(sold)), nonce),
  });
  if (isDone) return customerPage(TITLE, steps);
  const later = `<h2>以后的小票也在手机上看</h2>${steps}`;
  return customerPage(TITLE, head + (form ? later + paper : paper + later));
}
