// @vitest-environment jsdom
import { autorun } from 'mobx';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { call } from '../../server/call';
import { demoLogins } from '../../server/demo/seed';
import { logIn as logInElsewhere } from '../../server/testShop';
import { STORAGE_REGION_KEY } from '../core/parameters/systemLoaders';
import { Features } from '../core/rights/Features';
import { Generals } from '../core/rights/Generals';
import type { Stores } from '../core/stores';
import { type Fate, logIn, openTestSession, server, settle, startApp } from './testSession';

const [boss, manager, clerk] = demoLogins;
const MAIN = { unitId: 1, shopId: 11 };
const OTHER_UNIT = { unitId: 2, shopId: 21 };

let stores: Stores;

/**
 * A function, because stores is replaced at each start; a value taken once would describe the
 * former application.
 */
const place = () => ({ unitId: stores.commonStore.unitId, shopId: stores.commonStore.shopId });

/**
 * Sorts out the check of the session and the change of the unit, so that a test can cut off the
 * rest of the server and still let these two through.
 */
const isBusiness = (apiKey: string) => !/session-valid|change-unit/.test(apiKey);

vi.setConfig({ testTimeout: 120_000 });

beforeAll(openTestSession);

beforeEach(async () => {
  // Empty for each test but kept through the restarts within one, which is what lets a later start
  // find what an earlier one stored.
  vi.stubGlobal('indexedDB', new IDBFactory());
  server.reset();
  stores = await startApp();
  // Replaced on this one object, so that a login here brings the loads of the session without
  // those of the business. The stores of a later startApp have their own again.
  stores.startBusiness = async () => undefined;
});

afterEach(settle);

test('a start goes on in the session of the last one, also when only its check answers', async () => {
  await logIn(boss);
  // The first round starts with a server that answers everything, the second with one that answers
  // the check alone. The same expectations hold for both, so in the second the shop, parameters,
  // accounts and prices must come from storage.
  for (const outcome of ['arrives', 'lost'] as const) {
    stores = await startApp();
    const { checkSession } = await import('../login/sessionSvc');
    await stores.loadCache();
    // Nothing has been asked yet at this point: the cache alone says where the user was.
    expect(place()).toEqual(MAIN);
    server.fate = (apiKey) => (isBusiness(apiKey) ? outcome : 'arrives');
    stores.userStore.saveUser(await checkSession());
    await stores.startSync();
    expect(stores.shopManageStore.detail.name).toBe('人民路店');
    expect(stores.commonStore.systemParam.price_scale).toBe('2');
    // These may still be on their way when startSync is done, so they are waited for.
    await vi.waitFor(() => {
      expect(stores.accountsStore.availableAccounts.length).toBeGreaterThan(2);
      const names = stores.priceTypeStore.priceList.map(({ codeName }) => codeName);
      expect(names).toContain('零售价');
    });
  }
  const { AppStorage } = await import('../core/AppStorage');
  const provinces = await AppStorage.load<{ label: string }[]>({ key: STORAGE_REGION_KEY });
  expect(provinces.map(({ label }) => label)).toContain('浙江省');
});

/** As after the application was closed: the server may answer nothing but the session check. */
async function startAgain(fate: typeof server.fate = () => 'arrives') {
  stores = await startApp();
  const { checkSession } = await import('../login/sessionSvc');
  await stores.loadCache();
  stores.userStore.saveUser(await checkSession());
  // Takes effect after the check has been answered. Set any earlier, a fate of "lost" for
  // everything would already fail the check, and the start would never reach startSync.
  server.fate = fate;
  await stores.startSync();
  await settle();
}

const hasScanPay = () => Boolean(stores.accountsStore.onlinePayAccount);

// Each row names the question whose answer gets lost and how to see that its data is there. Scan
// pay appears twice because it needs two answers, the channel and the accounts; without either one
// there is no account to show.
test.each<[string, string, () => boolean]>([
  ['scan pay', 'vx-config-ugr-tenant-checkOnlinePayChannel', hasScanPay],
  ['the accounts', 'vx-fin-acct-list-by-tenantReal', hasScanPay],
  ['the other shops', 'vx-mdm-org-shop-list', () => stores.commonStore.shops.length > 1],
  [
    'the shops of the account',
    'vx-mdm-org-shop-list-by-device',
    () => stores.shopManageStore.list.length > 1,
  ],
  ['the price types', 'vx-config-list-dict', () => stores.priceTypeStore.priceList.length > 1],
  ['the currency', 'vx-config-currency-get', () => Boolean(stores.commonStore.moneyUnitData)],
])(
  '%s, whose answer got lost at the start, come with the next screen',
  async (_what, apiKey, isThere) => {
    vi.spyOn((await import('../components/popup/AppAlert')).AppAlert, 'alert').mockReturnValue();
    server.fate = (called) => (called === apiKey ? 'answerLost' : 'arrives');
    await logIn(boss);
    // Proves that the loss had its effect, and that the data seen at the end comes from loadAgain
    // rather than from the login.
    expect(isThere()).toBe(false);
    server.fate = () => 'arrives';
    await (await import('../core/loading/loadAgain')).loadAgain();
    expect(isThere()).toBe(true);
  },
);

