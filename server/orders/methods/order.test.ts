/*
 * Takes orders of customers and suppliers through the server's methods and checks what deliveries,
 * cancelling, finishing, coupons and parcels leave behind. One test shop serves all the tests, so
 * they share its data, the boss's login and a counter that keeps save keys and phone numbers
 * apart. Amounts in an account are therefore compared with a reading taken earlier in the same
 * test. Records are written directly where a test needs a state that it doesn't reach by a
 * request, such as an order moved to another shop.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { BillRecordType } from '../../../src/bill/BillRecordType';
import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import { postBill } from '../../bill/postBill';
import type { Bill } from '../../core/billKinds';
import type { Form, Session } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { insert, records, update } from '../../core/records/record';
import { COUPON_STATE } from '../../marketing/promotions';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { ORDER } from '../deliveries';

/**
 * For direct calls to the records, which take a session but no login.
 */
const own: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

/**
 * Filled in beforeAll, so these have no value yet while the tests are being declared, for example
 * in a table of test.each.
 */
let boss: ReturnType<typeof logIn>;
let skus: Form[];
let key = 0;

// The shop has to be open before anybody can log in, and the goods are asked for with that login.
beforeAll(() => {
  openTestShop();
  boss = logIn();
  skus = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
});
afterAll(closeTestShop);

/**
 * Each piece costs 100, so the sums can be checked in the head: 5 pieces make 500, and 0.8 of a
 * metre makes 80.
 */
const line = ({ tenantSpuId, colorId, sizeId }: Form, num: number): Form => ({
  tenantSpuId,
  colorId,
  sizeId,
  num,
  price: 100,
  realPrice: 100,
  money: num * 100,
});

/**
 * Each call gets a new hashKey, since a repeated one would count as the same form sent again.
 * Entries of more replace the defaults such as payways and fin, and those of main replace the
 * head's own.
 */
function save(method: string, compId: number, details: Form[], main: Form = {}, more: Form = {}) {
  key += 1;
  const totalMoney = details.reduce((sum, { money }) => sum + money, 0);
  return boss.ask(method, {
    isPend: 0,
    payways: [],
    fin: { balance: 0 },
    details,
    ...more,
    main: { hashKey: `order ${key}`, compId, totalMoney, ...main },
  }).val as number;
}

/** A new customer's order. */
function place(details: Form[], more?: Form) {
  // With key at 7 the number is 13710000007. The save below raises key, so the next customer gets
  // another number.
  const mobile = `1371000${String(key).padStart(4, '0')}`;
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: `订货客户${key}`, mobile }).val;
  return { id: save('vx-rofa-saveSaleOrder', compId, details, {}, more), compId };
}

test.each([
  ['sales-order-list', 'saveSaleOrder', 'orderCancellation'],
  ['loadPurOrderBills', 'savePurchaseOrder', 'purchaseOrderCancellation'],
])('nobody waits for the goods of cancelled orders: %s', (listed, saved, cancelled) => {
  const { id: suppId } = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows[0];
  // A sale order can do without a customer here, but the purchase order is given a supplier.
  const compId = saved === 'saveSaleOrder' ? 0 : suppId;
  const id = save(`vx-rofa-${saved}`, compId, [line(skus[0], 3)]);
  boss.ask(`vx-rofa-${cancelled}`, { id, hashKey: `no ${id}` });
  const { sum, rows } = boss.ask(`vx-rofa-${listed}`, { flag: -1, pageSize: 99 });
  expect(rows).toContainEqual(expect.objectContaining({ id, diffNum: 0 }));
  // Where the list has no sum of diffNum, it is worked out from the ordered and the delivered
  // pieces.
  expect(sum.diffNum ?? sum.totalNum - sum.deliverNum).toBe(0);
});

test('an order for cloth by the metre is complete once its parts have come', () => {
  const { id: compId } = boss.ask('vx-syncdata', { table: 'sc_user_cust' }).rows[0];
  const id = save('vx-rofa-saveSaleOrder', compId, [line(skus[0], 0.8)]);
  // The id of the order's line is what ties each delivery below to it.
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadOrderDetails', { id }).details;
  const main = { srcType: BillRecordType.OrderBill, relBillId: id };
  // As binary numbers 0.7 and 0.1 come to less than 0.8.
  for (const num of [0.7, 0.1]) {
    save('vx-rofa-saveBill', compId, [{ ...line(skus[0], num), relBillDetId }], main);
  }
  const { details, ...order } = boss.ask('vx-rofa-loadOrderDetails', { id });
  expect(details[0].deliverNum).toBe(0.8);
  // An order is complete when deliverNum reaches num, so an unrounded 0.7999999999999999 would
  // leave it begun.
  expect(order.main.doneFlag).toBe(ORDER.complete);
});

