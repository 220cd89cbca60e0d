import { useWindowDimensions } from 'react-native';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { useDuoDisplay } from '../../duo/useDuoDisplay';
import { getSupplierEmptyStateHeight } from './getSupplierEmptyStateHeight';

/** Under their former names the lists of suppliers say that they are empty at a height of their own. */
export function useListHeight(routeName: string) {
  const { isDuoDevice } = useDuoDisplay();
  const { height } = useLayout();
  const window = useWindowDimensions();
  if (routeName.endsWith('V3')) return undefined;
  return { minHeight: getSupplierEmptyStateHeight(isDuoDevice, height, window.height) };
}
