/*
 * Lets four shops trade at random for seven days and compares the stock in the books with a tally
 * kept beside them at the end of each day. The deeds go through the server's methods by ask or
 * post, and each books in the tally what ought to come of it. openChain holds what they share: the
 * four logins, the tally and the list of goods under way. One business has its purchase prices
 * replaced by a recognisable number, which the replies to the other one are searched for. Open
 * sales have to be settled after the last day, before balances, sale prices and transfer totals
 * are compared.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { TransfersTypes } from '../../src/bill/history/transfers/TransfersTypes';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import type { Form, Session } from '../core/people/session';
import { seededRandom } from '../core/random';
import { total } from '../core/records/ledger';
import { get, insert, type Rec, records, roundMoney, update } from '../core/records/record';
import { makeAccounts } from '../demo/seedUnit';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { sendingForm } from './sendingForm';
import { buyerAt, joinUpstream, type Upstream, upstreamsOf } from './upstreams';

/**
 * WEEKS is the number of seeds and FROM the first of them: WEEKS=3 with FROM=40 plays weeks 40, 41
 * and 42. A week that failed is played alone with WEEKS=1 and its number as FROM.
 */
const COUNT = Number(process.env.WEEKS ?? 2);
const FROM = Number(process.env.FROM ?? 1);
const DAYS = 7;
const STEPS = 20;

/** What goods cost one of the businesses: no other number is as long, not even a barcode. */
const SECRET = 2e13;
/**
 * 2e13 is written with fourteen digits, and so are small multiples such as 6e13 for three pieces.
 * The lookbehind passes over digits after a point or a letter, so the long tail of a fraction like
 * 0.30000000000000004 is no false alarm.
 */
const SECRET_TOLD = /(?<![\w.])\d{14,}/;

/**
 * For reading and writing records directly, beside the requests that a logged-in person sends. The
 * user's id follows from the unit: 101 for business 1, 201 for business 2.
 */
const at = (unitId: number, shopId: number): Session => ({
  id: '',
  unitId,
  shopId,
  userId: unitId * 100 + 1,
  isBoss: true,
  origin: '',
});

/** Two businesses with two shops each: either supplies the other, and they pass goods on. */
beforeEach(() => {
  openTestShop();
  const second = at(2, 22);
  // The fourth shop is a copy of shop 21 under an id of its own, so it has the same settings to
  // start with.
  const { id: _id, ...first } = get('shop', 21, second);
  const shop = insert('shop', { ...first, id: 22, shopId: 22, name: '中山路店' }, second);
  makeAccounts({ session: second, shops: [shop], uniCode: '' });
  // Shop 22 has only just been added, so the authorizations of the second business are made to
  // name it too before workIn changes to it.
  for (const { id } of records('authorization', {}, second)) {
    update('authorization', id, { shopIds: '21,22' }, second);
  }
  // Once in each direction: business 2 supplies shops 11 and 12, business 1 supplies shops 21 and
  // 22. linkOf finds these links again.
  joinUpstream('link', 2, [11, 12], at(1, 11));
  joinUpstream('link', 1, [21, 22], at(2, 21));
});
afterEach(closeTestShop);

interface Sku {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
}

/** Pieces by their barcodes: each business has ids of its own for the same goods. */
type Pieces = [barcode: string, num: number][];

/** Goods under way, as the test remembers them. */
interface Sent {
  /**
   * Within one business both sides share a single bill; between two businesses each side has its
   * own, and goOn picks the methods by this.
   */
  kind: 'own' | 'chain';
  /** As the sender and as the receiver know it. */
  ids: [number, number];
  from: Shop;
  to: Shop;
  pieces: Pieces;
  /**
   * Cancelling leads from sent to gone. Rolling back leads from received to gone within one
   * business, but back to sent between two. Nothing leads out of gone.
   */
  state: 'sent' | 'received' | 'gone';
}

type Shop = ReturnType<typeof workIn>;

/**
 * Each shop gets a login of its own. With mayKnow false, whatever the server answers to it is
 * searched for the other business's cost.
 */
function workIn(unitId: number, shopId: number, mayKnow: boolean) {
  const person = logIn();
  person.ask('vx-mdm-rofa-change-unit', { unitId, shopId });
  const session = at(unitId, shopId);
  const post = (method: string, form: Form = {}) => {
    const reply = person.post(method, form);
    // The whole reply is searched, refusals with their messages included, and the name of the
    // method is shown if it tells too much.
    if (!mayKnow) expect(JSON.stringify(reply), method).not.toMatch(SECRET_TOLD);
    return reply;
  };
  // For requests that have to succeed: a code other than 0 ends the test. Where a refusal is a
  // fair answer, post is used instead.
  const ask = (method: string, form?: Form): Form => {
    const { code, msg, data } = post(method, form);
    if (code) throw new Error(`${method}: ${msg}`);
    return data;
  };
  return { unitId, shopId, session, post, ask };
}

