import { navigationRef } from '../navigation/navigationRef';

/** Opens the page on which the customer pays money in; `onDone` runs after he did. */
export function jumpToRecharge(custId: number, onDone: () => void) {
  navigationRef.push('RechargeV2Screen', { custId, completeHandler: onDone });
}
