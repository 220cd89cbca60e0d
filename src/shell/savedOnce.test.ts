/*
 * Tests what the user hears, and what the server holds, when a save was carried out but its answer
 * got lost. Three tables feed shared tests: `CASES` make new records, `STEPS` move an existing
 * record on, and `SMALL` are small saves after which nothing more can be read. Pages are driven
 * through their stores, while `ask`, `records`, `insert` and `update` reach the test server
 * directly to prepare and to count. One shop serves the whole file and fills up as tests run, so
 * each test compares with a number taken at its own start.
 */
import { testCoupon } from '../../server/testCoupon';
import '../core/saving/watchChanges';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { post, total } from '../../server/core/records/ledger';
import { insert, records, update } from '../../server/core/records/record';
import type { Kind } from '../../server/core/records/recordFields';
import { testControl } from '../../server/core/testControl';
import { signBankContract, walletOf } from '../../server/finance/wallet';
import type { Sku } from '../../server/stock/openGoods';
import { localAdapter } from '../../server/testShop';
import { MoveGoodsSuggestStore } from '../ai/operations/MoveGoodsSuggestStore';
import { ChainTransfersHistoryStore } from '../bill/history/transfers/ChainTransfersHistoryStore';
import { TransfersHistoryStore } from '../bill/history/transfers/TransfersHistoryStore';
import { TransfersTypes } from '../bill/history/transfers/TransfersTypes';
import { SalesBillRefundInfoStore } from '../bill/refund/SalesBillRefundInfoStore';
import { submitRefund } from '../bill/refund/submitRefund';
import { withConsent } from '../bill/refund/withConsent';
import { ask, openTestShop } from '../bill/testShop';
import { AskGoodsEditStore } from '../chain/askGoods/AskGoodsEditStore';
import { upstreamGoodsApi } from '../chain/upstreamGoodsApi';
import { WrUpstreamDetailStore } from '../chain/upstreams/WrUpstreamDetailStore';
import { AppAlert } from '../components/popup/AppAlert';
import { DateUtl } from '../core/numbers/DateUtl';
import { stores } from '../core/stores';
import { CustomerScoreStore } from '../customer/account/CustomerScoreStore';
import { CustomerLabelStore } from '../customer/labels/CustomerLabelStore';
import { CustomerOpeDetailStore } from '../customer/operations/CustomerOpeDetailStore';
import { CustomerOperationsStore } from '../customer/operations/CustomerOperationsStore';
import { CustomerType } from '../customer/operations/crowdKinds';
import { SVIPOpenStore } from '../customer/paidRanks/SVIPOpenStore';
import { CollectionStore } from '../customer/pay/CollectionStore';
import type { CustomerPayStore } from '../customer/pay/CustomerPayStore';
import { RechargeStore } from '../customer/pay/RechargeStore';
import { SupplierPaymentStore } from '../customer/pay/SupplierPaymentStore';
import { TimesCardOpenStore } from '../customer/timesCards/TimesCardOpenStore';
import { UseTimesCardStore } from '../customer/timesCards/UseTimesCardStore';
import { AccountEditStore } from '../finance/accounts/AccountEditStore';
import { IncomeEditStore } from '../finance/inExp/IncomeEditStore';
import { IncomeExpensesTypeStore } from '../finance/inExp/IncomeExpensesTypeStore';
import { InExpType } from '../finance/inExp/InExpType';
import { AuthSaveType, EPaymentStore } from '../finance/onlinePay/EPaymentStore';
import { WalletManagerStore } from '../finance/wallet/WalletManagerStore';
import { WithDrawStore } from '../finance/wallet/WithDrawStore';
import { GoodsBatchPriceTabMode } from '../goods/batch/GoodsBatchChangePriceStore';
import { GoodsBatchOptionsStore } from '../goods/batch/GoodsBatchOptionsStore';
import { GoodsPropsAdjustApi } from '../goods/props/GoodsPropsAdjustApi';
import { CouponCustomersStore } from '../marketing/coupons/giving/CouponCustomersStore';
import { SendCoupsStore } from '../marketing/coupons/giving/SendCoupsStore';
import { SecondKillEditStore } from '../marketing/flashSales/SecondKillEditStore';
import { RebateMoneyStore } from '../marketing/rebates/RebateMoneyStore';
import { NetClient } from '../net/NetClient';
import { PrintManager } from '../print/PrintManager';
import { ConnectType } from '../print/PrintTemplate';
import { PrintTemplateEditStore } from '../print/settings/PrintTemplateEditStore';
import { templateActions } from '../print/settings/templateActions';
import { ReadingTaskStore } from '../purchase/aiTicket/ReadingTaskStore';
import { CurrencyStore } from '../settings/business/CurrencyStore';
import { ShopForm } from '../staff/shops/profile/ShopForm';
import { ShopManageStore } from '../staff/shops/ShopManageStore';
import { GoodUnsalableAnalyseStore } from '../statistics/goods/GoodUnsalableAnalyseStore';
import { SmartTagPurchaseStore } from '../statistics/tags/SmartTagPurchaseStore';
import { CheckPlanDetailStore } from '../stock/check/CheckPlanDetailStore';
import { anotherDevice } from './anotherDevice';

