import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { AccountIcon } from '../../components/icons/AccountIcon';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { SummaryBlock } from './SaleBillDetailsStore';

interface Props extends SummaryBlock {
  onPress?: () => void;
}

/** An amount with what it consists of; said once where that is a single thing. */
export function BlockCard({ title, value, items = [], hl, onPress }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const card = (
    <View style={styles.card}>
      <View style={styles.row}>
        <Text style={[styles.title, styles.fill]}>{title}</Text>
        <Text style={[styles.value, hl && styles.highlight]}>{value}</Text>
        {onPress ? (
          <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
        ) : null}
      </View>
      {items.map((item) =>
        typeof item === 'string' ? (
          <Text key={item} style={styles.note}>
            {item}
          </Text>
        ) : (
          <View key={item.title} style={styles.row}>
            <Text style={[styles.note, styles.fill]}>{item.title}</Text>
            {item.value === undefined || item.value === value ? null : (
              <Text style={[styles.note, item.hl && styles.highlight]}>{item.value}</Text>
            )}
            {item.accountIconType ? <AccountIcon iconType={item.accountIconType} /> : null}
          </View>
        ),
      )}
    </View>
  );
  return onPress ? (
    <TouchableOpacity accessibilityRole="button" onPress={onPress}>
      {card}
    </TouchableOpacity>
  ) : (
    card
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      gap: 6,
      paddingHorizontal: 16,
      paddingVertical: 12,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
    title: text.value,
    value: text.amount,
    note: text.note,
    fill: { flex: 1 },
    highlight: { color: colors.qk_redColor },
  });
}
