/*
 * Sends goods from the head office whose label the shop already has on its coat, then takes them
 * in twice. The collision is staged by writing the coat's barcode onto the office's sweater, and
 * the answers to the owner's requests show whether the shop was warned.
 */
import { expect, test, vi } from 'vitest';
import { records, update } from '../core/records/record';
import { send, unpack } from '../stories/chainDeeds';
import { planShop, shop } from '../stories/openStory';
import { joinPartner, partners } from '../stories/partners';
import { as } from '../stories/people';
import { enterGoods } from '../stories/stockDeeds';

const open = planShop({
  goods: {},
  prepare() {
    enterGoods('coat', 100, 50, 10);
    joinPartner('the head office');
  },
});

const OWN = { unitId: 1, shopId: 11 } as never;

test('a label that the shop has on other goods is named as the new ones come, and stays what it was', () => {
  open();
  const [{ barcode }] = records('dres_style_detail', { tenantSpuId: shop.goods.coat }, OWN);
  const office = { unitId: partners.get('the head office')?.unitId } as never;
  const [{ id }] = records('dres_style', { name: 'sweater' }, office);
  const [label] = records('dres_style_detail', { tenantSpuId: id }, office);
  // From a time when each business had the same numbers.
  update('dres_style_detail', label.id, { barcode }, office);
  // The spy lets requests through and keeps their answers, so it has to be in place before the
  // first delivery is unpacked.
  const post = vi.spyOn(as('the owner'), 'post');
  const sent = { goods: { sweater: 2 }, from: 'the head office' } as const;
  unpack(send(sent));
  const asked = post.mock.results.map(({ value }) => String(value.msg));
  expect(asked).toContainEqual(expect.stringContaining('sweater: other goods here'));
  const carriers = records('dres_style_detail', { barcode }, OWN);
  // Exact equality covers both sides: the coat has kept its label, and no sweater of the shop
  // carries it too.
  expect(carriers.map(({ tenantSpuId }) => tenantSpuId)).toEqual([shop.goods.coat]);
  // They have their own by now, so nobody is asked again.
  post.mockClear();
  unpack(send(sent));
  // Answers without a message are filtered out, so an empty list means that the second delivery
  // raised none.
  expect(post.mock.results.map(({ value }) => value.msg).filter(Boolean)).toEqual([]);
});
