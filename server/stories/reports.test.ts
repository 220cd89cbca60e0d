/*
 * Tells what the reports must say when sales, returns, payments and corrections fall on either
 * side of a New Year. Each story moves the clock with goTo, acts through the deeds, and states the
 * right figures as short texts by period. pageOfPeriods gathers the periods that a story names,
 * gives each its own copy of the vocabulary, and reads them through readPeriod. Some stories also
 * check a page directly with expect, at the moment the clock has reached, so the order of their
 * steps matters.
 */
import { expect, vi } from 'vitest';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { Features } from '../../src/core/rights/Features';
import { DictType } from '../../src/db/DictType';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { get, records, update } from '../core/records/record';
import {
  act,
  bringBack,
  cancel,
  collect,
  correct,
  fetchOrder,
  order,
  pageOf,
  payways,
  recharge,
  saleForm,
  sell,
} from './deeds';
import { note } from './officeDeeds';
import { planShop, shop } from './openStory';
import { ask, HERE, SELLERS, setPeople, THERE } from './people';
import {
  EVE,
  isPeriod,
  NEW_YEAR,
  type PeriodName,
  readDays,
  readPeriod,
  SEASONS,
} from './reportPages';
import { buy, changeCard, receive, sellThere, sendOver } from './stockDeeds';
import { storiesIn, type Words } from './story';

/** Coats are this winter's, of Nord, and come from Lee; all else is last summer's, of Sol, and comes from Kim. */
function openSeason() {
  // The brands have to be saved first, since the cards below refer to them by the codes that come
  // back.
  const [nord, sol] = ['Nord', 'Sol'].map(
    (codeName) => ask('vx-config-save-dict', { typeId: DictType.brand, codeName }).codeValue,
  );
  const { Lee, Kim } = shop.suppliers;
  for (const name of Object.keys(shop.goods))
    changeCard(
      name,
      name === 'coat'
        ? { brandId: nord, orgSuppId: Lee, season: SEASONS.winter }
        : { brandId: sol, orgSuppId: Kim, season: SEASONS.summer },
    );
}

/**
 * Months count from 0, so the shop opens on the 1st of October 2027 at ten, before the earliest
 * day that a story goes to.
 */
const open = planShop({
  from: new Date(2027, 9, 1, 10),
  suppliers: ['Lee', 'Kim'],
  prepare: openSeason,
});

/** What somebody reads of a period; what isn't named is 0. */
const WORDS: Words = {
  // Goods paid in full: "paid 400" means 400 taken and "goods 400", which has a meaning of its own
  // below.
  paid: (money) => `taken ${money}, goods ${money}`,
  // Profit is half the money because the goods cost half their usual price: a coat sells for 400
  // and costs 200. A story with another price or a discount names profit and left again after this
  // word.
  goods: (money) => `sales ${money}, performance ${money}, profit ${money / 2}, left ${money / 2}`,
  'pieces left': (num) => `pieces ${num - 100}`,
};
/**
 * Matches what may be left aside: "Eve: coat" matches, "Eve: sales" doesn't. The $ lets longer
 * names that merely begin with one of these words still match, and keeps the seven themselves
 * under check in each period that is read.
 */
const ASIDE = /: (?!(sales|profit|taken|income|expenses|left|performance)$)/;

/**
 * What is right, by period. An empty text has the period read without naming a figure, so its main
 * figures have to be 0.
 */
type Right = Partial<Record<PeriodName, string>>;

/**
 * Puts the period before each part: { Eve: 'paid 400, coat 400' } becomes "Eve: paid 400, Eve:
 * coat 400". Splitting an empty text yields one empty part, which is dropped here.
 */
const told = (right: Right) =>
  Object.entries(right)
    .flatMap(([period, text]) =>
      text.split(', ').flatMap((part) => (part ? `${period}: ${part}` : [])),
    )
    .join(', ');