// It ships its sources, which only the application's bundler reads.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

/**
 * The spy does two jobs: `beforeAll` makes it answer with the last button, and `heard` reads its
 * calls as what the user was told.
 */
const alert = vi.spyOn(AppAlert, 'alert');
/**
 * Handed to the server's record functions where a test reads or writes records without a request.
 * Shop 11 is the shop under test; 12 is the other side of the transfers.
 */
const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
/**
 * Counts records with flag 1 only, so that one that was taken back drops out of the number.
 */
const count = (kind: Kind) => records(kind, { flag: 1 }, SESSION).length;
/**
 * Looked up by name at each call, from the accounts the client has loaded. The error makes a
 * missing account fail here, not later as an undefined id.
 */
const cash = () => {
  const account = stores.accountsStore.availableAccounts.find(({ name }) => name === '现金');
  if (!account) throw new Error('没有现金');
  return account;
};

/**
 * One kind of save that makes a new record. `save` builds its store anew on each call, so the
 * repeat can't lean on anything the first page still holds.
 */
interface Case {
  /** The server's method that loses its answer. */
  method: string;
  /** What is there once for each save. */
  kind: Kind;
  /** Opens the page and saves the same as before. */
  save(): Promise<unknown>;
  /** Somebody else takes back what was saved last; some things stay for good. */
  takeBack?(): unknown;
  /** Somebody else corrects it, where there is a form for that. */
  correct?(id: number): Promise<unknown>;
}

/**
 * The same amount and account each time, so that a second call is a repeat of the first; just the
 * category's code depends on the type.
 */
function inExp(type: InExpType) {
  const store = new IncomeEditStore(type);
  store.setCategory({ codeName: '房租', bizCode: type === 'income' ? 'in1' : 'out1' });
  store.change({ amount: 35, accountItem: cash() });
  return store.save();
}

/**
 * Submits what `load` has prepared, for cards and ranks where no amount is entered, unlike `pay`.
 */
async function sellAdvance(store: CustomerPayStore) {
  await store.load();
  await store.submit();
}

/**
 * The empty filter takes in records that were taken back too. It relies on the list being in the
 * order of insertion, so the last one is what was saved last.
 */
const newest = (kind: Kind) => records(kind, {}, SESSION).at(-1)?.id;
/**
 * Returns a function, so the id is looked up when the take-back runs. `CASES` is built while the
 * module loads, when the record to take back isn't there yet.
 */
const by = (method: string, kind: Kind) => () => ask(method, { id: newest(kind) });

/**
 * These are filled by `beforeAll`, which runs after `CASES` and `STEPS` are built. The entries may
 * therefore read them only inside their functions, never while the tables are being made.
 */
let sale: { main: { id: number }; details: Sku[] };
let customer: { val: number };
/**
 * Replaced before each test, unlike the fixtures around it.
 */
let receiver: number;
let supplier: { id: number };
let coupon: { val: number };
let card: object;
let rank: { val: number };
/**
 * The customer's first card in use, asked for anew at each call. The card gets there through the
 * case 'a card for ten uses', which has to stand before 'uses of a card' in `CASES`.
 */
const held = () => ask('vx-rofa-custTimesCard-list', { compId: customer.val, flag: 1 }).rows[0];

/**
 * Loads, then enters the amount, then submits. Saves use the 20 of the default, corrections pass
 * 30, so that a corrected record really differs from the first.
 */
async function pay(store: CustomerPayStore, money = 20) {
  await store.load();
  store.setAmount(money, cash());
  return store.submit();
}

/**
 * The tests make seven withdrawals through this, 70 in all, which stays well below the 500 that
 * `beforeAll` posts to the wallet.
 */
async function withdraw() {
  const store = new WithDrawStore(new WalletManagerStore());
  store.setMoney(10);
  return store.submit();
}

/**
 * Makes the sale that refunds, flash sales, price changes, orders and transfers take their goods
 * from. It returns the full bill as the server gives it, because the cases need the ids of its
 * lines.
 */
function sell() {
  const [{ tenantSpuId, colorId, sizeId }] = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  // Enough for what leaves the shop later.
  const came = { b: Number(tenantSpuId), c: Number(colorId), d: Number(sizeId), num: 50 };
  // The goods arrive by a posting to the ledger, with a bare record to hang it on. 50 come in and
  // 20 are sold below, so 30 more than before remain.
  const arrival = insert('sale', { form: {} }, SESSION);
  post(arrival.id, '2026-12-01', [{ what: 'stock', a: SESSION.shopId, ...came }]);
  // 20 pieces at 100 make the 2000 that stand in the line, in the total and in the payment. The
  // refund tests give back one piece at a time, so each refund is worth 100, and 20 pieces last
  // for all of them.
  const line = { tenantSpuId, colorId, sizeId, num: 20, price: 100, realPrice: 100, money: 2000 };
  const { val: id } = ask('vx-rofa-saveBill', {
    isPend: 0,
    details: [line],
    fin: { balance: 0 },
    main: { hashKey: 'sold once', shopId: SESSION.shopId, compId: 0, totalMoney: 2000 },
    payways: [{ typeId: 1, accountId: cash().id, money: 2000, payFlag: 1, tallyType: 1 }],
  });
  return ask('vx-rofa-getBillFull', { id, isPend: 0 });
}

