import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { SwipeRow } from '../../components/list/SwipeRow';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { type Figures, signed } from './CheckFigures';

interface Props extends Figures {
  color?: string;
  size?: string;
  onPress?: () => void;
  onDelete?: () => void;
}

/** One colour and size below its style, in columns. */
export function CheckSkuRow(props: Props) {
  const { color = '', size = '', stock, counted, difference, onPress, onDelete } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const remove = onDelete && {
    text: t('delete'),
    onPress: onDelete,
  };
  return (
    <SwipeRow rightActions={remove ? [remove] : []}>
      <TouchableOpacity
        style={styles.row}
        activeOpacity={0.7}
        accessibilityRole="button"
        disabled={!onPress}
        testID="check-sku"
        onPress={onPress}
      >
        {[color, size, stock, counted, signed(difference)].map((value, column) => (
          <Text
            // biome-ignore lint/suspicious/noArrayIndexKey: a column is its place
            key={column}
            style={[styles.cell, column === 3 && styles.counted]}
            numberOfLines={1}
          >
            {value}
          </Text>
        ))}
      </TouchableOpacity>
    </SwipeRow>
  );
}

export const SkuHeadRow = () => (
  <CheckSkuRow
    color={stores.commonStore.spec1.name}
    size={stores.commonStore.spec2.name}
    stock={t('inventory')}
    counted={t('countedPieces')}
    difference={t('profitLoss')}
  />
);

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 40,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    cell: { ...text.body, flex: 1, textAlign: 'center' },
    counted: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
