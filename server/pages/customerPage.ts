import { escaped, typed } from '../core/documents/html';
import type { Session } from '../core/people/session';
import { inMoneyOf } from '../core/places/currencies';
import { caption } from '../core/records/captions';
import { dateText, find, type Rec } from '../core/records/record';
import { sayDay } from '../core/texts/say';
import { styleOf } from '../goods/styles';
import { COUPON_VALIDITY, type CouponTerms, couponTitle } from '../marketing/couponKinds';
import { termsOf } from '../marketing/promotions';

const STYLE = `<style>
:root { color-scheme: light dark; --text: #1f2328; --note: #686e77; --page: #f4f5f7; --card: #fff; --accent: #cb361f }
@media (prefers-color-scheme: dark) { :root { --text: #f1f2f4; --note: #9ca2ab; --page: #111214; --card: #1c1e21; --accent: #f16e57 } }
* { box-sizing: border-box }
body { margin: 0 auto; padding: 32px 16px; max-width: 520px; font: 16px/1.5 system-ui; color: var(--text);
  background: var(--page); overflow-wrap: anywhere }
h1 { margin: 0; font-size: 24px; text-align: center }
p { margin: 8px 0 0 } header p, footer, small, .note { color: var(--note) }
header { margin-bottom: 24px; text-align: center; text-wrap: balance } footer { margin-top: 24px; text-align: center; font-size: 14px }
header:only-of-type p:only-child { margin-top: 30vh; font-size: 18px }
h2 { margin: 24px 0 0; font-size: 18px; text-align: center }
details, a { display: block; margin-top: 12px; border-radius: 14px; color: inherit; background: var(--card) }
summary, a { padding: 16px; list-style: none; cursor: pointer; text-decoration: none; border-radius: 14px }
summary::-webkit-details-marker { display: none }
summary::after, a::after { content: '›'; float: right; margin-top: -36px; font-size: 24px; color: var(--note) }
details[open] summary::after { transform: rotate(90deg) }
b { display: block; padding-right: 24px; font-weight: 600 } small { display: block; padding-right: 24px; min-height: 21px; font-size: 14px }
section { padding: 0 16px 16px } dt { margin-top: 10px; font-size: 14px; color: var(--note) } dl, dd { margin: 0 }
code { font: 600 18px/1.5 ui-monospace, monospace; user-select: all }
img { max-width: 100%; border-radius: 8px } .code img { display: block; width: 220px; margin: 0 auto; background: #fff }
.logo { width: 64px; height: 64px; margin-bottom: 8px; border-radius: 16px; object-fit: cover }
.pictures { display: grid; grid-template-columns: repeat(3, 1fr); gap: 8px; margin-top: 12px } .coupon .pictures { margin: 0 0 10px }
.pictures img { width: 100%; aspect-ratio: 1; object-fit: cover }
.words span { display: inline-block; margin: 8px 8px 0 0; padding: 2px 10px; border-radius: 12px; background: var(--page) }
.coupon { margin-top: 10px; padding: 12px; border-radius: 10px; border: 1px dashed var(--accent); background: var(--card) }
.coupon span { display: block; font-size: 22px; font-weight: 600; color: var(--accent) }
form { margin-top: 16px } label { display: block; margin-top: 10px }
input, button { width: 100%; min-height: 44px; margin-top: 10px; padding: 8px 14px; font: inherit;
  color: inherit; background: var(--page); border: 1px solid var(--note); border-radius: 10px } label input { margin-top: 4px }
button, .button { color: #fff; background: #cc3520; border: 0; border-radius: 22px } [role=status] { margin: 16px 0; text-align: center }
.button { padding: 10px; text-align: center } .button::after, .plain::after { content: none }
.suggested blockquote { margin: 8px 0 0; padding: 12px; border-radius: 10px; white-space: pre-wrap; background: var(--page) }
.plain { display: inline-block; width: auto; padding: 10px; color: var(--accent); background: none }
.ways { text-align: center } .ways p { margin-bottom: -4px }
</style>`;

/** What a form has led to is found again under this address: by reloading, or as a bookmark. */
export const keepAddress = (address: string, nonce: string) =>
  `<script nonce="${nonce}">history.replaceState(null, '', ${JSON.stringify(address)});</script>`;

