import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  title: string;
  icon: IconFontProps;
  onPress: () => void;
}

export const FOOTER_BUTTON_WIDTH = 62;

/** One of the things that can be done with a saved bill, in the bar below it. */
export function FooterButton({ title, icon, onPress }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity style={styles.button} accessibilityRole="button" onPress={onPress}>
      <IconFont {...icon} color={colors.qk_secondaryInfoColor} />
      <Text style={styles.title} numberOfLines={1}>
        {title}
      </Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    button: {
      flexGrow: 1,
      minWidth: FOOTER_BUTTON_WIDTH,
      minHeight: 56,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 3,
      paddingHorizontal: 6,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primarySeparatorColor,
    },
    title: { ...texts(theme).note, color: colors.qk_secondaryInfoColor },
  });
}
