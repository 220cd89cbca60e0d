/*
 * A sheet that narrows a given list of shops by a typed word and lets one be picked. The shops
 * come complete with the route, so searching is a plain filter in each render and needs no
 * request. The pick is kept locally and reaches the caller when confirmed; a press beside the
 * sheet drops it.
 */
import { useState } from 'react';
import { FlatList, Pressable, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { EmptyView } from '../../components/list/EmptyView';
import { searchFor } from '../../core/texts/searchable';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { StickerShop } from '../Sticker';
import { SheetHeader } from './binding/SheetHeader';
import { ShopItemCell } from './binding/ShopItemCell';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

interface Params {
  shops: StickerShop[];
  selected?: StickerShop;
  onConfirm: (shop?: StickerShop) => void;
}

/** Chooses the shop in which a sticker will lie. */
export function TouchStickerShopSelection({ navigation, route }: ScreenProps<Params>) {
  const { shops, onConfirm } = route.params;
  const styles = useTouchStickerThemedStyle().shopSelection;
  const { chooseShop, searchShop } = useTouchStickerConstant().bind;
  const [selected, select] = useState(route.params.selected);
  const [typed, setTyped] = useState('');
  // The search bar keeps the text as typed, while search and rows use the trimmed one: "tea "
  // looks for "tea", and the space stays for a second word.
  const keyword = typed.trim();
  const isFound = searchFor(keyword);
  // Narrowing the list leaves the selection alone, so a shop that is filtered out is still the one
  // confirmed.
  const found = shops.filter(({ name }) => isFound(name));

  function confirm() {
    onConfirm(selected);
    navigation.goBack();
  }

  // First and last are taken from the found shops, not from all: with three found these are index
  // 0 and 2, and a single one is both.
  return (
    <View style={styles.page}>
      <Pressable style={styles.rest} accessible={false} onPress={() => navigation.goBack()} />
      <View style={styles.sheet}>
        <SheetHeader title={chooseShop} onConfirm={confirm} />
        <SearchBar hint={searchShop} value={typed} onChangeText={setTyped} />
        <FlatList
          data={found}
          contentContainerStyle={styles.list}
          keyboardShouldPersistTaps="handled"
          keyExtractor={({ id }) => String(id)}
          ListEmptyComponent={<EmptyView />}
          renderItem={({ item, index }) => (
            <ShopItemCell
              item={item}
              keyword={keyword}
              isFirst={!index}
              isLast={index === found.length - 1}
              isSelected={item.id === selected?.id}
              onPress={() => select(item)}
            />
          )}
        />
      </View>
    </View>
  );
}
