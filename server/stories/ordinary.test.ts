/*
 * Plays everyday scenes at the till, such as sales, returns, exchanges, orders and recharges, and
 * checks what they do to money, debts, points and gifts. The first group runs in a shop without
 * rules for gifts, the second in one prepared by `setUsualRules`. `storiesIn` joins the way to
 * open a shop with the words for expectations, and small functions turn one amount into the
 * figures that follow from it. The last group checks the opposite: a deed that is cancelled, or a
 * bill that is saved again with a remark, must leave no trace.
 */
import { describe } from 'vitest';
import { ParameterOwner } from '../../src/core/parameters/parameters';
import {
  type Bill,
  bringBack,
  cancel,
  collect,
  correct,
  correctRecharge,
  fetchOrder,
  finishOrder,
  order,
  recharge,
  sell,
} from './deeds';
import { daysLater, nextDay, planShop, shop } from './openStory';
import { ask, HERE } from './people';
import { storiesIn, type Words } from './story';
import { setUsualRules } from './usualRules';

/** Where the pieces are follows from what was sold. */
const ignored = /^(stock of|worth|cost of|taken|left)/;

/** From 500 points on she has the first level. */
const goods = (money: number) =>
  `points ${money}, level ${money < 500 ? 0 : 1}, performance ${money}, sales ${money}, profit ${money / 2}`;
const performance = (money: number) => `performance of Mei ${money}`;

/**
 * In the standard shop a coat costs 400, a dress 200, a shirt 100 and a belt 50, and the shop
 * bought them for half of that.
 */
const coat = { coat: 1 };
const dress = { dress: 1 };

/** Goods come back on the page of their sale, or on a new bill. */
const eachWayBack = (name: string, tell: (way: 'page' | 'bill', name: string) => void) => {
  // Both ways have to end in the same figures. The first needs the old bill; the second sells a
  // negative number and doesn't name the sale it undoes.
  tell('page', `${name}, on its own page`);
  tell('bill', `${name}, on a new bill`);
};

