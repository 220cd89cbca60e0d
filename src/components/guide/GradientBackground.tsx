import { ImageBackground, type ImageBackgroundProps, StyleSheet } from 'react-native';
import { useTheme } from '../theme/ThemeKit';

/** A soft gradient that fills its parent, light or dark with the theme. */
export function GradientBackground(props: Partial<ImageBackgroundProps>) {
  const { isDark } = useTheme();
  const picture = isDark
    ? require('../../resource/img/gradient_bg_dark.png')
    : require('../../resource/img/gradient_bg.png');
  return (
    <ImageBackground
      source={picture}
      resizeMode="cover"
      style={styles.fill}
      imageStyle={styles.picture}
      {...props}
    />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // Browsers would leave it in its own size.
  picture: { width: '100%', height: '100%' },
});