/**
 * Gives to the current `receiver`, who is new in each test, so a coupon from an earlier test can't
 * raise the question about a second one on the same day.
 */
function giveCoupons() {
  const store = new SendCoupsStore([{ id: coupon.val, num: 1 } as never]);
  return withConsent((consent) => store.send(receiver, consent));
}

/**
 * Follows the order of the page: the upstreams are loaded first, since the provider's id picks the
 * goods list. Two pieces of the first item's first sku are then asked for, with the ids turned
 * into strings.
 */
async function askHeadOffice() {
  const store = new AskGoodsEditStore(false);
  await store.loadUpstreams();
  const { data } = await upstreamGoodsApi.list({ jsonParam: { suppId: store.provider?.id } });
  const [{ tenantSpuId, skus }] = data.rows;
  const [{ colorId, sizeId }] = skus;
  const sku = { spuId: String(tenantSpuId), colorId: String(colorId), sizeId: String(sizeId) };
  await store.addDetails([{ ...sku, num: 2 }]);
  return store.save([...store.lines.values()]);
}

/**
 * Each entry goes through up to four tests below and is saved several times in the same shop, so
 * it has to work beside the records of earlier runs. Without `takeBack` it is left out of the
 * take-back test; without `correct` the record is changed directly on the server.
 */
