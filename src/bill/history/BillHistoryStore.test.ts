/*
 * Checks the history store, its rows and its sums against a test shop that is opened once before
 * the tests. Some tests save sales through ask and read them back through a store, while others
 * hand a plain bill to dealOriginalBillToShow and save nothing. No code here removes saved sales
 * between tests, so a day, a customer's name or the first place in the list picks out the one that
 * is meant. Spies on commonStore have to be restored, because the tests share it.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import type { Form } from '../../../server/core/people/session';
import { dateText } from '../../../server/core/records/record';
import { logIn } from '../../../server/testShop';
import { choicePage } from '../../components/filter/choicePage';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { BillType } from '../BillType';
import { SaleBillDetailsStore } from '../details/SaleBillDetailsStore';
import { ask, openTestShop } from '../testShop';
import { BillHistoryStore } from './BillHistoryStore';
import type { BillRow } from './BillRow';
import { dealOriginalBillToShow } from './dealOriginalBillToShow';

/** Works in the other shop. */
const SELLER = '13800000004';

/**
 * Saves a fully paid sale of one piece at 100. The ask from logIn hides the imported one, so
 * goods, account and shop are read as this seller and not as the user of the stores.
 */
function sellElsewhere(proDate: string) {
  const { ask, record } = logIn(SELLER);
  const { shopId } = record;
  const { rows } = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 });
  const [{ tenantSpuId, colorId, sizeId }] = rows;
  const { rows: accounts } = ask('vx-fin-acct-list-by-tenantReal', { shopId });
  const payway = { typeId: 1, accountId: accounts[0].id, money: 100, payFlag: 1, tallyType: 1 };
  const main = { hashKey: 'elsewhere', shopId, compId: 0, proDate, totalMoney: 100 };
  return ask('vx-rofa-saveBill', {
    isPend: 0,
    main,
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 100, money: 100 }],
    payways: [payway],
    fin: { balance: 0 },
  });
}

/**
 * The account's name in vxCaption is what the texts for received money are expected to show. The
 * 616 fits WITH_DEPOSIT; other cases reuse the entry beside a different payMoney.
 */
const CASH = { typeId: 1, money: 616, payFlag: 1, tallyType: 1, vxCaption: { accountId: '现金' } };

beforeAll(openTestShop);

test('a receipt’s number finds its sale on any day and in any shop that one may see', async () => {
  const { billNo } = sellElsewhere('2024-03-01');
  const sales = new BillHistoryStore(BillType.SALE);
  // Either condition would leave the sale out, as it lies in the other shop and on a day long
  // past. Finding it proves that a search by number sets both aside.
  sales.setFilter({ shopId: stores.commonStore.shopId, shape: { start: dateText() } });
  const scanned = async () => {
    // Lower case makes sure that the letters of a number are found however they are typed.
    sales.onSearchChange({ searchToken: billNo.toLowerCase() });
    await sales.reload();
    return sales.dataSource.map((row) => row.billNo);
  };
  expect(await scanned()).toEqual([billNo]);

  // With each right refused the same search comes back empty, so a number doesn't open other shops
  // to everybody.
  const may = vi.spyOn(stores.commonStore, 'hasPermission').mockReturnValue(false);
  expect(await scanned()).toEqual([]);
  may.mockRestore();
});

test('who chooses all shops sees what each of them has sold, not only his own', async () => {
  const sales = new BillHistoryStore(BillType.SALE);
  const { panel } = sales;
  panel.follow(sales.filterDataSource);
  await panel.open();
  const shop = panel.dataSource.get('shopId') as SlideFilterItem;
  // Builds the page of choices without drawing it, to get at the handler that a press would call.
  // The first option is the one for all shops.
  const { params } = choicePage(shop, ({ result }) => panel.setResult('shopId', result));
  (params.itemSelectedHandler as (option: unknown) => void)(shop.options?.[0]);
  const askedShop = () => sales.requestParams().shopId;
  // The pick lives in the panel alone until setFilter receives what confirm returns, so the
  // request still names the user's shop here. Afterwards shopId is missing altogether, which
  // stands for all shops.
  expect(askedShop()).toBe(String(stores.commonStore.shopId));
  sales.setFilter(panel.confirm());
  expect(askedShop()).toBeUndefined();
});

