import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';
import type { SumItem } from './MarketSumStore';

interface Props {
  title: string;
  desc?: string;
  items: readonly SumItem[];
  onContentItemClick: (item: SumItem) => void;
}

/** One side of the business: each line leads to the report behind it. */
export function BusinessSumTypeView({ title, desc, items, onContentItemClick }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <Text style={styles.title}>{title}</Text>
        {desc ? <Text style={styles.note}>{desc}</Text> : null}
      </View>
      {items.map((item) => (
        <DebouncedTouchable
          key={item.key}
          role="button"
          style={styles.line}
          disabled={item.disable}
          onPress={() => onContentItemClick(item)}
        >
          <Text style={styles.name}>{item.title}</Text>
          <FittingText style={styles.value}>{item.value}</FittingText>
          <View style={styles.arrow}>
            {!item.disable && (
              <IconFont name="ic_arrow_10" size={12} color={colors.qk_tertiaryInfoColor} />
            )}
          </View>
        </DebouncedTouchable>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const line = {
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.qk_primaryBorderColor,
  };
  return StyleSheet.create({
    card: {
      borderRadius: 10,
      overflow: 'hidden',
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: {
      minHeight: 33,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
      paddingHorizontal: 14,
      paddingVertical: 6,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    title: { ...text.body, fontWeight: '500', color: colors.qk_primaryInfoColor },
    note: { ...text.caption, flexShrink: 1, textAlign: 'right' },
    line: {
      ...line,
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 14,
    },
    name: { ...text.body, width: '50%' },
    value: { ...text.value, flex: 1, textAlign: 'right' },
    arrow: { width: 20, alignItems: 'flex-end' },
  });
}
