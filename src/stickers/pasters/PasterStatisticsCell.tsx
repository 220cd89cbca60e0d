/*
 * Draws one figure as a tile: what was counted, the total, and yesterday's share. It is memoised,
 * so the figure has to be a new object for changed numbers to show.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { StickerFigure } from '../Sticker';

interface Props {
  item: StickerFigure;
  width: number;
}

/** How often something was used, and how often of it yesterday. */
export const PasterStatisticsCell = memo(function PasterStatisticsCell({ item, width }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The "open" figure gets a fixed text in place of its title. A missing count for yesterday shows
  // as +0, while a count of 3 shows as +3.
  return (
    <View style={[styles.tile, { width }]}>
      <Text style={styles.title} numberOfLines={1}>
        {item.type === 'open' ? t('stickerOpenings') : item.title}
      </Text>
      <Text style={styles.total} numberOfLines={1}>
        {item.totalCnt}
      </Text>
      <Text style={styles.yesterday} numberOfLines={2}>
        {`${t('yesterday')} +${item.yesterdayCnt ?? 0}`}
      </Text>
    </View>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  // Only the height follows the content; the width comes from the caller.
  return StyleSheet.create({
    tile: {
      alignItems: 'center',
      gap: 6,
      paddingVertical: 14,
      paddingHorizontal: 6,
      borderRadius: 14,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    title: text.note,
    total: text.figure,
    yesterday: { ...text.caption, textAlign: 'center' },
  });
}
