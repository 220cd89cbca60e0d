/*
 * Takes purchases through their whole life: saving, correcting, repeating, splitting by supplier,
 * ordering, receiving in parts and sharing. Results are read from the ledger, as what a supplier
 * is owed and how many pieces are in stock, and compared with the values before each test, because
 * all tests share one shop. The boss sees prices and the receiver doesn't, so many tests let the
 * two work on the same bill. The styles are loaded once at the start, and one test counts them, so
 * goods may only be added after it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { SaleFormLine } from '../../../src/bill/saleForm';
import { round, times } from '../../../src/core/numbers/DecimalMath';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { CHANGED_MEANWHILE } from '../../../src/net/changedMeanwhile';
import type { Form, Session } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { dateText, records, update } from '../../core/records/record';
import { purchasePage } from '../../pages/purchasePage';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SHOP = 11;
const BOSS = { unitId: 1, shopId: SHOP, userId: 101 } as Session;
/**
 * The srcType of a purchase that takes in what was ordered; the order itself is then named by
 * relBillId.
 */
const ORDER_BILL = 2;

let boss: ReturnType<typeof logIn>;
/** Takes goods in without seeing what they cost. */
let receiver: ReturnType<typeof logIn>;
let styles: Form[];
let skus: Form[];
/**
 * Counts up so that each form gets its own hashKey. A test that wants to repeat a save has to pass
 * on the old key itself.
 */
let key = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  receiver = logIn('13800000009');
  styles = boss.ask('vx-syncdata', { table: 'dres_style' }).rows;
  skus = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
});
afterAll(closeTestShop);

const styleOf = (id: number) => styles.find((style) => style.id === id) as Form;

/** Looks at something while the receiver may not see who the suppliers are. */
function withoutSuppliers(look: () => void) {
  // The columns are changed in the stored role and put back right after look, so look has to
  // finish its work before it returns.
  const session = { unitId: 1 } as Session;
  const [{ id, cols }] = records('role', { code: 'receiver' }, session);
  const isOther = ({ colAlias }: Form) => colAlias !== Generals.provider;
  update('role', id, { cols: cols.filter(isOther) }, session);
  look();
  update('role', id, { cols }, session);
}

/** One colour and size of each of so many suppliers. */
function ofSuppliers(count: number) {
  // A map keeps the order in which suppliers were found, and the first goods of each. So the
  // supplier of ofSuppliers(1) is also the first of ofSuppliers(3).
  const found = new Map<number, Form>();
  for (const sku of skus) {
    const { suppId, flag, servFlag } = styleOf(sku.tenantSpuId);
    // Leaves out goods without a supplier, goods that are off and services, which have no stock to
    // count.
    if (suppId && flag === 1 && !servFlag && !found.has(suppId)) found.set(suppId, sku);
  }
  return [...found].slice(0, count).map(([suppId, { tenantSpuId, colorId, sizeId }]) => ({
    suppId,
    price: styleOf(tenantSpuId).purPrice as number,
    sku: { tenantSpuId, colorId, sizeId },
  }));
}

/**
 * An empty price stands for one that the user may not see, and then the money is empty as well.
 */
const line = (sku: object, num: number, price: number | '') => ({
  ...sku,
  num,
  price,
  realPrice: price,
  money: price === '' ? '' : num * price,
});

function form(details: object[], main: Form = {}, more: Form = {}) {
  key += 1;
  // Number('') is 0, so lines without prices add nothing to the total.
  const money = details.reduce((sum, { money: own = 0 }: Form) => sum + Number(own), 0);
  // The given main goes over the defaults and more goes over the whole form, which is how tests
  // set payways, isPend or pendId.
  return {
    isPend: 0,
    details,
    payways: [],
    fin: { balance: 0 },
    main: {
      hashKey: `purchase ${key}`,
      shopId: SHOP,
      proDate: dateText(),
      totalMoney: money,
      ...main,
    },
    ...more,
  };
}

/**
 * A debt of the shop is a negative balance, so the sign is turned to let a higher number mean more
 * owed.
 */
const owed = (supplier: number) => -total('balance', supplier);
const stock = ({ tenantSpuId, colorId, sizeId }: Form) =>
  total('stock', SHOP, tenantSpuId, colorId, sizeId);

