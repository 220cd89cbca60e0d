import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FilterBar } from '../../../components/filter/FilterBar';
import { IconFont } from '../../../components/icons/IconFont';
import { PagedList } from '../../../components/list/PagedList';
import { BillFooterBar } from '../../../components/picker/BillFooterBar';
import { showError } from '../../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { useStandsBesideBill } from '../../../duo/DuoBillSceneBridges';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { useScannerOverBill } from '../../editorPage/useScannerOverBill';
import { BillGoodsAddSearchView } from './BillGoodsAddSearchView';
import { BillGoodsBaseView } from './BillGoodsBaseView';
import { type BillEditStore, BillStoreContext, useBillEditStore } from './BillStoreContext';
import type { KitGoods } from './KitGoods';

/** Goods to put on a bill, style by style. */
export const BillGoodsAddScreen = observer(function BillGoodsAddScreen({
  navigation,
  route,
}: ScreenProps<{ editStore: BillEditStore }>) {
  const { editStore } = route.params;
  const providerId = editStore.provider?.id;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another provider has other goods
  const store = useMemo(() => editStore.listGoods(), [editStore, providerId]);
  const reload = () => store.loadData().catch(showError);
  useScannerOverBill(editStore);
  const isBesideBill = useStandsBesideBill(navigation);

  // biome-ignore lint/correctness/useExhaustiveDependencies: they come with the goods
  const filters = useMemo(() => store.classFilter(), [store, store.classes]);
  const open = (goodsItem: KitGoods) =>
    navigation.navigate('BillGroupGoodsAddScreen', { goodsItem, editStore });

  return (
    <BillStoreContext value={editStore}>
      <Page>
        <NavigationHeaderWithRoute
          isTitleWide
          navigationTitleItem={
            <BillGoodsAddSearchView
              key={providerId}
              onSearchTokenChange={(text) => {
                store.updateSearchToken(text);
                reload();
              }}
            />
          }
        />
        <DuoContentSafeAreaView>
          {filters.length ? (
            <FilterBar
              items={filters}
              navigation={navigation}
              onUpdateFilterParam={({ currentSelectedKey }) => {
                store.chooseClass(currentSelectedKey);
                reload();
              }}
            />
          ) : null}
          <PagedList
            key={providerId}
            store={store}
            renderItem={({ item }) => <GoodsRow goodsItem={item} onPress={() => open(item)} />}
          />
          <Foot onDone={isBesideBill ? undefined : () => navigation.goBack()} />
        </DuoContentSafeAreaView>
      </Page>
    </BillStoreContext>
  );
});

const GoodsRow = observer(function GoodsRow(props: { goodsItem: KitGoods; onPress: () => void }) {
  const { goodsItem, onPress } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const num = useBillEditStore().numOf(String(goodsItem.tenantSpuId));
  return (
    <BillGoodsBaseView
      goodsItem={goodsItem}
      onBasicItemClick={onPress}
      renderRightItem={() => (
        <View style={styles.end}>
          {num ? <Text style={styles.num}>{`× ${num}`}</Text> : null}
          <IconFont name="ic_arrow_10" size={12} color={colors.qk_tertiaryInfoColor} />
        </View>
      )}
    />
  );
});

const Foot = observer(function Foot({ onDone }: { onDone?: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { totalNum } = useBillEditStore();
  return (
    <BillFooterBar confirmTitle={t('done')} onConfirm={onDone}>
      <Text style={styles.total}>
        {t('sum1') + t('colon')}
        <Text style={styles.figure}>{totalNum}</Text>
        {t('numUnit', { num: totalNum })}
      </Text>
    </BillFooterBar>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    end: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    num: {
      ...text.value,
      fontWeight: '600',
    },
    total: { ...text.body, marginLeft: 16 },
    figure: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