const CASES: Record<string, Case> = {
  'a request to the head office': {
    method: 'vx-rofa-chain-askBill-save',
    kind: 'chainAskBill',
    save: askHeadOffice,
    takeBack: by('vx-rofa-chain-askBill-cancel', 'chainAskBill'),
  },
  'a refund': {
    method: 'vx-rofa-saveBill',
    kind: 'sale',
    // Reads the sale again for each refund, then gives back one piece of its first line, in cash.
    // The refund is itself counted as a `sale`, and taken back as one.
    save() {
      const now = ask('vx-rofa-getBillFull', { id: sale.main.id, isPend: 0 });
      const store = new SalesBillRefundInfoStore(now, new Map([[now.details[0].id, 1]]));
      store.onAccountTapped(String(cash().id));
      return submitRefund(store);
    },
    takeBack: by('vx-rofa-cancellationBill', 'sale'),
  },
  'a recharge': {
    method: 'vx-mdm-payForRechargeMoney',
    kind: 'recharge',
    save: () => pay(new RechargeStore({ id: customer.val })),
    // The second argument opens the recharge that is already there, where the first opens a new
    // one for a customer. The collection and the supplier payment below work the same way.
    correct: (id) => pay(new RechargeStore(undefined, id), 30),
    takeBack: by('vx-rofa-finInVipRechargeBill-deleteBill', 'recharge'),
  },
  'a collection': {
    method: 'vx-rofa-saveBill',
    kind: 'sale',
    // A collection is counted among the sales, though it has its own method for being taken back.
    save: () => pay(new CollectionStore({ id: customer.val })),
    correct: (id) => pay(new CollectionStore(undefined, id), 30),
    takeBack: by('vx-mdm-canclePayForCollectMoney', 'sale'),
  },
  'a payment to a supplier': {
    method: 'vx-mdm-payForGiveMoney',
    kind: 'supplierPayment',
    save: () => pay(new SupplierPaymentStore({ id: supplier.id })),
    correct: (id) => pay(new SupplierPaymentStore(undefined, id), 30),
    takeBack: by('vx-mdm-canclePayForGiveMoney', 'supplierPayment'),
  },
  'a withdrawal': {
    method: 'vx-mdm-merchant-finCashBill-create',
    kind: 'withdrawal',
    save: withdraw,
  },
  'coupons for a customer': {
    method: 'vx-rofa-grantCoupsV2',
    kind: 'custCoupon',
    save: giveCoupons,
    takeBack: by('vx-rofa-deleteCoupon', 'custCoupon'),
  },
  'points given by hand': {
    method: 'vx-mdm-saveScoreChange',
    kind: 'scoreChange',
    // Asks for 10 more than the score it has just read. From 0, the lost save sets 10; the repeat
    // then reads 10 and asks for 20. The totals differ while the change is the same, and the
    // repeat must still be recognised.
    async save() {
      const store = new CustomerScoreStore(customer.val);
      await store.meetCustomer();
      const score = await store.loadScore();
      await store.adjustScore(String(score + 10), score);
    },
  },
  'a flash sale': {
    method: 'vx-act-secondKill-save',
    kind: 'secondKill',
    save: () => {
      const store = new SecondKillEditStore();
      store.chooseGoods({ tenantSpuId: sale.details[0].tenantSpuId } as never);
      // Goods have one at a time.
      const year = 2100 + records('secondKill', {}, SESSION).length;
      // The year grows with the number of flash sales, disabled ones included: with none there it
      // is 2100, with one 2101. No two periods overlap, but the repeat of a lost save carries a
      // later year than the first and must be recognised all the same.
      store.setTime('startDate', new Date(`${year}-01-01T18:00:00`));
      store.setTime('endDate', new Date(`${year}-01-01T20:00:00`));
      store.setPrice(9.9);
      store.set('stockNum', 5);
      return store.save();
    },
    takeBack: by('vx-act-secondKill-disable', 'secondKill'),
  },
  'prices that are raised': {
    method: 'vx-dres-spu-adjustPriceInBatch-saveByWhere',
    kind: 'goodsAdjust',
    save: () => {
      const spuRange = { tenantSpuIds: String(sale.details[0].tenantSpuId) };
      const form = { spuRange, typeid: GoodsBatchPriceTabMode.batchadd, stdprice1: 10 };
      // Taken out of the object and passed to `run` as a bare function.
      const { adjustPriceBatchByWhere } = GoodsPropsAdjustApi;
      return new GoodsBatchOptionsStore('batchAdjustPrice').run(form, adjustPriceBatchByWhere);
    },
    takeBack: by('vx-dres-spu-adjustPriceInBatch-revoke', 'goodsAdjust'),
  },
  'an order of what is suggested': {
    method: 'vx-rofa-savePurchaseOrderBillBatch',
    kind: 'purchaseOrder',
    // One suggested row, 3 pieces at 10 from supplier 1. What gets ticked are the rows as the
    // store holds them in `dataSource`, not the object passed in.
    save() {
      const [{ tenantSpuId, colorId, sizeId }] = sale.details;
      const row = { tenantSpuId, colorId, sizeId, replenishNum: 3, purPrice: 10, suppId: 1 };
      const store = new SmartTagPurchaseStore([row]);
      store.ticked.toggleAll(store.dataSource);
      return store.savePurchaseOrder();
    },
    takeBack: by('vx-rofa-purchaseOrderCancellation', 'purchaseOrder'),
  },
  'a transfer that was suggested': {
    method: 'vx-rofa-saveTransfersBill',
    kind: 'transfer',
    // Sends one piece of the sold goods to shop 12, out of the stock that `sell` brought in.
    save() {
      const [{ tenantSpuId, colorId, sizeId }] = sale.details;
      const store = new MoveGoodsSuggestStore();
      const to = { shopId: 12, name: '万象城店', num: 1, stockNum: 1 };
      store.ticked.toggle({ tenantSpuId, colorId, sizeId, ...to });
      return store.save();
    },
    takeBack: by('vx-inv-move-out-bill-cancel', 'transfer'),
  },
  'a card for ten uses': {
    method: 'vx-rofa-timesCardRecharge-saveBill',
    kind: 'timesCard',
    save: () => sellAdvance(new TimesCardOpenStore({ id: customer.val }, card as never)),
    takeBack: by('vx-rofa-timesCardRecharge-cancel', 'timesCard'),
  },
  'uses of a card': {
    method: 'vx-rofa-timesCard-use',
    kind: 'sale',
    // Uses of a card are counted as sales. The card is asked for at the moment of saving, so each
    // store starts from the card as the server has it then.
    save: () => new UseTimesCardStore(false, held() as never).save(),
    takeBack: by('vx-rofa-cancellationBill', 'sale'),
  },
  'a paid rank': {
    method: 'vx-rofa-svipBill-saveBill',
    kind: 'svipBill',
    save: () => sellAdvance(new SVIPOpenStore(rank.val, { id: customer.val })),
    takeBack: by('vx-rofa-svipBill-cancel', 'svipBill'),
  },
  'an income': {
    method: 'vx-rofa-finInBill-saveBill',
    kind: 'income',
    save: () => inExp('income'),
    takeBack: by('vx-rofa-finInBill-deleteBill', 'income'),
  },
  'an expense': {
    method: 'vx-rofa-finExpBill-saveBill',
    kind: 'expense',
    save: () => inExp('expenses'),
    takeBack: by('vx-rofa-finExpBill-deleteBill', 'expense'),
  },
};

