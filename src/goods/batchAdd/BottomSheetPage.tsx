/*
 * Lays a page out as a dimmed area with a sheet at the bottom, which takes its title, its
 * scrolling content and perhaps its own button from the screen that uses it. The area above, the
 * cross and the default button share one way of closing, which ends the editing first and then
 * goes back.
 */
import type { ReactNode } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormFooter } from '../../components/form/FormFooter';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface Props {
  title: string;
  navigation: ScreenProps['navigation'];
  /** Without it the sheet keeps all at once, and its button only closes it. */
  button?: ReactNode;
  children: ReactNode;
}

/** A page that lies over the lower part of the one it came from; a tap beside it closes it. */
export function BottomSheetPage({ title, navigation, button, children }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();

  // Editing ends while the page is still there, so that a field in use can finish before its
  // screen is gone.
  function close() {
    endEditing();
    // A second tap during the way back finds the page no longer focused, so it doesn't also close
    // the page beneath.
    if (navigation.isFocused()) navigation.goBack();
  }

  // The sheet grows with its content up to 70 % of the window, 560 of 800, and beyond that the
  // content scrolls; the area above fills what is left. The lower padding adds 12 to the safe
  // area, so an inset of 34 gives 46. A null button counts as none and brings the default one.
  return (
    <View style={styles.page}>
      <Pressable style={styles.rest} accessible={false} onPress={close} />
      <View style={[styles.sheet, { maxHeight: height * 0.7, paddingBottom: bottom + 12 }]}>
        <View style={styles.head}>
          <Text style={styles.title}>{title}</Text>
          <Touchable
            style={styles.close}
            hitSlop={10}
            accessibilityRole="button"
            accessibilityLabel={t('close')}
            onPress={close}
          >
            <IconFont name="ic_close" size={16} color={colors.qk_secondaryInfoColor} />
          </Touchable>
        </View>
        <ScrollView keyboardShouldPersistTaps="handled">{children}</ScrollView>
        {button ?? <FormFooter text={t('done')} onClick={close} />}
      </View>
      <CustomKeyboardToolbar />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: '#00000066' },
    rest: { flex: 1 },
    sheet: {
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { height: 48, justifyContent: 'center' },
    title: { ...texts(theme).heading, textAlign: 'center' },
    close: { position: 'absolute', right: 16 },
  });
}
