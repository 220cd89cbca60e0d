import type { ReactNode } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';

interface Props {
  /** What lies beneath is out of reach, for a screen reader too. */
  isModal: boolean;
  children: ReactNode;
}

/** iOS draws native modal screens in front of the root view, so content above all needs a window. */
export function WindowOverlay({ isModal, children }: Props) {
  if (Platform.OS === 'ios') {
    return (
      <FullWindowOverlay unstable_accessibilityContainerViewIsModal={isModal}>
        {children}
      </FullWindowOverlay>
    );
  }
  return (
    <View style={StyleSheet.absoluteFill} pointerEvents="box-none">
      {children}
    </View>
  );
}
