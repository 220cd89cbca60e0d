// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { transferPriceOf } from '../../server/bill/transferPrices';
import { saveParam } from '../../server/core/params';
import { seededRandom } from '../../server/core/random';
import { type Flow, post, total } from '../../server/core/records/ledger';
import { insert, records, update } from '../../server/core/records/record';
import type { SaleEditorStore } from '../bill/sale/SaleEditorStore';
import { SaleEditorSession } from '../bill/sale/screen/SaleEditorSession';
import { ask, openTestShop, openTestShopAs } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { groupsWith, PARAMETER_GROUPS } from '../core/parameters/parameterGroups';
import { reloadParameters } from '../core/parameters/parameterLoaders';
import { mayUsePriceType } from '../core/rights/mayUsePriceType';
import { stores } from '../core/stores';
import { RechargeStore } from '../customer/pay/RechargeStore';
import { DbSyncSvc } from '../db/DbSyncSvc';
import { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { fetchGoodsEditItem } from '../goods/editor/fetchGoodsEditItem';
import { TransfersEditorStore } from '../stock/shopBills/TransfersEditorStore';
import { SHARE_PARAMS_MAP } from './business/shareParams';
import { funcSettings } from './functions/funcSettings';

const owner = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
const COMBINATIONS = Number(process.env.SETTINGS) || 20;

const SWITCH = ['0', '1'];
const MODES = ['0', '1', '2', '3'];

/** What the pages of the settings let one choose. */
const OFFERED: Record<string, readonly string[]> = {
  ...Object.fromEntries(funcSettings.map(({ code }) => [code, SWITCH])),
  ...Object.fromEntries(
    SHARE_PARAMS_MAP.flatMap(({ items }) =>
      items.map(({ code, enableSharedValue, apartValue }) => [
        code,
        [enableSharedValue, apartValue],
      ]),
    ),
  ),
  sales_discount_mode: MODES,
  discount_for_guest: ['1', '0.95'],
  default_stdprice: ['1', '2'],
  sales_special_stdprice: ['', '3'],
  sales_roundoff_mode: MODES,
  sales_price_roundoff_mode: MODES,
  sales_detail_roundoff_mode: MODES,
  movesumprice: ['0', '1', '2'],
  rofa_dres_sales_warning_days: ['0', '7'],
  usescore: SWITCH,
};

/** What no story of goods and money tells. */
const ELSEWHERE: Record<string, string> = {
  price_by_sku: 'the goods editor offers such prices, and goods that have them keep them',
  search_goods_with_barcode: 'the search finds more',
  sales_pay_stored_value_need_verify: 'a code is asked for on the page',
  achie_avg_model: 'merit of several sellers',
  sales_secondsale_check: 'a question before goods come back',
  sales_check_backnum: 'a question before goods come back',
  rofa_sales_pend_bill_notify: 'a message to the tills',
  name_allow_repeat: 'names of customers and suppliers',
  rofa_times_card_enabled: 'pages that are offered',
  rofa_auth_without_mobile: 'logins of staff',
  show_logistics: 'a row on orders',
  sc_qrImportShowPay: 'a row on purchases',
  supp_search_diffby_shop: 'which suppliers a shop sees',
  sales_verify_overshop: 'bills of other shops among those to settle',
};

let sale: SaleEditorStore;
let goods: GoodsItem[];
let shirt: GoodsItem;
let coat: GoodsItem;

async function set(values: Record<string, string>) {
  for (const [code, val] of Object.entries(values)) {
    const { owner: kind, ownerId } = PARAMETER_GROUPS[groupsWith(code)[0]];
    for (const id of String(ownerId()).split(',')) saveParam(kind, Number(id), code, val, owner);
  }
  await reloadParameters(Object.keys(values));
}

const said = (work: Promise<unknown>) =>
  work.then(
    () => 'saved',
    (error: Error) => error.message,
  );

/** Rows of the ledger that no bill has made. */
let opening = 0;
const have = (flows: Flow[]) => post(--opening, '2026-01-01', flows);

function putInStock({ spuID: b, colorID: c, sizeID: d }: GoodsItem, pieces: number) {
  const { shopId: a } = owner;
  have([{ what: 'stock', a, b, c, d, num: pieces - total('stock', a, b, c, d) }]);
}

let customers = 0;

function newMember(fields: object = {}) {
  customers += 1;
  const userName = `客户${customers}`;
  const mobile = String(13_600_000_000 + customers);
  const { id } = insert('sc_user_cust', { userName, mobile, vipFlag: 1, ...fields }, owner);
  // He has brought it from before.
  post(id, '2026-01-01', [
    { what: 'stored', a: id, num: 100 },
    { what: 'score', a: id, num: 1000 },
  ]);
  return { id, name: userName };
}

async function begin(customer?: { id: number; name: string }) {
  sale.reset();
  sale.setDefaultPriceType();
  sale.setDefaultDiscount();
  if (customer) await sale.buyer.choose(customer);
}

/** What the till shows at the payment, and what comes of it. */
async function pay(isPaid = true) {
  sale.setPayAccounts();
  await sale.storedPayment.loadStoredGiftDeductionRule();
  if (!isPaid) sale.accounts.payNothing();
  const prices = sale.detailItems.map(({ realPrice }) => realPrice);
  const accounts = sale.accounts.filled.map(({ account }) => account.name);
  return [prices, sale.totalMoney, accounts, await said(sale.save())].join(' ');
}

/** A day in the shop: whatever a setting does to goods and money, one of these ends otherwise. */
const stories: Record<string, () => unknown> = {
  async guest() {
    await begin();
    for (const item of goods) await sale.addDetailItem(item, 1);
    return pay();
  },
  async member() {
    const member = newMember({ rank: 3, discount: 0.8 });
    await begin(member);
    await sale.addDetailItem(shirt, 1);
    const bought = await pay();
    await begin(member);
    await sale.addDetailItem(GoodsItem.copy(shirt, { price1: 80, price2: 70 }), 1);
    const { totalMoney } = sale;
    return [bought, total('score', member.id), total('stored', member.id), totalMoney];
  },
  async regular() {
    await begin(newMember({ rank: 3 }));
    await sale.addDetailItem(shirt, 1);
    return pay();
  },
  async debt() {
    await begin(newMember());
    await sale.addDetailItem(shirt, 1);
    return pay(false);
  },
  async 'more than there is'() {
    await begin();
    await sale.addDetailItem(coat, 9);
    return pay();
  },
  async order() {
    await begin(newMember());
    runInAction(() => {
      sale.isOrder = true;
    });
    await sale.addDetailItem(coat, 9);
    const outcome = await pay();
    runInAction(() => {
      sale.isOrder = false;
    });
    return outcome;
  },
  transfer: () => goods.map((item) => new TransfersEditorStore().getPrice(item)),
  count() {
    const { val: planId } = ask('vx-rofa-saveCheckPlan', { checkType: 5 });
    const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = coat;
    const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: -1 }];
    return said((async () => ask('vx-rofa-saveCheckBill', { planId, billDetails }))());
  },
  async recharge() {
    const customer = newMember();
    const store = new RechargeStore(customer);
    await store.load();
    const [{ account }] = store.accounts.items;
    store.setAmount(500, account);
    await store.submit();
    return total('score', customer.id);
  },
  async goods() {
    const rows = await fetchGoodsEditItem();
    return [...rows.values()].filter(({ enableShow }) => enableShow).map(({ key }) => key);
  },
  'somebody from the other shop'() {
    const { id } = newMember({ shopId: 12 });
    return said((async () => ask('vx-mdm-user-cust-getFullDtoById', { id }))());
  },
};