test('who may not see prices buys, orders and corrects at the right ones, and is told none', () => {
  const [{ suppId, sku, price }] = ofSuppliers(1);
  const before = owed(suppId);
  const main = { compId: suppId, totalMoney: '' };
  const { val, ver } = receiver.ask('vx-rofa-savePurchaseBill', form([line(sku, 4, '')], main));
  // The form had neither price nor total, so the debt can only come from the price stored with the
  // goods.
  expect(owed(suppId) - before).toBe(4 * price);

  // The boss agrees another price and pays; a later correction of the count keeps both.
  const { details } = boss.ask('vx-rofa-loadOrderDetail', { id: val });
  // The saved line is spread first, so it keeps its id and the new price is a change of that line.
  const agreed = { ...details[0], ...line(sku, 4, price + 1) };
  const account = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: SHOP }).rows[0].id;
  const paid = { typeId: 1, accountId: account, money: 10, payFlag: 1, tallyType: 1 };
  const edited = boss.ask(
    'vx-rofa-savePurchaseBill',
    form([agreed], { id: val, ver, compId: suppId }, { payways: [paid] }),
  );
  const seen = receiver.ask('vx-rofa-loadOrderDetail', { id: val });
  const counted = { ...seen.details[0], ...line(sku, 5, '') };
  receiver.ask('vx-rofa-savePurchaseBill', form([counted], { ...main, id: val, ver: edited.ver }));
  // The count comes from the receiver, the price and the payment from the boss. At a price of 40
  // that is 5 × 41 - 10 = 195.
  expect(owed(suppId) - before).toBe(5 * (price + 1) - 10);

  // A bill that is put aside with a price found nowhere else, so that any trace of it is easy to
  // spot in the answers below.
  const pend = boss.ask(
    'vx-rofa-savePurchaseBill',
    form([line(sku, 1, 77.77)], { compId: suppId }, { isPend: 1 }),
  );
  const taken = receiver.ask('vx-rofa-getBillFull', { id: pend.val, isPend: 1 });
  const order = receiver.ask('vx-rofa-savePurchaseOrder', form([line(sku, 3, '')], main));
  // What a supplier is owed after one purchase, or was bought for today, would tell it as well.
  const today = { proDateGte: dateText(), proDateLte: dateText() };
  const answers = [
    seen,
    taken,
    order,
    receiver.ask('vx-acct-get-balanceAndScore', { traderKind: 1, traderId: suppId }),
    receiver.ask('vx-rofa-index-diary', today).invDiary,
    receiver.ask('vx-trade-purBill-findBill', {}),
    receiver.ask('vx-rofa-loadPurchaseOrderDetails', { id: order.val }),
    receiver.ask('vx-trade-pendBill-findPendPurchaseBill'),
    receiver.ask('vx-rofa-fetchLastPrice', {
      type: 'purchase',
      compId: suppId,
      tenantSpuIds: sku.tenantSpuId,
    }),
  ].map((answer) => JSON.stringify(answer));
  for (const answer of answers) {
    // Only numbers with a digit other than 0 are matched, so a field may be there with 0 or empty
    // text. "price":0 passes, "money":"120" doesn't.
    expect(answer).not.toMatch(/"(\w*money\w*|\w*price|cost|due|fin_balance)":"?-?\d*[1-9]/i);
    // Also finds the price under a field name that the pattern above doesn't know.
    expect(answer).not.toContain('77.77');
  }
  const finished = form([line(sku, 1, '')], main, { pendId: pend.val });
  const balance = owed(suppId);
  receiver.ask('vx-rofa-savePurchaseBill', finished);
  // The receiver sent an empty price, and pendId led back to the 77.77 that was agreed when the
  // bill was put aside.
  expect(owed(suppId) - balance).toBeCloseTo(77.77);
});

test('who may not see prices puts a size right, and the supplier is owed what he was', () => {
  const [{ suppId: compId, sku, price }] = ofSuppliers(1);
  // Another size of the same style, so the correction changes the goods on the line but not their
  // price.
  const other = skus.find(
    ({ tenantSpuId, sizeId }) => tenantSpuId === sku.tenantSpuId && sizeId !== sku.sizeId,
  ) as Form;
  const right = { ...sku, sizeId: other.sizeId };
  const before = owed(compId);
  // One more than the price of the goods, to tell an agreed price from the ordinary one.
  const bought = [line(sku, 4, price + 1)];
  const { val: id, ver } = boss.ask('vx-rofa-savePurchaseBill', form(bought, { compId }));
  const main = { compId, id, ver, totalMoney: '' };
  const saved = receiver.ask('vx-rofa-savePurchaseBill', form([line(right, 4, '')], main));
  // The new size has no line of its own on the old bill, yet its four pieces keep the agreed
  // price.
  expect(owed(compId) - before).toBeCloseTo(4 * (price + 1));
  // What comes beside it costs what it does now.
  const lines = [line(right, 4, ''), line(sku, 1, '')];
  receiver.ask('vx-rofa-savePurchaseBill', form(lines, { ...main, ver: saved.ver }));
  // The corrected line stays at price + 1, and the added one takes the ordinary price. At 40 that
  // is 4 × 41 + 40 = 204.
  expect(owed(compId) - before).toBeCloseTo(4 * (price + 1) + price);
});

