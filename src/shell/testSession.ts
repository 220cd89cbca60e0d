import { vi } from 'vitest';
import { call } from '../../server/call';
import { answerInTest } from '../../server/contract/testContract';
import { openDemoShop } from '../../server/demo/demoShop';
import type { demoLogins } from '../../server/demo/seed';

export type Fate = 'arrives' | 'lost' | 'answerLost' | 'refused';

/** The local server behind a network that a test can disturb. */
export const server = {
  calls: [] as string[],
  /** The same with their parameters. */
  questions: [] as string[],
  fate: (_apiKey: string): Fate => 'arrives',

  reset() {
    server.calls = [];
    server.questions = [];
    server.fate = () => 'arrives';
  },
};

async function connect() {
  const { NetClient } = await import('../net/NetClient');
  NetClient.setRequestConfig({
    adapter: async (config) => {
      const form = Object.fromEntries(new URLSearchParams(String(config.data)));
      // Usage statistics.
      if (!form.apiKey) return { code: 0 };
      server.calls.push(form.apiKey);
      server.questions.push(JSON.stringify(form));
      const fate = server.fate(form.apiKey);
      const isHeard = fate === 'arrives' || fate === 'answerLost';
      const reply = isHeard && answerInTest(form, (read) => call(read, 'http://shop.test'));
      if (fate === 'lost' || fate === 'answerLost') {
        throw new Error('The connection was cut');
      }
      const data = reply || { code: -1, msg: '暂时不能使用', data: null };
      return JSON.parse(JSON.stringify(data));
    },
  });
}

/** The application's code as after a start: the device's storage and the server go on. */
export async function startApp() {
  vi.resetModules();
  (await import('../core/usage/AppLogger')).setupLogger();
  await connect();
  await import('./RootStore');
  return (await import('../core/stores')).stores;
}

/** A demonstration shop; loading the code for the first time takes a while. */
export async function openTestSession() {
  openDemoShop({ styles: 5, customers: 5, sales: 0 });
  await startApp();
  await import('./businessStores');
}

const QUIET_ROUNDS = 5;
/** What a machine that stood still for a moment has left to do takes turns, however long it took. */
const TURNS = 50;

/** Until nobody asks the server any more: on a busy machine there are pauses between questions. */
export async function settle() {
  // Home has its figures.
  (await import('../core/renewals')).releaseRenewals();
  const { kvStore } = await import('../platform/kvStore');
  for (let quiet = 0; quiet < QUIET_ROUNDS; ) {
    const before = server.calls.length;
    // They last as long as what may happen in between: code that comes, and the device's storage.
    await vi.dynamicImportSettled();
    await kvStore.set('pause', '');
    await new Promise((resolve) => setTimeout(resolve, 20));
    for (let turn = 0; turn < TURNS; turn++) await new Promise((resolve) => setImmediate(resolve));
    quiet = before === server.calls.length ? quiet + 1 : 0;
  }
}

export async function logIn({ account, password }: (typeof demoLogins)[0], unitId = 1) {
  const { stores } = await import('../core/stores');
  const { fetchBusinessServerURL } = await import('../login/businessServer');
  const { loginWithPwd } = await import('../login/sessionSvc');
  const { urls, clusterId } = await fetchBusinessServerURL(account);
  stores.commonStore.setBaseUrl(urls, clusterId);
  stores.commonStore.setUnitId(unitId);
  const { data } = await loginWithPwd(account, password, unitId);
  await stores.userStore.saveUser(data);
  await stores.startSync();
  await settle();
}
