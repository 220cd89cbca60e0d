import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { DateMode, type IncomeChartStore } from './IncomeChartStore';

interface Props {
  store: IncomeChartStore;
  /** Another period is on show. */
  onChange: () => void;
}

const SHOWN = 5;

const MODES: { mode: DateMode; title: TextKey }[] = [
  { mode: DateMode.year, title: 'year' },
  { mode: DateMode.month, title: 'month' },
  { mode: DateMode.day, title: 'daysTitle' },
];

/** Where the strip stands when its first shown entry has this index. */
export const getIncomeExpensesDateOffset = (stripWidth: number, index: number) =>
  (Math.max(0, stripWidth) * Math.max(0, index)) / SHOWN;

/** Chooses a year, a month or a day. */
export const DateYMDOptionView = observer(function DateYMDOptionView({ store, onChange }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const strip = useRef<ScrollView>(null);
  const [width, setWidth] = useState(0);
  const { dateType, choices, selected, dateIndex } = store;

  useEffect(() => {
    const x = getIncomeExpensesDateOffset(width, dateIndex);
    strip.current?.scrollTo({ x, y: 0, animated: false });
  }, [width, dateIndex]);

  return (
    <View style={styles.box}>
      <View style={styles.modes}>
        {MODES.map(({ mode, title }) => (
          <Touchable
            key={mode}
            style={[styles.mode, mode === dateType && styles.chosenMode]}
            accessibilityRole="tab"
            aria-selected={mode === dateType}
            onPress={() => {
              store.updateSelectState(mode);
              onChange();
            }}
          >
            <Text style={[styles.text, mode === dateType && styles.chosenModeText]}>
              {t(title)}
            </Text>
          </Touchable>
        ))}
      </View>
      <ScrollView
        ref={strip}
        horizontal
        showsHorizontalScrollIndicator={false}
        onLayout={(event) => setWidth(event.nativeEvent.layout.width)}
      >
        {choices.map((value, index) => (
          <TouchableOpacity
            key={value}
            style={[styles.entry, { width: width / SHOWN }]}
            accessibilityRole="button"
            aria-selected={value === selected}
            aria-pressed={value === selected}
            onPress={() => {
              store.updateDateSelectState(index);
              onChange();
            }}
          >
            <Text style={[styles.text, value === selected && styles.chosenText]}>
              {store.textOf(value)}
            </Text>
            {value === selected ? <View style={styles.underline} /> : null}
          </TouchableOpacity>
        ))}
      </ScrollView>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    box: { height: 104, backgroundColor: colors.qk_secondaryBackgroundColor },
    modes: {
      flexDirection: 'row',
      alignSelf: 'center',
      marginTop: 10,
      borderRadius: 6,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
      overflow: 'hidden',
    },
    mode: { minWidth: 80, height: 40, alignItems: 'center', justifyContent: 'center' },
    chosenMode: { backgroundColor: colors.qk_primaryButtonColor },
    text: texts(theme).body,
    chosenModeText: { color: colors.qk_depthBgInfoColor },
    entry: { height: 46, alignItems: 'center', justifyContent: 'center' },
    chosenText: { color: colors.qk_redColor, fontWeight: '600' },
    underline: {
      position: 'absolute',
      bottom: 6,
      width: 18,
      height: 2,
      borderRadius: 1,
      backgroundColor: colors.qk_redColor,
    },
  });
}
