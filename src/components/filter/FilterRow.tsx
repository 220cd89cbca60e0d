import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { showError } from '../popup/showError';
import type { FilterBarModel } from './FilterBarModel';
import { FilterBarWithButton } from './FilterBarWithButton';
import { FilterButton, type PanelledList, type PanelProps } from './FilterButton';

/** A list with choices in a bar above it, too. */
export interface BarredList extends PanelledList {
  readonly filterDataSource: readonly FilterBarModel[];
  filterChanged(item: FilterBarModel): void;
}

interface Props extends PanelProps {
  store: BarredList;
  /** Stands beside the button of the panel. */
  children?: ReactNode;
}

/** The filter bar above a list, with the button of its panel at the right. */
export const FilterRow = observer(function FilterRow(props: Props) {
  const { children, ...panel } = props;
  const { store, navigation } = panel;
  return (
    <FilterBarWithButton
      items={store.filterDataSource}
      navigation={navigation}
      onUpdateFilterParam={(item) => {
        store.filterChanged(item);
        store.reload().catch(showError);
      }}
      renderButton={(isShort) => (
        <View style={styles.buttons}>
          {children}
          <FilterButton {...panel} isShort={isShort} />
        </View>
      )}
    />
  );
});

const styles = StyleSheet.create({ buttons: { flexDirection: 'row' } });
