/*
 * Draws one shop as a radio row, handing its name and the search word to HighlightText. It keeps
 * no state: the parent decides what is selected and what a press does.
 */
import { HighlightText } from '../../../components/form/HighlightText';
import { Touchable } from '../../../components/form/Touchable';
import type { StickerShop } from '../../Sticker';
import { useTouchStickerThemedStyle } from '../useTouchSticker';
import { RadioMark } from './RadioMark';

interface Props {
  item: StickerShop;
  /**
   * The ends of the list get styles of their own; a lone row is both first and last.
   */
  isFirst: boolean;
  isLast: boolean;
  isSelected: boolean;
  /** What was searched for. */
  keyword?: string;
  onPress: () => void;
}

export function ShopItemCell(props: Props) {
  const { item, isFirst, isLast, isSelected, keyword, onPress } = props;
  const styles = useTouchStickerThemedStyle().shopSelection;
  return (
    <Touchable
      style={[styles.itemContainer, isFirst && styles.first, isLast && styles.last]}
      accessibilityRole="radio"
      aria-checked={isSelected}
      onPress={onPress}
    >
      <HighlightText style={styles.name} numberOfLines={1} text={item.name} keyword={keyword} />
      <RadioMark isSelected={isSelected} />
    </Touchable>
  );
}
