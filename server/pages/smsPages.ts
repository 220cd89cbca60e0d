/*
 * Serves the pages on which a shop writes text messages, greets birthdays, keeps templates, buys
 * messages and sets its signature. smsPage checks the user's token, finds the page by its name in
 * PAGES and runs it in a transaction. The settings pages save what a form brings and answer with a
 * script that tells the surrounding application; without usable input they show their form again.
 * Sending is the exception: its receivers are gathered before the transaction begins.
 */
import { Features } from '../../src/core/rights/Features';
import { escaped, script } from '../core/documents/html';
import { fitSizes } from '../core/forms/sizes';
import { reaches, whyUnreached } from '../core/outside';
import { sessionOfPage } from '../core/people/pageTokens';
import { may } from '../core/people/rights';
import { Refusal, type Session } from '../core/people/session';
import { changeSmsBalance, smsBalance } from '../core/people/smsBalance';
import { atShop } from '../core/places/shopClock';
import { transaction } from '../core/records/db';
import { insert } from '../core/records/record';
import { say } from '../core/texts/say';
import {
  STANDARD_GREETING,
  saveSmsConfig,
  smsConfig,
  smsTemplates,
} from '../customer/crowdMessages';
import type { PageForm } from './PageForm';
import { BACK, form, type SmsPage, signField } from './smsForm';
import { receiversOf, smsSendPage } from './smsSendPage';

/** Tells the application, in itself and in a browser's frame. */
function tell(eventType: string, data?: { id: number; content: string }) {
  // "<" in a text would end the script.
  const message = JSON.stringify(JSON.stringify({ eventType, data })).replaceAll('<', '\\u003c');
  // Encoding twice is needed: the inner pass makes the JSON text, the outer one turns that text
  // into a string literal of the script, so the listener receives a string to parse. The '*' is
  // the target origin that a parent window's postMessage takes.
  const own = script(`(window.ReactNativeWebView || window.parent).postMessage(${message}, '*');`);
  return `<p>已保存</p>${own}`;
}

/**
 * The form sends back only the count, and the price is looked up here, so no two packages may
 * share a count.
 */
const PACKAGES = [
  { money: 50, count: 500 },
  { money: 100, count: 1000 },
];

const birthday: SmsPage = (session, sent) => {
  if (sent) {
    // A browser leaves an unticked checkbox out of the form, so a missing isOn switches the
    // greeting off.
    const { isOn, greeting, sign: signature } = sent;
    // The signature field is shown only while none is stored. When it is missing or empty,
    // spreading it adds nothing, and sign is left out of what is saved.
    const own = signature && { sign: String(signature).trim() };
    saveSmsConfig({ greetsBirthdays: isOn === '1', greeting, ...own }, session);
    return tell('saveBirthdayConfig');
  }
  const known = smsConfig(session);
  // The standard greeting steps in only where none is stored; a stored empty text would stay
  // empty.
  const { greetsBirthdays, greeting = say(STANDARD_GREETING) } = known;
  // No message goes out unsigned.
  const signature = known.sign ? '' : `<p>短信签名 ${signField()}</p>`;
  return `<h3>生日祝福</h3>${form(`
<p><label><input type="checkbox" name="isOn" value="1"${greetsBirthdays ? ' checked' : ''}> 生日当天自动发送</label></p>
${signature}<textarea name="greeting" required maxlength="200" rows="4" cols="28">${escaped(greeting)}</textarea>`)}`;
};

const templates: SmsPage = (session, sent) => {
  // A new text comes before a chosen id: it is stored as a template and handed to the application
  // at once, as if picked from the list.
  if (sent?.content) {
    const { id, content } = insert('smsTemplate', { catId: 110, content: sent.content }, session);
    return tell('smsModel', { id, content });
  }
  const known = smsTemplates(session).map(({ id, content }) => ({ id, content }));
  // On the first opening there is no id, Number gives NaN, which equals no id, and the list is
  // shown.
  const chosen = known.find(({ id }) => id === Number(sent?.id));
  if (chosen) return tell('smsModel', chosen);
  const choices = known.map(
    ({ id, content }) =>
      `<p>${escaped(content)}</p><button name="id" value="${id}">使用此模板</button>`,
  );
  return `<h3>短信模板</h3><form method="post">${choices.join('')}</form><h4>新模板</h4>${form(
    '<textarea name="content" required maxlength="300" rows="4" cols="28"></textarea>',
    '保存并使用',
  )}`;
};

