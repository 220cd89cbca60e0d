import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';

interface Props {
  maxCount?: number;
  currCount?: number;
}

/** How many lines a bill has, and may have. */
export function MaxDetailsCountLimitItem({ maxCount = 0, currCount = 0 }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.text}>{captioned(t('maxLines'), maxCount)}</Text>
      <Text style={styles.text}>
        {captioned(t('currentLine'))}
        <Text style={styles.count}>{currCount}</Text>
      </Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: text.note,
    count: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
