import { heldMoney } from '../../src/customer/heldMoney';
import zhHansCn from '../../src/resource/texts/zhHansCn';
import { balancesOf, keepsDebtApart } from '../bill/billMoney';
import { escaped, typed } from '../core/documents/html';
import { qrSvg } from '../core/documents/qrSvg';
import { linked } from '../core/people/customerLinks';
import { isApart, isKnownTo } from '../core/people/knownTo';
import { keepsCookies } from '../core/people/phoneCookies';
import { ownerOfShop, type Session } from '../core/people/session';
import { inMoneyOf } from '../core/places/currencies';
import { atShop } from '../core/places/shopClock';
import { shownMoney } from '../core/places/shownMoney';
import { caption } from '../core/records/captions';
import { find, type Rec } from '../core/records/record';
import { say, sayCount } from '../core/texts/say';
import { builtInTemplates, cardOfShop, memberCardAddress } from '../customer/memberCards';
import { onThisPhone } from '../customer/ownPage';
import { paidRankOf } from '../customer/runningRanks';
import { takeCard } from '../customer/takeCard';
import { usableCards } from '../customer/timesCards';
import { stillUsable } from '../marketing/heldCoupons';
import { openDeposits } from '../orders/orderDeliveries';
import { cardHistory } from './cardHistory';
import { customerPage, heldCouponCard, keepAddress, pictureAddress } from './customerPage';
import { numberSteps } from './numberSteps';
import type { PageForm } from './PageForm';

const TITLE = '会员卡';

/** Behind the address of a card: here somebody else takes his than the one whose phone it is. */
const FOR_OTHER = '&other=1';

const STYLE = `<style>
.card { position: relative; overflow: hidden; display: flex; gap: 12px; padding: 16px; aspect-ratio: 315 / 190; border-radius: 14px;
  color: #fff; background: #2b2d42 center / cover; text-shadow: 0 1px 3px #0009 }
.card img { width: 44px; height: 44px; border-radius: 22px; object-fit: cover }
.card b { padding: 0; font-size: 18px } .card span { position: absolute; left: 16px; bottom: 14px }
.till { margin: 16px 0; padding: 12px; border-radius: 14px; text-align: center; color: #222; background: #fff }
.till svg { display: block; width: 200px; margin: 0 auto }
.has { display: flex; flex-wrap: wrap; gap: 8px; text-align: center } .has div { flex: 1 1 30%; padding: 12px 4px; border-radius: 14px; background: var(--card) }
.has dt { margin: 0 } .has dd { font-weight: 600 }
</style>`;

function face(session: Session, below = '') {
  const card = cardOfShop(0, session);
  const template = builtInTemplates.find(({ id }) => id === card?.modelId) ?? builtInTemplates[0];
  const name = card?.shopName || caption('shopId', session.shopId, session);
  const logoId = card?.logoDocId || find('shop', session.shopId, session)?.logoFileId;
  const logo = logoId ? `<img src="${pictureAddress(logoId)}" alt="">` : '';
  const background = pictureAddress(card?.modelDocId || template.docId);
  return `${STYLE}<div class="card" style="background-image: url(${background})">${logo}
<b>${typed(name)}</b><span>${typed(below)}</span></div>`;
}

/** What he has, as far as the shop's card shows it. */
function holdings(customer: Rec<'sc_user_cust'>, session: Session) {
  const { showBal = 1, showScore = 1 } = cardOfShop(0, session)?.setting ?? {};
  const { score, ...own } = balancesOf(customer.id, session);
  const deposit = openDeposits(customer.id);
  const held = { ...own, orderRestMoney: deposit };
  const sums = Number(showBal) ? heldMoney(held, keepsDebtApart(session)) : [];
  const rank = caption('rank', customer.rank, session);
  const rows = [
    ['等级', paidRankOf(customer.id, session)?.name ?? rank],
    ['积分', Number(showScore) && sayCount(score)],
    ...sums.map(({ title, money }) => [zhHansCn[title], shownMoney(money, session)]),
    [say('定金'), sums.length && deposit && shownMoney(deposit, session)],
  ];
  const shown = rows.filter(([, value]) => value).map(([name, value]) => [name, typed(value)]);
  const visits = usableCards(customer.id, session).map(({ title, left }) => [
    typed(title),
    `剩${left}次`,
  ]);
  return `<dl class="has">${[...shown, ...visits]
    .map(([name, value]) => `<div><dt>${name}</dt><dd>${value}</dd></div>`)
    .join('')}</dl>`;
}

function ownCard(customer: Rec<'sc_user_cust'>, session: Session, nonce: string) {
  const { id: custId, userName, cardNo, mobile } = customer;
  // The till reads his number too: cards of the mall have none that it knows.
  const code = String(cardNo || mobile);
  const address = memberCardAddress(session.shopId);
  return inMoneyOf(
    session,
    () => `${face(session, userName)}
<div class="till">${qrSvg(code)}<code>${escaped(code)}</code><p>结账时请出示此码</p></div>
${holdings(customer, session)}
${stillUsable(custId, session)
  .map((own) => heldCouponCard(own, session))
  .join('')}
${cardHistory(customer, cardOfShop(0, session)?.setting ?? {}, session)}
${keepsCookies() ? '<footer>收藏此页面，下次可直接打开会员卡。</footer>' : ''}
<p class="ways"><a class="plain" href="${address}${FOR_OTHER}">不是您的会员卡？</a></p>${keepAddress(address, nonce)}`,
  );
}

/** Where customers take a shop's card, and find it again. */
export function memberCardPage({ searchParams }: URL, nonce: string, form?: PageForm) {
  const { record: shop } = linked(searchParams.get('shop'), 'shop') ?? {};
  const session = shop && ownerOfShop({ ...shop, shopId: shop.id });
  if (!session || shop.flag !== 1) {
    return customerPage(TITLE, '<header><p>此会员卡不存在或已停止领取。</p></header>');
  }
  return atShop(session, () => {
    const isOther = searchParams.has('other');
    const known = form || isOther ? undefined : onThisPhone(shop);
    const isOfShop = known && (isKnownTo(known, shop.id) || !isApart('sc_user_cust', session));
    return isOfShop && Number(known.vipId)
      ? customerPage(TITLE, ownCard(known, session, nonce))
      : takingPage(shop, nonce, isOther, form);
  });
}

function takingPage(shop: Rec<'shop'>, nonce: string, isOther: boolean, form?: PageForm) {
  const session = ownerOfShop({ ...shop, shopId: shop.id });
  const { html: steps, isDone } = numberSteps({
    address: memberCardAddress(shop.id) + (isOther ? FOR_OTHER : ''),
    button: '领取会员卡',
    unit: shop,
    purpose: 'card',
    form,
    isOther,
    done: (mobile) => ownCard(takeCard(shop, mobile), session, nonce),
  });
  const worth = '<p class="note">结账时出示会员卡，优惠券也在卡上</p>';
  return customerPage(TITLE, isDone ? steps : face(session) + worth + steps);
}
