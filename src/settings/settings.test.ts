import '../core/saving/watchChanges';
import { beforeAll, expect, test, vi } from 'vitest';
import { BillApiSvc } from '../bill/editor/BillApiSvc';
import { RefundSvc } from '../bill/refund/RefundSvc';
import { openTestShop, setParameters } from '../bill/testShop';
import { ParameterSvc } from '../core/parameters/ParameterSvc';
import { stores } from '../core/stores';
import { getNextSwitchStates } from './goods/getNextSwitchStates';
import { PriceCalcStore } from './goods/PriceCalcStore';
import { TransferPriceStore } from './goods/TransferPriceStore';
import { warningDaysFault } from './goods/warningDaysFault';
import { ParameterStore } from './ParameterStore';
import { BillRoundItStore } from './selling/BillRoundItStore';
import { CouponUsageSettingsStore, LimitType } from './selling/CouponUsageSettingsStore';
import { DeductionType, GiftDeductionStore } from './selling/GiftDeductionStore';
import { ReturnDeadlineStore } from './selling/ReturnDeadlineStore';

const { RoundType, RoundMode } = BillRoundItStore;

beforeAll(async () => {
  await openTestShop();
});

test('what wasn’t loaded can’t be saved, and what is refused goes back', async () => {
  const store = new ParameterStore(['sales_use_lastsaleprice']);
  const load = vi.spyOn(ParameterSvc, 'ofShop').mockRejectedValueOnce(new Error('down'));
  await expect(store.load()).rejects.toThrow('down');
  await expect(store.save({ sales_use_lastsaleprice: true })).rejects.toThrow();
  load.mockRestore();
  await store.load();
  const save = vi.spyOn(ParameterSvc, 'save').mockRejectedValueOnce(new Error('no'));
  const saving = store.save({ sales_use_lastsaleprice: true });
  expect(store.isOn('sales_use_lastsaleprice')).toBe(true);
  await expect(saving).rejects.toThrow('no');
  save.mockRestore();
  expect(store.isOn('sales_use_lastsaleprice')).toBe(false);
  await store.save({ sales_use_lastsaleprice: true });
  expect([store.value('sales_use_lastsaleprice'), stores.commonStore.enableLastPrice]).toEqual([
    '1',
    true,
  ]);
});

test('only one amount of a sale is rounded', async () => {
  await setParameters({ sales_roundoff_mode: '3' });
  const store = new BillRoundItStore();
  await store.load();
  expect([store.roundType, store.mode]).toEqual([RoundType.All, RoundMode.Floor]);
  await store.chooseType(RoundType.Details);
  await store.chooseMode(RoundMode.Ceil);
  expect([store.roundType, store.mode]).toEqual([RoundType.Details, RoundMode.Ceil]);
  const { salesRoundoffMode, salesPriceRoundoffMode, salesDetailRoundoffMode } = stores.commonStore;
  expect([salesRoundoffMode, salesPriceRoundoffMode, salesDetailRoundoffMode]).toEqual([0, 0, 2]);
  await store.chooseMode(RoundMode.None);
  const later = new BillRoundItStore();
  await later.load();
  expect([later.roundType, later.mode]).toEqual([RoundType.Details, RoundMode.None]);
  await later.chooseMode(RoundMode.Floor);
  expect([later.roundType, later.mode]).toEqual([RoundType.Details, RoundMode.Floor]);
});

test('transfers begin with a price that the shop has', async () => {
  const store = new TransferPriceStore();
  await Promise.all([store.load(), stores.priceTypeStore.getPriceItems()]);
  const titles = () => store.options.map(({ title }) => title);
  await setParameters({ enable_multiple_stdprice: '0' });
  expect(titles()).toEqual(['进货价', '售价']);
  await setParameters({ enable_multiple_stdprice: '1' });
  expect(titles().length).toBeGreaterThan(2);
  const save = vi.spyOn(ParameterSvc, 'save').mockRejectedValueOnce(new Error('offline'));
  await expect(store.choose('1')).rejects.toThrow('offline');
  save.mockRestore();
  expect([store.currPriceType, stores.commonStore.moveSumPrice]).toEqual(['1', '0']);
});

test.each([
  ['366', '365'],
  ['-1', '正整数'],
  ['abc', '数字'],
  ['365', ''],
  ['12.6', ''],
])('%s warning days', (text, fault) => {
  expect(warningDaysFault(text) ?? '').toContain(fault);
  expect(Boolean(warningDaysFault(text))).toBe(Boolean(fault));
});

test('the deadline for returns is off with 0 days, and asks for some to be on', async () => {
  const store = new ReturnDeadlineStore();
  await store.load();
  expect([store.enableReminder, store.hasChanges]).toEqual([false, false]);
  store.setBasis(0);
  expect(store.hasChanges).toBe(false);
  store.setEnabled(true);
  await expect(store.save()).rejects.toThrow('天数');
  store.setDays(7);
  store.setLevel('2');
  expect(store.hasChanges).toBe(true);
  await store.save();
  expect(store.hasChanges).toBe(false);
  const { sales_backmat_expiredays, sales_back_expiredays_level } = stores.commonStore.systemParam;
  expect([sales_backmat_expiredays, sales_back_expiredays_level]).toEqual(['7', '2']);
});