describe('a shop without rules for gifts', () => {
  const words: Words = {
    goods,
    performance,
    // `paid` means cash for the whole of the goods: `paid 400` makes drawer 400, sales 400, points
    // 400, level 0 and profit 200.
    paid: (money) => `drawer ${money}, goods ${money}`,
  };
  const story = storiesIn(planShop(), { words, ignored });

  story(
    'A coat, 100 in cash and 300 by card',
    () => sell({ goods: coat, pay: { cash: 100, card: 300 } }),
    'drawer 100, card 300, goods 400',
  );
  // The 5 come off the profit whole: 445 - 225 = 220, not half of 445.
  story(
    'A coat and a belt; 5 are wiped off',
    () => sell({ goods: { coat: 1, belt: 1 }, wipedOff: 5 }),
    'paid 445, profit 220',
  );
  story(
    'Two sellers share the sale of a coat',
    () => sell({ goods: coat, sellers: ['Mei', 'Tom'] }),
    'paid 400, performance 200, performance of Tom 200',
  );
  story(
    'A coat, 100 paid; next day the rest by "Collect"',
    () => {
      sell({ goods: coat, pay: { cash: 100 } });
      nextDay();
      collect({ cash: 300 });
    },
    'paid 400, sales today 0',
  );
  story(
    'A coat on credit; next day 390 are paid and 10 let off',
    () => {
      sell({ goods: coat, pay: {} });
      nextDay();
      collect({ cash: 390, letOff: 10 });
    },
    'paid 390, profit 190, points 390 or 400',
  );
  story(
    'A dress, then a coat on credit; 500 are paid by "Collect"',
    () => {
      sell({ goods: dress, pay: {} });
      sell({ goods: coat, pay: {} });
      // The older bill is paid first: 200 for the dress, then 300 of the 400 for the coat, which
      // leaves 100 open.
      collect({ cash: 500 });
    },
    'drawer 500, balance -100, goods 600, unpaid for coat 100, points 500 or 600',
  );
  story(
    'A dress on credit; next day a shirt, and both are paid with it',
    () => {
      sell({ goods: dress, pay: {} });
      nextDay();
      sell({ goods: { shirt: 1 }, settles: true });
    },
    'paid 300, sales today 100',
  );
  eachWayBack('A coat comes back next day for cash', (way, name) =>
    story(
      name,
      () => {
        const sale = sell({ goods: coat });
        nextDay();
        if (way === 'page') bringBack(sale);
        else sell({ goods: { coat: -1 } });
      },
      'sales today -400',
    ),
  );
  // 200 of the 400 are owed, so the return cancels the debt and no cash goes back; hence `pay: {}`
  // on the new bill.
  eachWayBack('Two dresses, 200 paid; one comes back', (way, name) =>
    story(
      name,
      () => {
        const sale = sell({ goods: { dress: 2 }, pay: { cash: 200 } });
        if (way === 'page') bringBack(sale, { goods: dress });
        else sell({ goods: { dress: -1 }, pay: {} });
      },
      'paid 200',
    ),
  );
  story(
    'A coat and a shirt; another size for the coat, and a belt; the coat comes back',
    () => {
      sell({ goods: { coat: 1, shirt: 1 } });
      sell({ goods: { coat: -1, 'coat L': 1, belt: 1 } });
      sell({ goods: { 'coat L': -1 } });
    },
    'paid 150',
  );
  // 600 points reach the first level and 600 - 200 = 400 don't: the return has to take the level
  // back, too.
  story(
    'Three dresses; next day another size for one, and this one comes back',
    () => {
      sell({ goods: { dress: 3 } });
      nextDay();
      sell({ goods: { dress: -1, 'dress L': 1 } });
      sell({ goods: { 'dress L': -1 } });
    },
    'paid 400',
  );
  story(
    'A coat comes back and is left as credit; next day a dress from it',
    () => {
      bringBack(sell({ goods: coat }), { as: 'credit' });
      nextDay();
      sell({ goods: dress, pay: { own: 200 } });
    },
    'drawer 400, balance 200, goods 200',
  );
  story(
    'A coat for a dress; the rest is left as credit',
    () => {
      sell({ goods: coat });
      sell({ goods: { coat: -1, dress: 1 }, pay: {} });
    },
    'drawer 400, balance 200, goods 200',
  );
  // Neither the recharge nor the sale paid from it brings performance, so that is 0 beside `goods
  // 400`.
  story(
    '1,000 are recharged; a coat from it',
    () => {
      recharge({ cash: 1000 });
      sell({ goods: coat, pay: { own: 400 } });
    },
    'drawer 1000, balance 600, goods 400, performance 0',
  );
  eachWayBack('1,000 are recharged; a coat from it; another size for it comes back', (way, name) =>
    story(
      name,
      () => {
        recharge({ cash: 1000 });
        sell({ goods: coat, pay: { own: 400 } });
        const sale = sell({ goods: { coat: -1, 'coat L': 1 } });
        if (way === 'page') bringBack(sale);
        else sell({ goods: { 'coat L': -1 }, pay: {} });
      },
      'drawer 1000, balance 1000',
    ),
  );
  story(
    'A dress and a shirt on credit; 500 are recharged',
    () => {
      sell({ goods: { dress: 1, shirt: 1 }, pay: {} });
      // 300 of the 500 settle the debt. That part counts as performance, unlike money spent from a
      // recharge.
      recharge({ cash: 500 });
    },
    'drawer 500, balance 200, goods 300',
  );
  story(
    'A coat is ordered with 100 paid, and fetched a week later',
    () => {
      const ordered = order({ goods: coat, pay: { cash: 100 } });
      daysLater(7);
      fetchOrder(ordered);
    },
    'paid 400, sales today 400',
  );
  story(
    'An ordered coat can’t be had: "Finish", and the 100 that were paid buy a shirt',
    () => {
      finishOrder(order({ goods: coat, pay: { cash: 100 } }));
      // Finishing turns the deposit into her own money; spent on the shirt, it does count as
      // performance.
      sell({ goods: { shirt: 1 }, pay: { own: 100 } });
    },
    'paid 100',
  );
  story(
    'A shirt, 10 of it paid with 1,000 points that she was given',
    () => {
      ask('vx-mdm-saveScoreChange', { traderId: shop.customers.Anna, score: 1000 });
      // 100 points are worth 1, so 1,000 pay 10: profit is 90 - 50 = 40, and points are 1,000 -
      // 1,000 + 90 = 90. The first level, reached with the given points, stays.
      sell({ goods: { shirt: 1 }, points: 1000 });
    },
    'paid 90, profit 40, points 90, level 1',
  );
  story(
    'A coat, and a dress of which 100 points pay 1; a shirt for the dress',
    () => {
      sell({ goods: coat });
      sell({ goods: dress, points: 100 });
      // The dress was sold for 199 and 100 points. Giving it back returns the points as well: 400
      // + 199 - 99 = 500 in cash, and 500 points.
      sell({ goods: { dress: -1, shirt: 1 } });
    },
    'paid 500',
  );
  story(
    'A coat, and a dress of which 100 points pay 1; a shirt for the dress, and then a dress for the shirt',
    () => {
      sell({ goods: coat });
      sell({ goods: dress, points: 100 });
      sell({ goods: { dress: -1, shirt: 1 } });
      sell({ goods: { shirt: -1, dress: 1 } });
    },
    'paid 600',
  );
  story(
    'A shirt. A coat on credit, 300 paid and 100 let off; the sale is cancelled, and the 300 go back by "Collect"',
    () => {
      sell({ goods: { shirt: 1 } });
      const sale = sell({ goods: coat, pay: {} });
      collect({ cash: 300, letOff: 100 });
      // The sale goes and the 300 paid for it become her credit. The 100 let off must not turn
      // into money, nor pay for the shirt.
      cancel(sale);
      collect({ cash: -300 });
    },
    'paid 100',
  );
  story(
    'A coat on credit, 380 paid and 20 let off; it wasn’t hers, and whoever has it pays 400',
    () => {
      const sale = sell({ goods: coat, pay: {} });
      collect({ cash: 380, letOff: 20 });
      // The sale loses its customer and with her the points. Her balance is the 380 she really
      // paid, without the 20 let off; the drawer has 380 + 400 = 780.
      correct(sale, { pay: { cash: 400 }, form: { fin: {}, main: { compId: 0 } } });
    },
    'drawer 780, balance 380, sales 400, profit 200, performance 400',
  );
  story(
    'A shirt on credit; a coat is ordered with 100 paid, and fetched next day for the other 300',
    () => {
      sell({ goods: { shirt: 1 }, pay: {} });
      const ordered = order({ goods: coat, pay: { cash: 100 } });
      nextDay();
      fetchOrder(ordered);
    },
    'drawer 400, balance -100, goods 500, unpaid for shirt 100, points 400 or 500, level 0 or 1',
  );
  story(
    'A coat on credit, 300 paid and 100 let off; the sale is cancelled, and the 300 go back by "Collect"',
    () => {
      const sale = sell({ goods: coat, pay: {} });
      collect({ cash: 300, letOff: 100 });
      cancel(sale);
      collect({ cash: -300 });
    },
    '',
  );
});

