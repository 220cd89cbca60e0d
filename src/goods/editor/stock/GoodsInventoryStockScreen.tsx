import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PagedList } from '../../../components/list/PagedList';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import type { StockSheetRow } from '../../GoodsApi';
import { GoodsInventoryStockStore } from './GoodsInventoryStockStore';

/** What each shop has of a style by colour and size; the page around it draws the header. */
export const GoodsInventoryStockScreen = observer(function GoodsInventoryStockScreen(props: {
  tenantSpuId: number | string;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new GoodsInventoryStockStore(props.tenantSpuId));
  const { spec1, spec2 } = stores.commonStore;
  return (
    <View style={styles.page}>
      <View style={[styles.row, styles.header]}>
        {[spec1.name, spec2.name, t('inventory')].map((title) => (
          <Text key={title} style={styles.title}>
            {title}
          </Text>
        ))}
      </View>
      <PagedList
        store={store}
        sections={store.sections}
        renderSectionHeader={({ section }) => (
          <View style={styles.shop}>
            <Text style={styles.name} numberOfLines={1}>
              {section.shop}
            </Text>
            <Text style={styles.stock}>{section.stockNum}</Text>
          </View>
        )}
        renderItem={({ item }: { item: StockSheetRow }) => (
          <View style={styles.row}>
            <Text style={styles.spec}>{item.vxCaption?.colorId}</Text>
            <Text style={styles.spec}>{item.vxCaption?.sizeId}</Text>
            <Text style={styles.num}>{item.stockNum ?? 0}</Text>
          </View>
        )}
      />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    row: {
      minHeight: 40 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    header: {
      height: 44 * ScreenScale.heightScale(),
      backgroundColor: colors.qk_tertiaryBackgroundColor,
    },
    title: { ...text.note, flex: 1, textAlign: 'center' },
    shop: {
      height: 44 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    name: { ...text.heading, flexShrink: 1 },
    stock: { ...text.amount, color: colors.qk_orangeColor },
    spec: { ...text.caption, flex: 1, textAlign: 'center' },
    num: { ...text.value, flex: 1, textAlign: 'center' },
  });
}
