import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { minus, plus, round, times } from '../../src/core/numbers/DecimalMath';
import { costOf, linesOf } from '../bill/billLines';
import type { Form, Session } from '../core/people/session';
import { seededRandom } from '../core/random';
import { rows } from '../core/records/db';
import { stockOf, total } from '../core/records/ledger';
import { dateText, get, records } from '../core/records/record';
import type { Sku } from '../stock/openGoods';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const SHOP = 11;
const FROM = Number(process.env.FROM ?? 1);
const LIVES = Number(process.env.LIVES ?? 25);
const STEPS = Number(process.env.STEPS ?? 14);
const SESSION = { unitId: 1, shopId: SHOP } as Session;
const { OrderBill } = BillRecordType;

const CANCEL: Record<string, string> = {
  purchase: 'vx-rofa-cancelPurchaseBill',
  purchaseOrder: 'vx-rofa-purchaseOrderCancellation',
  supplierPayment: 'vx-mdm-canclePayForGiveMoney',
};

let boss: ReturnType<typeof logIn>;
let suppliers: number[];
let cash: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  suppliers = boss
    .ask('vx-mdm-fetchSupplierList', {})
    .rows.slice(0, 2)
    .map(({ id }: Form) => id);
  cash = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: SHOP, name: '现金' }).rows[0].id;
});
afterAll(closeTestShop);

const sumOf = (all: Form[], field: string) => plus(0, ...all.map((one) => Number(one[field])));

/** Goods of two sizes that nobody gave a cost. */
const newGoods = (priceBySku: number): number =>
  boss.ask('vx-dres-saveGoods', {
    spuCommonDto: { name: '亚麻衬衫', stdprice1: 100 },
    spuExtraDto: { colorIds: '1', sizeIds: '8,9', priceBySku, orgSuppId: suppliers[priceBySku] },
  }).val;

