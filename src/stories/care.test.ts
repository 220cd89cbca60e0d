/*
 * Tells the dealings of a shop with its customers as short stories: how they are found, grouped,
 * greeted, rewarded, merged with the customer behind a phone, and how points and Plus run out. A
 * story has a title, a function that does the deeds, and a text naming the figures that should
 * have moved since the opening; an empty text means that none did. openCare prepares the shop,
 * careFigures reads the figures afterwards, and words shortens the expected text. Deeds must
 * follow the calendar, since goOnTo can't turn the clock back.
 */
import { expect } from 'vitest';
import type { Form } from '../../server/core/people/session';
import { changeSmsBalance, smsBalance } from '../../server/core/people/smsBalance';
import { records } from '../../server/core/records/record';
import { saveSmsConfig } from '../../server/customer/crowdMessages';
import { act, bringBack, collect, recharge, sell } from '../../server/stories/deeds';
import { planShop, shop } from '../../server/stories/openStory';
import { as, ask, HERE, SELLERS, THERE } from '../../server/stories/people';
import { buy, paySupplier } from '../../server/stories/stockDeeds';
import { storiesIn, type Words } from '../../server/stories/story';
import { setUsualRules } from '../../server/stories/usualRules';
import { enterTestShop } from '../bill/testShop';
import { stores } from '../core/stores';
import { setupLogger } from '../core/usage/AppLogger';
import { CustomerSelectionStore } from '../customer/picker/CustomerSelectionStore';
import { ScoreStore } from '../customer/points/ScoreStore';
import { DbSyncCore } from '../db/DbSyncCore';
import { connectTestServer } from '../net/testServer';
import { ShopManageStore } from '../staff/shops/ShopManageStore';
import {
  ANNAS,
  ANOTHER,
  add,
  bringBackCustomer,
  buyPass,
  buyPlus,
  careFigures,
  comeWithPass,
  couponsOf,
  fileOf,
  giveForBirthdays,
  goOnTo,
  greet,
  groupsOf,
  keepCustomersApart,
  listed,
  namePhone,
  newCoupon,
  note,
  owner,
  stop,
  takeCardOnPhone,
  takeOver,
} from './careDeeds';
import { cardOnPhone } from './phone';

/**
 * "paid 400" stands for drawer 400, sales 400, profit 200, points 400, level 0 and spent 400. A
 * figure written behind it wins, as in "paid 90, profit 40". A sale on credit takes goods alone,
 * because nothing reaches the drawer.
 */
const words: Words = {
  paid: (money) => `drawer ${money}, goods ${money}`,
  // Profit is half, as the goods of these stories cost the shop half their price. The level turns
  // to 1 at 1,000, the same bound that openCare gives Silver, so both must change together.
  goods: (money) =>
    `sales ${money}, profit ${money / 2}, points ${money}, level ${money < 1000 ? 0 : 1}, spent ${money}`,
};

/** Silver from 1,000 points; Anna has a number, which nobody else has. */
function openCare() {
  // The levels that exist lend their ids by position, so that saving changes them; where there is
  // none, the id stays undefined.
  const known = ask('vx-mdm-cust-rule-get').rows;
  const list = ['普通', 'Silver'].map((custRankName, at) => {
    return { id: known[at]?.id, custRankName, scoreValueClause: [0, 1000][at], discount: 1 };
  });
  ask('vx-mdm-cust-rule-save', { list });
  // One point for 1 paid, which is why words sets points equal to the money. By the next rule 100
  // points are worth 1, so 200 points take 2 off a price.
  ask('vx-score-rule-scoreRule-saveRuleFromMeta', { domainKind: 21, money: 1, score: 1 });
  ask('vx-score-rule-scoreRule-saveRuleFromMeta', { domainKind: 22, money: 1, score: 100 });
  saveSmsConfig({ sign: 'Quillo' }, owner);
  // Messages are paid from this balance, and a sending that it can't cover throws.
  changeSmsBalance(100, '', owner);
  note('Anna', { mobile: ANNAS });
}

/**
 * Months count from 0 here, so the shop opens on 1 October 2026 at 10 o'clock. Dates in the
 * stories, and the start that careFigures reads from, depend on that day. Figures that match
 * ignored, such as the stock, need not be named in an expected text.
 */
const story = storiesIn(planShop({ from: new Date(2026, 9, 1, 10), prepare: openCare }), {
  words,
  read: careFigures,
  ignored: /^(stock of|worth|cost of|taken|left|performance|unpaid|purchases)/,
});
type Tell = typeof story;
/**
 * Puts her name before the title, so that the titles below read on from "Anna".
 */
const anna = (...[name, ...rest]: Parameters<Tell>) => story(`Anna ${name}`, ...rest);
anna.fails = (...[name, ...rest]: Parameters<Tell>) => story.fails(`Anna ${name}`, ...rest);

const coat = { coat: 1 };
const shirt = { shirt: 1 };
const belt = { belt: 1 };