test('a start without network knows scan pay and the currency, and says nothing', async () => {
  await logIn(boss);
  // The restart below can know scan pay only if it was there before, so it has to have arrived
  // first.
  await vi.waitFor(() => expect(hasScanPay()).toBe(true));
  await startAgain((apiKey) => (isBusiness(apiKey) ? 'lost' : 'arrives'));
  await vi.waitFor(() => expect(hasScanPay()).toBe(true));
  expect(stores.commonStore.moneyUnitData?.symbol).toBe('¥');
});

test('a start asks nothing twice', async () => {
  await logIn(boss);
  // The login's questions are dropped, since the start may well repeat those; just what is asked
  // from here on counts.
  server.reset();
  await startAgain();
  await (await import('./Starter')).Starter.shared().start();
  await settle();
  const { questions } = server;
  // Keeps a question if it stood earlier in the list: of a, b, a the last one stays, as its first
  // index 0 is below 2. An empty result thus means no repeats.
  expect(questions.filter((question, index) => questions.indexOf(question) < index)).toEqual([]);
});

/**
 * The switch that screens read and the raw parameter behind it. Both are compared so that they
 * can't drift apart.
 */
const lastPrice = () => [
  stores.commonStore.enableLastPrice,
  stores.commonStore.systemParam.sales_use_lastsaleprice,
];

test.each(['saved here', 'saved at another till'])(
  'a parameter that is %s holds at once, and still after a start without network',
  async (where) => {
    await logIn(boss);
    const code = 'sales_use_lastsaleprice';
    // On and then off, so that neither value can pass merely by being the default.
    for (const isOn of [true, false]) {
      const { saveParameter } = await import('../core/parameters/saveParameter');
      const { loadFuncByCode } = await import('../core/parameters/parameterLoaders');
      if (where === 'saved here') await saveParameter(code, isOn);
      else {
        const data = [{ code, val: isOn ? '1' : '0', ownerId: MAIN.shopId }];
        logInElsewhere(boss.account).ask('vx-config-saveSystemParam', { ownerKind: '9', data });
        // The till's save changes the server alone; this reads the one parameter back into the
        // device.
        await loadFuncByCode(code);
      }
      expect(lastPrice()).toEqual([isOn, isOn ? '1' : '0']);

      // With every answer lost, the value can come from the local storage alone, so saving or
      // reading it must have stored it too. The price_scale below shows that the other parameters
      // weren't pushed out by it.
      await startAgain(() => 'lost');
      expect(lastPrice()).toEqual([isOn, isOn ? '1' : '0']);
      expect(stores.commonStore.systemParam.price_scale).toBe('2');
      server.fate = () => 'arrives';
    }
  },
);

test('an answer that was on its way undoes no parameter that was saved meanwhile', async () => {
  await logIn(boss);
  const { ParameterSvc } = await import('../core/parameters/ParameterSvc');
  const { loadShopParams } = await import('../core/parameters/parameterLoaders');
  const { saveParameter } = await import('../core/parameters/saveParameter');
  // Fetched before the save, so it holds the old value. It is held back and handed over later, as
  // an answer from a slow line would be.
  const answer = await ParameterSvc.ofShop({
    codes: 'price_scale,sales_use_lastsaleprice',
    ownerId: MAIN.shopId,
  });
  // Replaced at once, since a promise runs its executor immediately; the empty function just gives
  // the variable a value until then.
  let arrive = (_answer: typeof answer) => {};
  const late = new Promise<typeof answer>((resolve) => {
    arrive = resolve;
  });
  // Only the next call gets the late answer. loadShopParams must therefore come before the save,
  // or the save might use it up.
  vi.spyOn(ParameterSvc, 'ofShop').mockReturnValueOnce(late);
  await loadShopParams();
  // Saves the opposite of what the late answer says. If that has "0", the switch is now on, and
  // the arrival of the "0" must not turn it off again.
  await saveParameter('sales_use_lastsaleprice', answer.data.sales_use_lastsaleprice !== '1');
  const saved = lastPrice();
  arrive(answer);
  await settle();
  expect(lastPrice()).toEqual(saved);
});

test('the first start in a shop fails without its parameters', async () => {
  // On an empty database there are no earlier parameters to fall back on, so the login has to fail
  // rather than go on without them.
  server.fate = (apiKey) => (apiKey === 'vx-config-param-getParamVals' ? 'lost' : 'arrives');
  await expect(logIn(boss)).rejects.toThrow('网络连接错误');
});

