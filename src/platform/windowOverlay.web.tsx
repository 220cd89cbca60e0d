import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

export function WindowOverlay({ children }: { isModal: boolean; children: ReactNode }) {
  return (
    <View style={[StyleSheet.absoluteFill, styles.inFront]} pointerEvents="box-none">
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  inFront: { zIndex: 1000 },
});
