/*
 * Draws the send button, with a gradient that turns pale while it is disabled. It decides nothing
 * itself: the caller says when it is disabled and what a press does.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text } from 'react-native';
import { keepFocus } from '../../components/form/keepFocus';
import { Touchable } from '../../components/form/Touchable';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { t } from '../../core/texts/i18n';
import { BLUE, DIAGONAL, PALE_BLUE } from './chatColors';

interface Props {
  disabled: boolean;
  onPress: () => void;
}

export function SendButton({ disabled, onPress }: Props) {
  // The gradient fills the button from behind, so it has to come before the text. The button's
  // hidden overflow cuts it to the round corners.
  return (
    <Touchable
      role="button"
      style={styles.button}
      disabled={disabled}
      onPress={onPress}
      {...keepFocus}
    >
      <LinearGradient
        colors={disabled ? PALE_BLUE : BLUE}
        {...DIAGONAL}
        style={StyleSheet.absoluteFill}
      />
      <Text style={styles.text}>{t('sendTo')}</Text>
    </Touchable>
  );
}

/**
 * Made once when the module loads, since nothing here depends on the theme.
 */
const styles = StyleSheet.create({
  button: {
    width: 80,
    height: '100%',
    overflow: 'hidden',
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
  },
  text: { fontSize: ScreenScale.fontSize(15), fontWeight: '700', color: '#ffffff' },
});
