import { DrawerActions, TabActions } from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import type { IconName } from '../../components/icons/IconFontSet';
import { AppAlert } from '../../components/popup/AppAlert';
import { useTheme } from '../../components/theme/ThemeKit';
import { isFreeAccount } from '../../core/rights/isFreeAccount';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { RailCell } from '../../duo/RailCell';
import { useDuoRailActions } from '../../duo/railActions';
import {
  canShowDuoDemonstration,
  openDuoDemonstration,
} from '../../login/demonstration/duoDemonstration';
import { frontNavigation } from '../../navigation/frontNavigation';
import { getMainStackState } from '../../navigation/getMainStackState';
import { navigationRef } from '../../navigation/navigationRef';
import { returnHome } from '../../navigation/returnHome';
import { ShopLogo } from '../drawer/ShopLogo';
import { UnreadNumber } from '../drawer/UnreadNumber';
import { openQuickFunctions } from '../quick/QuickFuncEntryCore';
import { scanFromHome } from '../tabBar/scanFromHome';
import { blockEditorContextChange } from './blockEditorContextChange';

interface Entry {
  icon: IconName;
  title: string;
  /** Read aloud in place of a title that is short for want of room. */
  label?: string;
  onPress: () => void;
  hasNews?: boolean;
  unread?: number;
  role?: 'button' | 'search';
}

/** Who only buys from wholesalers has no till; the rest of his home is in the menu. */
const FREE_ENTRIES: IconName[] = ['ic_home', 'ic_scan', 'ic_message'];

const downwards = { start: { x: 0, y: 0 }, end: { x: 0, y: 1 } };

/** What leads away from a bill says first that the bill must be put away. */
const unlessBilling = (label: string, action: () => void) => () => {
  if (!blockEditorContextChange(label)) action();
};

function open(path1: string, name: string) {
  track('UA_HOME_TOP_BAR', { path1 });
  frontNavigation.navigate(name);
}

function showDemonstration() {
  if (canShowDuoDemonstration()) openDuoDemonstration();
  else AppAlert.alert(t('demonstration'), t('noRightForDemonstration'));
}

/** To the first page at home, whichever tab the user has left it by. */
function goHome() {
  const main = getMainStackState();
  const tabs = main?.routes[0].state;
  if (tabs?.routeNames) {
    navigationRef.dispatch({ ...TabActions.jumpTo(tabs.routeNames[0]), target: tabs.key });
  }
  if (main?.index) returnHome();
}

/** Stands beside the pages of a wide window and leads everywhere from each of them. */
export const Rail = observer(function Rail({ pageKey }: { pageKey?: string }) {
  const { colors } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const pageActions = useDuoRailActions(pageKey);
  const { messageCenterStore, unreadSuggestions, commonStore } = stores;

  // biome-ignore lint/correctness/useExhaustiveDependencies: asked anew whenever another page comes
  useEffect(() => {
    messageCenterStore.syncUnreadMessageCount().catch(() => undefined);
    unreadSuggestions.load();
  }, [messageCenterStore, unreadSuggestions, pageKey]);

  const entries: Entry[] = [
    { icon: 'ic_home', title: t('IndexScreen'), onPress: goHome },
    {
      icon: 'ic_search',
      title: t('search'),
      onPress: () => open('搜索', 'GlobalSearchScreen'),
      role: 'search',
    },
    {
      icon: 'ic_scan',
      title: t('scanAnything'),
      onPress: unlessBilling(t('scanAnything'), scanFromHome),
    },
    {
      icon: 'kuaijiegongneng-quanbu',
      title: t('railFunctions'),
      label: t('quickFunctions'),
      onPress: () => openQuickFunctions(frontNavigation),
    },
    {
      icon: 'ic_message',
      title: t('railMessages'),
      label: t('messages'),
      onPress: () => open('消息中心', 'MessageCenterScreen'),
      unread: messageCenterStore.unreadMessageCount,
    },
  ];
  if (!commonStore.isSpecialAccount) {
    const openCentre = () => open('AI中心', 'AICenterScreen');
    const title = t('aiCentre');
    entries.push({
      icon: 'ic_ai',
      title,
      onPress: unlessBilling(title, openCentre),
      hasNews: unreadSuggestions.count > 0,
    });
  }
  if (canShowDuoDemonstration()) {
    const title = t('demonstration');
    entries.push({ icon: 'icon_single', title, onPress: unlessBilling(title, showDemonstration) });
  }

  const shown = isFreeAccount()
    ? entries.filter(({ icon }) => FREE_ENTRIES.includes(icon))
    : entries;

  return (
    <View role="navigation" style={styles.rail}>
      <LinearGradient
        {...downwards}
        colors={colors.chromeColor.colors}
        style={StyleSheet.absoluteFill}
      />
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.entries, { paddingBottom: bottom + 8 }]}
      >
        <DebouncedTouchable
          role="button"
          aria-label={t('shopMenu')}
          style={styles.entry}
          onPress={() => navigationRef.dispatch(DrawerActions.openDrawer())}
        >
          <ShopLogo style={styles.logo} />
        </DebouncedTouchable>
        {shown.map((entry) => (
          <RailCell
            key={entry.icon}
            {...entry}
            badge={
              entry.hasNews ? <View style={styles.dot} /> : <UnreadNumber num={entry.unread} />
            }
          />
        ))}
        {pageActions ? <View style={styles.pageActions}>{pageActions}</View> : null}
      </ScrollView>
    </View>
  );
});

const styles = StyleSheet.create({
  rail: { position: 'absolute', top: 0, bottom: 0, left: 0, width: 64 },
  entries: { flexGrow: 1, paddingTop: 8 },
  entry: { height: 58, alignItems: 'center', justifyContent: 'center', gap: 4 },
  logo: { width: 34, height: 34, borderRadius: 17 },
  dot: {
    position: 'absolute',
    top: -1,
    right: -2,
    width: 8,
    height: 8,
    borderRadius: 4,
    backgroundColor: '#FFFFFF',
  },
  pageActions: {
    marginTop: 8,
    paddingTop: 8,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: '#FFFFFF66',
  },
});