const NO_RULE = { enableProviderModel: false, enableClassModel: false };

test.each([
  ['another rule', 'enableClassModel', true, { enableProviderModel: true, enablePriceCalc: true }],
  ['the rule that is on', 'enableProviderModel', false, { enableProviderModel: true }],
  ['the calculator', 'enablePriceCalc', true, { enableProviderModel: true }],
])('of the price rules one is on: %s is pressed', (_what, key, on, before) => {
  const next = getNextSwitchStates(key, on, { ...NO_RULE, ...before });
  const rules = key === 'enablePriceCalc' ? { ...NO_RULE, ...before } : { ...NO_RULE, [key]: on };
  const enablePriceCalc = key === 'enablePriceCalc' ? on : 'enablePriceCalc' in before;
  expect(next).toEqual({ ...rules, enablePriceCalc });
});

test('a last digit is on once there is one', async () => {
  const store = new PriceCalcStore();
  await store.load();
  expect(await store.toggleMantissa(true)).toBe(false);
  expect(store.mantissa.status).toBe(true);
  const config = () => stores.commonStore.systemParam.profit_margin_calculator_config;
  expect(config()).toBeFalsy();
  await store.setDigit('9');
  expect(JSON.parse(config() ?? '')).toEqual({ status: true, value: '9' });
  await store.toggleMantissa(false);
  expect(JSON.parse(config() ?? '')).toEqual({ status: false, value: '9' });
});

test.each([
  ['nothing', '', false, 1, 0],
  ['two a bill', '{"flag":1,"limitType":1,"couponNumPerBill":2}', true, 1, 2],
  ['a flag that is text', '{"flag":"1","limitType":2,"couponNumPerItem":1}', false, 2, 1],
  ['no kind', '{"flag":1,"couponNumPerBill":2}', false, 1, 0],
  ['no JSON', '{', false, 1, 0],
])('a stored coupon limit: %s', async (_what, text, flag, limitType, num) => {
  await setParameters({ sales_bill_coupon_num_limit: text });
  const store = new CouponUsageSettingsStore();
  await store.load();
  expect([store.config.flag, store.config.limitType, store.num]).toEqual([flag, limitType, num]);
  expect(store.hasChanges).toBe(false);
});

test('a coupon limit needs a number, and keeps that of the other kind', async () => {
  await setParameters({ sales_bill_coupon_num_limit: '' });
  const store = new CouponUsageSettingsStore();
  await store.load();
  store.switchLimit(true);
  await expect(store.onSubmit()).rejects.toThrow('数量');
  store.onUpdateCouponNum('2');
  store.handleLimitTypeChange(LimitType.NumItemsLimit);
  store.onUpdateCouponNum('5');
  await store.onSubmit();
  expect(store.hasChanges).toBe(false);
  const stored = stores.commonStore.businessParams.sales_bill_coupon_num_limit ?? '';
  expect(JSON.parse(stored)).toEqual({
    flag: 1,
    limitType: 2,
    couponNumPerBill: 2,
    couponNumPerItem: 5,
  });
});

test('the next sale follows the rule for gift money, and a refund hears when it is off', async () => {
  const store = new GiftDeductionStore();
  await store.load();
  store.setEnabled(true);
  store.setValue('300');
  await expect(store.save()).rejects.toThrow('100');
  store.setValue('40');
  store.setType(DeductionType.fixed);
  expect(store.deductionValue).toBe(0);
  store.setType(DeductionType.ratio);
  store.setRounding('floor');
  await store.save();
  const { data } = await BillApiSvc.fetchRechargePayMode();
  expect(data).toMatchObject({
    payMode: 2,
    giftPayMode: 2,
    giftPayValue: 40,
    giftPayMoneyRoundMode: 1,
  });
  expect(await RefundSvc.isGiftApart()).toBe(true);
  store.setEnabled(false);
  await store.save();
  expect(await RefundSvc.isGiftApart()).toBe(false);
});

test('a rule for gift money that was off is on again as it was, and 50 yuan never become 50 %', async () => {
  const reopen = async (isOn: boolean) => {
    const store = new GiftDeductionStore();
    await store.load();
    store.setEnabled(isOn);
    return store;
  };
  const ratio = await reopen(true);
  ratio.setType(DeductionType.ratio);
  ratio.setValue('30');
  await ratio.save();
  await (await reopen(false)).save();
  expect((await reopen(true)).deductionValue).toBe(30);

  const fixed = await reopen(true);
  fixed.setType(DeductionType.fixed);
  fixed.setValue('50');
  await fixed.save();
  await (await reopen(false)).save();
  const again = await reopen(true);
  expect(again.deductionValue).toBe(0);
  await expect(again.save()).rejects.toThrow();
  await (await reopen(false)).save();
});
