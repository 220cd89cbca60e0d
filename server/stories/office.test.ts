/*
 * Plays short scenes from a shop's back office and compares the change in its money figures with a
 * line of expected ones. Most scenes go through `story`, which takes a fresh shop from `open`,
 * runs the deeds and reads the expectation with the words of `page`; the plain tests call `open()`
 * themselves before their first deed. The clock is faked and starts on 10 March 2027, so the dates
 * written here hold on whatever day the tests run. Many deeds hand back a bill that a later one
 * changes, fetches or cancels, so their order matters.
 */
import { transform } from 'receiptline';
import { describe, expect, test } from 'vitest';
import { readMarkup } from '../../src/print/paper/markup';
import { findFile } from '../core/documents/files';
import { readPdf } from '../core/documents/readPdf';
import { saveParam } from '../core/params';
import { get, records } from '../core/records/record';
import { demoSecurityCode } from '../demo/seedUnit';
import { signBankContract } from '../finance/wallet';
import { signIn } from '../staff/methods/attendance';
import { send, unpack } from './chainDeeds';
import {
  act,
  bringBack,
  cancel,
  collect,
  correct,
  fetchOrder,
  finishOrder,
  order,
  payByPhone,
  putAside,
  recharge,
  saleForm,
  sell,
} from './deeds';
import { figures, tradeFigures } from './figures';
import { note } from './officeDeeds';
import { daysLater, nextDay, planShop, shop } from './openStory';
import { joinPartner } from './partners';
import { as, ask, HERE, SELLERS, THERE } from './people';
import { buy, paySupplier } from './stockDeeds';
import { expectChanges, storiesIn, type Words } from './story';

const SESSION = { unitId: 1, shopId: HERE, userId: 101, id: '', isBoss: true, origin: '' };

/**
 * Short words for an expectation. `paid 400` stands for drawer 400, taken 400 and goods 400, and
 * `goods 400` in turn for sales 400, performance of Mei 400 and profit 200. A figure named beside
 * such a word replaces the one from it, as in `paid 400, drawer 395`.
 */
const words: Words = {
  goods: (money) => `sales ${money}, performance of Mei ${money}, profit ${money / 2}`,
  paid: (money) => `drawer ${money}, taken ${money}, goods ${money}`,
  performance: (money) => `performance of Mei ${money}`,
};
/** Pieces, orders and what she is given follow from the goods. */
const ignored = /^(stock of|worth|cost of|points|level|purchases)|(at|of) the wholesaler$/;
/** What is left of all: profit and other income, less other expenses. */
const follows = Object.fromEntries(
  ['', ' there'].map((place) => [
    `left${place}`,
    (changeOf: (name: string) => number) =>
      changeOf(`profit${place}`) + changeOf(`income${place}`) - changeOf(`expenses${place}`),
  ]),
);
const page = { words, ignored, follows };

/**
 * The wholesaler joins while the shop is prepared, once for the file, so the copies opened for the
 * stories know it already. `planShop` registers its clean-up with `afterAll`, hence the call at
 * the top level.
 */
const open = planShop({ prepare: () => joinPartner('the wholesaler') });
const story = storiesIn(open, page);
/**
 * Pieces by name; a minus means that they come back. A coat costs 400, a dress 200, a shirt 100
 * and a belt 50.
 */
const coat = { coat: 1 };
const dress = { dress: 1 };

