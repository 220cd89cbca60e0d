import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { SearchView } from '../../components/filter/SearchView';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PickupDetailScreenItem } from './PickupDetailScreenItem';
import { PickupDetailStore } from './PickupDetailStore';

/** The head office's goods that went on to other distributors. */
export const PickupDetailScreen = observer(function PickupDetailScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PickupDetailStore());
  const reload = () => store.reload().catch(showError);
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('pickupDetails')} />
      <DuoContentSafeAreaView style={styles.page}>
        <SearchView
          hint={t('shopName')}
          historyKey="PickupDetailScreen"
          onTextChange={(text) => {
            store.setSearchToken(text);
            reload();
          }}
        />
        <FilterBar
          items={[store.state, store.date]}
          filterItemStyle={styles.filter}
          navigation={navigation}
          onUpdateFilterParam={reload}
        />
        <View style={styles.page}>
          <PagedList
            store={store}
            renderItem={({ item }) => <PickupDetailScreenItem item={item} />}
          />
        </View>
      </DuoContentSafeAreaView>
    </View>
  );
});

const getStyles = ({ colors }: Theme) =>
  StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    filter: { maxWidth: 200 },
  });
