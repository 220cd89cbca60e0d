// @vitest-environment jsdom
import { expect } from 'vitest';
import { as, THERE } from '../../server/stories/people';
import { scannedGoods } from '../devices/scannedGoods';
import {
  buy,
  count,
  edit,
  enter,
  enterTogether,
  fetch,
  order,
  raisePrices,
  reprice,
  setColor,
  setSizes,
  setState,
  takeBack,
} from './goodsDeeds';
import { openDay, prepareDay, pricesChangeBy, set, setPriceRule, soldAt } from './openDay';
import { codeOf, SIZES, specs, type Till } from './openTill';

/**
 * What one piece costs the shop, by which a sale lowers the worth of the stock.
 */
const sold = soldAt({ coat: 200, shirt: 50, belt: 25, jacket: 150 });

/** Goods cost so much more than before, or are new. */
const costMore = (goods: string, more: number, { annas = more * 0.9, sizes = ['S', 'L'] } = {}) =>
  [
    pricesChangeBy(
      1,
      { [goods]: more },
      sizes.flatMap((size) => [
        `price of * ${size}`,
        `label of * ${size}`,
        `label of * ${size} there`,
      ]),
    ),
    pricesChangeBy(
      1,
      { [goods]: annas },
      sizes.map((size) => `price of * ${size} for Anna`),
    ),
  ].join(', ');
/**
 * The lists are kept apart from costMore because they don't move with it in every story: a price
 * for one size, or a new size, leaves them alone.
 */
const inLists = (goods: string, more: number) => `price of ${goods} in lists ${more}`;

const aCoat = sold(400, { coat: 1 });

/**
 * Changes whose names begin with points or level aren't compared, so the stories needn't list
 * them.
 */
const story = openDay((shop) => prepareDay(shop, { dress: { price: 200, cost: 100 } }), {
  ignored: /^(points|level)/,
});

// --- New goods

/** Ten of them at 300, which have cost 150. */
const ten = (name: string) =>
  [
    costMore(name, 300),
    inLists(name, 300),
    `stock of ${name} 10`,
    `cost of ${name} 150`,
    'worth 1500',
  ].join(', ');
/**
 * Where an entry is named twice, the later one counts. Ten jackets are worth 1500; after the sale
 * there are 9, worth 1500 - 150 = 1350.
 */
const oneOfTen = `${ten('jacket')}, ${sold(300, { jacket: 1 })}, stock of jacket 9, worth 1350`;

/**
 * Five pieces are meant for each of the two sizes, which makes the ten that the expectations speak
 * of.
 */
const enterJackets = async (till: Till) => {
  await enter(till, 'jacket', { price: 300, cost: 150, pieces: 5 });
};

story(
  'Jackets are entered, and one is sold',
  async (till) => {
    await enterJackets(till);
    await till.sell('jacket');
  },
  oneOfTen,
);

story(
  'Jackets and scarves are entered at once, and a jacket is sold',
  async (till) => {
    // Two goods with ten pieces each are worth 3000, and the jacket sold takes 150 off: 2850.
    await enterTogether(till, ['jacket', 'scarf'], 300, 150);
    await till.sell('jacket');
  },
  `${ten('scarf')}, ${oneOfTen}, worth 2850`,
);

story(
  'Jackets are entered as a copy of coats, and one is sold',
  async (till) => {
    // The copy has to take its own price and cost, not the coat's 400 and 200, so the outcome is
    // the same as for jackets entered afresh.
    await enter(till, 'jacket', { price: 300, cost: 150, pieces: 5, copyOf: 'coat' });
    await till.sell('jacket');
  },
  oneOfTen,
);

/** What is marked so costs what the third price says. */
async function offerShirts(till: Till) {
  // The setting points to the third price, which edit then fills with 80 for shirts marked as
  // special.
  await set(till, { sales_special_stdprice: '3' });
  await edit(till, 'shirt', (store) => {
    store.changeProperty('special', true);
    store.changeProperty('stdprice3', 80);
  });
}
/**
 * Shirts fall from 100 to 80. Anna paid 90 and now pays 80 as well, since her 10% doesn't come on
 * top, so her price falls by 10 and not by the usual nine tenths of 20.
 */
