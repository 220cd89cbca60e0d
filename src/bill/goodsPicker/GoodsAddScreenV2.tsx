import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FilterRow } from '../../components/filter/FilterRow';
import { BillFooterBar } from '../../components/picker/BillFooterBar';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyInWords } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillType } from '../BillType';
import { shownNum } from '../editor/enteredNum';
import { AddGoodsWithImageCell } from './cells/AddGoodsWithImageCell';
import { cellOf } from './cells/goodsCells';
import { GoodsAddHeader } from './GoodsAddHeader';
import { GoodsAddStore } from './GoodsAddStore';
import type { ExtraQuery } from './GoodsFilterStore';
import { LayoutSwitch } from './LayoutSwitch';
import { ListSwitches } from './ListSwitches';
import { PickerList } from './PickerList';
import { usePickerPage } from './usePickerPage';
import { WrGoodsAddStore } from './WrGoodsAddStore';

interface Params {
  billType: BillType;
  /** How the goods of a sale were found. */
  saleTrackingSource?: string;
  /** A purchase from the linked wholesaler. */
  isWr?: boolean;
  extraQueryData?: ExtraQuery;
  getStore?: () => GoodsAddStore;
}

function createStore({ billType, isWr, extraQueryData, getStore }: Params) {
  if (getStore) return getStore();
  return new (isWr ? WrGoodsAddStore : GoodsAddStore)(billType, extraQueryData);
}

/** Finds goods for a bill and takes them onto it. */
export const GoodsAddScreenV2 = observer(function GoodsAddScreenV2(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const [store] = useState(() => createStore(route.params));
  const page = usePickerPage(store, { navigation, route, ...route.params });
  const { billType } = store.editStore;
  return (
    <Page>
      <GoodsAddHeader historyKey={billType} onSearch={page.search} onAdd={page.createGoods} />
      <DuoContentSafeAreaView>
        <FilterRow store={store} navigation={navigation}>
          <LayoutSwitch store={store} />
        </FilterRow>
        <ListSwitches store={store} onChange={page.reload} />
        <PickerList
          store={store}
          actions={page.actions}
          Row={cellOf(billType, store.goodsSelectionMode)}
          Picture={AddGoodsWithImageCell}
        />
        <Foot store={store} onDone={page.finish} />
        {page.sheets}
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface StoreProps {
  store: GoodsAddStore;
}

const Foot = observer(function Foot({ store, onDone }: StoreProps & { onDone?: () => void }) {
  const isSale = store.editStore.billType === BillType.SALE;
  const step = isSale ? 'createSalesBillAddGoods4' : 'createPurBackBillSelGoods3';
  const isFilled = isSale ? Boolean(store.pickedNum) : store.pickedNum < 0;
  return (
    <BillFooterBar
      confirmTitle={t('done')}
      onConfirm={onDone}
      taskStepKey={isFilled ? step : undefined}
    >
      <Sums store={store} />
    </BillFooterBar>
  );
});

const Sums = observer(function Sums({ store }: StoreProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { showTotalSum, editStore } = store;
  const pickedNum = shownNum(editStore, store.pickedNum);
  return (
    <View style={styles.sums}>
      <Text style={styles.sum}>
        {t('sum1') + t('colon')}
        <Text style={styles.figure}>{pickedNum}</Text>
        {t('numUnit', { num: pickedNum })}
      </Text>
      {showTotalSum ? (
        <Text style={styles.sum}>
          {t('sum2') + t('colon')}
          <Text style={styles.figure}>{moneyInWords(shownNum(editStore, store.pickedMoney))}</Text>
        </Text>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sums: { marginLeft: 16, gap: 2 },
    sum: { ...text.caption, color: colors.qk_secondaryInfoColor },
    figure: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
