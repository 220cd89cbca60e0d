import { type StyleProp, StyleSheet, TouchableOpacity, type ViewStyle } from 'react-native';
import { IconFont } from '../icons/IconFont';
import { ReportingImage, type ReportingImageProps } from './ReportingImage';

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
      <IconFont
        name={isSel ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
        size={23}
        color={isSel ? '#FF584D' : '#C8C8C8'}
        style={styles.mark}
      />
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  picture: { width: '100%', height: '100%' },
  mark: { position: 'absolute', top: 5, right: 5 },
});
