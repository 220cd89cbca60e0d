import { observer } from 'mobx-react-lite';
import { FlatList, StyleSheet } from 'react-native';
import { ChosenSheet } from '../../../components/list/ChosenSheet';
import { EmptyView } from '../../../components/list/EmptyView';
import type { CommonSelectCouponsStore } from './CommonSelectCouponsStore';
import { CouponsItemCell } from './CouponsItemCell';

interface Props {
  store: CommonSelectCouponsStore;
}

/** The chosen coupons, with how many of each. */
export const SelectedCouponsSheet = observer(function SelectedCouponsSheet({ store }: Props) {
  return (
    <ChosenSheet num={store.selectedNum} onClear={() => store.clearSel()}>
      <FlatList
        data={store.selDataSource}
        keyExtractor={({ id }) => String(id)}
        contentContainerStyle={styles.list}
        ListEmptyComponent={EmptyView}
        renderItem={({ item }) => <CouponsItemCell store={store} coupon={item} />}
      />
    </ChosenSheet>
  );
});

const styles = StyleSheet.create({ list: { flexGrow: 1, gap: 10, padding: 10 } });
