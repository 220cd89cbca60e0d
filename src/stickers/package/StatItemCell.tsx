/*
 * Draws one figure as a tile with its title, its total and yesterday's count. `memo` skips the
 * drawing while `item` and `width` are the same, so a changed figure has to come as a new object.
 */
import { memo } from 'react';
import { Text, View } from 'react-native';
import type { StickerFigure } from '../Sticker';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

interface Props {
  item: StickerFigure;
  width: number;
}

/** How often something was used, and how often yesterday. */
export const StatItemCell = memo(function StatItemCell({ item, width }: Props) {
  const styles = useTouchStickerThemedStyle().stat;
  const { thanYesterday, openings } = useTouchStickerConstant().stat;
  // A missing or unreadable count becomes 0, and '12' becomes 12.
  const yesterday = Number(item.yesterdayCnt) || 0;
  // A count of 3 reads +3 in the positive style; 0 has no sign and the other style.
  return (
    <View style={[styles.itemContainer, { width }]}>
      <Text style={styles.title} numberOfLines={1}>
        {item.type === 'open' ? openings : item.title}
      </Text>
      <Text style={styles.total} numberOfLines={1}>
        {item.totalCnt}
      </Text>
      <View style={styles.comparison}>
        <Text style={styles.comparisonText} numberOfLines={2}>
          {thanYesterday}
        </Text>
        <Text style={yesterday > 0 ? styles.positive : styles.other} numberOfLines={1}>
          {yesterday > 0 ? `+${yesterday}` : yesterday}
        </Text>
      </View>
    </View>
  );
});
