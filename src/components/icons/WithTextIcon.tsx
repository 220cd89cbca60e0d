import { LinearGradient } from 'expo-linear-gradient';
import {
  type ColorValue,
  Platform,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { FittingText } from '../../platform/FittingText';
import { ScreenScale } from '../theme/ScreenScale';
import { type Gradient, useTheme } from '../theme/ThemeKit';
import { IconFont } from './IconFont';
import type { IconName } from './IconFontSet';

interface Props {
  name: IconName;
  text?: string;
  viewSize?: number;
  size?: number;
  backgroundColor?: Gradient | ColorValue;
  style?: StyleProp<ViewStyle>;
}

/** Further out a disc is narrower than its word. */
const TEXT_SHARE = 0.8;

/** A round icon with a word inside. */
export function WithTextIcon(props: Props) {
  const { name, text, viewSize = 56, size = viewSize / 2, style } = props;
  const { gradientColor } = useTheme().colors;
  const { backgroundColor = gradientColor } = props;
  // Android draws a dent where the corner radius is exactly half the side.
  const borderRadius = viewSize / 2 - (Platform.OS === 'android' ? 0.5 : 0);
  const disc = [styles.disc, { borderRadius }];
  const content = (
    <>
      <IconFont name={name} size={size} color="#FFF" />
      {text ? (
        <View style={{ maxWidth: viewSize * TEXT_SHARE }}>
          <FittingText style={styles.text}>{text}</FittingText>
        </View>
      ) : null}
    </>
  );
  return (
    <View style={[styles.shadow, { width: viewSize, height: viewSize, borderRadius }, style]}>
      {isGradient(backgroundColor) ? (
        <LinearGradient {...backgroundColor} style={disc}>
          {content}
        </LinearGradient>
      ) : (
        <View style={[disc, { backgroundColor }]}>{content}</View>
      )}
    </View>
  );
}

function isGradient(fill: Gradient | ColorValue): fill is Gradient {
  return typeof fill === 'object' && 'colors' in fill;
}

const styles = StyleSheet.create({
  shadow: { boxShadow: '1px 2px 3px #0000004d' },
  disc: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  text: { marginTop: 3, fontSize: ScreenScale.fontSize(12), color: '#FFF' },
});
