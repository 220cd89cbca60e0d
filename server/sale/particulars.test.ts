/*
 * Lets a clerk who may correct sales, but change neither their prices nor their gifts, hand a
 * saved sale to another customer, and reads back what that did to the bill and to the points. The
 * boss makes the sale with `sell`, the clerk corrects it with `change`, and both logins and the
 * cash account come from one setup that the two tests share. Sales and customers are made anew in
 * each test.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { Features } from '../../src/core/rights/Features';
import type { Form, Session } from '../core/people/session';
import { post, total } from '../core/records/ledger';
import { dateText, get, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const OWNER: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const CHANGE = 'vx-rofa-salesbill-changeParticulars';
const OWN_MONEY = { typeId: BillCustomPayModelType.balancePay, payFlag: 1, tallyType: 1 };

let boss: ReturnType<typeof logIn>;
/** Corrects sales, but neither their prices nor their gifts. */
let clerk: ReturnType<typeof logIn>;
let cash: Form;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  clerk = logIn('13800000005');
  const role = get('role', Number(clerk.record.roleIds), OWNER);
  // The list of rights is handed over as a whole, so those that the role has already are put into
  // it again.
  update('role', role.id, { funcs: [...role.funcs, { id: Features.sale.update }] }, OWNER);
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  const { id: accountId } = accounts.find(({ name }) => name === '现金') as Form;
  cash = { typeId: 1, accountId, payFlag: 1, tallyType: 1 };
});
afterAll(closeTestShop);

const customer = () =>
  boss.ask('vx-mdm-saveCustomer', { userName: `客户${randomUUID()}`, vipFlag: 1 }).val as number;

/** The owner sells something cheaper than it is, and gives something else away. */
function sell(compId: number, way: Form) {
  const [first, other] = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows as Form[];
  const line = ({ tenantSpuId, colorId, sizeId }: Form, realPrice: number, typeId = 0) => {
    const goods = { tenantSpuId, colorId, sizeId, num: 1, price: 100, typeId };
    return { ...goods, realPrice, money: realPrice };
  };
  return boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: randomUUID(), shopId: 11, compId, ownerId: 102, totalMoney: 12 },
    details: [line(first, 12), line(other, 0, 2)],
    payways: [{ ...way, money: 12 }],
    fin: {},
  }).val as number;
}

const change = (id: number, compId: number) =>
  clerk.post(CHANGE, { hashKey: randomUUID(), id, compId, ownerIds: '102', rem: '补会员' });

test('who may change neither prices nor gifts says whose a sale is, and leaves it as it was sold', () => {
  const [sale, compId] = [sell(0, cash), customer()];
  const content = () => {
    const { details, payways } = boss.ask('vx-rofa-getBillFull', { id: sale, isPend: 0 });
    return [...details, ...payways].map(({ num, realPrice, money, typeId }: Form) => {
      return { num, realPrice, money, typeId };
    });
  };
  // The sale had no customer at first (compId 0), so the 12 points at the end come from the
  // change: 12 were paid, and they now count for the customer named later.
  const before = content();
  expect(change(sale, compId).msg).toBe('');
  expect(content()).toEqual(before);
  expect(get('sale', sale, OWNER)).toMatchObject({ compId, ownerId: 102, rem: '补会员' });
  expect(total('score', compId)).toBe(12);
});

test('what its customer has paid with his own money stays his', () => {
  const former = customer();
  // He needs 12 of his own to pay with. It is this payment that binds the sale to him: a change
  // that names him again passes.
  post(-1, dateText(), [{ what: 'stored', a: former, num: 12 }]);
  const sale = sell(former, OWN_MONEY);
  expect(change(sale, customer()).msg).toContain('不能改客户');
  expect(change(sale, former).msg).toBe('');
});