/** Goods at 100 each, of which pieces below 0 come back. */
function sell(proDate: string, paid: number, { nums = [1], compId = 0, ...fin }: Form = {}) {
  const [{ tenantSpuId, colorId, sizeId }] = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const { id: accountId } = stores.accountsStore.availableAccounts[0];
  const goods = { tenantSpuId, colorId, sizeId, price: 100, realPrice: 100 };
  // A sale that settles older debt takes what was paid as its total, so 160 paid with a
  // verifyMoney of -60 is saved as 160. Otherwise the pieces decide: [-2, 1] add up to -1 and give
  // -100.
  const totalMoney = fin.verifyMoney ? paid : 100 * plus(0, ...nums);
  return ask('vx-rofa-saveBill', {
    isPend: 0,
    main: {
      hashKey: `sold ${proDate} ${paid} ${nums}`,
      shopId: stores.commonStore.shopId,
      compId,
      proDate,
      totalMoney,
    },
    details: nums.map((num: number) => ({ ...goods, num, money: 100 * num })),
    payways: paid ? [{ typeId: 1, accountId, money: paid, payFlag: 1, tallyType: 1 }] : [],
    fin: { balance: 0, ...fin },
  });
}

/**
 * Each call makes a new store, so neither rows nor filters of an earlier call can blur the result.
 * Equal start and end keep the list to one day.
 */
const listOf = async (day: string) => {
  const sales = new BillHistoryStore(BillType.SALE);
  sales.setOuterInjectDate({ start: day, end: day });
  await sales.reload();
  return sales;
};

test('a search from elsewhere stands in the field and finds sales of any day', async () => {
  const { val: compId } = ask('vx-mdm-saveCustomer', { userName: '阿梅', mobile: '13700001235' });
  sell('2024-03-06', 100, { compId });
  const sales = new BillHistoryStore(BillType.SALE);
  // The undefined ends are given on purpose: they stand for any day, so a sale from the past can
  // be found by its customer's name.
  sales.openWith({ search: '阿梅', date: { start: undefined, end: undefined } });
  await sales.reload();
  expect([sales.searchText, sales.total]).toEqual(['阿梅', 1]);
});

test('what a sum consists of adds up to it, also what was sold on credit or settles an earlier day', async () => {
  const { val: compId } = ask('vx-mdm-saveCustomer', { userName: '阿兰', mobile: '13700001234' });
  const parts = async (day: string) => {
    const sales = await listOf(day);
    const { accounts, others } = await sales.moneyParts();
    const rows = [...accounts, ...others].map(({ money }) => money);
    // This is the rule that moneyParts keeps: accounts and others together make the sum of the
    // list, whatever was owed or settled.
    expect(plus(0, ...rows)).toBe(sales.sumInfo.totalMoney);
    return rows;
  };
  const { val: debt } = sell('2024-03-04', 40, { compId });
  // One piece at 100 with 40 paid leaves 60 that went into no account.
  expect(await parts('2024-03-04')).toEqual([40, 60]);
  // Pays 100 for a new piece and the 60 left open the day before. The settled debt is given as a
  // negative verifyMoney.
  sell('2024-03-05', 160, { compId, verifyBillIds: String(debt), verifyMoney: -60 });
  // The day's sum is 100, so the unpaid rest is 100 + 60 - 160 = 0 and drops out. The -60 takes
  // the older debt off the 160 paid in.
  expect(await parts('2024-03-05')).toEqual([160, -60]);
  sell('2024-03-05', 0, { compId });
  // Another piece with nothing paid raises the sum to 200, and the rest becomes 200 + 60 - 160 =
  // 100.
  expect(await parts('2024-03-05')).toEqual([160, 100, -60]);

  // Another server may not say what a list comes to.
  const sales = await listOf('2024-03-05');
  // Without a sum in the answer the rest counts as 0 and so does the settled debt, and amounts of
  // 0 aren't listed.
  vi.spyOn(sales, 'executeRequest').mockResolvedValue({ data: { rows: [] } });
  expect((await sales.moneyParts()).others).toEqual([]);
});