test('who may not know the suppliers reads the name of none on a purchase', () => {
  const [, , , { suppId: compId, price, sku }] = ofSuppliers(4);
  const { val } = boss.ask('vx-rofa-savePurchaseBill', form([line(sku, 1, price)], { compId }));
  const names = () => {
    const page = receiver.ask('vx-trade-purBill-findBill', {});
    const listed = page.rows.find(({ id }: Form) => id === val);
    const { main } = receiver.ask('vx-rofa-loadOrderDetail', { id: val });
    // The name can get out in three places: the caption in the list, the caption of the opened
    // bill and its compName.
    return [listed.vxCaption.compId, main.vxCaption.compId, main.compName];
  };
  // All three must be filled while the right is there, or the empty ones below would prove
  // nothing.
  expect(names().every(Boolean)).toBe(true);
  withoutSuppliers(() => expect(names()).toEqual(['', '', '']));
});

test('the goods of a device follow the rights of who uses it', () => {
  const sync = (person: typeof boss, lastSyncTime?: string) =>
    person.ask('vx-syncdata', { table: 'dres_style', lastSyncTime });
  // The sum of all purchase prices is 0 only if each of them is hidden, as none is negative.
  const costs = ({ rows }: Form) =>
    rows.reduce((sum: number, { purPrice }: Form) => sum + purPrice, 0);
  const own = sync(receiver);
  // The receiver gets every style, but without its cost. The count is that of the start, so no
  // earlier test may add goods.
  expect([own.rows.length, costs(own)]).toEqual([styles.length, 0]);
  expect(sync(receiver, own.lastSyncTime).rows).toEqual([]);
  const full = sync(boss, own.lastSyncTime);
  // The boss sends the time of the receiver's sync, and gets everything again from the start and
  // not just what changed since. Otherwise the device would keep styles without costs.
  expect([full.isFromStart, costs(full) > 0]).toEqual([true, true]);
  expect(sync(boss, full.lastSyncTime).rows).toEqual([]);
  // The way back is the same: costs that were loaded for the boss are replaced when the receiver
  // uses the device.
  expect(sync(receiver, full.lastSyncTime)).toMatchObject({ isFromStart: true });
});

test('goods of three suppliers come as one list, and each is owed his share', () => {
  const goods = ofSuppliers(3);
  const before = goods.map(({ suppId }) => owed(suppId));
  const share = () => goods.map(({ suppId }, index) => owed(suppId) - before[index]);
  // One, two and three pieces, so that shares given to the wrong supplier would show.
  const lines = goods.map(({ sku, price }, index) => line(sku, index + 1, price));
  const matched = form(lines, { compId: 0, autoMatchSuppFlag: 1 });
  const first = boss.ask('vx-rofa-savePurchaseBill', matched);
  // The same form with the same hashKey gives the first answer again, and the shares below show
  // that nothing was bought twice.
  expect(boss.ask('vx-rofa-savePurchaseBill', matched)).toEqual(first);
  expect(share()).toEqual(goods.map(({ price }, index) => (index + 1) * price));

  // Nobody heard of it, and the last supplier's goods were taken off since.
  const { val: id, ver } = boss.ask('vx-rofa-findSavedBill', { hashKey: matched.main.hashKey });
  const rest = form(lines.slice(0, 2), { ...matched.main, id, ver, totalMoney: 0 });
  boss.ask('vx-rofa-savePurchaseBill', rest);
  // The third supplier's bill counts no longer, while the first two are still owed for one and two
  // pieces.
  expect(share()).toEqual([goods[0].price, 2 * goods[1].price, 0]);
});

