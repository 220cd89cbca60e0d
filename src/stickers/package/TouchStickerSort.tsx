/*
 * Lets the functions of a sticker be dragged into order, removed and added, and saves the result.
 * The work is done in useFunctionSort, which gives the store along with the handlers for leaving
 * and saving. Dragging, deleting and adding each call a method of that store, and the list follows
 * as the page observes it. Until there is a store, the hook's emptiness fills the page.
 */
import { observer } from 'mobx-react-lite';
import { View } from 'react-native';
import { SortableList } from '../../components/list/SortableList';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useFunctionSort } from '../useFunctionSort';
import { GradientShapButton } from './GradientShapButton';
import { DragFuncItemCell } from './sorting/DragFuncItemCell';
import { ListFooter } from './sorting/ListFooter';
import { ListHeader } from './sorting/ListHeader';
import { useStickerOperations } from './useStickerOperations';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

/** Chooses what a sticker offers, and in what order. */
export const TouchStickerSort = observer(function TouchStickerSort(
  props: ScreenProps<{ code: string }>,
) {
  const { common, sort: styles } = useTouchStickerThemedStyle();
  const texts = useTouchStickerConstant().sort;
  // The header's back button is given leave instead of its usual way, so the hook has its say
  // before the page closes.
  const { store, emptiness, leave, save } = useFunctionSort(props, useStickerOperations());
  // A type is its own key and is also compared to find the first and last row, so no type may
  // occur twice in the list. With a single type left, its row is first and last at once.
  return (
    <View style={common.page}>
      <NavigationHeaderWithRoute navigationTitleItem={texts.title} onLeftClickHandler={leave} />
      <DuoContentSafeAreaView style={common.page}>
        {store ? (
          <>
            <SortableList
              items={store.types}
              itemKey={(type) => type}
              inset={10}
              onSort={store.sort}
              header={
                <View style={styles.inset}>
                  <ListHeader />
                </View>
              }
              renderItem={(type) => (
                <DragFuncItemCell
                  type={type}
                  isFirst={type === store.types[0]}
                  isLast={type === store.types.at(-1)}
                  onDelete={store.remove}
                />
              )}
              footer={
                <View style={styles.inset}>
                  <ListFooter items={store.addable} onAdd={store.add} />
                </View>
              }
            />
            <GradientShapButton style={styles.save} title={texts.save} onPress={save} />
          </>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </View>
  );
});
