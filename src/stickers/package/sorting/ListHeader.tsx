/*
 * Draws the heading above the sticker's own functions; ListFooter uses the same styles for the
 * heading of the addable ones.
 */
import { Text, View } from 'react-native';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from '../useTouchSticker';

/** Heads the functions that the sticker has. */
export function ListHeader() {
  const styles = useTouchStickerThemedStyle().sort;
  const { hasAddTitle } = useTouchStickerConstant().sort;
  return (
    <View style={styles.heading}>
      <Text style={styles.headingText}>{hasAddTitle}</Text>
    </View>
  );
}
