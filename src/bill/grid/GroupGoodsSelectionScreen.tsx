import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { showError } from '../../components/popup/showError';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { SPUItem } from '../editor/SPUItem';
import type { PlainStyle } from '../editor/styleMap';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import type { TypedGrid } from './CellGridStore';
import { GiftRows } from './GiftRows';
import { GridPage } from './GridPage';
import { GroupGoodsSelectionHeader } from './GroupGoodsSelectionHeader';
import { GroupGoodsSelectionStore } from './GroupGoodsSelectionStore';
import { SizeRows } from './SizeRows';

interface Params {
  /** The editor of the bill. */
  store: PickerEditorStore;
  /** The style without lines, as `newStyle` makes it; absent where `typed` is gone on with. */
  item?: SPUItem;
  typed?: TypedGrid;
  /** "none" on bills that don't deal with money. */
  priceType?: string;
  isMoveGoods?: boolean;
  saleTrackingSource?: string;
  filterSpuItems?: { tenantSpuId: number; colorId: number; sizeId: number }[];
  injectStockNum?: number;
}

/** Enters the quantities of one style: choose colours, then type a quantity for each size. */
export const GroupGoodsSelectionScreen = observer(function GroupGoodsSelectionScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { store: billStore, item, priceType, saleTrackingSource, ...options } = route.params;
  const [store] = useState(
    () =>
      new GroupGoodsSelectionStore(
        item ?? billStore.styleFrom(options.typed?.taken as PlainStyle),
        billStore,
        options,
      ),
  );

  useEffect(() => {
    store.load().catch(showError);
    store.addObs();
    return () => store.removeObs();
  }, [store]);

  return (
    <GridPage
      navigation={navigation}
      route={route}
      store={store}
      saleTrackingSource={saleTrackingSource}
      header={<GroupGoodsSelectionHeader store={store} priceType={priceType} />}
    >
      <SizeRows store={store} />
      <GiftRows store={store} />
    </GridPage>
  );
});
