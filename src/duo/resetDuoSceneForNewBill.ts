import { Dimensions } from 'react-native';
import type { ScreenProps } from '../navigation/ScreenProps';
import { closePagesAbove } from './closePagesAbove';
import { isDuoNavigatorCapableAtLaunch } from './isDuoNavigatorCapableAtLaunch';
import { duoDisplayOf } from './useDuoDisplay';

type Screen = ScreenProps<{ duoBillEditorRouteKey?: string }>;

/** The pickers that stand beside a bill. What lies over them was for the last one. */
const besideBill = ['GoodsAddScreenV2', 'GoodsAddView', 'BillGoodsAddScreen'];

/**
 * Closes the payment and the result of a bill. Its editor stays for the next one, and so do the goods
 * beside it, with their search and filter. False where there are no panes.
 */
export function resetDuoSceneForNewBill({
  navigation,
  route,
}: Pick<Screen, 'navigation' | 'route'>) {
  if (!isDuoNavigatorCapableAtLaunch) return false;
  const { routes } = navigation.getState();
  const editor = routes.findIndex(({ key }) => key === route.params.duoBillEditorRouteKey);
  if (editor < 0) return false;
  const { isInner } = duoDisplayOf(Dimensions.get('window').width);
  const isGoods = ({ name }: { name: string }) => isInner && besideBill.includes(name);
  closePagesAbove(navigation, routes[editor].key, routes.slice(editor + 1).find(isGoods)?.key);
  return true;
}
