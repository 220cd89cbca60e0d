import type { ReactNode, Ref } from 'react';
import type { StyleProp, View, ViewStyle } from 'react-native';

export interface TapAreaProps {
  /** Something inside was pressed. Whatever it does, it does as well. */
  onTap: () => void;
  style?: StyleProp<ViewStyle>;
  ref?: Ref<View>;
  children: ReactNode;
}