/** Whom a till finds that has just been switched on. */
async function atTill(...searches: string[]) {
  setupLogger();
  connectTestServer();
  await enterTestShop('13800000001');
  stores.shopManageStore = new ShopManageStore();
  const found: string[][] = [];
  for (const search of searches) {
    // A new store for each search, so that no filter or result of the search before is carried
    // over.
    const list = new CustomerSelectionStore('customer');
    await list.setFilterText(search);
    found.push(list.dataSource.map(({ name }) => name));
  }
  // By now the names are in plain arrays, so clearing the till's data leaves the answer whole, and
  // the next till that is switched on starts without it.
  await DbSyncCore.clearData();
  return found;
}

/** 20 for a name, and 5 % of what is paid, after so many days. */
const rewardFriends = (delayDays = 0) => {
  // A coat of 400 brings 20 for the name and 5 % of 400, which is 20, so 40 in all. The reward for
  // recharging is sent switched off and without a delay, so recharges in these stories earn nobody
  // a share.
  const rewards = ['referral', 'consume', 'recharge'].map((key) => {
    const giftMoney = key === 'referral' ? 20 : 5;
    const isOn = key !== 'recharge';
    return { key, flag: isOn, giftMoneyFlag: true, giftMoney, delayDays: isOn ? delayDays : 0 };
  });
  ask('vx-rofa-referral-rewardConfig-save', { roundMode: '-1', rewards });
};

// --- Is found -------------------------------------------------------------------------------------

anna(
  'Berg is found by any part of her name, her last digits and a number with gaps',
  async () => {
    // Her key in shop.customers stays "Anna"; the new userName goes over the one that note sends
    // by itself. The list on the server and the search at the till are asked the same four things
    // and must agree.
    note('Anna', { userName: 'Anna Berg' });
    const searches = ['berg', 'ANNA B', ANNAS.slice(-4), '137 1111 2222'];
    const found = searches.map(() => ['Anna Berg']);
    expect(searches.map((searchToken) => listed({ searchToken }))).toEqual(found);
    expect(await atTill(...searches)).toEqual(found);
  },
  '',
);
anna(
  'had a wrong number, and is found by the right one alone',
  async () => {
    note('Anna', { mobile: ANOTHER });
    // The old number finds nobody and the new one finds her, in the order of the searches.
    const found = [[], ['Anna']];
    expect([ANNAS, ANOTHER].map((searchToken) => listed({ searchToken }))).toEqual(found);
    expect(await atTill(ANNAS, ANOTHER)).toEqual(found);
  },
  '',
);
anna(
  'has 300 and 400 points, is stopped, and comes back after a month',
  () => {
    // The coat is paid in cash and not from the 300, so the drawer gets 700 and the balance stays.
    // Both the balance and the 400 points have to outlast the month in which she is stopped.
    recharge({ cash: 300 });
    sell({ goods: coat });
    stop('Anna');
    goOnTo('2026-11-01');
    bringBackCustomer('Anna');
  },
  'paid 400, drawer 700, balance 300',
);
anna(
  'is stopped, and her number is typed for somebody new: the till says so, and brings her back',
  () => {
    stop('Anna');
    const typed = { checkType: 2, checkToken: ANNAS };
    // The check finds stopped customers too: it returns her id, with a message that names her,
    // although the list doesn't show her. The till needs that id to bring her back instead of
    // entering her twice.
    const told = ask('vx-mdm-userCust-checkUq', typed);
    expect(told).toMatchObject({ flag: 1, allowJoin: 1, custId: shop.customers.Anna });
    expect(told.msg).toMatch(/Anna.*停用/);
    // Entering her anyway is refused, with her name in the error, so a number can't come to belong
    // to two customers this way.
    expect(() => add('Anna again', { mobile: ANNAS })).toThrow('Anna');
    expect(listed()).toEqual(['Ben', 'Cleo']);
    ask('vx-mdm-syncCustToCurrShop', { id: told.custId });
    expect(listed()).toEqual(['Anna', 'Ben', 'Cleo']);
  },
  '',
);

// --- Groups and messages --------------------------------------------------------------------------

