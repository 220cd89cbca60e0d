/*
 * Drives the income and expense stores against a test shop and checks what arrives in lists,
 * charts, account balances and database rows. The shop is opened once and shared, so balances are
 * compared with one read beforehand, and the tests book in different months to keep their lists
 * apart. Several tests let a save arrive while its answer is lost, then save again and check that
 * the money moved once.
 */
import '../../core/saving/watchChanges';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { rows } from '../../../server/core/records/db';
import { dateText } from '../../../server/core/records/record';
import { ask, openTestShop } from '../../bill/testShop';
import { readChart } from '../../components/picture/drawChart';
import { AppAlert } from '../../components/popup/AppAlert';
import { lightTheme } from '../../components/theme/themes';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { KZError } from '../../net/KZError';
import { NetClient } from '../../net/NetClient';
import { NetErrorType } from '../../net/NetErrorType';
import { SavedRecordSvc } from '../../net/SavedRecordSvc';
import { categoriesChart } from './categoriesChart';
import { DateMode, IncomeChartStore } from './IncomeChartStore';
import { IncomeEditStore } from './IncomeEditStore';
import { IncomeExpensesDetailsStore } from './IncomeExpensesDetailsStore';
import { IncomeExpensesEditStore } from './IncomeExpensesEditStore';
import { IncomeExpensesStore } from './IncomeExpensesStore';
import { IncomeExpensesTypeStore } from './IncomeExpensesTypeStore';
import { InExpType, OWN_TRANSFER } from './InExpType';
import { incomeExpenseApi } from './incomeExpenseApi';

/**
 * Taken before a test spies on NetClient, so that loseAnswer can still send the real request from
 * inside its mock.
 */
const { post } = NetClient;

const account = (name: string) => {
  const found = stores.accountsStore.filterAccounts.find((one) => one.name === name);
  if (!found) throw new Error(`No account ${name}`);
  return found;
};
/**
 * account() looks in what the store already holds, so the list is loaded again before the balance
 * is read.
 */
const balance = async (name: string) => {
  await stores.accountsStore.loadAccountsList();
  return account(name).balMoney;
};

const RENT = { codeName: '房租', bizCode: 'out1' };

/**
 * Hands back a filled form that is not saved yet, so a test can save it at once or change it and
 * save it repeatedly.
 */
function expense(amount: number, date: string, category = RENT) {
  const store = new IncomeEditStore(InExpType.EXPENSES);
  store.setCategory(category);
  store.change({ amount, date, accountItem: account('银行卡') });
  return store;
}

/**
 * change runs before the reload, so a filter that it sets, such as toggleVoided, already counts
 * for the rows that are returned.
 */
async function month(date: string, change?: (store: IncomeExpensesStore) => void) {
  const store = new IncomeExpensesStore();
  store.setDate(date);
  change?.(store);
  await store.reload();
  return store;
}

beforeAll(() => openTestShop());
// Keeps a spy of one test out of the next. Fake timers are not undone by this, so the tests that
// install them call useRealTimers themselves.
beforeEach(() => vi.restoreAllMocks());

test('what is missing is asked in its order, and an expense that was typed as an income is booked once', async () => {
  const before = await balance('现金');
  const store = new IncomeExpensesEditStore();
  // refusal is the text key of the first thing that is still missing, and undefined once nothing
  // is.
  expect([store.inExpType, store.page.refusal]).toEqual(['expenses', 'hintExpensesType']);
  store.dealInExpType(InExpType.INCOME);
  expect(store.page.refusal).toBe('hintIncomeType');
  store.page.setCategory({ codeName: '废品收入', bizCode: 'in2' });
  expect([store.page.account, store.page.refusal]).toEqual(['现金', 'hintAmountAboveZero']);
  // Not every shop has one that is its usual one.
  store.page.change({ accountItem: undefined });
  expect(store.page.refusal).toBe('hintChooseAccount');
  store.page.change({ accountItem: account('现金') });
  store.page.change({ amount: 35, remark: '三月份', date: '2021-01-08' });
  expect(store.page.refusal).toBeUndefined();

  store.dealInExpType(InExpType.EXPENSES);
  // The category is asked for again because it belongs to one kind. The amount and the remark come
  // along, as the saved row shows below.
  expect(store.page.refusal).toBe('hintExpensesType');
  store.page.setCategory(RENT);
  await store.save();
  expect(store.page.hasChanges).toBe(false);
  const { dataSource } = await month('2021-01');
  expect(dataSource).toMatchObject([{ inExpType: 2, money: 35, rem: '三月份' }]);
  expect(await balance('现金')).toBe(before - 35);
  store.dealInExpType(InExpType.INCOME);
  // The page of the other kind must count as unchanged too, although the form was first typed
  // there.
  expect(store.page.hasChanges).toBe(false);
});

