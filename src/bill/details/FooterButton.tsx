import { StyleSheet, TouchableOpacity } from 'react-native';
import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';

interface Props {
  title: string;
  icon: IconFontProps;
  onPress: () => void;
}

/** One of the things that can be done with a saved bill, in the bar below it. */
export function FooterButton({ title, icon, onPress }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity style={styles.button} accessibilityRole="button" onPress={onPress}>
      <IconFont {...icon} color={colors.qk_secondaryInfoColor} />
      <FittingText style={styles.title} numberOfLines={2}>
        {title}
      </FittingText>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    // From the top: some titles take two lines, and the icons stay in one.
    button: {
      flexGrow: 1,
      minHeight: 56,
      alignItems: 'center',
      gap: 3,
      paddingTop: 8,
      paddingBottom: 5,
      paddingHorizontal: 4,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primarySeparatorColor,
    },
    title: { ...texts(theme).caption, textAlign: 'center', color: colors.qk_secondaryInfoColor },
  });
}
