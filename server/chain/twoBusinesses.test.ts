/*
 * Plays random lives of a wholesaler (unit 2) and two shops (unit 1) who send, correct, move, take
 * in, give back and cancel each other's bills. After each step the gap between both sides' books
 * must be what it was before, and whoever the deed concerned must have got a message. Deeds push
 * their reversal onto a shared list; at the end it is run backwards, and stock and balances must
 * be as at the start.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { principalOf } from '../bill/billMoney';
import type { Form, Session } from '../core/people/session';
import { seededRandom } from '../core/random';
import { sum } from '../core/records/amounts';
import { rows, value } from '../core/records/db';
import { total } from '../core/records/ledger';
import { find, get, insert, type Rec, records, roundMoney } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { sendingForm } from './sendingForm';
import { buyerAt, joinUpstream, upstreamsOf } from './upstreams';

/**
 * LIVES is the number of seeds and FROM the first of them: LIVES=1 with FROM=7 plays life 7 alone,
 * which is how to repeat a life that failed.
 */
const COUNT = Number(process.env.LIVES ?? 12);
const FROM = Number(process.env.FROM ?? 1);
const STEPS = 60;

const { WrReturn, WrStockIn } = BillRecordType;

/**
 * A session for reading records directly, without a login. The user follows from the unit: 101 in
 * unit 1, 201 in unit 2.
 */
const at = (unitId: number, shopId: number): Session => ({
  id: '',
  unitId,
  shopId,
  userId: unitId * 100 + 1,
  isBoss: true,
  origin: '',
});

// The link must exist before openLife runs, since that looks up the upstream and the customer
// records at once.
beforeEach(() => {
  openTestShop();
  joinUpstream('link', 2, [11, 12], at(1, 11));
});
afterEach(closeTestShop);

/**
 * Gives both ways into a shop: ask and post go through the requests of a logged-in person, while
 * session serves to read records directly.
 */
function workIn(unitId: number, shopId: number) {
  const person = logIn();
  person.ask('vx-mdm-rofa-change-unit', { unitId, shopId });
  return { ...person, shopId, session: at(unitId, shopId) };
}
type Shop = ReturnType<typeof workIn>;

const SAVE = 'vx-rofa-savePurchaseBill';