describe('the drawer, the bank and the wallet', () => {
  story(
    'The rent of 300 is paid from the card account',
    () => note('expense', { card: 300 }),
    'card -300, expenses 300',
  );
  story(
    '300 were typed for 30 that the cleaner got: voided, and noted anew',
    () => {
      note('expense', { cash: 300 }).void();
      note('expense', { cash: 30 });
    },
    'drawer -30, expenses 30',
  );
  // Either line will do: the transfer may show as income and expense, or as neither. The drawer
  // isn't named, since 400 - 400 leaves it unchanged.
  story('A coat; the evening’s 400 are taken to the bank: noted as an expense and an income', () => {
    sell({ goods: coat });
    note('expense', { cash: 400 });
    note('income', { card: 400 });
  }, [
    'goods 400, taken 400, card 400, income 400, expenses 400',
    'goods 400, taken 400, card 400',
  ]);
  story(
    'A coat; in the evening 5 are missing',
    () => {
      sell({ goods: coat });
      note('expense', { cash: 5 });
    },
    'paid 400, drawer 395, expenses 5',
  );
  story(
    'A second drawer begins with 100',
    () =>
      act('the owner', 'vx-fin-simple-acct-save', { name: 'Till 2', acctType: 12, balMoney: 100 }),
    'Till 2 100',
  );
  story(
    'Next day somebody notes the 30 that were spent yesterday',
    () => {
      nextDay();
      // The clock stands on the 11th by now, and `note` would take that day by itself, so the
      // first day has to be named.
      note('expense', { cash: 30 }, { day: '2027-03-10' });
    },
    'drawer -30, expenses 30, expenses today 0',
  );
  story(
    'Yesterday’s rent of 300 wasn’t paid after all: voided today, it is no expense of either day',
    () => {
      const rent = note('expense', { cash: 300 });
      nextDay();
      rent.void();
    },
    '',
  );
  story(
    'A coat is paid by card, and the bank keeps 4',
    () => {
      sell({ goods: coat, pay: { card: 400 } });
      note('expense', { card: 4 });
    },
    'goods 400, taken 400, card 396, expenses 4',
  );
  story(
    'A coat is paid with a phone, and comes back next day',
    () => {
      const sale = sell({ goods: coat, pay: { phone: 400 } });
      // Paying by phone is a step of its own after the sale. Over both days 400 - 400 cancel out,
      // so just today's figures show a change.
      payByPhone(sale);
      nextDay();
      bringBack(sale, { securityCode: demoSecurityCode });
    },
    'taken today -400, sales today -400',
  );
  story(
    'A coat is paid with a phone; 300 are taken out of the wallet to the bank',
    () => {
      payByPhone(sell({ goods: coat, pay: { phone: 400 } }));
      // The contract is signed before money is asked for. Of the 400 in the wallet 100 stay;
      // whether the card account has its 300 at once is left open.
      signBankContract(ask('vx-mdm-merchant-getSignContract').signData);
      act('the owner', 'vx-mdm-merchant-finCashBill-create', { money: 300 });
    },
    'goods 400, taken 400, wallet 100, card 0 or 300',
  );
  story(
    'A phone can’t pay a coat, which is paid in cash instead',
    () => correct(sell({ goods: coat, pay: { phone: 400 } }), { pay: { cash: 400 } }),
    'paid 400',
  );
  // Taken are 400 + 200 + 100 = 700, and the drawer has 400 + 100 - 30 = 470. The ordered dress is
  // no sale yet, so goods stay at 600; its deposit may or may not count as balance.
  story(
    'A coat in cash, a dress by card, 100 paid for an ordered dress, 30 for the cleaner',
    () => {
      sell({ goods: coat });
      sell({ goods: dress, pay: { card: 200 } });
      order({ goods: dress, pay: { cash: 100 } });
      note('expense', { cash: 30 });
    },
    'goods 600, taken 700, drawer 470, card 200, expenses 30, balance 0 or 100',
  );
  story(
    'Dora owed 100 when the shop’s books began, and pays them',
    () => {
      const dora = { userName: 'Dora', balance: -100 };
      // `shop` is this story's own clone, so Dora is known by name to `collect` here and to no
      // other story.
      shop.customers.Dora = ask('vx-mdm-saveCustomer', dora).val;
      collect({ to: 'Dora', cash: 100 });
    },
    'drawer 100, taken 100',
  );
});

