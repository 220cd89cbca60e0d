import { useEffect, useState } from 'react';
import { Animated, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { unlessRefused } from '../../../components/form/endEditing';
import { keepFocus } from '../../../components/form/keepFocus';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { stores } from '../../../core/stores';
import { shortFigure } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { animatesNatively } from '../../../platform/animatesNatively';
import { FittingText } from '../../../platform/FittingText';

export const KEYBOARD_SIZE = { width: 390, height: 330 };

const KEYS = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '0', '.', '-'];
const SHAKE = [1, -1, 1, 0];
const SHAKE_MS = 50;
const SHAKE_WIDTH = 8;

interface Props {
  title: string;
  /** Names what the largest key does where it does more than end a number. */
  confirmText?: string;
  /** Why the last key wasn't taken. */
  error?: string;
  /** Counts the refused keys: with each one the keyboard shakes. */
  refusals: number;
  /** Keys that mean nothing here. */
  disabledKeys?: string[];
  onKey: (key: string) => void;
  onDelete: () => void;
  onClear: () => void;
  onConfirm: () => void;
}

/** Number keys on the page, so that a thumb finds them where they always are. */
export function NumberKeyboard(props: Props) {
  const { title, error, refusals, disabledKeys = [], onKey, onDelete, onClear, onConfirm } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { priceScale } = stores.commonStore;
  const [shake] = useState(() => new Animated.Value(0));

  useEffect(() => {
    if (!refusals) return;
    const move = (toValue: number) =>
      Animated.timing(shake, { toValue, duration: SHAKE_MS, useNativeDriver: animatesNatively });
    Animated.sequence(SHAKE.map(move)).start();
  }, [refusals, shake]);

  return (
    <Animated.View
      {...keepFocus}
      style={[styles.frame, { transform: [{ translateX: Animated.multiply(shake, SHAKE_WIDTH) }] }]}
    >
      <View style={styles.header}>
        <Text style={styles.title} numberOfLines={1}>
          {title}
        </Text>
        {error ? (
          <Text style={styles.error} role="alert">
            {error}
          </Text>
        ) : null}
      </View>
      <View style={styles.area}>
        <View style={styles.keys}>
          {KEYS.map((key) => {
            const isDisabled = disabledKeys.includes(key) || (key === '.' && !priceScale);
            return (
              <TouchableOpacity
                key={key}
                style={styles.key}
                accessibilityRole="button"
                disabled={isDisabled}
                onPress={() => onKey(key)}
              >
                <Text style={[styles.keyText, isDisabled && styles.disabled]}>
                  {shortFigure(key)}
                </Text>
              </TouchableOpacity>
            );
          })}
        </View>
        <View style={styles.side}>
          <TouchableOpacity style={styles.sideKey} accessibilityRole="button" onPress={onDelete}>
            <FittingText style={styles.sideText}>{t('delete')}</FittingText>
          </TouchableOpacity>
          <TouchableOpacity style={styles.sideKey} accessibilityRole="button" onPress={onClear}>
            <FittingText style={styles.sideText}>{t('clear')}</FittingText>
          </TouchableOpacity>
          <TouchableOpacity
            style={styles.confirm}
            accessibilityRole="button"
            onPress={() => unlessRefused(onConfirm)}
          >
            <FittingText style={styles.confirmText}>
              {props.confirmText ?? t('confirm')}
            </FittingText>
          </TouchableOpacity>
        </View>
      </View>
    </Animated.View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const line = StyleSheet.hairlineWidth;
  const cell = { alignItems: 'center', justifyContent: 'center' } as const;
  return StyleSheet.create({
    frame: {
      ...KEYBOARD_SIZE,
      maxWidth: '100%',
      borderRadius: 8,
      borderWidth: line,
      borderColor: colors.qk_primaryBorderColor,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    header: {
      ...cell,
      flex: 1,
      borderBottomWidth: line,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
    title: text.body,
    error: { ...text.caption, color: colors.qk_redColor },
    area: { height: 280, flexDirection: 'row' },
    keys: { flex: 1, flexDirection: 'row', flexWrap: 'wrap' },
    key: { ...cell, width: `${100 / 3}%`, height: 70 },
    keyText: { fontSize: 24, fontWeight: '500', color: colors.qk_primaryInfoColor },
    disabled: { opacity: 0.25 },
    side: {
      width: 98,
      borderLeftWidth: line,
      borderLeftColor: colors.qk_primaryBorderColor,
    },
    sideKey: { ...cell, flex: 1 },
    sideText: { fontSize: 18, color: colors.qk_primaryInfoColor },
    confirm: { ...cell, height: 140, backgroundColor: colors.qk_primaryFillColor },
    confirmText: { fontSize: 20, fontWeight: '500', color: colors.qk_primaryInfoColor },
  });
}
