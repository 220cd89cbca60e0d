import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { KeyboardAvoidingView, StyleSheet } from 'react-native';
import { FilterBarWithButton } from '../../components/filter/FilterBarWithButton';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillType } from '../BillType';
import { shownNum } from '../editor/enteredNum';
import { TotalBottomView } from '../footer/TotalBottomView';
import { GoodsAddCell } from './cells/GoodsAddCell';
import { GoodsAddSPUItemCell } from './cells/GoodsAddSPUItemCell';
import { PlainSkuRow } from './cells/SkuGoodsRow';
import { GoodsAddHeader } from './GoodsAddHeader';
import { GoodsAddStore } from './GoodsAddStore';
import type { ExtraQuery } from './GoodsFilterStore';
import { LayoutSwitch } from './LayoutSwitch';
import { ListSwitches } from './ListSwitches';
import type { PickerEditorStore } from './PickerEditorStore';
import { PickerList } from './PickerList';
import { PickedLines } from './picked/PickedLines';
import { usePickerPage } from './usePickerPage';
import { WrGoodsAddStore } from './WrGoodsAddStore';

interface Params {
  billType: BillType;
  /** The editor of the bill. */
  store: PickerEditorStore;
  /** How the goods of a sale were found. */
  saleTrackingSource?: string;
  /** A purchase from the linked wholesaler. */
  isWr?: boolean;
  extraQueryData?: ExtraQuery;
  defaultSearchText?: string;
}

function createStore(params: Params) {
  const { billType, store, isWr, extraQueryData, defaultSearchText = '' } = params;
  const Store = isWr ? WrGoodsAddStore : GoodsAddStore;
  const picker = new Store(billType, extraQueryData, store);
  picker.setSearchText(defaultSearchText);
  return picker;
}

/** The picker in its second layout: what is picked stands below the goods, with its prices and quantities. */
export const GoodsAddScreen = observer(function GoodsAddScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { billType, isWr, defaultSearchText } = route.params;
  const [store] = useState(() => createStore(route.params));
  const page = usePickerPage(store, { navigation, route, ...route.params });
  const isCheck = billType === BillType.CHECK;
  return (
    <Page>
      <GoodsAddHeader
        historyKey={billType}
        defaultSearchText={defaultSearchText}
        onSearch={page.search}
        onAdd={isCheck || isWr ? undefined : page.createGoods}
      />
      <DuoContentSafeAreaView>
        {isCheck && store.goodsSelectionMode === 'SKU' ? null : (
          <FilterBarWithButton
            items={isCheck ? [] : store.filterDataSource.filter(({ key }) => key !== 'orderBy')}
            navigation={navigation}
            onUpdateFilterParam={(item) => {
              store.filterChanged(item);
              page.reload();
            }}
            renderButton={() => <LayoutSwitch store={store} />}
          />
        )}
        {/* Quantities are typed at the lower end of the page. */}
        <KeyboardAvoidingView behavior="padding" style={styles.fill}>
          <ListSwitches store={store} onChange={page.reload} />
          <PickerList
            store={store}
            actions={page.actions}
            Row={store.goodsSelectionMode === 'SKU' ? PlainSkuRow : GoodsAddSPUItemCell}
            Picture={GoodsAddCell}
          />
          <Picked store={store} onDone={page.finish} />
        </KeyboardAvoidingView>
        {page.sheets}
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface PickedProps {
  store: GoodsAddStore;
  onDone?: () => void;
}

const Picked = observer(function Picked({ store, onDone }: PickedProps) {
  const [isOpen, setIsOpen] = useState(true);
  const { goodsSelectionMode, pickedNum, pickedMoney, showTotalSum, editStore } = store;
  const isBySku = goodsSelectionMode === 'SKU';
  return (
    <>
      {isBySku && isOpen ? <PickedLines store={store} /> : null}
      <TotalBottomView
        buttonTitle={t('done')}
        totalNum={shownNum(editStore, pickedNum)}
        totalSum={showTotalSum ? shownNum(editStore, pickedMoney) : undefined}
        onPress={onDone}
        onTitleInfoClick={isBySku ? () => setIsOpen(!isOpen) : undefined}
      />
    </>
  );
});

const styles = StyleSheet.create({ fill: { flex: 1 } });