describe('people', () => {
  // Mei's row in the staff statistics of March, asked anew at each call so that a test can look
  // before and after a deed. Without such a row it gives undefined.
  const figuresOfMei = () => {
    const days = { proDateGte: '2027-03-01', proDateLte: '2027-03-31', shopIds: `${HERE}` };
    const { rows } = ask('vx-rofa-fetchStatisticsStaffPerformanceData', days);
    return rows.find(({ id }: { id: number }) => id === SELLERS.Mei);
  };
  story(
    'Two sell a coat, in a shop that gives each of them the whole of it',
    () => {
      // Without this rule two sellers share a sale, 200 each; with it both are credited with 400.
      // It is set before the sale is made.
      saveParam('unit', 1, 'seller_achieve_stat_full_bill', '1', SESSION);
      sell({ goods: coat, sellers: ['Mei', 'Tom'] });
    },
    'paid 400, performance of Tom 400',
  );
  story(
    'Next day it turns out that somebody else has sold the coat',
    () => {
      const sale = sell({ goods: coat });
      nextDay();
      correct(sale, { form: { main: { ownerIds: `${SELLERS.Tom}` } } });
    },
    'paid 400, performance 0, performance of Tom 400',
  );
  story(
    'One sells a shirt; next day another one gives another size for it',
    () => {
      sell({ goods: { shirt: 1 } });
      nextDay();
      sell({ goods: { shirt: -1, 'shirt L': 1 }, who: 'Tom' });
    },
    'paid 100',
  );
  story(
    'A coat is paid with recharged money, in a shop that counts that',
    () => {
      // Without this rule a sale from recharged money brings no performance; with it `paid 400`
      // holds in full.
      saveParam('unit', 1, 'performance_inc_store_value_cost', '1', SESSION);
      recharge({ cash: 400 });
      sell({ goods: coat, pay: { own: 400 } });
    },
    'paid 400',
  );
  story(
    'Who has sold a coat leaves the shop',
    () => {
      sell({ goods: coat });
      act('the owner', 'vx-mdm-saveStaff', { id: SELLERS.Mei, flag: 0 });
    },
    'paid 400',
  );

  test('Of a goal of 1,000 in a month a coat is sold, and comes back', () => {
    open();
    const months = Array(12).fill(1000);
    // Twelve goals, one a month. March counts here, and 400 of 1,000 make the rate 40, in per
    // cent.
    ask('vx-rofa-achieveGoal-save', { userId: SELLERS.Mei, year: 2027, months });
    // Who hasn't sold anything yet stands there, too.
    expect(figuresOfMei()).toMatchObject({ monthlyGoalAchieveRate: 0, performance: 0 });
    const sale = sell({ goods: coat });
    expect(figuresOfMei()).toMatchObject({ monthlyGoalAchieveRate: 40, performance: 400 });
    bringBack(sale);
    expect(figuresOfMei()).toMatchObject({ monthlyGoalAchieveRate: 0, performance: 0 });
  });

  test('Two coats are sold, and one comes back: half a coat for each of the two sales', () => {
    open();
    const sale = sell({ goods: coat });
    sell({ goods: coat, to: 'Ben' });
    bringBack(sale);
    // The return makes no third sale: 2 - 1 = 1 piece over two sales is 0.5, and 800 - 400 = 400
    // over two is 200.
    expect(figuresOfMei()).toMatchObject({ billNum: 2, buySumAvg: 0.5, avgMoney: 200 });
  });

  test('Mei comes at 9:10, goes out for lunch, and goes at 17:30; work is from 9 to 18', () => {
    open();
    for (const time of ['09:10', '12:00', '13:00', '17:30']) {
      // The times are handed in, so the clock needn't move. The two around lunch must not be taken
      // for coming late or going early.
      signIn(get('shop', HERE, SESSION), 'Mei', new Date(`2027-03-10T${time}:00`));
    }
    const [{ id }] = records('attendee', { nickName: 'Mei' }, SESSION);
    expect(ask('vx-mdm-attendance-month', { id, month: '2027-03' }).rows).toMatchObject([
      { isLate: true, isEarly: true },
    ]);
  });
});

