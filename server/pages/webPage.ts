import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { CONTROLS, script } from '../core/documents/html';
import { demoLogins } from '../demo/seed';
import { hasLogin } from '../login/accounts';
import { diaryReportPage, ownPagesPath, TO_OWN_PAGE } from './diaryReportPage';
import { merchantServicePage } from './merchantPages';
import type { PageForm } from './PageForm';
import { marketPath, smsPage, smsPagesPath, TO_SMS_PAGE } from './smsPages';
import { smsPayPage } from './smsPayPage';
import { creditsPage } from './tryOnPages';
import { wholesalerPage } from './wholesalerPage';

const DOCUMENTS = new Map([
  ['/web/ipad/wqPrivacy.html', 'privacy'],
  ['/web/agreement/WqServiceAgreement.html', 'agreement'],
  ['/web/helpCenter', 'help'],
  ['/web/quilloH5/qk-webview/prod/index.html', 'help'],
  ['/web/helpCenter/device', 'device'],
]);

// The application shows this page without a header: as in any chat, its own button leads out. Whoever has
// scanned its code came from nowhere.
const SERVICE = `<h3>在线客服</h3><p>这里没有客服人员，使用说明请看“帮助中心”。</p>
<button data-back>返回</button>
${script("if (parent === self && !self.ReactNativeWebView) document.querySelector('button').remove()")}`;
// Nor this one, which the real mall fills.
const MALL_ORDER = `<h3>商城订单</h3><p>订单详情由线上商城提供，本机服务器没有商城。</p>
<button data-back>返回</button>`;
const NO_PAGE = '<p>此页面由联网服务提供，本机服务器没有它的内容。</p>';

function contentOf(url: URL, form?: PageForm) {
  if (url.pathname === '/web/service') return SERVICE;
  if (url.pathname.startsWith('/web/vip/')) return MALL_ORDER;
  if (url.pathname === ownPagesPath) return TO_OWN_PAGE;
  if (url.pathname === '/web/diaryReport') return diaryReportPage(url);
  if (url.pathname.startsWith(smsPagesPath)) return smsPage(url, form);
  if (url.pathname.startsWith(marketPath)) return TO_SMS_PAGE + NO_PAGE;
  if (url.pathname === '/web/wholesaler') return wholesalerPage(url, form ?? {});
  if (url.pathname.startsWith('/web/aigc/')) return creditsPage(url, form);
  const ofMerchantService = merchantServicePage(url, form);
  if (ofMerchantService) return ofMerchantService;
  if (url.pathname !== '/web/smsPay') return NO_PAGE;
  return smsPayPage(url.searchParams.get('token') ?? '', Boolean(form));
}

/** The look of the application, light and dark. */
const STYLE = `<style>
:root { color-scheme: light dark }
body { font: 16px/1.6 system-ui; margin: 15vh 8vw; text-align: center; color: light-dark(#666, #aaa) }
h3, h4 { color: CanvasText } a { color: light-dark(#c9331c, #ff8a73) }
input, select, textarea { box-sizing: border-box; max-width: 100%; padding: 8px 10px; font: inherit;
  border: 1px solid #8886; border-radius: 6px }
button { padding: 8px 24px; font: inherit; border: 0; border-radius: 20px; color: #fff; background: #cc3520 }
</style>`;

/** Whoever works on this computer can start the server, which prints the passwords too. */
function loginsHere() {
  const logins = demoLogins.filter(({ account }) => hasLogin(account));
  if (!logins.length) return '';
  const rows = logins.map(({ who, account }) => `<li>${who}：${account}</li>`);
  return `<p>演示店铺的账号，密码在启动服务器时显示：</p><ul>${rows.join('')}</ul>`;
}

/** `form` is what a button of the page has sent. */
export async function webPage(url: URL, isHere: boolean, form?: PageForm) {
  const document = DOCUMENTS.get(url.pathname);
  if (document) {
    const page = readFileSync(join(__dirname, `${document}.html`), 'utf8').replace(
      '<!-- logins -->',
      isHere ? loginsHere() : '',
    );
    return page.replace(/<script>([\s\S]*?)<\/script>/g, (_whole, code) => script(code));
  }
  return `<!doctype html><html lang="zh"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>Quillo</title>
${STYLE}
<body>${await contentOf(url, form)}${CONTROLS}`;
}
