import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { type TextKey, t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GetGoodsList } from '../list/GetGoodsList';
import { GetGoodsStore } from '../list/GetGoodsStore';
import { SupplierList } from '../suppliers/SupplierList';
import { AccountMenu } from './AccountMenu';
import { FreeHomeBar } from './FreeHomeBar';
import { FreeIndexPage } from './FreeIndexPage';
import { FreeMessagesButton } from './FreeMessagesButton';

const TABS: { key: string; title: TextKey }[] = [
  { key: 'index', title: 'IndexScreen' },
  { key: 'list', title: 'getGoodsTitle' },
  { key: 'suppliers', title: 'provider' },
];

interface Props extends Pick<ScreenProps, 'navigation'> {
  initialTab: string;
  onTabFocused: (tab: string) => void;
  onBackToPrimary: () => void;
}

/** The older pages of a free account, with the way out of it. */
export function LegacyFreeHomeContent(props: Props) {
  const { navigation, initialTab, onTabFocused, onBackToPrimary } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [tab, setTab] = useState(initialTab);
  const [bills] = useState(() => new GetGoodsStore());

  function show(next: string) {
    setTab(next);
    onTabFocused(next);
  }

  return (
    <View style={styles.page}>
      <FreeHomeBar onBack={onBackToPrimary}>
        <FreeMessagesButton />
        <AccountMenu />
      </FreeHomeBar>
      <TabsView
        items={TABS.map(({ key, title }) => ({ key, item: { title: t(title) } }))}
        activeItemIndex={TABS.findIndex(({ key }) => key === tab)}
        onTabItemClick={(_index, { key }) => show(key)}
      />
      {tab === 'index' ? <FreeIndexPage navigation={navigation} /> : null}
      {tab === 'list' ? <GetGoodsList store={bills} navigation={navigation} /> : null}
      {tab === 'suppliers' ? <SupplierList navigation={navigation} /> : null}
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
