import { PayModeUtl } from '../../src/bill/payment/PayModeUtl';
import { PayMode, PayType } from '../../src/bill/StoredPayRules';
import { usableStoredPay } from '../../src/bill/sale/storedPay';
import type { Bill } from '../core/billKinds';
import { priceScale } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { CENT, sum } from '../core/records/amounts';
import { settingOf } from '../core/records/record';

/** How much of a sale each kind of a customer's own money may pay, by the shop's rule. */
export function storedLimits(
  { due, grouponPaid = 0, depositUsed = 0 }: Partial<Bill> & { due: number },
  session: Session,
) {
  const rule = settingOf('rechargePayMode', session);
  const isApart = Number(rule.payMode) === PayMode.SeparatePay;
  const bill = {
    due: Math.max(0, sum([due, -grouponPaid, -depositUsed])),
    priceScale: priceScale(session),
  };
  const share = (payMode: number, payValue: unknown, roundMode: unknown) => {
    const own = { payMode, payValue: Number(payValue) || 0, roundMode: Number(roundMode) || 0 };
    return usableStoredPay({ ...own, balance: Number.POSITIVE_INFINITY }, bill);
  };
  const giftMode = Number(rule.giftPayMode ?? PayType.CustomAmount);
  const principalMode = Number(rule.storeValuePayMode);
  return {
    gift:
      isApart && !PayModeUtl.isCustomAmount(giftMode)
        ? share(giftMode, rule.giftPayValue, rule.giftPayMoneyRoundMode)
        : Number.POSITIVE_INFINITY,
    principal:
      isApart && PayModeUtl.isDeduction(principalMode)
        ? share(principalMode, rule.storeValuePayValue, rule.storeValuePayMoneyRoundMode)
        : Number.POSITIVE_INFINITY,
  };
}

/** Refuses what the till wouldn't let a customer's own money pay. A changed sale may keep what it had. */
export function checkStoredShares(sale: Bill, old: Bill | undefined, session: Session) {
  const { storedPaid, giftPaid } = sale;
  if (storedPaid <= 0 && giftPaid <= 0) return;
  const { gift, principal } = storedLimits(sale, session);
  if (giftPaid > Math.max(gift, old?.giftPaid ?? 0) + CENT) {
    refuse(`本单最多可用赠送金${gift}元，请重新打开支付页面`);
  }
  // Where both were one purse, what stands as principal may have been gift money.
  const former = old ? sum([old.storedPaid, old.giftPaid]) : 0;
  if (storedPaid > Math.max(principal, former) + CENT) {
    refuse(`本单最多可用储值${principal}元，请重新打开支付页面`);
  }
}