/**
 * A barcode that the shop's business doesn't have makes this throw, as there is no first record to
 * take apart.
 */
const skuOf = (barcode: string, { session }: Shop): Sku => {
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', { barcode }, session);
  return { tenantSpuId, colorId, sizeId };
};

/**
 * Both kinds have the same keys, so goOn can look up a step without asking which kind it is.
 * Within one business, save and change are the same method; the id in the form makes it a change.
 */
const METHODS = {
  own: {
    save: 'vx-rofa-saveTransfersBill',
    change: 'vx-rofa-saveTransfersBill',
    cancel: 'vx-inv-move-out-bill-cancel',
    receive: 'vx-inv-move-in-bill-receive',
    rollBack: 'vx-inv-move-in-bill-cancel',
    read: 'vx-inv-move-out-bill-getBeanById',
    print: 'vx-printer-transfersPrint',
  },
  chain: {
    save: 'vx-inv-chain-move-out-bill-save',
    change: 'vx-inv-chain-move-bill-edit',
    cancel: 'vx-inv-chain-move-bill-cancel',
    receive: 'vx-inv-chain-move-bill-confirm',
    rollBack: 'vx-inv-chain-move-bill-revoke',
    read: 'vx-inv-chain-move-bill-detail',
    print: 'vx-printer-chainTransfersPrint',
  },
};

