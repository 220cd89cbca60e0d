import type { Page, Request } from '@playwright/test';
import { drawn } from './drawn';
import { login } from './login';
import { navigationOf } from './navigationOf';
import { pageParams } from './routes';
import { expect, test } from './shop';

/**
 * Opens pages while what they read doesn't come. None is blank as long as it waits. Then they say once why
 * something is missing, and nothing that isn't so when all is well, such as "no customers" or 0, and
 * "reload", where it stands, brings what they show otherwise. The tests
 * take the pages of every day. "npm run walk" takes all that can be opened by themselves, and lets each
 * call fail alone, too; PAGES names some.
 */
const MAIN = [
  `BillHistoryScreen BillPendingScreen SaleBillDetailsV2Screen VerifyBillListScreen TodoListScreen
   DeliveryGoodsScreen OrderDetailsScreen CustomerIndexV2Screen CustomerDetailsV2Screen
   CustomerDetailsScreen CustomerProfileForSaasScreen CustomerOperationsScreen CustomerCouponsScreen
   CusomerTimesCardScreen CustomerScoreScreen RebateRulesScreen ReferralRewardsScreen
   CouponsAutoGrantScreen BirthdayToSendCoupons CouponsListScreen WalletManagerScreen
   WithDrawDetailScreen MyAccountScreen AccountDetailScreen IncomeExpensesScreen`,
  `GoodsIndexScreen GoodsDetailsScreen GoodsBatchOptionsScreen CategoryParentsScreen
   ImportCategoryScreen BrandScreen MallOperatorScreen PurRankScreen PurchaseDetailsScreen
   PhotosDetailScreen ReceiptSuppScreen`,
  `GoodAnalyseScreen GoodAnalysePercentScreen GoodAnalyseStatisticsScreen GoodsAnalysisScreen
   BusinessDayEndScreen MarketSumScreen CheckPlanBillScreen ApplyGoodsDetailsScreen
   TransfersDetailsScreen ChainGoodsStockInScreen ChainReplenishScreen OAMarketGoodsScreen
   StaffAttendanceStatisticsScreen AuthorizationManageScreen`,
  'DiaryScreen MarketingHomeScreen',
];
/** Beside home: these read when they are first opened after a start. */
const STAYING = ['DiaryScreen', 'MarketingHomeScreen'];
/** Each begins with a shop of its own: enough to keep all workers busy until the end. */
const WALKERS = 12;

