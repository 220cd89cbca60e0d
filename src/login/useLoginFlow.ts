import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useTheme } from '../components/theme/ThemeKit';
import type { ScreenProps } from '../navigation/ScreenProps';
import { LoginFlow } from './LoginFlow';
import type { LoginStore } from './LoginStore';

/** The shared steps for the store that `createStore` gives when the screen opens. */
export function useLoginFlow({ navigation, route }: ScreenProps, createStore: () => LoginStore) {
  const { isDark } = useTheme();
  const [flow] = useState(() => new LoginFlow(createStore(), navigation, route.name));
  useFocusEffect(
    useCallback(() => {
      flow.isDark = isDark;
      return flow.watch();
    }, [flow, isDark]),
  );
  return flow;
}