function openChain(seed: number) {
  // Choices are drawn from this one source in a fixed order, so a seed brings back the same week.
  // An additional draw anywhere shifts what follows it.
  const random = seededRandom(seed);
  // Odd seeds give business 2 the secret and even ones business 1, so the two default weeks cover
  // both directions.
  const secretive = 1 + (seed % 2);
  const shops = [
    [1, 11],
    [1, 12],
    [2, 21],
    [2, 22],
  ].map(([unitId, shopId]) => workIn(unitId, shopId, unitId === secretive));
  // Read from business 2 but used for the shops of both, so the barcodes have to exist in business
  // 1 as well.
  const barcodes = records('dres_style_detail', {}, shops[2].session)
    .slice(0, 12)
    .map(({ barcode }) => String(barcode));
  const owner = shops.find(({ unitId }) => unitId === secretive) as Shop;
  for (const kind of ['dres_style', 'dres_shop_sku'] as const) {
    for (const { id } of records(kind, {}, owner.session)) {
      update(kind, id, { purPrice: SECRET }, owner.session);
    }
  }

  // --- What the test remembers ---------------------------------------------------------------------

  const stock = new Map<string, number>();
  const keyOf = (shopId: number, { tenantSpuId, colorId, sizeId }: Sku) =>
    [shopId, tenantSpuId, colorId, sizeId].join();
  const inBooks = (key: string) => {
    const [shopId, ...sku] = key.split(',').map(Number);
    return total('stock', shopId, ...(sku as [number, number, number]));
  };
  for (const shop of shops) {
    for (const barcode of barcodes) {
      const key = keyOf(shop.shopId, skuOf(barcode, shop));
      stock.set(key, inBooks(key));
    }
  }
  const addSku = (shop: Shop, sku: Sku, num: number) => {
    const key = keyOf(shop.shopId, sku);
    stock.set(key, roundMoney((stock.get(key) ?? 0) + num));
  };
  const add = (shop: Shop, pieces: Pieces, direction: 1 | -1) => {
    for (const [barcode, num] of pieces) addSku(shop, skuOf(barcode, shop), direction * num);
  };

  const sent: Sent[] = [];
  const somePieces = (): Pieces => {
    // Starting no later than the third from the end leaves room for three: of twelve barcodes, a
    // run from index 9 takes 9, 10 and 11.
    const start = random.int(0, barcodes.length - 3);
    return barcodes
      .slice(start, start + random.int(1, 3))
      .map((barcode) => [barcode, random.int(1, 5)]);
  };
  // The barcodes are turned into the ids of the shop that sends the form. The three amounts are
  // equal, so the same lines serve sales, requests and transfers.
  const linesOf = (pieces: Pieces, shop: Shop) =>
    pieces.map(([barcode, num]) => {
      const sku = skuOf(barcode, shop);
      return { ...sku, spuId: sku.tenantSpuId, num, commitNum: num, actualMoveNum: num };
    });
  // The other side's id for the same paper, read in the books of the side whose id is given.
  const twinOf = (kind: 'chainTransfer' | 'requisition', id: number, { session }: Shop) =>
    get(kind, id, session).twinId as number;

  // --- What people do --------------------------------------------------------------------------------

  function sell(shop: Shop) {
    const pieces = somePieces();
    // Three pieces come to 297, and the cash payment below is the sum of such lines, so the sale
    // leaves nothing owed.
    const details = linesOf(pieces, shop).map((line) => ({
      ...line,
      price: 99,
      realPrice: 99,
      money: 99 * line.num,
    }));
    const totalMoney = details.reduce((sum, { money }) => sum + money, 0);
    const [cash] = records('account', { shopId: shop.shopId, name: '现金' }, shop.session);
    shop.ask('vx-rofa-saveBill', {
      isPend: 0,
      main: { hashKey: randomUUID(), shopId: shop.shopId, compId: 0, totalMoney },
      details,
      payways: [{ typeId: 1, accountId: cash.id, money: totalMoney, payFlag: 1, tallyType: 1 }],
      fin: { balance: 0 },
    });
    add(shop, pieces, -1);
  }

  function transfer(from: Shop) {
    const to = random.pick(shops.filter((shop) => shop !== from));
    const kind = to.unitId === from.unitId ? 'own' : 'chain';
    const pieces = somePieces();
    const form = { otherShopId: to.shopId, billDetails: linesOf(pieces, from) };
    const { val: id } = from.ask(METHODS[kind].save, form);
    const there = kind === 'own' ? id : twinOf('chainTransfer', id, from);
    sent.push({ kind, ids: [id, there], from, to, pieces, state: 'sent' });
    // The goods leave the sender's stock at once. The receiver's grows only when goOn takes them
    // in, so in between neither shop has them.
    add(from, pieces, -1);
  }

  /** One shop asks, the other sends what it likes of it. */
  function answer(from: Shop) {
    const to = random.pick(shops.filter((shop) => shop.unitId !== from.unitId));
    const wanted = somePieces();
    const { val } = to.ask('vx-inv-chain-move-ask-bill-save', {
      targetShopId: from.shopId,
      details: linesOf(wanted, to),
    });
    // A request moves no goods, so calling it back leaves the tally alone.
    if (random.chance(0.2)) return to.ask('vx-inv-chain-move-ask-cancel', { id: val });
    // Drops some of the first pieces but keeps at least the last: of three wanted, three, two or
    // one are sent.
    const pieces = wanted.slice(random.int(0, wanted.length - 1));
    const form = { id: twinOf('requisition', val, to), details: linesOf(pieces, from) };
    const { val: id } = from.ask('vx-inv-chain-move-ask-bill-convertToChainMoveBill', form);
    const ids: Sent['ids'] = [id, twinOf('chainTransfer', id, from)];
    sent.push({ kind: 'chain', ids, from, to, pieces, state: 'sent' });
    add(from, pieces, -1);
  }

  /** What is under way is changed, called back or taken in, and what was taken in goes back. */
  function goOn() {
    const one = random.pick(sent);
    if (!one) return;
    const { kind, from, to, ids, pieces, state } = one;
    // Receiving stands here twice, so that more goods arrive and there is more to roll back.
    const step = random.pick(['change', 'cancel', 'receive', 'receive', 'rollBack'] as const);
    const isSender = step === 'change' || step === 'cancel';
    const now = somePieces();
    const form = {
      id: ids[isSender ? 0 : 1],
      ...(step === 'change' && { otherShopId: to.shopId, billDetails: linesOf(now, from) }),
    };
    const { post } = isSender ? from : to;
    const asked = post(METHODS[kind][step], form);
    // A part of it was sold.
    const isAsked = asked.code === NEEDS_CONSENT;
    // The server's question goes back to it as the consent, with the form otherwise unchanged.
    const { code } = isAsked ? post(METHODS[kind][step], { ...form, consent: asked.msg }) : asked;
    const isDue = state === (step === 'rollBack' ? 'received' : 'sent');
    // Steps that don't fit the state are tried on purpose and must be refused: receiving twice,
    // say, or cancelling what has arrived.
    expect(code === 0, `${METHODS[kind][step]} of what is ${state}`).toBe(isDue);
    if (!isDue) return;
    if (step === 'receive') {
      add(to, pieces, 1);
      one.state = 'received';
    } else if (step === 'rollBack') {
      add(to, pieces, -1);
      // Another business can still take it in.
      if (kind === 'own') add(from, pieces, 1);
      one.state = kind === 'own' ? 'gone' : 'sent';
    } else {
      // The old pieces come back before the new ones leave: a change from 5 to 2 of the same goods
      // gives the sender 3.
      add(from, pieces, 1);
      one.state = step === 'cancel' ? 'gone' : 'sent';
      one.pieces = now;
      if (step === 'change') add(from, now, -1);
    }
  }

  const linkOf = (buyer: Shop) =>
    upstreamsOf(buyer.session, 'link').find(({ upUnitId }) => upUnitId < 3) as Upstream;

  /** One business sells to a shop of the other, or changes or withdraws such a sale. */
  function supply(seller: Shop) {
    const buyer = random.pick(shops.filter((shop) => shop.unitId !== seller.unitId));
    const customer = buyerAt(linkOf(buyer), buyer.session);
    const asked = { compId: customer.id, shopId: seller.shopId, flag: 1 };
    // Each sale has a chance of one in five until one is hit, so with three of them an old one is
    // taken up in about half the cases.
    const former = records('sale', asked, seller.session).find(() => random.chance(0.2));
    // Has to be read before the sale is withdrawn or saved anew, since the old pieces go back into
    // stock at the end in both cases.
    const formerLines = former
      ? (seller.ask('vx-rofa-getBillFull', { id: former.id, isPend: 0 }).details as (Sku & Form)[])
      : [];
    const isWithdrawn = former && random.chance(0.3);
    if (isWithdrawn) seller.ask('vx-rofa-cancellationBill', { id: former.id });
    else {
      const pieces = somePieces();
      const goods = pieces.map(([barcode, num]): [Form, number] => [skuOf(barcode, seller), num]);
      // Without a former sale both stay undefined and a new one is saved.
      const { id, ver }: Partial<Rec> = former ?? {};
      seller.ask('vx-rofa-saveBill', sendingForm(goods, customer, seller.session, { id, ver }));
      add(seller, pieces, -1);
    }
    for (const line of formerLines) addSku(seller, line, line.num);
  }

  const LIST = 'vx-rofa-chain-link-getLinkDistBillList';
  const DETAIL = 'vx-rofa-chain-pur-distBill-detail';

  /** What a purchase put into the shop's stock. */
  const takenIn = (buyer: Shop, id: number) =>
    buyer.ask('vx-rofa-loadOrderDetail', { id }).details as (Sku & Form)[];

  // Returns false when nothing is waiting, which ends the loop in settle.
  function takeIn(buyer: Shop) {
    const { chainUniCode } = linkOf(buyer);
    const waiting = (buyer.ask(LIST, { flag: 1, pageSize: 0 }).rows as Form[]).filter(
      (row) => row.chainUniCode === chainUniCode,
    );
    const row = random.pick(waiting);
    if (!row) return false;
    const { distBillId, purBillId } = row;
    const { main, details, codeRepeatMap } = buyer.ask(DETAIL, { distBillId, chainUniCode });
    // Style codes that the buyer already has are bound to his own style of that code.
    const same = Object.entries(codeRepeatMap as Record<string, Form>).map(
      ([code, { tenantSpuId }]) => [code, { type: 'bind', tenantSpuId }],
    );
    // A bill taken in before is replaced by its newer state, so its old lines are taken off, and
    // read before saving changes them.
    for (const line of purBillId ? takenIn(buyer, purBillId) : []) addSku(buyer, line, -line.num);
    const { val } = buyer.ask('vx-rofa-savePurchaseBill', {
      main: {
        srcType: BillRecordType.WrStockIn,
        hashkey: randomUUID(),
        shopId: buyer.shopId,
        partnerBillId: distBillId,
        partnerBillNo: main.billNo,
        distBillVer: main.distBillVer,
        chainUniCode,
        totalMoney: main.totalMoney,
      },
      details,
      codeRepeatStrategy: Object.fromEntries(same),
      payways: [],
      fin: { balance: 0 },
    });
    // Read back from the saved purchase, since these lines carry the buyer's own ids.
    for (const line of takenIn(buyer, val)) addSku(buyer, line, line.num);
    return true;
  }

  /** The shop follows where the other one has taken a sale back. */
  function giveUp(buyer: Shop) {
    const rows = buyer.ask(LIST, { flag: 2, pageSize: 0 }).rows as Form[];
    for (const { purBillId } of rows.filter(({ withdrawnFlag }) => withdrawnFlag)) {
      // The lines are read while the purchase still stands; then it is cancelled.
      for (const line of takenIn(buyer, purBillId)) addSku(buyer, line, -line.num);
      buyer.ask('vx-rofa-cancelPurchaseBill', { id: purBillId });
    }
  }

  /** Looks at everything that has to do with the other business, and prints what goes there. */
  function lookAround(shop: Shop) {
    const all = { pageSize: 0 };
    for (const inOutType of Object.values(TransfersTypes)) {
      const { rows: transfers } = shop.ask('vx-inv-chain-move-bill-list', { ...all, inOutType });
      for (const { id } of transfers.slice(0, 1)) {
        shop.ask(METHODS.chain.read, { id });
        const { content } = shop.ask(METHODS.chain.print, { id, printerType: 280 });
        // Searched for both businesses: the paper goes to the other one, even if the shop that
        // prints it may know the cost.
        expect(content).not.toMatch(SECRET_TOLD);
      }
      const asked = shop.ask('vx-inv-chain-move-ask-bill-list', { ...all, type: inOutType });
      for (const { id } of (asked.rows as Form[]).slice(0, 1)) {
        shop.ask('vx-inv-chain-move-ask-bill-detail', { id });
      }
    }
    const { chainUniCode, suppId } = linkOf(shop);
    for (const { distBillId } of (shop.ask(LIST, all).rows as Form[]).slice(0, 1)) {
      // A refusal is allowed here, but post still searches the reply.
      shop.post(DETAIL, { distBillId, chainUniCode });
      shop.post('vx-rofa-chain-pur-distBill-diff', { distBillId, chainUniCode });
    }
    const offered = shop.ask('vx-rofa-chain-spu-getChainSpuList', { suppId, ...all })
      .rows as Form[];
    // An empty list would tell no secret either, and the search would prove nothing.
    expect(offered.length).toBeGreaterThan(0);
    const spuIds = offered.map(({ id, spuId = id }) => spuId).join();
    shop.ask('vx-rofa-chain-spu-inv', { suppId, spuIds });
    for (const method of [
      'vx-rofa-chain-link-list',
      'vx-rofa-chain-shop-list',
      'vx-rofa-message-findMsgList',
      'vx-rofa-todo-list',
      'vx-rofa-ticketBrief-list',
      'vx-dres-spu-list',
    ]) {
      shop.ask(method, all);
    }
  }

  function liveDay() {
    for (let step = 0; step < STEPS; step += 1) {
      const deed = random.pick([sell, transfer, answer, goOn, goOn, goOn, supply, takeIn]);
      deed(random.pick(shops));
    }
    for (const shop of shops) lookAround(shop);
    // Both lists follow the order in which the keys were added, so a difference shows the shop and
    // goods it belongs to.
    expect([...stock.keys()].map((key) => [key, inBooks(key)])).toEqual([...stock]);
  }

  /** Nothing that one of them has sold or withdrawn is left open by the other. */
  function settle() {
    for (const shop of shops) {
      // Each bill taken in leaves the waiting list, so this goes on until none is left.
      while (takeIn(shop));
      giveUp(shop);
    }
  }

  /** By how much the books of each buyer and of his seller differ. */
  const difference = () =>
    [shops.slice(0, 2), shops.slice(2)].map((buyers) => {
      const link = linkOf(buyers[0]);
      const there = buyers.map(({ session }) => total('balance', buyerAt(link, session).id));
      // The supplier's balance in the buyer's books against the two customers that the shops are
      // in the seller's: 500 against 300 and 200 gives 0.
      return roundMoney(total('balance', link.suppId) - there[0] - there[1]);
    });

  const salePrices = () =>
    [shops[0], shops[2]].map((shop) =>
      barcodes.map((barcode) => {
        const { tenantSpuId } = skuOf(barcode, shop);
        return get('dres_style', tenantSpuId, shop.session).stdprice1;
      }),
    );

  /** Pieces of what went from one to the other, as both have them. */
  const moved = () =>
    sent.map(({ kind, ids, from, to }) => [
      from.ask(METHODS[kind].read, { id: ids[0] }).totalNum,
      to.ask(METHODS[kind].read, { id: ids[1] }).totalNum,
    ]);

  return { liveDay, settle, difference, salePrices, moved };
}

test.each(Array.from({ length: COUNT }, (_, place) => FROM + place))(
  'whatever two businesses with four shops do in week %d, their books agree, and neither knows what goods cost the other',
  (seed) => {
    const { liveDay, settle, difference, salePrices, moved } = openChain(seed);
    // Compared with the start and not with zero, so only what the week itself changed counts.
    const before = [difference(), salePrices()];
    for (let day = 0; day < DAYS; day += 1) liveDay();
    settle();
    expect([difference(), salePrices()]).toEqual(before);
    for (const [there, here] of moved()) expect(here).toBe(there);
  },
);