test('goods come from no supplier who was stopped, and still go back to him', () => {
  const [{ suppId, sku, price }] = ofSuppliers(1);
  const matched = (num: number) =>
    boss.post('vx-rofa-savePurchaseBill', form([line(sku, num, price)], { autoMatchSuppFlag: 1 }));
  // Writes the flag straight to the supplier's record, so the test doesn't depend on the handler
  // that stops suppliers.
  const switchTo = (flag: 0 | 1) =>
    update('sc_org_supp', suppId, { flag }, { unitId: 1 } as Session);
  // Made only for its main part, whose hashKey the first save and the later correction have to
  // share.
  const { main } = form([], { autoMatchSuppFlag: 1 });
  const { val: id, ver } = boss.ask('vx-rofa-savePurchaseBill', form([line(sku, 1, price)], main));
  switchTo(0);
  // One piece is bought and one goes back. The answers are collected and compared only after the
  // supplier is on again, so a failure doesn't leave him stopped for the tests that follow.
  const told = [1, -1].map((num) => matched(num).msg);
  // What came before he was stopped can still be put right by who heard nothing of it.
  const corrected = form([line(sku, 2, price)], { ...main, totalMoney: 2 * price, id, ver });
  told.push(boss.post('vx-rofa-savePurchaseBill', corrected).msg);
  switchTo(1);
  // Only the new purchase is refused; the return and the correction of the earlier bill give no
  // message.
  expect(told).toEqual([expect.stringContaining('供应商已停用，请选择供应商'), '', '']);
});

test('a list for three suppliers is there as long as one of their bills is', () => {
  const lines = ofSuppliers(3).map(({ sku, price }) => line(sku, 1, price));
  const matched = form(lines, { compId: 0, autoMatchSuppFlag: 1 });
  const { ids } = boss.ask('vx-rofa-savePurchaseBill', matched);
  // Cancels the three bills one after another and sends the whole list again after each. The first
  // two times a bill is left and the answer is as before; after the third there is none.
  const repeated = ids.split(',').map((id: string) => {
    boss.ask('vx-rofa-cancelPurchaseBill', { id });
    return boss.post('vx-rofa-savePurchaseBill', matched).msg;
  });
  expect(repeated).toEqual(['', '', expect.stringContaining('之后已作废')]);
});

test('a list that nobody heard of doesn’t go over a bill of it that somebody has corrected since', () => {
  const goods = ofSuppliers(2);
  const before = goods.map(({ suppId }) => owed(suppId));
  const lines = goods.map(({ sku, price }) => line(sku, 10, price));
  const matched = form(lines, { compId: 0, autoMatchSuppFlag: 1 });
  const { val: id, ver, ids } = boss.ask('vx-rofa-savePurchaseBill', matched);
  const [, { suppId: compId, sku, price }] = goods;
  // The second bill of the list gets a hashKey of its own, which makes this a correction of that
  // bill alone and not of the list.
  const correction = { id: Number(ids.split(',')[1]), ver: 1, compId, hashKey: 'corrected alone' };
  boss.ask('vx-rofa-savePurchaseBill', form([line(sku, 8, price)], correction));
  // Eleven pieces for the first supplier and still ten for the second, as on a device that knows
  // nothing of the correction to eight.
  const more = [line(goods[0].sku, 11, goods[0].price), lines[1]];
  const again = form(more, { ...matched.main, id, ver, totalMoney: 0 });
  expect(boss.post('vx-rofa-savePurchaseBill', again).msg).toContain('已单独修改');
  const owedNow = goods.map(({ suppId }, index) => Math.round(owed(suppId) - before[index]));
  // The list is refused as a whole: the first supplier stays at 10 pieces and doesn't get the
  // eleventh, the second stays at the corrected 8.
  expect(owedNow).toEqual([10 * goods[0].price, 8 * price].map(Math.round));
});

test('goods of other suppliers can come and go between saves that nobody heard of', () => {
  const goods = ofSuppliers(3);
  const before = goods.map(({ suppId }) => owed(suppId));
  const share = () => goods.map(({ suppId }, index) => Math.round(owed(suppId) - before[index]));
  const { hashKey } = form([], {}).main;
  let saved: Form = {};
  // Each round names the suppliers on the list, and every save replaces the one before. From [0,
  // 1] to [1, 2] the first loses his bill, the second keeps one and the third gets one.
  for (const chosen of [[1], [0, 1], [1, 2], [0, 1, 2], [2]]) {
    const lines = chosen.map((index) => line(goods[index].sku, 1, goods[index].price));
    // In the first round id and ver are undefined, so a bill is made; later rounds carry on with
    // what the last save returned.
    const main = { compId: 0, autoMatchSuppFlag: 1, hashKey, id: saved.val, ver: saved.ver };
    saved = boss.ask('vx-rofa-savePurchaseBill', form(lines, main));
    const wanted = goods.map(({ price }, index) => (chosen.includes(index) ? price : 0));
    expect(share()).toEqual(wanted.map(Math.round));
  }
});

