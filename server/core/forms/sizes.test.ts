/*
 * Sends forms through `post` to a full shop and compares the message that comes back: an empty one
 * for what fits, the exact refusal for what doesn't. One shop, opened before the first test,
 * serves them all, so what one test saves is still there for the next. Two tests go round `post`:
 * one times `fitSizes` by itself, the other calls a handler directly to save a sum that `post`
 * would refuse.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { of, openFullShop } from '../../everyForm';
import { methods } from '../../methods';
import { closeTestShop, logIn } from '../../testShop';
import type { Form, Session } from '../people/session';
import { transaction } from '../records/db';
import { total } from '../records/ledger';
import { annotate, get } from '../records/record';
import { fitSizes } from './sizes';

let boss: Session;
let formsOfBoss: Map<string, Form | undefined>;
let post: ReturnType<typeof logIn>['post'];

beforeAll(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  ({ boss, formsOfBoss } = openFullShop());
  ({ post } = logIn());
});
afterAll(closeTestShop);

/** A sale on credit. */
const sale = (money: number, rem = '') => {
  // Nothing is paid, so the whole sum goes to the balance as a debt. The key is new each time, or
  // a second sale would count as a repetition of the first.
  const { main, details, ...form } = formsOfBoss.get('vx-rofa-saveBill') as Form;
  return {
    ...form,
    main: { ...main, hashKey: randomUUID(), totalMoney: money, rem },
    details: [{ ...details[0], price: money, realPrice: money, money }],
    payways: [],
    fin: { balance: -money },
  };
};
const customer = (fields: object) => {
  // Read anew at each call, because every save before may have changed `ver`.
  const { userName, ver } = get('sc_user_cust', of('sc_user_cust'), boss);
  return { id: of('sc_user_cust'), ver, userName, ...fields };
};

/**
 * `codes(3)` is '1,2,3'.
 */
const codes = (num: number) => Array.from({ length: num }, (_code, at) => at + 1).join();
const TOO_MANY = '提交的内容过多，请分批操作';
/**
 * Colours and sizes multiply: 400 by 400 are 160,000 combinations, and nine goods of 50 by 50 are
 * 22,500.
 */
const goods = (name: string, colors: number, sizes: number) => ({
  spuCommonDto: { name, code: name, colorIds: codes(colors), sizeIds: codes(sizes) },
});

/**
 * 18 letters 20 times are 360: too many for a name or a remark, few for a free text. Sixty times
 * that, 21,600, is too long for a free text as well.
 */
const LONG = 'Wears M, no wool. '.repeat(20);
const FEEDBACK = 'vx-rofa-feedback-save';
const TOO_LONG = '文字过长，最多20000个字';
const feedback = (content: string) => ({ module: 'sale', content, hashKey: randomUUID() });

// The forms are functions because this table is built before `beforeAll` has opened the shop.
test.each<[string, method: string, form: () => object, refusal: string]>([
  ['a coat for 90 billion', 'vx-rofa-saveBill', () => sale(9e10), ''],
  ['one for 900 billion', 'vx-rofa-saveBill', () => sale(9e11), '金额或数量过大'],
  ['a short remark', 'vx-rofa-saveBill', () => sale(100, LONG.slice(0, 200)), ''],
  ['a long one', 'vx-rofa-saveBill', () => sale(100, LONG), '文字过长，最多256个字'],
  ['a remark of two lines', 'vx-mdm-saveCustomer', () => customer({ rem: 'Wears M\nNo wool' }), ''],
  [
    'a name without end',
    'vx-mdm-saveCustomer',
    () => customer({ userName: LONG }),
    '文字过长，最多200个字',
  ],
  [
    'a long remark that the record has already',
    'vx-mdm-saveCustomer',
    () => {
      // Put into the record directly, as a form with 362 letters would be refused. The quote and
      // the line break are escaped in stored JSON, so they match only once it is parsed.
      annotate('sc_user_cust', of('sc_user_cust'), { rem: `${LONG}"\n` }, boss);
      const userCust = customer({ rem: `${LONG}"\n`, bodyHeight: 170 });
      return { userCust };
    },
    '',
  ],
  [
    'a batch of thousands',
    'vx-dres-branchSpu-updatePropByWhere',
    () => ({
      spuRange: { tenantSpuIds: Array(9_000).fill(of('dres_style')).join() },
      propName: 'discount',
      val: 0.9,
    }),
    '',
  ],
  ['goods in 400 colours', 'vx-dres-saveGoods', () => goods('A400', 400, 1), ''],
  ['in 400 sizes, too', 'vx-dres-saveGoods', () => goods('B400', 400, 400), TOO_MANY],
  [
    'many such goods, each in fewer',
    'vx-dres-spu-createBatch',
    () => ({ spus: Array.from({ length: 9 }, (_goods, at) => goods(`C${at}`, 50, 50)) }),
    TOO_MANY,
  ],
  ['words that begin like a record', FEEDBACK, () => feedback(`[${LONG.repeat(60)}`), TOO_LONG],
  ['such words in one', FEEDBACK, () => feedback(JSON.stringify([LONG.repeat(60)])), TOO_LONG],
  ['a long record', FEEDBACK, () => feedback(JSON.stringify(Array(60).fill(LONG))), ''],
])('%s', (_what, method, form, refusal) => {
  expect(post(method, form()).msg).toBe(refusal);
});

