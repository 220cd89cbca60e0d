import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { FlatList, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { plus } from '../../core/numbers/DecimalMath';
import { useSuggestionHeads } from './SuggestionHeadsContext';
import { SuggestionHead } from './suggestionKinds';
import { TabBarItem } from './TabBarItem';

/** The heads of the feed with what there is to read under each. */
export function TabBar({ style }: { style?: StyleProp<ViewStyle> }) {
  const [types] = useState(() => Object.values(SuggestionHead));
  const list = useRef<FlatList<SuggestionHead>>(null);
  const scrollTo = (type: SuggestionHead) =>
    list.current?.scrollToIndex({ index: types.indexOf(type), viewPosition: 0.5 });
  return (
    <View style={[styles.bar, style]}>
      <FlatList
        ref={list}
        horizontal
        role="tablist"
        bounces={false}
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.tabs}
        data={types}
        keyExtractor={(type) => type}
        onScrollToIndexFailed={() => undefined}
        renderItem={({ item }) => <Tab type={item} onSelect={scrollTo} />}
      />
    </View>
  );
}

interface TabProps {
  type: SuggestionHead;
  onSelect: (type: SuggestionHead) => void;
}

const Tab = observer(function Tab({ type, onSelect }: TabProps) {
  const store = useSuggestionHeads();
  const counted = store.unread.filter(
    (entry) => type === SuggestionHead.ALL || entry.type === type,
  );
  return (
    <TabBarItem
      type={type}
      isOpen={store.openHead === type}
      unReadCount={plus(0, ...counted.map(({ unReadCnt = 0 }) => unReadCnt))}
      onPress={() => {
        store.open(type);
        onSelect(type);
      }}
    />
  );
});

const styles = StyleSheet.create({
  bar: { height: 44 },
  tabs: { alignItems: 'center', gap: 8, paddingHorizontal: 12 },
});