anna(
  'and Ben get the label Linen; Ben loses it, and it is renamed Flax',
  () => {
    const { Anna, Ben } = shop.customers;
    const labelId = ask('vx-amkt-saveCustomerLabel', { labelName: 'Linen' }).val;
    ask('vx-amkt-editLabelCustomers', { labelId, addCustIds: `${Anna},${Ben}` });
    // Takes Ben off without touching Anna, so adding and removing work on the ids given and don't
    // replace the whole list.
    ask('vx-amkt-editLabelCustomers', { labelId, rmCustIds: `${Ben}` });
    // Saving with the id renames the label; members and customer files point to the label, so
    // Anna's file shows the new name at once.
    ask('vx-amkt-saveCustomerLabel', { id: labelId, labelName: 'Flax' });
    expect(listed({ customerLabel: labelId })).toEqual(['Anna']);
    expect(fileOf('Anna').labels).toMatchObject([{ labelName: 'Flax' }]);
  },
  '',
);
anna(
  'buys a coat and a shirt, and the shirt comes back: she was in the group of those who spent 500',
  () => {
    const criteria = [{ code: 'totalMoney', var: { min: 500, max: '' } }];
    const { val: id } = ask('vx-mdm-saveCustomerOperationsRule', { name: '500', criteria });
    // A function, because the group has to be counted again after each sale. Coat and shirt make
    // 400 + 100 = 500, which just reaches min; the return leaves 400, and she drops out.
    const size = () => ask('vx-mdm-fetchCustomerOperationsRuleList').rows[0];
    sell({ goods: { coat: 1, shirt: 1 } });
    expect(size()).toMatchObject({ id, custNum: 1 });
    sell({ goods: { shirt: -1 } });
    expect(size()).toMatchObject({ id, custNum: 0 });
  },
  'paid 400',
);

/** A coupon and a message for all who never bought. */
function writeToNewOnes() {
  // Takes the first template there is. The coupon is made anew at each call, and one goes to each
  // customer of the group.
  const [{ id: templateId }] = ask('vx-mdm-getSmsTenantTemplateList').rows;
  const rows = [{ couponId: newCoupon(), num: 1 }];
  const form = { rows, customerTypeCode: 'potential', templateId };
  return act('the owner', 'vx-mdm-sendCouponsFromCustOperation', form);
}

anna(
  'gets a coupon and a message, as all who never bought; the others have no number',
  () => {
    writeToNewOnes();
    // The text of the last message begins with the sign that openCare saved. Three coupons go out
    // but one message, as Anna alone has a number.
    expect(records('smsSent', {}, owner).at(-1)?.content).toMatch(/^【Quillo】/);
  },
  'coupons 1, coupons of Ben 1, coupons of Cleo 1, messages 1',
);
anna(
  'and Ben are to get both, and one message is left: nobody gets a coupon',
  () => {
    note('Ben', { mobile: ANOTHER });
    // Adds the difference to 1, so a balance of 100 is changed by -99. With Ben's number there are
    // two messages to send and one to spend.
    changeSmsBalance(1 - smsBalance(owner), '', owner);
    // Passed uncalled, so that expect can catch the error. The empty text below shows the other
    // half: the refusal comes before any coupon is given, or leaves none behind.
    expect(writeToNewOnes).toThrow();
  },
  '',
);

// --- Birthdays ------------------------------------------------------------------------------------

anna(
  'was born on 2 January: she is on the list on 28 December, and greeted once',
  () => {
    greet();
    note('Anna', { birthday: '1990-01-02' });
    goOnTo('2026-12-28');
    const { rows } = ask('vx-mdm-customerListByBirth');
    // On 28 December the next birthday already lies in the new year, so the list has to look
    // beyond 31 December.
    expect(rows).toMatchObject([{ userName: 'Anna', nextBirthday: '2027-01-02' }]);
    goOnTo('2027-01-01');
    expect(records('smsSent', {}, owner)).toHaveLength(0);
    // Two days past the birthday, so that a greeting repeated on the following mornings would show
    // as messages 2 or 3.
    goOnTo('2027-01-04');
  },
  'messages 1',
);
anna(
  'was born on 29 February, and is greeted on the 28th',
  () => {
    greet();
    note('Anna', { birthday: '1992-02-29' });
    // 2027 has no 29 February. Nothing may be sent on the 27th, one message on the 28th, and no
    // second one by 2 March.
    goOnTo('2027-02-27');
    expect(records('smsSent', {}, owner)).toHaveLength(0);
    goOnTo('2027-02-28');
    expect(records('smsSent', {}, owner)).toHaveLength(1);
    goOnTo('2027-03-02');
  },
  'messages 1',
);
anna(
  'is stopped before her birthday: no greeting, no coupon',
  () => {
    greet();
    giveForBirthdays();
    // The birthday lies between the opening on 1 October and the 21st, so greeting and coupon
    // would both fall due if she weren't stopped.
    note('Anna', { birthday: '1990-10-20' });
    stop('Anna');
    goOnTo('2026-10-21');
  },
  '',
);
anna(
  'was born on 3 January: a coupon from 29 December to the end of January, and next year again',
  () => {
    giveForBirthdays();
    note('Anna', { birthday: '1990-01-03' });
    // Five days before 3 January is 29 December. The coupon is there from that day through 31
    // January, gone on 1 February, and not yet back on 28 December 2027. The days must ascend,
    // since going to each of them moves the clock.
    const on = ['2026-12-28', '2026-12-29', '2027-01-31', '2027-02-01', '2027-12-28'];
    const had = on.map((day) => {
      goOnTo(day);
      return couponsOf('Anna');
    });
    expect(had).toEqual([0, 1, 1, 0, 0]);
    // Passes 29 December 2027, when the coupon for the next birthday comes; that is the one in the
    // expected text.
    goOnTo('2028-01-01');
  },
  'coupons 1',
);
anna(
  'was born on 5 March, not on 5 January, which is corrected on 10 January: a coupon in March',
  () => {
    giveForBirthdays();
    note('Anna', { birthday: '1990-01-05' });
    goOnTo('2027-01-10');
    expect(couponsOf('Anna')).toBe(1);
    // The coupon for 5 January came on 31 December and is unspent, so correcting the date takes it
    // back at once. The one for 5 March follows on 28 February.
    note('Anna', { birthday: '1990-03-05' });
    expect(couponsOf('Anna')).toBe(0);
    goOnTo('2027-03-01');
  },
  'coupons 1',
);
anna(
  'has spent the one of the wrong day: that was hers',
  () => {
    giveForBirthdays();
    note('Anna', { birthday: '1990-01-05' });
    goOnTo('2027-01-10');
    // The coupon takes 10 off the shirt of 100, and its cost of 50 stays: 90 paid, 40 profit.
    sell({ goods: shirt, coupon: true });
    note('Anna', { birthday: '1990-03-05' });
    // No coupon is expected here, though the one for 5 March would have been due on 28 February:
    // the one already spent counts as this birthday's.
    goOnTo('2027-03-01');
  },
  'paid 90, profit 40',
);

