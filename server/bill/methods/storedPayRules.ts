/*
 * Reads and saves the shop's rule for paying with stored and gift money, and sends a customer the
 * code for such a payment. The rule is one setting, `rechargePayMode`, reached in two forms: one
 * pair of handlers passes its fields through, the other translates the gift part to and from an
 * older form. What one pair saves is therefore what the other reads. Both saves ask for the right
 * to change settings.
 */
import {
  PayMode,
  PayMoneyRoundMode,
  PayPriority,
  PayType,
  type StoredPayRule,
} from '../../../src/bill/StoredPayRules';
import { Features } from '../../../src/core/rights/Features';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { seenNumber } from '../../core/people/seenNumber';
import { refuse } from '../../core/people/session';
import { sendCode } from '../../core/people/smsCodes';
import { onlyFields } from '../../core/records/onlyFields';
import { get, saveSetting, setting, settingOf } from '../../core/records/record';

/**
 * Fills in whatever the saved setting lacks. Its keys are also the list of fields that the newer
 * save takes from a form, so a new field of the rule has to be added here as well.
 */
const STORED_PAY_RULE = {
  payMode: PayMode.Unopened,
  giftPayMode: PayType.CustomAmount,
  giftPayValue: 0,
  giftPayMoneyRoundMode: PayMoneyRoundMode.None,
  storeValuePayMode: PayType.CustomAmount,
  storeValuePayValue: 0,
  storeValuePayMoneyRoundMode: PayMoneyRoundMode.None,
  payPriority: PayPriority.StoreValue,
};

/**
 * The older form's `payMode`: a percentage or a fixed amount. While the rule is off, 0 is sent
 * instead.
 */
const RATIO = 1;
const FIXED = 2;

/** What the shop's rule for stored money says of gift money, in an older form. */
const giftRule: HandlerOf<'vx-fin-acct-finAcctComp-getGiftMoneyPayMode'> = (_form, session) => {
  const rule: StoredPayRule = { ...STORED_PAY_RULE, ...settingOf('rechargePayMode', session) };
  const isOpen = rule.payMode === PayMode.SeparatePay;
  // As much as the cashier likes is all of it.
  const isFree = rule.giftPayMode === PayType.CustomAmount;
  const type = rule.giftPayMode === PayType.ByFixedAmount ? FIXED : RATIO;
  // While it is off nothing says of which type it was, and 50 yuan would become 50 %.
  const isLost = !isOpen && type === FIXED;
  // A fixed 50 that is open gives `payMode` 2 and `payValue` 50; a free amount gives 1 and 100. A
  // value that is no number becomes 0.
  const payValue = isFree ? 100 : Number(rule.giftPayValue) || 0;
  return {
    opened: isOpen ? 1 : 0,
    payMode: isOpen ? type : 0,
    payValue: isLost ? 0 : payValue,
    giftPayMoneyRoundMode:
      rule.giftPayMoneyRoundMode === PayMoneyRoundMode.Floor ? 'floor' : 'none',
  };
};

const saveGiftRule: HandlerOf<'vx-fin-acct-finAcctComp-saveGiftMoneyPayMode'> = (form, session) => {
  const value = Number(form.payValue);
  const isFixed = Number(form.payMode) === FIXED;
  const isOpen = Number(form.opened) === 1;
  // Switching off returns before the checks, so the form needs no valid value then.
  if (!isOpen) return saveSetting('rechargePayMode')({ payMode: PayMode.Unopened }, session);
  // Written as a negation so that NaN, from a missing or garbled value, is refused along with 0
  // and less.
  if (!(value > 0)) refuse('请输入大于0的抵扣值');
  if (!isFixed && value > 100) refuse('抵扣比例不能超过100%');
  // Rounding down goes with a percentage only; for a fixed amount the form's wish is dropped.
  const isFloor = !isFixed && form.giftPayMoneyRoundMode === 'floor';
  const rule = {
    payMode: PayMode.SeparatePay,
    giftPayMode: isFixed ? PayType.ByFixedAmount : PayType.ByReceivableRatio,
    giftPayValue: value,
    giftPayMoneyRoundMode: isFloor ? PayMoneyRoundMode.Floor : PayMoneyRoundMode.None,
  };
  return saveSetting('rechargePayMode')(rule, session);
};

export default {
  // A till may know only the end of the number.
  'vx-rofa-storedPayCaptcha-send': ({ custId, mobile }: Fields<'custId' | 'mobile'>, session) => {
    // With a `custId` the number comes from the customer's record, and the one in the form is
    // ignored.
    const number = custId ? get('sc_user_cust', custId, session).mobile : mobile;
    return { ...sendCode(number, 'pay'), mobile: seenNumber(number, session) };
  },
  'vx-fin-acct-finAcctComp-getRechargePayMode': setting('rechargePayMode', STORED_PAY_RULE),
  'vx-fin-acct-finAcctComp-saveRechargePayMode': allow(
    Features.funcSetting.setting,
    (form, session) =>
      saveSetting('rechargePayMode')(onlyFields(form, Object.keys(STORED_PAY_RULE)), session),
  ),
  'vx-fin-acct-finAcctComp-getGiftMoneyPayMode': giftRule,
  'vx-fin-acct-finAcctComp-saveGiftMoneyPayMode': allow(Features.funcSetting.setting, saveGiftRule),
} satisfies Handlers;
