/*
 * Runs whole copies of the app side by side in one test process, all asking one server that lives
 * in the same process. A start loads the client modules afresh, sets network, alerts and sounds so
 * that a test can steer them, and logs somebody in. Requests pass through answer and pushed events
 * through listen, and both fail while isOff is set. Clock, storage stub and module registry are
 * global, so the order in which devices start and sleep matters.
 */
import { expect, vi } from 'vitest';
import * as server from '../../server/call';
import * as contract from '../../server/contract/testContract';
import { listen } from '../../server/core/background/push';
import * as db from '../../server/core/records/db';
import * as ledger from '../../server/core/records/ledger';
import * as record from '../../server/core/records/record';
import * as demoShop from '../../server/demo/demoShop';
import * as seed from '../../server/demo/seed';
import * as seedActivities from '../../server/demo/seedActivities';
import * as testShop from '../../server/testShop';
import { Features } from '../core/rights/Features';
import type { DeviceTill } from './DeviceTill';
import type { Shop } from './openTill';

/** All devices ask one server: the code of a device doesn't bring another one. */
const SERVER = {
  '../../server/call': server,
  '../../server/contract/testContract': contract,
  '../../server/core/records/db': db,
  '../../server/core/records/ledger': ledger,
  '../../server/core/records/record': record,
  '../../server/demo/demoShop': demoShop,
  '../../server/demo/seed': seed,
  '../../server/demo/seedActivities': seedActivities,
  '../../server/testShop': testShop,
};

const PEOPLE = { owner: '13800000001', manager: '13800000002', cashier: '13800000003' };
export type Who = keyof typeof PEOPLE;

const HOUR_MS = 3_600_000;
const DAY_MS = 24 * HOUR_MS;

/** What becomes of a question on its way. */
type Fate = 'arrives' | 'lost' | 'answerLost';

/** The whole application on a device of its own, with its storage, its copy of the shop and its line. */
export class Device {
  private code!: Awaited<ReturnType<Device['load']>>;
  /**
   * Made once for the device and kept through restart, so cached data outlives the modules, which
   * are loaded anew.
   */
  private readonly storage = new IDBFactory();
  /**
   * hangUp tells the server that the client is gone, breakOff makes the device's reader fail;
   * sleep needs them apart, since each side notices at another time.
   */
  private stream?: { hangUp(): void; breakOff(): void };
  isOff = false;
  fate: (method: string) => Fate = () => 'arrives';

  private constructor(readonly shop: Shop) {}

  static async start(shop: Shop, who: Who) {
    const device = new Device(shop);
    await device.boot();
    await device.logIn(who);
    return device;
  }

  /** The code as after a start; what is loaded later comes from the device that has started last. */
  private async load() {
    // The reset makes the imports below run again, so this device gets stores of its own. Stub and
    // mocks have to stand before those imports, since doMock affects only modules imported after
    // it.
    vi.resetModules();
    vi.stubGlobal('indexedDB', this.storage);
    for (const [path, module] of Object.entries(SERVER)) vi.doMock(path, () => module);
    vi.doMock('expo/fetch', () => ({ fetch: this.listen }));
    // The till is looked up when an error is mentioned, not here: boot creates it after load has
    // returned.
    const mentionError = ({ message }: Error) => void this.till.refused.push(message);
    vi.doMock('../components/popup/mentionError', () => ({ mentionError }));
    const { setupLogger } = await import('../core/usage/AppLogger');
    setupLogger();
    await import('../shell/RootStore');
    const code = {
      ...(await import('../core/stores')),
      ...(await import('../net/NetClient')),
      ...(await import('../shell/Starter')),
      ...(await import('../login/sessionSvc')),
      ...(await import('../login/logOut')),
      ...(await import('../login/businessServer')),
      ...(await import('../message/MessageObsSvc')),
      ...(await import('../components/popup/AppAlert')),
      ...(await import('../components/popup/Toast')),
      ...(await import('../platform/kvStore')),
      ...(await import('../platform/sounds')),
      ...(await import('./DeviceTill')),
    };
    // The storage is this device's from now on.
    await code.kvStore.keys();
    return code;
  }

  private async boot() {
    this.isOff = false;
    this.code = await this.load();
    const { NetClient, MessageObsSvc, AppAlert, Toast, sounds, DeviceTill } = this.code;
    NetClient.setRequestConfig({ adapter: this.answer });
    MessageObsSvc.addNoUIObs();
    this.till = new DeviceTill(this.shop);
    const { till } = this;
    vi.spyOn(AppAlert, 'alert').mockImplementation((title, message, buttons) =>
      till.answer(title, message, buttons),
    );
    vi.spyOn(Toast, 'mention').mockImplementation((text) => void till.refused.push(text));
    vi.spyOn(sounds, 'play').mockResolvedValue();
  }

  till!: DeviceTill;

  /** Somebody takes over the device. */
  async change(who: Who) {
    const { stopSessionServices, forgetSession } = this.code;
    stopSessionServices();
    forgetSession();
    this.till.leave();
    await this.logIn(who);
  }

  /**
   * Each step feeds the next: the account leads to the server's address, the login yields the user
   * to save, and then sync and home start.
   */
  private async logIn(who: Who) {
    const { stores, fetchBusinessServerURL, loginWithPwd } = this.code;
    const account = PEOPLE[who];
    const { urls, clusterId } = await fetchBusinessServerURL(account);
    stores.commonStore.setBaseUrl(urls, clusterId);
    stores.commonStore.setUnitId(1);
    const { data } = await loginWithPwd(account, seed.demoLogins[0].password, 1, true);
    await stores.userStore.saveUser(data);
    await stores.startSync();
    await this.openHome();
  }

