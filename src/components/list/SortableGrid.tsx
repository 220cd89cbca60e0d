import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedRef } from 'react-native-reanimated';
import Sortable from 'react-native-sortables';
import type { SortableListProps } from './SortableList';

/** Does the work of a `SortableList`. */
export default function SortableGrid(props: SortableListProps<unknown>) {
  const { items, columns = 1, gap = 0, inset = 0, hasHandles = false } = props;
  const scroller = useAnimatedRef<Animated.ScrollView>();
  return (
    <Animated.ScrollView ref={scroller} style={styles.fill}>
      {props.header}
      <View style={{ paddingHorizontal: inset }}>
        <Sortable.Grid
          data={[...items]}
          keyExtractor={props.itemKey}
          renderItem={({ item }) => props.renderItem(item, Sortable.Handle)}
          columns={columns}
          rowGap={gap}
          columnGap={gap}
          customHandle={hasHandles}
          dragActivationDelay={hasHandles ? 0 : 300}
          // A quick finger is far away before a busy device has lifted the row; only without handles
          // can it mean to scroll.
          dragActivationFailOffset={hasHandles ? 1000 : 5}
          // Tiles come under the finger. A row taken at its edge would leave the screen.
          enableActiveItemSnap={columns > 1}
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

const styles = StyleSheet.create({ fill: { flex: 1 } });