/** A wholesaler with somebody else among his customers, and a business of two shops that he supplies. */
function openLife(seed: number) {
  // Deeds, goods, numbers and prices are all drawn from this one generator. One more or one fewer
  // draw anywhere changes the rest of the life for the same seed.
  const random = seededRandom(seed);
  const seller = workIn(2, 21);
  const shops = [workIn(1, 11), workIn(1, 12)];
  const linkOf = ({ session }: Shop) =>
    upstreamsOf(session, 'link').filter(({ upUnitId }) => upUnitId === 2)[0];
  // Both shops are joined through one upstream record of their unit, so the first shop's link
  // serves for the second too.
  const link = linkOf(shops[0]);
  const buyers = shops.map(({ session }) => buyerAt(link, session));
  const outsider = insert('sc_user_cust', { userName: '别人', traderKind: 2 }, seller.session);
  const customers = [...buyers, outsider];
  const goods = records('dres_style_detail', {}, seller.session).slice(0, 6);

  // --- What both have in their books, and in their lists ---------------------------------------------

  const listed = (shop: Shop, flag = 0): Form[] =>
    shop
      .ask('vx-rofa-chain-link-getLinkDistBillList', { flag, pageSize: 0 })
      .rows.filter(({ chainUniCode }: Form) => chainUniCode === link.chainUniCode);

  // The shop's note of which bill became this purchase, and at what goodsMoney. Notes with a
  // negative flag don't count.
  const takenAs = (purBillId: number, shop: Shop) =>
    records('receiptDone', { purBillId }, shop.session).find(({ flag }) => flag >= 0);

  /** What the shop's lists say that is still to come of the wholesaler's money. */
  const open = () =>
    sum(
      shops.flatMap((shop) =>
        listed(shop).map(({ totalMoney, purBillId, withdrawnFlag, changedFlag, doneFlag }) => {
          // What the shop has already booked for the bill. Taken in at 100 and then changed to
          // 120, it leaves 20 open; withdrawn, it leaves -100; not taken in, it counts in full.
          const before = purBillId ? (takenAs(purBillId, shop)?.goodsMoney ?? 0) : 0;
          if (withdrawnFlag) return -before;
          if (changedFlag) return totalMoney - before;
          return doneFlag ? 0 : totalMoney;
        }),
      ),
    );

  /** What the shops have counted or agreed otherwise than it was sent. */
  const counted = () =>
    sum(
      records('purchase', { compId: link.suppId, flag: 1 }, shops[0].session).map(
        ({ id, totalMoney }) => totalMoney - (takenAs(id, shops[0])?.goodsMoney ?? totalMoney),
      ),
    );

  /** What one side is owed, less what the other's own lists still show as open, never changes by itself. */
  const gap = () =>
    roundMoney(
      total('balance', link.suppId) +
        counted() -
        open() -
        sum(buyers.map(({ id }) => principalOf(id, seller.session))),
    );

  // Sums that are zero at four decimals are left out, so that an entry which came back to zero
  // equals one that never existed. The fixed order makes two readings comparable.
  const ledger = () =>
    rows(
      `SELECT what, a, b, c, d, round(num, 4) num FROM total
       WHERE what IN ('stock', 'balance') AND round(num, 4) <> 0 ORDER BY what, a, b, c, d`,
    );

  const messages = (unitId: number) =>
    value("SELECT count(*) FROM rec WHERE kind = 'message' AND unitId = ?", unitId) ?? 0;

  // --- What people do --------------------------------------------------------------------------------

  const undos: (() => void)[] = [];
  const saleOf = (id: number) => get('sale', id, seller.session);
  // Reads a sale back in the form that saveSale takes, so that it can be saved again as it stands.
  // The money is worked out anew from number and real price.
  const linesOf = (id: number): Form[] =>
    seller
      .ask('vx-rofa-getBillFull', { id, isPend: 0 })
      .details.map(({ tenantSpuId, colorId, sizeId, num, realPrice }: Form) => ({
        tenantSpuId,
        colorId,
        sizeId,
        num,
        price: realPrice,
        realPrice,
        money: roundMoney(num * realPrice),
      }));

  // Makes a new sale when main holds only a customer, and changes one when it holds id and ver as
  // well. The sum comes from the lines, and all of it goes into the balance with a minus sign.
  function saveSale(details: Form[], main: Form) {
    const totalMoney = sum(details.map(({ money }) => money));
    const form = sendingForm([], buyers[0], seller.session, { ...main, totalMoney });
    return seller.post('vx-rofa-saveBill', { ...form, details, fin: { balance: -totalMoney } });
  }

  /** Only a sale of which something has come back stays as it is. */
  function isDone({ msg }: Form) {
    // The only refusal allowed is the one that speaks of returned goods (退回). Any other message
    // fails the life here.
    if (msg) expect(msg).toContain('退回');
    return !msg;
  }

  function changeSale(id: number, details: Form[], compId: number) {
    // The version is read right before saving, because earlier deeds or undos may have changed the
    // bill since the caller saw it.
    const { flag, ver, srcType } = saleOf(id);
    return flag === 1 && isDone(saveSale(details, { id, ver, srcType, compId }));
  }

  const inForce = () => {
    const compIdIn = customers.map(({ id }) => id).join();
    return records('sale', { compIdIn, flag: 1 }, seller.session);
  };

  function send() {
    const pieces = goods.filter(() => random.chance(0.4));
    // If chance picks nothing, the first of the goods is sent, so that no sale is empty. Whole
    // numbers and prices keep the money exact: 3 at 12 is 36.
    const details = (pieces.length ? pieces : [goods[0]]).map(
      ({ tenantSpuId, colorId, sizeId }) => {
        const [num, price] = [random.int(2, 6), random.int(5, 20)];
        const sku = { tenantSpuId, colorId, sizeId };
        return { ...sku, num, price, realPrice: price, money: num * price };
      },
    );
    const { id: compId } = random.pick(customers);
    const { val: id } = saveSale(details, { compId }).data;
    undos.push(() => withdrawn(id));
    return [compId];
  }

  function withdrawn(id: number) {
    // Also run as an undo, when the sale may have been withdrawn by a later deed. Then there is
    // nothing left to do.
    if (saleOf(id).flag !== 1) return false;
    const cancel = (consent?: string) => seller.post('vx-rofa-cancellationBill', { id, consent });
    const reply = cancel();
    // What a buyer owes again is told first.
    return isDone(reply.code === NEEDS_CONSENT ? cancel(reply.msg) : reply);
  }

  /** Another number or price in one line, as he sees it. */
  function correct() {
    const bill = random.pick(inForce());
    if (!bill) return [];
    const { id, compId } = bill;
    const former = linesOf(id);
    const place = random.int(0, former.length - 1);
    const details = former.map((line, index) => {
      if (index !== place) return line;
      // 3 at 10 becomes 4 at 10 or 3 at 11. A returned line of -1 at 10 becomes -2 at 10 or -1 at
      // 9, so the number never reaches zero.
      const [num, price] = random.chance(0.5)
        ? [line.num + Math.sign(line.num), line.price]
        : [line.num, line.price + (line.num < 0 ? -1 : 1)];
      return { ...line, num, price, realPrice: price, money: roundMoney(num * price) };
    });
    if (!changeSale(id, details, compId)) return [];
    // Only the lines go back to what they were; the customer is whoever has the sale when the undo
    // runs.
    undos.push(() => changeSale(id, former, saleOf(id).compId));
    return [compId];
  }

  /** The wrong customer was chosen. */
  function moveToOther() {
    const bill = random.pick(inForce());
    if (!bill) return [];
    const { id, compId } = bill;
    const other = random.pick(customers.filter((customer) => customer.id !== compId));
    if (!changeSale(id, linesOf(id), other.id)) return [];
    // The counterpart to the undo in correct: the customer goes back, with the lines that the sale
    // has by then.
    undos.push(() => changeSale(id, linesOf(id), compId));
    return [compId, other.id];
  }

  function withdraw() {
    const bill = random.pick(inForce());
    return bill && withdrawn(bill.id) ? [bill.compId] : [];
  }

  const cancelled = (id: number, shop: Shop) => {
    // A purchase may be cancelled by a deed and then come up again in the undos, so one no longer
    // in force is passed over.
    if (find('purchase', id, shop.session)?.flag !== 1) return;
    shop.ask('vx-rofa-cancelPurchaseBill', { id });
  };

  const bought = (id: number, shop: Shop): Form[] =>
    shop
      .ask('vx-rofa-loadOrderDetail', { id })
      .details.map(({ tenantSpuId, colorId, sizeId, num, realPrice, money }: Form) => ({
        tenantSpuId,
        colorId,
        sizeId,
        num,
        price: realPrice,
        realPrice,
        money,
      }));

  function takeIn() {
    const shop = random.pick(shops);
    const row = random.pick(listed(shop, 1));
    if (!row) return [];
    const { distBillId, chainUniCode } = row;
    const detail = shop.ask('vx-rofa-chain-pur-distBill-detail', { distBillId, chainUniCode });
    const { main, details } = detail;
    // Where a code of the wholesaler's exists among the shop's goods already, the line is bound to
    // those goods.
    const same = Object.entries(detail.codeRepeatMap as Record<string, Form>).map(
      ([code, { tenantSpuId }]) => [code, { type: 'bind', tenantSpuId }],
    );
    const { val: id } = shop.ask(SAVE, {
      main: {
        srcType: WrStockIn,
        hashKey: randomUUID(),
        shopId: shop.shopId,
        partnerBillId: distBillId,
        partnerBillNo: main.billNo,
        distBillVer: main.distBillVer,
        chainUniCode,
        favorMoney: main.favorMoney,
        otherCost: main.otherCost,
        totalMoney: main.totalMoney,
      },
      details,
      codeRepeatStrategy: Object.fromEntries(same),
      payways: [],
      fin: { balance: 0 },
    });
    undos.push(() => cancelled(id, shop));
    return [];
  }

  // Splits the purchases in force from this supplier into returns and the rest, as a return is
  // told only by its srcType.
  const purchases = (shop: Shop, isBack: boolean) =>
    records('purchase', { compId: link.suppId, flag: 1, shopId: shop.shopId }, shop.session).filter(
      ({ srcType }) => (srcType === WrReturn) === isBack,
    );

  function savePurchase(details: Form[], main: Form, shop: Shop) {
    const totalMoney = roundMoney(sum(details.map(({ money }) => money)));
    return shop.post(SAVE, {
      isPend: 0,
      main: {
        hashKey: randomUUID(),
        shopId: shop.shopId,
        compId: link.suppId,
        totalMoney,
        ...main,
      },
      details,
      payways: [],
      fin: { balance: -totalMoney },
    });
  }

  /** A piece wasn't in the parcel. */
  function count() {
    const shop = random.pick(shops);
    const purchase = random.pick(purchases(shop, false));
    if (!purchase) return [];
    const { id, ver, srcType } = purchase;
    const [first, ...others] = bought(id, shop);
    // One piece must remain on the line: 2 become 1, but a line of 1 is left alone. No undo is
    // added, since takeIn's own cancels the whole purchase.
    if (first.num < 2) return [];
    const num = first.num - 1;
    const details = [{ ...first, num, money: roundMoney(num * first.price) }, ...others];
    expect(savePurchase(details, { id, ver, srcType }, shop).msg).toBe('');
    return [];
  }

  /** Some of what was bought goes back, or such a bill is changed. */
  function giveBack() {
    const shop = random.pick(shops);
    const purchase = random.pick(purchases(shop, false));
    const line = purchase && random.pick(bought(purchase.id, shop));
    if (!line || line.num < 1) return [];
    const details = [{ ...line, num: -1, money: -line.price }];
    // One piece goes back, so a line at 12 gives -1 piece and -12. If the save is refused, nothing
    // has happened and nobody has to hear of it.
    const { code, data } = savePurchase(details, { srcType: WrReturn }, shop);
    if (code) return [];
    const billId = takenAs(data.val, shop)?.billId;
    undos.push(() => {
      cancelled(data.val, shop);
      // Given to another customer, it is the wholesaler's own.
      withdrawn(billId);
    });
    return [0];
  }

  function cancel() {
    const shop = random.pick(shops);
    const isBack = random.chance(0.5);
    const purchase: Rec<'purchase'> | undefined = random.pick(purchases(shop, isBack));
    if (!purchase) return [];
    const done = takenAs(purchase.id, shop);
    // Worked out before the purchase is cancelled, as cancelling may change the very flags it
    // reads. The wholesaler is expected to hear of it only if the return still stood in his books.
    const isHis = isBack && done?.flag === 1 && saleOf(done.billId).flag === 1;
    cancelled(purchase.id, shop);
    return isHis ? [0] : [];
  }

  /** The customers of the wholesaler whom a deed concerns; 0 where it concerns him. */
  const deeds: Record<string, () => number[]> = {
    send,
    correct,
    moveToOther,
    withdraw,
    takeIn,
    count,
    giveBack,
    cancel,
  };

  function live() {
    for (let step = 0; step < STEPS; step += 1) {
      // Eleven entries for eight deeds: takeIn is there three times and send twice, so that the
      // other deeds find bills to work on.
      const name = random.pick([...Object.keys(deeds), 'send', 'takeIn', 'takeIn']);
      const before = { gap: gap(), told: [messages(1), messages(2)] };
      const concerned = deeds[name]();
      const what = `step ${step}: ${name}`;
      // Compared with the value before the step, not with zero. When a bill of 50 is taken in,
      // open() falls by 50, so the shops' balance must fall by 50 as well.
      expect(gap(), what).toBe(before.gap);
      // A deed that concerns only the outsider asks for no message, as he is none of the buyers.
      const isShops = concerned.some((id) => buyers.some((buyer) => buyer.id === id));
      if (isShops) expect(messages(1), `${what} is told`).toBeGreaterThan(before.told[0]);
      if (concerned.includes(0)) {
        expect(messages(2), `${what} is told`).toBeGreaterThan(before.told[1]);
      }
    }
  }

  const takeBack = () => {
    // The last deed is undone first, so a return is cancelled before the purchase from which it
    // was made.
    for (const undo of undos.reverse()) undo();
  };

  return { live, takeBack, ledger };
}

test.each(Array.from({ length: COUNT }, (_, place) => FROM + place))(
  'whatever a wholesaler and two shops correct of each other’s bills in life %d, both know what is open',
  (seed) => {
    const { live, takeBack, ledger } = openLife(seed);
    const before = ledger();
    live();
    takeBack();
    expect(ledger()).toEqual(before);
  },
);
