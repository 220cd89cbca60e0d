import { navigationRef } from '../navigation/navigationRef';

/** Opens from a bill the page on which its customer pays money in; `onDone` runs after he did. */
export function jumpToRecharge(custId: number, onDone: () => void) {
  navigationRef.push('RechargeV2Screen', {
    custId,
    completeHandler: onDone,
    isForBill: true,
  });
}
