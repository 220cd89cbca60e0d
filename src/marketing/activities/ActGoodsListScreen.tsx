import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { GoodsRow } from '../../goods/GoodsRow';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PlanGoodsListStore } from './PlanGoodsListStore';

interface Params {
  /** An activity or a coupon. */
  actId?: number;
  spuIds?: number[];
}

/** The goods for which an offer holds. */
export function ActGoodsListScreen({ route }: ScreenProps<Params>) {
  const { actId, spuIds } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PlanGoodsListStore(spuIds, actId));
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('activityGoods')} />
      <DuoContentSafeAreaView style={styles.page}>
        <PagedList
          store={store}
          renderItem={({ item }: { item: GoodsRow }) => (
            <View style={styles.row}>
              <Text style={styles.name} numberOfLines={2}>
                {item.name}
              </Text>
              <Text style={styles.code}>{item.code}</Text>
            </View>
          )}
        />
      </DuoContentSafeAreaView>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    row: {
      paddingHorizontal: 16,
      paddingVertical: 12,
      gap: 4,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: text.name,
    code: text.note,
  });
}