// --- Calls and visits -----------------------------------------------------------------------------

const call = (name: string) =>
  act('Mei', 'vx-mdm-saveFollowUp', {
    custId: shop.customers[name],
    type: 1,
    staffId: SELLERS.Mei,
    content: 'Called',
  });

anna(
  'was called on 1 October, Ben on 10 November: on 30 December she waits for a call, he doesn’t',
  () => {
    call('Anna');
    goOnTo('2026-11-10');
    call('Ben');
    goOnTo('2026-12-30');
    // From 1 October to 30 December are 90 days, so Anna is just in. Ben's call is 50 days old.
    // Cleo, who was never called, counts as waiting, too.
    expect(listed({ nonFollowUpDays: 90 })).toEqual(['Anna', 'Cleo']);
  },
  '',
);
anna(
  'bought on 1 October: quiet on 30 December, lost on the 31st, and no more once she buys',
  () => {
    sell({ goods: shirt });
    // 90 days after the purchase she is still inactive; one day more makes her churn. A new
    // purchase puts her straight back among the active.
    goOnTo('2026-12-30');
    expect(groupsOf('Anna')).toEqual(['inactive']);
    goOnTo('2026-12-31');
    expect(groupsOf('Anna')).toEqual(['churn']);
    sell({ goods: shirt });
    expect(groupsOf('Anna')).toEqual(['active']);
  },
  'paid 200',
);
anna(
  'is lost, and comes with her pass',
  () => {
    sell({ goods: shirt });
    const { id } = buyPass();
    goOnTo('2027-01-10');
    // A visit counts as a purchase for the groups. One of three hems for 100 is 33.33, all of it
    // profit, so sales are 133.33 and profit is 50 + 33.33. The drawer already had the 100 for the
    // pass, and points stay at 100, as the pass earns none.
    comeWithPass(id);
    expect(groupsOf('Anna')).toEqual(['active']);
  },
  'paid 100, drawer 200, visits 2, sales 133.33, spent 133.33, profit 83.33',
);

// --- Somebody else looks after her ----------------------------------------------------------------

