import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { useTheme } from '../components/theme/ThemeKit';
import { stores } from '../core/stores';
import type { ScreenProps } from '../navigation/ScreenProps';
import { LoginFlow } from './LoginFlow';
import type { LoginStore } from './LoginStore';

/** The page itself comes first. */
const AFTER_PAGE_MS = 500;

/** The shared steps for the store that `createStore` gives when the screen opens. */
export function useLoginFlow({ navigation, route }: ScreenProps, createStore: () => LoginStore) {
  const { isDark } = useTheme();
  const [flow] = useState(() => new LoginFlow(createStore(), navigation, route.name));
  useEffect(() => {
    const timer = setTimeout(() => stores.fetchAhead().catch(() => undefined), AFTER_PAGE_MS);
    return () => clearTimeout(timer);
  }, []);
  useFocusEffect(
    useCallback(() => {
      flow.isDark = isDark;
      return flow.watch();
    }, [flow, isDark]),
  );
  return flow;
}
