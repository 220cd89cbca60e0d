import type { NavigationAction } from '@react-navigation/native';
import { showError } from '../../components/popup/showError';
import { routeRegistry } from '../../navigation/routeRegistry';
import type { EntryPages } from '../editor/EntryPages';

export interface FilledBill {
  readonly entryPages: EntryPages;
  /** Whether goods are ticked for it. */
  readonly isPicking?: boolean;
  commitGoodsItemsAsync?(): Promise<void>;
}

/**
 * What is ticked in the picker beside the bill, or entered on another page there, belongs to the bill by
 * the time it is paid or put aside, also when the user didn't press "done" there. Gives false, and says
 * why, if it can't be.
 */
export async function takePickedGoods(bill: FilledBill): Promise<boolean> {
  try {
    await bill.entryPages.take();
    if (!bill.isPicking) return true;
    await bill.commitGoodsItemsAsync?.();
    return true;
  } catch (error) {
    showError(error);
    return false;
  }
}

/**
 * The same for what leads back to the bill, perhaps with another one, and closes the pages beside it:
 * their `giveWay`.
 */
export function takeOnTheWay(bill: FilledBill, { payload }: NavigationAction) {
  const { name = '' } = (payload ?? {}) as { name?: string };
  const role = routeRegistry[name]?.role;
  const leadsToBill = role === 'bill_editor' || role === 'bill_picker';
  const isFilling = bill.isPicking || bill.entryPages.hasEntries;
  return leadsToBill && isFilling ? takePickedGoods(bill) : undefined;
}