test('a deposit that no supplier has got, as former programs let one, is back once its order is finished', () => {
  const { id: accountId } = records('account', { shopId: 11, name: '现金' }, own)[0];
  const before = total('account', accountId);
  const { id: suppId } = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows[0];
  const payways = [{ typeId: 1, accountId, money: 120, payFlag: 1, tallyType: 1 }];
  const fin = { balance: 0 };
  const details = [line(skus[0], 3)];
  const id = save('vx-rofa-savePurchaseOrder', suppId, details, {}, { payways, fin });
  // Takes the supplier off the saved order and posts it again: the 120 is out of the cash, yet on
  // nobody's balance, as the next check confirms.
  postBill(update('purchaseOrder', id, { compId: 0 }, own) as Bill, own);
  expect([total('account', accountId), total('balance', suppId)]).toEqual([before - 120, 0]);
  boss.ask('vx-rofa-purchaseOrderDone', { id, hashKey: `done ${id}` });
  // Finishing the order brings the whole 120 back, since no goods have used up any of it.
  expect(total('account', accountId)).toBe(before);
});

describe('a plan that gives coupons for 300', () => {
  let title = 0;
  // Only coupons given by a bill count. Without a flag those in every state are found, so an empty
  // result means that none was given at all.
  const couponsOf = (custId: number, flag?: number) =>
    records('custCoupon', { custId, givenBillIdGte: 1, ...(flag !== undefined && { flag }) }, own);
  const cash = (money: number) => {
    const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
    const accountId = accounts.find(({ name }) => name === '现金')?.id;
    return [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }];
  };

  // Each test gets a coupon of its own and a plan that names it; an order of 500 passes the 300.
  beforeEach(() => {
    title += 1;
    const { id } = insert('coupon', { title: `订货券${title}`, spuRange: 1 }, own);
    const rules = [{ treshold: 300, coupons: [{ id, num: 1 }] }];
    boss.ask('vx-rofa-billedCoupsPlan-save', { rules });
  });

  // Who has paid for his order has them at once.
  test.each([true, false])('a cancelled order takes them back if asked to: %s', (isAsked) => {
    // Five pieces at 100 are paid in full, so the coupon is there before any goods move.
    const { id, compId } = place([line(skus[0], 5)], { giveCoupons: 1, payways: cash(500) });
    expect(couponsOf(compId, COUPON_STATE.usable)).toHaveLength(1);
    boss.ask('vx-rofa-orderCancellation', { id, deleteGrantCoupons: isAsked });
    expect(couponsOf(compId, COUPON_STATE.usable)).toHaveLength(isAsked ? 0 : 1);
  });

  test.each([0, 100])('an order with a deposit of %d brings them with its goods', (deposit) => {
    const payways = deposit ? cash(deposit) : [];
    const { id, compId } = place([line(skus[0], 5)], { giveCoupons: 1, payways });
    // Asked without a state, so a coupon that is given but not yet usable would fail this too.
    expect(couponsOf(compId)).toEqual([]);
    const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadOrderDetails', { id }).details;
    const main = { srcType: BillRecordType.OrderBill, relBillId: id };
    const goods = [{ ...line(skus[0], 5), relBillDetId }];
    // The delivery pays the rest: 400 after a deposit of 100, or all 500 without one.
    save('vx-rofa-saveBill', compId, goods, main, { payways: cash(500 - deposit) });
    expect(couponsOf(compId, COUPON_STATE.usable)).toHaveLength(1);
  });

  test('an order or a recharge whose coupon is spent ends only after a question', () => {
    // The recharge plan gives the coupon that beforeEach has just added.
    const rules = [
      { treshold: 300, coupons: [{ id: records('coupon', {}, own).at(-1)?.id, num: 1 }] },
    ];
    boss.ask('vx-rofa-rechargeCoupsPlan-save', { rules });
    const order = place([line(skus[0], 5)], { giveCoupons: 1, payways: cash(500) });
    // Placed for its new customer alone; without giveCoupons the order brings him nothing, so his
    // coupon can only come from the recharge.
    const { compId } = place([line(skus[0], 1)]);
    const main = { hashKey: 'recharge', shopId: 11, compId, rechargeMoney: 500 };
    const paid = { main, details: [], payways: cash(500), fin: {}, giveCoupons: 1 };
    const recharge = { id: boss.ask('vx-mdm-payForRechargeMoney', paid).val, compId };
    for (const [method, bill] of [
      ['vx-rofa-orderCancellation', order],
      ['vx-rofa-finInVipRechargeBill-deleteBill', recharge],
    ] as const) {
      const [coupon] = couponsOf(bill.compId, COUPON_STATE.usable);
      // Marks the coupon as spent on bill XS1, the number that the question has to mention.
      update('custCoupon', coupon.id, { flag: COUPON_STATE.used, billNo: 'XS1' }, own);
      // The consent is part of the key, so the confirmed request isn't taken for a repetition of
      // the first.
      const cancel = (consent?: string) =>
        boss.post(method, { id: bill.id, hashKey: `end ${bill.id} ${consent}`, consent });
      const { code, msg } = cancel();
      expect([code, msg]).toEqual([NEEDS_CONSENT, expect.stringContaining('XS1')]);
      // The text of the question is itself the consent: sent back unchanged, it lets the
      // cancelling through.
      expect(cancel(msg).code).toBe(0);
    }
  });
});

