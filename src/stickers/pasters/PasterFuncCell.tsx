/*
 * Draws a function as a tile with icon, title and a line on its state, and reports a press with
 * the item itself. It is memoised, so it draws again for a new item, width or callback, or a new
 * theme. An item changed in place would go unnoticed.
 */
import { memo } from 'react';
import { StyleSheet, Text } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { FunctionIcon } from '../package/FunctionIcon';
import type { OwnFunction } from '../Sticker';
import { isSetUp } from '../stickerFunctions';

interface Props {
  item: OwnFunction;
  width: number;
  /**
   * Gets the item, so one callback can serve all the tiles.
   */
  onPress: (item: OwnFunction) => void;
}

/** One thing that a sticker offers. */
export const PasterFuncCell = memo(function PasterFuncCell({ item, width, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // A function not set up shows that notice even if it has a subtitle.
  return (
    <DebouncedTouchable
      style={[styles.tile, { width }]}
      accessibilityRole="button"
      onPress={() => onPress(item)}
    >
      <FunctionIcon type={item.type} size={48} />
      <Text style={styles.title} numberOfLines={1}>
        {item.title}
      </Text>
      <Text style={styles.subTitle} numberOfLines={2}>
        {isSetUp(item) ? item.subTitle : t('stickerNotSetUp')}
      </Text>
    </DebouncedTouchable>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  // The fixed height keeps tiles level whatever their text: 152 less 18, 48, 12 and 8 leaves 66
  // for the words.
  return StyleSheet.create({
    tile: {
      height: 152,
      alignItems: 'center',
      paddingTop: 18,
      paddingHorizontal: 10,
      borderRadius: 14,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.name, fontWeight: '500', marginTop: 12 },
    subTitle: { ...text.note, marginTop: 8, textAlign: 'center' },
  });
}