test('long texts and the records that a form names hold nobody up', () => {
  const { details, main, ...others } = sale(1);
  // 242 to 245 letters: they fit a remark, but not a name, and the number makes each one
  // different.
  const remarks = Array.from({ length: 1500 }, (_rem, at) => `${at} ${LONG.slice(0, 240)}`);
  const { val: id } = post('vx-rofa-saveBill', {
    ...others,
    details: remarks.map((rem) => ({ ...details[0], rem })),
    main: { ...main, totalMoney: remarks.length },
    fin: { balance: -remarks.length },
  }).data;
  // Each part names the same sale, which must not be read again for each of them.
  const parts = Array.from({ length: 200 }, (_part, at) => [`part${at}`, { id }]);
  // Too long for names, but the sale has them.
  const asked = () => remarks.slice(-400).map((name) => ({ name }));
  const timesMs = [1, 2, 3, 4, 5].map(() => {
    // The names are made anew for each run: `fitSizes` trims them in place, and without the space
    // at their end they would no longer equal the stored remarks.
    const form = { ...Object.fromEntries(parts), names: asked() };
    const begun = performance.now();
    fitSizes(form, boss);
    return performance.now() - begun;
  });
  // The quickest run counts, since other work on the machine only adds time.
  expect(Math.min(...timesMs)).toBeLessThan(20);
});

// Short texts skip the rest of `fitText` only if they have no line break, so this one is still
// trimmed and joined.
test('a name is one line', () => {
  post('vx-mdm-saveCustomer', customer({ userName: ' Li\r\n Muzi\n' }));
  expect(get('sc_user_cust', of('sc_user_cust'), boss).userName).toBe('Li Muzi');
});

// `slice(0, 1)` leaves the first of the emoji's two code units, which alone is no character.
test('half of an emoji that a full field has cut in two is left out', () => {
  post('vx-mdm-saveCustomer', customer({ userName: `Li Muzi${'🧥'.slice(0, 1)}` }));
  expect(get('sc_user_cust', of('sc_user_cust'), boss).userName).toBe('Li Muzi');
});

// Near 1e11 neighbouring binary numbers lie about 0.000015 apart, so adding such a sum and taking
// it back can leave a trace in 794.35. `toBe` forgives none.
test('what a customer owes is the same to the cent beside the largest sale, and after it', () => {
  const owes = () => total('balance', of('sc_user_cust'), 0);
  post('vx-rofa-saveBill', sale(794.35));
  const before = owes();
  const { val: id } = post('vx-rofa-saveBill', sale(99_999_999_999.99)).data;
  expect(post('vx-rofa-cancellationBill', { id }).msg).toBe('');
  expect(owes()).toBe(before);
});

test('a sale from before there was a limit is listed, opens, prints and can be cancelled', () => {
  // 1e16 is even above the largest safe integer, so the handler gets it directly, within a
  // transaction of its own.
  const form = { jsonParam: undefined, ...sale(1e16) };
  const { val: id } = transaction(() => methods['vx-rofa-saveBill'](form, boss)) as Form;
  // Cancelling comes after whatever reads the sale, and the list once more after that, to show it
  // cancelled.
  for (const [method, asked] of [
    ['vx-rofa-sales-bill-list', {}],
    ['vx-rofa-index-diary', {}],
    ['vx-rofa-getBillFull', { id }],
    ['vx-printer-saleBillPrint', { id }],
    ['vx-rofa-cancellationBill', { id }],
    ['vx-rofa-sales-bill-list', {}],
  ] as const) {
    // The method stands beside the message so that a failure tells which one it was.
    expect([method, post(method, asked).msg]).toEqual([method, '']);
  }
});
