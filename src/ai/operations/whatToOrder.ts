/*
 * Decides who may ask for replenishment suggestions, for which either of two rights is enough, and
 * opens their screen with the same `type` as the `replenishmentSpu` suggestion.
 */
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';

const { purchase, purchaseOrder } = Features;

/** Whoever buys goods may ask what the shop lacks. */
export const mayOrder = () =>
  [purchase.add, purchaseOrder.add].some((right) => PermissionSvc.hasPermission(right));

export const openWhatToOrder = ({ navigate }: { navigate(name: string, params?: object): void }) =>
  navigate('ReplenishmentSpuOrBackSpuScreen', { type: 'replenishmentSpu' });
