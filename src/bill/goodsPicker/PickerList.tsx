import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { RefreshableList } from '../../components/list/RefreshableList';
import { showError } from '../../components/popup/showError';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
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
  const styles = withPropsStyles(useTheme(), getStyles);
  const { isImageBill, editStore, goodsSelectionMode } = store;
  const fitting = Math.floor(useLayout().width / CARD_WIDTH);
  const columns = isImageBill ? Math.min(Math.max(fitting, 2), 4) : 1;
  const Cell = isImageBill ? Picture : Row;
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
          ListEmptyComponent={store.isLoaded ? <EmptyView desc={<NoGoodsText />} /> : undefined}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item, index }) => {
            if (!Cell) return null;
            const cell = <Cell goodsItem={item} store={store} />;
            const step = firstRowSteps[editStore.billType];
            const row = index ? (
              cell
            ) : (
              <NewbieTaskWrapper taskStepKey={step}>{cell}</NewbieTaskWrapper>
            );
            return isImageBill ? <View style={{ width: `${100 / columns}%` }}>{row}</View> : row;
          }}
        />
        {goodsSelectionMode === 'SPU' ? <LayoutSwitch store={store} /> : null}
      </View>
    </PickerActionsContext>
  );
});

const LayoutSwitch = observer(function LayoutSwitch({ store }: Pick<Props, 'store'>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.layoutSwitch}
      accessibilityRole="button"
      onPress={() => store.switchLayout().catch(showError)}
    >
      <IconFont name="bill_mode_switch" size={20} color={colors.qk_primaryColor} />
      <Text style={styles.layout}>{t(store.isImageBill ? 'showAsRows' : 'showAsPictures')}</Text>
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    list: { flex: 1 },
    pictures: { paddingHorizontal: IMAGE_CELL_MARGIN },
    layoutSwitch: {
      position: 'absolute',
      right: 16,
      bottom: 16,
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 16,
      borderRadius: 22,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
      boxShadow: '0 2px 10px #00000026',
    },
    layout: { ...texts(theme).note, color: colors.qk_primaryColor },
  });
}
