import type { StyleProp, ViewStyle } from 'react-native';
import type { Gradient } from '../theme/ThemeKit';
import { IconFont } from './IconFont';
import type { IconName } from './IconFontSet';

interface Props {
  name: IconName;
  backgroundColor: string | Gradient;
  style?: StyleProp<ViewStyle>;
}

/** The small square icon before the title of a group. */
export function TodoTypeIcon(props: Props) {
  return <IconFont {...props} size={14} viewSize={20} radius={4} color="#FFFFFF" />;
}
