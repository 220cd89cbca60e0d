/*
 * Stories about two shops that buy from a wholesaler and a head office, send goods back, order,
 * and pass goods and customers between each other. A story consists of a title, deeds, and the
 * change they should make to the figures, written as text. Many deeds begin with a bill in the
 * partner's books, which the shop then unpacks into its own. The expected text is mostly put
 * together from parts such as come, card, paid and sold, which right adds up by name, so that both
 * sides' books are stated at once.
 */
import { randomUUID } from 'node:crypto';
import { expect } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import type { Form } from '../core/people/session';
import { records } from '../core/records/record';
import { logIn } from '../testShop';
import {
  askFor,
  correctSent,
  deliver,
  giveBack,
  orderAt,
  type Sending,
  send,
  sendAsked,
  type Unpacking,
  unpack,
} from './chainDeeds';
import { act, type Goods, head, payways, recharge, sell } from './deeds';
import { daysLater, nextDay, planShop, shop } from './openStory';
import { connect, joinPartner, type Partner, partners } from './partners';
import { as, ask, HERE, THERE } from './people';
import {
  cancelBought,
  changeCard,
  enterGoods,
  finishThere,
  paySupplier,
  receive,
  sellThere,
  sendOver,
  setStock,
} from './stockDeeds';
import { storiesIn } from './story';

const open = planShop({
  goods: {},
  prepare() {
    enterGoods('coat', 100, 50, 10);
    // The other shop starts with coats of its own, so a story can sell one there without moving
    // goods first.
    setStock('coat', 10, THERE);
    joinPartner('the wholesaler');
    joinPartner('the head office');
  },
});

const story = storiesIn(open, { ignored: /^(performance|level|taken|income|left)/ });

// --- What changes, by figures that add up ---------------------------------------------------------

type Changes = Record<string, number>;

/**
 * Adds the parts up by name and writes them in the order in which names first appear. A sum of 0
 * stays in the text: come(10) and paid(500) give "owed to the wholesaler 0".
 */
const right = (...parts: Changes[]) => {
  const all: Changes = {};
  for (const part of parts)
    for (const [name, num] of Object.entries(part)) all[name] = (all[name] ?? 0) + num;
  return Object.entries(all)
    .map(([name, num]) => `${name} ${num}`)
    .join(', ');
};

/**
 * Each partner sells one kind of goods in these stories; come takes the names of its figures from
 * here.
 */
const GOODS: Record<Partner, string> = { 'the wholesaler': 'jacket', 'the head office': 'sweater' };

interface Coming {
  from?: Partner;
  at?: number;
  /** What a piece costs on its card, and what all of them were sold for. */
  cost?: number;
  money?: number;
}

/** So many pieces come, in both books; the first ones are new on their card. */
function come(num: number, { from = 'the wholesaler', at = HERE, cost = 50, money }: Coming = {}) {
  // Figures of the first shop have no suffix, those of the other one end in " there". Only the
  // debt in the partner's books names the shop in both cases.
  const [goods, place, there] = [
    GOODS[from],
    at === HERE ? 'here' : 'there',
    at === HERE ? '' : ' there',
  ];
  // Worth follows the cost on the card, while purchases, sales and debts follow the money. With 50
  // let off, 10 pieces are worth 500 but bring 450, and the seller, who has them at 30, gains 450
  // - 300 = 150.
  const sum = money ?? 50 * num;
  return {
    [`stock of ${goods}${there}`]: num,
    [`worth${there}`]: cost * num,
    [`purchases${there}`]: sum,
    [`owed to ${from}`]: sum,
    [`${goods} at ${from}`]: -num,
    [`worth at ${from}`]: -30 * num,
    [`sales of ${from}`]: sum,
    [`profit of ${from}`]: sum - 30 * num,
    [`owed by ${place} at ${from}`]: sum,
  };
}
/**
 * A cost is a level, not an amount per delivery, so it goes into a story's sum once: two of these
 * would add up to 100.
 */
const card = (goods = 'jacket', cost = 50) => ({ [`cost of ${goods}`]: cost });

/** Money goes from a shop to a supplier, and both note it. */
const paid = (
  money: number,
  { from = 'the wholesaler', by = 'drawer' }: { from?: Partner; by?: string } = {},
) => ({
  [by]: -money,
  [`owed to ${from}`]: -money,
  [`owed by here at ${from}`]: -money,
});

