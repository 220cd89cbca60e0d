/*
 * Replaces `track` with a recorder that turns each event into one string, the name without its
 * prefix and then the values in order, so that a test compares all reports of a sale at once.
 * Lines, payments and modes are classed first; then a tracker is led from `init` through features
 * and rounding to a saved, failed or suspended bill. The last test goes through the bridge, which
 * has to stay silent for orders and for bills that throw.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { BillType } from '../BillType';
import { createSaleTrackingBridge } from './createSaleTrackingBridge';
import { SaleBillTracking } from './SaleBillTracking';
import { salePayment, saleScene } from './saleClasses';

/**
 * `vi.mock` is moved above the imports, so the list that its factory writes to has to be hoisted
 * with it.
 */
const sent = vi.hoisted(() => [] as string[]);
vi.mock('../../core/usage/track', () => ({
  track: (name: string, values: object) => {
    sent.push([name.replace('UA_SALE_', ''), ...Object.values(values)].join(' '));
  },
}));

const store = {
  billType: BillType.SALE,
  favorMoney: 0,
  type: 'add',
  date: '2026-12-22',
  discount: 0.8,
  billPriceType: { value: 1 },
  detailItems: [{ num: 1 }],
};
const form = {
  payways: [
    { typeId: 16, money: 5 },
    { typeId: 1, money: 5 },
  ],
  couponKeys: [{ coupId: 1, mineId: 1 }],
};

function tracked() {
  const tracking = new SaleBillTracking(store);
  tracking.init({ entry: 'home', ui: 'legacy_portrait' });
  // `init` has just reported the opening of the scene; dropping it leaves each test with its own
  // events.
  sent.length = 0;
  return tracking;
}

beforeEach(() => {
  sent.length = 0;
});

test.each([
  ['mixed', [{ num: 1 }, { num: -1 }]],
  ['return', [{ num: '-1' }, { num: 1, isGift: true }]],
  ['unknown', [{ num: 1, typeId: 2 }]],
])('the scene of a bill is %s', (scene, lines) => {
  expect(saleScene(lines)).toBe(scene);
});

test.each([
  [[{ typeId: 1, money: 0 }], 'unpaid', 'single'],
  [
    [
      { typeId: 1, money: 3 },
      { typeId: 2, money: 3 },
    ],
    'account',
    'combination',
  ],
  [form.payways, 'mixed', 'combination'],
])('%j is paid %s, %s', (payways, kind, combination) => {
  expect(salePayment(payways)).toEqual({ kind, combination });
});

// An edit wins over everything else: the bill with `isPend: 1` counts as `edit` once `editorType`
// says so. A mode that isn't listed falls back to `new`.
test.each([
  ['pending_restore', { originData: { isPend: 1 } }],
  ['copy', { originData: { main: { isFromCopy: true } } }],
  ['order_convert', { originData: { main: { srcType: 11 } } }],
  ['edit', { editorType: 'edit', originData: { isPend: 1 } }],
  ['new', { mode: 'anything else' }],
])('the mode %s is told from how the bill came', (mode, options) => {
  expect(new SaleBillTracking(store, options).context().mode).toBe(mode);
});

test('a sale is reported once, with what was used on it', () => {
  const tracking = tracked();
  // The scene is open already, so a second `init` reports nothing.
  tracking.init();
  tracking.feature('apply', 'goods_add', 'scanner_sale');
  tracking.feature('apply', 'coupon', 'select');
  tracking.feature('apply', 'customer', 'clear');
  tracking.feature('apply', 'no such feature', 'x');
  tracking.roundApply('decimal', 'auto', 0.5);
  // With `keepAuto` the key of the last automatic rounding survives this reset. The same rounding
  // of 0.5 below therefore isn't reported again, yet it is what the save records.
  tracking.roundAssignment('none', 'none', 0, true);
  tracking.roundApply('decimal', 'auto', 0.5);
  expect(sent).toEqual([
    'FEATURE_APPLY new sale goods_add scanner_sale legacy_portrait',
    'FEATURE_APPLY new sale coupon select legacy_portrait',
    'FEATURE_APPLY new sale customer clear legacy_portrait',
    'ROUND_AUTO_APPLIED new sale decimal 1 legacy_portrait',
  ]);

  sent.length = 0;
  const record = tracking.snapshot(form);
  tracking.complete(record);
  // `complete` has used up the record, so this failure adds no event.
  tracking.fail(record, {});
  tracking.paymentResult(true, 'scan');
  tracking.paymentResult(false, 'scan');
  expect(sent).toEqual([
    'SCENE_SAVE new sale home legacy_portrait v1',
    'ROUND_SAVED new sale decimal auto 1 legacy_portrait',
    'PAYMENT_SAVED new sale mixed combination legacy_portrait',
    'FEATURE_USED new sale goods_add scanner legacy_portrait',
    'FEATURE_USED new sale coupon manual legacy_portrait',
    'ONLINE_PAY_SUCCESS new scan sale legacy_portrait v1',
  ]);
});

test.each([
  ['network', { type: 'TimeOut' }],
  ['network', { code: 'ETIMEDOUT' }],
  ['business', { type: 'BusinessError', errorCode: -5001 }],
  ['unknown', new Error('x')],
])('a failed save counts as %s', (kind, failure) => {
  const tracking = tracked();
  tracking.fail(tracking.snapshot(form), failure);
  expect(sent).toEqual([`SCENE_SAVE_FAIL new sale ${kind} legacy_portrait v1`]);
});

test('a suspended bill has no payment', () => {
  const tracking = tracked();
  tracking.complete(tracking.snapshot(form), true);
  // A suspended bill leaves no payment to wait for, so its result is dropped.
  tracking.paymentResult(true);
  expect(sent).toEqual(['PENDING_SAVE new sale home legacy_portrait v1']);
});

test('orders report nothing, and a broken report disturbs nobody', () => {
  const order = createSaleTrackingBridge({ ...store, isOrder: true });
  expect(order.getSaleTrackingContext()).toBeUndefined();
  order.completeSaleTrackingSave(order.captureSaleTrackingSave(form));
  const broken = createSaleTrackingBridge({
    ...store,
    // The scene is worked out from the lines before `safelyTrack` is entered, so its catch doesn't
    // cover this error: the bridge has to.
    get detailItems(): never {
      throw new Error('gone');
    },
  });
  broken.initSaleTracking({ ui: 'legacy_landscape' });
  expect(broken.captureSaleTrackingSave(form)).toBeUndefined();
  expect(sent).toEqual([]);
});
