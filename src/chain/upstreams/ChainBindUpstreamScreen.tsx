/*
 * Lists a chain's suppliers under two tabs, those already bound and those not. The store is made
 * from the chain code in the route and holds the chosen flag; a tap on a tab hands the tab's key
 * to the store, which sets the flag and reloads with it. The flag is observable, so the
 * highlighted tab follows the store and not a state of the screen's own. Binding itself is left to
 * the rows, which get the same store and so refresh this very list.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainBindUpstreamStore } from './ChainBindUpstreamStore';
import { ChainSupplierRow } from './ChainSupplierRow';

/**
 * The keys are the very values of the store's boundFlag and go out with the list request, so they
 * can't be renumbered freely. The tab's place comes from a search by key: flag 1 gives index 0,
 * flag 0 gives index 1.
 */
const TABS = [
  { key: 1, title: 'bound' },
  { key: 0, title: 'notBound' },
] as const;

/** The suppliers of a chain, each bound to one of the shop's own. */
export const ChainBindUpstreamScreen = observer(function ChainBindUpstreamScreen({
  navigation,
  route,
}: ScreenProps<{ chainUniCode: string }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Built once, on the first render; a new store on each render would lose the chosen tab and the
  // loaded rows.
  const [store] = useState(() => new ChainBindUpstreamStore(route.params.chainUniCode));
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chainSuppliers')} />
      <DuoContentSafeAreaView>
        <Text style={styles.help}>{t('bindUpstreamHelp')}</Text>
        <TabsView
          items={TABS.map(({ key, title }) => ({ key, item: { title: t(title) } }))}
          activeItemIndex={TABS.findIndex(({ key }) => key === store.boundFlag)}
          onTabItemClick={(_index, { key }) => store.show(key).catch(showError)}
        />
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <ChainSupplierRow store={store} supplier={item} navigation={navigation} />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    help: {
      ...texts(theme).note,
      paddingHorizontal: 16,
      paddingVertical: 8,
      color: colors.qk_secondaryInfoColor,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
  });
}
