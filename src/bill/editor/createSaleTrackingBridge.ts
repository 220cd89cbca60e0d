/*
 * Gives a bill editor one lazily made `SaleBillTracking` behind functions that it can call at any
 * moment. Each of them runs its step through `guarded`, which looks at the kind of bill first,
 * makes the tracking on first use and swallows what the step throws. To record a save,
 * `captureSaleTrackingSave` comes first, and what it returns goes to `completeSaleTrackingSave` or
 * `failSaleTrackingSave`.
 */
import { billKind } from '../billKinds';
import type { Failure, SaleFormUse, TrackedBill } from './SaleBillTracking';
import { SaleBillTracking, type SaleTrackingOptions } from './SaleBillTracking';

interface Capture {
  tracking: SaleBillTracking;
  snapshot: ReturnType<SaleBillTracking['snapshot']>;
}

/** A tracking call may fail without anybody noticing. */
export function ignoreSaleActionFailure<Result>(result: Result): Result {
  // Handles the rejection on a branch of its own; the promise that is returned is the original
  // one, so whoever awaits it still sees the failure.
  if (result instanceof Promise) result.catch(() => undefined);
  return result;
}

/** What a bill reports of its use when it ends in a sale. All others report nothing; nothing throws. */
export function createSaleTrackingBridge(store: TrackedBill, defaults: SaleTrackingOptions = {}) {
  let tracking: SaleBillTracking | undefined;

  function guarded<Result>(step: (tracking: SaleBillTracking) => Result): Result | undefined {
    try {
      // Asked again at each call, so a tracking that exists already isn't reached while the bill
      // is an order.
      if (store.isOrder || !billKind(store.billType).isSold) return;
      tracking ??= new SaleBillTracking(store, defaults);
      return ignoreSaleActionFailure(step(tracking));
    } catch {
      return;
    }
  }

  return {
    getSaleTracking: () => guarded((own) => own),
    initSaleTracking: (options: SaleTrackingOptions = {}) =>
      guarded((own) => own.init({ ...defaults, ...options })),
    // A shallow copy, so new values that a caller puts in it don't reach the tracking.
    getSaleTrackingContext: () => guarded((own) => ({ ...(own.lastPayment?.c ?? own.context()) })),
    trackSaleFeatureOpen: (feature: string, how?: string) =>
      guarded((own) => own.feature('open', feature, how)),
    trackSaleFeatureApply: (feature: string, how?: string) =>
      guarded((own) => own.feature('apply', feature, how)),
    recordSaleRoundAssignment: (
      mode: string,
      source: string,
      amount: number = store.favorMoney,
      keepAuto = false,
    ) => guarded((own) => own.roundAssignment(mode, source, amount, keepAuto)),
    trackSaleRound: (mode: string, source = 'manual', amount: number = store.favorMoney) =>
      guarded((own) => own.roundApply(mode, source, amount)),
    trackSaleRoundBlocked: (reason: string, detail: string) =>
      guarded((own) => own.roundBlocked(reason, detail)),
    setSaleCouponSource: (source: string) => guarded((own) => own.setCouponSource(source)),
    trackSalePaymentResult: (isSuccess: boolean, channel = 'unknown') =>
      guarded((own) => own.paymentResult(isSuccess, channel)),
    captureSaleTrackingSave: (form: SaleFormUse) =>
      guarded((own): Capture | undefined => {
        const snapshot = own.snapshot(form);
        return snapshot && { tracking: own, snapshot };
      }),
    // Completes on the tracking that took the snapshot; without a capture nothing happens.
    completeSaleTrackingSave: (capture?: Capture, isPending = false) =>
      guarded(() => capture?.tracking.complete(capture.snapshot, isPending)),
    failSaleTrackingSave: (capture: Capture | undefined, error: unknown) =>
      guarded(() => capture?.tracking.fail(capture.snapshot, error as Failure)),
  };
}
