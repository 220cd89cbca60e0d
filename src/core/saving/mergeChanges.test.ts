/*
 * Runs a table of three-way merges through one shared body. Each case holds a record as the user
 * first saw it, what he typed and what the record has become, along with the merged form and the
 * fields that changed. The body merges the same case again with an untouched form, and where there
 * is a clash, once more in favour of the others.
 */
import { expect, test } from 'vitest';
import { mergeChanges } from './mergeChanges';

/**
 * Rows are told apart by colour and size, so `sku(2, 5)` and `sku(2, 6)` share the key "2,1" and
 * merge as one row with another price.
 */
const sku = (colorId: number, price: number) => ({ colorId, sizeId: 1, price });

interface Case {
  before: object;
  typed: object;
  now: object;
  form: object;
  /**
   * Order counts here: fields stand as the merge first meets them, and a case without the list
   * expects it empty.
   */
  theirs?: string[];
  both?: string[];
}

test.each<[string, Case]>([
  [
    'a remark begins with a brace',
    {
      before: { rem: '', name: 'a' },
      typed: { rem: '{VIP}', name: 'a' },
      now: { rem: '', name: 'b' },
      form: { rem: '{VIP}', name: 'b' },
      theirs: ['name'],
    },
  ],
  [
    'each changed another field',
    {
      before: { ver: 1, name: 'a', price: 1 },
      typed: { ver: 1, name: 'b', price: 1 },
      now: { ver: 2, name: 'a', price: 2 },
      form: { ver: 2, name: 'b', price: 2 },
      theirs: ['ver', 'price'],
    },
  ],
  [
    'both changed the same field',
    {
      before: { price: 1 },
      typed: { price: 2 },
      now: { price: 3 },
      form: { price: 2 },
      both: ['price'],
    },
  ],
  [
    'both had the same thought',
    { before: { price: 1 }, typed: { price: 2 }, now: { price: '2' }, form: { price: 2 } },
  ],
  [
    'fields lie deeper, also as text',
    {
      before: { dto: { name: 'a', rem: '' }, props: '{"rate":1,"mantissa":5}' },
      typed: { dto: { name: 'b', rem: '' }, props: '{"rate":2,"mantissa":5}' },
      now: { dto: { name: 'a', rem: 'x' }, props: '{"rate":1,"mantissa":9}' },
      form: { dto: { name: 'b', rem: 'x' }, props: '{"rate":2,"mantissa":9}' },
      theirs: ['rem', 'mantissa'],
    },
  ],
  [
    'one took a colour away, the other added one and changed a price',
    {
      before: { colorIds: '1,2', skus: [sku(1, 5), sku(2, 5)] },
      typed: { colorIds: '2', skus: [sku(2, 5)] },
      now: { colorIds: '1,2,3', skus: [sku(1, 5), sku(2, 6), sku(3, 5)] },
      form: { colorIds: '2,3', skus: [sku(2, 6), sku(3, 5)] },
      theirs: ['colorIds', 'price', 'skus'],
    },
  ],
  [
    'the row that one changed is gone',
    {
      before: { skus: [sku(1, 5)] },
      typed: { skus: [sku(1, 6)] },
      now: { skus: [] },
      form: { skus: [sku(1, 6)] },
      both: ['skus'],
    },
  ],
  [
    'steps of a rule can’t be told apart',
    {
      before: { rule: [{ num: 1 }] },
      typed: { rule: [{ num: 2 }] },
      now: { rule: [{ num: 3 }, { num: 4 }] },
      form: { rule: [{ num: 2 }] },
      both: ['rule'],
    },
  ],
])('%s', (_reason, { before, typed, now, form, theirs = [], both = [] }) => {
  expect(mergeChanges(before, typed, now)).toEqual({ form, theirs, both });
  // Whoever typed nothing must get the present record whole, including rows that were added or
  // removed.
  expect(mergeChanges(before, before, now).form).toEqual(now);
  // This holds for the whole form because the clashing cases have a single field; elsewhere, edits
  // that only the user made would survive 'now' as well.
  if (both.length) expect(mergeChanges(before, typed, now, 'now').form).toEqual(now);
});