/**
 * One piece that cost 50 goes for 100 in cash. The suffix is appended as it stands, so it has to
 * bring its leading space.
 */
const sold = (goods = 'coat', there = '') => ({
  [`stock of ${goods}${there}`]: -1,
  [`worth${there}`]: -50,
  [`drawer${there}`]: 100,
  [`sales${there}`]: 100,
  [`cost of goods${there}`]: 50,
  [`profit${there}`]: 50,
});

const sellOne = (goods: string) => sell({ goods: { [goods]: 1 }, to: 'nobody' });

const jackets = (num: number, more: Partial<Sending> = {}): Sending => ({
  goods: { jacket: num },
  ...more,
});
/** 10 jackets are sent and taken in. */
function trade(sending: Partial<Sending> = {}, unpacking: Unpacking = {}) {
  // Both ids are handed out: the seller's bill, to correct it later, and the shop's own purchase,
  // to cancel it.
  const sent = send(jackets(10, sending));
  return { sent, purchase: unpack(sent, unpacking) };
}

const messagesTo = (name: Partner) =>
  as(name).ask('vx-rofa-message-findMsgList', { pageSize: 0 }).total as number;

/** He needn't be called: his message centre says it. */
function isHeard<Done>(name: Partner, deed: () => Done) {
  // The deed's result is passed on, so a deed can be wrapped in this without losing the bill it
  // returns.
  const before = messagesTo(name);
  const done = deed();
  expect(messagesTo(name)).toBeGreaterThan(before);
  return done;
}

// --- A wholesaler's goods -------------------------------------------------------------------------

story(
  '10 come, and one is sold',
  () => {
    trade();
    sellOne('jacket');
  },
  right(come(10), card(), sold('jacket')),
);
// The 200 are said twice because each side keeps its own note: `paid` goes into his bill, `pay`
// into the shop's. Both debts must end at 300.
story(
  '10 come; the shop pays 200 at once, and he notes it',
  () => trade({ paid: 200 }, { pay: { cash: 200 } }),
  right(come(10), card(), paid(200)),
);
story(
  '10 come, of which he lets 50 off',
  () => trade({ letOff: 50 }),
  right(come(10, { money: 450 }), card()),
);
story(
  'Jackets are sold for 120 by now, and 5 more come',
  () => {
    trade();
    changeCard('jacket', { stdprice1: 120 });
    // The jackets are known by now, so unpack sends no selling price along, and the 120 must
    // survive the second parcel.
    unpack(send(jackets(5)));
    const { stdprice1 } = ask('vx-dres-fetchGoodsDetails', { id: shop.goods.jacket }).spuCommonDto;
    expect(stdprice1).toBe(120);
  },
  right(come(15), card()),
);
story(
  'A receiver who sees no costs takes 10 in, and the owner says for what they are sold',
  () => {
    trade({}, { who: 'the storekeeper' });
    // Unpack sets a selling price for new goods only when the owner does it. After the storekeeper
    // the price has to be entered before the sale, or the 100 in sold wouldn't come about.
    changeCard('jacket', { stdprice1: 100 });
    sellOne('jacket');
  },
  right(come(10), card(), sold('jacket')),
);
// paid books both halves against the first shop, so the last part moves one of them over: here 500
// - 1000 + 500 = 0, there 500 - 500 = 0. The drawer here pays the whole 1000.
story(
  '10 come for each shop, and the first one pays all',
  () => {
    trade();
    trade({ to: THERE }, { at: THERE });
    paySupplier(1000, 'the wholesaler');
    for (const place of [HERE, THERE]) collectAt('the wholesaler', place, 500);
  },
  right(come(10), come(10, { at: THERE }), card(), paid(500), paid(500), {
    'owed by here at the wholesaler': 500,
    'owed by there at the wholesaler': -500,
  }),
);

/** What a shop has paid, as the other side notes it. */
function collectAt(name: Partner, place: number, money: number) {
  const { customers, shopId } = partners.get(name) as NonNullable<ReturnType<typeof partners.get>>;
  const { rows } = as(name).ask('vx-fin-acct-list-by-tenantReal', { shopId });
  const { id: accountId } = rows.find((account: Form) => account.name === '现金');
  const main = {
    ...head(shopId),
    compId: customers[place],
    srcType: 8,
    totalMoney: 0,
    totalNum: 0,
  };
  // A bill without goods: its total is 0, so the whole payment becomes balance. That is the same
  // sum as in saleForm, paid less total.
  act(name, 'vx-rofa-saveBill', {
    isPend: '0',
    main: { ...main, payways: money },
    details: [],
    payways: [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }],
    fin: { balance: money },
  });
}

