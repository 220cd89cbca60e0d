import { copyFileSync, rmSync } from 'node:fs';
import { runInAction } from 'mobx';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Form } from '../../server/core/people/session';
import { openDb, value } from '../../server/core/records/db';
import { total } from '../../server/core/records/ledger';
import { dateText } from '../../server/core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../server/testShop';
import { BillType } from '../bill/BillType';
import { BillCopyAsOptions } from '../bill/copyAs/BillCopyAsOptions';
import { copiedLines } from '../bill/copyAs/copiedLines';
import { exchangeSale } from '../bill/copyAs/exchangeGoods';
import { copyBill } from '../bill/details/copyBill';
import { editBill } from '../bill/details/editBill';
import { SaleBillDetailsStore } from '../bill/details/SaleBillDetailsStore';
import { addScannedGoods } from '../bill/editor/addScannedGoods';
import { BillDetailEditorStore } from '../bill/grid/BillDetailEditorStore';
import { mayEditPrice } from '../bill/grid/goodsPrice';
import { BillPayingScreenStore, type PaidBill } from '../bill/paying/BillPayingScreenStore';
import { CouponsSelectStore } from '../bill/paying/coupons/CouponsSelectStore';
import type { UsableCoupon } from '../bill/paying/coupons/UsableCoupon';
import { deductScore } from '../bill/paying/points/deductScore';
import { BillPendingStore } from '../bill/pending/BillPendingStore';
import { PendingBillSvc } from '../bill/pending/PendingBillSvc';
import { SalesBillRefundInfoStore } from '../bill/refund/SalesBillRefundInfoStore';
import { submitRefund } from '../bill/refund/submitRefund';
import { chooseCustomer, dealVipCode } from '../bill/sale/screen/chooseCustomer';
import { onBottomButtonClick } from '../bill/sale/screen/onBottomButtonClick';
import { onSelectCoupons } from '../bill/sale/screen/onSelectCoupons';
import type { SaleEditorParams } from '../bill/sale/screen/SaleEditor';
import { SaleEditorSession } from '../bill/sale/screen/SaleEditorSession';
import { suspendBill } from '../bill/sale/screen/suspendBill';
import { enterTestShop, loadRights } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { minus, plus } from '../core/numbers/DecimalMath';
import {
  applyParameters,
  askParameters,
  PARAMETER_GROUPS,
  type ParameterGroup,
} from '../core/parameters/parameterGroups';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { setupLogger } from '../core/usage/AppLogger';
import { customerProviderLookup } from '../customer/customerProviderLookup';
import { CollectionStore } from '../customer/pay/CollectionStore';
import { settlePayment } from '../customer/pay/settlePayment';
import { DbSyncCore } from '../db/DbSyncCore';
import { DictType } from '../db/DictType';
import { SmartScannerSvc } from '../devices/SmartScannerSvc';
import { scannedGoods } from '../devices/scannedGoods';
import { connectTestServer } from '../net/testServer';
import { sounds } from '../platform/sounds';
import { ShopManageStore } from '../staff/shops/ShopManageStore';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

/** Who works in the shop. */
export const STAFF = {
  owner: '13800000001',
  manager: '13800000002',
  cashier: '13800000003',
  trainee: '13800000005',
  storekeeper: '13800000008',
  receiver: '13800000009',
};
export type Who = keyof typeof STAFF;

/** What the shop sells, each in two sizes. It has paid half of that, and has ten of each size. */
export const PRICES = { shirt: 100, trousers: 200, coat: 400, belt: 50 };
export type Goods = keyof typeof PRICES;
export type Size = 'S' | 'M' | 'L';
/** In which all of them come. */
export const SIZES: Size[] = ['S', 'L'];

/** Everybody's days are the same, whenever this runs. */
const FIRST_MORNING = new Date(2027, 2, 10, 10);
const DAY_MS = 86_400_000;
const MINUTE_MS = 60_000;

/** What the server has for each device. */
const TABLES = [
  'dres_style',
  'dres_style_detail',
  'dres_shop_sku',
  'sc_dict',
  'sc_user_cust',
  'sc_org_supp',
  'hr_staff',
];

export interface Shop {
  file: string;
  goods: Record<string, number>;
  customers: Record<string, number>;
  suppliers: Record<string, number>;
  accounts: Record<string, number>;
}