test('a list that was cut into bills becomes one again when it turns out to be of one supplier', () => {
  const goods = ofSuppliers(3);
  const before = goods.map(({ suppId }) => owed(suppId));
  const pieces = goods.map(({ sku }) => stock(sku));
  const lines = goods.map(({ sku, price }) => line(sku, 2, price));
  const matched = form(lines, { compId: 0, autoMatchSuppFlag: 1 });
  const { val: id, ver } = boss.ask('vx-rofa-savePurchaseBill', matched);
  // Nobody heard of it, and the user has named the supplier since.
  const { hashKey } = matched.main;
  // The same hashKey and id as the list, but with a supplier and without matching, so it takes the
  // place of all three bills.
  const own = { hashKey, id, ver, compId: goods[0].suppId };
  const whole = boss.ask('vx-rofa-savePurchaseBill', form(lines, own));
  // Two pieces of each and not four: the bills of the other suppliers were taken back when the
  // whole list went to the first.
  expect(goods.map(({ sku }, index) => stock(sku) - pieces[index])).toEqual([2, 2, 2]);
  const sum = 2 * goods.reduce((all, { price }) => all + price, 0);
  const owedNow = goods.map(({ suppId }, index) => owed(suppId) - before[index]);
  // The whole sum is owed to the first supplier. It is rounded to cents, as differences of binary
  // fractions are not exact.
  expect(owedNow.map((money) => Math.round(money * 100) / 100)).toEqual([sum, 0, 0]);

  // Another list stays as it is when one of its bills is edited.
  const { val } = boss.ask('vx-rofa-savePurchaseBill', {
    ...form(lines, { compId: 0, autoMatchSuppFlag: 1 }),
  });
  // A hashKey of its own tells an edit of one bill from a repetition of the list.
  const edit = { id: val, ver: 1, hashKey: 'edit of one' };
  const first = { ...edit, compId: goods[0].suppId };
  const saved = boss.ask('vx-rofa-savePurchaseBill', form([lines[0]], first));
  boss.ask('vx-rofa-savePurchaseBill', form([lines[0]], { ...first, ver: saved.ver }));
  // The second list added two pieces of each, and two edits of its first bill left the other two
  // alone.
  expect(goods.map(({ sku }, index) => stock(sku) - pieces[index])).toEqual([4, 4, 4]);
  expect(whole.val).toBe(id);
});

test('the right to receive ordered goods neither buys others nor changes what was bought', () => {
  const [{ suppId, sku, price }] = ofSuppliers(1);
  const { val: id, ver } = boss.ask(
    'vx-rofa-savePurchaseBill',
    form([line(sku, 1, price)], { compId: suppId }),
  );
  const delivery = { compId: suppId, srcType: ORDER_BILL };
  // Says that it comes from an order but names none, and so is refused even for the boss.
  const loose = form([line(sku, 1, price)], delivery);
  expect(boss.post('vx-rofa-savePurchaseBill', loose).msg).toContain('采购订单不存在');
  const roles = boss.ask('vx-om-getPositionList').rows;
  const { id: roleId } = roles.find(({ code }: Form) => code === 'receiver');
  const role = boss.ask('vx-om-role-getWithPrivs', { id: roleId });
  // Leaves the role nothing but the delivery of orders.
  const funcs = [{ id: Features.purchaseOrder.delivery }];
  boss.ask('vx-om-role-saveWithPrivs', { ...role, funcs });
  // Names an order, but also the id of a purchase that is there. The right to deliver must not
  // open that bill for a change from one piece to nine.
  const changed = form([line(sku, 9, price)], { ...delivery, relBillId: 1, id, ver });
  expect(receiver.post('vx-rofa-savePurchaseBill', changed).msg).toContain('暂无该权限');
  // The role still holds the version from before the save above, so it is sent without one.
  boss.ask('vx-om-role-saveWithPrivs', { ...role, ver: undefined });
});

