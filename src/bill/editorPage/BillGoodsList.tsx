import type { ReactElement } from 'react';
import { FlatList, type ListRenderItem, StyleSheet, Text, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { fieldScroll } from '../../components/list/fieldScroll';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props<Row> {
  rows: Row[];
  renderItem: ListRenderItem<Row>;
  /** The bill is loaded: without goods it says how to add them. */
  isReady: boolean;
  /** On a phone the particulars of the bill scroll with its goods. */
  header: ReactElement | null;
  footer: ReactElement | null;
  /** Another way to goods, while there are none. */
  otherWay?: ReactElement;
}

/** The goods of a bill that is being made. */
export function BillGoodsList<Row extends { key: string }>(props: Props<Row>) {
  const { rows, renderItem, isReady, header, footer, otherWay } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <FlatList
      style={styles.goods}
      data={rows}
      keyExtractor={({ key }) => key}
      renderItem={renderItem}
      initialNumToRender={12}
      windowSize={5}
      keyboardShouldPersistTaps="handled"
      ListHeaderComponent={header}
      ListFooterComponent={footer}
      ListEmptyComponent={
        isReady ? (
          <View style={styles.empty}>
            <IconFont name="ic_scan" size={36} color={colors.qk_quaternaryInfoColor} />
            <Text style={styles.emptyText}>{t('scanOrAddGoods')}</Text>
            {otherWay}
          </View>
        ) : null
      }
      renderScrollComponent={fieldScroll}
    />
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    goods: { flex: 1 },
    empty: { alignItems: 'center', gap: 12, paddingVertical: 48 },
    emptyText: { ...text.body, color: theme.colors.qk_tertiaryInfoColor },
  });
}