test('nobody but who writes it knows between which accounts his own money goes', () => {
  const own = { codeName: '存银行', bizCode: OWN_TRANSFER };
  const { page } = new IncomeExpensesEditStore();
  page.setCategory(own);
  // For a transfer between own accounts the preset account is not taken as an answer, while for
  // rent it is. One that was picked by hand stays when the category changes.
  expect(page.refusal).toBe('hintChooseAccount');
  page.setCategory({ codeName: '房租', bizCode: 'rent' });
  expect(page.account).toBe('现金');
  page.change({ accountItem: account('银行卡') });
  page.setCategory(own);
  expect(page.account).toBe('银行卡');
});

test('rent stands in its day, in the ring and behind it, and voided everything is as before', async () => {
  const before = await balance('银行卡');
  await expense(3000, '2021-02-05').save();
  expect(await balance('银行卡')).toBe(before - 3000);
  const february = await month('2021-02');
  expect(february.days).toMatchObject([
    { header: { proDate: '2021-02-05', outMoney: 3000 }, data: [{ money: 3000 }] },
  ]);
  expect([february.totalExpMoney, february.isNoMoreData]).toEqual([3000, true]);

  expect(february.chartOpening).toEqual({ period: '2021-02', kind: InExpType.EXPENSES });
  const chart = new IncomeChartStore(InExpType.EXPENSES);
  // The date is planted before the mode is chosen, so that the period worked out for a day is 5
  // February 2021.
  Object.assign(chart, { year: 2021, month: 2, day: 5 });
  chart.updateSelectState(DateMode.day);
  await Promise.all([chart.reload(), chart.reqInExpChartData()]);
  expect(chart.chartListData).toMatchObject([{ catName: '房租', money: 3000, ratio: 100 }]);
  const ring = categoriesChart(chart.chartListData, lightTheme.colors);
  // In a picture of 300 by 200 the centre is (150, 100) and the ring reaches from 40 to 70 around
  // it. The point (150, 45) is 55 above the centre, so it hits the ring.
  expect(readChart(ring, [300, 200], [150, 45])).toBe('房租 3,000');
  const [{ catId }] = chart.dataSource;
  // Opens the bills behind one category with the chart's own period, so both must agree on the
  // 3000.
  const details = new IncomeExpensesDetailsStore({ catId, inExpType: 2, ...chart.period });
  await details.reload();
  expect(details.dataSource.map(({ money }) => money)).toEqual([3000]);

  const [bill] = february.dataSource;
  const saved = new IncomeEditStore(InExpType.EXPENSES);
  await saved.load(bill.id);
  expect(saved).toMatchObject({ type: '房租', account: '银行卡', amount: 3000, enableEdit: false });
  expect(saved.date).toBe('2021-02-05');
  // Voiding gives the money back and takes the bill out of the usual list, but the row remains:
  // with voided bills shown it returns with flag -1.
  await february.voidBill(bill);
  expect(await balance('银行卡')).toBe(before);
  expect((await month('2021-02')).dataSource).toEqual([]);
  const voided = await month('2021-02', (store) => store.toggleVoided());
  expect(voided.dataSource).toMatchObject([{ id: bill.id, flag: -1 }]);
});

