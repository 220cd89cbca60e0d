import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import { StyleSheet, View } from 'react-native';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { EmptyView } from '../../components/list/EmptyView';
import { RefreshableList } from '../../components/list/RefreshableList';
import { showError } from '../../components/popup/showError';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { t } from '../../core/texts/i18n';
import { isDuoNavigatorCapableAtLaunch } from '../../duo/isDuoNavigatorCapableAtLaunch';
import { NoGoodsText } from '../../goods/picker/NoGoodsText';
import { BillType } from '../BillType';
import { IMAGE_CELL_MARGIN } from './cells/AddGoodsWithImageCell';
import type { CellProps } from './cells/CellProps';
import { type PickerActions, PickerActionsContext } from './cells/PickerActions';
import type { GoodsAddStore } from './GoodsAddStore';

interface Props {
  store: GoodsAddStore;
  actions: PickerActions;
  /** Nothing for bills without goods. */
  Row?: ComponentType<CellProps>;
  Picture: ComponentType<CellProps>;
}

/** In less the names of goods can't be read. */
const CARD_WIDTH = 165;

const firstRowSteps: Partial<Record<BillType, ShownStep>> = {
  [BillType.SALE]: 'createSalesBillAddGoods1',
  [BillType.PURCHASE]: 'createPurBackBillSelGoods1',
};

/** The goods that a picker has found, in rows or as pictures. */
export const PickerList = observer(function PickerList({ store, actions, Row, Picture }: Props) {
  const { isImageBill, editStore } = store;
  const fitting = Math.floor(useLayout().width / CARD_WIDTH);
  const columns = isImageBill ? Math.min(Math.max(fitting, 2), 4) : 1;
  const Cell = isImageBill ? Picture : Row;
  const emptyText = store.onlySupplierId ? (
    t('noneOfSupplier', { filter: t('onlyCurrentSupplier') })
  ) : (
    <NoGoodsText />
  );
  return (
    <PickerActionsContext value={actions}>
      <View style={styles.list}>
        <RefreshableList
          key={store.listKey}
          data={Cell ? store.dataSource : []}
          estimatedItemSize={isImageBill ? 160 : 130}
          numColumns={columns}
          columnWrapperStyle={isImageBill && styles.pictures}
          windowSize={3}
          duoNativeCatalog={isDuoNavigatorCapableAtLaunch}
          keyExtractor={store.selectionKey}
          refreshState={store.refreshState}
          onHeaderRefresh={() => store.refresh().catch(showError)}
          onFooterRefresh={() => store.loadMore().catch(showError)}
          ListEmptyComponent={store.isLoaded ? <EmptyView desc={emptyText} /> : undefined}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item, index }) => {
            if (!Cell) return null;
            const cell = <Cell goodsItem={item} store={store} />;
            const step = firstRowSteps[editStore.billType];
            const row = index ? (
              cell
            ) : (
              <NewbieTaskWrapper taskStepKey={step} style={styles.first}>
                {cell}
              </NewbieTaskWrapper>
            );
            return isImageBill ? <View style={{ width: `${100 / columns}%` }}>{row}</View> : row;
          }}
        />
      </View>
    </PickerActionsContext>
  );
});

const styles = StyleSheet.create({
  list: { flex: 1 },
  pictures: { paddingHorizontal: IMAGE_CELL_MARGIN },
  first: { flex: 1 },
});