/** Both years are looked at, and what else is named. */
function pageOfPeriods(right: Right[]) {
  // The set drops periods that are named twice, so each is read only once.
  const periods = [
    ...new Set(['the old year', 'the new year', ...right.flatMap(Object.keys)]),
  ].filter(isPeriod);
  // Words are known per period, so that a meaning stays within it: "Eve: paid" with 400 becomes
  // "Eve: taken 400, Eve: goods 400".
  const words = periods.flatMap((period) =>
    Object.entries(WORDS).map(([word, meaning]) => [
      `${period}: ${word}`,
      (figure: number) => told({ [period]: meaning(figure) }),
    ]),
  );
  // A function, so that the pages are read when it is called and not when the story is defined.
  const read = () =>
    Object.fromEntries(
      periods.flatMap((period) =>
        Object.entries(readPeriod(period)).map(([name, figure]) => [`${period}: ${name}`, figure]),
      ),
    );
  return { words: Object.fromEntries(words), read, ignored: ASIDE };
}

/**
 * Built anew for each story, as the periods to read depend on what it names.
 */
const telling = (right: Right[]) => storiesIn(open, pageOfPeriods(right));
type Tell = (name: string, live: () => unknown, ...right: Right[]) => void;
/**
 * The periods of all the texts are gathered before each becomes a text of its own, so one may
 * leave out what another names.
 */
const tell: Tell = (name, live, ...right) => telling(right)(name, live, right.map(told));
const fails: Tell = (name, live, ...right) => telling(right).fails(name, live, right.map(told));
/**
 * Lets a story be written as story(...) and one that is expected to fail as story.fails(...), with
 * the same arguments.
 */
const story = Object.assign(tell, { fails });

/** Everybody logs in anew. */
function goTo(day: string, time = '10:00') {
  // Without a zone the text is taken as local time. The clock has to move first: the emptied map
  // makes the next call of `as` log in again, at the new time, instead of handing back somebody
  // from the day before.
  vi.setSystemTime(new Date(`${day}T${time}:00`));
  setPeople(new Map());
}

/**
 * The stories count on 400 for a coat, 200 for a dress and 100 for a shirt.
 */
const coat = { coat: 1 };
const dress = { dress: 1 };
const shirt = { shirt: 1 };
/**
 * All 20 coats, in both sizes; together they bring 8,000.
 */
const allCoats = { coat: 10, 'coat L': 10 };

/**
 * Returns the sale, so that a later step can bring it back, cancel or correct it. The clock stays
 * on Eve until the story moves it.
 */
const onEve = (sale: Parameters<typeof sell>[0] = { goods: coat }) => {
  goTo(EVE);
  return sell(sale);
};

// --- The new year ---------------------------------------------------------------------------------

