/*
 * Draws a title and a description like SloganView, but from the keys spelled slogen, so changing
 * the texts or styles of one leaves the other alone.
 */
import { Text, View } from 'react-native';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from '../useTouchSticker';

/** Says what the tiles below it are. */
export function SlogenView() {
  const styles = useTouchStickerThemedStyle().details;
  const { slogen, slogenDesc } = useTouchStickerConstant().details;
  return (
    <View style={styles.slogen}>
      <Text style={styles.slogenTitle}>{slogen}</Text>
      <Text style={styles.slogenDesc}>{slogenDesc}</Text>
    </View>
  );
}
