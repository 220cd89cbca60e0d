import type { ReactNode } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { SafeAreaProvider, useSafeAreaInsets } from 'react-native-safe-area-context';
import { DuoMeasuredLayoutContext } from '../components/theme/DuoMeasuredLayout';
import { useTheme } from '../components/theme/ThemeKit';
import { isDuoNavigatorCapableAtLaunch } from '../duo/isDuoNavigatorCapableAtLaunch';

/**
 * A phone that lies on its side has its camera or the system's own buttons where the pages have
 * theirs. Everything in here stands between them; panes keep clear of the edges by themselves.
 */
export function BetweenSides({ children }: { children: ReactNode }) {
  const { colors } = useTheme();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  if (isDuoNavigatorCapableAtLaunch) return children;

  const { left, right } = insets;
  const frame = { x: left, y: 0, width: window.width - left - right, height: window.height };
  return (
    <View
      style={{
        flex: 1,
        paddingLeft: left,
        paddingRight: right,
        backgroundColor: colors.qk_primaryBackgroundColor,
      }}
    >
      <SafeAreaProvider initialMetrics={{ frame, insets: { ...insets, left: 0, right: 0 } }}>
        <DuoMeasuredLayoutContext value={{ left, width: frame.width, height: frame.height }}>
          {children}
        </DuoMeasuredLayoutContext>
      </SafeAreaProvider>
    </View>
  );
}
