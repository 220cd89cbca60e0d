import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import { FittingText } from '../../platform/FittingText';
import { ResponsiveBillTotalSumDetailView } from '../footer/ResponsiveBillTotalSumDetailView';
import { FooterButton } from './FooterButton';

const OPTION_WIDTH = 62;
/** What the sums need to stand in the same row. */
const SUMS_WIDTH = 140;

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
  const { width } = useLayout();
  const [isOpen, setOpen] = useState(false);
  const isCrowded = width - options.length * OPTION_WIDTH < SUMS_WIDTH;
  return (
    <View style={[styles.bar, isCrowded && styles.crowded, { paddingBottom: bottom }]}>
      <TouchableOpacity
        style={[styles.sums, isCrowded && styles.above]}
        accessibilityRole="button"
        disabled={!sums.length}
        onPress={() => setOpen(true)}
      >
        <Text style={styles.num}>{t('total') + piecesText(totalNum)}</Text>
        <View style={styles.money}>
          <FittingText style={styles.amount}>
            {typeof totalMoney === 'number' ? moneyText(totalMoney) : totalMoney}
          </FittingText>
          {sums.length ? (
            <IconFont name="ic_arrow_10_up" size={10} color={colors.qk_tertiaryInfoColor} />
          ) : null}
        </View>
      </TouchableOpacity>
      <View style={[styles.options, isCrowded && styles.below]}>
        {options.map(({ type, title, iconConfig }) => (
          <View key={String(type)} style={styles.option}>
            <FooterButton title={title} icon={iconConfig} onPress={() => onSelect(type)} />
          </View>
        ))}
      </View>
      <ResponsiveBillTotalSumDetailView
        visible={isOpen}
        items={sums}
        onDismiss={() => setOpen(false)}
      />
    </View>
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
    crowded: { flexWrap: 'wrap' },
    above: {
      minHeight: 40,
      flexBasis: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    options: { flexDirection: 'row' },
    below: { flexBasis: '100%', flexWrap: 'wrap' },
    option: { flexGrow: 1, minWidth: OPTION_WIDTH },
    num: text.note,
    money: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    amount: {
      ...text.heading,
      flexShrink: 1,
    },
  });
}