anna(
  'and Ben are Mei’s; all of Mei’s go to Tom, and what she sold stays hers',
  () => {
    for (const name of ['Anna', 'Ben']) note(name, { staffIds: `${SELLERS.Mei}` });
    sell({ goods: coat });
    // The customers are chosen by whose they are now, and props says whose they become, so no ids
    // are listed.
    const queryParam = { staffIds: `${SELLERS.Mei}`, flag: 1 };
    const props = { staffIds: `${SELLERS.Tom}` };
    act('the owner', 'vx-mdm-batchUpdateCustProp', { queryParam, props });
    const looked = Object.values(SELLERS).map((staffIds) => listed({ staffIds }));
    expect(looked).toEqual([[], ['Anna', 'Ben']]);
    const days = { proDateGte: '2026-10-01', proDateLte: '2026-10-01', pageSize: 0 };
    // The sale keeps the seller it was made with: the 400 of 1 October stay with Mei although Anna
    // is now Tom's.
    const { rows } = ask('vx-rofa-fetchStatisticsStaffPerformanceData', days);
    expect(rows.filter(({ performance }: Form) => performance)).toMatchObject([
      { id: SELLERS.Mei, performance: 400 },
    ]);
  },
  'paid 400',
);
anna(
  'and Cleo are Tom’s, and he leaves: both are nobody’s',
  () => {
    for (const name of ['Anna', 'Cleo']) note(name, { staffIds: `${SELLERS.Tom}` });
    // The staff record is read first because the save sends its current ver along.
    const [{ ver }] = records('hr_staff', { id: SELLERS.Tom }, owner);
    act('the owner', 'vx-mdm-saveStaff', { id: SELLERS.Tom, ver, flag: 0 });
    // Asking for 0 lists those whom nobody looks after. Ben is among them because he never had
    // anyone.
    expect(listed({ staffIds: 0 })).toEqual(['Anna', 'Ben', 'Cleo']);
  },
  '',
);
anna(
  'owes 400; each shop has its own customers, and the other one takes her over: she owes it there, too',
  () => {
    sell({ goods: coat, pay: {} });
    keepCustomersApart();
    // The same question before and after takeOver: the other shop sees nobody until it takes her
    // over.
    expect(listed({}, THERE)).toEqual([]);
    takeOver('Anna');
    const { rows } = as('the owner', THERE).ask('vx-mdm-user-cust-list', { flag: 1 });
    // One account serves both shops, so the debt of 400 appears there without a second booking.
    expect(rows).toMatchObject([{ userName: 'Anna', balance: -400 }]);
  },
  'goods 400, balance -400',
);
// She is entered here and taken over there in both runs; what changes is the shop that stops her.
// The first word does nothing but choose the wording of the title.
for (const [entered, stopping, other] of [
  ['here', THERE, HERE],
  ['there', HERE, THERE],
] as const)
  anna(
    `has 300 in both shops, and the one that has${entered === 'here' ? 'n’t' : ''} entered her stops her: she stays in the other one`,
    async () => {
      greet();
      giveForBirthdays();
      recharge({ cash: 300 });
      keepCustomersApart();
      takeOver('Anna');
      stop('Anna', stopping);
      // The birthday is noted in the shop that still has her. Coupon on 3 October and greeting on
      // the 8th must both come, and once each, although greetings are on in two shops.
      note('Anna', { birthday: '1990-10-08' }, other);
      goOnTo('2026-10-09');
      // For each shop the customers in use and the stopped ones; flag 0 goes over the flag 1 that
      // listed sends by itself.
      const shown = [stopping, other].map((at) => [listed({}, at), listed({ flag: 0 }, at)]);
      expect(shown.map(([inUse]) => inUse.includes('Anna'))).toEqual([false, true]);
      expect(shown.map(([, stopped]) => stopped)).toEqual([['Anna'], []]);
      // The till stands in the shop here, so it finds her just in the run where the other shop has
      // stopped her.
      expect(await atTill('Anna')).toEqual([other === HERE ? ['Anna'] : []]);
      bringBackCustomer('Anna', stopping);
      expect(listed({}, stopping)).toContain('Anna');
    },
    'drawer 300, balance 300, messages 1, coupons 1',
  );

// --- Two that are one -----------------------------------------------------------------------------

const leaveNoNumber = () => note('Anna', { mobile: '' });

