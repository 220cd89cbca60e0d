import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '../theme/ThemeKit';
import { initialsOf } from './initialsOf';

/** Far enough from each other to be told apart at a glance. */
const HUES = [210, 160, 40, 280, 340, 95];

interface Props {
  name: string;
  /** Of the picture that it stands for. */
  width?: number;
}

/** The first letters of a name on a quiet colour, by which goods without a picture are told apart. */
export function Initials({ name, width = 60 }: Props) {
  const { isDark } = useTheme();
  const sum = [...name].reduce((total, letter) => total + (letter.codePointAt(0) ?? 0), 0);
  const hue = HUES[sum % HUES.length];
  const backgroundColor = `hsl(${hue}, 30%, ${isDark ? 22 : 92}%)`;
  const color = `hsl(${hue}, 30%, ${isDark ? 78 : 34}%)`;
  return (
    <View aria-hidden style={[styles.tile, { backgroundColor }]}>
      <Text numberOfLines={1} style={{ fontSize: Math.round(width / 3), fontWeight: '600', color }}>
        {initialsOf(name)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  tile: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
