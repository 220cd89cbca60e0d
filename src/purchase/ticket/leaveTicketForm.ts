import { isFreeAccount } from '../../core/rights/isFreeAccount';
import { returnHome } from '../../navigation/returnHome';
import type { ScreenProps } from '../../navigation/ScreenProps';

const TICKETS = ['ETicketScreen', 'GetGoodsScreenV3'];

/** Leaves the form after a save, for a page that shows the new ticket. */
export function leaveTicketForm({ navigation }: Pick<ScreenProps, 'navigation'>) {
  // His home is where the tickets are.
  if (isFreeAccount()) return returnHome();
  const isShown = navigation.getState().routes.some(({ name }) => TICKETS.includes(name));
  if (isShown) navigation.goBack();
  else navigation.replace('GetGoodsScreenV3');
}
