import type { Page } from '@playwright/test';
import { post } from '../server/core/records/ledger';
import { dateText, type Rec, records } from '../server/core/records/record';
import { keepOnly, kept } from './deviceStore';
import { digitFaults } from './digits';
import { login } from './login';
import { navigationOf, pagesOf } from './navigationOf';
import { chooseSupplier, openPurchase } from './openPurchase';
import { pageParams } from './routes';
import { scanFirst } from './scan';
import { expect, test } from './shop';
import { typist } from './typist';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

/** Opens a page as another would that waits for what is typed, and tells what it hears. */
const openRoute = async (page: Page, route: string, params: object = {}) =>
  (await navigationOf(page)).evaluate(
    (pages, [name, given]) => {
      const hear = (...heard: unknown[]) => {
        const seen = new WeakSet();
        const text = JSON.stringify(heard, (_key, value) => {
          if (typeof value !== 'object' || !value) return value;
          if (seen.has(value)) return undefined;
          seen.add(value);
          return value instanceof Map ? [...value] : value;
        });
        console.debug(`heard ${text}`);
      };
      const opener = new Proxy(given, {
        get: (target, key) => {
          if (key in target) return Reflect.get(target, key);
          return /^on[A-Z]|Handler$|Cb$/.test(String(key)) ? hear : undefined;
        },
      });
      pages.navigate(name, opener);
    },
    [route, params] as const,
  );

// All of a page is in sight.
test.use({ viewport: { width: 390, height: 1800 } });

function goods() {
  const plain = records('dres_style', { flag: 1, servFlag: 0 }, BOSS).find(
    ({ suppId, priceBySku, special }) => suppId && !priceBySku && !special,
  ) as Rec;
  const [sku] = records('dres_style_detail', { tenantSpuId: plain.id }, BOSS);
  const [supplier] = records('sc_org_supp', { id: plain.suppId }, BOSS);
  return { style: plain, sku, supplier };
}

const line = (page: Page) => page.getByTestId('bill-line').filter({ visible: true }).first();

async function sale(page: Page) {
  await button(page, '新增 销售').click();
  await scanFirst(page, goods().sku.barcode);
  await line(page).waitFor();
}

async function purchase(page: Page) {
  const { supplier, sku } = goods();
  await openPurchase(page);
  await chooseSupplier(page, supplier);
  await scanFirst(page, sku.barcode);
  await line(page).waitFor();
}

async function pay(page: Page, name: string) {
  await button(page, name).click();
  await page.getByTestId('totalSum').filter({ visible: true }).waitFor();
}

/** The colours and sizes of goods that are on the bill already. */
async function openGrid(page: Page) {
  await button(page, '选择货品').first().click();
  await page.getByPlaceholder('名称/款号/拼音').fill(goods().style.code);
  await button(page, RegExp(goods().style.code)).last().click();
  await page.getByRole('heading', { name: '录入数量' }).waitFor();
}

type Way = [name: string, open: (page: Page) => Promise<unknown>];

const waysInto = (kind: string, open: typeof sale, payName: string): Way[] => [
  [`a ${kind}`, open],
  [`a line of a ${kind}`, (page) => open(page).then(() => line(page).click())],
  [`more of a style in a ${kind}`, (page) => open(page).then(() => openGrid(page))],
  [`the payment of a ${kind}`, (page) => open(page).then(() => pay(page, payName))],
];

async function voucher(page: Page) {
  await sale(page);
  await pay(page, '去收款');
  await button(page, /^团购券核销/).click();
  await page.getByPlaceholder('券码').waitFor();
}

const WAYS: Way[] = [
  ...waysInto('sale', sale, '去收款'),
  ['a voucher', voucher],
  ...waysInto('purchase', purchase, '去付款'),
];

/** What somebody presses between the field and the main button. */
const PRESSED: Record<string, string> = { 'more of a style in a purchase': '直接修改' };

type Open = () => Promise<unknown>;
type Typist = Awaited<ReturnType<typeof typist>>;