story(
  'A coat is sold on Eve at ten to midnight',
  () => {
    // The sale has to stay on Eve although the pages are read on the next day, where it appears
    // only as the figure before.
    goTo(EVE, '23:50');
    sell({ goods: coat });
    goTo(NEW_YEAR);
  },
  {
    Eve: 'paid 400',
    'that week': 'paid 400',
    December: 'paid 400',
    'the old year': 'paid 400',
    'New Year': 'before 400',
    January: 'before 400',
    'the new year': 'before 400',
  },
);
story(
  'A coat of Eve comes back on New Year',
  () => {
    const sale = onEve();
    goTo(NEW_YEAR);
    // Eve and New Year lie in the same week, so there 400 and -400 cancel out; the empty text has
    // that week checked for zeros.
    bringBack(sale);
  },
  { 'the old year': 'paid 400, pieces left 99', 'the new year': 'paid -400', 'that week': '' },
);
story(
  'A coat on credit on Eve, paid on New Year',
  () => {
    // An empty pay means that nothing is paid: the goods count on Eve, the money only on the day
    // it comes.
    onEve({ goods: coat, pay: {} });
    goTo(NEW_YEAR);
    collect({ cash: 400 });
  },
  { 'the old year': 'goods 400', 'the new year': 'taken 400' },
);
story(
  'A coat on credit on Eve, paid on New Year together with a shirt',
  () => {
    onEve({ goods: coat, pay: {} });
    goTo(NEW_YEAR);
    // Settling adds the open 400 to the shirt's 100, so 500 are taken while only 100 are sold.
    sell({ goods: shirt, settles: true });
  },
  { 'the old year': 'goods 400', 'the new year': 'goods 100, taken 500' },
);
story(
  'A coat is ordered on Eve with 100 paid, and fetched on Monday',
  () => {
    goTo(EVE);
    // The deposit counts as taken on the day it is paid, but the coat as sold only when it is
    // fetched; then the other 300 come in.
    const ordered = order({ goods: coat, pay: { cash: 100 } });
    goTo('2028-01-03');
    fetchOrder(ordered);
  },
  { 'the old year': 'taken 100', 'the new year': 'goods 400, taken 300' },
);
story(
  'A coat was sold on Eve, and is typed on New Year',
  () => {
    goTo(NEW_YEAR);
    const form = saleForm({ goods: coat });
    // Only the date is changed: main is spread again, as replacing it whole would lose the rest of
    // the bill's head.
    act('Mei', 'vx-rofa-saveBill', { ...form, main: { ...form.main, proDate: EVE } });
  },
  { 'the old year': 'paid 400' },
);
story(
  'A sale of Eve is cancelled on New Year',
  () => {
    const sale = onEve();
    goTo(NEW_YEAR);
    // The sale vanishes from the old year's goods, but its money stays taken there; giving it back
    // counts on New Year.
    cancel(sale);
  },
  { 'the old year': 'taken 400', 'the new year': 'taken -400' },
  {},
);
story(
  'A coat of Eve is changed for a dress on New Year',
  () => {
    onEve();
    goTo(NEW_YEAR);
    // Minus one is a piece that comes back: 200 for the dress less 400 for the coat makes -200,
    // all of it on New Year.
    sell({ goods: { coat: -1, dress: 1 } });
  },
  { 'the old year': 'paid 400', 'the new year': 'paid -200' },
);
story(
  'On New Year a belt is added to the coat of Eve, and paid',
  () => {
    const sale = onEve();
    goTo(NEW_YEAR);
    // The saved page has the id of the coat's line and the payments made so far. Both go back with
    // the correction, so that the coat stays the line it was and only the belt and its 50 are new.
    // The belt then counts in the old year, and its money on the day it is paid.
    const { details, payways: paid } = pageOf(sale);
    const [belt] = saleForm({ goods: { belt: 1 } }).details;
    correct(sale, {
      form: {
        details: [{ ...sale.form.details[0], id: details[0].id }, belt],
        payways: [...paid, ...payways({ cash: 50 })],
        main: { totalMoney: 450, totalNum: 2 },
        moneyDay: 'now',
      },
    });
  },
  { 'the old year': 'goods 450, taken 400', 'the new year': 'taken 50' },
);
story(
  'A coat on Thursday, a dress on New Year, a Saturday, and a shirt on Monday',
  () => {
    // The week holds Thursday and the Saturday of New Year, 400 + 200 = 600, though they belong to
    // different months and years. From there to Monday's 100 is a change of -500 / 600, or -83.33
    // percent.
    goTo('2027-12-30');
    sell({ goods: coat });
    goTo(NEW_YEAR);
    sell({ goods: dress });
    goTo('2028-01-03');
    sell({ goods: shirt });
  },
  {
    'that week': 'paid 600',
    'the next week': 'paid 100, before 600, change -83.33',
    December: 'paid 400',
    January: 'paid 300',
    'the old year': 'paid 400',
    'the new year': 'paid 300',
  },
);
story(
  'A coat on the 29th of February; a year later a dress on the 28th',
  () => {
    goTo('2028-02-29');
    sell({ goods: coat });
    // The February of a year ago has to include its 29th, a day that this one doesn't have.
    goTo('2029-02-28');
    sell({ goods: dress });
  },
  { 'the new year': 'paid 400', 'the next February': 'paid 200, a year ago 400' },
);
story(
  'A coat on Christmas Eve; two in the same week of the next year',
  () => {
    goTo('2027-12-24');
    sell({ goods: coat });
    // This Friday comes exactly 52 weeks after the 24th of December 2027, so the weeks match
    // although the dates don't.
    goTo('2028-12-22');
    sell({ goods: { coat: 2 } });
  },
  {
    'the old year': 'paid 400',
    'the new year': 'paid 800',
    'the next December': 'paid 800, a year ago 400',
    'the next Christmas': 'paid 800, a year ago 400',
  },
);
story(
  '1,000 are recharged on Eve; a coat is paid from it on New Year',
  () => {
    goTo(EVE);
    recharge({ cash: 1000 });
    goTo(NEW_YEAR);
    // The money came in with the recharge, so now nothing is taken, and the sale doesn't count as
    // performance a second time.
    sell({ goods: coat, pay: { own: 400 } });
  },
  { 'the old year': 'taken 1000', 'the new year': 'goods 400, performance 0' },
);
story(
  'On New Year 300 are paid for December’s rent, and the bank gives 10',
  () => {
    goTo(NEW_YEAR);
    note('expense', { cash: 300 });
    note('income', { card: 10 });
  },
  { 'the new year': 'expenses 300, income 10, left -290' },
);