test('a first login succeeds though the line loses an answer of each load', async () => {
  const asked = new Set<string>();
  server.fate = (apiKey) => {
    // The question at hand is already the last of the list when its fate is asked. Remembering the
    // whole question and not just the key makes two different loads under one key each lose their
    // first answer.
    const question = server.questions.at(-1) ?? '';
    if (/login|server|device/i.test(apiKey) || asked.has(question)) return 'arrives';
    asked.add(question);
    return 'answerLost';
  };
  await logIn(boss);
  const { features, thirdPartyServerUrl, systemParam } = stores.commonStore;
  expect([features.length > 0, systemParam.price_scale]).toEqual([true, '2']);
  expect(thirdPartyServerUrl).toHaveProperty('printerUrl');
});

/**
 * Makes a fate that strikes once: the first call under the name gets the outcome, and a repetition
 * of it arrives, as does everything else. A second attempt, or the way back to the old shop, can
 * therefore succeed.
 */
const only = (name: string, outcome: Fate) => {
  let isOver = false;
  return (apiKey: string) => {
    if (isOver || apiKey !== name) return 'arrives';
    isOver = true;
    return outcome;
  };
};

// The fate is made anew for each row, as it remembers whether it has struck. With "answerLost" the
// server has carried out the change and the device doesn't know it; to end in the old shop it has
// to take the server back as well.
test.each<[string, () => typeof server.fate, object]>([
  ['it works', () => () => 'arrives', OTHER_UNIT],
  ['the server refuses it', () => only('vx-mdm-rofa-change-unit', 'refused'), MAIN],
  ['the request is lost', () => only('vx-mdm-rofa-change-unit', 'lost'), MAIN],
  ['only the answer is lost', () => only('vx-mdm-rofa-change-unit', 'answerLost'), MAIN],
  [
    'an answer of the new shop is lost',
    () => only('vx-config-syncUserFuncs', 'answerLost'),
    OTHER_UNIT,
  ],
  ['the new shop gives no rights', () => only('vx-config-syncUserFuncs', 'refused'), MAIN],
])('a switch of the shop when %s', async (_case, makeFate, expected) => {
  await logIn(boss);
  server.fate = makeFate();
  const result = stores.resetShop(OTHER_UNIT.unitId, OTHER_UNIT.shopId);
  // Compares the object itself, which works because the rows use the constants and no copies.
  if (expected === MAIN) await expect(result).rejects.toThrow();
  else await result;
  await settle();
  expect(place()).toEqual(expected);
  const { checkSession } = await import('../login/sessionSvc');
  // Device and server must agree on the place; otherwise later requests would work in another shop
  // than the one on show.
  expect(await checkSession()).toMatchObject(expected);
  expect(stores.shopManageStore.detail).toMatchObject(expected === MAIN ? { id: 11 } : { id: 21 });
});

test('who can reach neither shop is at the login', async () => {
  await logIn(boss);
  let isCut = false;
  server.fate = (apiKey) => {
    // Decided before the flag is set, so the first change of the unit still gets through and
    // everything after it is lost, the attempt to return included.
    const outcome = isCut ? 'lost' : 'arrives';
    isCut ||= apiKey === 'vx-mdm-rofa-change-unit';
    return outcome;
  };
  await expect(stores.resetShop(OTHER_UNIT.unitId, OTHER_UNIT.shopId)).rejects.toThrow();
  expect(stores.userStore.user).toBeNull();
  stores = await startApp();
  await expect(stores.loadCache()).rejects.toThrow();
});

/**
 * These hold what belongs to several units or lead back to the root, so the former unit may
 * rightly appear there.
 */
const OF_ALL_UNITS = ['authorised', 'shopsBySN', 'rootStore'];

/** What the stores hold of the current unit, each thing once: the parts of a bill know it. */
function contents() {
  const written = new Set();
  return JSON.stringify(stores, (name, value) => {
    // Returning undefined leaves the entry out. Writing each object just once also breaks the
    // circles that JSON.stringify would throw on; plain values never get into the set and are
    // written wherever they occur.
    if (OF_ALL_UNITS.includes(name) || written.has(value)) return undefined;
    if (value instanceof Object) written.add(value);
    return value;
  });
}

