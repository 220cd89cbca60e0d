/*
 * Draws the content of a sheet that lists what was chosen: a header with the number chosen and its
 * buttons, and under it whatever the caller passes as children. It keeps no state of its own.
 * Clearing is left to the caller through `onClear`, while closing goes to the popup found in
 * `PopupContext`, so it has to be drawn inside a popup that provides one.
 */
import { type ReactNode, useContext } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '../../core/texts/i18n';
import { counted } from '../../core/texts/punctuation';
import { DebouncedTouchable } from '../form/DebouncedTouchable';
import { PopupContext } from '../popup/ModalContainer';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  num: number;
  /**
   * Without it the clear button is left out, and the title moves to the left edge of the header.
   */
  onClear?: () => void;
  /** The list of what was chosen. */
  children: ReactNode;
}

/** What was chosen from a list, whichever page or search it was found by; `SlideModal` shows it. */
export function ChosenSheet({ num, onClear, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  // The bottom inset is padding within the height, not added to it: in a window 800 high the sheet
  // takes 560, inset included.
  return (
    <View style={[styles.sheet, { height: height * 0.7, paddingBottom: bottom }]}>
      <View style={styles.header}>
        {onClear ? (
          <DebouncedTouchable accessibilityRole="button" onPress={onClear}>
            <Text style={styles.button}>{t('clear')}</Text>
          </DebouncedTouchable>
        ) : null}
        <Text style={styles.title}>{t('alreadySel') + counted(num)}</Text>
        <DebouncedTouchable accessibilityRole="button" onPress={() => popup.close()}>
          <Text style={styles.button}>{t('close')}</Text>
        </DebouncedTouchable>
      </View>
      {children}
    </View>
  );
}

/**
 * The buttons' line height equals the header's height of 44, so their touch area fills it from top
 * to bottom; change both together.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    header: {
      height: 44,
      paddingHorizontal: 16,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.name,
    button: { ...text.link, lineHeight: 44 },
  });
}
