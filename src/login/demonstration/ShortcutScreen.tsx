import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { navigationRef } from '../../navigation/navigationRef';
import { DemonstrationSvc } from './DemonstrationSvc';
import { ShortcutCard } from './ShortcutCard';
import { ShortcutStore } from './ShortcutStore';

/** What can be tried in the sample shop. */
export const ShortcutScreen = observer(function ShortcutScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ShortcutStore());
  DemonstrationSvc.shared().shouldShowShortcut = false;
  return (
    <View style={styles.page}>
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
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    cards: { padding: 12, gap: 12, width: '100%', maxWidth: 720, alignSelf: 'center' },
  });
}
