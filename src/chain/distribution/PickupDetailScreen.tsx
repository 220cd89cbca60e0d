import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { SearchView } from '../../components/filter/SearchView';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PickupDetailScreenItem } from './PickupDetailScreenItem';
import { PickupDetailStore } from './PickupDetailStore';

/** The head office's goods that went on to other distributors. */
export const PickupDetailScreen = observer(function PickupDetailScreen({
  navigation,
}: ScreenProps) {
  const [store] = useState(() => new PickupDetailStore());
  const reload = () => store.reload().catch(showError);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('pickupDetails')} />
      <DuoContentSafeAreaView>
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
        <PagedList
          store={store}
          renderItem={({ item }) => <PickupDetailScreenItem item={item} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  filter: { maxWidth: 200 },
});
