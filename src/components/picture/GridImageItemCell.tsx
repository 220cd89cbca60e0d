/*
 * Shows one picture with a tick in its corner and reports a tap by index. The selection lives with
 * the parent, so the tick changes once isSel does.
 */
import { type StyleProp, StyleSheet, TouchableOpacity, type ViewStyle } from 'react-native';
import { Tick } from '../icons/Tick';
import { ReportingImage, type ReportingImageProps } from './ReportingImage';

/**
 * The picture's own style is left out: style sizes the touchable square, and the picture fills it.
 */
interface Props extends Omit<ReportingImageProps, 'style'> {
  index: number;
  isSel?: boolean;
  onToggle: (index: number) => void;
  style?: StyleProp<ViewStyle>;
}

/** One square of the image browser's grid. */
export function GridImageItemCell({ index, isSel, onToggle, style, ...picture }: Props) {
  return (
    <TouchableOpacity
      style={style}
      accessibilityRole="checkbox"
      aria-checked={isSel}
      onPress={() => onToggle(index)}
    >
      <ReportingImage {...picture} style={styles.picture} />
      <Tick isOn={isSel} size={23} style={styles.mark} />
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  picture: { width: '100%', height: '100%' },
  mark: { position: 'absolute', top: 5, right: 5 },
});