const recharge: SmsPage = (session, sent) => {
  // A missing count becomes NaN and finds no package, just as a count that is not offered does;
  // both lead to the choices below.
  const bought = PACKAGES.find(({ count }) => count === Number(sent?.count));
  if (bought) {
    changeSmsBalance(bought.count, `充值${bought.money}元`, session);
    return tell('smsRecharge');
  }
  const choices = PACKAGES.map(
    ({ count, money }) =>
      `<p><button name="count" value="${count}">${count}条短信，${money}元</button></p>`,
  );
  return `<h3>短信充值</h3><p>剩余${smsBalance(session)}条</p><form method="post">${choices.join('')}</form>`;
};

const sign: SmsPage = (session, sent) => {
  // A signature of nothing but spaces counts as not sent, so the stored one stays and the form
  // comes back.
  const text = String(sent?.sign ?? '').trim();
  if (text) {
    saveSmsConfig({ sign: text }, session);
    return tell('saveSmsConfig');
  }
  const { sign: known } = smsConfig(session);
  return `<h3>短信签名</h3>${form(signField(known))}`;
};

const PAGES: Record<string, SmsPage> = {
  '/send/sendSMS': smsSendPage,
  '/send/sendBirthday': birthday,
  '/template/index': templates,
  '/recharge/rechargeIndex': recharge,
  '/base/index': sign,
};

export const smsPagesPath = '/web/amkt/sms';

/** The part of an address behind "#" never reaches a server: the page sends it on. */
const FORWARD = script(`
const [page, query] = location.hash.slice(1).split('?');
if (page) location.replace('${smsPagesPath}/page?page=' + encodeURIComponent(page) + '&' + query);
`);

export const marketPath = '/web/amkt/portal';

/** The first page of the market leads on to the applications in it, of which this server has one. */
export const TO_SMS_PAGE = script(`
const query = new URLSearchParams(location.hash.split('?')[1]);
if (query.get('skipAppCode') === 'textSms') {
  document.body.hidden = true;
  location.replace('${smsPagesPath}/page?page=/send/sendSMS&' + query);
}
`);

/** Asked anew after each wait: meanwhile the user can have logged out, or lost the right. */
function forUser<Page>(token: string, open: (session: Session) => Page): Page | string {
  // The session has to come first, since the right and the reach are both asked for it. Each
  // failed check answers with a text instead of calling open. What open returns, a promise
  // included, is passed on without waiting.
  const session = sessionOfPage(token);
  if (!session) return '<p>页面已过期，请返回后重新打开。</p>';
  if (!may(Features.appMarket.sms, session)) return '<p>您当前暂无该权限</p>';
  if (!reaches('sms', session)) return `<p>${whyUnreached('sms')}</p>`;
  return atShop(session, () => open(session));
}

/** The pages on which a shop settles its text messages; a market of its own has them elsewhere. */
export async function smsPage({ pathname, searchParams }: URL, sent?: PageForm) {
  // Any other address gets the script that moves the part behind "#" into the query and comes back
  // under /page.
  if (!pathname.endsWith('/page')) return FORWARD;
  const token = searchParams.get('mktToken') ?? '';
  return forUser(token, async (user) => {
    const name = searchParams.get('page') ?? '';
    // Asking for own keys keeps names that every object inherits, such as "constructor", from
    // passing as pages.
    if (!Object.hasOwn(PAGES, name)) {
      return '<p>此页面由联网服务提供，本机服务器没有它的内容。</p>';
    }
    try {
      if (sent) fitSizes(sent, user);
      // Gathering receivers has to wait, while the pages run synchronously inside the transaction,
      // so it is done before. The other pages get an empty list.
      const receivers = sent && PAGES[name] === smsSendPage ? await receiversOf(sent, user) : [];
      return transaction(() => forUser(token, (session) => PAGES[name](session, sent, receivers)));
    } catch (error) {
      // Caught out here, a refusal has first passed through the transaction as an error, and only
      // then becomes a text with a way back. Other errors go on to the caller.
      if (!(error instanceof Refusal)) throw error;
      return `<p>${escaped(error.message)}</p>${BACK}`;
    }
  });
}
