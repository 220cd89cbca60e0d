import {
  type AiPromptConfig,
  type Channel,
  LINK_HOSTS,
  type Section,
  type StickerFunction,
  sectionsOf,
} from '../../src/stickers/stickerFunctions';
import { escaped, typed } from '../core/documents/html';
import { qrSvg } from '../core/documents/qrSvg';
import { atShop } from '../core/places/shopClock';
import type { Rec } from '../core/records/record';
import { visitorAddress } from '../core/visitorAddress';
import { memberCardAddress } from '../customer/memberCards';
import { leftOf } from '../marketing/claimCoupons';
import { boundSticker, offeredFunctions, unboundCodes } from '../stickers/stickers';
import { countVisit, OPENING } from '../stickers/visits';
import { claimForm, couponPagePath } from './couponPage';
import { couponCard, customerPage, pictureAddress, shopHead } from './customerPage';
import type { PageForm } from './PageForm';

/** What customers open, and the pages to which it leads them. */
export const stickerPagesPath = '/web/amkt/vxtag/';

const picture = (id: string) => `<img src="${pictureAddress(id)}" alt="">`;

/** Names and values; what is typed elsewhere is chosen whole by one tap. */
const values = (entries: [name: string, value?: string][]) =>
  `<dl>${entries
    .filter(([, value]) => value)
    .map(([name, value]) => `<dt>${name}</dt><dd><code>${escaped(value)}</code></dd>`)
    .join('')}</dl>`;

/** Customers write it themselves. */
const aboutText = ({ theme = '', wordCnt = '' }: Partial<AiPromptConfig> = {}) =>
  `${theme && `<p>${typed(theme)}</p>`}${Number(wordCnt) > 0 ? `<p class="note">建议${Number(wordCnt)}字左右</p>` : ''}`;

type Content = (func: StickerFunction<Rec>, sticker: Rec<'touchSticker'>) => string;

const CONTENT: Record<Exclude<Section, 'link'>, Content> = {
  wechat: ({ docId = '', text }) =>
    `<div class="code">${picture(docId)}</div>${text ? `<p>${typed(text)}</p>` : ''}
<p class="note">长按图片识别二维码，或保存后在微信中扫一扫。</p>`,
  shopInfo: ({ shopInfo }) =>
    values([
      ['门店', shopInfo?.shopName],
      ['门店地址', shopInfo?.shopAddr],
    ]),
  content({ aiPromptConfig, aiImages = [] }) {
    const words = (aiPromptConfig?.keyWords ?? []).map((word) => `<span>${typed(word)}</span>`);
    return `${words.length ? `<div class="words">${words.join('')}</div>` : ''}
${aiImages.length ? `<div class="pictures">${aiImages.map(picture).join('')}</div>` : ''}
<p class="note">${aiImages.length ? '长按图片即可保存，再写下您自己的感受。' : '请写下您自己的感受。'}</p>${aboutText(aiPromptConfig)}`;
  },
  suggestions({ suggestions = [] }) {
    if (!suggestions.length) return '';
    const other = suggestions.length > 1 ? '<button type="button">换一条</button>' : '';
    return `<div class="suggested"><p class="note">可以参考这段文字：</p>
${suggestions.map((text) => `<blockquote>${typed(text)}</blockquote>`).join('')}
<button type="button"><span>复制文字</span><span hidden>已复制</span></button>${other}</div>`;
  },
  wifi: ({ wifiInfo }) =>
    values([
      ['Wi-Fi 名称', wifiInfo?.wifiName],
      ['Wi-Fi 密码', wifiInfo?.wifiPassword],
    ]),
  channel({ channel = {} as Channel }) {
    return `<p class="note">在微信视频号中搜索并点赞。</p>${values([
      ['视频号', channel.channelId],
      ['视频', channel.channelVideoId],
    ])}`;
  },
  coupons({ coupons = [] }, sticker) {
    const left = leftOf(coupons);
    if (!left.length) return '<p>优惠券已领完</p>';
    const address = `${couponPagePath}?sticker=${encodeURIComponent(sticker.code)}`;
    return left.map(couponCard).join('') + claimForm(address, sticker);
  },
};

const toCard = ({ shopId }: Rec<'touchSticker'>) =>
  `<a class="button" href="${memberCardAddress(shopId)}">领取会员卡</a>`;