anna(
  'bought a coat without leaving a number, takes the card on her phone, and her number is noted',
  () => {
    leaveNoNumber();
    sell({ goods: coat });
    // Anna has no number yet, so the card belongs to a customer of its own, made for this number.
    const card = takeCardOnPhone(ANNAS);
    // Noting the number joins the two. The card taken before shows her 400 points, and the
    // expected text has no additional customer.
    note('Anna', { mobile: ANNAS });
    expect(cardOnPhone(card).points).toBe(400);
  },
  'paid 400',
);
anna(
  'does the same, and a coat was sold to "that phone", too',
  () => {
    leaveNoNumber();
    sell({ goods: coat });
    const card = takeCardOnPhone(ANNAS);
    // Has to come before Anna gets the number, as the phone's customer is found by it. The two
    // coats, one on each customer, add up to 800 points once they are joined.
    namePhone();
    sell({ goods: coat, to: 'that phone' });
    note('Anna', { mobile: ANNAS });
    expect(cardOnPhone(card).points).toBe(800);
  },
  'paid 800',
);
anna(
  'had a label, a pass, Plus, a birthday and a call noted on "that phone": all is hers',
  () => {
    leaveNoNumber();
    const card = takeCardOnPhone(ANNAS);
    namePhone();
    const custId = shop.customers['that phone'];
    const labelId = ask('vx-amkt-saveCustomerLabel', { labelName: 'Linen' }).val;
    ask('vx-amkt-editLabelCustomers', { labelId, addCustIds: `${custId}` });
    buyPass('that phone');
    buyPlus('that phone');
    // note sends the key as userName, which would rename this customer to "that phone"; reading
    // the name and passing it on keeps it as it was.
    const [{ userName }] = records('sc_user_cust', { id: custId }, owner);
    const own = { birthday: '1990-01-05', bodyHeight: 168 };
    note('that phone', { userName, ...own });
    call('that phone');
    // The moment of joining: label, birthday, height, Plus, call and visits are looked for in
    // Anna's file from here on. The drawer holds 100 for the pass and 100 for Plus.
    note('Anna', { mobile: ANNAS });
    const { userCust, labels } = fileOf('Anna');
    expect(labels).toMatchObject([{ labelName: 'Linen' }]);
    expect(userCust).toMatchObject({ ...own, svip: { name: 'Plus' } });
    expect(userCust.followUpDate).toMatch(/^2026-10-01/);
    expect(cardOnPhone(card).visits).toBe(3);
  },
  'drawer 200, visits 3',
);
anna(
  'had named Ben on "that phone": he has his part of what she buys, and his 20 only once',
  () => {
    rewardFriends();
    const { Anna, Ben } = shop.customers;
    // Takes away her referrer as well as her number, so that Ben can reach her through the phone's
    // customer alone.
    note('Anna', { referrerId: 0, mobile: '' });
    takeCardOnPhone(ANNAS);
    namePhone();
    const [{ userName }] = records('sc_user_cust', { mobile: ANNAS }, owner);
    note('that phone', { userName, referrerId: Ben });
    note('Cleo', { referrerId: shop.customers['that phone'] });
    note('Anna', { mobile: ANNAS });
    sell({ goods: coat });
    sell({ goods: coat, to: 'Cleo' });
    const { rows } = ask('vx-rofa-referral-listReferrer', { pageSize: 0 });
    const brought = rows.map(({ id, referralsNum }: Form) => [id, referralsNum]);
    // Cleo now counts for Anna, and Anna for Ben, once each. Ben has 20 for the name and 20 from
    // Anna's coat; Anna has 20 for Cleo and 20 from Cleo's coat. A second 20 for the joined
    // customer would make Ben's 60.
    expect(Object.fromEntries(brought)).toEqual({ [Anna]: 1, [Ben]: 1 });
  },
  'paid 400, drawer 800, sales 800, profit 400, gift money 40, gift money of Ben 40, points of Cleo 400, spent of Cleo 400',
);
anna(
  'owes a coat, and has money on "that phone", which pays it: with that comes all that it brings',
  () => {
    setUsualRules();
    leaveNoNumber();
    sell({ goods: coat, pay: {} });
    takeCardOnPhone(ANNAS);
    namePhone();
    collect({ cash: 400, to: 'that phone' });
    // The debt of 400 and the 400 collected meet in one account and leave 0, so no balance is
    // expected. What a paid coat brings, gift money and a coupon, comes with the joining and not
    // before.
    note('Anna', { mobile: ANNAS });
  },
  'paid 400, gift money 40, coupons 1, gift money of Ben 20',
);
anna(
  'took the card in the other shop, which has customers of its own: both shops know her now',
  () => {
    keepCustomersApart();
    leaveNoNumber();
    sell({ goods: coat });
    const card = takeCardOnPhone(ANNAS, THERE);
    // With customers kept apart, the shop here doesn't know the number, so it may be noted; noting
    // it still joins her with the customer of the other shop.
    expect(ask('vx-mdm-userCust-checkUq', { checkType: 2, checkToken: ANNAS }).flag).toBe(0);
    note('Anna', { mobile: ANNAS });
    expect(listed({}, THERE)).toEqual(['Anna']);
    expect(cardOnPhone(card).points).toBe(400);
  },
  'paid 400',
);
anna(
  'had a wrong number, and whose it is takes the card: he sees nothing of hers',
  () => {
    sell({ goods: coat });
    const before = takeCardOnPhone(ANNAS);
    note('Anna', { mobile: ANOTHER });
    // The card taken earlier is bound to the number and not to Anna: once the number is no longer
    // hers, it shows no points, no coupons and not her name.
    expect(cardOnPhone(before)).toMatchObject({
      points: 0,
      coupons: 0,
      page: expect.not.stringContaining('Anna'),
    });
    // Taking the card again enters a customer for the number, hence customers 1, and he too starts
    // with nothing.
    const card = takeCardOnPhone(ANNAS);
    expect(cardOnPhone(card)).toMatchObject({
      points: 0,
      page: expect.not.stringContaining('Anna'),
    });
  },
  'paid 400, customers 1',
);
anna(
  'and Cleo had each other’s number, and both have the card: each sees her own points',
  () => {
    note('Cleo', { mobile: ANOTHER });
    sell({ goods: coat });
    sell({ goods: shirt, to: 'Cleo' });
    for (const mobile of [ANNAS, ANOTHER]) takeCardOnPhone(mobile);
    // Her number is emptied first, so that Cleo can take it without the two holding the same one;
    // then Cleo's old number is free for Anna. Done directly, the first step would meet a number
    // in use.
    note('Anna', { mobile: '' });
    note('Cleo', { mobile: ANNAS });
    note('Anna', { mobile: ANOTHER });
    const cards = [ANNAS, ANOTHER].map((mobile) => cardOnPhone(takeCardOnPhone(mobile)));
    // The cards are read by number after the exchange: ANNAS now opens Cleo's 100 points and
    // ANOTHER Anna's 400.
    expect(cards.map(({ points }) => points)).toEqual([100, 400]);
  },
  'paid 400, drawer 500, sales 500, profit 250, points of Cleo 100, spent of Cleo 100',
);

// --- What is noted --------------------------------------------------------------------------------