async function day() {
  for (const item of goods) putInStock(item, 3);
  const outcomes: string[] = [];
  for (const [name, story] of Object.entries(stories)) {
    outcomes.push(`${name}: ${JSON.stringify(await story())}`);
  }
  return outcomes.join('\n');
}

async function open(login: () => Promise<unknown>) {
  await login();
  sale = stores.saleEditorStore;
  const all = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 100 });
  const styles = [...new Map(all.map((item) => [item.spuID, item])).values()];
  const prices = [
    {
      stdprice1: 99.99,
      stdprice2: 89.55,
      stdprice3: 79.5,
      purPrice: 40.4,
      special: 0,
      discount: 0.9,
    },
    { stdprice1: 59.5, stdprice2: 0, stdprice3: 49.25, purPrice: 20, special: 1, discount: 0.85 },
    { stdprice1: 300.1, stdprice2: 0, stdprice3: 0, purPrice: 120, special: 0, discount: 1 },
  ];
  for (const [index, own] of prices.entries()) {
    update('dres_style', styles[index].spuID, { ...own, priceBySku: 0, servFlag: 0 }, owner);
  }
  await DbSyncSvc.execTasks(['dres_style', 'dres_style_detail'], true);
  const ids = styles.slice(0, 3).map(({ spuID }) => spuID);
  const anew = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 100 });
  goods = ids.flatMap((id) => anew.find(({ spuID }) => spuID === id) ?? []);
  [shirt, , coat] = goods;
}