export const codeOf = (goods: string, size: Size = 'S') => `${goods}-${size}`;

const NAMES = { black: '黑色', white: '白色', S: 'S', M: 'M', L: 'L' };

/** The numbers of colours and sizes. */
export let specs: Record<keyof typeof NAMES, number>;

function readSpecs({ ask }: ReturnType<typeof logIn>) {
  const entries = [DictType.color, DictType.size].flatMap(
    (typeId): Form[] => ask('vx-config-list-dict', { typeId, pageSize: 0 }).rows,
  );
  const codes = Object.entries(NAMES).map(([spec, name]) => {
    return [spec, entries.find(({ codeName }) => codeName === name)?.codeValue];
  });
  return Object.fromEntries(codes) as typeof specs;
}

/** Black ones in S and L, of which there are so many each. */
export function addGoods(
  { goods }: Pick<Shop, 'goods'>,
  name: string,
  { price, cost = price / 2, pieces }: { price: number; cost?: number; pieces: number },
) {
  const skus = SIZES.map((size) => ({ colorId: specs.black, sizeId: specs[size], size }));
  goods[name] = logIn().ask('vx-dres-saveGoods', {
    spuCommonDto: {
      name,
      code: name,
      colorIds: String(specs.black),
      sizeIds: skus.map(({ sizeId }) => sizeId).join(),
      stdprice1: price,
      purPrice: cost,
    },
    spuExtraDto: { isPublic: 1 },
    spuBarcodes: skus.map(({ size, ...sku }) => ({ ...sku, barcode: codeOf(name, size) })),
    stock: skus.map(({ size, ...sku }) => ({ ...sku, stockNum: pieces })),
  }).val;
}

/** A shop on its first morning. `more` adds what the stories of a page begin with. */
function prepareShop(more?: (shop: Shop) => void): Shop {
  vi.useFakeTimers({ toFake: ['Date'], now: FIRST_MORNING });
  openTestShop();
  const file = String(value("SELECT file FROM pragma_database_list WHERE name = 'main'"));
  const boss = logIn();
  const { ask } = boss;
  const goods: Shop['goods'] = {};
  specs = readSpecs(boss);
  for (const [name, price] of Object.entries(PRICES))
    addGoods({ goods }, name, { price, pieces: 10 });
  const customers: Shop['customers'] = {
    Anna: ask('vx-mdm-saveCustomer', { userName: 'Anna', discount: 0.9 }).val,
    Ben: ask('vx-mdm-saveCustomer', { userName: 'Ben' }).val,
  };
  const suppliers = { Lee: ask('vx-mdm-saveSupplier', { name: 'Lee' }).val };
  const { rows } = ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 });
  const accounts = Object.fromEntries(rows.map(({ name, id }: Form) => [name, id]));
  const shop = { file, goods, customers, suppliers, accounts };
  more?.(shop);
  closeTestShop();
  return shop;
}

/** A screen before which only the bill's editor lies. What it leads to is noted. */
function screen() {
  const opened: { name: string; params: object }[] = [];
  const navigate = (name: string, params: object) => opened.push({ name, params });
  const routes = [{ key: 'till', name: 'SaleBillEditor' }];
  const navigation = {
    isFocused: () => true,
    getState: () => ({ routes }),
    addListener: () => () => undefined,
    navigate,
    replace: navigate,
    goBack: () => undefined,
    dispatch: () => undefined,
  };
  return { opened, navigation: navigation as never };
}

interface Added {
  size?: Size;
  num?: number;
}

interface CouponChoice {
  coups: ConstructorParameters<typeof CouponsSelectStore>[0];
  onSelectedHandler: (coupons: UsableCoupon[]) => void;
}

interface Payment {
  off?: number;
  /** "So much will do." */
  to?: number;
  postage?: number;
  /** Points pay a part, 100 of them for 1. */
  points?: number;
  /** What the shop keeps for the customer pays first. */
  isOwn?: boolean;
  on?: string;
  money?: number;
}