// --- Averages -------------------------------------------------------------------------------------

story(
  'Anna buys a coat, Ben two shirts from Tom',
  () => {
    onEve();
    // Three pieces in two sales: 600 / 2 = 300 on average, and 1.5 pieces each.
    sell({ goods: { shirt: 2 }, to: 'Ben', who: 'Tom' });
  },
  {
    'the old year':
      'paid 600, average sale 300, pieces per sale 1.5, average of Anna 400, average of Mei 400, average of Ben 200, average of Tom 200',
  },
);
story(
  'Anna buys a coat, and changes it for another size',
  () => {
    onEve();
    // An even exchange brings nothing and mustn't count as another sale, or the average would fall
    // to 200.
    sell({ goods: { coat: -1, 'coat L': 1 } });
  },
  {
    'the old year':
      'paid 400, average sale 400, pieces per sale 1, average of Anna 400, average of Mei 400',
  },
);
story(
  'On New Year Anna changes the coat of Eve for another size; Ben buys a shirt',
  () => {
    onEve();
    goTo(NEW_YEAR);
    // The exchange doesn't make Anna a buyer of the new year; only Ben's shirt counts.
    sell({ goods: { coat: -1, 'coat L': 1 } });
    sell({ goods: shirt, to: 'Ben' });
  },
  { 'the old year': 'paid 400', 'the new year': 'paid 100, buyers 1, average sale 100' },
);
story(
  'Cleo bought on Eve; on New Year she and Anna buy a shirt each, Anna another one next day',
  () => {
    onEve({ goods: coat, to: 'Cleo' });
    goTo(NEW_YEAR);
    sell({ goods: shirt, to: 'Cleo' });
    sell({ goods: shirt });
    goTo('2028-01-02');
    // Anna's second shirt makes her neither a third buyer nor one who came back: only Cleo had
    // bought before January.
    sell({ goods: shirt });
  },
  {
    'the old year': 'paid 400',
    'the new year': 'paid 300',
    January: 'paid 300, buyers 2, buyers who came back 1',
  },
);
story(
  'Anna brings back the coat of Eve; Ben buys a shirt',
  () => {
    const sale = onEve();
    goTo(NEW_YEAR);
    bringBack(sale);
    sell({ goods: shirt, to: 'Ben' });
  },
  { 'the old year': 'paid 400', 'the new year': 'paid -300, buyers 1, Anna -400, Ben 100' },
);

// --- Rankings -------------------------------------------------------------------------------------

