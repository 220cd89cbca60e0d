import {
  Image,
  type ImageSourcePropType,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { FittingText } from '../../platform/FittingText';
import { DebouncedTouchable } from '../form/DebouncedTouchable';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { IconFont, type IconFontProps } from './IconFont';

interface Props {
  icon?: ImageSourcePropType;
  iconConfig?: IconFontProps;
  title?: string;
  /** A picture over the upper right corner, on which `num` stands. */
  subIcon?: ImageSourcePropType;
  num?: number | string;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

/** An action as a tile: a picture with its name. */
export function ActionItem(props: Props) {
  const { icon, iconConfig, title = '', subIcon, num = '', onPress, style } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable accessibilityRole="button" style={[styles.tile, style]} onPress={onPress}>
      {iconConfig ? <IconFont {...iconConfig} /> : null}
      {icon ? <Image source={icon} style={styles.icon} /> : null}
      <FittingText style={styles.title} numberOfLines={2}>
        {title}
      </FittingText>
      {subIcon ? (
        <View style={styles.corner}>
          <Image source={subIcon} style={styles.cornerPicture} />
          {num === 0 ? null : <Text style={styles.count}>{num}</Text>}
        </View>
      ) : null}
    </DebouncedTouchable>
  );
}

const cornerSize = { width: 29, height: 13 };

function getStyles(theme: Theme) {
  return StyleSheet.create({
    tile: { alignItems: 'center' },
    icon: { width: 48, height: 48 },
    title: { ...texts(theme).caption, marginTop: 10, textAlign: 'center' },
    corner: {
      ...cornerSize,
      position: 'absolute',
      top: 0,
      right: 0,
      alignItems: 'center',
      justifyContent: 'center',
    },
    cornerPicture: { ...cornerSize, position: 'absolute' },
    count: { fontSize: ScreenScale.fontSize(9), color: '#FFFFFF' },
  });
}
