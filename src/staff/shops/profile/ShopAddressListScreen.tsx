import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import { SearchView } from '../../../components/filter/SearchView';
import { ListViewTextArrowCell } from '../../../components/form/ListViewTextArrowCell';
import { EmptyView } from '../../../components/list/EmptyView';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { bd09ToGcj02 } from './bd09ToGcj02';
import { type AddressSuggestion, ShopAddressListStore } from './ShopAddressListStore';

export interface ChosenAddress {
  address: string;
  lng?: number;
  lat?: number;
}

interface Params {
  address?: string;
  onChoose: (chosen: ChosenAddress) => void;
}

const TYPING_MS = 300;

/** The typed line is an address without a place on the map. */
const chosenAddress = ({ name, address, location }: AddressSuggestion): ChosenAddress => ({
  address: address || name,
  ...(location && bd09ToGcj02(location.lng, location.lat)),
});

/** Finds the shop's address while it is typed. */
export const ShopAddressListScreen = observer(function ShopAddressListScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { address = '', onChoose } = route.params;
  const [store] = useState(() => new ShopAddressListStore());
  const [text, setText] = useState(address);

  useEffect(() => {
    store.configDefaultSearchResult(text);
    if (!text) return;
    const timer = setTimeout(() => store.getDetailsForSearchKey(text), TYPING_MS);
    return () => clearTimeout(timer);
  }, [store, text]);

  function choose(suggestion: AddressSuggestion) {
    onChoose(chosenAddress(suggestion));
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('shopAddress')} />
      <DuoContentSafeAreaView>
        <SearchView hint={t('inputShopAddress')} defaultValue={address} onTextChange={setText} />
        <FlatList
          data={store.suggestions}
          keyExtractor={({ uid, name }, index) => uid ?? `${name}${index}`}
          keyboardShouldPersistTaps="handled"
          ItemSeparatorComponent={SeparatorLine}
          ListEmptyComponent={<EmptyView desc={t('inputShopAddress')} />}
          renderItem={({ item }) => (
            <ListViewTextArrowCell
              style={styles.row}
              title={item.name}
              subTitle={item.address}
              arrowHidden
              tapHandler={() => choose(item)}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({ row: { minHeight: 50 } });
