/*
 * A sheet with a searchable list from which one sticker is picked. The choice stays in local state
 * until it is confirmed; then it goes to the callback in the route's parameters and the sheet
 * closes. A press on the area beside the sheet goes back without calling the callback.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { PagedList } from '../../components/list/PagedList';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PastersStore } from '../PastersStore';
import type { Sticker } from '../Sticker';
import { SheetHeader } from './binding/SheetHeader';
import { TouchStickerCell } from './binding/TouchStickerCell';
import { useStickerOperations } from './useStickerOperations';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

interface Params {
  selected?: Sticker;
  /**
   * Gets undefined when the sheet is confirmed with nothing selected.
   */
  onConfirm: (sticker?: Sticker) => void;
}

/** Chooses one of the shop's stickers. */
export const TouchStickerSelection = observer(function TouchStickerSelection({
  navigation,
  route,
}: ScreenProps<Params>) {
  const operations = useStickerOperations();
  const styles = useTouchStickerThemedStyle().touchStickerSelection;
  const { chooseSticker, searchSticker } = useTouchStickerConstant().bind;
  const [store] = useState(() => new PastersStore(operations));
  const [selected, select] = useState(route.params.selected);

  // The token is set first, so that the reload starts with the new text already in the store. Each
  // change of the text starts a reload at once; there is no delay here.
  function search(text: string) {
    store.setSearchToken(text);
    // The list says itself when it can't be read.
    store.reload().catch(() => undefined);
  }

  // The caller hears of the choice before the sheet goes away.
  function confirm() {
    route.params.onConfirm(selected);
    navigation.goBack();
  }

  // Rows are matched by code, since the sticker from the route may be another object than the one
  // in the list. The selection is no part of the store's rows, so extraData passes it on to have
  // them drawn again when it changes.
  return (
    <View style={styles.page}>
      <Pressable style={styles.rest} accessible={false} onPress={() => navigation.goBack()} />
      <View style={styles.sheet}>
        <SheetHeader title={chooseSticker} onConfirm={confirm} />
        <SearchBar hint={searchSticker} value={store.searchToken} onChangeText={search} />
        <PagedList
          store={store}
          contentContainerStyle={styles.list}
          ItemSeparatorComponent={null}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => (
            <TouchStickerCell
              item={item}
              isSelected={item.code === selected?.code}
              onPress={select}
            />
          )}
          extraData={selected}
        />
      </View>
    </View>
  );
});
