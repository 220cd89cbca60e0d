import { randomUUID } from 'node:crypto';
import type { Outgoing } from '../src/net/NetClient';
import { call } from './call';
import { answerInTest } from './contract/testContract';
import type { Form } from './core/people/session';
import { closeDb } from './core/records/db';
import { testControl } from './core/testControl';
import { openDemoShop } from './demo/demoShop';
import { demoLogins, type SeedOptions } from './demo/seed';
import { methods } from './methods';
import { topUpPage } from './pages/topUpPage';

const SMALL: SeedOptions = { styles: 24, customers: 12, sales: 0 };

/** Opens a small demonstration shop. A test file has one at a time. */
export function openTestShop(options: Partial<SeedOptions> = {}) {
  openDemoShop({ ...SMALL, ...options });
  testControl.start(true);
}

export { closeDb as closeTestShop };

/** Puts the server behind the HTTP client, without a port: `setRequestConfig({ adapter })`. */
export const localAdapter = async ({ url, data = '', signal }: Outgoing) => {
  const form = Object.fromEntries(new URLSearchParams(String(data)));
  const { delayMs, drop, refuse, code = -1 } = testControl.take(form.apiKey, form);
  if (delayMs) {
    await new Promise((resolve) => {
      setTimeout(resolve, delayMs);
      signal.addEventListener('abort', resolve);
    });
  }
  if (signal.aborted) throw new Error('The request was broken off');
  // Usage statistics name no method.
  const answer = () =>
    form.apiKey ? answerInTest(form, (read) => call(read, 'http://localhost', url)) : {};
  const reply = refuse || drop === 'before' ? { code, msg: refuse } : answer();
  if (drop) throw new Error('socket hang up');
  return reply;
};

/** In tests each call that writes is a save of its own, unless its form says which one it is. */
export function saveKey(apiKey: string, jsonParam: unknown) {
  const { hashKey, main } = (jsonParam ?? {}) as Form;
  return methods[apiKey]?.isAllowed && !hashKey && !main ? { hashKey: randomUUID() } : {};
}

/** Logs somebody in and gives the calls that this person makes. */
export function logIn(account = demoLogins[0].account, password = demoLogins[0].password) {
  const login = call({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile: account, password });
  if (login.code !== 0) throw new Error(login.msg);
  const { sessionId } = login.data;
  const post = (apiKey: string, jsonParam: unknown = {}, fields: Form = {}) =>
    call({
      apiKey,
      sessionId,
      jsonParam: JSON.stringify(jsonParam),
      ...saveKey(apiKey, jsonParam),
      ...fields,
    });
  return {
    record: login.data as Form,
    post,
    /** The answer's data; a refusal is an error. */
    ask(apiKey: string, jsonParam?: unknown, fields?: Form): Form {
      const reply = post(apiKey, jsonParam, fields);
      if (reply.code !== 0) throw new Error(`${apiKey}: ${reply.msg}`);
      return reply.data;
    },
  };
}

/** Opens the page behind the code of a refund without cover, and pays what it asks for. */
export function payTopUp(rechargeUrl: string) {
  const token = rechargeUrl.split('token=')[1];
  const [, money] = /value="(.+?)"/.exec(topUpPage(token)) ?? [];
  return topUpPage(token, { money });
}
