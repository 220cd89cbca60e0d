import { isFreeAccount } from '../../core/isFreeAccount';
import { returnHome } from '../../navigation/returnHome';
import { hasRoute } from '../../navigation/routeRegistry';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** The home of getting goods to which a form of one photo leads, and the page that opens without it. */
const HOMES: Record<string, { home: string; otherwise: string }> = {
  ETicketEditSheet: { home: 'FreeHomeScreen', otherwise: 'GetGoodsScreenV3' },
  ETicketEditScreen: { home: 'GetGoodsScreen', otherwise: 'GetGoodsScreen' },
};

/** Leaves the form after a save. From the list of tickets it leads back there. */
export function leaveTicketForm({ navigation, route }: Pick<ScreenProps, 'navigation' | 'route'>) {
  // His home is where the tickets are.
  if (isFreeAccount()) return returnHome();
  const { home, otherwise } = HOMES[route.name];
  const open = navigation.getState().routes.map(({ name }) => name);
  if (open.includes('ETicketScreen') || !hasRoute(otherwise)) navigation.goBack();
  else if (open.includes(home)) navigation.navigate(home);
  else navigation.replace(otherwise);
}