// --- What goes wrong ------------------------------------------------------------------------------

story(
  '9 of 10 are in the parcel; the shop says so as it takes them in',
  () => {
    const sent = send(jackets(10));
    isHeard('the wholesaler', () => unpack(sent, { num: 9 }));
    // The shop has counted 9, which makes 450 in its purchase; this brings his bill to the same
    // number, as come(9) states one count for both books.
    correctSent(sent, jackets(9));
  },
  right(come(9), card()),
);
story(
  'He has typed 500 for 50, and corrects it once they are in stock',
  () => {
    const { sent } = trade({ price: 500 });
    // The corrected bill keeps its id, so the second unpacking is about the same parcel. The
    // figures must show 10 pieces, not 20, and a cost of 50 instead of 500.
    unpack(correctSent(sent, { price: 50 }));
  },
  right(come(10), card()),
);
story(
  'Next day both agree on 40',
  () => {
    const { sent } = trade();
    nextDay();
    // The correction reaches the card, too: the cost becomes 40, and the stock is worth 400,
    // although the goods came in the day before.
    unpack(correctSent(sent, { price: 40 }));
  },
  right(come(10, { cost: 40, money: 400 }), card('jacket', 40)),
);
story(
  'He sells 10 to the wrong shop, which takes them in, and corrects it',
  () => {
    const { sent, purchase } = trade();
    // His bill moves first, then the first shop cancels its own purchase by its id, and the other
    // shop takes the goods in. The card with its cost is expected to stay, though no jacket is
    // left here.
    const moved = correctSent(sent, { to: THERE });
    cancelBought({ id: purchase, kind: 'purchase', form: {} });
    unpack(moved, { at: THERE });
  },
  right(come(10, { at: THERE }), card()),
);
story(
  '2 of 10 are faulty, and go back',
  () => {
    trade();
    isHeard('the wholesaler', () => giveBack({ jacket: 2 }));
  },
  right(come(8), card()),
);
story(
  '2 of 10 paid ones go back, and 2 others come',
  () => {
    trade({ paid: 500 }, { pay: { cash: 500 } });
    giveBack({ jacket: 2 });
    // The debt comes out at 0: 500 bought, 500 paid, 100 given back and 100 for the new ones.
    unpack(send(jackets(2)));
  },
  right(come(10), card(), paid(500)),
);
story(
  '2 of 10 go back, but he finds one',
  () => {
    trade();
    const purBillId = giveBack({ jacket: 2 });
    // giveBack returns the id of the shop's bill, but correctSent needs the one in his books. This
    // record leads from one to the other; the rest of the Sent is put together by hand, with -2 as
    // the number to be corrected to -1.
    const [{ billId: id }] = records('receiptDone', { purBillId }, { unitId: 1 } as never);
    unpack(correctSent({ ...jackets(-2), id, kind: 'sale' }, jackets(-1)));
  },
  right(come(9), card()),
);
story(
  '5 of 10 go back at the season’s end, for half of their price',
  () => {
    trade();
    // Worth falls by the cost, 5 times 50, but the debt by the agreed 25 each: 500 - 125 = 375.
    giveBack({ jacket: 5 }, 25);
  },
  right(come(5, { money: 375 }), card()),
);

// --- Orders ---------------------------------------------------------------------------------------