test('each choice that the settings offer makes a difference', async () => {
  await open(openTestShop);
  const standard = {
    enable_multiple_stdprice: '1',
    default_stdprice: '2',
    sales_discount_mode: '0',
    inv_check_allownegative: '0',
    rofa_dres_sales_warning_days: '0',
  };
  await set(standard);
  const before = { ...stores.commonStore.businessParams, ...stores.commonStore.systemParam };
  const without: string[] = [];
  for (const [code, values] of Object.entries(OFFERED)) {
    if (ELSEWHERE[code]) continue;
    const outcomes = new Set<string>();
    for (const value of values) {
      await set({ [code]: value });
      outcomes.add(await day());
    }
    if (outcomes.size < values.length) without.push(code);
    await set({ [code]: before[code] ?? '' });
  }
  expect(without).toEqual([]);
});

const BY_CHANCE = {
  ...OFFERED,
  discount_for_guest: ['1', '0.95', '0.8'],
  unified_sales_discount: ['1', '0.8'],
  price_scale: ['2', '2', '1', '0'],
  sales_min_discount: ['', '0.9'],
  // Nobody is there to read the code out.
  sales_pay_stored_value_need_verify: ['0'],
};

const navigation = {
  isFocused: () => true,
  getState: () => ({ routes: [{ key: 'editor' }], index: 0, key: 'stack' }),
  getId: () => undefined,
  getParent: () => undefined,
  addListener: () => () => undefined,
  navigate: () => undefined,
  goBack: () => undefined,
};

/** Why a sale can't be opened. */
async function refusal() {
  const route = { key: 'editor', name: 'sale' };
  const editor = new SaleEditorSession(navigation as never, route as never);
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  await editor.open();
  const [told] = alert.mock.calls;
  if (!told) await vi.waitFor(() => expect(editor.isReady).toBe(true));
  editor.close();
  alert.mockRestore();
  return told?.[1];
}

/** One piece comes back, and a cheaper one goes out for it. */
async function exchange(customer?: { id: number; name: string }) {
  await begin(customer);
  await sale.addDetailItem(shirt, -1);
  await sale.addDetailItem(goods[1], 1);
}

/** The same goods, once scanned and once picked from their list. */
async function bothWays(customer?: { id: number; name: string }) {
  await begin(customer);
  for (const item of goods) sale.stashDetailItem(item);
  const picked = await said(sale.commitGoodsItemsAsync());
  const pickedPrices = [sale.detailItems.map(({ realPrice }) => realPrice).sort(), picked];
  await begin(customer);
  for (const item of goods) await sale.addDetailItem(item, 1);
  return [pickedPrices, [sale.detailItems.map(({ realPrice }) => realPrice).sort(), 'saved']];
}

test.each([
  ['the owner', openTestShop],
  ['a cashier who sees no price but the retail one', () => openTestShopAs('13800000005')],
])(
  'whatever is set together, %s sells, and the server books what the page asks',
  async (_who, login) => {
    await open(login);
    const { pick } = seededRandom(7);
    for (let number = 1; number <= COMBINATIONS; number += 1) {
      for (const item of goods) putInStock(item, 50);
      const settings = Object.fromEntries(
        Object.entries(BY_CHANCE).map(([code, values]) => [code, pick(values)]),
      );
      // Staff see the price at which their shop sells.
      if (!mayUsePriceType(2) && settings.enable_multiple_stdprice === '1') {
        settings.default_stdprice = '1';
      }
      await set(settings);
      const told = JSON.stringify(settings);
      expect(await refusal(), told).toBeUndefined();
      const transfer = new TransfersEditorStore();
      if (transfer.transfersPriceType) {
        const prices = goods.map((item) => transfer.getPrice(item));
        const booked = goods.map(({ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId }) =>
          transferPriceOf({ tenantSpuId, colorId, sizeId }, owner),
        );
        expect(prices, told).toEqual(booked);
        expect(Math.min(...prices), told).toBeGreaterThan(0);
      }
      const terms = pick([undefined, { rank: 3 }, { discount: 0.8 }]);
      const customer = terms && newMember(terms);
      const [picked, scanned] = await bothWays(customer);
      expect(picked, told).toEqual(scanned);
      for (const next of [undefined, exchange]) {
        await next?.(customer);
        if (sale.refundRefusal) {
          // The server refuses what the page does; who takes a dearer piece too gets no money back.
          expect(await pay(), told).toContain('退款需要有“退款”权限的同事办理');
          await sale.addDetailItem(coat, 1);
        }
        const { totalMoney, isReturn } = sale;
        expect(await pay(), told).toContain('saved');
        const booked = records('sale', {}, owner).at(-1)?.due;
        expect(booked, told).toBe(isReturn ? -totalMoney : totalMoney);
      }
    }
  },
);
