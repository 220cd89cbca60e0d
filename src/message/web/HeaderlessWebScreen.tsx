import { StatusBar, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTheme } from '../../components/theme/ThemeKit';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { WebPage } from '../../platform/WebPage';
import { useWebPage, type WebPageParams } from './useWebPage';

/** A web page that brings a header of its own. */
export function HeaderlessWebScreen(props: ScreenProps<WebPageParams>) {
  const { colors, isDark } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { webPage } = useWebPage(props);
  const insets = { paddingTop: top, paddingBottom: bottom };
  const backgroundColor = colors.qk_primaryBackgroundColor;
  return (
    <View style={[styles.page, insets, { backgroundColor }]}>
      <StatusBar
        translucent
        backgroundColor="transparent"
        barStyle={isDark ? 'light-content' : 'dark-content'}
      />
      <WebPage {...webPage} />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
