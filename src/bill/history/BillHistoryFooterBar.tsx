import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { figureText } from '../../core/texts/figureText';
import { unitText } from '../../core/texts/unitText';
import { FittingText } from '../../platform/FittingText';
import { getSummaryItemWidth, MOST_IN_A_ROW } from './getSummaryItemWidth';

export interface SumBarItem {
  key: string;
  title: string;
  value: number | string;
  unit?: string;
  /** A tap tells what it consists of. */
  showDetails?: boolean;
}

interface Props {
  options: readonly SumBarItem[];
  /** The sums couldn't be read. */
  isUnknown?: boolean;
  showDetailHandler?: (option: SumBarItem) => void;
}

/** What a list comes to, below it. */
export function BillHistoryFooterBar({ options, isUnknown, showDetailHandler }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { bottom } = useSafeAreaInsets();
  const [width, setWidth] = useState(0);
  // Where one row isn't enough, none is left with a single sum.
  const rows = Math.ceil(options.length / MOST_IN_A_ROW);
  const itemWidth = getSummaryItemWidth(width, Math.ceil(options.length / rows));
  return (
    <View
      style={[styles.bar, { paddingBottom: bottom }]}
      testID="sum-bar"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
    >
      {options.map((option) => {
        const isOpen = Boolean(option.showDetails) && !isUnknown;
        return (
          <Touchable
            key={option.key}
            style={[styles.item, { width: itemWidth }]}
            disabled={!isOpen}
            accessibilityRole={isOpen ? 'button' : undefined}
            onPress={() => showDetailHandler?.(option)}
          >
            <View style={styles.titleLine}>
              <Text style={styles.title}>{option.title}</Text>
              {isOpen ? (
                <IconFont name="ic_arrow_10" size={9} color={theme.colors.qk_tertiaryInfoColor} />
              ) : null}
            </View>
            <FittingText style={styles.value}>
              {isUnknown ? UNKNOWN_SUM : figureText(option.value)}
              {option.unit && !isUnknown ? (
                <Text style={styles.unit}>{` ${unitText(option.value, option.unit)}`}</Text>
              ) : null}
            </FittingText>
          </Touchable>
        );
      })}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    item: {
      flexGrow: 1,
      minHeight: 54,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 2,
      paddingHorizontal: 4,
    },
    titleLine: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    title: text.caption,
    value: {
      ...text.heading,
      alignSelf: 'stretch',
      textAlign: 'center',
    },
    unit: { ...text.caption, fontWeight: '400' },
  });
}