test('nothing of the former user and shop remains, whichever load fails', async () => {
  await logIn(boss);
  const loads = [...new Set(server.calls)].filter(
    (apiKey) => isBusiness(apiKey) && !/login|ugr/.test(apiKey),
  );
  // Guards the loop below, which would pass without checking anything if the list were empty.
  expect(loads.length).toBeGreaterThan(15);
  for (const apiKey of loads) {
    const isMain = place().unitId === MAIN.unitId;
    // Goes to the shop where the device isn't, wherever the last round left it, so a failed switch
    // doesn't upset the next round.
    const target = isMain ? OTHER_UNIT : MAIN;
    server.fate = only(apiKey, 'lost');
    await stores.resetShop(target.unitId, target.shopId).catch(() => undefined);
    await settle();
    // The word boundary matters: "unitId":1 is found, while a unit such as 12 isn't taken for it.
    const former = isMain ? /"unitId":1\b|人民路店/ : /"unitId":2\b|解放街店/;
    // A switch that failed may stay in the old shop with its data; only one that succeeded has to
    // be free of it. The key is passed along to name the load in a failure.
    if (place().unitId === target.unitId) expect(contents(), apiKey).not.toMatch(former);
  }
});

test('nothing of the former user remains when every load of the next one fails', async () => {
  await logIn(boss);
  // The same stores serve the next user, with no restart in between, so anything that reset leaves
  // behind would show up below.
  stores.reset();
  server.fate = (apiKey) => (/login|ugr/.test(apiKey) ? 'arrives' : 'lost');
  await expect(logIn(clerk)).rejects.toThrow();
  await settle();
  expect(contents()).not.toMatch(/李木子|13800000001/);
  expect(stores.commonStore.hasPermission(Features.position.edit)).toBe(false);
  expect(stores.commonStore.hasGeneralPermission(Generals.purprice)).toBe(false);
});

test('a screen that shows the shops asks once, not without end', async () => {
  server.fate = (apiKey) => (apiKey === 'vx-mdm-org-shop-list-by-device' ? 'refused' : 'arrives');
  await logIn(clerk);
  // The autorun plays the screen: it reads the list again on each change. A refused load leaves
  // the list without shops, and if every such read began a new load, the two would drive each
  // other on for ever.
  const stop = autorun(() => stores.shopManageStore.shopsInCurrUnit);
  await settle();
  stop();
  expect(server.calls.filter((apiKey) => apiKey === 'vx-mdm-org-shop-list-by-device')).toHaveLength(
    1,
  );
});

test('whoever reads the industry starts one load', async () => {
  await logIn(boss);
  const { industrySelectionStore } = stores;
  // The first read starts the load, and the next two come before its answer. They must neither
  // start another nor see anything but false.
  for (const _reader of [1, 2, 3]) expect(industrySelectionStore.isClothesIndustry).toBe(false);
  await settle();
  expect(server.calls.filter((apiKey) => apiKey === 'vx-config-sysDictTree')).toHaveLength(1);
  expect(industrySelectionStore.isClothesIndustry).toBe(true);
});

// The first list stands for adding a sale, adding a purchase and editing a position, the second
// for the general rights purprice and brand. The clerk's row thus allows sales alone and shows the
// brand but not the purprice.
test.each([
  [boss, [true, true, true], [true, true]],
  [manager, [true, true, false], [true, true]],
  [clerk, [true, false, false], [false, true]],
  [{ ...clerk, account: '13800000005' }, [true, false, false], [false, false]],
  [{ ...clerk, account: '13800000008' }, [true, true, false], [true, true]],
])('rights of %j', async (login, functions, figures) => {
  await logIn(login);
  const { PermissionSvc } = await import('../core/rights/PermissionSvc');
  const asked = [Features.sale.add, Features.purchase.add, Features.position.edit];
  // The method is handed to map without its object, so it has to work without this.
  expect(asked.map(PermissionSvc.hasPermission)).toEqual(functions);
  expect([Generals.purprice, Generals.brand].map(PermissionSvc.hasGeneralPermission)).toEqual(
    figures,
  );
});

test('a right that is taken away is gone after the next synchronisation', async () => {
  await logIn(clerk);
  const { user } = stores.userStore;
  // Logs the boss in by a direct call, which leaves the clerk logged in on the device.
  const session = call({
    apiKey: 'vx-mdm-rofa-loginByPassword',
    mobile: boss.account,
    password: boss.password,
  }).data.sessionId;
  const asBoss = (apiKey: string, form: object) =>
    call({ apiKey, sessionId: session, jsonParam: JSON.stringify(form) });
  const role = asBoss('vx-om-role-getWithPrivs', { id: user?.roleIds }).data;
  const funcs = role.funcs.filter(({ id }: { id: string }) => id !== Features.customer.add);
  // Still there although the shorter list is ready, since nothing has been saved yet. It makes
  // sure that the clerk had the right to begin with.
  expect(stores.commonStore.hasPermission(Features.customer.add)).toBe(true);
  asBoss('vx-om-role-saveWithPrivs', { id: role.id, name: role.name, funcs, hashKey: 'role' });
  await stores.syncRequireData();
  await settle();
  expect(stores.commonStore.hasPermission(Features.customer.add)).toBe(false);
});