story(
  'A coat at 11, a dress by Tom for Ben at 17',
  () => {
    goTo(EVE, '11:00');
    // One sale has to show up under its goods, brand, season, supplier, customer, seller and hour.
    // The hours are why the day itself is named: longer periods don't have them.
    sell({ goods: coat });
    goTo(EVE, '17:00');
    sell({ goods: dress, who: 'Tom', to: 'Ben' });
  },
  {
    Eve: 'paid 600, coat 400, Nord 400, winter 400, Lee 400, Anna 400, Mei 400, 11:00 400, dress 200, Sol 200, summer 200, Kim 200, Ben 200, Tom 200, 17:00 200',
    'the old year': 'paid 600',
  },
);
story('A coat goes for 150', () => onEve({ goods: coat, price: 150 }), {
  'the old year': 'paid 150, profit -50, left -50, margin -33.33',
});
story(
  'A coat and a belt, 5 wiped off; the belt comes back on New Year',
  () => {
    // Of 450 there remain 445, less 225 of cost. The belt bears its share of the 5: 50 × 445 / 450
    // = 49.44 go back, and with its cost of 25 the profit falls by 24.44.
    const sale = onEve({ goods: { coat: 1, belt: 1 }, wipedOff: 5 });
    goTo(NEW_YEAR);
    bringBack(sale, { goods: { belt: 1 } });
  },
  {
    'the old year': 'paid 445, profit 220, left 220',
    'the new year': 'paid -49.44, profit -24.44, left -24.44',
  },
);
story(
  'Mei and Tom sell a coat together; it comes back on New Year',
  () => {
    const sale = onEve({ goods: coat, sellers: ['Mei', 'Tom'] });
    goTo(NEW_YEAR);
    bringBack(sale);
  },
  {
    'the old year': 'paid 400, Mei 200, Tom 200',
    'the new year': 'paid -400, Mei -200, Tom -200',
  },
);
story(
  'On New Year it turns out that Tom sold the coat of Eve',
  () => {
    const sale = onEve();
    goTo(NEW_YEAR);
    // The bill stays on Eve, so the 400 move from Mei to Tom within the old year, and the new year
    // shows nothing.
    correct(sale, { form: { main: { ownerIds: String(SELLERS.Tom) } } });
  },
  { 'the old year': 'paid 400, Tom 400, Mei 0' },
);

// --- Two shops, and who sees what -----------------------------------------------------------------

story(
  'Anna buys a coat here and a dress there',
  () => {
    onEve();
    sellThere(dress, { to: 'Anna' });
  },
  { 'the old year': 'paid 600, here 400, there 200, bills 2, buyers 1' },
);
story(
  'A coat of here comes back there on New Year',
  () => {
    onEve();
    goTo(NEW_YEAR);
    // The return counts against the shop that takes the coat back, not the one that sold it.
    sellThere({ coat: -1 }, { to: 'Anna' });
  },
  { 'the old year': 'paid 400', 'the new year': 'paid -400, here 0, there -400' },
);

/**
 * For reading and changing records directly, without a log-in or a page.
 */
const owner = { id: '', unitId: 1, shopId: HERE, userId: 101, isBoss: true, origin: '' };

/** Tom runs this shop, and no other one, within some limits. */
function trustTom(limits: Record<string, string> = {}) {
  // Changes the manager role itself, so the limits hold for everybody who has it. Only the right
  // to see several shops is taken out; the others stay as they are.
  const [{ id, code, funcs }] = records('role', { code: 'manager' }, owner);
  const own = funcs.filter((right: Form) => right.id !== Features.other.checkMultiShopBill);
  update('role', id, { funcs: own }, owner);
  update('hr_staff', SELLERS.Tom, { roleIds: String(id), roleCodes: code }, owner);
  for (const [limit, value] of Object.entries(limits)) saveParam('role', id, limit, value, owner);
}
const DECEMBER = ['2027-12-01', EVE] as const;

