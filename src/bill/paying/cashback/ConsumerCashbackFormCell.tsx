/*
 * Shows a switch for giving cash back on a sale, with the amount and a link to its reckoning
 * below. The switch holds no state of its own: the caller passes the value in and has to store
 * what onValueChange reports. The link hands the steps to the detail screen as they are.
 */
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { FormSwitchCell } from '../../../components/form/FormSwitchCell';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { navigationRef } from '../../../navigation/navigationRef';

interface Props {
  /**
   * Changes only when the caller passes a new value after onValueChange.
   */
  giveBilledCash: boolean;
  /**
   * Zero is shown as a text of its own instead of a sum, and the link stays, so that the steps can
   * still explain why.
   */
  billedCashAmount: number;
  /** How the amount came about, step by step. */
  billedCashCalcProcessDigest?: string[];
  onValueChange: (giveBilledCash: boolean) => void;
}

const rowStyle = { minHeight: 58 };

/** Decides whether the sale gives the customer cash back. */
export function ConsumerCashbackFormCell(props: Props) {
  return (
    <FormSwitchCell
      style={rowStyle}
      title={t('consumerCashback')}
      value={props.giveBilledCash}
      onValueChange={props.onValueChange}
      subTitleView={<Amount {...props} />}
    />
  );
}

function Amount({ billedCashAmount, billedCashCalcProcessDigest: items }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Without steps there is neither amount nor link. This comes after the hook, which has to run on
  // every render.
  if (!items?.length) return null;
  const money = moneyText(billedCashAmount);
  return (
    <View style={styles.line}>
      <Text style={styles.text}>
        {billedCashAmount ? `${t('cashback')} ${money}` : t('unrebated')}
      </Text>
      <DebouncedTouchable
        hitSlop={10}
        accessibilityRole="link"
        onPress={() => navigationRef.navigate('SalesBilledCashDetailScreen', { items })}
      >
        <Text style={styles.link}>{t('viewDetails')}</Text>
      </DebouncedTouchable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    line: { flexDirection: 'row', gap: 12, marginTop: 4 },
    text: text.caption,
    link: { ...text.caption, color: colors.qk_blueColor },
  });
}