describe('orders, and goods that are sent', () => {
  story(
    'Three shirts are ordered with 100 paid; one comes, and next day the others',
    () => {
      const ordered = order({ goods: { shirt: 3 }, pay: { cash: 100 } });
      // The first shirt uses up the deposit of 100. Without a number, the next call fetches the
      // rest: two shirts, with 200 paid and sold that day.
      fetchOrder(ordered, 1);
      nextDay();
      fetchOrder(ordered);
    },
    'paid 300, taken today 200, sales today 200',
  );
  story(
    'Two coats are ordered with 300 paid; one comes, the other one can’t be had: "Finish"',
    () => {
      const ordered = order({ goods: { coat: 2 }, pay: { cash: 300 } });
      fetchOrder(ordered, 1);
      finishOrder(ordered);
    },
    'paid 400',
  );
  story(
    'Two ordered shirts become three before they are fetched',
    () => {
      const ordered = order({ goods: { shirt: 2 } });
      const { details, main } = saleForm({ goods: { shirt: 3 } });
      // The order's saved line lends its id to the new details, so that its number changes from
      // two to three and no second line appears. The totals go along to match: 3 pieces, 300.
      const [line] = ask('vx-rofa-loadOrderDetails', { id: ordered.id }).details;
      const { totalMoney, totalNum } = main;
      const form = { details: [{ ...details[0], id: line.id }], main: { totalMoney, totalNum } };
      fetchOrder(correct(ordered, { form }));
    },
    'paid 300',
  );
  story(
    'An ordered coat is handed out by mistake; that sale is cancelled, and the coat fetched next day',
    () => {
      const ordered = order({ goods: coat, pay: { cash: 100 } });
      // `cancel` gets the sale that `fetchOrder` gave back, not the order. That is open again
      // afterwards with its 100 paid, and next day the other 300 follow.
      cancel(fetchOrder(ordered));
      nextDay();
      fetchOrder(ordered);
    },
    'paid 400, sales today 400',
  );
  story(
    'An order with 100 paid by card is cancelled next day',
    () => {
      const ordered = order({ goods: coat, pay: { card: 100 } });
      nextDay();
      cancel(ordered);
    },
    '',
  );
  story(
    'A coat is ordered and paid with 20 for the postage, and the carrier gets 20',
    () => {
      // Postage has no purchase cost: profit is 200 + 20 = 220 and not half of 420. The carrier's
      // 20 are an expense and leave the profit as it is.
      fetchOrder(order({ goods: coat, postage: 20, pay: { cash: 420 } }));
      note('expense', { cash: 20 });
    },
    'goods 420, taken 420, drawer 400, profit 220, expenses 20',
  );
  story(
    'Of three shirts Anna takes one along, and two are sent',
    () => {
      const { id } = sell({ goods: { shirt: 3 } });
      const [{ tenantSpuId, colorId, sizeId }] = ask('vx-rofa-getBillFull', { id }).details;
      const goods = [{ tenantSpuId, colorId, sizeId, num: 1 }];
      act('Mei', 'vx-rofa-salesbill-handOut', { id, goods });
      const place = (side: string) => ({
        [`${side}Province`]: '浙江省',
        [`${side}City`]: '杭州市',
        [`${side}Area`]: '西湖区',
        [`${side}Address`]: '文三路 90 号',
      });
      const to = { ...place('receiver'), receiverName: 'Anna', receiverMobile: '13900000001' };
      const parcel = { ...to, ...place('sender'), providerId: 1, productName: 'Shirts', weight: 1 };
      as('Mei').ask('vx-amkt-logis-createOrder', parcel, { id: String(id) });
      // The parcel names no number of pieces; it follows from the sale, 3 - 1 = 2.
      expect(ask('vx-logis-details', { billId: id }).quantity).toBe(2);
    },
    'paid 300',
  );
  story(
    'Two shirts were sent for 20, and one of them comes back',
    () => bringBack(sell({ goods: { shirt: 2 }, postage: 20 }), { goods: { shirt: 1 } }),
    'paid 120, profit 70',
  );
});