/** What is done at a till, each time as its page does it. */
export class Till {
  /** Questions that somebody had to answer, and what was refused. */
  readonly asked: string[] = [];
  readonly refused: string[] = [];
  /** Buttons that are pressed in place of the one that goes on. Whoever takes goods back here knows no sale of theirs. */
  answers: string[] = [t('otherPiece')];
  /** The money that pages said would come in. */
  said = 0;
  private before: Figures = {};
  protected readonly screen = screen();
  protected editor?: SaleEditorSession;

  constructor(
    readonly shop: Shop,
    private readonly also: (shop: Shop) => Figures = () => ({}),
  ) {
    this.begin();
  }

  get store() {
    return stores.saleEditorStore;
  }

  /** Asks the server past the application, as the owner. */
  ask(method: string, form: Form = {}): Form {
    return logIn().ask(method, form);
  }

  answer(title = '', message = '', buttons: { text?: string; onPress?(): void }[] = []) {
    const text = message || title;
    // It is saved already: only its money is still to be sent.
    if (text.startsWith(t('sendMoneyBack', { money: '' }).trim())) return;
    (buttons.length > 1 ? this.asked : this.refused).push(text);
    const wanted = buttons.find((button) => this.answers.includes(button.text ?? ''));
    const next = buttons.findLast((button) => button.text !== t('cancel'));
    (wanted ?? next)?.onPress?.();
  }

  // --- Who, and when

  /** Somebody takes over the till. */
  async logIn(who: Who) {
    this.leave();
    await enterTestShop(STAFF[who]);
    stores.shopManageStore ??= new ShopManageStore();
    await loadRights();
    await Promise.all(
      (Object.keys(PARAMETER_GROUPS) as ParameterGroup[]).map(async (group) => {
        const { codes } = PARAMETER_GROUPS[group];
        const { answer } = await askParameters(group, codes);
        applyParameters(group, codes, answer.data);
      }),
    );
    await this.synchronise();
  }

  /** The device hears of what somebody has changed elsewhere. */
  synchronise() {
    return DbSyncCore.syncDataWithTypes(TABLES);
  }

  nextDay() {
    this.leave();
    vi.setSystemTime(Date.now() + DAY_MS);
  }

  /** What counts is what happens from today on. */
  async yesterday<Result>(deeds: () => Promise<Result>) {
    const result = await deeds();
    this.nextDay();
    this.begin();
    return result;
  }

  begin() {
    this.before = this.figures();
    this.said = 0;
    this.asked.length = 0;
    this.refused.length = 0;
  }

  /** From now on the goods cost so much. */
  async markDown(goods: string, price: number) {
    const id = this.shop.goods[goods];
    this.ask('vx-dres-saveGoods', { id, spuCommonDto: { stdprice1: price } });
    await this.synchronise();
  }

  /** For a week, they cost so many percent less. */
  discount(goods: string, percent: number) {
    const execVal = { execType: 1, execNum: (100 - percent) / 10 };
    this.ask('vx-act-timeLimitDiscountAct-save', {
      actName: goods,
      shopIds: '-1',
      spuRange: 3,
      spuList: [{ spuId: this.shop.goods[goods], execVal }],
      startDate: `${dateText()} 00:00:00`,
      endDate: `${dateText(new Date(Date.now() + 7 * DAY_MS))} 23:59:59`,
    });
  }

  // --- A sale

  protected async open(params?: SaleEditorParams) {
    this.leave();
    vi.setSystemTime(Date.now() + MINUTE_MS);
    const route = { key: 'till', name: 'SaleBillEditor', params };
    this.editor = new SaleEditorSession(this.screen.navigation, route as never);
    const { editor } = this;
    await editor.open();
    await vi.waitFor(() => expect(editor.isReady).toBe(true));
    return editor;
  }

  /** Goods can be looked at before anything is on the sale. */
  async beginSale(params?: SaleEditorParams) {
    await this.open(params);
  }

  /** Nothing of the open sale is left. */
  leave() {
    this.editor?.close();
    this.editor = undefined;
  }

  private async current() {
    return this.editor ?? this.open();
  }

  async scan(goods: string, { size, num = 1 }: Added = {}) {
    const { scannerSvc, store } = await this.current();
    for (let count = 0; count < num; count += 1) SmartScannerSvc.dispatch(codeOf(goods, size));
    await scannerSvc.betweenCodes(() => store.promotions.match());
  }