test('what cancelled sales came to isn’t explained by what they brought', () => {
  const sales = new BillHistoryStore(BillType.SALE);
  const isExplained = () => sales.sumBarDataSource.some(({ showDetails }) => showDetails);
  expect(isExplained()).toBe(true);
  // The choice has to arrive in filterInForce as -1, the value that sumBarDataSource compares
  // with.
  sales.setFilter({ flag: true });
  expect(isExplained()).toBe(false);
});

test('a bill has the time in the list at which it was made, but on no other day', async () => {
  const timeOn = async (day: string) => {
    const { createdDate } = sell(day, 100);
    const [row] = (await listOf(day)).dataSource;
    // Cuts hours and minutes out of the full text: 2024-03-11 09:05:00 gives 09:05.
    return [row.time, createdDate?.slice(11, 16)];
  };
  const [shown, made] = await timeOn(dateText());
  expect(shown).toMatch(/^\d\d:\d\d$/);
  expect(shown).toBe(made);
  // This sale is made now but booked on a past day, so a time of day beside that date would
  // mislead.
  expect((await timeOn('2024-03-11'))[0]).toBe('');
});

// The signs of the pieces decide, not the money: [-2, 1] and [-1] both come to -100, yet the first
// is an exchange and the second a return. An ordinary sale has no tag, which joins to an empty
// text.
test.each([
  ['2024-03-06', 'one piece for another', 0, [-1, 1], '换货单', '换货单'],
  ['2024-03-07', 'two pieces for one', -100, [-2, 1], '换货单', '换货单'],
  ['2024-03-08', 'a piece that comes back', -100, [-1], '退货单', '退货单详情'],
  ['2024-03-09', 'a piece that is sold', 100, [1], '', '销售单详情'],
])('on %s, %s is known in the list and on its page', async (day, _what, paid, nums, tag, title) => {
  const { val: id } = sell(day, paid, { nums });
  const [row] = (await listOf(day)).dataSource;
  expect(row.footerTags.map(({ content }) => t(content)).join()).toBe(tag);
  const page = new SaleBillDetailsStore(id);
  await page.load();
  expect(t(page.title)).toBe(title);
});

// For a refused payment just the tone is fixed and the wording left open. A paid one needs no tag
// at all.
test.each([
  ['unpaid', 0, ['支付中 warning']],
  ['refused', -1, [expect.stringContaining(' error')]],
  ['paid', 1, []],
])('a sale whose scan payment is %s says so', (_state, onlinePayFlag, tags) => {
  const bill = { id: 1, billNo: 'XS1', totalMoney: 100, totalNum: 1, onlinePayType: 'unCodeScan' };
  const row = dealOriginalBillToShow(BillType.SALE, { ...bill, onlinePayFlag } as BillRow);
  expect(row.footerTags.map(({ content, tone }) => `${t(content)} ${tone}`)).toEqual(tags);
});

/**
 * 616 in cash and 100 of deposit make up the 716 that the bills below come to.
 */
const WITH_DEPOSIT = { payMoney: 616, prepaid: 100, payways: [CASH] };

