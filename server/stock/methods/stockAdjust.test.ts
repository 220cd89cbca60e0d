/*
 * Checks correcting the stock of one colour and size and reading the records of it. The tests
 * share one shop and one item, and what they correct stays, so those that need a certain stock set
 * it first. Corrections go through post, which gives the answer code even when the request is
 * refused.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { dateText } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const CLERK = '13800000003';
const SHOP = 11;

let boss: ReturnType<typeof logIn>;
let style: Form;
let sku: { tenantSpuId: number; colorId: number; sizeId: number };

/**
 * The answer is keyed by style, colour and size joined with underscores; without a stock row the
 * result is undefined.
 */
const stock = () => {
  const found = boss.ask('vx-dres-fetchGoodsInventory', { tenantSpuIds: [style.id] });
  return found[[sku.tenantSpuId, sku.colorId, sku.sizeId].join('_')]?.stockNum;
};
/**
 * More is spread last, so it can replace the shop or the lines.
 */
const adjust = (commitNum: unknown, more: Form = {}, who = boss) =>
  who.post('vx-dres-adjustInv', { invId: SHOP, billDetails: [{ ...sku, commitNum }], ...more });
const recordsOf = (form: Form, who = boss): Form[] =>
  who.ask('vx-dres-goodsStockModifyRecord', { orderBy: 'createdDate desc', ...form }).rows;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const goods: Form[] = boss.ask('vx-dres-spu-list', {}).rows;
  // Ids come as text with commas between them, so a comma means that the style has several sizes.
  style = goods.find(({ sizeIds }) => String(sizeIds).includes(',')) as Form;
  const first = (ids: string) => Number(ids.split(',')[0]);
  sku = {
    tenantSpuId: style.id,
    colorId: first(style.colorIds),
    sizeId: first(style.sizeIds),
  };
});
afterAll(closeTestShop);

test('a corrected stock counts at once, and the record says who made what of it', () => {
  // Gives the next correction a known figure to start from, which the record must show as 5.
  adjust(5);
  expect(adjust(3).code).toBe(0);
  expect(stock()).toBe(3);
  const [last] = recordsOf({ existTenantSpuId: String(style.id) });
  expect(last.vxCaption.createdBy).toBe(boss.record.userName);
  expect(last.details).toMatchObject([
    { beforeAdjustNum: 5, commitNum: 3, dresCode: style.code, colorId: sku.colorId },
  ]);
  expect(last.details[0].vxCaption.colorId).toBeTruthy();
});

test.each<[string, unknown, Form]>([
  ['no number', '', {}],
  ['not a number', 'many', {}],
  ['another shop', 4, { invId: 12 }],
  ['a size that the style never had', 4, { billDetails: [{ tenantSpuId: 0, commitNum: 4 }] }],
  ['nothing to change', 4, { billDetails: [] }],
])('refuses %s and leaves the stock alone', (_reason, num, more) => {
  const before = stock();
  expect(adjust(num, more).code).toBeLessThan(0);
  expect(stock()).toBe(before);
});

test('a clerk may look at the records and change nothing', () => {
  const clerk = logIn(CLERK);
  expect(adjust(9, {}, clerk).code).toBeLessThan(0);
  expect(recordsOf({}, clerk).length).toBe(recordsOf({}).length);
});

test('records are found by style and by code, and others are not', () => {
  const number = recordsOf({}).length;
  expect(number).toBeGreaterThan(0);
  // Holds because the records made so far are all of this one style; the lower case shows that the
  // case of the code doesn't matter.
  expect(recordsOf({ code: style.code.toLowerCase() })).toHaveLength(number);
  expect(recordsOf({ code: 'no such code' })).toHaveLength(0);
  expect(recordsOf({ existTenantSpuId: '1' })).toHaveLength(0);
});

test.each<
  [string, ['sold' | 'corrected', number][], typed: number, left: number, isAsked: boolean]
>([
  ['pieces that are sold meanwhile stay sold', [['sold', 3]], 11, 8, false],
  ['nothing left is nothing left', [['sold', 3]], 0, 0, false],
  ['a colleague says meanwhile how many there are', [['corrected', 12]], 11, 13, true],
  [
    'he says so before a sale',
    [
      ['corrected', 12],
      ['sold', 1],
    ],
    11,
    12,
    true,
  ],
])('somebody sees ten pieces and corrects them: %s', (_case, meanwhile, typed, left, isAsked) => {
  adjust(10);
  for (const [what, num] of meanwhile) {
    // Sent without seenNum, so the figure is taken as it is, without comparing it to what was
    // seen.
    if (what === 'corrected') adjust(num);
    else {
      const line = { ...sku, num, price: 10, realPrice: 10, money: 10 * num };
      const [{ id: accountId }] = boss.ask('vx-fin-acct-list-by-tenantReal', {
        shopId: SHOP,
        name: '现金',
      }).rows;
      boss.ask('vx-rofa-saveBill', {
        isPend: 0,
        main: { hashKey: randomUUID(), shopId: SHOP, proDate: dateText(), totalMoney: 10 * num },
        details: [line],
        payways: [{ typeId: 1, accountId, money: 10 * num, payFlag: 1, tallyType: 1 }],
        fin: { balance: 0 },
      });
    }
  }
  // The typed figure counts from the ten that were seen. After three are sold, 7 + 11 - 10 leaves
  // 8, while a typed 0 stays 0 instead of becoming -3.
  const billDetails = [{ ...sku, commitNum: typed, seenNum: 10 }];
  const first = adjust(typed, { billDetails });
  expect(first.code !== 0).toBe(isAsked);
  // After a colleague's 12, going on gives 12 + 11 - 10 = 13, and with one sold since then 12. The
  // question has to be answered with its own text before that is saved.
  if (isAsked) {
    expect(first.msg).toContain('改为');
    expect(adjust(typed, { billDetails, consent: first.msg }).code).toBe(0);
  }
  expect(stock()).toBe(left);
});