// Builds the one shop that all tests share. The order matters: `sell` needs the accounts of the
// opened shop for `cash`, and the records made here are the ground on which the cases stand.
beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  // The client's requests are answered by the test server through this adapter, without a network.
  NetClient.setRequestConfig({ adapter: localAdapter });
  // Whoever is asked goes on.
  alert.mockImplementation((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());
  sale = sell();
  customer = ask('vx-mdm-saveCustomer', { userName: '储值客户', mobile: '13700137000' });
  [supplier] = ask('vx-mdm-fetchSupplierList', {}).rows;
  coupon = ask('vx-rofa-saveCoup', testCoupon(20));
  // The card is offered for goods with `servFlag` 1, so one of those is looked up first.
  const [{ id }] = records('dres_style', { servFlag: 1 }, SESSION);
  const offer = { title: '十次卡', price: 100, times: 10, servGoods: { id } };
  // Keeps the offer together with the id it was given, as `TimesCardOpenStore` is handed the card
  // itself and not just an id.
  card = { ...offer, id: ask('vx-rofa-timesCard-save', offer).val };
  rank = ask('vx-rofa-svip-save', { name: '金卡', price: 100, effectiveMonths: 1 });
  const wallet = new WalletManagerStore();
  // The contract is signed with the data the client has fetched, and then the wallet gets the 500
  // that the withdrawals draw on.
  signBankContract((await wallet.fetchSignState()).signData);
  const paid = insert('sale', { form: {} }, SESSION);
  post(paid.id, '2026-12-01', [{ what: 'account', a: walletOf(11, SESSION)?.id ?? 0, num: 500 }]);
});
beforeEach(() => {
  // What one test has set to be dropped or refused must not reach the next. For the same reason
  // each test sets its own failures after this has run.
  testControl.reset();
  // Who had a coupon today is asked about.
  receiver = ask('vx-mdm-saveCustomer', { userName: '领券客户' }).val;
});

/** What the user reads who comes back and saves the same again. */
async function heard(save: Case['save']) {
  // Forgets what was said during the first, lost save, so that only the repeat is heard.
  alert.mockClear();
  // A save may speak through its error or through an alert. The error's message is kept instead of
  // thrown, and a save that goes through adds an empty text.
  const refusal = await save().then(
    () => '',
    ({ message }: Error) => message,
  );
  // Puts the error and the arguments of each alert into one string, which is why the tests look
  // for a part of it and not for the whole.
  return [refusal, ...alert.mock.calls.flat()].join();
}

/**
 * The same expectations hold for both. With the second, the request that finds a saved bill is
 * refused, so the repeat has to be recognised without it.
 */
const SERVERS: [string, () => void][] = [
  ['this server', () => undefined],
  [
    'a server that can’t be asked',
    () => testControl.set('vx-rofa-findSavedBill', { refuse: '服务器没有此功能', code: -404 }),
  ],
];

for (const [server, prepare] of SERVERS) {
  test.each(Object.entries(CASES))(
    `%s that lost its answer and is done again by another way is there once: ${server}`,
    async (_what, { method, kind, save }) => {
      // Has to run inside the test, as `beforeEach` would clear it if it were set any earlier.
      prepare();
      const before = count(kind);
      // The server carries out the save and only the answer is lost. `times: 1` lets the repeat
      // get its answer.
      testControl.set(method, { drop: 'after', times: 1 });
      // The client can't tell whether the save arrived, so it says that it may have been saved,
      // not that it failed.
      await expect(save()).rejects.toThrow('可能已经保存');
      // With 3 records before, the lost save makes 4, this repeat leaves 4 and is told that it was
      // saved, and the save after it makes 5.
      expect(await heard(save)).toContain('已保存成功');
      expect(count(kind)).toBe(before + 1);
      // Now it is known to be there, and the next one is meant.
      await save();
      expect(count(kind)).toBe(before + 2);
    },
  );
}

// Only the cases that can be taken back; the optional call further down is there for the type.
test.each(Object.entries(CASES).filter(([, { takeBack }]) => takeBack))(
  '%s whose answer was lost and that somebody has taken back since isn’t called saved, and can be saved anew',
  async (_what, { method, kind, save, takeBack }) => {
    const before = count(kind);
    testControl.set(method, { drop: 'after', times: 1 });
    await expect(save()).rejects.toThrow('可能已经保存');
    // Shows that the server did save. Without this, the take-back could hit an older record and
    // the test would prove nothing.
    expect(count(kind)).toBe(before + 1);
    takeBack?.();
    // The repeat says that the record was taken back and saves nothing itself; only the next save
    // does. With 3 before, the lost save makes 4, the take-back 3, and the new save 4 again.
    expect(await heard(save)).toContain('已被作废、撤销或停用');
    await save();
    expect(count(kind)).toBe(before + 1);
  },
);

test.each(Object.entries(CASES))(
  '%s whose answer was lost and that somebody has changed since says so, and stays',
  async (_what, { method, kind, save, correct }) => {
    const before = count(kind);
    testControl.set(method, { drop: 'after', times: 1 });
    await expect(save()).rejects.toThrow('可能已经保存');
    // After a lost save there is a newest record, so the 0 only satisfies the type.
    const id = newest(kind) ?? 0;
    // The correction is made through another device, so it counts as somebody else's and not as
    // this one's next save. Where no form exists, a remark written into the record stands for the
    // change.
    if (correct) await anotherDevice()(() => correct(id));
    else update(kind, id, { rem: '已核对' }, SESSION);
    // A changed record must still be recognised as the one that was saved. The count stays at one
    // more than before, so neither the correction nor the repeat may add a record.
    expect(await heard(save)).toContain('已保存成功，之后有人修改过');
    expect(count(kind)).toBe(before + 1);
  },
);

