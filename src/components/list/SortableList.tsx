import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedRef } from 'react-native-reanimated';
import Sortable from 'react-native-sortables';

interface Props<Item> {
  items: readonly Item[];
  itemKey: (item: Item) => string;
  renderItem: (item: Item) => ReactElement;
  /** The new order, once something was dropped at another place. */
  onSort: (items: Item[]) => void;
  /** More than one for tiles. */
  columns?: number;
  gap?: number;
  /** Keeps the rows, not the header and footer, away from the edges. */
  inset?: number;
  /** Rows are taken by their `SortHandle` only, and at once. Otherwise a long press lifts them. */
  hasHandles?: boolean;
  header?: ReactNode;
  footer?: ReactNode;
}

/** Rows or tiles that the user puts in order by finger or mouse; the list moves along at its ends. */
export function SortableList<Item>(props: Props<Item>) {
  const { items, columns = 1, gap = 0, inset = 0, hasHandles = false } = props;
  const scroller = useAnimatedRef<Animated.ScrollView>();
  return (
    <Animated.ScrollView ref={scroller} style={styles.fill}>
      {props.header}
      <View style={{ paddingHorizontal: inset }}>
        <Sortable.Grid
          data={[...items]}
          keyExtractor={props.itemKey}
          renderItem={({ item }) => props.renderItem(item)}
          columns={columns}
          rowGap={gap}
          columnGap={gap}
          customHandle={hasHandles}
          dragActivationDelay={hasHandles ? 0 : 300}
          scrollableRef={scroller}
          onDragEnd={({ fromIndex, toIndex, data }) => {
            if (fromIndex !== toIndex) props.onSort(data);
          }}
        />
      </View>
      {props.footer}
    </Animated.ScrollView>
  );
}

/** What a row of a `SortableList` with handles is taken by. */
export const SortHandle = Sortable.Handle;

const styles = StyleSheet.create({ fill: { flex: 1 } });