/** What the fields of a page lose that can be opened again and again. */
async function faultsOf({ loses, untouched, fields, rest }: Typist, open: Open, pressed?: string) {
  const begin = async () => {
    await open();
    await rest();
    return fields();
  };
  let usual: Promise<string> | undefined;
  const askUsual = () => {
    usual ??= begin().then(() => untouched(pressed));
    return usual;
  };
  const faults: string[] = [];
  let tried = 0;
  for (let field = (await begin())[0]; field; field = (await begin())[tried]) {
    const fault = await loses(field, askUsual, pressed);
    if (fault) faults.push(fault);
    tried += 1;
  }
  return { faults, tried };
}

/** Logs in, and opens something again and again on a device that is as it was then. */
async function arrive(page: Page, open: Way[1]) {
  await login(page);
  const typing = await typist(page);
  await typing.rest();
  const before = await kept(page);
  const begin = async () => {
    await keepOnly(page, before);
    await open(page);
  };
  return { typing, begin };
}

for (const [name, open] of WAYS) {
  test(`what is typed counts, or the page says why not: ${name}`, async ({ page }) => {
    const { typing, begin } = await arrive(page, open);
    const { faults, tried } = await faultsOf(typing, begin, PRESSED[name]);
    expect(faults).toEqual([]);
    expect(tried).toBeGreaterThan(0);
  });
}

const CUSTOMER = 8522;
const SUPPLIER = 2050;

const PAYMENTS = ['customerReceive', 'customerRecharge', 'customerRefund', 'supplierPay'].map(
  (type): Way => [
    type,
    async (page) => {
      await page.getByText('经营日记').first().waitFor();
      const id = type === 'supplierPay' ? SUPPLIER : CUSTOMER;
      await openRoute(page, 'CustomerPayScreen', { type, dwxxData: { id } });
    },
  ],
);

const WITHOUT_NUMBERS = ['a voucher', 'a purchase'];

for (const [name, open] of [...WAYS, ...PAYMENTS]) {
  if (WITHOUT_NUMBERS.includes(name)) continue;
  test(`a number typed key by key is the same as entered at once: ${name}`, async ({ page }) => {
    // There is something to pay.
    for (const a of [CUSTOMER, SUPPLIER]) {
      post(-a, dateText(), [{ what: 'balance', a, num: -1150 }]);
    }
    const { typing, begin } = await arrive(page, open);
    const { faults, tried } = await digitFaults(page, begin, typing.rest);
    expect(faults).toEqual([]);
    expect(tried).toBeGreaterThan(0);
  });
}

const { PAGES, WALK } = process.env;
/** Each begins with a shop of its own: enough to keep all workers busy until the end. */
const WALKERS = 12;

/** They end the login or the shop, or need a device. */
const LEFT_OUT = /Switch|Auth|Login|Logout|Cancel|Camera|Scan/;

for (let part = 0; part < WALKERS; part += 1) {
  test(`what is typed on any page counts, ${part + 1} of ${WALKERS}`, async ({ page, context }) => {
    test.skip(!WALK && !PAGES, 'npm run walk');
    test.setTimeout(0);
    await login(page);
    await (await typist(page)).rest();
    const before = await kept(page);
    const params = pageParams();
    const routes =
      PAGES?.split(/[\s,]+/) ??
      (await (await pagesOf(page)).evaluate((pages) => pages.getState().routeNames));
    await page.close();

    const faults: string[] = [];
    const tell = (fault: string) => {
      faults.push(fault);
      // The walk takes long, and somebody may end it.
      console.log(fault);
    };
    for (const route of routes.filter((_, index) => index % WALKERS === part)) {
      if (LEFT_OUT.test(route)) continue;
      const own = await context.newPage();
      const typing = await typist(own);
      const begin = async () => {
        await keepOnly(own, before);
        await own.getByText('经营日记').first().waitFor();
        // Another page may have changed the shop since.
        await typing.rest();
        await openRoute(own, route, params[route]);
      };
      for (const find of [
        () => faultsOf(typing, begin),
        () => digitFaults(own, begin, typing.rest),
      ]) {
        const found = await find().catch(({ message }) => ({ faults: [message] }));
        for (const fault of found.faults) tell(`${route}: ${fault}`);
      }
      await own.close();
    }
    expect(faults).toEqual([]);
  });
}
