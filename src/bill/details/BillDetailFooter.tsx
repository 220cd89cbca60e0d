import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { moneyText } from '../../core/moneyText';
import { FittingText } from '../../platform/FittingText';
import { ResponsiveBillTotalSumDetailView } from '../footer/ResponsiveBillTotalSumDetailView';

export interface FooterOption<Type> {
  type: Type;
  title: string;
  iconConfig: IconFontProps;
}

interface Props<Type> {
  totalNum: number;
  /** An amount, or "***" for who may not see it. */
  totalMoney: number | string;
  /** Opens when the sums are pressed. */
  sums?: { title: string; value: string }[];
  options: FooterOption<Type>[];
  onSelect: (type: Type) => void;
}

/** Below a saved bill: what it comes to, and what can be done with it. */
export function BillDetailFooter<Type>(props: Props<Type>) {
  const { totalNum, totalMoney, sums = [], options, onSelect } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [isOpen, setOpen] = useState(false);
  return (
    <View style={[styles.bar, { paddingBottom: bottom }]}>
      <TouchableOpacity
        style={styles.sums}
        accessibilityRole="button"
        disabled={!sums.length}
        onPress={() => setOpen(true)}
      >
        <Text style={styles.num}>{t('total') + totalNum + t('numUnit')}</Text>
        <View style={styles.money}>
          <FittingText style={styles.amount}>
            {typeof totalMoney === 'number' ? moneyText(totalMoney) : totalMoney}
          </FittingText>
          {sums.length ? (
            <IconFont name="ic_arrow_10_up" size={10} color={colors.qk_tertiaryInfoColor} />
          ) : null}
        </View>
      </TouchableOpacity>
      {options.map((option) => (
        <FooterOptionItemView
          key={String(option.type)}
          option={option}
          onItemPress={({ type }) => onSelect(type)}
        />
      ))}
      <ResponsiveBillTotalSumDetailView
        visiable={isOpen}
        items={sums}
        onDismiss={() => setOpen(false)}
      />
    </View>
  );
}

interface OptionProps<Type> {
  option: FooterOption<Type>;
  onItemPress: (option: FooterOption<Type>) => void;
}

export function FooterOptionItemView<Type>({ option, onItemPress }: OptionProps<Type>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.option}
      accessibilityRole="button"
      onPress={() => onItemPress(option)}
    >
      <IconFont {...option.iconConfig} />
      <Text style={styles.title} numberOfLines={1}>
        {option.title}
      </Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sums: { flex: 1, minHeight: 56, justifyContent: 'center', paddingHorizontal: 12 },
    num: text.note,
    money: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    amount: {
      ...text.heading,
      flexShrink: 1,
      fontVariant: ['tabular-nums'],
      color: colors.qk_primaryColor,
    },
    option: {
      minWidth: 62,
      minHeight: 56,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 3,
      paddingHorizontal: 6,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primarySeparatorColor,
    },
    title: { ...text.note, color: colors.qk_secondaryInfoColor },
  });
}