story(
  'Tom sees only his own: he sells a dress, Mei a coat',
  () => {
    onEve();
    sell({ goods: dress, who: 'Tom' });
    trustTom({ [RoleParamKeys.ONLY_SHOW_OWN_SALES]: '1' });
    // readDays compares the pages for Tom, too, so Mei's 400 have to be missing from each of them,
    // not only from the summary.
    expect(readDays(EVE, EVE, 'Tom')).toMatchObject({ sales: 200, performance: 200 });
    expect(readDays(...DECEMBER, 'Tom')).toMatchObject({ sales: 200, performance: 200 });
  },
  { 'the old year': 'paid 600' },
);
story(
  'Tom may look back 3 days; a coat was sold on the 20th, a dress by him on Eve',
  () => {
    goTo('2027-12-20');
    sell({ goods: coat });
    onEve({ goods: dress, who: 'Tom' });
    // Counted from Eve, where the clock still stands, the 20th is too far back, so its 400 must
    // not show even when all of December is asked for.
    trustTom({ [RoleParamKeys.search_prodate_his]: '3' });
    expect(readDays(...DECEMBER, 'Tom')).toMatchObject({ sales: 200, taken: 200 });
  },
  { 'the old year': 'paid 600' },
);
story(
  'Tom runs this shop alone, and asks for all shops',
  () => {
    onEve();
    sellThere(dress);
    trustTom();
    // The pages are asked for all shops, yet have to answer with this one's 400 and leave out the
    // 200 from there.
    expect(readDays(...DECEMBER, 'Tom')).toMatchObject({ sales: 400, taken: 400 });
  },
  { 'the old year': 'paid 600' },
);

// --- Stock, on New Year ---------------------------------------------------------------------------

const deadStock = (shopIds = -1): string[] =>
  ask('vx-rofa-fetchStatUnsalableDataV2', { shopIds, pageSize: 0 }).rows.map(
    ({ name }: Form) => name,
  );

story(
  'A dress was last sold on the 1st of December, a coat on the 2nd',
  () => {
    goTo('2027-12-01');
    sell({ goods: dress });
    goTo('2027-12-02');
    sell({ goods: coat });
    goTo(NEW_YEAR);
    // The border lies between 30 and 31 days: on New Year the dress has gone unsold for 31, the
    // coat for 30.
    expect(deadStock()).toContain('dress');
    expect(deadStock()).not.toContain('coat');
  },
  { 'the old year': 'paid 600' },
);
story(
  'All coats were sold in October; 10 new ones came two days ago',
  () => {
    goTo('2027-10-20');
    sell({ goods: allCoats });
    goTo('2027-12-30');
    buy({ goods: { coat: 10 }, price: 200 });
    goTo(NEW_YEAR);
    // Without the purchase, coats would have lain for more than two months; what has just come in
    // has to take them off the list.
    expect(deadStock()).not.toContain('coat');
  },
  { 'the old year': 'paid 8000' },
);
story(
  'Dresses that nobody has bought went to the other shop two days ago: there they are new, for the owner they aren’t',
  () => {
    goTo('2027-12-30');
    // Sending alone isn't enough: the other shop has to take the dresses in.
    receive(sendOver({ dress: 5 }));
    goTo(NEW_YEAR);
    expect(deadStock(THERE)).not.toContain('dress');
    expect(deadStock()).toContain('dress');
  },
  {},
);
story(
  'In 30 days 10 of 20 coats were sold, 4 of them in the last 7',
  () => {
    goTo('2027-12-10');
    sell({ goods: { coat: 6 } });
    onEve({ goods: { 'coat L': 4 } });
    goTo(NEW_YEAR);
    const [best] = ask('vx-rofa-fetchSmartTagGoods', { tagName: 'hot' }).rows;
    const sold = { name: 'coat', day7salesNum: 4, day30salesNum: 10 };
    // 10 of 20 sold is a rate of 0.5. At 10 in 30 days, the 10 that are left last another 30. The
    // 6 of the 10th are too old for the 7 days.
    expect(best).toMatchObject({ ...sold, turnoverDays: 30, sellThroughRate: 0.5 });
  },
  { 'the old year': 'paid 4000' },
);
// A cost that was typed wrong has to stay correctable: stock counts at today's, and the diary says so.
story.fails(
  'A coat costs the shop 300 from New Year on: the stock of Eve keeps its worth',
  () => {
    goTo(NEW_YEAR);
    changeCard('coat', { purPrice: 300 });
  },
  { 'the old year': 'worth 0' },
);
story(
  'The last 20 coats go on Eve; 10 come on New Year',
  () => {
    onEve({ goods: allCoats });
    goTo(NEW_YEAR);
    // The old year ends with 100 - 20 = 80 pieces; the 10 that come later may only count in the
    // new one.
    buy({ goods: { coat: 10 }, price: 200 });
  },
  { 'the old year': 'paid 8000, pieces left 80', 'the new year': 'pieces left 90' },
);