  /** A piece comes back on the sale that is made. */
  async takeBack(goods: string, { size, num = 1 }: Added = {}) {
    const { store } = await this.current();
    const item = await scannedGoods.find(codeOf(goods, size));
    if (!item) throw new Error(`No ${goods}`);
    for (let count = 0; count < num; count += 1) {
      await addScannedGoods(store, item, 'reduction', 'camera_scan');
    }
    await store.promotions.match();
  }

  /** Says whose bill it is; without a name it is nobody's. */
  async name(customer?: string) {
    const { store } = await this.current();
    const id = customer && this.shop.customers[customer];
    const chosen = id ? await customerProviderLookup.fetchCustomerItem(id) : undefined;
    await chooseCustomer(store, chosen);
  }

  /** The customer shows the code of her card. */
  async showCard(code: string) {
    const { store } = await this.current();
    await dealVipCode(store, code);
  }

  /** A piece comes with the others, and costs nothing. */
  async giveAway(goods: string) {
    const { store } = await this.current();
    const item = await scannedGoods.find(codeOf(goods));
    if (!item) throw new Error(`No ${goods}`);
    await store.addDetailItem(item, 1, true);
  }

  /** Chooses the newest of the customer's coupons that holds for the bill; says whether there is one. */
  async chooseCoupon() {
    const editor = await this.current();
    await onSelectCoupons(editor);
    const { params } = this.screen.opened.at(-1) as { params: CouponChoice };
    const choice = new CouponsSelectStore(params.coups);
    const [{ data }] = choice.sections;
    if (data.length && !choice.chosen.length) choice.toggle(data[0]);
    params.onSelectedHandler(choice.chosen);
    await editor.store.promotions.match();
    return choice.chosen.length > 0;
  }

  private lineOf(goods: string) {
    const line = this.store.detailItems.find(({ goodsItem }) => goodsItem.code === goods);
    if (!line) throw new Error(`No ${goods} on the bill`);
    return line;
  }

