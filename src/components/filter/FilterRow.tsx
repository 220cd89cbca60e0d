import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { showError } from '../popup/showError';
import { FilterBar } from './FilterBar';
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

/** The filter bar above a list, with the button of its panel at the right. */
export const FilterRow = observer(function FilterRow(props: Props) {
  const { store, navigation } = props;
  // Languages differ in how long the button's word is.
  const [buttonWidth, setButtonWidth] = useState(0);
  return (
    <View>
      <FilterBar
        // The bar reaches below the button, for its drop-downs are as wide as itself.
        style={{ paddingRight: buttonWidth }}
        items={store.filterDataSource}
        navigation={navigation}
        onUpdateFilterParam={(item) => {
          store.filterChanged(item);
          store.reload().catch(showError);
        }}
      />
      <View
        style={styles.button}
        onLayout={({ nativeEvent }) => setButtonWidth(nativeEvent.layout.width)}
      >
        <FilterButton {...props} />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  button: { position: 'absolute', right: 0 },
});
