import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { findSession } from '../../server/core/people/sessions';
import { LANGUAGES } from '../../server/core/texts/say';
import { AccountsTypes } from '../bill/AccountsTypes';
import type { BillRow } from '../bill/history/BillRow';
import { ask, openTestShop } from '../bill/testShop';
import { PopupHost } from '../components/popup/PopupHost';
import { lightTheme } from '../components/theme/themes';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { loadAgain } from '../core/loading/loadAgain';
import { DateUtl } from '../core/numbers/DateUtl';
import { plus } from '../core/numbers/DecimalMath';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { leaveAccount } from '../login/logOut';
import { isCancel } from '../net/isCancel';
import { NetClient } from '../net/NetClient';
import { AddServiceContent } from './free/AddServiceContent';
import { buyingChart } from './home/buyingChart';
import { DiaryStore } from './home/DiaryStore';
import { GetGoodsHomeStore, HomeTab } from './home/GetGoodsHomeStore';
import { GetGoodsStore } from './list/GetGoodsStore';
import { OwedGoodsSvc } from './owed/OwedGoodsSvc';
import { type OwedStyle, owedTable } from './owed/owedGoods';
import { PlatformSvc } from './PlatformSvc';
import { getTwoColumnCardWidth } from './pictures/getTwoColumnCardWidth';
import { SupplierPlatformStore } from './SupplierPlatformStore';
import { GetGoodsShopDetailStore } from './shop/GetGoodsShopDetailStore';
import { rateText } from './shop/rankingCells';
import type { SupplierShop } from './supplierPlatform';
import { getSupplierEmptyStateHeight } from './suppliers/getSupplierEmptyStateHeight';
import { SupplierListStore } from './suppliers/SupplierListStore';

vi.mock('react-native-svg', () => ({ default: () => null, Path: () => null }));
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));
vi.mock('expo-linear-gradient', () => ({ LinearGradient: () => null }));

let platform: SupplierPlatformStore;
let shop: SupplierShop;

beforeAll(openTestShop);
beforeEach(async () => {
  vi.restoreAllMocks();
  platform = new SupplierPlatformStore();
  const { data } = await platform.ask<{ dataList: SupplierShop[] }>('vx-mp-shopList', {
    searchKey: '锦绣',
  });
  [shop] = data.dataList;
});

const opened = (item = shop) => new GetGoodsShopDetailStore(platform, item);

// --- The session on the platform --------------------------------------------------------------------

test.each(LANGUAGES)(
  'in %s a session that has ended there is renewed once for all who ask',
  async (language) => {
    NetClient.setCommonParams({ language });
    onTestFinished(() => NetClient.setCommonParams({ language: 'zh-cn' }));
    const own = platform.slbUse?.sessionId;
    platform.slbUse = { ...platform.slbUse, sessionId: 'ended' };
    const login = vi.spyOn(platform, 'login');
    const ask = () => platform.ask<{ rows: unknown[] }>('vx-mp-buyDayStat');
    const answers = await Promise.all([1, 2].map(ask));
    expect(answers.map(({ data }) => data.rows.length)).toEqual([7, 7]);
    expect(login).toHaveBeenCalledOnce();
    expect(platform.slbUse?.sessionId).not.toBe(own);
  },
);

test('of two logins the newest counts, and none outlives the user', async () => {
  const answers: ((sessionId: string) => void)[] = [];
  const answer = () =>
    new Promise((resolve) => answers.push((sessionId) => resolve({ data: { sessionId } })));
  vi.spyOn(PlatformSvc, 'logIn').mockImplementation(answer as never);
  const store = new SupplierPlatformStore();
  const [first, second] = [store.login(), store.login()];
  answers[1]('second');
  await second;
  answers[0]('first');
  await first;
  expect(store.slbUse?.sessionId).toBe('second');
  const late = store.login();
  store.endSession();
  answers[2]('late');
  await late;
  expect(store.slbUse).toBeUndefined();
});

test('who leaves the shop while the platform opens is told nothing of it', async () => {
  let answer = () => {};
  vi.spyOn(PlatformSvc, 'logIn').mockImplementation(
    () =>
      new Promise((resolve) => {
        answer = () => resolve({ data: { sessionId: 'late' } } as never);
      }) as never,
  );
  const store = new SupplierPlatformStore();
  const asked = store.ask('vx-mp-buyDayStat');
  const { user } = stores.userStore;
  stores.userStore.user = null;
  store.endSession();
  answer();
  await expect(asked).rejects.toSatisfy(isCancel);
  stores.userStore.user = user;
});

