import { observer } from 'mobx-react-lite';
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
  return (
    <View>
      <FilterBar
        style={styles.bar}
        items={store.filterDataSource}
        navigation={navigation}
        onUpdateFilterParam={(item) => {
          store.filterChanged(item);
          store.reload().catch(showError);
        }}
      />
      <View style={styles.button}>
        <FilterButton {...props} />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  // The bar reaches below the button, for its drop-downs are as wide as itself.
  bar: { paddingRight: 80 },
  button: { position: 'absolute', right: 0 },
});
