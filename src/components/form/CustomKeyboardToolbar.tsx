import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { KeyboardStickyView } from 'react-native-keyboard-controller';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { KeyboardToolsBarStore } from './KeyboardToolsBarStore';

const HEIGHT = 44;

/**
 * The bar above the keyboard that repeats what is being edited. Editors draw it once, last. Without
 * a keyboard on the screen it waits below the edge, since it would cover the button that saves.
 */
export const CustomKeyboardToolbar = observer(function CustomKeyboardToolbar() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { text } = KeyboardToolsBarStore.shared();
  if (!text) return null;
  return (
    <KeyboardStickyView offset={{ closed: HEIGHT }} style={styles.holder} pointerEvents="none">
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
      height: HEIGHT,
      justifyContent: 'center',
      paddingHorizontal: 20,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: { ...roles.value, textAlign: 'center' },
  });
}
