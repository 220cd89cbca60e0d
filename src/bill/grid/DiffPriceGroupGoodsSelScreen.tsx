import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { showError } from '../../components/popup/showError';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { SPUItem } from '../editor/SPUItem';
import type { PlainStyle } from '../editor/styleMap';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { BuyRecordsButton } from '../goodsRecords/BuyRecordsButton';
import {
  type StrideShopStockHandle,
  StrideShopStockPopup,
} from '../goodsRecords/StrideShopStockPopup';
import type { GridOptions, TypedGrid } from './CellGridStore';
import { ColorGroupView } from './ColorGroupView';
import { DIffPriceGroupGoodsSelCell } from './DIffPriceGroupGoodsSelCell';
import { DiffPriceGroupGoodsSelStore } from './DiffPriceGroupGoodsSelStore';
import { GridPage } from './GridPage';
import { SPUGoodsView } from './SPUGoodsView';

interface Params {
  /** The editor of the bill. */
  store: PickerEditorStore;
  /** The style without lines, as `newStyle` makes it; absent where `typed` is gone on with. */
  SPUItem?: SPUItem;
  typed?: TypedGrid;
  saleTrackingSource?: string;
  filterSpuItems?: GridOptions['filterSpuItems'];
}

/** Enters quantities and prices of a style whose colours and sizes have prices of their own. */
export const DiffPriceGroupGoodsSelScreen = observer(function DiffPriceGroupGoodsSelScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { store: billStore, SPUItem: item, saleTrackingSource, ...options } = route.params;
  const [store] = useState(
    () =>
      new DiffPriceGroupGoodsSelStore(
        item ?? billStore.styleFrom(options.typed?.taken as PlainStyle),
        billStore,
        options,
      ),
  );
  const fields = useRef(new Map<string, TextInput | null>());
  const otherShops = useRef<StrideShopStockHandle>(null);
  const { cells, goodsItem, colors } = store;

  useEffect(() => {
    store.load().catch(showError);
    store.addObs();
    return () => store.removeObs();
  }, [store]);

  const header = (
    <>
      <SPUGoodsView
        billStore={billStore}
        goodsItem={goodsItem}
        price={store.item.price}
        stockNum={goodsItem.stockNum}
      >
        <BuyRecordsButton billStore={billStore} goodsItem={goodsItem} />
      </SPUGoodsView>
      <View style={styles.colors}>
        <ColorGroupView
          colors={colors}
          isSelected={(color) => color === store.selectedColor}
          numOf={(color) => store.colorNum(color)}
          onPress={(color) => store.selectColor(color)}
        />
      </View>
    </>
  );

  return (
    <>
      <GridPage
        navigation={navigation}
        route={route}
        store={store}
        saleTrackingSource={saleTrackingSource}
        header={header}
      >
        <View style={styles.cells}>
          {cells.map((cell, index) => (
            <DIffPriceGroupGoodsSelCell
              key={cell.key}
              ref={(field) => {
                fields.current.set(cell.key, field);
              }}
              cell={cell}
              store={store}
              onStockPress={() => otherShops.current?.show(store.goodsOf(cell))}
              onSubmit={() => fields.current.get(cells[index + 1]?.key)?.focus()}
            />
          ))}
        </View>
      </GridPage>
      <StrideShopStockPopup ref={otherShops} />
    </>
  );
});

const styles = StyleSheet.create({ colors: { marginTop: 9 }, cells: { marginTop: 9 } });
