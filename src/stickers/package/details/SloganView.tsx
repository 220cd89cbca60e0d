/*
 * Draws a title and a description, both read from the details part of the constants; it takes no
 * props and keeps no state.
 */
import { Text, View } from 'react-native';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from '../useTouchSticker';

/** Says what the tiles below it are. */
export function SloganView() {
  const styles = useTouchStickerThemedStyle().details;
  const { slogan, sloganDesc } = useTouchStickerConstant().details;
  return (
    <View style={styles.slogan}>
      <Text style={styles.sloganTitle}>{slogan}</Text>
      <Text style={styles.sloganDesc}>{sloganDesc}</Text>
    </View>
  );
}