test('who may not see numbers sends a parcel to the whole one', () => {
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '收包裹', mobile: '' }).val;
  const detailAddress = '文三路 90 号';
  const place = { compId, custId: compId, contactName: '林晚', province: '浙江省', detailAddress };
  // The address keeps the whole number, the only place from which the masked one can be completed
  // later.
  boss.ask('vx-mdm-receiver-addr-save', { ...place, contactPhone: '13700001111' });
  const id = save('vx-rofa-saveBill', compId, [line(skus[0], 1)]);
  const trainee = logIn('13800000005');
  const [{ contactPhone }] = trainee.ask('vx-mdm-receiver-addr-list', { compId }).rows;
  expect(contactPhone).toBe('***1111');
  const sender = { senderProvince: '浙江省', senderCity: '杭州市', senderArea: '上城区' };
  const order = {
    id,
    providerId: 1,
    weight: 1,
    ...sender,
    senderAddress: '人民路 168 号',
    receiverName: '林晚',
    receiverProvince: '浙江省',
    receiverAddress: detailAddress,
    receiverMobile: contactPhone,
    receiverPhone: contactPhone,
  };
  // Within this test the name hides the imported ORDER with the states.
  const ORDER = 'vx-amkt-logis-createOrder';
  // No address of the customer ends in 2222. This has to come before the good order, because an
  // open parcel would answer before the number is looked at.
  expect(trainee.post(ORDER, { ...order, receiverMobile: '***2222' }).code).toBeLessThan(0);
  trainee.ask(ORDER, order);
  const sentTo = ({ ask }: typeof boss) => {
    const { receiverMobile, receiverPhone } = ask('vx-logis-details', { billId: id });
    return [receiverMobile, receiverPhone];
  };
  // The boss sees the whole number, which proves that it was stored although the trainee sent only
  // its end.
  expect(sentTo(boss)).toEqual(['13700001111', '13700001111']);
  expect(sentTo(trainee)).toEqual(['***1111', '***1111']);
});

/**
 * Delivers from the first line that is still open, so an order with several lines keeps the others
 * waiting.
 */
const deliver = (id: number, compId: number, num: number) => {
  const { details } = boss.ask('vx-rofa-loadUnDeliveryData', { id });
  const lines = [{ ...line(details[0], num), relBillDetId: details[0].relBillDetId }];
  return save('vx-rofa-saveBill', compId, lines, {
    srcType: BillRecordType.OrderBill,
    relBillId: id,
  });
};

test('an order tells which of its goods the customer had bought before', () => {
  const [one, other] = skus;
  const { id: first, compId } = place([line(one, 1)]);
  deliver(first, compId, 1);
  const second = save('vx-rofa-saveSaleOrder', compId, [line(one, 1), line(other, 1)]);
  const flags = (id: number) =>
    boss.ask('vx-rofa-loadOrderDetails', { id }).details.map(({ repFlag }: Form) => repFlag);
  // The first order stays at 0 even after its own delivery, because only what was bought before it
  // counts. In the second, just the style delivered earlier has 1.
  expect([flags(first), flags(second)]).toEqual([[0], [1, 0]]);
});