/** A shop buys two styles of two suppliers, in whichever way, and changes its mind. */
function openLife(seed: number) {
  const random = seededRandom(seed);
  const styles = [newGoods(0), newGoods(1)];
  const saved: { kind: string; id: number }[] = [];
  const pickOf = (kind: string) => random.pick(saved.filter((bill) => bill.kind === kind));

  function line(num: number): Form {
    const sku = { tenantSpuId: random.pick(styles), colorId: 1, sizeId: random.pick([8, 9]) };
    const price = random.int(40, 180) / 2;
    return { ...sku, num, price, realPrice: price, money: times(num, price) };
  }

  function bill(details: Form[], main: Form = {}, deposit = 0): Form {
    const goods = sumOf(details, 'money');
    const [favorMoney, otherCost] =
      goods > 60 ? [random.pick([0, 5]), random.pick([0, 12])] : [0, 0];
    const totalMoney = minus(plus(goods, otherCost), favorMoney);
    const compId = random.pick([...suppliers, 0]);
    const head = { hashKey: randomUUID(), shopId: SHOP, proDate: dateText(), compId };
    const whole: Form = { ...head, favorMoney, otherCost, totalMoney, ...main };
    const some = [totalMoney, 0, round(totalMoney / 2, 2), Math.max(0, totalMoney - deposit)];
    // Nobody unknown owes anything, or is owed it.
    const money = whole.compId ? random.pick(some) : totalMoney;
    const payways = money ? [{ typeId: 1, accountId: cash, money, payFlag: 1, tallyType: 1 }] : [];
    return { isPend: 0, main: whole, details, payways, fin: { balance: 0 } };
  }

  /** What comes of it; whoever is asked whether to go on does. */
  function send(method: string, given: Form): Form | undefined {
    const form = { hashKey: randomUUID(), ...given };
    const first = boss.post(method, form);
    const { code, data, msg } =
      first.code === NEEDS_CONSENT ? boss.post(method, { ...form, consent: first.msg }) : first;
    if (code === -500) throw new Error(`${method}: ${msg}`);
    return code === 0 ? data : undefined;
  }
  function keep(kind: string, reply: Form | undefined) {
    const ids = String(reply?.ids ?? reply?.val ?? '').split(',');
    for (const id of ids.filter(Boolean)) saved.push({ kind, id: Number(id) });
  }
  const save = (kind: 'purchase' | 'purchaseOrder', form: Form) =>
    keep(kind, send(`vx-rofa-savePurchase${kind === 'purchase' ? 'Bill' : 'Order'}`, form));

  const cancel = ({ kind, id }: (typeof saved)[0]) => send(CANCEL[kind], { id });

  const deeds = {
    buy: () => save('purchase', bill([line(3), line(random.pick([2, -1]))])),
    buyFromAll() {
      const details = [line(2), line(random.pick([1, -1]))];
      const form = bill(details, { compId: 0, autoMatchSuppFlag: 1, favorMoney: 0, otherCost: 0 });
      const main = { ...form.main, totalMoney: sumOf(details, 'money') };
      save('purchase', { ...form, main, payways: [] });
    },
    change() {
      const kind = random.pick(['purchase', 'purchaseOrder'] as const);
      const { id } = pickOf(kind) ?? {};
      if (!id) return;
      const { ver } = get(kind, id, SESSION);
      const method = `vx-rofa-savePurchase${kind === 'purchase' ? 'Bill' : 'Order'}`;
      send(method, bill([line(2), line(1)], { id, ver }));
    },
    order: () => save('purchaseOrder', bill([line(4), line(3)])),
    receive() {
      const { id } = pickOf('purchaseOrder') ?? {};
      if (!id) return;
      const { code, data } = boss.post('vx-rofa-loadPurchaseUnDeliveryData', { id });
      if (code !== 0) return;
      const { main, details } = data as Form;
      const come = (details as Form[]).flatMap(({ id: relBillDetId, deliverNum, ...ordered }) => {
        const { tenantSpuId, colorId, sizeId, price, realPrice } = ordered;
        const num = random.int(0, ordered.num - deliverNum);
        const sku = { relBillDetId, tenantSpuId, colorId, sizeId, price, realPrice };
        return num ? [{ ...sku, num, money: times(num, realPrice) }] : [];
      });
      const { compId, ver: relBillVer, prepaid } = main;
      const origin = { srcType: OrderBill, relBillId: id, relBillVer, compId };
      if (come.length) save('purchase', bill(come, origin, prepaid));
    },
    finish() {
      const { id } = pickOf('purchaseOrder') ?? {};
      if (id) send('vx-rofa-purchaseOrderDone', { id });
    },
    pay() {
      const head = { shopId: SHOP, proDate: dateText(), compId: random.pick(suppliers) };
      const account = { accountId: cash, payCap: 1, payMoney: random.int(10, 90) };
      keep('supplierPayment', send('vx-mdm-payForGiveMoney', { ...head, ...account }));
    },
    takeBack() {
      const found = random.pick(saved);
      if (found && cancel(found)) saved.splice(saved.indexOf(found), 1);
    },
  };
  const names = Object.keys(deeds) as (keyof typeof deeds)[];
  return {
    /** Does something, and says what. */
    live() {
      const name = random.pick(names);
      deeds[name]();
      return name;
    },
    endAll() {
      for (const one of saved.toReversed()) cancel(one);
    },
    /** Colours and sizes that cost something else than was ever paid for them. */
    wrongCosts: () =>
      styles.flatMap((id) => {
        const bought = rows<Sku & { bill: number; realPrice: number }>(
          `SELECT bill, tenantSpuId, colorId, sizeId, realPrice FROM line
           WHERE tenantSpuId = ? AND kind = 'purchase' AND flag = 1 AND num > 0`,
          id,
        );
        const paidFor = ({ bill: purchase, realPrice }: (typeof bought)[0]) => {
          const goods = sumOf(
            linesOf(purchase).filter(({ num }) => num > 0),
            'money',
          );
          const off = Number(get('purchase', purchase, SESSION).favorMoney ?? 0);
          return round((realPrice * (goods > off ? goods - off : goods)) / goods, 2);
        };
        const { priceBySku } = get('dres_style', id, SESSION);
        const isSame = (one: Sku, other: Sku) => !priceBySku || one.sizeId === other.sizeId;
        return bought.filter((sku) => {
          const prices = bought.filter((one) => isSame(one, sku)).map(paidFor);
          return !prices.includes(costOf(sku, SESSION));
        });
      }),
    /** What is in the books of all this. */
    books: () => ({
      cash: total('account', cash),
      suppliers: suppliers.map((id) => total('balance', id)),
      pieces: styles.flatMap((id) => stockOf(id).filter(({ num }) => num)),
      costs: styles.map((id) => get('dres_style', id, SESSION).purPrice),
    }),
  };
}

test('whatever a shop buys, orders and takes back, each cent is somebody’s, and in the end nothing is left of it', () => {
  const faults: object[] = [];
  for (let seed = FROM; seed < FROM + LIVES; seed += 1) {
    const { live, endAll, books, wrongCosts } = openLife(seed);
    // Money that has left the shop pays for its goods, or is credit with a supplier.
    const whole = () => {
      const purchases = records('purchase', { flag: 1 }, SESSION);
      return plus(books().cash, ...books().suppliers, sumOf(purchases, 'due'));
    };
    const [before, sum] = [books(), whole()];
    for (let step = 1; step <= STEPS; step += 1) {
      const deed = live();
      const found = { lost: minus(whole(), sum), costs: wrongCosts() };
      if (!found.lost && !found.costs.length) continue;
      faults.push({ seed, step, deed, ...found });
      break;
    }
    endAll();
    const after = books();
    if (JSON.stringify(after) !== JSON.stringify(before)) faults.push({ seed, before, after });
  }
  expect(faults).toEqual([]);
});
