/*
 * Draws a pressable line with an arrow after its text. The styles come from the details part, but
 * the wording from the sort part, and onPress decides where it leads.
 */
import { Text } from 'react-native';
import { ThrottleButton } from '../ThrottleButton';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from '../useTouchSticker';

/** Leads to the choice and the order of the functions. */
export function EditButton({ onPress }: { onPress: () => void }) {
  const styles = useTouchStickerThemedStyle().details;
  const { functionAddOrSortTips } = useTouchStickerConstant().sort;
  return (
    <ThrottleButton style={styles.editButton} onPress={onPress}>
      <Text style={styles.editText}>{functionAddOrSortTips}</Text>
      <Text style={styles.editArrow}>›</Text>
    </ThrottleButton>
  );
}