const offered = [costMore('shirt', -20, { annas: -10 }), inLists('shirt', -20)].join(', ');

story(
  'Jackets are entered as a copy of shirts that are a special offer at 80, and one is sold',
  async (till) => {
    await offerShirts(till);
    // The shirt's mark and its 80 must not carry over: the jacket still has to sell for 300.
    await enter(till, 'jacket', { price: 300, cost: 150, pieces: 5, copyOf: 'shirt' });
    await till.sell('jacket');
  },
  `${offered}, ${oneOfTen}`,
);

const sellAtTwiceTheCost = async (till: Till) => {
  // With this rule a cost of 150 gives a price of 300, the price that jackets have in the other
  // stories, so the same expectations serve here.
  setPriceRule(1, { srcPriceType: 0, discount: 2 });
  await till.logIn('owner');
};

story(
  'The shop sells at twice the cost: of new jackets only the cost is entered, and one is sold',
  async (till) => {
    await sellAtTwiceTheCost(till);
    await enter(till, 'jacket', { cost: 150, pieces: 5 });
    await till.sell('jacket');
  },
  oneOfTen,
);

story(
  'The shop sells at twice the cost: new jackets are entered without cost and price, and ten come at 150',
  async (till) => {
    await sellAtTwiceTheCost(till);
    await enter(till, 'jacket', {});
    // Cost, price and stock all come from this purchase: ten at 150 take 1500 from the drawer, and
    // the price follows as 300.
    await buy(till, 'jacket', { S: 5, L: 5 }, { cost: 150 });
  },
  `${ten('jacket')}, drawer -1500, purchases 1500`,
);

// --- Colours, sizes and codes

story(
  'Coats come in M, too: three are bought at 200, and one is sold',
  async (till) => {
    // The list replaces the old one, so S and L have to be named again to stay.
    await setSizes(till, 'coat', ['S', 'M', 'L']);
    // No cost is given, so the card's 200 counts: 600 for three. The sale brings in 400, which
    // leaves the drawer at -200, and two coats worth 400 remain.
    await buy(till, 'coat', { M: 3 });
    await till.scan('coat', { size: 'M' });
    await till.pay();
  },
  `${aCoat}, drawer -200, purchases 600, stock of coat 2, worth 400, ${costMore('coat', 400, { sizes: ['M'] })}`,
);

story(
  'Size L of coats is taken away, though five are left, and put back',
  async (till) => {
    // The five large coats don't vanish with their size. When L comes back they are there again,
    // and no change is left over.
    await setSizes(till, 'coat', ['S']);
    await setSizes(till, 'coat', ['S', 'L']);
  },
  '',
);

story(
  'Ten jackets were entered as black, and are white: the colour is corrected, and five of each size are counted',
  async (till) => {
    await enterJackets(till);
    // The stock has to move to white together with the card. If it stayed black, counting five
    // white ones of each size would make twenty.
    await setColor(till, 'jacket', 'white');
    await count(till, 'jacket', { S: 5, L: 5 });
  },
  ten('jacket'),
);

/** The other shop counts five coats of each size. */
const countThere = (till: Till, color: 'black' | 'white') =>
  as('the owner', THERE).ask('vx-dres-adjustInv', {
    billDetails: SIZES.map((size) => ({
      tenantSpuId: till.shop.goods.coat,
      colorId: specs[color],
      sizeId: specs[size],
      commitNum: 5,
    })),
  });
/**
 * Five of each of two sizes at a cost of 200 each.
 */
const tenThere = 'stock of coat there 10, worth there 2000';

story(
  'Black coats are white, ten in the other shop, too: the colour is corrected here, and both shops count theirs',
  async (till) => {
    countThere(till, 'black');
    await setColor(till, 'coat', 'white');
    await count(till, 'coat', { S: 5, L: 5 });
    // The second count finds the ten already white and changes nothing; had they stayed black, it
    // would add ten more.
    countThere(till, 'white');
  },
  tenThere,
);

