import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  text: string;
  /** Its place is kept: what lies below doesn't move under the finger. */
  isTaken?: boolean;
  onPress: () => void;
}

/** Another way to pay, with one tap. */
export function PayOffer({ text, isTaken = false, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable
      hitSlop={10}
      style={[styles.offer, isTaken && styles.taken]}
      disabled={isTaken}
      accessibilityRole="button"
      onPress={onPress}
    >
      <Text style={styles.text}>{text}</Text>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    offer: {
      marginTop: 6,
      paddingVertical: 6,
      paddingHorizontal: 14,
      borderWidth: 1,
      borderRadius: 18,
      borderColor: colors.qk_primaryColor,
    },
    taken: { opacity: 0 },
    text: { ...texts(theme).body, color: colors.qk_primaryColor },
  });
}