test('without a session nothing is sent, and a failed login leaves the former one', async () => {
  const { slbUse } = platform;
  vi.spyOn(PlatformSvc, 'logIn').mockRejectedValueOnce(new Error('no network'));
  await expect(platform.login()).rejects.toThrow('no network');
  expect(platform.slbUse).toBe(slbUse);
  const store = new SupplierPlatformStore();
  const post = vi.spyOn(NetClient, 'postFullUrl');
  vi.spyOn(PlatformSvc, 'logIn').mockResolvedValue({ data: undefined } as never);
  await expect(store.open()).rejects.toThrow('平台');
  await expect(store.ask('vx-mp-buyDayStat')).rejects.toThrow();
  expect(post).not.toHaveBeenCalled();
});

// --- A supplier's shop ------------------------------------------------------------------------------

test('his bills are asked for by his numbers, also while what got lost of him is read once more', async () => {
  const store = opened();
  const figures = vi.spyOn(store, 'loadSuppStat').mockRejectedValueOnce(new Error('no network'));
  await expect(store.show('ticket')).rejects.toThrow('no network');
  const { loadSuppStat } = GetGoodsShopDetailStore.prototype;
  let answer = () => {};
  figures.mockImplementationOnce(loadSuppStat).mockImplementationOnce(async () => {
    await new Promise<void>((resolve) => {
      answer = resolve;
    });
    return loadSuppStat.call(store);
  });
  const again = store.reload();
  const back = loadAgain();
  await again;
  expect(store.dataSource.length).toBeGreaterThan(0);
  answer();
  await back;
});

test.each([
  ['ticket', 'vx-mp-shareBillList', ['shopid', 'epid', 'sn', 'mpUserId', 'pageRows', 'pageOffset']],
  ['statistical', 'vx-mp-sumEsBillStyleInfo', ['mpErpId', 'sortField', 'sortOrder', 'pageNo']],
] as const)('the “%s” list asks the platform by his own numbers', async (mode, method, fields) => {
  const store = opened();
  const post = vi.spyOn(NetClient, 'postFullUrl');
  await store.show(mode);
  const [url, form] = post.mock.calls.find(([, { apiKey }]) => apiKey === method) ?? [];
  expect(url).toBe(`${platform.slbUse?.slbUrl}/api.do`);
  expect(form).toMatchObject({ sessionId: platform.slbUse?.sessionId });
  expect(Object.keys(form ?? {})).toEqual(expect.arrayContaining([...fields]));
  expect(store.dataSource.length).toBeGreaterThan(0);
});

test('each list ends after its last page, and only then', async () => {
  const store = opened();
  await store.reload();
  const sizes = [store.rowsByKey.size];
  for (let page = 0; page < 9 && !store.isNoMoreData; page += 1) {
    await store.loadMore();
    sizes.push(store.rowsByKey.size);
  }
  expect(sizes.slice(0, 2)).toEqual([20, 40]);
  expect(store.rowsByKey.size).toBe(store.total);
  expect(store.sections.flatMap(({ data }) => data)).toHaveLength(store.total);
});

test('no list’s rows stand under the title of another one', async () => {
  const store = opened();
  await store.reload();
  const { postFullUrl } = NetClient;
  let letGo = () => {};
  vi.spyOn(NetClient, 'postFullUrl').mockImplementation(async (url, form) => {
    if (form.apiKey === 'vx-mp-shareBillList') {
      await new Promise<void>((resolve) => {
        letGo = resolve;
      });
    }
    return postFullUrl(url, form) as never;
  });
  const tickets = store.show('ticket');
  await vi.waitFor(() => expect(letGo.name).not.toBe('letGo'));
  expect(store.dataSource).toEqual([]);
  await store.show('statistical');
  const ranked = store.dataSource;
  letGo();
  await tickets;
  expect(store.dataSource).toEqual(ranked);
  expect([ranked[0], ranked[1].idx, ranked.at(-1)]).toEqual([
    { type: 'header' },
    1,
    { type: 'footer' },
  ]);
});

test('who is bound anew is meant from then on, also where the page knew the former one', async () => {
  const store = opened({ ...shop, suppId: 999 });
  const [{ id, name }] = ask('vx-mdm-fetchSupplierListV2', { searchToken: '锦绣' }).rows;
  const renew = vi.fn();
  EventBus.on(EventTypes.SUPP_BIND_LOCAL, renew);
  await store.bindLocalSupp({ id, name });
  EventBus.off(EventTypes.SUPP_BIND_LOCAL, renew);
  store.queryType = 'bill';
  expect(store.formData()).toMatchObject({ compId: id });
  await store.show('bill');
  expect(renew).toHaveBeenCalledOnce();
});

