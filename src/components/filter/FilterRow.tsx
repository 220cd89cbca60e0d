import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { showError } from '../popup/showError';
import { BAR_PADDING, FilterBar } from './FilterBar';
import type { FilterBarModel } from './FilterBarModel';
import { FilterButton, type PanelledList, type PanelProps } from './FilterButton';

/** A list with choices in a bar above it, too. */
export interface BarredList extends PanelledList {
  readonly filterDataSource: readonly FilterBarModel[];
  filterChanged(item: FilterBarModel): void;
}

interface Props extends PanelProps {
  store: BarredList;
}

const widthOf = ({ nativeEvent }: LayoutChangeEvent) => nativeEvent.layout.width;

/** The filter bar above a list, with the button of its panel at the right. */
export const FilterRow = observer(function FilterRow(props: Props) {
  const { store, navigation } = props;
  const [row, setRow] = useState(0);
  const [filters, setFilters] = useState(0);
  const [button, setButton] = useState({ whole: 0, now: 0 });
  // Long words of filters are worth more than the one beside the panel's icon.
  const isTight = row > 0 && BAR_PADDING + filters + button.whole > row;
  return (
    <View onLayout={(event) => setRow(widthOf(event))}>
      <FilterBar
        // The bar reaches below the button, for its drop-downs are as wide as itself.
        style={{ paddingRight: button.now }}
        items={store.filterDataSource}
        navigation={navigation}
        onContentWidth={setFilters}
        onUpdateFilterParam={(item) => {
          store.filterChanged(item);
          store.reload().catch(showError);
        }}
      />
      <View
        style={styles.button}
        onLayout={(event) => {
          const now = widthOf(event);
          setButton(({ whole }) => ({ whole: Math.max(whole, now), now }));
        }}
      >
        <FilterButton {...props} isShort={isTight} />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({ button: { position: 'absolute', right: 0 } });
