/*
 * Lists the shortcuts of the three modules of ShortcutStore as cards, below a row that names the
 * shop of the current user. A tap on that row opens the demonstration stack, where another sample
 * shop can be picked. The shortcuts themselves navigate from ShortcutRow.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { navigationRef } from '../../navigation/navigationRef';
import { DemonstrationSvc } from './DemonstrationSvc';
import { ShortcutCard } from './ShortcutCard';
import { ShortcutStore } from './ShortcutStore';

/** What can be tried in the sample shop. */
export const ShortcutScreen = observer(function ShortcutScreen() {
  // The initialiser function creates the store once for each mounted screen; a plain argument
  // would build a new one on every render.
  const [store] = useState(() => new ShortcutStore());
  DemonstrationSvc.shared().shouldShowShortcut = false;
  // The array sets the order of the cards, and the module titles serve as keys, so they must
  // differ.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('demonstrationCentre')}
        statusBarStyle="dark-content"
      />
      <ListViewTextArrowCell
        title={`${t('currentIndustry')}${stores.userStore.user?.shopName ?? ''}`}
        tapHandler={() => navigationRef.navigate('DemonstrationStack')}
      />
      <ScrollView contentContainerStyle={styles.cards}>
        {[store.basicModule, store.busModule, store.analyzeModule].map((module) => (
          <ShortcutCard key={module.title} item={module} />
        ))}
      </ScrollView>
    </Page>
  );
});

const styles = StyleSheet.create({
  cards: { padding: 12, gap: 12, width: '100%', maxWidth: 720, alignSelf: 'center' },
});
