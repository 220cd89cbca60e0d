import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { analysisColumns } from './GoodsAnalysisStore';
import { GoodsMultiShopAnalysisStore, type MultiShopParams } from './GoodsMultiShopAnalysisStore';
import { stockFigure } from './stockFigure';

/** What each shop has of a class, a colour or another property. */
export function GoodsMultiShopAnalysisScreen({ route }: ScreenProps<MultiShopParams>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new GoodsMultiShopAnalysisStore(route.params));
  const columns = analysisColumns();
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={route.params.name} />
      <DuoContentSafeAreaView>
        <View style={[styles.row, styles.head]}>
          {[t('shop'), ...columns.map(({ title }) => t(title))].map((title) => (
            <Text key={title} style={styles.headText}>
              {title}
            </Text>
          ))}
        </View>
        <PagedList
          store={store}
          renderItem={({ item: row }) => (
            <View style={styles.row}>
              <Text style={styles.shop}>{row.vxCaption?.shopId}</Text>
              {columns.map(({ field }) => (
                <Text key={field} style={styles.figure}>
                  {stockFigure(field, row[field])}
                </Text>
              ))}
            </View>
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const cell = { flex: 1, textAlign: 'center' } as const;
  return StyleSheet.create({
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 4,
      paddingHorizontal: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { minHeight: 40, backgroundColor: colors.qk_primaryBackgroundColor },
    headText: { ...text.caption, ...cell },
    shop: { ...text.body, ...cell, color: colors.qk_primaryInfoColor },
    figure: { ...text.body, ...cell },
  });
}