test('the purchases from a wholesaler are his alone, with their sums', async () => {
  const store = opened();
  const all: BillRow[] = ask('vx-trade-purBill-findBill', { flag: 1, pageSize: 0 }).rows;
  const [{ id, name }] = ask('vx-mdm-fetchSupplierListV2', { searchToken: '锦绣' }).rows;
  await store.bindLocalSupp({ id, name });
  await store.show('bill');
  const his = all.filter(({ compId }) => compId === id);
  expect(his.length).toBeLessThan(all.length);
  expect(store.dataSource.map((bill) => bill.compId)).toEqual(his.slice(0, 20).map(() => id));
  const money = plus(0, ...his.map(({ totalMoney }) => Number(totalMoney)));
  expect([store.total, store.sumInfo.totalMoney]).toEqual([his.length, money]);
});

test('figures that couldn’t be read are no zeros', async () => {
  const store = opened();
  const post = vi.spyOn(NetClient, 'postFullUrl').mockRejectedValue(new Error('closed'));
  await store.show('statistical').catch(() => undefined);
  expect(store.statItemInfo).toBeUndefined();
  post.mockRestore();
  await store.reload();
  await vi.waitFor(() => expect(store.statItemInfo?.billCount).toBeGreaterThan(0));
});

test('what is owed of one colour and size adds up, and rows of one code open together, each with its own', async () => {
  const details = [
    { color: '红', size: 'S', restNum: 2 },
    { color: '蓝', size: 'M', restNum: 1 },
    { color: '红', size: 'S', restNum: 0.1 },
    { color: '红', size: 'S', restNum: 0.2 },
  ];
  const table = {
    colors: ['红', '蓝'],
    sizes: ['S', 'M'],
    grid: [
      [2.3, 0],
      [0, 1],
    ],
  };
  expect(owedTable(details)).toEqual(table);
  const store = opened();
  await store.showCheck('owe');
  const row = store.dataSource[0] as OwedStyle;
  store.rowsByKey.set('twin', { ...row, styleId: 0 });
  const others = [{ color: '绿', size: 'L', restNum: 9 }];
  vi.spyOn(OwedGoodsSvc, 'owedDetails').mockImplementation(
    async (form = {}) =>
      ({ data: { rows: 'styleId' in form && form.styleId ? details : others } }) as never,
  );
  await store.toggleOwed(row);
  const open = store.dataSource.filter(({ styleCode }) => styleCode === row.styleCode);
  expect(open).toMatchObject([
    { show: true, ...table },
    { show: true, colors: ['绿'], grid: [[9]] },
  ]);
  await store.toggleOwed(open[0]);
  expect(store.dataSource.some(({ show }) => show)).toBe(false);
});

// --- The home ---------------------------------------------------------------------------------------

test('diary and list show the same deliveries; only the list has the photographed tickets too', async () => {
  const [diary, list] = [new DiaryStore(), new GetGoodsStore()];
  Object.assign(diary, { pageSize: 0 });
  Object.assign(list, { pageSize: 0 });
  await Promise.all([diary.reload(), list.reload()]);
  const photos = ask('vx-rofa-ticketAlbum-list', {}).total;
  expect(list.rowsByKey.size).toBe(diary.rowsByKey.size + photos);
  // A month opens without them, and other days chosen there don't bring them.
  const month = new GetGoodsStore({ start: '2000-01-01', withoutPhotos: true });
  Object.assign(month, { pageSize: 0 });
  month.setFilter({ start: '2000-01-01', end: DateUtl.currentDate() });
  await month.reload();
  expect(month.rowsByKey.size).toBe(diary.rowsByKey.size);
  diary.setSearchToken('锦绣');
  await diary.reload();
  const [{ shopPieces }] = diary.days[0].data;
  expect(shopPieces).toContainEqual({ value: '锦绣', highLight: true });
  expect(diary.days[0].data[0].matchedTokens).toEqual(['锦绣']);
});

test('a tab begins without the search that it was left with', async () => {
  const home = new GetGoodsHomeStore(platform);
  home.diary.setSearchToken('没有');
  home.show(HomeTab.diary);
  await home.list.reload();
  expect(home.entries.length).toBeGreaterThan(2);
  home.show(HomeTab.upstream);
  await home.list.reload();
  expect(new Set(home.entries.map(({ type }) => type))).toEqual(new Set(['head', 'row']));
  home.loadTiles();
  await home.loadDays();
  await vi.waitFor(() => expect(home.tiles.pictures?.picCount).toBeGreaterThan(0));
  expect([home.diaryData?.length, home.tiles.owed?.restNum]).toEqual([7, 18]);
});

