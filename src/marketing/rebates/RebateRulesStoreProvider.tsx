import { createContext, type ReactNode, useContext, useState } from 'react';
import { ConsumerToSendCouponsStore } from '../coupons/plans/ConsumerToSendCouponsStore';
import { RebateMoneyStore } from './RebateMoneyStore';

interface RebateRulesStores {
  rebateMoneyStore: RebateMoneyStore;
  /** Coupons that come back for a sale are given by the shop's coupon rules. */
  rebateCouponStore: ConsumerToSendCouponsStore;
}

const RebateRulesContext = createContext<RebateRulesStores | undefined>(undefined);

export function RebateRulesStoreProvider({ children }: { children: ReactNode }) {
  const [rules] = useState(() => ({
    rebateMoneyStore: new RebateMoneyStore(),
    rebateCouponStore: new ConsumerToSendCouponsStore(),
  }));
  return <RebateRulesContext value={rules}>{children}</RebateRulesContext>;
}

export function useRebateRulesStore(): RebateRulesStores {
  const rules = useContext(RebateRulesContext);
  if (!rules) throw new Error('useRebateRulesStore needs a RebateRulesStoreProvider around it');
  return rules;
}
