/*
 * Lists goods with the number and money they sold, and lets a row unfold into its colours and
 * sizes. The route's parameters go once into a store, which the report page uses for the list and
 * its filters. The page hands each loaded item back to the row renderer here. Whether a row is
 * unfolded is the row's own state, so the store knows nothing of it and opening one row leaves the
 * others as they are.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { openGoodsDetails } from '../../goods/openGoodsDetails';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { reportMoney } from '../reportMoney';
import type { SoldGoods } from '../reportRows';
import { GoodSaleAnalyseStore, type SaleAnalyseParams } from './GoodSaleAnalyseStore';
import { GoodsReportPage } from './GoodsReportPage';
import { GoodsReportRow } from './GoodsReportRow';

/** Goods with what they sold, such as those behind a share of all sales. */
export const GoodSaleAnalyseScreen = observer(function GoodSaleAnalyseScreen({
  navigation,
  route,
}: ScreenProps<SaleAnalyseParams | undefined>) {
  // The initialiser runs on the first render alone, so the store outlives later renders. Route
  // parameters that change afterwards are not taken over.
  const [store] = useState(() => new GoodSaleAnalyseStore(route.params));
  return (
    <GoodsReportPage
      title={t('goodsSaleAnalysis')}
      store={store}
      navigation={navigation}
      historyKey="GoodSaleAnalyse"
      renderItem={({ item }) => <GoodSaleAnalyseItem item={item} navigation={navigation} />}
    />
  );
});

interface ItemProps {
  item: SoldGoods;
  navigation: ScreenProps['navigation'];
}

function GoodSaleAnalyseItem({ item, navigation }: ItemProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // Unfolding asks the server for nothing: the skus came with the item.
  const [isOpen, setIsOpen] = useState(false);
  const { spec1, spec2 } = stores.commonStore;
  // A row whose id is 0 or below stands for no goods that could be opened. It gets neither the
  // press handler nor the toggle, and without the toggle isOpen stays false, so its skus aren't
  // drawn.
  const isGoods = item.tenantSpuId > 0;

  return (
    <GoodsReportRow
      item={item}
      onPress={isGoods ? () => openGoodsDetails(navigation, item.tenantSpuId) : undefined}
      figures={[
        { title: t('saleNum'), value: item.actualSalesNum },
        { title: t('saleMoney'), value: reportMoney(item.actualSalesMoney) },
      ]}
    >
      {isGoods ? (
        <Touchable
          role="button"
          aria-expanded={isOpen}
          style={styles.more}
          hitSlop={8}
          onPress={() => setIsOpen(!isOpen)}
        >
          <Text style={styles.note}>
            {t('stockNum')} {item.stockNum}
          </Text>
          <IconFont
            name={isOpen ? 'ic_arrow_10_up' : 'ic_arrow_10_down'}
            size={12}
            color={colors.qk_tertiaryInfoColor}
          />
        </Touchable>
      ) : null}
      {isOpen ? (
        <View style={styles.table}>
          <SkuLine cells={[spec1.name, spec2.name, t('saleNum'), t('saleMoney'), t('stockNum')]} />
          {item.skus.map((sku) => (
            <SkuLine
              key={`${sku.colorId}-${sku.sizeId}`}
              cells={[
                sku.vxCaption?.colorId ?? '-',
                sku.vxCaption?.sizeId ?? '-',
                sku.actualSalesNum,
                reportMoney(sku.actualSalesMoney),
                sku.stockNum,
              ]}
            />
          ))}
        </View>
      ) : null}
    </GoodsReportRow>
  );
}

/**
 * Draws the heading as well as each sku. Columns line up because both calls pass five cells and
 * each cell takes an equal share of the width, so a new column has to be added to both calls at
 * the same place.
 */
function SkuLine({ cells }: { cells: (string | number)[] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.line}>
      {cells.map((cell, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the columns never change their places
        <Text key={place} style={styles.cell} numberOfLines={1}>
          {cell}
        </Text>
      ))}
    </View>
  );
}

/**
 * Used by the row and by SkuLine alike. In cell the spread comes first, so the colour given here
 * wins over one from the shared text style.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    more: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: 4 },
    note: text.caption,
    table: { borderRadius: 6, backgroundColor: colors.qk_primaryBackgroundColor },
    line: { flexDirection: 'row', paddingVertical: 8 },
    cell: { ...text.note, flex: 1, textAlign: 'center', color: colors.qk_primaryInfoColor },
  });
}