function card(func: StickerFunction<Rec>, sticker: Rec<'touchSticker'>) {
  const { type, title, subTitle, link } = func;
  const heading = `<b>${typed(title)}</b><small>${typed(subTitle)}</small>`;
  if (LINK_HOSTS[type]) {
    return `<a data-func="${type}" href="${escaped(link)}" target="_blank" rel="noopener noreferrer">${heading}</a>`;
  }
  const sections = sectionsOf(type) as Exclude<Section, 'link'>[];
  const content = sections.map((section) => CONTENT[section](func, sticker)).join('');
  return `<details data-func="${type}"><summary>${heading}</summary><section>${content || toCard(sticker)}</section></details>`;
}

/** Each thing that a visitor taps is told once. */
const TELL_TAPS = `const told = new Set();
const tell = ({ dataset: { func } }) => {
  if (told.has(func)) return;
  told.add(func);
  fetch(location.href, { method: 'POST', keepalive: true, body: new URLSearchParams({ func }) });
};
for (const card of document.querySelectorAll('[data-func]')) {
  if (card.tagName === 'A') card.addEventListener('click', () => tell(card));
  else card.addEventListener('toggle', () => card.open && tell(card));
}`;

/** One of the texts is shown, and nobody is asked for another one. Copying works without encryption, too. */
const SUGGEST = `for (const box of document.querySelectorAll('.suggested')) {
  const texts = [...box.querySelectorAll('blockquote')];
  const [copy, other] = box.querySelectorAll('button');
  let shown = Math.floor(Math.random() * texts.length);
  const show = (isCopied) => {
    texts.forEach((text, index) => { text.hidden = index !== shown; });
    copy.firstChild.hidden = isCopied;
    copy.lastChild.hidden = !isCopied;
  };
  show(false);
  other?.addEventListener('click', () => {
    shown = (shown + 1) % texts.length;
    show(false);
  });
  copy.addEventListener('click', () => {
    getSelection().selectAllChildren(texts[shown]);
    show(document.execCommand('copy'));
  });
}`;

/**
 * What stands behind the "#" reaches no server. Who looks at the page within the application is no
 * customer.
 */
const TO_LINK = `const isOwn = self !== top || 'ReactNativeWebView' in window;
location.replace('link?' + (location.hash.split('?')[1] || '') + (isOwn ? '&own=1' : ''));`;

const ownScript = (text: string, nonce: string) => `<script nonce="${nonce}">${text}</script>`;

/** What a sticker's shop offers to whoever holds his phone to it. */
export function stickerPage({ pathname, searchParams }: URL, nonce: string) {
  if (pathname === stickerPagesPath) return customerPage('', ownScript(TO_LINK, nonce));
  const sticker = boundSticker(searchParams.get('code'));
  if (!sticker) return customerPage('碰一碰贴纸', '<header><p>此贴纸还没有启用。</p></header>');
  return atShop(sticker, () => {
    if (!searchParams.has('own')) countVisit(sticker.code, OPENING);
    return offerPage(sticker, nonce);
  });
}

function offerPage(sticker: Rec<'touchSticker'>, nonce: string) {
  const { name, subTitle } = sticker;
  const cards = offeredFunctions(sticker)
    .map((func) => card(func, sticker))
    .join('');
  return customerPage(
    name,
    `${shopHead(sticker, `<h2>${typed(name)}</h2>${subTitle ? `<p>${typed(subTitle)}</p>` : ''}`)}
${cards || '<header><p>店家正在准备内容，请稍后再来。</p></header>'}
${ownScript(
  `${TELL_TAPS}
${SUGGEST}`,
  nonce,
)}`,
  );
}

/** Somebody has tapped one of the things on the page. */
export function countTap({ searchParams }: URL, { func = '' }: PageForm) {
  const sticker = boundSticker(searchParams.get('code'));
  if (!sticker || searchParams.has('own')) return;
  atShop(sticker, () => {
    const isOffered = offeredFunctions(sticker).some(({ type }) => type === func);
    if (isOffered) countVisit(sticker.code, func);
  });
}

export function newStickersPage({ origin }: URL) {
  const cards = unboundCodes().map((code) => {
    const address = visitorAddress(
      { origin },
      `${stickerPagesPath}#/link?code=${encodeURIComponent(code)}`,
    );
    return `<div class="code"><a href="${escaped(address)}">${qrSvg(address)}</a><p><code>${escaped(code)}</code></p></div>`;
  });
  return customerPage(
    '碰一碰贴纸',
    `<style>.code { margin-top: 24px; text-align: center } .code a { width: 240px; margin: 0 auto } .code a::after { content: none }</style>
<header><h1>碰一碰贴纸</h1><p>还没有绑定的贴纸。用应用扫描二维码，或输入下面的编号。</p></header>
${cards.join('') || '<p class="note">没有新的贴纸，请在应用中领取。</p>'}`,
  );
}