test.each(Object.entries(CASES))(
  '%s whose answer was lost is no matter of another device, and its own one still hears of it',
  async (_what, { method, kind, save }) => {
    const before = count(kind);
    testControl.set(method, { drop: 'after', times: 1 });
    await expect(save()).rejects.toThrow('可能已经保存');
    // For the other device the same content is a save of its own. With 3 before, the lost one
    // makes 4 and the other device's 5; the first device's repeat then hears of its own and leaves
    // 5.
    expect(await anotherDevice()(() => heard(save))).not.toContain('已保存成功');
    expect(count(kind)).toBe(before + 2);
    expect(await heard(save)).toContain('已保存成功');
    expect(count(kind)).toBe(before + 2);
  },
);

test.each([
  ['on the same page', true],
  ['after a restart', false],
])(
  'a refund whose answer was lost says where its money is to who gives it back in cash %s',
  async (_when, isSamePage) => {
    // Accounts are picked by their name and passed on as text, the form `onAccountTapped` takes.
    const accountId = (wanted: string) =>
      String(stores.accountsStore.availableAccounts.find(({ name }) => name === wanted)?.id);
    // Opens the refund of one piece from the sale as it is now, with nothing kept from an earlier
    // page.
    const open = () => {
      const now = ask('vx-rofa-getBillFull', { id: sale.main.id, isPend: 0 });
      return new SalesBillRefundInfoStore(now, new Map([[now.details[0].id, 1]]));
    };
    const first = open();
    first.onAccountTapped(accountId('支付宝'));
    testControl.set('vx-rofa-saveBill', { drop: 'after', times: 1 });
    await expect(submitRefund(first)).rejects.toThrow('可能已经保存');
    // On the same page the store of the lost attempt goes on; after a restart a new one is opened,
    // so whatever is known of the lost refund can't come from the store.
    const again = isSamePage ? first : open();
    // The repeat names a different account than the lost refund. The user must read that the 100
    // for one piece went to the first account, or the money could be given back twice.
    again.onAccountTapped(accountId('现金'));
    expect(await heard(() => submitRefund(again))).toContain('退还支付宝 ¥100.00');
  },
);

test('a coupon whose answer got lost on the customer’s page is asked about where it is given to many', async () => {
  testControl.set('vx-rofa-grantCoupsV2', { drop: 'after', times: 1 });
  // This coupon is given on the server, though the page never learns of it.
  await expect(giveCoupons()).rejects.toThrow('可能已经保存');
  const receivers = { customers: [{ id: receiver }], count: 1 };
  const store = new CouponCustomersStore(coupon.val);
  // A different store gives to the same receiver, and no consent is passed along, so the question
  // about today's coupon comes back as an error that counts 1 customer.
  await expect(store.grantCoupons(receivers as never)).rejects.toThrow('1位客户今天已收到');
});

test('the ticket behind a link that is sent once more after a lost answer is read once', async () => {
  const before = count('ocrTicket');
  // One store makes all three attempts, as a page that stays open.
  const store = new ReadingTaskStore('ticket');
  testControl.set('vx-rofa-ocrTicket-save', { drop: 'after', times: 1 });
  await expect(store.readLink('https://tickets.test/1')).rejects.toThrow('可能已经保存');
  // Goes through without an error and adds no ticket, as it is the repeat of the lost one.
  await store.readLink('https://tickets.test/1');
  expect(count('ocrTicket')).toBe(before + 1);
  // The lost ticket is settled by now, so the same link is meant as a new one and makes the second
  // ticket.
  await store.readLink('https://tickets.test/1');
  expect(count('ocrTicket')).toBe(before + 2);
});

/**
 * One change to a record that is already there. Opening the page is kept apart from acting on it:
 * `show` resolves to the action, so two devices can both have the record open before either of
 * them acts.
 */
interface Step {
  method: string;
  /** Prepares the record, which each device shows for itself; somebody else takes the step back. */
  prepare(): { show(): Promise<() => Promise<unknown>>; undo(): unknown };
}

const goodsOf = () => {
  const [{ tenantSpuId, colorId, sizeId }] = sale.details;
  return { tenantSpuId, colorId, sizeId };
};
/**
 * The amount of the sold sku in shop 11, read from the server's ledger. Each step brings goods in,
 * so a step done twice would show here.
 */
const stock = () => {
  const { tenantSpuId, colorId, sizeId } = goodsOf();
  return total('stock', SESSION.shopId, tenantSpuId, colorId, sizeId);
};

