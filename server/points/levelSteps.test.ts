import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { Form, Session } from '../core/people/session';
import { find } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

let ask: ReturnType<typeof logIn>['ask'];
let session: Session;
let shirt: Form;
let accountId: number;
let customer: number;

beforeAll(() => {
  openTestShop();
  const boss = logIn();
  ask = boss.ask;
  session = boss.record as Session;
  [shirt] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const accounts = ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  accountId = accounts.find(({ name }: Form) => name === '现金').id;
  ask('vx-score-rule-scoreRule-saveRuleFromMeta', { domainKind: 21, money: 1, score: 1 });
  ask('vx-score-rule-scoreRule-saveRuleFromMeta', { domainKind: 22, money: 1, score: 10 });
});
afterAll(closeTestShop);

beforeEach(() => {
  customer = newCustomer();
});

const newCustomer = () => ask('vx-mdm-saveCustomer', { userName: randomUUID() }).val as number;
const levelOf = (id: number) => find('sc_user_cust', id, session)?.rank ?? 0;
const setLevel = (rank: number) =>
  ask('vx-mdm-batchUpdateCustProp', { ids: [customer], props: { rank } });

/** Pieces at 100, or so many that come back; `more` are fields of the head. */
function trade(num: number, more: Form = {}) {
  const { tenantSpuId, colorId, sizeId } = shirt;
  const money = 100 * num;
  const line = { tenantSpuId, colorId, sizeId, num, price: 100, realPrice: 100, money };
  const head = { hashKey: randomUUID(), shopId: 11, compId: customer, totalMoney: money };
  const main: Form = { ...head, ...more };
  const payways = [{ typeId: 1, accountId, money: main.totalMoney, payFlag: 1, tallyType: 1 }];
  const form = { isPend: 0, main, details: [line], payways, fin: {} };
  const { usedScore } = main;
  const paid = usedScore / 10;
  const specials = [{ matId: 0, matCode: '66666', num: -1, price: paid, money: -paid }];
  return ask('vx-rofa-saveBill', usedScore ? { ...form, specials } : form).val as number;
}
const cancel = (id: number) => ask('vx-rofa-cancellationBill', { id });
const spend = (usedScore: number) => trade(usedScore / 1000 + 1, { usedScore, totalMoney: 100 });

// From 500, 2000 and 5000 points on.
test.each<[string, number, () => void]>([
  ['goes with a sale that is cancelled', 0, () => cancel(trade(20))],
  [
    'goes with goods that come back, as far as their points led to it',
    1,
    () => {
      trade(20);
      trade(-14);
    },
  ],
  ['was a slip of the pen', 0, () => trade(1, { id: trade(60) })],
  [
    'goes with the sale to another customer',
    0,
    () => trade(20, { id: trade(20), compId: newCustomer() }),
  ],
  [
    'stays with what else has led to it',
    1,
    () => {
      const id = trade(6);
      trade(5);
      cancel(id);
    },
  ],
  [
    'stays when its points are spent, also if something else comes back then',
    2,
    () => {
      trade(21);
      spend(2000);
      trade(-1);
    },
  ],
  [
    'goes also when its points are spent by then',
    0,
    () => {
      const id = trade(20);
      spend(1000);
      cancel(id);
    },
  ],
  [
    'goes with all goods, also with those that its points had paid',
    0,
    () => {
      trade(20);
      spend(2000);
      trade(-23);
    },
  ],
  [
    'comes again with a return that is cancelled',
    2,
    () => {
      trade(20);
      cancel(trade(-20));
    },
  ],
  [
    'falls no lower than where somebody had put him',
    1,
    () => {
      setLevel(1);
      cancel(trade(20));
    },
  ],
  [
    'stays where somebody has put him since',
    3,
    () => {
      const id = trade(20);
      setLevel(3);
      cancel(id);
    },
  ],
  [
    'stays where somebody has put him back to it',
    1,
    () => {
      trade(6);
      setLevel(3);
      trade(-2);
      setLevel(1);
      trade(1, { notProduceScore: 1 });
      trade(-1);
    },
  ],
  [
    'stays when another rule makes its points fewer',
    2,
    () => {
      trade(21);
      const rule = { domainKind: 21, money: 10 };
      ask('vx-score-rule-scoreRule-saveRuleFromMeta', { ...rule, score: 1 });
      ask('vx-rofa-recalculationRofaScore');
      trade(-1);
      ask('vx-score-rule-scoreRule-saveRuleFromMeta', { ...rule, score: 10 });
    },
  ],
])('a level that points led to %s', (_what, level, happens) => {
  happens();
  expect(levelOf(customer)).toBe(level);
});