story(
  'From a phone the shop asks for 10',
  () => isHeard('the wholesaler', () => askFor({ jacket: 10 })),
  'asked here 10',
);
story(
  'It scans the label on a jacket to ask for one more',
  () => {
    trade();
    const [{ barcode }] = records('dres_style_detail', { tenantSpuId: shop.goods.jacket }, {
      unitId: 1,
    } as never);
    const suppId = partners.get('the wholesaler')?.suppId;
    const { rows } = ask('vx-rofa-chain-spu-getChainSpuByBarcode', { suppId, barcode });
    // The barcode comes from the shop's own card, yet the supplier's goods must be found by it,
    // and exactly one of them.
    expect(rows).toMatchObject([{ name: 'jacket' }]);
    unpack(sendAsked(askFor({ jacket: 1 }), { jacket: 1 }));
  },
  right(come(11), card()),
);
story(
  'It asks for 30, and he sends the 20 that he has',
  () => {
    // Nothing is listed as asked in the expected figures, so the 10 that he doesn't send must not
    // stay open.
    unpack(sendAsked(askFor({ jacket: 30 }), { jacket: 20 }));
  },
  right(come(20), card()),
);
story(
  '10 are ordered with 200 paid; first 4 come, then 6',
  () => {
    // The deposit is noted with the order in both books. The deliveries bring no payment of their
    // own, so the 200 count once, and 300 are still owed.
    const { his } = orderAt(jackets(10, { paid: 200 }));
    unpack(deliver(his, 4));
    unpack(deliver(his, 6));
  },
  right(come(10), card(), paid(200)),
);
story(
  'Of them 6 come; the others can’t be had, and both end the order',
  () => {
    // An order has one id in each book, and each side ends it by its own. For 6 pieces 300 are
    // due, of which the deposit leaves 100.
    const { his, own } = orderAt(jackets(10, { paid: 200 }));
    unpack(deliver(his, 6));
    isHeardByShop(() => act('the wholesaler', 'vx-rofa-orderDone', { id: his.id }));
    finishThere({ id: own, kind: 'purchaseOrder', form: {} });
  },
  right(come(6), card(), paid(200)),
);

story(
  'An order says 500 for 50; he sees it as he sends the goods',
  () => unpack(deliver(orderAt(jackets(10, { price: 500 })).his, 10, 50)),
  right(come(10), card()),
);

function isHeardByShop(deed: () => unknown) {
  const messages = () => ask('vx-rofa-message-findMsgList', { pageSize: 0 }).total as number;
  const before = messages();
  deed();
  expect(messages()).toBeGreaterThan(before);
}

const proposals = (): Form[] =>
  ask('vx-rofa-chain-spu-listReplenishmentProposal', {
    suppId: partners.get('the wholesaler')?.suppId,
  }).rows;

story(
  '10 are sold in a month; the shop stocks up for 15 days, and asks for what is proposed',
  () => {
    trade();
    sell({ goods: { jacket: 10 }, to: 'nobody' });
    daysLater(1);
    ask('vx-rofa-chain-askRule-save', { planDays: 15 });
    const [{ proposalNum }] = proposals();
    // 10 sold in 30 days make 5 for 15 days, and none are left in stock to take off. Once these 5
    // have come, nothing more may be proposed.
    expect(proposalNum).toBe(5);
    unpack(sendAsked(askFor({ jacket: proposalNum }), { jacket: proposalNum }));
    expect(proposals()).toEqual([]);
  },
  right(come(15), card(), ...Array.from({ length: 10 }, () => sold('jacket'))),
);

// --- Connecting and parting -----------------------------------------------------------------------

const part = () =>
  act('the owner', 'vx-rofa-chain-link-unbind', {
    chainUniCode: partners.get('the wholesaler')?.chainUniCode,
  });

story(
  'The shop parts from him, and pays the 500 that it owes',
  () => {
    trade();
    isHeard('the wholesaler', part);
    // The debt outlives the connection: after parting, both sides can still book the 500, and it
    // ends at 0 in either book.
    paySupplier(500, 'the wholesaler');
    collectAt('the wholesaler', HERE, 500);
  },
  right(come(10), card(), paid(500)),
);
story(
  'It parts from him, and connects again',
  () => {
    trade();
    part();
    connect('the wholesaler');
    unpack(send(jackets(1)));
    // Connecting again must find the old supplier, not add a second one of the same name. The 11th
    // jacket joins the 10 on their old card as well.
    expect(ask('vx-mdm-fetchSupplierList', { searchToken: 'the wholesaler' }).total).toBe(1);
  },
  right(come(11), card()),
);

// --- The head office ------------------------------------------------------------------------------

const sweaters = (num: number, more: Partial<Sending> = {}): Sending => ({
  goods: { sweater: num },
  from: 'the head office',
  ...more,
});
const ofOffice = { from: 'the head office' } as const;

story(
  '10 sweaters come, and half of them are paid by card',
  () => unpack(send(sweaters(10, { paid: 250 })), { pay: { card: 250 } }),
  right(come(10, ofOffice), card('sweater'), paid(250, { ...ofOffice, by: 'card' })),
);
story(
  '10 come, and the head office takes 2 back',
  () => {
    unpack(send(sweaters(10)));
    // A negative sending is how the head office takes goods back by itself; the shop unpacks it
    // like any parcel, and its stock falls to 8.
    unpack(send(sweaters(-2)));
  },
  right(come(8, ofOffice), card('sweater')),
);
/**
 * The price and the shop repeat the defaults of giveBack, just to reach the bill type behind them,
 * which differs from a wholesaler's return.
 */