/** "No …", and 0 of something. */
const NOTHING = /^(暂无|没有|还没有|无$|未设置)|(^|[^\d.,:])0(\.0+)?([^\d.:]|$)/;
/** What somebody has done on the page by then: nothing. */
const DONE_HERE = /已选|本次|合计|打印\(/;
/** Is said once, or goes by the time. */
const PASSING = /我知道了|同步|点击|左滑|在这里|点名称/;
const RETRY = /^(重新加载|点击重新加载|重试)$/;
/** Why nothing came. */
const REASON = /网络连接错误/g;
const QUIET_MS = 150;
/** Longer than a page waits before it says so. */
const WAITING_MS = 400;
const PATIENT_MS = 1200;

/** Whether the page on top shows anything below its header. */
const isBlank = (page: Page) =>
  page.evaluate(() => {
    const HEADER_PX = 46;
    return ![...document.querySelectorAll('body *')].some((element) => {
      const { left, top, width, height } = element.getBoundingClientRect();
      if (!width || !height || top < HEADER_PX || top + height / 2 > innerHeight) return false;
      const isPicture = element.matches('img, canvas, [role=progressbar]');
      const hasText = [...element.childNodes].some(
        ({ nodeType, textContent }) => nodeType === Node.TEXT_NODE && textContent?.trim(),
      );
      if (!isPicture && !hasText) return false;
      const above = document.elementFromPoint(left + width / 2, top + height / 2);
      return Boolean(above && (element.contains(above) || above.contains(element)));
    });
  });

type Cut = (method: string) => boolean;
const nothing: Cut = () => false;
const everything: Cut = () => true;

/** Somebody who opens one page after the other, each first while some calls fail. */
async function visitor(page: Page) {
  const params = pageParams();
  const underWay = new Set<Request>();
  /** By the page that is visited, as far as it is open. */
  const asked = new Set<string>();
  let isVisiting = false;
  /** Until then no answer comes, nor a failure. */
  let held: Promise<void> | undefined;
  let isToldTwice = false;
  let isCut = nothing;
  let isPatient = false;
  /** What pages show when all is well. */
  const usual = new Map<string, string[]>();
  let home = await navigationOf(page);

  /** A page's own code comes when it is first opened. */
  const isAwaited = (request: Request) =>
    request.url().includes('/api.do') || request.resourceType() === 'script';
  page.on('dialog', (dialog) => dialog.accept().catch(() => undefined));
  page.on('request', (request) => isAwaited(request) && underWay.add(request));
  page.on('requestfinished', (request) => underWay.delete(request));
  page.on('requestfailed', (request) => underWay.delete(request));
  await page.route('**/api.do*', async (route) => {
    const [, method = ''] =
      route
        .request()
        .postData()
        ?.match(/apiKey=([\w.-]+)/) ?? [];
    if (isVisiting) asked.add(method);
    await held;
    return isCut(method) ? route.abort() : route.continue();
  });

  /** What there is to read once the page has come to rest, with its alerts closed. */
  async function texts(quietMs = isPatient ? PATIENT_MS : QUIET_MS) {
    const alert = page.getByTestId('alert__button_0').filter({ visible: true });
    for (let steps = 0; steps < 20; steps += 1) {
      await drawn(page, quietMs);
      if (underWay.size) continue;
      const said = (await page.locator('body').innerText()).match(REASON) ?? [];
      if (said.length > 1) isToldTwice = true;
      if (!(await alert.count())) break;
      await alert.last().click();
    }
    const text = await page.locator('body').innerText();
    // Icons are letters of their own.
    return text.split('\n').filter((line) => /[\p{L}\p{N}]/u.test(line));
  }

  async function open(route: string) {
    isVisiting = true;
    const page = [route, params[route]] as const;
    await home.evaluate((pages, [name, given]) => pages.navigate(name, given), page);
  }

  /** Opens it while no answer comes, and gives whether it says nothing meanwhile. */
  async function staysBlank(route: string) {
    let release = () => {};
    held = new Promise((resolve) => {
      release = resolve;
    });
    await open(route);
    await drawn(page, WAITING_MS);
    const isNothingThere = asked.size > 0 && (await isBlank(page));
    release();
    held = undefined;
    return isNothingThere;
  }

  async function settled() {
    const shown = await texts();
    // Some pages read a moment later.
    return asked.size ? shown : texts(PATIENT_MS);
  }

  async function textsOf(route: string) {
    await open(route);
    return settled();
  }

  async function goHome() {
    isVisiting = false;
    await home.evaluate((page) => {
      let pages = page;
      while (!pages.getState().routeNames.includes('IndexTabScreen')) {
        pages = pages.getParent() as typeof page;
      }
      pages.reset({ index: 0, routes: pages.getState().routes.slice(0, 1) });
    });
    await texts();
  }

  async function start() {
    isVisiting = false;
    isCut = nothing;
    await page.goto('/');
    await page.getByText('经营日记').first().waitFor();
    await texts();
    home = await navigationOf(page);
  }

  /** What is wrong with a page of which some calls fail. */
  async function visit(route: string, cut: Cut) {
    asked.clear();
    isCut = cut;
    isToldTwice = false;
    const isSilent = cut === everything && (await staysBlank(route));
    const unread = await (cut === everything ? settled() : textsOf(route));
    const signs = [isSilent && 'blank while it waits', isToldTwice && 'told twice'];
    isCut = nothing;
    if (![...asked].some(cut)) {
      await goHome();
      return [];
    }
    const retry = page.getByText(RETRY).filter({ visible: true });
    for (let rest = await retry.count(); rest > 0; rest -= 1) {
      // One of them may bring it all.
      if (await retry.count()) await retry.first().click();
      await texts();
    }
    if (isPatient) {
      // What a page can do without for a while comes when the user goes on.
      await textsOf('LicencesScreen');
      await (await navigationOf(page)).evaluate((pages) => pages.goBack());
    }
    const again = new Set(await texts());
    await goHome();
    if (isPatient || !usual.has(route)) {
      if (STAYING.includes(route)) await start();
      usual.set(route, await textsOf(route));
      await goHome();
    }
    const well = usual.get(route) ?? [];
    const untrue = unread.filter(
      (line) => NOTHING.test(line) && !DONE_HERE.test(line) && !well.includes(line),
    );
    const missing = well.filter((line) => !again.has(line) && !PASSING.test(line));
    return [
      ...signs.filter(Boolean).map((fault) => `${route}: ${fault}`),
      ...[...new Set(untrue)].map((line) => `${route} says "${line}"`),
      ...[...new Set(missing)].slice(0, 3).map((line) => `${route} lacks "${line}"`),
    ];
  }

  async function look(route: string, cut: Cut) {
    try {
      if (isPatient) await start();
      return await visit(route, cut);
    } catch (error) {
      return [`${route}: ${(error as Error).message}`];
    }
  }

  /** A slow machine isn't a fault: what is found has to be there again, on a page that had more time. */
  async function find(route: string, cut: Cut = everything) {
    if (!STAYING.includes(route) && !(await look(route, cut)).length) return [];
    isPatient = true;
    const faults = await look(route, cut);
    isPatient = false;
    return faults;
  }

  const allRoutes = () =>
    home.evaluate((page) => {
      let pages = page;
      while (!pages.getState().routeNames.includes('IndexTabScreen')) {
        pages = pages.getParent() as typeof page;
      }
      return pages.getState().routeNames;
    });

  return { find, allRoutes, asked };
}

const { PAGES, WALK } = process.env;
const wordsOf = (text: string) => text.split(/[\s,]+/).filter(Boolean);
const others = Array.from({ length: WALK ? WALKERS : 0 }, () => '');
const parts = PAGES ? [PAGES] : [...MAIN, ...others];
for (const [part, names] of parts.entries()) {
  test(`what couldn't be read isn't nothing, ${part + 1}`, async ({ page }) => {
    if (WALK) test.setTimeout(0);
    await login(page);
    const { find, allRoutes, asked } = await visitor(page);
    const isOther = (route: string) => !MAIN.some((names) => wordsOf(names).includes(route));
    const routes = names
      ? wordsOf(names)
      : (await allRoutes()).filter(isOther).filter((_, at) => at % WALKERS === part % WALKERS);
    const faults: string[] = [];
    const tell = async (route: string, method?: string) => {
      const found = await find(route, method ? (one) => one === method : everything);
      const without = method ? ` without ${method}` : '';
      for (const fault of found) {
        faults.push(fault + without);
        // The walk takes long, and somebody may end it.
        console.log(fault + without);
      }
    };
    for (const route of routes) {
      await tell(route);
      const methods = WALK ? [...asked] : [];
      if (methods.length > 1) for (const method of methods) await tell(route, method);
      if (WALK) console.log(`${route}: ${methods.length} calls`);
    }
    expect(faults).toEqual([]);
  });
}
