/*
 * Holds the two small pieces that the function forms share, a heading and a dividing line, both
 * styled by the edit part.
 */
import { Text, View } from 'react-native';
import { useTouchStickerThemedStyle } from '../useTouchSticker';

/** Names the rows that follow. */
export function SectionHeading({ title }: { title: string }) {
  const styles = useTouchStickerThemedStyle().edit;
  return <Text style={styles.heading}>{title}</Text>;
}

export function RowSeparator() {
  const styles = useTouchStickerThemedStyle().edit;
  return <View style={styles.separator} />;
}