const giveBackToOffice = (num: number) =>
  giveBack({ sweater: num }, 50, 'the head office', HERE, BillRecordType.NormalBill);
story(
  'one of 10 is missing and goes back, and the head office takes it off no second time',
  () => {
    const sent = send(sweaters(10));
    unpack(sent);
    giveBackToOffice(1);
    // The returned sweater has already brought him from 10 to 9. Correcting the bill to 9 as well
    // would take the same piece off twice, so it must be refused.
    expect(() => correctSent(sent, sweaters(9))).toThrow(/came back on/);
  },
  right(come(9, ofOffice), card('sweater')),
);
story(
  'one of 10 is missing, and the head office has taken it off before it goes back',
  () => {
    const sent = send(sweaters(10));
    unpack(sent);
    const corrected = correctSent(sent, sweaters(9));
    // Here the correction came first, so the missing piece is settled by unpacking the bill once
    // more. A return on top of it must be refused, or 8 would be left.
    expect(() => giveBackToOffice(1)).toThrow(/Take it into stock again/);
    unpack(corrected);
  },
  right(come(9, ofOffice), card('sweater')),
);
story(
  'one of 10 goes back, and is kept after all',
  () => {
    unpack(send(sweaters(10)));
    cancelBought({ id: giveBackToOffice(1), kind: 'purchase', form: {} });
  },
  right(come(10, ofOffice), card('sweater')),
);
story(
  '10 come, 4 go on to the other shop, and it sells one',
  () => {
    unpack(send(sweaters(10)));
    // Moving goods between the shops leaves the debt to the head office alone. Of the worth of
    // 500, 200 go over, and the sale there takes 50 of them.
    receive(sendOver({ sweater: 4 }));
    sellThere({ sweater: 1 });
  },
  right(
    come(10, ofOffice),
    card('sweater'),
    { 'stock of sweater': -4, worth: -200, 'stock of sweater there': 4, 'worth there': 200 },
    sold('sweater', ' there'),
  ),
);
story(
  '10 come with the head office’s labels, and the till scans one',
  () => {
    unpack(send(sweaters(10)));
    // The label is read in the head office's books, under its own unit, and then looked up in the
    // shop's. It must lead to the shop's sweater and to nothing else.
    const session = { unitId: partners.get('the head office')?.unitId } as never;
    const [{ id }] = records('dres_style', { name: 'sweater' }, session);
    const [{ barcode }] = records('dres_style_detail', { tenantSpuId: id }, session);
    const scanned = records('dres_style_detail', { barcode }, { unitId: 1 } as never);
    expect(scanned.map(({ tenantSpuId }) => tenantSpuId)).toEqual([shop.goods.sweater]);
    sellOne('sweater');
  },
  right(come(10, ofOffice), card('sweater'), sold('sweater')),
);

// --- The shops among themselves -------------------------------------------------------------------

/** The other shop asks for coats here, and gets some of them at a time. */
function askOver(num: number, sent: number[]) {
  const lines = (goods: number) => [
    { tenantSpuId: shop.goods.coat, colorId: 1, sizeId: 8, num: goods },
  ];
  const wanted = { targetShopId: HERE, billDetails: lines(num) };
  const { val } = act('the owner', 'vx-inv-askBill-saveBill', wanted, THERE);
  // Each part leaves on a bill of its own and is received before the next one goes. [3] for 4
  // wanted is sent as type 2, [2, 2] as type 1.
  for (const part of sent) {
    const details = lines(part).map((line) => ({ ...line, otherShopId: THERE }));
    const { val: id } = act('the owner', 'vx-inv-move-out-bill-saveFromAskSum', {
      hashKey: randomUUID(),
      askBillIds: [val],
      // Only whoever answers it alone ends what he doesn't send.
      main: { srcType: sent.length > 1 ? 1 : 2 },
      details,
    });
    receive(id);
  }
}
const moved = (num: number) => ({
  'stock of coat': -num,
  worth: -50 * num,
  'stock of coat there': num,
  'worth there': 50 * num,
});