test.each([
  ['a sale', 'a deposit', WITH_DEPOSIT, '现金、定金'],
  ['a sale', 'a visit pass', { payMoney: 0, timesCardDeductionMoney: 716 }, '次卡抵扣'],
  ['a sale', 'cash', { payMoney: 716, payways: [CASH] }, '现金'],
  ['a purchase', 'a deposit', WITH_DEPOSIT, '现金、定金'],
])('what was paid for %s names %s', (kind, _way, paid, names) => {
  const bill: Partial<BillRow> = { id: 1, billNo: 'XS1', totalMoney: 716, totalNum: 1, ...paid };
  const type = kind === 'a sale' ? BillType.SALE : BillType.PURCHASE;
  // The second item of the first row is the money received, or paid out for a purchase. It has to
  // count deposit and pass too, so each case shows 716.
  const [[, received]] = dealOriginalBillToShow(type, bill as BillRow).showData;
  expect(received).toMatchObject({ num: '¥716.00', subContent: names });
});

test('a sale on credit says how much of it was paid since', () => {
  // The 616 settled later is named beside the cash but not added, so the amount stays at the 100
  // paid on the day.
  const owed = { payMoney: 100, payways: [CASH], settledLater: 616 };
  const bill: Partial<BillRow> = { id: 1, billNo: 'XS1', totalMoney: 716, totalNum: 1, ...owed };
  const [[, received]] = dealOriginalBillToShow(BillType.SALE, bill as BillRow).showData;
  expect(received).toMatchObject({ num: '¥100.00', subContent: '现金、后续核销 ¥616.00' });
});

// Without the right a name turns into stars, but a sale with no customer still says so, as there
// is no name to hide.
test.each([
  [{ compId: '林一' }, true, '林一'],
  [{ compId: '林一' }, false, '***'],
  [{}, false, '无客户'],
])('a sale to %o is headed, for who sees customers (%s), by %s', (vxCaption, seesThem, title) => {
  const may = vi.spyOn(stores.commonStore, 'hasPermission').mockReturnValue(seesThem);
  const bill = { id: 1, billNo: 'XS1', totalMoney: 450, totalNum: 1, vxCaption };
  expect(dealOriginalBillToShow(BillType.SALE, bill as BillRow).title).toBe(title);
  may.mockRestore();
});

test('a return names the vouchers that its customer has again, since the sum leaves them out', () => {
  const bill = { id: 1, billNo: 'XS1', totalMoney: -450, totalNum: -1, vouchersBack: 50 };
  const { showData } = dealOriginalBillToShow(BillType.SALE, bill as BillRow);
  // Searched across all rows by its title, so the test doesn't depend on where the item stands.
  // The 50 given back appears with a minus.
  const shown = showData.flat().find(({ title }) => title === t('voucherDeduction'));
  expect(shown?.num).toBe('-¥50.00');
});

test('the chosen order goes down first, then up, and a bill’s number decides between equals', () => {
  const sales = new BillHistoryStore(BillType.SALE);
  const order = () => sales.requestParams().orderBy;
  // One store runs through all the pairs, so their order matters: the second totalMoney flips the
  // first to asc. billNo and proDate start at desc again, and billNo isn't added a second time
  // behind itself.
  expect(order()).toBe('proDate desc,billNo desc');
  for (const [key, expected] of [
    ['totalMoney', 'totalMoney desc,billNo desc'],
    ['totalMoney', 'totalMoney asc,billNo desc'],
    ['billNo', 'billNo desc'],
    ['proDate', 'proDate desc,billNo desc'],
  ]) {
    sales.sortUpdate({ key });
    expect(order()).toBe(expected);
  }
});

// Confirming an untouched panel must not count as a filter, one chosen day must, and a reset has
// to undo it.
test('a list counts as filtered as long as rows are left out, and no longer', () => {
  const sales = new BillHistoryStore(BillType.SALE);
  const { panel } = sales;
  panel.follow(sales.filterDataSource);
  const confirm = () => {
    sales.setFilter(panel.confirm());
    return sales.isFiltered;
  };
  panel.open();
  expect([sales.isFiltered, confirm()]).toEqual([false, false]);
  panel.setResult('shape', { start: '2024-03-01', end: '2024-03-01' });
  expect(confirm()).toBe(true);
  panel.reset();
  expect(confirm()).toBe(false);
});