describe('saved sales', () => {
  /** Yesterday's sale has another piece on it, or the postage, and what is new is paid. */
  const addNextDay = (to: string, added: Parameters<typeof saleForm>[0], pay: number) => {
    const sale = sell({ goods: { shirt: 1 }, to });
    nextDay();
    // The first piece in `added` has to be the shirt: it takes the id of the saved line, and what
    // follows it is added as new lines.
    const [line] = ask('vx-rofa-getBillFull', { id: sale.id }).details;
    const { details, main } = saleForm(added);
    const [first, ...others] = details;
    const { totalMoney, totalNum, otherCost } = main;
    // The payment is the whole of both days, 100 and the new money, not the difference; with
    // `moneyDay` the difference counts today.
    correct(sale, {
      pay: { cash: 100 + pay },
      form: {
        moneyDay: 'today',
        details: [{ ...first, id: line.id }, ...others],
        main: { totalMoney, totalNum, otherCost },
      },
    });
  };
  for (const to of ['Anna', '']) {
    const name = to ? 'with a name' : 'without a name';
    story(
      `Next day she takes a belt, too, and pays it: yesterday’s sale is corrected, ${name}`,
      () => addNextDay(to, { goods: { shirt: 1, belt: 1 }, to }, 50),
      'paid 150, taken today 50',
    );
  }
  story(
    'Her shirt of yesterday is sent to her, for 20',
    () => addNextDay('Anna', { goods: { shirt: 1 }, postage: 20 }, 20),
    'paid 120, profit 70',
  );
  story(
    'Yesterday’s sale is copied',
    () => {
      const { id } = sell({ goods: coat });
      nextDay();
      const { main, ...form } = saleForm({ goods: coat });
      act('Mei', 'vx-rofa-saveBill', { ...form, main: { ...main, copyOf: id } });
    },
    'paid 800, taken today 400, sales today 400',
  );
  story(
    'A sale is put aside, and next day taken up with a belt more',
    () => {
      // `putAside` gives back the function that takes the sale up. No money or sale is booked
      // before that, so the whole 450 belong to the second day.
      const takeUp = putAside({ goods: coat });
      nextDay();
      takeUp({ goods: { coat: 1, belt: 1 } });
    },
    'paid 450, taken today 450, sales today 450',
  );
});

describe('who owes what', () => {
  test('A coat on credit; next month 100 are paid', () => {
    open();
    // Taken after `open()` and before the first deed; later, the sale would be missing from the
    // change.
    const before = figures();
    sell({ goods: coat, pay: {} });
    daysLater(31);
    collect({ cash: 100 });
    expectChanges(
      before,
      'goods 400, drawer 100, taken 100, balance -300, unpaid for coat 300',
      page,
    );
    // 31 days after 10 March it is 10 April. April's statement has to begin with March's debt:
    // -400 + 100 = -300, where a minus is what she owes.
    const days = { proDateGte: '2027-04-01', proDateLte: '2027-04-30' };
    const compId = shop.customers.Anna;
    const statement = ask('vx-mdm-searchCustomerBalanceNoteList', { compId, ...days });
    expect(statement).toMatchObject({ beginMoney: -400, endMoney: -300 });
  });
  story(
    'Ten shirts come from Lee, who gets 200 at once and 300 next month',
    () => {
      buy({ goods: { shirt: 10 }, price: 50, pay: { cash: 200 } });
      daysLater(31);
      paySupplier(300);
    },
    'drawer -500',
  );
  story(
    'Lee gets 500 in advance; his ten shirts come next month',
    () => {
      // The advance stands with Lee until the goods come; `buy` without `pay` then uses it up, 500
      // - 500.
      paySupplier(500);
      daysLater(31);
      buy({ goods: { shirt: 10 }, price: 50 });
    },
    'drawer -500',
  );
  story(
    'Ten jackets for 500 come from a wholesaler, who gets 200; both note it',
    () => unpack(send({ goods: { jacket: 10 }, paid: 200 }), { pay: { cash: 200 } }),
    'drawer -200, owed to the wholesaler 300, owed by here at the wholesaler 300',
  );
  story(
    'Anna owes a coat here, and pays it there',
    () => {
      sell({ goods: coat, pay: {} });
      // The sale stays with this shop and the money with the other one, hence `goods` and not
      // `paid`.
      collect({ cash: 400, shopId: THERE });
    },
    'goods 400, drawer there 400, taken there 400',
  );
  story(
    'A coat of here comes back there',
    () => {
      sell({ goods: coat });
      sell({ goods: { coat: -1 }, shopId: THERE });
    },
    'paid 400, drawer there -400, taken there -400, sales there -400, profit there -200',
  );
  story(
    '100 in change are carried there',
    () => {
      note('expense', { cash: 100 });
      note('income', { cash: 100 }, { shopId: THERE });
    },
    'drawer -100, expenses 100, drawer there 100, income there 100',
  );
});