story('The other shop asks for 4 coats, and gets 3', () => askOver(4, [3]), right(moved(3)));
story('It asks for 4, and gets 2 now and 2 later', () => askOver(4, [2, 2]), right(moved(4)));
story(
  'Each shop sells a coat',
  () => {
    sellOne('coat');
    sellThere({ coat: 1 });
  },
  right(sold(), sold('coat', ' there')),
);
story(
  '4 go to the owner’s other business, which has such coats, too',
  () => {
    // A login of its own, because changing the unit switches this session to the other business,
    // while the owner's deeds go on in the first one.
    const other = logIn();
    other.ask('vx-mdm-rofa-change-unit', { unitId: 2, shopId: 21 });
    const enter = (name: string): number =>
      other.ask('vx-dres-saveGoods', {
        spuCommonDto: { name, colorIds: '1', sizeIds: '8', stdprice1: 90 },
        spuExtraDto: { isPublic: 1 },
      }).val;
    const [dress, coat] = ['dress', 'coat'].map(enter);
    const billDetails = [{ tenantSpuId: shop.goods.coat, colorId: 1, sizeId: 8, commitNum: 4 }];
    act('the owner', 'vx-inv-chain-move-out-bill-save', { otherShopId: 21, billDetails });
    const [{ id }] = other.ask('vx-inv-chain-move-bill-list', { inOutType: 2 }).rows;
    other.ask('vx-inv-chain-move-bill-confirm', { id });
    const { rows } = other.ask('vx-dres-spu-list', { flag: 1, shopId: 21, pageSize: 0 });
    const stockOf = (style: number) => rows.find((row: Form) => row.id === style).invNum;
    // The dress is there to show that the 4 pieces land on the goods of the right name, not just
    // on any.
    expect([stockOf(dress), stockOf(coat)]).toEqual([0, 4]);
  },
  'stock of coat -4, worth -200',
);

// --- Customers of both shops ----------------------------------------------------------------------

const boughtThere = {
  'stock of coat there': -1,
  'worth there': -50,
  'sales there': 100,
  'cost of goods there': 50,
  'profit there': 50,
};

// She pays from her balance, so no drawer changes there: 200 - 100 leaves 100, and the money stays
// in the drawer here.
story(
  'Anna recharges 200 here, and buys a coat there with it',
  () => {
    recharge({ cash: 200 });
    sellThere({ coat: 1 }, { to: 'Anna', own: 100 });
  },
  right(boughtThere, { drawer: 200, balance: 100, points: 100 }),
);
story(
  'The same where each shop has its own customers, and the other one takes her over',
  () => {
    const data = [{ ownerId: 1, code: 'client_search_diffby_shop', val: '1' }];
    act('the owner', 'vx-config-saveSystemParam', { ownerKind: '7', data });
    recharge({ cash: 200 });
    // Taking her over must neither double nor lose her balance, so the expected change is the same
    // as in the story before.
    act('the owner', 'vx-mdm-syncCustToCurrShop', { id: shop.customers.Anna }, THERE);
    sellThere({ coat: 1 }, { to: 'Anna', own: 100 });
  },
  right(boughtThere, { drawer: 200, balance: 100, points: 100 }),
);
const coats: Goods = { coat: 1 };
story(
  'She owes a coat here, and pays it there',
  () => {
    // Without payment she owes the 100. As sold counts them into the drawer here, the expectation
    // takes them out again and puts them into the drawer there.
    sell({ goods: coats, pay: {} });
    const [way] = payways({ cash: 100 });
    const main = {
      ...head(THERE),
      compId: shop.customers.Anna,
      srcType: 8,
      totalNum: 0,
      totalMoney: 0,
    };
    // The account is written after the spread, so that the money goes into the other shop's
    // drawer, whichever one payways has filled in.
    act(
      'the owner',
      'vx-rofa-saveBill',
      {
        isPend: '0',
        main: { ...main, mainDiscount: 1, payways: 100 },
        details: [],
        payways: [{ ...way, accountId: shop.accounts['drawer there'] }],
        fin: { balance: 100 },
      },
      THERE,
    );
  },
  right(sold(), { drawer: -100, 'drawer there': 100, points: 100 }),
);
story(
  'She brings a coat of here back there',
  () => {
    sell({ goods: coats });
    // The coat stays in the other shop's stock, and the money leaves that shop's drawer. No points
    // are expected, since the sale's and the return's cancel out.
    sellThere({ coat: -1 }, { to: 'Anna' });
  },
  right(sold(), {
    'stock of coat there': 1,
    'worth there': 50,
    'drawer there': -100,
    'sales there': -100,
    'cost of goods there': -50,
    'profit there': -50,
  }),
);
