/*
 * Draws one sticker as a radio row: its name and shop in the first line, the joined titles of its
 * functions and the radio mark in the second. The selection is kept by the parent.
 */
import { Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { listed } from '../../../core/texts/punctuation';
import type { Sticker } from '../../Sticker';
import { useTouchStickerThemedStyle } from '../useTouchSticker';
import { RadioMark } from './RadioMark';

interface Props {
  item: Sticker;
  /**
   * Left out, it counts as false, so aria-checked has a value in either case.
   */
  isSelected?: boolean;
  /**
   * Gets the sticker back, so one handler can serve a whole list.
   */
  onPress: (item: Sticker) => void;
}

/** A sticker with what it offers. */
export function TouchStickerCell({ item, isSelected = false, onPress }: Props) {
  const styles = useTouchStickerThemedStyle().touchStickerSelection;
  return (
    <Touchable
      style={styles.itemContainer}
      accessibilityRole="radio"
      aria-checked={isSelected}
      onPress={() => onPress(item)}
    >
      <View style={styles.line}>
        <Text style={styles.name} numberOfLines={1}>
          {item.name}
        </Text>
        <Text style={styles.shopName} numberOfLines={1}>
          {item.shopName}
        </Text>
      </View>
      <View style={styles.line}>
        <Text style={styles.funcs} numberOfLines={1}>
          {listed(item.funcs.map(({ title }) => title))}
        </Text>
        <RadioMark isSelected={isSelected} />
      </View>
    </Touchable>
  );
}
