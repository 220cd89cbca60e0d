/*
 * Draws a function as a pressable tile with icon, title and a second text. isSetUp picks that
 * text: the function's own subtitle, or a notice that it isn't set up yet.
 */
import { Text } from 'react-native';
import type { OwnFunction } from '../../Sticker';
import { isSetUp } from '../../stickerFunctions';
import { FunctionIcon } from '../FunctionIcon';
import { ThrottleButton } from '../ThrottleButton';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from '../useTouchSticker';

interface Props {
  func: OwnFunction;
  /**
   * Comes after the shared style in the array and so wins over a width given there.
   */
  width: number;
  /**
   * Without it a press does nothing.
   */
  toEdit?: (func: OwnFunction) => void;
}

/** The square tile of a function. */
export function FuncItemCell({ func, width, toEdit }: Props) {
  const styles = useTouchStickerThemedStyle().details;
  const { notSetUp } = useTouchStickerConstant().details;
  return (
    <ThrottleButton style={[styles.itemContainer, { width }]} onPress={() => toEdit?.(func)}>
      <FunctionIcon type={func.type} size={48} />
      <Text style={styles.title} numberOfLines={1}>
        {func.title}
      </Text>
      <Text style={styles.subTitle} numberOfLines={2}>
        {isSetUp(func) ? func.subTitle : notSetUp}
      </Text>
    </ThrottleButton>
  );
}
