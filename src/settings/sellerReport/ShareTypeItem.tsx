import { Image, type ImageSourcePropType, StyleSheet, Text, TouchableOpacity } from 'react-native';
import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  title: string;
  iconConfig?: IconFontProps;
  icon?: ImageSourcePropType;
  onPress: () => void;
}

/** One way to hand something on, beside others of the same width. */
export function ShareTypeItem({ title, iconConfig, icon, onPress }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <TouchableOpacity role="button" style={styles.item} onPress={onPress}>
      {iconConfig ? (
        <IconFont size={26} color={theme.colors.qk_primaryColor} {...iconConfig} />
      ) : icon ? (
        <Image source={icon} style={styles.picture} />
      ) : null}
      <Text style={styles.title}>{title}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    item: { flex: 1, minHeight: 64, alignItems: 'center', justifyContent: 'center', gap: 6 },
    picture: { width: 26, height: 26 },
    title: texts(theme).caption,
  });
}