  /** Types what a piece costs, where the line lets him. */
  async price(goods: string, price: number) {
    const line = this.lineOf(goods);
    if (!mayEditPrice(this.store, line.goodsItem, line.num)) {
      this.refused.push(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
      return;
    }
    const entry = new BillDetailEditorStore(line, this.store);
    entry.updatePrice(price);
    await entry.save().catch(({ message }: Error) => this.refused.push(message));
  }

  /** Another size was taken than the line says. */
  async size(goods: string, size: Size) {
    const { store } = await this.current();
    const item = await scannedGoods.find(codeOf(goods, size));
    if (!item) throw new Error(`No ${goods}`);
    const entry = new BillDetailEditorStore(this.lineOf(goods), store);
    await entry.changeGoods(item, async () => true);
    await entry.save();
    await store.promotions.match();
  }

  /** Has the payment opened, with what is typed there. */
  async openPayment({ off = 0, to, postage = 0, points = 0, isOwn }: Payment = {}) {
    const { opened } = this.screen;
    opened.length = 0;
    await onBottomButtonClick(await this.current());
    const payment = opened.find(({ name }) => name === 'BillPayingScreen');
    if (!payment) return undefined;
    const page = new BillPayingScreenStore(payment.params as PaidBill, () => true);
    await page.refresh();
    if (off) {
      const refusal = page.mayWipeZero
        ? page.checkFavorMoney(off)
        : PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE;
      if (refusal) this.refused.push(refusal);
      else page.changeFavorMoney(String(off));
    }
    if (to) page.eraseMoney('eraseTo', to);
    if (postage) page.changeOtherCost(String(postage));
    if (points) deductScore(this.store, { money: points / 100, score: points });
    if (isOwn) for (const model of page.customPayModels) page.fillStoredMoney(model);
    return page;
  }

  /** Pays in cash what the page asks for, or what is said. */
  async pay({ on = '现金', money, ...typed }: Payment = {}) {
    const page = await this.openPayment(typed);
    if (!page) return undefined;
    const { store } = this;
    const item = store.accounts.items.find(({ account }) => account.name === on);
    const isNew = store.type !== 'edit';
    const isAsked = store.accounts.filled.length > 0 || (isNew && page.payingStore.owe > 0);
    if (item && !item.value && isAsked) page.moveTo(item);
    if (item && money !== undefined) page.setAmount(item, money);
    const filled = plus(0, ...store.accounts.filled.map((one) => Number(one.value)));
    const sum = store.isReturn ? -filled : filled;
    const saved = await page.onPayingConfirm();
    page.close();
    if (!saved) return undefined;
    this.leave();
    this.said = plus(this.said, sum);
    return Number(saved.data.val);
  }

  /** Sells a piece, and gives the sale. */
  async sell(goods: string, customer?: string) {
    if (customer) await this.name(customer);
    await this.scan(goods);
    return Number(await this.pay());
  }

  /** Goes to the payment, types there what is let off, and comes back to the bill. */
  async typePayment(typed: Pick<Payment, 'off' | 'to'>) {
    const page = await this.openPayment(typed);
    page?.close();
  }

  remark(text: string) {
    runInAction(() => {
      this.store.rem = text;
    });
  }

  async putAside() {
    await suspendBill(await this.current());
    this.leave();
  }

  /** Goes on with the newest one that was put aside. */
  async takeUp() {
    const list = new BillPendingStore(BillType.SALE);
    await list.loadPendingBill();
    await this.open({
      type: 'pending',
      data: await PendingBillSvc.load(list.showDataSource[0].id),
    });
  }

  // --- Saved sales

  protected async pageOf(id: number) {
    const page = new SaleBillDetailsStore(id);
    await page.load();
    return page;
  }

  /** Opens a saved sale for changes. */
  async correct(id: number) {
    const { opened, navigation } = this.screen;
    opened.length = 0;
    try {
      await editBill(await this.pageOf(id), navigation);
    } catch (error) {
      this.refused.push((error as Error).message);
    }
    const editor = opened.find(({ name }) => name === 'SaleBillEditor');
    if (editor) await this.open(editor.params as SaleEditorParams);
    else await vi.waitFor(() => expect(this.refused).not.toEqual([]));
  }

  /** Begins an exchange with the receipt: one piece of the first goods comes back on a new sale. */
  async exchange(id: number) {
    const { billItem, copyAsOptions } = await this.pageOf(id);
    const [line] = copiedLines(BillCopyAsOptions.EXCHANGE, billItem?.details);
    if (!copyAsOptions.includes(BillCopyAsOptions.EXCHANGE) || !billItem) {
      this.refused.push('No exchange');
      return;
    }
    const [, params] = exchangeSale(billItem, new Map([[line.id, 1]]));
    await this.open(params as SaleEditorParams);
  }

  /** Somebody voids a sale by mistake, and makes it once more. */
  async makeAgain(id: number) {
    this.ask('vx-rofa-cancellationBill', { id, returnUsedCoupons: true });
    const { billItem } = await this.pageOf(id);
    await copyBill(billItem as never, this.screen.navigation);
    await this.open(this.screen.opened.at(-1)?.params as SaleEditorParams);
  }

  /** All of a sale comes back on its own page, the money as that proposes. */
  async refund(id: number) {
    const { billItem } = await this.pageOf(id);
    const form = new SalesBillRefundInfoStore(billItem as never);
    await form.loadStoredGiftDeductionRule();
    await submitRefund(form);
  }

  // --- Money without goods

  /** A customer pays what he owes, in cash; some of it may be let off. */
  async collect(customer: string, money: number, { off = 0 } = {}) {
    const page = new CollectionStore({ id: this.shop.customers[customer], name: customer });
    await page.load();
    const cash = page.accounts.items.find(({ account }) => account.name === '现金');
    if (!cash) throw new Error('No cash');
    page.setAmount(money, cash.account);
    if (off) page.setFavorMoney(String(off));
    await settlePayment(page);
    this.said = plus(this.said, money);
  }

  // --- What came of it

  /** What is other than when the story began. */
  changes() {
    const changes = Object.entries(this.figures()).map(([name, num]) => {
      return [name, minus(num, this.before[name] ?? 0)] as const;
    });
    return Object.fromEntries(changes.filter(([, num]) => num));
  }

  /** As the till shows it. */
  private balanceOf(traderId: number) {
    const { balance } = this.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId });
    return Number(balance) || 0;
  }

  private figures(): Figures {
    const { accounts, customers, suppliers, goods } = this.shop;
    const until = { proDateGte: dateText(FIRST_MORNING), proDateLte: dateText(), shopIds: '11' };
    const { rows: staff } = this.ask('vx-rofa-fetchStatisticsStaffPerformanceData', until);
    const styles: Form[] = this.ask('vx-dres-spu-list', { shopId: 11, flag: 1, pageSize: 0 }).rows;
    return {
      drawer: total('account', accounts.现金),
      card: total('account', accounts.银行卡),
      sales: Number(this.ask('vx-rofa-diary-findProfitSum', until).money) || 0,
      performance: plus(0, ...staff.map((one: Form) => Number(one.performance) || 0)),
      ...entriesOf(customers, (id, name) => [
        [`${name}’s balance`, this.balanceOf(id)],
        [`${name}’s gift money`, total('gift', id)],
      ]),
      ...entriesOf(suppliers, (id, name) => [[`owed to ${name}`, -total('balance', id)]]),
      ...entriesOf(goods, (id, name) => [
        [`${name} in stock`, Number(styles.find((one) => one.id === id)?.invNum) || 0],
      ]),
      ...this.also(this.shop),
    };
  }
}

