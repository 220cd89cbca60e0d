/*
 * Checks which price `linePrice` chooses where several could apply. Each row lays its fields over
 * empty goods and over common terms, whose 99.9 at 0.85 makes the usual price 84.915; results are
 * compared unrounded.
 */
import { expect, test } from 'vitest';
import { GoodsItem } from '../../db/GoodsItem';
import { linePrice, timeLimitRulesOf } from './linePrice';

const terms = { price: 99.9, isReturn: false, isHeld: false, discount: 0.85 };
/**
 * Goes through `timeLimitRulesOf` with a style id in text and looks it up by number, so the rows
 * depend on that conversion too.
 */
const ruled = (execType: number | string, execNum?: number | string) =>
  timeLimitRulesOf([{ spuList: [{ spuId: '1', execVal: { execType, execNum } }] }]).get(1);

// A rule of 8 tenths gives 99.9 × 0.8 = 79.92 and wins over a last price of 70, though that is
// lower.
test.each([
  ['a discount', {}, {}, 84.915],
  ['a special offer has no discount', { special: 1, lastPrice: 70 }, {}, 99.9],
  ['an activity keeps the list price', { lastPrice: 70 }, { isHeld: true }, 99.9],
  ['but not of returned goods', { lastPrice: 70 }, { isHeld: true, isReturn: true }, 70],
  ['a discount in tenths beats the last price', { lastPrice: 70 }, { rule: ruled('1', 8) }, 79.92],
  ['a discount without a number is none', {}, { rule: ruled(1) }, 99.9],
  ['a fixed price', {}, { rule: ruled(2, '59') }, 59],
  ['the last price beats the discount', { lastPrice: '70' }, {}, 70],
  ['a last price of 0 is none', { lastPrice: 0 }, {}, 84.915],
  ['a return gets what was paid', { lastPrice: 70, returnPrice: 66 }, { isReturn: true }, 66],
  ['nothing, where points paid it', { lastPrice: 70, returnPrice: 0 }, { isReturn: true }, 0],
  ['or the last price', { lastPrice: 70 }, { isReturn: true, rule: ruled(1, 5) }, 70],
  ['what nobody bought, on offer', {}, { isReturn: true, rule: ruled(2, 20) }, 20],
  ['the same at a discount below it', {}, { isReturn: true, rule: ruled(2, 90) }, 84.915],
])('%s', (_reason, goods, special, price) => {
  expect(linePrice(new GoodsItem(goods), { ...terms, ...special })).toBe(price);
});