describe('a month’s end', () => {
  // Left are 200 + 10 - 100 = 110. The shirts don't lessen that: 500 for goods in stock are a debt
  // to Lee and no expense.
  story(
    'A coat is sold, ten shirts are bought for 500, the rent costs 100, the bank gives 10',
    () => {
      sell({ goods: coat });
      buy({ goods: { shirt: 10 }, price: 50 });
      note('expense', { cash: 100 });
      note('income', { card: 10 });
    },
    'paid 400, drawer 300, card 10, owed to Lee 500, expenses 100, income 10, left 110',
  );
  test('A coat of last month comes back', () => {
    open();
    const sale = sell({ goods: coat });
    // A function, so that the same month can be asked twice: a return in April must leave March's
    // figures as they were.
    const march = () => tradeFigures(HERE, '2027-03-01', '2027-03-31');
    const before = march();
    daysLater(31);
    bringBack(sale);
    expect(march()).toEqual(before);
    expect(tradeFigures(HERE, '2027-04-01')).toMatchObject({ sales: -400, profit: -200 });
  });
  story(
    'Last month’s rent is paid in this one',
    () => {
      daysLater(31);
      note('expense', { cash: 100 });
    },
    'drawer -100, expenses 100, expenses today 100',
  );
});

test('Each paper says the same as its page', () => {
  open();
  const sale = sell({ goods: { coat: 1, belt: 1 }, pay: { cash: 250 } });
  order({ goods: dress, pay: { card: 100 } });
  note('expense', { cash: 30 });
  // Gives a document's text in one piece. The host merely completes the address so that its path
  // can be read.
  const textOf = (address: string) =>
    readPdf(findFile(new URL(address, 'http://shop.test').pathname)?.content).texts.join(' ');

  const summary = textOf(ask('vx-rofa-fetchPdfData').val);
  // The 100 by card are the deposit on the dress: they count as money received, not among the 450
  // of sales. Profit is half of those, 225.
  for (const line of [
    '销售额 ¥450.00',
    '利润 ¥225.00',
    '业绩合计 ¥450.00',
    '现金收款（含充值和定金，减退款） ¥250.00 银行卡收款（含充值和定金，减退款） ¥100.00',
    '其他支出 ¥30.00',
  ])
    expect(summary).toContain(line);

  const form = { compId: shop.customers.Anna, orderType: 'num' };
  const { endMoney } = ask('vx-mdm-searchCustomerBalanceNoteList', form);
  // The page gives the debt as -200, the paper as 200. The deposit of 100 is shown on its own and
  // isn't set off against it.
  expect(endMoney).toBe(-200);
  const statement = textOf(ask('vx-mdm-selectedPDFNote', form).val);
  expect(statement).toContain('定金 -¥100.00 期末欠款 ¥200.00');

  // Renders the first paper as plain text. Runs of blanks become one, so that the width of the
  // columns stays out of the comparison.
  const printed = (method: string, asked: object) => {
    const { papers, printer } = readMarkup(ask(method, { ...asked, printerType: 100 }).content);
    return transform(papers[0], { ...printer, command: 'text' }).replace(/\s+/g, ' ');
  };
  const receiptOf = ({ id }: { id: number }) => printed('vx-printer-saleBillPrint', { id });
  for (const line of ['应收 ￥450.00', '现金 250.00', '本单欠款 200.00'])
    expect(receiptOf(sale)).toContain(line);

  // Of what she owes, 20 are let off.
  const paidLater = collect({ cash: 80, letOff: 20 });
  for (const line of ['抹零 -20.00', '现金 80.00']) expect(receiptOf(paidLater)).toContain(line);
  // Asked again, as the collection has come since: -200 + 80 + 20 = -100. What is let off stands
  // there as -20 beside the money.
  const { rows } = ask('vx-mdm-searchCustomerBalanceNoteList', form);
  const letOff = rows.find((row: { id: number }) => row.id === paidLater.id);
  expect(letOff).toMatchObject({ totalMoney: -20, payMoney: 80, balance: -100 });
  const small = printed('vx-printer-statementPrintWithBatch', form);
  for (const line of [`${letOff.billNo} -20.00 80.00 -100.00`, '期末欠款 100.00'])
    expect(small).toContain(line);
});