const STEPS: Record<string, Step> = {
  'a check that was processed': {
    method: 'vx-rofa-dealCheckPlan',
    // The check counts 3 more than the ledger holds at this moment, so processing it raises the
    // stock and rolling it back is visible too.
    prepare() {
      const { val: id } = ask('vx-rofa-saveCheckPlan', { checkType: 5 });
      const billDetails = [{ ...goodsOf(), commitNum: stock() + 3 }];
      ask('vx-rofa-saveCheckBill', { planId: id, billDetails });
      return {
        async show() {
          const plan = new CheckPlanDetailStore(id);
          await plan.reload();
          // `plan.seen` is read at each attempt, not when the page opens.
          return () => plan.deal(plan.seen, DateUtl.currentDate());
        },
        undo: () => ask('vx-rofa-rollBackCheckPlan', { id }),
      };
    },
  },
  'a transfer that was taken in': {
    method: 'vx-inv-move-in-bill-receive',
    // The transfer is inserted on behalf of shop 12 and addressed to shop 11, with 2 pieces under
    // way that the step can take in.
    prepare() {
      const transfer = { otherShopId: SESSION.shopId, bizDate: DateUtl.currentDate(), flag: 1 };
      const billDetails = [{ ...goodsOf(), commitNum: 2 }];
      const from = { ...SESSION, shopId: 12 };
      const { id, ver } = insert('transfer', { ...transfer, billDetails }, from);
      return {
        async show() {
          const list = new TransfersHistoryStore(TransfersTypes.IN);
          // Sends the `ver` from the time of insertion on each attempt, like a page that hasn't
          // been refreshed.
          return () => list.transfersIn({ id, ver });
        },
        undo: () => ask('vx-inv-move-in-bill-cancel', { id }),
      };
    },
  },
  'a transfer of another business that was taken in': {
    method: 'vx-inv-chain-move-bill-confirm',
    // Here the two shops stand in the record itself, 12 giving and 11 receiving, so it is inserted
    // with the usual session.
    prepare() {
      const shops = { outShopId: 12, inShopId: SESSION.shopId };
      const transfer = { ...shops, bizDate: DateUtl.currentDate(), flag: 1, inOutFlag: 1 };
      const billDetails = [{ ...goodsOf(), commitNum: 2 }];
      const { id, ver } = insert('chainTransfer', { ...transfer, billDetails }, SESSION);
      return {
        async show() {
          const list = new ChainTransfersHistoryStore(TransfersTypes.IN);
          return () => list.transfersIn({ id, ver });
        },
        undo: () => ask('vx-inv-chain-move-bill-revoke', { id }),
      };
    },
  },
};

test.each(Object.entries(STEPS))(
  '%s without an answer, and taken back by somebody else, doesn’t “succeed” a second time',
  async (_what, { method, prepare }) => {
    const { show, undo } = prepare();
    const take = await show();
    // Taken after preparing and before acting, so the difference comes from the step alone.
    const before = stock();
    testControl.set(method, { drop: 'after', times: 1 });
    // A step is told as saved at once, where the cases above could only say that it may have been.
    await expect(take()).rejects.toThrow('已保存成功');
    // Only a rise is asked for, as the amounts differ between the steps.
    expect(stock()).toBeGreaterThan(before);
    undo();
    // The same page tries again after the undo. If a transfer of 2 took the stock from 30 to 32
    // and the undo back to 30, this attempt must be refused and leave 30, not report the first
    // success again.
    await expect(take()).rejects.toThrow('已被作废、撤销或停用');
    expect(stock()).toBe(before);
  },
);

test.each(Object.entries(STEPS))(
  '%s without an answer isn’t done again by another device that has it open, and the first one succeeds',
  async (_what, { method, prepare }) => {
    const { show } = prepare();
    // Both pages are opened before either acts, so the second one still shows the record as not
    // yet done.
    const [take, takeThere] = [await show(), await show()];
    testControl.set(method, { drop: 'after', times: 1 });
    await expect(take()).rejects.toThrow('已保存成功');
    const after = stock();
    // Only the refusal matters here, not its words.
    await expect(anotherDevice()(takeThere)).rejects.toThrow();
    // The first device's repeat succeeds, as the step was its own, and the stock shows that no
    // goods came in a second time.
    await take();
    expect(stock()).toBe(after);
  },
);