story(
  'Only the other shop has coats left when their colour is corrected here: their labels name white ones',
  async (till) => {
    // This shop counts its coats down to none, which takes 10 pieces and 2000 off, so the labels
    // can't lean on any stock here.
    await count(till, 'coat', { S: 0, L: 0 });
    countThere(till, 'black');
    await setColor(till, 'coat', 'white');
    // The label is looked up as a scanner would find it, and it has to lead to the corrected
    // colour.
    expect((await scannedGoods.find(codeOf('coat', 'S')))?.colorID).toBe(specs.white);
    countThere(till, 'white');
  },
  `stock of coat -10, worth -2000, ${tenThere}`,
);

story(
  'Size L of black coats is taken away, though five are left; their colour is corrected to white, L comes back, and all are counted',
  async (till) => {
    // L is off the card while the colour is corrected, yet its five pieces have to turn white,
    // too. Otherwise the last count would find five too few.
    await setSizes(till, 'coat', ['S']);
    await setColor(till, 'coat', 'white');
    await setSizes(till, 'coat', ['S', 'L']);
    expect((await scannedGoods.find(codeOf('coat', 'L')))?.colorID).toBe(specs.white);
    await count(till, 'coat', { S: 5, L: 5 });
  },
  '',
);

/** Large coats are sold out and off the card. */
async function sellLargeCoats(till: Till) {
  // The coats are sold while L is still on the card. The sale brings in 5 × 400 = 2000.
  await till.scan('coat', { size: 'L', num: 5 });
  const sale = Number(await till.pay());
  await setSizes(till, 'coat', ['S']);
  till.nextDay();
  return sale;
}

story(
  'Large coats are sold out and taken off the card; the next day they come back on their sale’s page',
  async (till) => {
    // The whole sale is refunded although the card no longer knows its size, so money and stock
    // end where they began.
    await till.refund(await sellLargeCoats(till));
  },
  '',
);

story(
  'Large coats are sold out and taken off the card; the next day a customer brings one back without her receipt',
  async (till) => {
    await sellLargeCoats(till);
    // One of the five comes back at 400: 2000 - 400 = 1600, with four coats still sold.
    await till.takeBack('coat', { size: 'L' });
    await till.pay();
  },
  sold(1600, { coat: 4 }),
);

story(
  'Coats get another code, by which they are found; yesterday’s coat comes back',
  async (till) => {
    await till.sell('coat');
    till.nextDay();
    // The sale was noted under the old code. The coat must still be found and bring its 400, so
    // that nothing is left over.
    await edit(till, 'coat', (store) => store.changeProperty('code', 'mantle'));
    await till.takeBack('coat');
    await till.pay();
  },
  '',
);

// --- Prices

const coatsCost500 = [costMore('coat', 100), inLists('coat', 100)].join(', ');

story(
  'Coats cost 500 from now on, and one is sold',
  async (till) => {
    await reprice(till, 'coat', 500);
    await till.sell('coat');
  },
  `${coatsCost500}, ${sold(500, { coat: 1 })}`,
);

story(
  'The same; yesterday’s coat comes back',
  async (till) => {
    await till.sell('coat', 'Ben');
    till.nextDay();
    await reprice(till, 'coat', 500);
    // This coat is sold without a name at the new price. Ben's comes back on the next bill for the
    // 400 he paid, and that cancels yesterday's sale, not this one.
    await till.sell('coat');
    await till.name('Ben');
    await till.takeBack('coat');
    await till.pay();
  },
  `${coatsCost500}, ${sold(500, { coat: 1 })}`,
);

story(
  'A coat is ordered; then coats cost 500, and she fetches hers',
  async (till) => {
    // Nothing is paid in advance. Anna's price of 360 is fixed by the order, and she doesn't pay
    // the 450 that a coat costs her after the rise.
    const id = await order(till, 'coat', 0);
    till.nextDay();
    await reprice(till, 'coat', 500);
    await fetch(id);
  },
  `${coatsCost500}, ${sold(360, { coat: 1 })}`,
);

/**
 * Either sum is accepted for a bill that was put aside: the 400 it was written with, or today's
 * 500.
 */
const asTheBillSays = [400, 500].map((money) => `${coatsCost500}, ${sold(money, { coat: 1 })}`);

