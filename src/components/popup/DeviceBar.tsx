import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** As high as the device's own bar at the top. */
export function DeviceBar() {
  const { top } = useSafeAreaInsets();
  return <View style={{ height: top }} />;
}