  private async openHome() {
    const { stores, Starter } = this.code;
    await Starter.shared().start();
    await stores.homeFigures.load();
  }

  // --- Its line

  /** How far the device's clock is ahead of the shop's. */
  hoursAhead = 0;

  /** The server has the right time. */
  private inShop<Result>(work: () => Result) {
    // With hoursAhead at 2 and 14:00 on the device, the work runs at 12:00 and the clock then
    // returns to 14:00, even if the work throws. It has to be synchronous: with a promise the
    // clock would be back before its later steps ran.
    const aheadMs = this.hoursAhead * HOUR_MS;
    if (!aheadMs) return work();
    vi.setSystemTime(Date.now() - aheadMs);
    try {
      return work();
    } finally {
      vi.setSystemTime(Date.now() + aheadMs);
    }
  }

  private answer = async (config: { data?: unknown; url?: string }) => {
    const form = Object.fromEntries(new URLSearchParams(String(config.data ?? '')));
    // While the device is off, fate isn't called, so a loss that loseOnce has prepared is kept for
    // the first matching request after reconnecting.
    const fate = this.isOff ? 'lost' : this.fate(form.apiKey);
    const reply =
      fate !== 'lost' && form.apiKey
        ? this.inShop(() =>
            contract.answerInTest(form, (read) =>
              server.call(read, 'http://shop.test', config.url),
            ),
          )
        : {};
    // Thrown after the server's turn: with answerLost the server has done its work and the device
    // still sees a failure, with lost it was never asked.
    if (fate !== 'arrives') throw new Error('The line is cut');
    // The round trip through JSON gives the device a copy, so changing a reply can't alter the
    // server's objects, and undefined fields vanish as on a real line.
    const data = JSON.parse(JSON.stringify(reply));
    return data;
  };

  /** The server's event stream without a port. */
  private listen = async (address: string, { signal }: { signal: AbortSignal }) => {
    if (this.isOff) throw new Error('The line is cut');
    let onClose = () => {};
    const body = new ReadableStream({
      start: (stream) => {
        listen(String(new URL(address).searchParams.get('cid')), {
          writeHead() {},
          write: (text: string) => stream.enqueue(new TextEncoder().encode(text)),
          on: (_event: 'close', listener: () => void) => {
            onClose = listener;
          },
          end: () => stream.close(),
        } as never);
        const breakOff = () => stream.error(new Error('The line is cut'));
        this.stream = { hangUp: () => onClose(), breakOff };
        // An abort by the device goes both ways: the server is told, then the reader fails.
        // Failing a stream that is already closed or broken does nothing, so cutOff may follow.
        signal.addEventListener('abort', () => {
          onClose();
          breakOff();
        });
      },
    });
    return { ok: true, body };
  };

  /** The next answer of this method gets lost, or the question. */
  loseOnce(method: string, fate: Fate) {
    // The flag lives in the closure, so the first matching request gets the fate and its
    // repetition arrives. Another call replaces this function, and with it a loss still to come.
    let isLost = false;
    this.fate = (asked) => {
      if (isLost || asked !== method) return 'arrives';
      isLost = true;
      return fate;
    };
  }

  /** Nothing reaches the device, or leaves it. */
  cutOff() {
    // The flag comes first: an app that reconnects as soon as the stream breaks must already find
    // the line dead.
    this.isOff = true;
    this.stream?.hangUp();
    this.stream?.breakOff();
  }

  reconnect() {
    this.isOff = false;
    window.dispatchEvent(new Event('online'));
  }

  /** Meanwhile the others go on; the server has given up on it long before it wakes. */
  async sleep(days: number, meanwhile: () => unknown) {
    this.isOff = true;
    // Timeouts are faked just for the jump, so those set since then come due in it; afterwards
    // real ones return for the awaited work, while the date stays ahead. The server loses the
    // stream before the jump; the device notices at the end, when isOff is false again and a new
    // connection can succeed.
    vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: Date.now() });
    this.stream?.hangUp();
    vi.advanceTimersByTime(days * DAY_MS);
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
    await meanwhile();
    this.isOff = false;
    this.stream?.breakOff();
  }

  /** The battery is flat: what was in memory is gone. */
  async restart() {
    // What is entered is written down every few seconds.
    await vi.waitFor(() => expect(this.till.isWrittenDown).toBe(true));
    // The services must be stopped while this.code still holds the old modules; boot overwrites
    // it.
    this.code.stopSessionServices();
    await this.boot();
    const { stores, checkSession } = this.code;
    // Nobody types a password here: the cache comes from the kept storage, and checkSession yields
    // the user.
    await stores.loadCache();
    await stores.userStore.saveUser(await checkSession());
    await stores.startSync();
    await this.openHome();
  }

  end() {
    this.code.stopSessionServices();
    this.till.leave();
    this.isOff = true;
  }

  may(right: string) {
    return this.code.stores.commonStore.hasPermission(right);
  }

  /** Whether home says what was sold. */
  get seesSales() {
    return this.may(Features.homePage.saleSum);
  }

  parameter(code: string) {
    return this.code.stores.commonStore.systemParam[code];
  }

  get told() {
    return [...this.till.asked, ...this.till.refused];
  }
}