test('a list that was put aside keeps its agreed prices, whoever finishes it', () => {
  const goods = ofSuppliers(2);
  const before = goods.map(({ suppId }) => owed(suppId));
  const matched = { compId: 0, autoMatchSuppFlag: 1 };
  // 55 for each piece, whatever the goods cost, so the agreed price can be told from the stored
  // one.
  const agreed = goods.map(({ sku }) => line(sku, 2, 55));
  const pend = boss.ask('vx-rofa-savePurchaseBill', form(agreed, matched, { isPend: 1 }));
  const counted = goods.map(({ sku }) => line(sku, 2, ''));
  const finished = form(counted, { ...matched, totalMoney: '' }, { pendId: pend.val });
  receiver.ask('vx-rofa-savePurchaseBill', finished);
  const owedNow = goods.map(({ suppId }, index) => Math.round(owed(suppId) - before[index]));
  // Two pieces at 55 are 110 for each supplier, though the receiver sent no price and the list was
  // split only when he finished it.
  expect(owedNow).toEqual([110, 110]);
});

test('an order comes in parts, and never more than was ordered', () => {
  const [{ suppId, sku, price }] = ofSuppliers(1);
  const ordered = boss.ask(
    'vx-rofa-savePurchaseOrder',
    form([line(sku, 10, price)], { compId: suppId }),
  );
  const load = () => boss.ask('vx-rofa-loadPurchaseOrderDetails', { id: ordered.val });
  const { main, details } = load();
  const receive = (num: number, person = receiver) => {
    // Who receives may be either person, and only the boss sends a price. The line names the
    // ordered line it belongs to.
    const part = { ...line(sku, num, person === boss ? price : ''), relBillDetId: details[0].id };
    const order = { relBillId: main.id, relBillVer: main.ver, srcType: ORDER_BILL };
    return person.post('vx-rofa-savePurchaseBill', form([part], { ...order, compId: suppId }));
  };
  const state = () => {
    const { main: head } = load();
    return [head.doneFlag, head.deliverNum, stock(sku)];
  };
  const before = stock(sku);
  expect(receive(6).code).toBe(0);
  // Six of ten have come: the order is partly delivered, and the stock has grown by the same six.
  expect(state()).toEqual([1, 6, before + 6]);
  const more = form([line(sku, 12, price)], { id: ordered.val, compId: suppId });
  expect(boss.post('vx-rofa-savePurchaseOrder', more).msg).toContain('已入库');
  // Two devices have the last four before them.
  const last = receive(4, boss);
  // The form has the same order version as before and still gets as far as the count. So a
  // delivery doesn't make the loaded order outdated; it is what is left that refuses the four.
  expect(receive(4).msg).toContain('只剩0件未入库');
  expect(state()).toEqual([2, 10, before + 10]);
  boss.ask('vx-rofa-cancelPurchaseBill', { id: last.data.val });
  // Cancelling the delivery opens its four pieces again and takes the order from 2 back to 1.
  expect(state()).toEqual([1, 6, before + 6]);
  // Points to a line id that isn't on this order.
  const foreign = form([{ ...line(sku, 1, price), relBillDetId: details[0].id + 1 }], {
    relBillId: main.id,
    srcType: ORDER_BILL,
    compId: suppId,
  });
  expect(boss.post('vx-rofa-savePurchaseBill', foreign).msg).toContain('与订单不符');
  const told = (person: typeof boss) => {
    const [bill] = person.ask('vx-rofa-findPurOrderBills', { id: ordered.val }).rows;
    return [bill.totalMoney, bill.vxCaption.compId];
  };
  // The receiver learns whose delivery it was, but gets no total at all, not even 0.
  expect([boss, receiver].map(told)).toEqual([
    [6 * price, main.compName],
    [undefined, main.compName],
  ]);
  withoutSuppliers(() => expect(told(receiver)).toEqual([undefined, '']));
  const awaited = () => boss.ask('vx-rofa-loadPurOrderBills', { ids: ordered.val }).sum.diffNum;
  // Ten ordered and six delivered leave four.
  expect(awaited()).toBe(4);
  boss.ask('vx-rofa-purchaseOrderDone', { id: ordered.val });
  // Closing the order by hand has changed its version, so the loaded one is refused before
  // anything else is looked at.
  expect(receive(1).code).toBe(CHANGED_MEANWHILE);
  // Without a version that comparison is skipped, and the refusal for a finished order can be
  // seen.
  main.ver = undefined;
  expect(receive(1).msg).toContain('订单已完成');
  // 3 is an order that was closed with pieces missing, other than 2 for a complete one. Nothing is
  // awaited any more, though four never came.
  expect([state(), awaited()]).toEqual([[3, 6, before + 6], 0]);
});