/** Of 100 and more 10 % come back, and Ben has a half of that; from 400 on there is a coupon. */
const gifts = (money: number) =>
  `gift money ${money < 100 ? 0 : money / 10}, coupons ${money < 400 ? 0 : 1}, Ben ${money / 20}`;

/**
 * `paid` brings gifts here: `paid 400` adds gift money 40, one coupon and, by way of `Ben`, 20 for
 * him. A sale on credit says `goods` instead, as gifts follow the money that was paid.
 */
const words: Words = {
  goods,
  performance,
  gifts,
  Ben: (money) => `gift money of Ben ${money}`,
  paid: (money) => `drawer ${money}, goods ${money}, gifts ${money}`,
};

describe('a shop with the usual rules', () => {
  const open = planShop({ prepare: setUsualRules });
  const story = storiesIn(open, { words, ignored });

  story('A coat and a shirt', () => sell({ goods: { coat: 1, shirt: 1 } }), 'paid 500');
  story(
    'A coat on credit',
    () => sell({ goods: coat, pay: {} }),
    'balance -400, goods 400, unpaid for coat 400, points 0 or 400',
  );
  story(
    'A coat, half of it paid',
    () => sell({ goods: coat, pay: { cash: 200 } }),
    'drawer 200, balance -200, goods 400, unpaid for coat 200, gifts 200, points 200 or 400',
  );
  eachWayBack('A coat comes back', (way, name) =>
    story(
      name,
      () => {
        const sale = sell({ goods: coat });
        if (way === 'page') bringBack(sale);
        else sell({ goods: { coat: -1 } });
      },
      '',
    ),
  );
  // From 400 to 300 the gift money falls from 40 to 30, and the coupon has to go.
  eachWayBack('One of four shirts comes back', (way, name) =>
    story(
      name,
      () => {
        const sale = sell({ goods: { shirt: 4 } });
        if (way === 'page') bringBack(sale, { goods: { shirt: 1 } });
        else sell({ goods: { shirt: -1 } });
      },
      'paid 300',
    ),
  );
  story(
    'A coat; next day another size for it',
    () => {
      sell({ goods: coat });
      nextDay();
      sell({ goods: { coat: -1, 'coat L': 1 } });
    },
    'paid 400',
  );
  story(
    'A coat; another size for it, and a belt; the belt comes back',
    () => {
      sell({ goods: coat });
      sell({ goods: { coat: -1, 'coat L': 1, belt: 1 } });
      sell({ goods: { belt: -1 } });
    },
    'paid 400',
  );
  story(
    'A coat for a dress',
    () => {
      sell({ goods: coat });
      sell({ goods: { coat: -1, dress: 1 } });
    },
    'paid 200',
  );
  story(
    'A coat; its 40 gift money pay a part of a dress, 160 are paid in cash',
    () => {
      sell({ goods: coat });
      // Gift money earns nothing again: 40 - 40 + 160 / 10 = 16. Sales are the full 600, while
      // points, performance and Ben's share follow the 560 in cash.
      sell({ goods: dress, pay: { gift: 40, cash: 160 } });
    },
    'paid 560, sales 600, profit 300, gift money 16',
  );
  story(
    'A coat; its 40 gift money pay a part of another one, for which a dress is taken and 200 go back',
    () => {
      sell({ goods: coat });
      sell({ goods: coat, pay: { gift: 40, cash: 360 } });
      sell({ goods: { coat: -1, dress: 1 }, pay: { cash: -200 } });
    },
    'paid 560, sales 600, profit 300, gift money 16, points 560 or 580',
  );
  story(
    '1,000 are recharged; a coat, half of it with the 200 gift money; for it a dress and a shirt',
    () => {
      recharge({ cash: 1000 });
      sell({ goods: coat, pay: { gift: 200, own: 200 } });
      // The 100 too much go back to her balance, 1,000 - 200 + 100 = 900, and not to the gift
      // money. So 100 of her own are spent, and those earn 10.
      sell({ goods: { coat: -1, dress: 1, shirt: 1 }, pay: {} });
    },
    'drawer 1000, balance 900, sales 300, profit 150, gifts 100, points 100 or 150',
  );
  story(
    'A coat; its coupon makes a dress cheaper',
    () => {
      sell({ goods: coat });
      // The coupon takes 10 off, 400 + 190 = 590, and is used up; the profit loses the 10 whole.
      sell({ goods: dress, coupon: true });
    },
    'paid 590, profit 290, gift money 59, coupons 0',
  );
  story(
    'A coat; its coupon makes a dress cheaper; a shirt for the dress',
    () => {
      sell({ goods: coat });
      sell({ goods: dress, coupon: true });
      // The coupon comes back with the dress: the shirt costs its full 100, and one coupon is
      // left.
      sell({ goods: { dress: -1, shirt: 1 } });
    },
    'paid 500',
  );
  story(
    'A coat; its coupon makes a dress cheaper; another size for the dress, and a belt',
    () => {
      sell({ goods: coat });
      sell({ goods: dress, coupon: true });
      // Another size keeps the coupon on the dress. The belt's 50 are below 100 and add no gift
      // money, so 59 stay; Ben's share has no such limit: 640 / 20 = 32.
      sell({ goods: { dress: -1, 'dress L': 1, belt: 1 } });
    },
    'paid 640, profit 315, gift money 59, coupons 0, Ben 32',
  );
  story(
    'Three dresses. A shirt, 2 of it paid with 200 points. A dress comes back, and that return is cancelled',
    () => {
      const sale = sell({ goods: { dress: 3 } });
      sell({ goods: { shirt: 1 }, points: 200 });
      // The cancelled return has to restore the 600 of sales with their gifts. The shirt's 98 earn
      // no gift money; points are 600 - 200 + 98 = 498, and the level stays though that is under
      // 500.
      cancel(bringBack(sale, { goods: dress }));
    },
    'paid 698, profit 348, gift money 60, coupons 1, points 498, level 1',
  );
  story(
    '1,000 are recharged, and paid out again next day by "Recharge"',
    () => {
      recharge({ cash: 1000 });
      nextDay();
      recharge({ cash: -1000 });
    },
    '',
  );
  story(
    '1,000 are recharged; a coat from it; the other 600 are paid out by "Recharge"',
    () => {
      recharge({ cash: 1000 });
      sell({ goods: coat, pay: { own: 400 } });
      recharge({ cash: -600 });
    },
    'paid 400, performance 0',
  );
  story(
    '1,000 are recharged, and a dress from it; the recharge is cancelled: nobody has paid the dress',
    () => {
      const recharged = recharge({ cash: 1000 });
      sell({ goods: dress, pay: { own: 200 } });
      // Without the recharge the dress has no money behind it: 1,000 - 200 - 1,000 = -200. Its
      // gifts go with that.
      cancel(recharged);
    },
    'goods 200, performance 0, balance -200, unpaid for dress 200',
  );
  story(
    '1,000 were typed for a recharge of 100, and are corrected',
    () => {
      const typed = recharge({ cash: 1000 });
      correctRecharge(typed, { cash: 100 });
    },
    'drawer 100, balance 100',
  );
  story(
    'A dress and a shirt on credit; 1,000 are recharged: 300 pay the debt, and 700 are too few for a gift',
    () => {
      sell({ goods: { dress: 1, shirt: 1 }, pay: {} });
      recharge({ cash: 1000 });
    },
    'paid 300, drawer 1000, balance 700',
  );
  story(
    'Debts are kept apart: a coat on credit, and 1,000 are recharged. They become one purse; a shirt comes back',
    () => {
      // Switches one parameter of this shop. At 1 it keeps the debt of 400 beside the recharged
      // 1,000; back at 0 the two make 600, the coat counts as paid, and gift money is 200 + 40 =
      // 240.
      const keepDebtsApart = (val: number) => {
        const data = [{ code: 'rofa_enable_verification', ownerId: HERE, val }];
        ask('vx-config-saveSystemParam', { ownerKind: ParameterOwner.shop, data });
      };
      keepDebtsApart(1);
      sell({ goods: coat, pay: {} });
      recharge({ cash: 1000 });
      keepDebtsApart(0);
      bringBack(sell({ goods: { shirt: 1 } }));
    },
    'paid 400, drawer 1000, balance 600, gift money 240',
  );
  story(
    '1,000 are recharged and spent. An ordered coat with 300 paid can’t be had: "Finish"; she gets the 300 back by "Recharge"',
    () => {
      recharge({ cash: 1000 });
      sell({ goods: { coat: 2, dress: 1 }, pay: { own: 1000 } });
      finishOrder(order({ goods: coat, pay: { cash: 300 } }));
      // These 300 come from the finished order, not from the recharge, whose 200 gift money has to
      // stay: 200 + 100 = 300.
      recharge({ cash: -300 });
    },
    'paid 1000, performance 0, gift money 300',
  );
  story(
    'An ordered dress, paid, can’t be had: "Finish"; she gets the 200 back by "Collect". Then a coat on credit, paid next day',
    () => {
      finishOrder(order({ goods: dress, pay: { cash: 200 } }));
      collect({ cash: -200 });
      sell({ goods: coat, pay: {} });
      nextDay();
      collect({ cash: 400 });
    },
    'paid 400',
  );
  story('A paid order is cancelled', () => cancel(order({ goods: coat, pay: { cash: 400 } })), '');
  story(
    'An ordered coat, paid, can’t be had: "Finish"; she gets the 400 back by "Collect"',
    () => {
      finishOrder(order({ goods: coat, pay: { cash: 400 } }));
      collect({ cash: -400 });
    },
    '',
  );
  // Points and gifts move from Cleo to Anna, and Ben gets his share, since he brought Anna to the
  // shop.
  story(
    'The coat was Anna’s and not Cleo’s, and the sale is corrected',
    () => correct(sell({ goods: coat, to: 'Cleo' }), { to: 'Anna' }),
    'paid 400',
  );
  story(
    'A coat without a name; a minute later she says hers',
    () => correct(sell({ goods: coat, to: '' }), { to: 'Anna' }),
    'paid 400',
  );
  story(
    'A coat without a name; three weeks later she says hers',
    () => {
      const sale = sell({ goods: coat, to: '' });
      daysLater(21);
      // After three weeks she still gets the points but no gifts, unlike after a minute.
      correct(sale, { to: 'Anna' });
    },
    'drawer 400, goods 400',
  );
  story(
    'A coat on her birthday',
    () => {
      // Seven days on it is 17 March. Points double to 800 and so reach the first level; gift
      // money stays at 40.
      daysLater(7);
      sell({ goods: coat });
    },
    'paid 400, points 800, level 1',
  );
  story(
    'A dress, and a shirt that is a special offer, half paid; another size for the dress',
    () => {
      ask('vx-dres-saveGoods', { id: shop.goods.shirt, spuCommonDto: { special: 1 } });
      sell({ goods: { dress: 1, shirt: 1 }, pay: { cash: 150 } });
      // Gift money is 10 and not 15, a tenth of the 150 paid, because the special offer earns
      // none. Ben's 150 / 20 = 7.5 count the whole payment.
      sell({ goods: { dress: -1, 'dress L': 1 }, pay: {} });
    },
    'drawer 150, balance -150, goods 300, unpaid for dress 150, gift money 10, Ben 7.5',
  );
  story(
    'A dress. It becomes a special offer; another size for it, and a coat',
    () => {
      sell({ goods: dress });
      ask('vx-dres-saveGoods', { id: shop.goods.dress, spuCommonDto: { special: 1 } });
      // The dress was sold before it became special, so it keeps its gifts in the new size: 20 +
      // 40 = 60.
      sell({ goods: { dress: -1, 'dress L': 1, coat: 1 } });
    },
    'paid 600',
  );
  story(
    'A coat. A week later it becomes a special offer, and the sale gets a remark',
    () => {
      const sale = sell({ goods: coat });
      daysLater(7);
      ask('vx-dres-saveGoods', { id: shop.goods.coat, spuCommonDto: { special: 1 } });
      // Saving again must not work out the gifts anew, although the coat is a special offer by
      // now.
      correct(sale);
    },
    'paid 400',
  );

  describe('however a coat is paid', () => {
    const ways: Record<string, () => unknown> = {
      'at once': () => sell({ goods: coat }),
      'next day by "Collect"': () => {
        sell({ goods: coat, pay: {} });
        nextDay();
        collect({ cash: 400 });
      },
      'in two parts': () => {
        sell({ goods: coat, pay: { cash: 150 } });
        nextDay();
        // Neither 150 nor 250 reaches the 400 for a coupon; it comes because the payments of a
        // sale are added up.
        collect({ cash: 250 });
      },
      'in advance by "Collect"': () => {
        collect({ cash: 400 });
        nextDay();
        sell({ goods: coat, pay: { own: 400 } });
      },
      'by "Recharge" after it was taken on credit': () => {
        sell({ goods: coat, pay: {} });
        nextDay();
        recharge({ cash: 400 });
      },
      'with a deposit of 100 on an order': () => {
        const ordered = order({ goods: coat, pay: { cash: 100 } });
        nextDay();
        fetchOrder(ordered);
      },
      'all of it on an order': () => {
        const ordered = order({ goods: coat, pay: { cash: 400 } });
        nextDay();
        fetchOrder(ordered);
      },
      'from the credit for another coat that came back': () => {
        bringBack(sell({ goods: coat }), { as: 'credit' });
        nextDay();
        sell({ goods: coat, pay: { own: 400 } });
      },
    };
    for (const [way, pay] of Object.entries(ways)) story(way, pay, 'paid 400');
  });
});

