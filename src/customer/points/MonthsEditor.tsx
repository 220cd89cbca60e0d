import { useEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { NumberInput } from '../../components/form/NumberInput';
import { plainField } from '../../components/form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { getScoreControlBorderColor } from './ScoreControls';
import { MOST_MONTHS } from './ScoreExpireStore';

const PRESETS = [3, 6, 12, 24, 36, 60];
const YEARS = [24, 36, 60];

export const periodText = (months: number) =>
  YEARS.includes(months)
    ? t('scoreExpireYearsValue', { count: months / 12 })
    : t('scoreExpireMonthsValue', { count: months });

interface Props {
  months: number;
  disabled?: boolean;
  onConfirm: (months: number) => void;
}

/** How many months points last: one of the usual periods, or any up to five years. */
export function MonthsEditor({ months, disabled, onConfirm }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const [text, setText] = useState(months ? String(months) : '');
  const [isWrong, setWrong] = useState(false);
  // A press on a period takes the focus from the field first, whose text isn't meant then. Browsers do
  // so before they tell the press, after a touch even when it has ended.
  const isPressing = useRef(false);

  useEffect(() => {
    setText(months ? String(months) : '');
    setWrong(false);
  }, [months]);

  function beginPress() {
    isPressing.current = true;
    return false;
  }

  function beginTyping() {
    isPressing.current = false;
  }

  function finish() {
    if (disabled || isPressing.current || (!text && !months)) return;
    const value = Number(text);
    if (!/^\d+$/.test(text) || value < 1 || value > MOST_MONTHS) setWrong(true);
    else if (value !== months) onConfirm(value);
  }

  return (
    <View style={styles.box}>
      <View style={styles.presets} onStartShouldSetResponderCapture={beginPress}>
        {PRESETS.map((preset) => (
          <Pressable
            key={preset}
            role="button"
            aria-selected={preset === months}
            aria-pressed={preset === months}
            disabled={disabled}
            style={[styles.preset, preset === months && styles.chosen]}
            onPress={() => {
              setText(String(preset));
              setWrong(false);
              onConfirm(preset);
            }}
          >
            <Text style={[styles.presetText, preset === months && styles.chosenText]}>
              {periodText(preset)}
            </Text>
          </Pressable>
        ))}
      </View>
      <View style={styles.own}>
        <Text style={styles.note}>{t('scoreExpireCustomMonths')}</Text>
        <NumberInput
          style={[styles.input, { borderColor: getScoreControlBorderColor(theme) }]}
          accessibilityLabel={t('scoreExpireCustomMonths')}
          value={text}
          keyboardType="number-pad"
          maxLength={2}
          editable={!disabled}
          onFocus={beginTyping}
          onChangeText={(typed) => {
            beginTyping();
            setText(typed);
            setWrong(false);
          }}
          onBlur={finish}
        />
      </View>
      {isWrong ? (
        <Text style={styles.error} aria-live="polite">
          {t('scoreExpireInvalidMonths')}
        </Text>
      ) : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: { gap: 12 },
    presets: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    preset: {
      minWidth: 84,
      height: 36,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 10,
      borderRadius: 18,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    chosen: { borderColor: colors.qk_primaryColor },
    presetText: text.body,
    chosenText: { color: colors.qk_primaryColor },
    own: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
    note: text.note,
    input: {
      ...text.body,
      ...plainField,
      width: 72,
      height: 36,
      borderWidth: 1,
      borderRadius: 4,
      textAlign: 'center',
    },
    error: { ...text.caption, color: colors.qk_redColor, textAlign: 'right' },
  });
}
