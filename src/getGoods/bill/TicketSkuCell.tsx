import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { times } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { sumText } from '../boughtFigures';

interface Props {
  item: { color?: string; size?: string; num: number; realPrice?: number };
  /** The last line closes the card. */
  isBottom?: boolean;
}

/** A colour and size on a supplier's bill. */
export const TicketSkuCell = memo(function TicketSkuCell({ item, isBottom = false }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { color, size, num, realPrice } = item;
  const money = realPrice === undefined ? undefined : times(num, realPrice);
  const figure = (value: number | string) => <Text style={styles.figure}>{value}</Text>;
  return (
    <View style={[styles.row, isBottom && styles.bottom]}>
      <Text style={styles.spec} numberOfLines={1}>
        {color}
      </Text>
      <Text style={styles.spec} numberOfLines={1}>
        {size}
      </Text>
      <Text style={styles.sum}>
        {figure(num)}
        {`${t('numUnit', { num })} * `}
        {figure(sumText(realPrice))}
        {'='}
        {figure(sumText(money))}
      </Text>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 14,
      paddingVertical: 12,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    bottom: { borderBottomLeftRadius: 12, borderBottomRightRadius: 12 },
    spec: { ...text.body, width: '20%' },
    sum: { ...text.note, flex: 1, textAlign: 'right', color: colors.qk_secondaryInfoColor },
    figure: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
