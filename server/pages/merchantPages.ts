import { randomUUID } from 'node:crypto';
import { FlagCode } from '../../src/finance/onlinePay/FlagCode';
import { merchantsOf } from '../bill/payee';
import { callAs } from '../call';
import { escaped, script, typed } from '../core/documents/html';
import { sessionOfPage } from '../core/people/pageTokens';
import type { Session } from '../core/people/session';
import { shownMoney } from '../core/places/shownMoney';
import { sampleCardsPage, sampleCardsPath } from '../finance/sampleCards';
import { cardsToSign, signBankContract } from '../finance/wallet';
import { bankAccountChoice } from './bankAccountChoice';
import type { PageForm } from './PageForm';

const EXPIRED = '<p>页面已过期，请返回后重新打开。</p>';

/** A button that the application answers, in the application itself and in a browser's frame. */
const telling = (eventName: string, text: string) =>
  `<button data-event-name="${eventName}">${text}</button>`;

const aboutOnlinePay = () => `<h3>在线支付</h3>
<p>顾客扫码付款，货款自动记账，并可提现到银行卡。</p>${telling('openOnlinPay', '立即开通')}`;

const aboutWechatCard = () => `<h3>微信会员卡</h3>
<p>完成商户认证后，顾客可在微信卡包中使用本店会员卡。</p>${telling('wxCardDescConfirm', '去认证')}`;

const STATES: Record<number, string> = {
  [FlagCode.Invalid]: '已失效',
  [FlagCode.Auditing]: '审核中',
  [FlagCode.Failed]: '审核未通过',
  [FlagCode.Passed]: '已开通',
  [FlagCode.NotGranted]: '待授权',
  [FlagCode.NotSigned]: '待签约',
};

/** Whoever waits for the answer reads it where he waits. */
const LOOK_AGAIN = script('setTimeout(() => location.reload(), 5000);');

/** The merchant service's own page: what it knows, and the way to the application's forms. */
function merchantPage(session: Session) {
  const merchants = merchantsOf(session).filter(({ state }) => state !== 0);
  const known = merchants.map(
    ({ id, state, reason }) => `<p>商户 ${id}：${STATES[state]}</p><p>${typed(reason)}</p>`,
  );
  const isOpen = merchants.some(({ state }) => state === FlagCode.Passed);
  const isWaiting = merchants.some(({ state }) => state === FlagCode.Auditing);
  const invitation = isOpen || isWaiting ? '' : telling('applyForMerchant', '填写开通资料');
  const documents = isOpen || isWaiting ? '' : '<p>请准备身份证、店铺照片和结算银行卡。</p>';
  return `<h3>开通在线支付</h3>${known.join('')}${documents}${invitation}${isWaiting ? LOOK_AGAIN : ''}`;
}

function walletPage(session: Session, form?: PageForm) {
  const ask = (apiKey: string, fields: PageForm = {}) => callAs(session, apiKey, fields);
  const { code, msg, data } = ask('vx-mdm-merchant-walletInfo');
  if (code !== 0) return `<p>${escaped(msg)}</p>`;
  if (!data.isOpen) return '<p>当前门店未开通在线支付。</p>';
  const { balance } = data;
  if (balance === undefined) return '<h3>钱包</h3><p>余额 ***</p>';
  const { status, signUrl, signData } = ask('vx-mdm-merchant-getSignContract').data ?? {};
  if (status === 0) {
    const address = `/web/bankSign?action=${signUrl}&formData=${signData}`;
    return `<h3>钱包</h3><p>余额 ${shownMoney(balance, session)}</p><p><a href="${address}">签约提现银行卡</a></p>`;
  }
  const done = form && ask('vx-mdm-merchant-finCashBill-create', form);
  const told = done && `<p>${done.code === 0 ? '提现已提交' : escaped(done.msg)}</p>`;
  const left = done?.code === 0 ? ask('vx-mdm-merchant-walletInfo').data.balance : balance;
  const canWithdraw = left > 0 && status === 1;
  const button = `<form method="post"><input type="hidden" name="money" value="${left}">
<input type="hidden" name="hashKey" value="${randomUUID()}"><p>${bankAccountChoice('到账账户', 'ownAccountId', session)}</p><button>全部提现</button></form>`;
  return `<h3>钱包</h3><p>余额 ${shownMoney(left, session)}</p>${told ?? ''}${canWithdraw ? button : ''}`;
}

/** What stands behind the "#" reaches no server. */
const TO_SERVER = script(`
const [name, query] = location.hash.replace('#/', '').split('?');
location.replace('/web/merchantPage?page=' + name + '&' + query);
`);

function signPage(token: string, isPressed: boolean) {
  const cards = cardsToSign(token);
  if (!cards) return '<p>签约已失效，请返回后重试。</p>';
  if (isPressed) {
    signBankContract(token);
    return '<p>签约成功。</p>';
  }
  const former = cards.former && `<p>收款银行卡已更换，原卡：${typed(cards.former)}</p>`;
  return `<h3>提现银行卡签约</h3><p>收款银行卡：${typed(cards.card)}</p>${former ?? ''}
<form method="post"><button>同意并签约</button></form>`;
}

/** The pages of the merchant service and of the bank, by their path; nothing for any other. */
export function merchantServicePage({ pathname, searchParams }: URL, form?: PageForm) {
  const asHolder = (show: (session: Session) => string) => {
    const session = sessionOfPage(searchParams.get('token') ?? '');
    return session ? show(session) : EXPIRED;
  };
  switch (pathname) {
    case '/web/jump/wxCardDesc':
      return aboutWechatCard();
    case '/web/openOnlinePayDesc':
      return aboutOnlinePay();
    case '/web/wallet':
      return asHolder(merchantPage);
    case '/web/merchant/':
    case '/web/merchant':
      return TO_SERVER;
    case '/web/merchantPage':
      if (searchParams.get('page') === 'collectionSubCode') {
        return '<p>收款码由银行寄送，本机服务器没有收款码。</p>';
      }
      return asHolder((session) =>
        searchParams.get('page') === 'walletHome'
          ? walletPage(session, form)
          : merchantPage(session),
      );
    case '/web/bankSign':
      return signPage(searchParams.get('formData') ?? '', Boolean(form));
    case '/web/payAgreement':
      return '<h3>在线支付服务协议</h3><p>本机服务器仅供演示，不产生真实的资金往来。</p>';
    case sampleCardsPath:
      return sampleCardsPage();
  }
}
