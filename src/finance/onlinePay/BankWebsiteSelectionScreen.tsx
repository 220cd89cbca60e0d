/*
 * Lets the user pick a branch from a paged list that is narrowed by place and by search text. Both
 * filters live in a BankWebsiteStore made for this screen; a change is first written to the store
 * and then followed by a reload, which shows its failure as an error. A tapped branch goes to the
 * caller's onSelect after the screen has gone back.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { PagedList } from '../../components/list/PagedList';
import { useAreaNames } from '../../components/picker/useAreaNames';
import { useAreaPicker } from '../../components/picker/useAreaPicker';
import { showError } from '../../components/popup/showError';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BankWebsiteStore } from './BankWebsiteStore';
import type { BankBranch } from './payApplyApi';

interface Params {
  bankKey: string;
  /**
   * Runs after this screen has gone back, so a handler may go back once more to close the screen
   * below.
   */
  onSelect: (branch: BankBranch) => void;
}

/** Chooses the branch of a bank by place and name. */
export const BankWebsiteSelectionScreen = observer(function BankWebsiteSelectionScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { bankKey, onSelect } = route.params;
  const choosePlace = useAreaPicker();
  // The initializer runs once per mount, so the store keeps its filters and rows across renders.
  // It starts with the first two area names of the current application; later changes to that
  // application don't move it.
  const [store] = useState(
    () =>
      new BankWebsiteStore(bankKey, stores.onlinePayApplyStore.application.areaStrings.slice(0, 2)),
  );
  const placeNames = useAreaNames(store.place);
  const reload = () => store.reload().catch(showError);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('pleaseSelBankWebsite')} />
      <DuoContentSafeAreaView>
        <ListViewTextArrowCell
          style={styles.place}
          title={t('provinceAndCity')}
          value={placeNames.join(' ') || t('pleaseSelect')}
          tapHandler={() =>
            choosePlace({
              hideWithoutCity: true,
              selectedValue: store.place,
              onConfirm(names) {
                // Has to come before the reload, because formData reads the place from the store.
                store.setPlace(names);
                reload();
              },
            })
          }
        />
        <SearchBar
          value={store.search}
          onChangeText={(text) => {
            store.setSearch(text);
            reload();
          }}
        />
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <ListViewTextArrowCell
              title={item.name}
              tapHandler={() => {
                // Going back first matters to BankSettingScreen, whose onSelect goes back again to
                // leave the bank list.
                navigation.goBack();
                onSelect(item);
              }}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  place: { marginTop: 10 },
});