anna(
  'is 168 tall and wears 38, then 39; her address is added, and the rest stays',
  () => {
    // Each save sends a few fields. Height and number have to outlast the later ones, and
    // footSizeId ends as 39.
    note('Anna', { bodyHeight: 168, footSizeId: 38 });
    note('Anna', { footSizeId: 39 });
    note('Anna', { address: { detailAddr: 'Mill Lane 3' } });
    expect(fileOf('Anna')).toMatchObject({
      userCust: { bodyHeight: 168, footSizeId: 39, mobile: ANNAS },
      address: { detailAddr: 'Mill Lane 3' },
    });
  },
  '',
);
anna(
  'has a husband and a son, who buy on her name; the son is deleted, and all stays hers',
  () => {
    const custId = shop.customers.Anna;
    // Both are saved in turn, and the ids come back in that order, so the second is the son's.
    const [, son] = ['Max', 'Tim'].map(
      (name) => act('the owner', 'vx-mdm-saveFamilyInfo', { custId, name, relation: name }).val,
    );
    sell({ goods: coat });
    sell({ goods: shirt });
    // Deleting the relative must not touch sales: 400 + 100 stay on Anna's account.
    act('the owner', 'vx-mdm-deleteFamilyInfo', { id: son });
    expect(ask('vx-mdm-getFamilyList', { custId }).rows).toMatchObject([{ name: 'Max' }]);
  },
  'paid 500',
);
story(
  'Lee delivers belts for 250 and buys a coat on credit; paying one leaves the other',
  () => {
    add('Lee');
    // Ten belts at 25 make the 250 that paySupplier pays. Lee has an account as a supplier and one
    // as a customer, and they aren't set off: the first ends at 0, the second stays at -400.
    buy({ goods: { belt: 10 }, price: 25 });
    sell({ goods: coat, pay: {}, to: 'Lee' });
    paySupplier(250);
  },
  'owed to Lee 0, drawer -250, sales 400, profit 200, balance of Lee -400, points of Lee 400, spent of Lee 400, customers 1',
);

// --- Until it ends --------------------------------------------------------------------------------

const plusOn = (day: string) => {
  // Moves the clock before it looks, so a list of days has to be given in ascending order.
  goOnTo(day);
  return Boolean(fileOf('Anna').userCust.svip);
};

anna(
  'buys Plus for a month on 1 December: until the 31st',
  () => {
    goOnTo('2026-12-01');
    buyPlus();
    // A month bought on the 1st includes the last day of December and ends with it.
    expect(['2026-12-31', '2027-01-01'].map(plusOn)).toEqual([true, false]);
  },
  'drawer 100',
);
anna(
  'buys it on 31 December, and again on 15 January: to the end of February',
  () => {
    goOnTo('2026-12-31');
    buyPlus();
    goOnTo('2027-01-15');
    buyPlus();
    // The second month is added to the end of the first. Counted from 15 January, it would be over
    // by the middle of February, and the 27th would be false.
    const days = ['2027-01-31', '2027-02-27', '2027-03-01'];
    expect(days.map(plusOn)).toEqual([true, true, false]);
  },
  'drawer 200',
);
anna(
  'has three hems for 100, which aren’t sold any more, and comes three times',
  () => {
    const { id, offered } = buyPass();
    // Ends the offer and not the pass already bought; they have separate ids, and visits go by the
    // pass.
    ask('vx-rofa-timesCard-stop', { id: offered });
    for (const day of ['2026-10-05', '2026-11-05', '2027-01-05']) {
      goOnTo(day);
      // Three parts of 33.33 would make 99.99, but the sales have to reach the full 100 after the
      // last visit.
      comeWithPass(id);
    }
  },
  'drawer 100, sales 100, profit 100, spent 100',
);

// --- Points end with the year ---------------------------------------------------------------------

/** The day that the page proposes. */
const endPointsYearly = () => {
  // Taken from the store behind the page, so the server is tried with the very day that the page
  // would send.
  const [month, day] = new ScoreStore().clearingDay;
  ask('vx-config-saveSystemParam', {
    ownerKind: '7',
    data: [
      {
        code: 'score_auto_clear_config',
        val: JSON.stringify({ flag: 1, month, day }),
        domainKind: 'business',
        ownerId: 1,
      },
    ],
  });
};

