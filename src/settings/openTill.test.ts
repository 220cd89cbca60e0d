// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { annotate } from '../../server/core/records/record';
import { BillApiSvc } from '../bill/editor/BillApiSvc';
import { exceedsStock } from '../bill/editor/exceedsStock';
import { priceTypeName } from '../bill/grid/goodsPrice';
import type { SaleEditorStore } from '../bill/sale/SaleEditorStore';
import { ask, openTestShop, setParameters } from '../bill/testShop';
import { groupsWith, PARAMETER_GROUPS } from '../core/parameters/parameterGroups';
import { loadFuncByCode } from '../core/parameters/parameterLoaders';
import { ParameterOwner } from '../core/parameters/parameters';
import { stores } from '../core/stores';
import { BalanceNoteStore } from '../customer/account/BalanceNoteStore';
import { TargetType } from '../customer/TargetType';
import { CustomerQuery } from '../db/CustomerQuery';
import { dbConfigure } from '../db/dbConfigure';
import { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { isFilledByHand } from '../finance/accounts/accountKinds';
import { checkNumber } from '../goods/editor/rowNumbers';
import { DeliveryCounts } from '../orders/delivery/DeliveryCounts';
import { StaffAuthForm } from '../staff/login/StaffAuthForm';
import { CheckBillEditorStore } from '../stock/check/CheckBillEditorStore';

const FIRST_BARCODE = '6900000000014';

let sale: SaleEditorStore;
let shirt: GoodsItem;
let customer: { id: number; name: string };

beforeAll(async () => {
  sale = await openTestShop();
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  shirt = GoodsItem.copy(goods, { price1: 99.5 });
  const [buyer] = await CustomerQuery.getCustomerItems();
  customer = { id: buyer.id, name: buyer.userName };
});

/** Somebody saves it at another till, and this one hears of it. */
async function setElsewhere(code: string, val: string) {
  const { owner, ownerId } = PARAMETER_GROUPS[groupsWith(code)[0]];
  const data = [{ code, val, domainKind: 'business', ownerId: ownerId() }];
  ask('vx-config-saveSystemParam', { ownerKind: ParameterOwner[owner], data });
  await loadFuncByCode(code);
}

beforeEach(async () => {
  sale.reset();
  await setElsewhere('sales_discount_mode', '3');
  await sale.addDetailItem(shirt, 1);
});

const said = (work: Promise<unknown>) =>
  work.then(
    () => 'saved',
    (error: Error) => error.message,
  );

const total = () => sale.totalMoney;

/** What the customer pays for a shirt that is added now. */
async function totalOfNew(price1 = 99.5) {
  sale.reset();
  await sale.buyer.choose(customer);
  await sale.addDetailItem(GoodsItem.copy(shirt, { price1 }), 1);
  return sale.totalMoney;
}

/** The account to which the till proposes to pay a deposit. */
function depositAccount() {
  runInAction(() => {
    sale.isOrder = true;
  });
  sale.setPayAccounts();
  const account = sale.accounts.filled[0]?.account.name;
  sale.resetPay();
  runInAction(() => {
    sale.isOrder = false;
  });
  return account;
}

const otherAccount = () =>
  stores.accountsStore.availableAccounts.find(
    ({ chanId, defaultFlag }) => chanId !== 0 && defaultFlag !== 1,
  );

async function owe() {
  await sale.buyer.choose(customer);
  sale.setPayAccounts();
  sale.accounts.payNothing();
  return said(sale.save());
}

const exceeds = () => exceedsStock(sale, { goodsItem: shirt, stockNum: 1, change: 5 });

const countsBelowNone = () => new CheckBillEditorStore().enableNegativeGoods;

/** Open bills of the customer, one of which another shop wrote. */
async function openBillsOfOthers() {
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  const list = async () =>
    (await BillApiSvc.fetchOpenBills({ jsonParam: { compId: customer.id } })).data;
  const { rows = [] } = await list();
  const known = rows.find(({ billNo }) => billNo !== 'other');
  if (known) annotate('sale', known.id, { shopId: shopId + 900, billNo: 'other' }, session);
  return ((await list()).rows ?? []).some(({ billNo }) => billNo === 'other');
}

function delivered() {
  const counts = new DeliveryCounts('in');
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
  counts.load([{ id: 1, tenantSpuId, colorId, sizeId, num: 3, deliverNum: 0 } as never]);
  return counts.deliverNumMap.size;
}

const nameAgain = () =>
  said((async () => ask('vx-mdm-saveCustomer', { userName: customer.name }))());

const findByCode = async () =>
  (await GoodsSvc.fetchSPUGoodsItemsWithParams({ filterStr: FIRST_BARCODE })).length;

type Case = [
  code: string,
  before: string,
  after: string | (() => string),
  till: () => unknown,
  outcomeBefore: unknown,
  outcomeAfter: unknown,
];

const cases: Case[] = [
  ['sales_roundoff_mode', '0', '3', total, 99.5, 99],
  ['sales_price_roundoff_mode', '0', '2', totalOfNew, 99.5, 100],
  ['sales_detail_roundoff_mode', '0', '2', totalOfNew, 99.5, 100],
  ['enable_multiple_stdprice', '1', '0', () => priceTypeName(2), '会员价', '售价'],
  ['search_goods_with_barcode', '0', '1', findByCode, 0, 1],
  ['invinout_checknum', '0', '1', exceeds, false, true],
  ['inv_check_allownegative', '0', '1', countsBelowNone, false, true],
  ['merge_color_and_size', '0', '1', () => stores.commonStore.goodsSelectionMode, 'SKU', 'SPU'],
  [
    'rofa_dres_sales_warning_days',
    '0',
    '30',
    () => Boolean(checkNumber('7', { key: 'saleCycle' })),
    false,
    true,
  ],
  ['sales_bill_allow_balance', '0', '1', owe, '不允许欠款，请收齐款项', 'saved'],
  // The shirt that he owes for was 99.50.
  ['sales_use_lastsaleprice', '0', '1', () => totalOfNew(80), 80, 99.5],
  ['sales_verify_overshop', '0', '1', openBillsOfOthers, false, true],
  ['name_allow_repeat', '0', '1', nameAgain, '名称已存在', 'saved'],
  [
    'rofa_times_card_enabled',
    '0',
    '1',
    () => new BalanceNoteStore(TargetType.customer).sumItems.length,
    6,
    7,
  ],
  ['auto_fill_sales_deliver', '0', '1', delivered, 0, 1],
  ['rofa_auth_without_mobile', '0', '1', () => new StaffAuthForm(false).hasPhone, true, false],
  ['order_deposit_account', '', () => String(otherAccount()?.id), depositAccount, '现金', '微信'],
  ['client_search_diffby_shop', '0', '1', () => dbConfigure.salesDiffClientByinvid, false, true],
  ['supp_search_diffby_shop', '2', '1', () => dbConfigure.purchaseDiffClientByinvid, false, true],
];

test.each(cases)('%s', async (code, before, after, till, outcomeBefore, outcomeAfter) => {
  await setParameters({});
  const stored = stores.commonStore[groupsWith(code)[0]][code] ?? '';
  await setElsewhere(code, before);
  expect(await till()).toEqual(outcomeBefore);
  await setElsewhere(code, typeof after === 'string' ? after : after());
  expect(await till()).toEqual(outcomeAfter);
  await setElsewhere(code, stored);
});

test('the deposit of an order goes to each account that can be set for it', async () => {
  const accounts = stores.accountsStore.availableAccounts.filter(isFilledByHand);
  const used: unknown[] = [];
  for (const { id } of accounts) {
    await setElsewhere('order_deposit_account', String(id));
    used.push(depositAccount());
  }
  await setElsewhere('order_deposit_account', '');
  expect(used).toEqual(accounts.map(({ name }) => name));
});
