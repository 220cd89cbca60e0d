import type { CustomerItem } from '../CustomerItem';
import { markDuoProfileSelectionCallback, rejectDuoProfileSelection } from '../duoProfileSelection';

/**
 * For the profile of a customer, which stays beside the page on which another one is chosen: a choice
 * that comes after the user went on changes nothing. `activity` says whether the profile is still where
 * it was, in the same login and shop.
 */
export function createDuoCustomerProfileOwner(activity: { valid(): boolean }) {
  let selection: object | undefined;

  return {
    /** The handler for the picker takes one customer; a later or a second choice leaves the picker open. */
    beginSelection(onSelected: (customer?: CustomerItem) => void) {
      const own = {};
      selection = own;
      return markDuoProfileSelectionCallback((customer?: CustomerItem) => {
        if (selection !== own || !activity.valid()) return rejectDuoProfileSelection();
        selection = undefined;
        return onSelected(customer);
      });
    },
  };
}
