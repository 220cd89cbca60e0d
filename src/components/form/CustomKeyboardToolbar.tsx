import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { KeyboardStickyView } from 'react-native-keyboard-controller';
import { keyboard } from '../../platform/keyboard';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { KeyboardToolsBarStore } from './KeyboardToolsBarStore';

/** The bar above the keyboard that repeats what is being edited. Editors draw it once, last. */
export const CustomKeyboardToolbar = observer(function CustomKeyboardToolbar() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { text } = KeyboardToolsBarStore.shared();
  if (!text || !keyboard.isOnScreen()) return null;
  return (
    <KeyboardStickyView style={styles.holder} pointerEvents="none">
      <View style={styles.bar}>
        <Text style={styles.text} numberOfLines={1}>
          {text}
        </Text>
      </View>
    </KeyboardStickyView>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const roles = texts(theme);
  return StyleSheet.create({
    holder: { position: 'absolute', left: 0, right: 0, bottom: 0 },
    bar: {
      height: 44,
      justifyContent: 'center',
      paddingHorizontal: 20,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: { ...roles.value, textAlign: 'center' },
  });
}