test('another shop’s order is only read, and so is any order without the right', () => {
  const { id } = place([line(skus[0], 2)]);
  const receiver = logIn('13800000009');
  const changes = [
    ['vx-rofa-orderDone', { id }],
    ['vx-rofa-orderCancellation', { id }],
    ['vx-rofa-sales-order-expectDate', { id, expectDate: '2030-01-31' }],
  ] as const;
  for (const [method, form] of changes) {
    expect(receiver.post(method, form).msg).toMatch('权限');
  }
  // Moves the order to shop 12 while the boss stays in 11, so the refusal is now about the shop
  // and not about rights. It is moved back before the last change, which has to succeed.
  update('order', id, { shopId: 12 }, own);
  for (const [method, form] of changes) expect(boss.post(method, form).msg).toMatch('切换');
  update('order', id, { shopId: 11 }, own);
  boss.ask(...changes[2]);
  expect(boss.ask('vx-rofa-loadOrderDetails', { id }).main.expectDate).toBe('2030-01-31');
});

test('the orders of a list are summed up by style and by colour and size', () => {
  const [one] = skus;
  // The same style in another colour, so the two share a row by style and part by colour and size.
  const two = skus.find(
    (sku) => sku.tenantSpuId === one.tenantSpuId && sku.colorId !== one.colorId,
  ) as Form;
  const begun = place([line(one, 5), line(two, 3)]);
  const given = place([line(one, 2)]);
  // Four of the five pieces of the first line come, which leaves 1 there and 3 in the other
  // colour.
  deliver(begun.id, begun.compId, 4);
  const sums = (ids: number[], ofStyle?: number, more: Form = {}) =>
    boss
      .ask('vx-rofa-sales-order-goodsSum', { ids: ids.join(), ofStyle, ...more })
      .rows.map(({ orderNum, undeliverNum }: Form) => [orderNum, undeliverNum]);
  const both = [begun.id, given.id];
  // Ordered are 5 + 3 + 2 = 10, and still to come are 1 + 3 + 2 = 6.
  expect(sums(both)).toEqual([[10, 6]]);
  // The first colour has 5 + 2 = 7 ordered and 1 + 2 = 3 to come; of the second nothing has come.
  expect(sums(both, one.tenantSpuId)).toEqual([
    [7, 3],
    [3, 3],
  ]);
  // Sizes stand in their order, however many of each were ordered.
  expect(sums([...both, place([line(two, 9)]).id], one.tenantSpuId)).toEqual([
    [7, 3],
    [12, 12],
  ]);
  const other = skus.find(({ tenantSpuId }) => tenantSpuId !== one.tenantSpuId) as Form;
  const elsewhere = place([line(other, 9)]);
  // The list was searched by a style.
  const { tenantSpuId } = one;
  // The nine pieces of the other style are among the ids, but the search by style has to keep them
  // out of the sums.
  const searched = [...both, elsewhere.id];
  expect(sums(searched, undefined, { tenantSpuId })).toEqual([[10, 6]]);
  expect(sums(searched, tenantSpuId, { tenantSpuId })).toHaveLength(2);
  boss.ask('vx-rofa-orderDone', { id: begun.id });
  // The finished order no longer waits for its 4 pieces, so only the 2 of the other are left,
  // while the ordered 10 stay.
  expect(sums(both)).toEqual([[10, 2]]);
});

// The goods cost 200, so of a note of 250 the drawer keeps 200, and all three cases end in the
// same sums.
test.each([
  ['today', {}, 200],
  ['an earlier day', { proDate: '2026-01-05' }, 200],
  ['with a larger note', {}, 250],
])(
  'who is no customer gets back what is left of the deposit that he paid %s',
  (_when, main, money) => {
    const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
    const accountId = accounts.find(({ name }) => name === '现金')?.id;
    const payways = [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }];
    const drawer = () => total('account', accountId);
    const before = drawer();
    const id = save('vx-rofa-saveSaleOrder', 0, [line(skus[0], 2)], main, { payways });
    const { main: head, details } = boss.ask('vx-rofa-loadUnDeliveryData', { id });
    save('vx-rofa-saveBill', 0, [{ ...details[0], num: 1, money: 100 }], head);
    // One piece of 100 has used up half of the 200 paid, so 100 is left.
    expect(boss.ask('vx-rofa-loadOrderDetails', { id }).main.prepaid).toBe(100);
    expect(drawer()).toBe(before + 200);
    boss.ask('vx-rofa-orderDone', { id });
    const done = boss.ask('vx-rofa-loadOrderDetails', { id });
    // Finishing gives that 100 back: the drawer keeps 100, the order counts 100 as paid, and
    // nothing is left of the deposit.
    expect([drawer(), done.main.payMoney, done.main.prepaid]).toEqual([before + 100, 100, 0]);
  },
);