test('an order of cloth is complete when its metres have come in parts', () => {
  const [{ suppId, sku, price }] = ofSuppliers(1);
  const head = { compId: suppId };
  // Works out the money in decimals and rounds it to cents, since num * price can be off by a tiny
  // fraction for metres.
  const cloth = (num: number) => ({ ...line(sku, num, price), money: round(times(num, price), 2) });
  const { val: id } = boss.ask('vx-rofa-savePurchaseOrder', form([cloth(0.8)], head));
  const load = () => boss.ask('vx-rofa-loadPurchaseUnDeliveryData', { id });
  const [{ id: relBillDetId }] = load().details;
  // Adds up to 0.8. Binary numbers drift here, 0.8 - 0.1 being 0.7000000000000001, so a remainder
  // worked out that way could keep the order open.
  for (const num of [0.1, 0.4, 0.3]) {
    const part = { ...cloth(num), relBillDetId };
    const order = { ...head, relBillId: id, srcType: ORDER_BILL };
    boss.ask('vx-rofa-savePurchaseBill', form([part], order));
  }
  expect(load().main).toMatchObject({ doneFlag: 2, deliverNum: 0.8 });
});

test('an order that was edited meanwhile is looked at again first', () => {
  const [{ suppId, sku, price }] = ofSuppliers(1);
  const head = { compId: suppId };
  const { val: id, ver } = boss.ask('vx-rofa-savePurchaseOrder', form([line(sku, 5, price)], head));
  const { details } = boss.ask('vx-rofa-loadPurchaseUnDeliveryData', { id });
  // The order goes from five pieces to two, which gives it a new version.
  boss.ask('vx-rofa-savePurchaseOrder', form([line(sku, 2, price)], { ...head, id, ver }));
  const part = { ...line(sku, 2, price), relBillDetId: details[0].id };
  // Still has the version from before the edit, and so is refused although two pieces would fit
  // the order as it is now.
  const old = { ...head, relBillId: id, relBillVer: ver, srcType: ORDER_BILL };
  expect(boss.post('vx-rofa-savePurchaseBill', form([part], old)).msg).toContain('重新打开');
});

test('what is open of an order is stored without a bill of its own being made', () => {
  const [{ suppId, sku, price }] = ofSuppliers(1);
  const { val } = boss.ask(
    'vx-rofa-savePurchaseOrder',
    form([line(sku, 3, price)], { compId: suppId }),
  );
  const { details } = boss.ask('vx-rofa-loadPurchaseUnDeliveryData', { id: val });
  // The id goes in the third argument as JSON text, since this handler takes no form.
  const info = receiver.ask('vx-rofa-loadOrderStorageInfo', undefined, {
    jsonParam: JSON.stringify(val),
  });
  const before = [stock(sku), owed(suppId)];
  // Only the ordered line and the count are sent. Goods and price have to come from the order,
  // which is why the debt below still grows by three times the price.
  const lines: Partial<SaleFormLine>[] = [{ relBillDetId: details[0].id, num: 3 }];
  const main = { ...info.main, hashKey: 'store 1', totalNum: 3 };
  receiver.ask('vx-rofa-orderStorage', { main, details: lines });
  expect([stock(sku), owed(suppId)]).toEqual([before[0] + 3, before[1] + 3 * price]);
});

test('suggested goods become one bill for each supplier', () => {
  const goods = ofSuppliers(2);
  const before = goods.map(({ suppId }) => owed(suppId));
  // Here each line names its supplier and main names none, unlike the lists above, which are
  // matched by their goods.
  const details = goods.map(({ sku, suppId, price }) => ({
    ...line(sku, 2, price),
    compId: suppId,
  }));
  const main = { shopId: SHOP, ownerId: 101, proDate: dateText(), hashKey: 'batch 1' };
  boss.ask('vx-rofa-savePurchaseBillBatch', { main, details });
  expect(goods.map(({ suppId }, index) => owed(suppId) - before[index])).toEqual(
    goods.map(({ price }) => 2 * price),
  );
});

