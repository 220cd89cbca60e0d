import { playServices } from '../core/outside';
import { answerPhone } from '../core/people/phoneCookies';
import type { Form } from '../core/people/session';
import { sentCode } from '../core/people/smsCodes';
import type { Rec } from '../core/records/record';
import { sayingIn } from '../core/texts/say';
import { keepPhone } from '../customer/ownPage';
import { customerPages } from './customerPages';
import { inLanguageOf } from './inLanguageOf';

// Codes and messages reach it.
playServices('sms');

const PURPOSES = [
  ['memberCard', 'card'],
  ['eTicket', 'ticket'],
] as const;

/** A phone that no page knows yet, or this customer's own. It keeps what it is told to keep. */
export function newPhone(owner?: Rec<'sc_user_cust'>) {
  let cookies = '';
  let shown = '';

  function answered<T>(work: () => T) {
    const { answer, kept } = answerPhone(cookies, work);
    if (kept.size) cookies = Array.from(kept, (one) => one.join('=')).join('; ');
    return answer;
  }

  /** What it shows, without styles; the paper is a picture. Without an address it loads the page anew. */
  function open(address = shown, form?: Form, language = 'zh') {
    const url = new URL(address, 'http://shop.test');
    const page = answered(() =>
      sayingIn(language, () => customerPages[url.pathname](url, 'n', form)),
    );
    shown = /replaceState\(null, '', "([^"]+)/.exec(page)?.[1] ?? address;
    return decodeURIComponent(inLanguageOf(language, page).replace(/<style[\s\S]*?<\/style>/g, ''));
  }

  /** Types a number there, and the code that comes to it. */
  function prove(address: string, mobile: string) {
    open(address, { mobile });
    const [, purpose = 'claim'] = PURPOSES.find(([page]) => address.includes(page)) ?? [];
    return open(address, { mobile, code: sentCode(mobile, purpose) });
  }

  if (owner) answered(() => keepPhone(owner));
  return { open, prove };
}

export type TestPhone = ReturnType<typeof newPhone>;
