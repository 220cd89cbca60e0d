import {
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  type ViewStyle,
} from 'react-native';
import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  title: string;
  iconConfig?: IconFontProps;
  /** A picture in place of the glyph. */
  icon?: ImageSourcePropType;
  iconStyle?: StyleProp<ImageStyle>;
  titleStyle?: StyleProp<TextStyle>;
  style?: StyleProp<ViewStyle>;
  onPress?: () => void;
}

/** An icon above its name. */
export function ImageTextButton(props: Props) {
  const { title, iconConfig, icon, iconStyle, titleStyle, style, onPress } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={[styles.button, style]}
      accessibilityRole="button"
      disabled={!onPress}
      onPress={onPress}
    >
      {iconConfig ? (
        <IconFont {...iconConfig} />
      ) : (
        icon && <Image source={icon} style={iconStyle} />
      )}
      <Text style={[styles.title, titleStyle]}>{title}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    button: { alignItems: 'center', justifyContent: 'center' },
    title: { ...texts(theme).note, color: theme.colors.qk_secondaryInfoColor },
  });
}
