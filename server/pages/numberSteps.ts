import { Validators } from '../../src/core/texts/Validators';
import { push } from '../core/background/push';
import { escaped } from '../core/documents/html';
import { reaches } from '../core/outside';
import { numberMeant } from '../core/people/phoneNumbers';
import { ownerOfShop, Refusal, refuse, type Session } from '../core/people/session';
import { type Purpose, provesNumber, sendCode, WRONG_CODE } from '../core/people/smsCodes';
import { transaction } from '../core/records/db';
import { isProvenHere, keepPhone, onThisPhone } from '../customer/ownPage';
import { ownerOfNumber } from '../marketing/claimant';
import type { PageForm } from './PageForm';

interface Steps {
  /** The page on which they begin. */
  address: string;
  /** What the buttons say: what he comes for. */
  button: string;
  /** Whose page it is: there he types numbers as at home. */
  unit: Pick<Session, 'unitId'>;
  purpose?: 'claim' | 'card' | 'ticket';
  /** What he has sent. */
  form?: PageForm;
  /** Somebody else than the one whom the phone knows. */
  isOther?: boolean;
  /** Does it for whoever has proved his number; says what the page shows then. */
  done(mobile: string): string;
}

export const said = (text: string) => `<p role="status">${escaped(text)}</p>`;

/** The first of the steps asks for the number; the code that is sent to it follows on the next page. */
export const numberForm = (
  address: string,
  button: string,
  mobile = '',
) => `<form method="post" action="${escaped(address)}">
<label>手机号<input name="mobile" type="tel" autocomplete="tel-national" value="${escaped(mobile)}" required></label>
<button>${button}</button></form>`;

const codeForm = (mobile: string, address: string, button: string, isSent: boolean) => {
  const number = `<input name="mobile" type="hidden" value="${escaped(mobile)}">`;
  const where = '<p class="note">店员可在客户详情或优惠券页上看到</p>';
  const again = `<p class="note">没有收到？一分钟后可以重新发送。</p>
<button class="plain">重新发送</button>`;
  return `<form method="post">${number}<p class="note">${isSent ? '验证码已发送到' : '请向店员要验证码'}</p><b>${escaped(mobile)}</b>
<label>验证码<input name="code" inputmode="numeric" autocomplete="one-time-code" required autofocus></label>
<button>${button}</button></form>
<form method="post" class="ways">${number}${isSent ? again : where}
<a class="plain" href="${escaped(address)}">更换手机号</a></form>`;
};

/** Why it can't be done, in words for the customer. */
function tried(deed: () => string): { text: string; isRefused?: boolean } {
  try {
    return { text: transaction(deed) };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return { text: error.message, isRefused: true };
  }
}

/** Eleven digits are expected of mainland numbers alone, which begin with a 1. */
const isNumber = (mobile: string) =>
  mobile.startsWith('1')
    ? Validators.isPhoneNumber(mobile)
    : Validators.isAnyPhone(mobile) && Number(mobile) > 0;

/** Where no message reaches him, the shop's people see the code, and whose number it is. */
function send(mobile: string, purpose: Purpose, { unitId }: Steps['unit']) {
  if (!isNumber(mobile)) refuse('手机号不正确');
  sendCode(mobile, purpose, { unitId });
  if (!reaches('sms', { unitId })) push({ type: 'KZMessageQuilloIndexUpdate' }, { unitId });
  return '';
}

/** The steps in which a customer shows whose number he types, up to what he came for. A phone shows it once. */
export function numberSteps(steps: Steps) {
  const { address, button, unit, purpose = 'claim', form, isOther, done } = steps;
  const open = (html: string) => ({ html, isDone: false });
  if (!form) return open(numberForm(address, button, isOther ? '' : onThisPhone(unit)?.mobile));
  const mobile = numberMeant(form.mobile, unit);
  const { code } = form;
  let isProven = isProvenHere(mobile, unit);
  const { text, isRefused } = tried(() => {
    if (!isProven && !code) return send(mobile, purpose, unit);
    if (!isProven) provesNumber(mobile, code, purpose, unit);
    isProven = true;
    return done(mobile);
  });
  const owner = isProven && ownerOfNumber(mobile, ownerOfShop(unit));
  if (owner) keepPhone(owner);
  if (isProven && !isRefused) return { html: text, isDone: true };
  const next = codeForm(mobile, address, button, reaches('sms', unit));
  if (!isRefused) return open(next);
  // A code that was mistyped still holds; for anything else he begins anew.
  return open(said(text) + (text === WRONG_CODE ? next : numberForm(address, button, mobile)));
}
