import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useTheme } from '../../components/theme/ThemeKit';

const HEIGHT = 208;

interface Props {
  /** Stands at the lower edge of what it lies behind. */
  showBottom?: boolean;
}

/** Hills behind the entries of the diary. */
export function HomeFestivalBackground({ showBottom = false }: Props) {
  const { colors } = useTheme();
  return (
    <View pointerEvents="none" style={[styles.box, showBottom ? styles.atBottom : styles.atTop]}>
      <LinearGradient
        colors={[`${colors.qk_tertiaryInfoColor}29`, `${colors.qk_tertiaryInfoColor}00`]}
        style={StyleSheet.absoluteFill}
      />
      <Svg width="100%" height={HEIGHT} viewBox="0 0 750 208" preserveAspectRatio="none">
        <Path
          d="M0 150 C140 96 260 120 380 146 S620 190 750 128 V208 H0 Z"
          fill={colors.qk_tertiaryInfoColor}
          fillOpacity="0.07"
        />
        <Path
          d="M0 178 C160 140 300 196 460 176 S660 150 750 172 V208 H0 Z"
          fill={colors.qk_tertiaryInfoColor}
          fillOpacity="0.07"
        />
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { position: 'absolute', left: 0, width: '100%', height: HEIGHT },
  atBottom: { bottom: 0, justifyContent: 'flex-end' },
  atTop: { top: 0 },
});