/** Small saves: the method of the last request, and what opens the page. */
const SMALL: Record<string, [method: string, open: () => Promise<() => Promise<unknown>>]> = {
  'the currency': ['vx-config-currency-save', async () => () => new CurrencyStore().choose('CNY')],
  'after how many days goods count as unsold': [
    'vx-config-saveSystemParam',
    async () => () => new GoodUnsalableAnalyseStore().onUnsalableWarningDaysChange(40),
  ],
  'a crowd that is deleted': [
    'vx-mdm-deleteCustomerOperationsRuleItem',
    async () => {
      // Makes a crowd for this entry, as the action deletes it.
      const criteria = [{ code: 'saleNum', var: { min: 0, max: '' } }];
      const form = { name: '所有人', criteria };
      const { val } = ask('vx-mdm-saveCustomerOperationsRule', form);
      return () => new CustomerOperationsStore().deleteCustomerOperationsRuleItem(val);
    },
  ],
  'the reminder of coupons': [
    'vx-mdm-saveCouponsRemindSetting',
    async () => {
      const type = CustomerType.CustomerTypeForCouponExpiring;
      const store = new CustomerOpeDetailStore({ type } as never);
      // The wrapper checks the page's state right after the save, which the shared test below
      // doesn't look at.
      return async () => {
        await store.switchCouponsRemind();
        expect(store.couponsRemindStateOpen).toBe(true);
      };
    },
  ],
  'a stopped rebate': [
    'vx-act-billedCashPlan-disable',
    async () => {
      // There has to be a rebate, and the store has to have loaded it, for `toggle` to end in the
      // request that stops it.
      const execVal = { execType: 31, execOther: [{ num: 300, value: 5 }] };
      ask('vx-act-billedCashPlan-save', { execVal });
      const store = new RebateMoneyStore();
      await store.load();
      return () => store.toggle();
    },
  ],
  'a customer without his label': [
    'vx-amkt-editLabelCustomers',
    async () => {
      const { val } = ask('vx-amkt-saveCustomerLabel', { labelName: '老客' });
      return () => new CustomerLabelStore(val, '老客').deleteLabelCustomer(customer.val);
    },
  ],
  'who stands for an upstream': [
    'vx-rofa-chain-supp-bind',
    async () => {
      const [{ chainUniCode }] = ask('vx-rofa-chain-link-list', {}).rows;
      const store = new WrUpstreamDetailStore(chainUniCode);
      // `dataSource` is read when the action runs, so it has to be filled by then.
      await store.reload();
      const { id } = ask('vx-mdm-fetchSupplierList', {}).rows.at(-1);
      return () => store.bind(store.dataSource[0], id);
    },
  ],
  'a category of expenses': [
    'vx-config-save-dict',
    async () => () => new IncomeExpensesTypeStore(InExpType.EXPENSES).addType('快递费'),
  ],
  'a ticket that is deleted': [
    'vx-rofa-ocrTicket-delete',
    async () => {
      const task = insert('ocrTicket', { kind: 'ticket', state: 1 }, SESSION);
      return () => new ReadingTaskStore('ticket').remove(task as never);
    },
  ],
  'a step of an application for scan pay': [
    'vx-mdm-merchant-save',
    async () => {
      const store = new EPaymentStore();
      await store.fetchShopInfo();
      // Entered before the action, so there are changes for the save to settle.
      store.enter({ bankDocId: 'photo', bankAccountNo: '6225880000001234', bankName: '招商银行' });
      return async () => {
        await store.saveShopInfo(AuthSaveType.BANK);
        expect(store.applyFlowData.at(-1)?.isDone).toBe(true);
        // The entered value has to stay on the page while no longer counting as a change, although
        // it can't be read back from the server.
        expect([store.hasChanges, store.subMchData.bankName]).toEqual([false, '招商银行']);
      };
    },
  ],
  'a printer': [
    'vx-printer-savePrintPrinter',
    async () => {
      const store = new PrintTemplateEditStore(ConnectType.cloudBox);
      store.change({ code: 'YH20260010', printerTypeId: 400 });
      return () => store.save();
    },
  ],
  'a printer that somebody hides': [
    'vx-printer-hidePrintPrinter',
    async () => {
      const { print3TemplateManager } = PrintManager.shared();
      // The printer to hide is taken from the loaded templates, so loading comes first.
      await print3TemplateManager.loadTemplate();
      const [printer] = print3TemplateManager.templates ?? [];
      return () => templateActions.setShown(printer, false);
    },
  ],
  'another default account': [
    'vx-fin-acct-update-default',
    async () => {
      const card = stores.accountsStore.availableAccounts.find(({ name }) => name === '银行卡');
      const store = new AccountEditStore(card);
      return async () => {
        await store.setAsDefaultAccount(true);
        expect(store.isDefault).toBe(true);
      };
    },
  ],
  'what the shop is called': [
    'vx-mdm-org-saveFull',
    async () => {
      stores.shopManageStore = new ShopManageStore();
      const form = new ShopForm(SESSION.shopId);
      await form.load();
      form.change({ remark: '周一休息' });
      return () => form.save();
    },
  ],
};

test.each(Object.entries(SMALL))(
  '%s: told as saved though nothing can be read afterwards',
  async (_what, [method, open]) => {
    const save = await open();
    // The save itself gets its answer; the requests after it are lost before they reach the
    // server.
    testControl.set(method, { afterwards: { drop: 'before' } });
    // Opening the page may have said something already, and that isn't part of the save.
    alert.mockClear();
    await save();
    // Neither an error nor an alert: failing to read again must not look like a failed save, or
    // the user would save twice.
    expect(alert).not.toHaveBeenCalled();
    // One request means that the save wasn't sent again because of the failed reading.
    expect(testControl.calls(method)).toHaveLength(1);
  },
);