story(
  'A coat is on an open bill while its price rises to 500',
  async (till) => {
    await till.scan('coat');
    // Unlike a bill put aside, the open one has to take the new price before it is paid.
    await reprice(till, 'coat', 500);
    await till.pay();
  },
  `${coatsCost500}, ${sold(500, { coat: 1 })}`,
  true,
);

story(
  'A coat is put aside; then coats cost 500, and she comes for it',
  async (till) => {
    await till.scan('coat');
    await till.putAside();
    await reprice(till, 'coat', 500);
    await till.takeUp();
    await till.pay();
  },
  asTheBillSays,
);

story(
  'Large coats cost 450, and one is sold',
  async (till) => {
    // Only L gets the new price. S keeps 400, and neither its labels nor the price lists move.
    await reprice(till, 'coat', 450, 'L');
    await till.scan('coat', { size: 'L' });
    await till.pay();
  },
  `${costMore('coat', 50, { sizes: ['L'] })}, ${sold(450, { coat: 1 })}`,
);

story(
  'Members pay 350 for a coat, and Anna buys one',
  async (till) => {
    // Anna has paid 360 so far, 10% off 400. The members' price replaces that discount, so she
    // pays 350 and not less.
    await edit(till, 'coat', (store) => store.changeProperty('stdprice2', 350));
    await till.sell('coat', 'Anna');
  },
  `price of coat S for Anna -10, price of coat L for Anna -10, ${sold(350, { coat: 1 })}`,
);

story(
  'A coat is sold; from the next day on coats cost the shop 250',
  async (till) => {
    await till.sell('coat');
    till.nextDay();
    // Nine coats are left, each worth 50 more: 450, less the 200 of the coat sold, gives 250. The
    // sale itself keeps the old cost.
    await edit(till, 'coat', (store) => store.changeProperty('purPrice', 250));
  },
  `${aCoat}, cost of coat 50, worth 250`,
);

// --- Off and on, and many at once

story(
  'A coat is put aside, and coats are switched off; she comes for it, and they are switched on',
  async (till) => {
    await till.scan('coat');
    await till.putAside();
    // A coat already on a bill can still be paid while coats are switched off. They are switched
    // on again so that the sale alone is left as a change.
    await setState(till, 'coat', 'disable');
    await till.takeUp();
    await till.pay();
    await setState(till, 'coat', 'enable');
  },
  aCoat,
);

story(
  'Belts are sold out, and deleted the next day',
  async (till) => {
    await till.scan('belt', { num: 5 });
    await till.scan('belt', { size: 'L', num: 5 });
    await till.pay();
    till.nextDay();
    // With the card, its prices and its cost go as well, so they show up as falling by their full
    // amount, 50 and 25.
    await setState(till, 'belt', 'delete');
  },
  `${sold(500, { belt: 10 })}, ${costMore('belt', -50)}, ${inLists('belt', -50)}, cost of belt -25`,
);

const bothCost10More = ['coat', 'shirt']
  .flatMap((name) => [costMore(name, 10), inLists(name, 10)])
  .join(', ');

story(
  'Coats and shirts cost 10 more, and one of each is sold',
  async (till) => {
    // The rise is added to each price: 410 and 110 make 520.
    await raisePrices(till, ['coat', 'shirt'], 10);
    await till.scan('coat');
    await till.scan('shirt');
    await till.pay();
  },
  `${bothCost10More}, ${sold(520, { coat: 1, shirt: 1 })}`,
);

story(
  'Coats and shirts cost 10 more; coats get 500, and the 10 are taken back',
  async (till) => {
    const batch = await raisePrices(till, ['coat', 'shirt'], 10);
    await reprice(till, 'coat', 500);
    // Taking back the batch returns shirts from 110 to 100. The coat's 500 was set after the batch
    // and stays, and 10 isn't taken off it either.
    await takeBack(till, batch);
  },
  coatsCost500,
);

story(
  'Shirts are a special offer at 80, and Anna buys one',
  async (till) => {
    await offerShirts(till);
    // The 80 is Anna's price, too; with her 10% on top she would pay 72.
    await till.sell('shirt', 'Anna');
  },
  `${offered}, ${sold(80, { shirt: 1 })}`,
);