// --- Other pages ----------------------------------------------------------------------------------

story(
  'A coat on Eve, 30 for the cleaner; a dress on New Year',
  () => {
    const drawer = (day: string) => {
      const days = { proDateGte: day, proDateLte: day };
      return ask('vx-fin-acct-flow-list-report', { accId: shop.accounts.drawer, ...days }).sum;
    };
    goTo(EVE);
    // Read before the sale, so that the check doesn't depend on what the drawer held already.
    const before = drawer(EVE).closing;
    sell({ goods: coat });
    note('expense', { cash: 30 });
    goTo(NEW_YEAR);
    sell({ goods: dress });
    // The coat's 400 less 30 for the cleaner make 370. The next day has to open with just that,
    // without the dress that was sold on it.
    expect([drawer(EVE).closing, drawer(NEW_YEAR).opening]).toEqual([before + 370, before + 370]);
  },
  { 'the old year': 'paid 400, expenses 30, left 170', 'the new year': 'paid 200' },
);
story(
  'Of a coat 100 are paid on Eve, 200 on New Year',
  () => {
    onEve({ goods: coat, pay: { cash: 100 } });
    goTo(NEW_YEAR);
    collect({ cash: 200 });
    const january = { proDateGte: NEW_YEAR, proDateLte: '2028-01-31' };
    // A debt is negative here: 100 - 400 = -300 at the start of January, and -100 after the 200.
    expect(
      ask('vx-mdm-searchCustomerBalanceNoteList', { compId: shop.customers.Anna, ...january }),
    ).toMatchObject({ beginMoney: -300, endMoney: -100 });
  },
  { 'the old year': 'goods 400, taken 100', 'the new year': 'taken 200' },
);
story(
  'A coat in the afternoon of Eve, a dress at half past ten: the evening’s report says 600',
  () => {
    goTo(EVE, '16:00');
    sell({ goods: coat });
    goTo(EVE, '22:30');
    sell({ goods: dress });
    goTo(NEW_YEAR);
    // The answer isn't used; the call only gives the server a request on the new day before the
    // messages are read.
    ask('vx-mdm-getSmsBalance');
    const told = records('message', { tagOne: 'salesDaily', proDate: EVE, userId: 101 }, owner);
    // Exactly one message is expected, and its 600 include the dress sold late in the evening.
    expect(told.map(({ content }) => content)).toEqual([expect.stringContaining('600元')]);
  },
  { 'the old year': 'paid 600' },
);
story(
  'A coat here and a dress there, and more of both at half past ten: each shop’s report is its own',
  () => {
    goTo(EVE, '16:00');
    sell({ goods: coat });
    sellThere(dress);
    goTo(EVE, '22:30');
    sell({ goods: coat });
    sellThere(dress);
    goTo(NEW_YEAR);
    ask('vx-mdm-getSmsBalance');
    const told = records('message', { tagOne: 'salesDaily', proDate: EVE, userId: 101 }, owner);
    const names = [HERE, THERE].map((id) => get('shop', id, owner).name);
    // The order counts, this shop first. Each has two sales of its own: two coats make 800 here,
    // two dresses 400 there.
    expect(told.map(({ content }) => content)).toEqual([
      `${names[0]}：销售800元，2件，共2单`,
      `${names[1]}：销售400元，2件，共2单`,
    ]);
  },
  { 'the old year': 'paid 1200, here 800, there 400, bills 4' },
);