anna(
  'had 1,200 points, the last ones of New Year’s Eve: none on New Year’s Day, and she is still Silver',
  () => {
    endPointsYearly();
    // Two coats make 800 points in October, and the one on 31 December brings them to 1,200. The
    // next morning clears the points, while the level stays at 1, as "paid 1200" expects.
    sell({ goods: { coat: 2 } });
    goOnTo('2026-12-31');
    sell({ goods: coat });
    expect(
      ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: shop.customers.Anna }).score,
    ).toBe(1200);
    goOnTo('2027-01-01');
  },
  'paid 1200, points 0',
);
anna(
  'bought a coat and a shirt; the coat comes back in January, and she buys a belt: none are owed',
  () => {
    endPointsYearly();
    sell({ goods: { coat: 1, shirt: 1 } });
    goOnTo('2027-01-05');
    // The 500 points went at New Year, so the return has no 400 to take back and the points stop
    // at 0. The belt then brings 50; a debt carried on would leave -350.
    sell({ goods: { coat: -1 } });
    sell({ goods: belt });
  },
  'paid 150, points 50',
);
anna(
  'has 400 points of October and 100 of November, and spends 200; they last three months',
  () => {
    const val = JSON.stringify({ flag: 1, months: 3 });
    const data = [{ code: 'score_auto_expire_config', val, domainKind: 'business', ownerId: 1 }];
    ask('vx-config-saveSystemParam', { ownerKind: '7', data });
    sell({ goods: coat });
    goOnTo('2026-11-10');
    sell({ goods: shirt });
    goOnTo('2026-12-10');
    // The belt costs 50 less 2 for the points: 48 paid, 23 profit and 48 new points. The oldest
    // points are spent first, so 200 of October's remain. These have lapsed by 10 January, which
    // leaves 100 + 48 = 148.
    sell({ goods: belt, points: 200 });
    goOnTo('2027-01-10');
  },
  'paid 548, profit 273, points 148',
);

// --- Her history ----------------------------------------------------------------------------------

const historyOf = (name: string) =>
  ask('vx-bi-cust-impression-combDataForSaas', { compId: shop.customers[name] });

anna(
  'buys a coat and a shirt in December; the shirt comes back in January',
  () => {
    goOnTo('2026-12-10');
    sell({ goods: { coat: 1, shirt: 1 } });
    goOnTo('2027-01-05');
    sell({ goods: { shirt: -1 } });
    const { custStat, salesTrend } = historyOf('Anna');
    // The return lowers the money to 400 and counts in backNum; buySum keeps both pieces, and
    // purchases stays at 1.
    expect(custStat).toMatchObject({ totalMoney: 400, buySum: 2, backNum: 1, purchases: 1 });
    // One entry for each month, with the return in January, where it happened, and not taken off
    // December.
    expect(salesTrend.map(({ buyMoney }: Form) => buyMoney)).toEqual([500, -100]);
  },
  'paid 400',
);
anna(
  'changes a coat for a dress and a shirt',
  () => {
    sell({ goods: coat });
    // One bill with goods going both ways: -400 + 200 + 100 gives back 100 of the 400 paid.
    sell({ goods: { coat: -1, dress: 1, shirt: 1 } });
  },
  'paid 300',
);
anna(
  'buys on credit in December, and pays in January: it begins with -400, and ends with 0',
  () => {
    goOnTo('2026-12-10');
    sell({ goods: coat, pay: {} });
    goOnTo('2027-01-05');
    collect({ cash: 400 });
    // The statement covers January alone, so December's debt has to arrive as the opening balance.
    // The 400 collected on the 5th bring it to 0.
    const january = { proDateGte: '2027-01-01', proDateLte: '2027-01-31' };
    const form = { compId: shop.customers.Anna, ...january };
    const statement = ask('vx-mdm-searchCustomerBalanceNoteList', form);
    expect(statement).toMatchObject({ beginMoney: -400, endMoney: 0 });
  },
  'paid 400',
);

// --- Who brought whom -----------------------------------------------------------------------------

const newOne = (money: number) =>
  `customers 1, drawer ${money}, sales ${money}, profit ${money / 2}, points of Dora ${money}, spent of Dora ${money}`;

story(
  'Dora names Ben, and buys a coat',
  () => {
    rewardFriends();
    // Naming Ben brings him 20, and her coat another 5 % of 400, together 40.
    add('Dora', { referrerId: shop.customers.Ben });
    sell({ goods: coat, to: 'Dora' });
  },
  `${newOne(400)}, gift money of Ben 40`,
);
story(
  'Dora was brought by Cleo, not by Ben; that is corrected, and she buys a coat',
  () => {
    rewardFriends();
    add('Dora', { referrerId: shop.customers.Ben });
    // Ben keeps the 20 that he got for the name, but no share of the coat. Cleo has at least the
    // 20 from the coat; whether the name pays a second time is left open by "20 or 40".
    note('Dora', { referrerId: shop.customers.Cleo });
    sell({ goods: coat, to: 'Dora' });
  },
  `${newOne(400)}, gift money of Ben 20, gift money of Cleo 20 or 40`,
);
anna(
  'buys on 28 December, Ben gets his part after a week, and it comes back on 2 January',
  () => {
    rewardFriends(7);
    goOnTo('2026-12-28');
    const sale = sell({ goods: coat });
    goOnTo('2027-01-02');
    // Ben's share of the sale would be due on 4 January, after seven days. The coat is back on the
    // 2nd, so by the 10th nothing has been paid out, and the sale itself cancels out.
    bringBack(sale);
    goOnTo('2027-01-10');
  },
  '',
);