test('home tells what the shop took and spent today, to whom that is open', async () => {
  const home = new GetGoodsHomeStore(platform);
  const today = async () => {
    home.tiles = {};
    home.loadTiles();
    await vi.waitFor(() => expect(home.tiles.owed).toBeDefined());
    return home.money;
  };
  const before = (await today())?.outMoney ?? 0;
  const cash = { chanId: AccountsTypes.CASH, shopId: stores.commonStore.shopId };
  const [{ id: accountId }] = ask('vx-fin-acct-list-by-tenantReal', cash).rows;
  const money = 23.5;
  ask('vx-rofa-finExpBill-saveBill', {
    main: { hashKey: 'spent today', proDate: DateUtl.currentDate() },
    details: [{ catId: 'out1', money }],
    payways: [{ accountId, money, payFlag: 1, tallyType: 1 }],
  });
  expect((await today())?.outMoney).toBe(plus(before, money));
  const may = vi.spyOn(PermissionSvc, 'hasPermission').mockReturnValue(false);
  // What was read before the right was withdrawn isn't told either.
  expect([home.money, await today()]).toEqual([undefined, undefined]);
  may.mockRestore();
  await today();
  vi.spyOn(DateUtl, 'currentDate').mockReturnValue('2099-01-01');
  home.loadTiles();
  expect(home.money).toBeUndefined();
  await vi.waitFor(() => expect(home.money).toEqual({ inMoney: 0, outMoney: 0 }));
});

test('the chart has seven days at least, the latest on the right', () => {
  const days = (count: number) =>
    Array.from({ length: count }, (_, day) => ({
      proDate: `2026-03-0${day + 1}`,
      totalNum: day + 5,
    }));
  const drawn = (count: number) => {
    const { xAxis, series } = buyingChart(days(count), lightTheme);
    return [xAxis.data, series[0].data];
  };
  expect(drawn(3)).toEqual([
    ['', '', '', '', '03-01', '03-02', '03-03'],
    [0, 0, 0, 0, 5, 6, 7],
  ]);
  expect(drawn(9)[0]).toHaveLength(9);
});

test('suppliers come all at once with what was bought from each', async () => {
  const store = new SupplierListStore();
  await store.reload();
  expect([store.isNoMoreData, store.rowsByKey.size]).toEqual([true, store.total]);
  const { sum } = ask('vx-trade-purBill-findBill', { pageSize: 1 });
  const all = store.dataSource.reduce((total, { totalNum = 0 }) => total + totalNum, 0);
  expect(all).toBe(sum.totalNum);
});

test('cards stand in two columns, and where there are none, the note fills what is left of the page', () => {
  expect([375, 20].map(getTwoColumnCardWidth)).toEqual([175.5, 0]);
  expect(getSupplierEmptyStateHeight(true, 500, 800)).toBe(350);
  expect(getSupplierEmptyStateHeight(true, 0, 800)).toBe(560);
  expect(getSupplierEmptyStateHeight(false, 500, 800)).toBe(560);
});

test('a rate that nobody knows is a dash, and one of 0 is told', () => {
  expect([0.1234, '', 0, undefined].map((rate) => rateText(rate as number))).toEqual([
    '12.34%',
    '-',
    '0%',
    '-',
  ]);
});

test('a tap beside the service’s code doesn’t close it', () => {
  const show = vi.spyOn(PopupHost, 'show').mockReturnValue({ close: async () => undefined });
  AddServiceContent.show();
  expect(show.mock.calls[0][1]).toMatchObject({ maskClosable: false });
});

test('who comes to the account’s own pages for the first time learns whom to ask, once', async () => {
  const show = vi.spyOn(PopupHost, 'show').mockReturnValue({ close: async () => undefined });
  await AddServiceContent.showToNewcomer();
  await AddServiceContent.showToNewcomer();
  expect(show).toHaveBeenCalledOnce();
});

test('leaving the account ends its session on the server, and nothing of it is left here', async () => {
  const { sessionId } = stores.userStore;
  stores.reset = () => platform.endSession();
  leaveAccount();
  expect([stores.userStore.user, platform.slbUse]).toEqual([null, undefined]);
  await vi.waitFor(() => expect(findSession(sessionId, '')).toBeUndefined());
});