test.each([
  ['2021-02', { proDateGte: '2021-02-01', proDateLte: '2021-02-28' }, '2021-02'],
  ['2021-02-05', { proDateGte: '2021-02-05', proDateLte: '2021-02-05' }, '02-05'],
])('the ring that opens with %s is of that time, and says so', (period, days, text) => {
  const chart = new IncomeChartStore(InExpType.EXPENSES, period);
  // A period of a month spans its first to its last day, and one of a day begins and ends on it.
  // The label leaves out the year for a day.
  expect([chart.period, chart.textOf(chart.selected)]).toEqual([days, text]);
});

test('pages count bills, and a day that is split over two of them is one', async () => {
  // Five bills on 5 March and one on 1 March make six, which is two full pages of three. The end
  // must therefore be known without asking for an empty third page.
  for (const amount of [1, 2, 3, 4, 5]) await expense(amount, '2021-03-05').save();
  await expense(6, '2021-03-01').save();
  const store = new IncomeExpensesStore();
  store.pageSize = 3;
  store.setDate('2021-03');
  await store.reload();
  expect([store.dataSource.length, store.isNoMoreData]).toEqual([3, false]);
  await store.loadMore();
  expect(store.isNoMoreData).toBe(true);

  // Starts over from the first page, so that the new bill below arrives between two page loads.
  await store.load(true);
  await expense(7, '2021-03-05').save();
  // What was on the first page has moved to the second one.
  await store.loadMore();
  // Six of now seven bills are there, so one more page is due.
  expect([store.dataSource.length, store.isNoMoreData]).toEqual([6, false]);
  await store.loadMore();
  expect([store.dataSource.length, store.total, store.isNoMoreData]).toEqual([7, 7, true]);
  // 1 + 2 + 3 + 4 + 5 + 7 = 22 from six bills under a single header. A bill taken twice or missed
  // at the page border would change the count.
  expect(store.days.map(({ header, data }) => [header.outMoney, data.length])).toEqual([
    [22, 6],
    [6, 1],
  ]);
});

/** The next save arrives, but its sender never hears of it. */
function loseAnswer() {
  // The real request goes out first and the error follows, so the server has the record although
  // the caller sees a failure.
  const net = vi.spyOn(NetClient, 'post').mockImplementation(async (...params) => {
    const reply = await post(...params);
    // Calls whose key does not contain "save" pass unharmed, and the mock keeps waiting for one
    // that does.
    if (!/save/.test(String(params[1]?.apiKey))) return reply;
    // Removed before it throws, so a single answer is lost and the retry gets through.
    net.mockRestore();
    throw new Error('没有网络');
  });
}

// Each row has the button that is pressed, the money moved yesterday and today, and the bill's
// flag afterwards. Giving back today leaves -500 on yesterday and adds 500 today. A mistake is
// taken back on its own day, so both are 0. Cancelling leaves the bill in force.
test.each([
  ['今天收付', [-500, 500], -1],
  ['当天记错了', [0, 0], -1],
  ['取消', [-500, 0], 1],
])('an expense of yesterday is voided, and its money: %s', async (answer, expected, flag) => {
  const days = [-1, 0].map((days) => dateText(new Date(Date.now() + days * 86_400_000)));
  const { id: bank } = account('银行卡');
  // Adds up the account's flow rows per day straight from the database. The test compares the
  // difference from before, so earlier movements on these days do not matter.
  const moved = () =>
    days.map((day) =>
      rows<{ num: number }>(
        "SELECT num FROM flow WHERE what = 'account' AND a = ? AND proDate = ?",
        bank,
        day,
      ).reduce((sum, { num }) => plus(sum, num), 0),
    );
  const before = moved();
  // Sets the clock back one day for the save, so the bill is also entered yesterday and not merely
  // dated so. Timers other than Date keep running, as the awaited save may need them.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 86_400_000 });
  await expense(500, days[0]).save();
  vi.useRealTimers();
  const store = await month(days[0].slice(0, 7));
  const [bill] = store.dataSource.filter(({ money }) => money === 500);
  // Stands in for the user and presses the button with the wanted text. It has to be in place
  // before voidBill asks.
  vi.spyOn(AppAlert, 'alert').mockImplementationOnce((_title, _message, buttons) =>
    buttons?.find(({ text }) => text === answer)?.onPress?.(),
  );
  // If voidBill rejects, as it may after a cancel, the message has to be empty.
  await store.voidBill(bill).catch(({ message }) => expect(message).toBe(''));
  expect(moved().map((money, day) => minus(money, before[day]))).toEqual(expected);
  const { main } = ask('vx-rofa-finInExpBIll-getBillFull', { id: bill.id, inExpType: 2 });
  expect(main.flag).toBe(flag);
});

