import { DrawerActions } from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { StatusBar, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { i18n, t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { useDuoDisplay } from '../../duo/useDuoDisplay';
import type { SideTabBarProps } from '../../navigation/createSideTabNavigator';
import { ShopLogo } from '../drawer/ShopLogo';
import { TabBar } from '../search/TabBar';
import { DuoTabStrip } from './DuoTabStrip';
import { getDuoHomeTabBarLayout } from './duoTabBarLayout';
import { AICenterButton, MessageCenterButton, ScanButton, SearchButton } from './headerButtons';
import { scanFromHome } from './scanFromHome';

const TABLET_WIDTH = 600;

/** The head of the home pages: the shop's menu, the search, what is new, and the pages' titles. */
export const HomeTabBar = observer(function HomeTabBar({ state, navigation }: SideTabBarProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { top } = useSafeAreaInsets();
  const { width } = useLayout();
  const isWide = width >= TABLET_WIDTH;
  const display = useDuoDisplay();
  const { isDuo } = display;
  const bar = getDuoHomeTabBarLayout(display);
  const tabs = {
    items: state.routes.map(({ name }) => ({ key: name, title: i18n.t(name) })),
    activeKey: state.routes[state.index].name,
    jumpTo: (name: string) => navigation.navigate(name),
  };

  const opens = (path1: string, name: string) => () => {
    track('UA_HOME_TOP_BAR', { path1 });
    navigation.navigate(name);
  };

  return (
    <View>
      <StatusBar barStyle="light-content" />
      <View
        style={[
          styles.header,
          { height: bar.containerHeight, paddingTop: isDuo ? bar.paddingTop : top },
        ]}
      >
        <LinearGradient {...colors.chromeColor} style={StyleSheet.absoluteFill} />
        {bar.showHeaderActions && (
          <View style={styles.row}>
            <Touchable
              role="button"
              aria-label={t('shopMenu')}
              hitSlop={8}
              onPress={() => navigation.dispatch(DrawerActions.openDrawer())}
            >
              <ShopLogo style={styles.logo} />
            </Touchable>
            <SearchButton style={styles.search} onPress={opens('搜索', 'GlobalSearchScreen')} />
            {!stores.commonStore.isSpecialAccount && (
              <AICenterButton onPress={opens('AI中心', 'AICenterScreen')} />
            )}
            <ScanButton onPress={scanFromHome} />
            <MessageCenterButton onPress={opens('消息中心', 'MessageCenterScreen')} />
          </View>
        )}
        {isDuo && <DuoTabStrip {...tabs} height={bar.tabsHeight} />}
      </View>
      {!isDuo && (
        <View style={styles.strip}>
          <TabBar {...tabs} style={isWide && styles.wideTabs} />
        </View>
      )}
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    header: { backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 18,
      paddingHorizontal: 12,
    },
    logo: { width: 30, height: 30, borderRadius: 15 },
    search: { maxWidth: 480, marginRight: 'auto' },
    strip: { backgroundColor: colors.qk_secondaryBackgroundColor },
    wideTabs: { width: 420 },
  });
}