const entriesOf = (
  ids: Record<string, number>,
  figuresOf: (id: number, name: string) => [string, number][],
) => Object.fromEntries(Object.entries(ids).flatMap(([name, id]) => figuresOf(id, name)));

type Figures = Record<string, number>;

/** Money that comes in for these pieces, in cash. Below 0 it goes out, and so do pieces that come back. */
export const paid = (money: number, sold: Figures = {}): Figures => ({
  drawer: money,
  sales: money,
  performance: money,
  ...Object.fromEntries(Object.entries(sold).map(([goods, num]) => [`${goods} in stock`, -num])),
});

interface Said {
  /** So many questions may come. */
  asked?: number;
  /** Somebody is told that he may not, or can't. */
  isRefused?: boolean;
}

type Deeds = (till: Till) => Promise<unknown>;

/** One shop for a file of stories; each visit is to a copy of it. `also` are figures that this file needs. */
export function openTill(more?: (shop: Shop) => void, also?: (shop: Shop) => Figures) {
  let shop: Shop;

  beforeAll(() => {
    setupLogger();
    connectTestServer();
    vi.spyOn(sounds, 'play').mockResolvedValue();
    shop = prepareShop(more);
  });
  afterAll(() => {
    vi.useRealTimers();
  });

  return async function visit(deeds: Deeds) {
    const file = `${shop.file}.story`;
    copyFileSync(shop.file, file);
    vi.setSystemTime(FIRST_MORNING);
    openDb(file);
    const till = new Till(structuredClone(shop), also);
    vi.spyOn(AppAlert, 'alert').mockImplementation((title, message, buttons) =>
      till.answer(title, message, buttons),
    );
    vi.spyOn(Toast, 'mention').mockImplementation((text) => void till.refused.push(text));
    vi.spyOn(Toast, 'show').mockImplementation((text) => {
      // Which right it takes.
      if (text?.includes('权限')) till.refused.push(text);
    });
    try {
      await deeds(till);
    } finally {
      till.leave();
      // The next story has a device that knows nothing of this one.
      await DbSyncCore.clearData();
      closeTestShop();
      rmSync(file);
    }
  };
}

/** Tells stories at a till; each is a test of its own. */
export function openStories(...prepared: Parameters<typeof openTill>) {
  const visit = openTill(...prepared);

  /** `right` says what is other than on the first morning: what it doesn't name is as it was. */
  const live = (deeds: Deeds, right: Figures, { asked = 0, isRefused = false }: Said = {}) =>
    visit(async (till) => {
      await deeds(till);
      const wanted = Object.fromEntries(Object.entries(right).filter(([, num]) => num));
      expect(till.changes(), [...till.asked, ...till.refused].join('\n')).toEqual(wanted);
      expect(till.asked.length, till.asked.join('\n')).toBeLessThanOrEqual(asked);
      expect(till.refused.length > 0, till.refused.join('\n')).toBe(isRefused);
    });

  type Story = [name: string, deeds: Deeds, right: Figures, said?: Said];
  const story = (...[name, ...rest]: Story) => test(name, () => live(...rest));
  /** One that isn't right yet. */
  story.fails = (...[name, ...rest]: Story) => test.fails(name, () => live(...rest));
  return story;
}
