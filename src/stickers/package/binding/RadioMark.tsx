/*
 * Draws a ring that changes its look and gets a dot inside when selected; it handles no presses
 * itself.
 */
import { View } from 'react-native';
import { useTouchStickerThemedStyle } from '../useTouchSticker';

export function RadioMark({ isSelected }: { isSelected: boolean }) {
  const styles = useTouchStickerThemedStyle().shopSelection;
  return (
    <View style={[styles.ring, isSelected && styles.selectedRing]}>
      {isSelected ? <View style={styles.dot} /> : null}
    </View>
  );
}
