import { StyleSheet, Text, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { StatusTag } from '../../components/list/StatusTag';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

export interface ShopBillRow {
  key: string;
  billNo: string;
  time: string;
  /** The shops that send and get the goods. */
  from: string;
  to: string;
  /** What is on it, such as "调拨数量 5". */
  figures: string[];
  owner: string;
  state?: { text: string; status: string };
  isCancellation: boolean;
  matchedTokens: string[];
}

/** A bill between two shops in a list. */
export function ShopBillCard({ row }: { row: ShopBillRow }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billNo, time, from, to, figures, owner, state, isCancellation, matchedTokens } = row;
  return (
    <View style={styles.card}>
      <View style={styles.line}>
        <HighlightText style={styles.billNo} text={billNo} keywords={matchedTokens} />
        <Text style={styles.note}>{time}</Text>
      </View>
      <View style={styles.shops}>
        <HighlightText style={styles.shop} text={from} keywords={matchedTokens} numberOfLines={1} />
        <IconFont name="ic_arrow_10" size={12} color={colors.qk_tertiaryInfoColor} />
        <HighlightText style={styles.shop} text={to} keywords={matchedTokens} numberOfLines={1} />
      </View>
      <Text style={styles.figures}>{figures.join('    ')}</Text>
      <View style={styles.line}>
        <Text style={styles.note} numberOfLines={1}>
          {owner}
        </Text>
        {state && !isCancellation ? <StatusTag {...state} /> : null}
      </View>
      {isCancellation ? (
        <View style={styles.stamp} accessibilityLabel={t('voided')}>
          <IconFont {...IconConfigs.statusInvalidGray} />
        </View>
      ) : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      gap: 8,
      paddingHorizontal: 16,
      paddingVertical: 12,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: {
      minHeight: 22,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 8,
    },
    billNo: { ...text.value, fontWeight: '500' },
    shops: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    shop: { ...text.body, flexShrink: 1, color: colors.qk_primaryInfoColor },
    figures: text.body,
    note: { ...text.note, flexShrink: 1 },
    stamp: { position: 'absolute', right: 16, top: 36, opacity: 0.7, pointerEvents: 'none' },
  });
}