describe('nothing happened', () => {
  const open = planShop({ prepare: setUsualRules });
  // Filled while a story opens, before its deed runs. That is why the deeds below are functions
  // and read them late.
  let firstSale: Bill;
  let ordered: Bill;

  // One thing that can be done, with what has to come before it. `occasion` belongs to the opening
  // of a story, so its effects are no part of the changes that are compared, and cancelling the
  // deed must leave them alone.
  interface Deed {
    deed: () => Bill;
    occasion?: () => unknown;
    /** Who opens it to change it may be refused. */
    isFinal?: boolean;
  }
  const deeds: Record<string, Deed> = {
    'a paid sale': { deed: () => sell({ goods: coat }) },
    'a sale paid in part': { deed: () => sell({ goods: coat, pay: { cash: 100 } }) },
    'a sale from recharged money': {
      occasion: () => recharge({ cash: 1000 }),
      deed: () => sell({ goods: coat, pay: { own: 400 } }),
    },
    'a sale from credit': {
      occasion: () => bringBack(sell({ goods: coat }), { as: 'credit' }),
      deed: () => sell({ goods: coat, pay: { own: 400 } }),
    },
    'a sale with a coupon': { deed: () => sell({ goods: coat, coupon: true }) },
    'a sale with an older one that it pays, too': {
      occasion: () => sell({ goods: dress, pay: {} }),
      deed: () => sell({ goods: coat, settles: true }),
    },
    'an exchange for something dearer': { deed: () => sell({ goods: { dress: -1, coat: 1 } }) },
    'an exchange for something cheaper': { deed: () => sell({ goods: { dress: -1, shirt: 1 } }) },
    'a payment by "Collect"': {
      occasion: () => sell({ goods: coat, pay: {} }),
      deed: () => collect({ cash: 400 }),
    },
    'a recharge': { deed: () => recharge({ cash: 1000 }) },
    'an order with a deposit': { deed: () => order({ goods: coat, pay: { cash: 100 } }) },
    'a return on the sale’s page': {
      deed: () => bringBack(firstSale, { goods: dress }),
      isFinal: true,
    },
    'a return on a new bill': { deed: () => sell({ goods: { dress: -1 } }), isFinal: true },
    'a fetched order': {
      occasion: () => {
        ordered = order({ goods: coat, pay: { cash: 100 } });
      },
      deed: () => fetchOrder(ordered),
      isFinal: true,
    },
  };

  for (const [name, { occasion, deed, isFinal }] of Object.entries(deeds)) {
    let bill: Bill;
    const begin = () => {
      open();
      // Provides the dresses that some deeds return, and with its 600 the coupon that another one
      // spends.
      firstSale = sell({ goods: { dress: 3 } });
      occasion?.();
    };
    const story = storiesIn(begin, { ignored });
    // The comparison starts before the deed, so cancelling has to take back what it did to the
    // figures.
    story(`${name}: cancelled at once`, () => cancel(deed()), '');
    // Here the deed is part of the opening: the comparison starts with the saved bill, and saving
    // it again a week later must change nothing.
    const storyOfBill = storiesIn(
      () => {
        begin();
        bill = deed();
      },
      { ignored },
    );
    storyOfBill(
      `${name}: a remark a week later`,
      () => {
        daysLater(7);
        try {
          correct(bill);
        } catch (error) {
          // A refusal is accepted for a final bill, whose figures are still compared; elsewhere
          // the error fails the story.
          if (!isFinal) throw error;
        }
      },
      '',
    );
  }
});
