import { StyleSheet, Text, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { SettledBill } from './settle/settleBill';

/** Stands where the payment was. A bill whose online money is awaited isn't done with yet. */
export function SavedBillNote({ data, onlineMoney }: SettledBill) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  if (onlineMoney) {
    const money = moneyText(onlineMoney);
    return (
      <View style={styles.note}>
        <IconFont name="zhifu-saomaqiang" size={56} color={colors.qk_primaryColor} />
        <Text style={styles.title}>{t('onlineMoneyToCome', { money })}</Text>
      </View>
    );
  }
  return (
    <View style={styles.note}>
      <IconFont name="ic_success" size={56} color={colors.qk_greenColor} />
      <Text style={styles.title}>{t('billIsSaved')}</Text>
      <Text style={styles.detail}>{data.billNo}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    note: { alignItems: 'center', gap: 10, paddingTop: 80 },
    title: {
      fontSize: ScreenScale.fontSize(20),
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
    detail: { ...text.label, color: colors.qk_tertiaryInfoColor },
  });
}