test('after lost answers what was corrected replaces the earlier forms', async () => {
  const before = await balance('银行卡');
  const store = expense(500, '2021-04-02');
  // Each of the three forms reaches the server without its sender knowing. Added up they would
  // take 610, but the last one, 50, is what may count.
  for (const amount of [500, 60, 50]) {
    store.change({ amount });
    loseAnswer();
    await expect(store.save()).rejects.toThrow('没有网络');
  }
  await store.save();
  expect(await balance('银行卡')).toBe(before - 50);
  expect((await month('2021-04')).dataSource.map(({ money }) => money)).toEqual([50]);
});

test('an expense that was sent as an income, without an answer, is booked once', async () => {
  const before = await balance('银行卡');
  const store = new IncomeExpensesEditStore();
  store.dealInExpType(InExpType.INCOME);
  const fields = { amount: 80, date: '2021-05-03', accountItem: account('银行卡') };
  store.page.setCategory({ codeName: '废品收入', bizCode: 'in2' });
  store.page.change(fields);
  // The income of 80 is now booked, while the store has to treat its fate as unknown.
  loseAnswer();
  await expect(store.save()).rejects.toThrow('没有网络');
  store.dealInExpType(InExpType.EXPENSES);
  store.page.setCategory(RENT);
  const lost = new KZError(NetErrorType.TimeOut, '');
  // First the question whether the income arrived fails, then its cancellation does. Both times
  // save must reject instead of booking the expense beside an income that may still stand.
  vi.spyOn(SavedRecordSvc, 'find').mockRejectedValueOnce(lost);
  await expect(store.save()).rejects.toThrow();
  const cancel = vi.spyOn(incomeExpenseApi, 'fetchDeleteInBill');
  cancel.mockRejectedValueOnce(new Error('没有网络'));
  await expect(store.save()).rejects.toThrow('没有网络');
  await store.save();
  // Had the income stayed, 80 in and 80 out would leave the balance as it was.
  expect(await balance('银行卡')).toBe(before - 80);
  expect((await month('2021-05')).dataSource).toMatchObject([{ inExpType: 2, money: 80 }]);
});

test('a new category can be on a bill at once, and stays on it when it is disabled', async () => {
  const types = new IncomeExpensesTypeStore(InExpType.EXPENSES);
  const made = await types.addType('快递费');
  if (!made) throw new Error('The category is missing');
  await expense(12, '2021-06-08', made).save();
  await types.renameType(made.id, '运费');
  await types.stopType(made.id);
  await types.reload();
  expect(types.dataSource.map(({ codeName }) => codeName)).not.toContain('运费');
  types.toggleStopped();
  // The disabled category is found by its new name and by the initials of that name.
  for (const typed of ['运费', 'YF']) {
    types.setSearchKeyword(typed);
    await types.reload();
    expect(types.dataSource).toMatchObject([{ id: made.id, flag: 0 }]);
  }
  expect(await incomeExpenseApi.findOwnTransfers()).toBe('自有账户互转、老板存取款');
  const { page } = new IncomeExpensesEditStore();
  // A disabled category is refused before anything is set, so the page is left without one.
  expect(() => page.setCategory(types.dataSource[0])).toThrow('“运费”已停用');
  expect(page.catId).toBe('');
  const june = await month('2021-06');
  // The bill was saved under the old name and shows the new one. That works because it refers to
  // the category by bizCode, which renaming leaves alone.
  expect(june.dataSource[0].vxCaption?.catId).toBe('运费');
  expect(ask('vx-config-list-dict', { id: made.id }).rows[0].bizCode).toBe(made.bizCode);
});