test('neither suggested goods nor those of an order change a purchase that is there', () => {
  const [{ suppId, sku, price }] = ofSuppliers(1);
  const details = [line(sku, 2, price)];
  const { val, ver } = boss.ask('vx-rofa-savePurchaseBill', form(details, { compId: suppId }));
  const order = boss.ask('vx-rofa-savePurchaseOrder', form(details, { compId: suppId })).val;
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadPurOrderDetail', { id: order }).details;
  const owedBefore = owed(suppId);
  // Carries the id and version of the saved purchase on purpose, to show that both ways of saving
  // below leave that bill alone.
  const main = { id: val, ver, shopId: SHOP, ownerId: 101, proDate: dateText(), compId: suppId };
  boss.ask('vx-rofa-savePurchaseBillBatch', { main: { ...main, hashKey: 'batch 2' }, details });
  // Two more pieces are owed. Had the id been followed, the same two would have replaced the old
  // ones and the debt would be the same.
  expect(owed(suppId)).toBe(owedBefore + 2 * price);
  const head = { ...main, hashKey: 'store 2', relBillId: order, totalNum: 2 };
  boss.ask('vx-rofa-orderStorage', { main: head, details: [{ relBillDetId, num: 2 }] });
  expect(owed(suppId)).toBe(owedBefore + 4 * price);
});

test('a shared purchase shows its page only to who has the address, without hidden prices', () => {
  const [{ suppId, sku }] = ofSuppliers(1);
  const { val: id } = boss.ask(
    'vx-rofa-savePurchaseBill',
    form([line(sku, 1, 4321)], { compId: suppId, favorMoney: 21, totalMoney: 4300 }),
  );
  const pageFor = (person: typeof boss) => {
    const { url } = person.ask('vx-rofa-loadSharePurchaseBillInfo', { id });
    // The base address only serves to read a url that has no host; what the page needs is the
    // token.
    return purchasePage(new URL(url, 'http://shop.test').searchParams.get('token') ?? '');
  };
  // Goods, discount and total have to come in this order: 4321 - 21 = 4300. The s flag lets the
  // pattern run over line breaks.
  expect(pageFor(boss)).toMatch(/¥4,321\.00.*抹零.*-¥21\.00.*合计.*¥4,300\.00/s);
  expect(pageFor(receiver)).toContain(styleOf(sku.tenantSpuId).code);
  // Looks for the price with and without the comma between the thousands.
  expect(pageFor(receiver)).not.toMatch(/4,?321/);
  expect(pageFor(receiver)).toContain('供应商');
  withoutSuppliers(() => expect(pageFor(receiver)).not.toContain('供应商'));
  // The number of the bill is no token, so guessing it shows nothing.
  expect(purchasePage(String(id))).toContain('不存在');
});

test.each([
  ['purchase', 'vx-rofa-savePurchaseBill'],
  ['order', 'vx-rofa-savePurchaseOrder'],
])('a discount makes no return of a %s', (_kind, save) => {
  const [{ suppId, price, sku }] = ofSuppliers(1);
  const due = 2 * price;
  // Both ways bring the sum to -10: a discount of 10 more than the goods cost, and a negative cost
  // of the same size. Without the check the bill would turn into a return.
  for (const [money, refusal] of [
    [{ favorMoney: due + 10 }, '优惠金额不能大于货品金额'],
    [{ otherCost: -due - 10 }, '其他费用不正确'],
  ] as const) {
    const main = { compId: suppId, ...money, totalMoney: -10 };
    expect(boss.post(save, form([line(sku, 2, price)], main)).msg).toContain(refusal);
  }
});

test('whoever prices goods is led to what the receiver has taken in without price and cost', () => {
  const saveStyle = (name: string, stdprice1: number) =>
    boss.ask('vx-dres-saveGoods', { spuCommonDto: { name, stdprice1 } }).val as number;
  // One style has no price to sell at and the other costs 90, so only the first may turn up in the
  // message.
  const [unpriced, priced] = [saveStyle('亚麻裙', 0), saveStyle('亚麻裤', 90)];
  const take = (who: typeof boss, price: number | '') =>
    who.ask(
      'vx-rofa-savePurchaseBill',
      form([unpriced, priced].map((tenantSpuId) => line({ tenantSpuId }, 2, price))),
    ).val as number;
  const billId = take(receiver, '');
  const told = () =>
    records('message', { userId: BOSS.userId }, BOSS).flatMap(({ tagOne, body }) =>
      ['goodsUnpriced', 'purchaseUncosted'].includes(tagOne) ? [body] : [],
    );
  // Two messages for one purchase: one names the goods without a selling price, the other the bill
  // whose costs are unknown.
  expect(told()).toEqual([{ goods: [{ id: unpriced, name: '亚麻裙' }] }, { billId }]);
  // Who sets prices himself has been asked before he saved.
  take(boss, 0);
  // The boss saves the same goods at 0, and the count stays at the two messages from before.
  expect(told()).toHaveLength(2);
});
