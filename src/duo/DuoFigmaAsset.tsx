import type { StyleProp, ViewStyle } from 'react-native';

interface Props {
  name: string;
  width?: number;
  height?: number;
  style?: StyleProp<ViewStyle>;
}

/** A picture that only the layout with panes uses. */
export function DuoFigmaAsset(_props: Props) {
  return null;
}