/** A page that a shop's customers open on their phones. */
export const customerPage = (
  title: string,
  body: string,
) => `<!doctype html><html lang="zh"><meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1"><title>${escaped(title)}</title>${STYLE}
<body>${body}`;

export const pictureAddress = (id: unknown) =>
  `/doc/stream/${escaped(encodeURIComponent(String(id ?? '')))}!org`;

type Place = Pick<Session, 'unitId' | 'shopId'>;

/** Picture and name of the shop whose page it is, and what stands below them. */
export function shopHead({ unitId, shopId }: Place, below = '') {
  const logo = find('shop', shopId, { unitId })?.logoFileId;
  const picture = logo ? `<img class="logo" src="${pictureAddress(logo)}" alt="">` : '';
  const name = typed(caption('shopId', shopId, { unitId }));
  return `<header>${picture}<h1>${name}</h1>${below}</header>`;
}

const PERIODS = ['年', '个月', '天', '小时'];

function validity(coupon: Rec<'coupon'>) {
  const { effectPeriodType, effectiveDate, expiresDate } = coupon;
  const { receiveEffectPeriod: count, receiveEffectPeriodUnit: unit = 2 } = coupon;
  const type = Number(effectPeriodType ?? COUPON_VALIDITY.fromReceipt);
  const days = [effectiveDate, expiresDate].map(sayDay);
  if (type === COUPON_VALIDITY.fixedDays) return days.join(' ~ ');
  if (type === COUPON_VALIDITY.birthday) return '生日期间可用';
  return `领取后${count}${PERIODS[unit] ?? '天'}内有效`;
}

type Promised = CouponTerms & Pick<Session, 'unitId'>;

const RANGES: Record<number, string> = { 2: '特价货品除外', 3: '限部分货品' };

/** Where it holds, and for which goods, unless that is everywhere and for all. */
function limits({ shopIds = [], spuRange, unitId }: Promised) {
  const shops = shopIds.map((id: number) => caption('shopId', id, { unitId })).filter(Boolean);
  return [RANGES[spuRange], shops.length && `适用门店：${typed(shops.join('、'))}`].filter(Boolean);
}

const MOST_PICTURES = 3;

/** Some of the goods, where it holds for a few only. */
function goodsPictures({ spuRange, spuList = [], unitId }: Promised) {
  if (spuRange !== 3) return '';
  const shown = spuList
    .map(({ spuId }: { spuId: number }) => styleOf(spuId, { unitId }))
    .filter((style?: Rec<'dres_style'>) => style?.flag === 1 && style.docId)
    .slice(0, MOST_PICTURES)
    .map(({ docId }: Rec<'dres_style'>) => {
      const [picture] = String(docId).split(',');
      return `<img src="${pictureAddress(picture)}" alt="">`;
    });
  return shown.length ? `<div class="pictures">${shown.join('')}</div>` : '';
}

/** What it takes off, in the money of the shop that gives it, and when, where and for what it holds. */
function cardOf(coupon: Promised, title: string, days: string[]) {
  const worth = inMoneyOf(coupon, () => couponTitle(coupon));
  const notes = [...days.map(escaped), ...limits(coupon)];
  return `<div class="coupon">${goodsPictures(coupon)}<b>${typed(title)}</b>${worth === title ? '' : `<span>${escaped(worth)}</span>`}
${notes.map((text) => `<p class="note">${text}</p>`).join('')}</div>`;
}

export const couponCard = (coupon: Rec<'coupon'>) =>
  cardOf(coupon, coupon.title, [validity(coupon)]);

/** One that he has already. */
export function heldCouponCard(own: Rec<'custCoupon'>, session: Session) {
  const [begin, end] = [own.effectiveDate, own.expiresDate].map((date) =>
    String(date ?? '').slice(0, 10),
  );
  const days = [
    begin > dateText() ? `${sayDay(begin)}起可用` : '',
    end && `有效期至${sayDay(end)}`,
  ];
  const coupon = termsOf(own, session);
  if (!coupon) return '';
  const { unitId } = session;
  return cardOf({ ...coupon, unitId }, own.title || coupon.title, days.filter(Boolean));
}