test('whoever types a search finds all categories until he sends it', async () => {
  const types = new IncomeExpensesTypeStore(InExpType.EXPENSES);
  await types.reload();
  const { dataSource } = types;
  types.setSearchKeyword('房租');
  // reloadShown repeats the search that was last sent, whereas reload sends what is typed now.
  await types.reloadShown();
  expect(types.dataSource).toEqual(dataSource);
  await types.reload();
  expect(types.dataSource).toMatchObject([RENT]);
});

test('a category that was saved without an answer stays when the next one is added', async () => {
  const types = new IncomeExpensesTypeStore(InExpType.INCOME);
  loseAnswer();
  await expect(types.addType('租金收入')).rejects.toThrow('没有网络');
  await types.reload();
  await types.addType('退税');
  await types.reload();
  const names = types.dataSource.map(({ codeName }) => codeName);
  // A different name is a new category and not a correction of the one whose answer was lost, so
  // both must exist.
  expect(names).toEqual(expect.arrayContaining(['租金收入', '退税']));

  const [{ id }] = types.dataSource;
  loseAnswer();
  await expect(types.renameType(id, '出租收入')).rejects.toThrow('没有网络');
  // For the same record it is the other way round: the later name replaces the one that was sent
  // without an answer.
  await types.renameType(id, '转租收入');
  expect(ask('vx-config-list-dict', { id }).rows[0].codeName).toBe('转租收入');
});

test.each([
  ['a year', DateMode.year, { proDateGte: '2021-01-01', proDateLte: '2021-12-31' }],
  ['February after a 31st', DateMode.month, { proDateGte: '2021-02-01', proDateLte: '2021-02-28' }],
  ['its last day', DateMode.day, { proDateGte: '2021-02-28', proDateLte: '2021-02-28' }],
])('the period of %s', (_name, mode, period) => {
  const store = new IncomeChartStore(InExpType.INCOME);
  Object.assign(store, { year: 2021, month: 1, day: 31 });
  store.updateSelectState(DateMode.month);
  // Index 1 is February. The 31st does not exist there, so the day falls back to the 28th, which
  // the row for the last day expects.
  store.updateDateSelectState(1);
  store.updateSelectState(mode);
  expect(store.period).toEqual(period);
});

test('the ring has a colour for each category, and the strip shows the chosen entry in its middle', () => {
  const store = new IncomeChartStore(InExpType.INCOME);
  const sum = { catName: '', money: 1, ratio: 12.5 };
  store.categorySums = Array.from({ length: 8 }, (_, index) => ({ ...sum, catId: String(index) }));
  const colors = store.chartListData.map(({ color }) => color);
  // The colours start again after six, so the seventh and eighth categories share those of the
  // first and second.
  expect([colors[6], colors[7]]).toEqual([colors[0], colors[1]]);
  expect(store.choices).toHaveLength(71);
  // The chosen year is entry 20 and the strip is placed at 18, two entries before it.
  expect([store.dateIndex, store.choices[20]]).toEqual([18, store.year]);
});

test.each([
  ['what is written in the morning is of that day', undefined, '2026-12-23'],
  ['an earlier day that was chosen first stays', '2026-12-20', '2026-12-20'],
])('on a page that stood open overnight, %s', (_reason, chosen, date) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-22T21:00:00') });
  const store = new IncomeEditStore(InExpType.EXPENSES);
  if (chosen) store.change({ date: chosen });
  // The form was made at nine in the evening and is first typed in the next morning. Without a
  // chosen date, that first change has to move it to the new day.
  vi.setSystemTime('2026-12-23T08:00:00');
  store.change({ amount: 35 });
  expect(store.date).toBe(date);
  vi.useRealTimers();
});
