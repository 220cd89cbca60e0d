/*
 * Draws a pressable tile with an icon and a title above either a row of figures or whatever the
 * caller passes as children. The number of items decides between the two, so children are ignored
 * as soon as there is one figure. The tile holds no state and leaves the press to its caller.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';

interface Props {
  title: string;
  icon: IconName;
  color: string;
  /**
   * The titles serve as React keys, so they must differ within one tile. A value of 0 is still
   * shown as a figure, because the entries are counted and their values aren't looked at; only a
   * missing or empty array gives way to the children.
   */
  items?: { title: string; value: string | number }[];
  /** Stands there instead of figures. */
  children?: ReactNode;
  onPress: () => void;
}

/** A way to one of the area's pages, with what it is about in numbers. */
export function MarketingItemView({ title, icon, color, items = [], children, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable style={styles.tile} accessibilityRole="button" onPress={onPress}>
      <View style={styles.head}>
        <IconFont
          name={icon}
          size={15}
          viewSize={24}
          radius={6}
          color="#fff"
          backgroundColor={color}
        />
        <FittingText style={styles.title}>{title}</FittingText>
      </View>
      {items.length ? (
        <View style={styles.figures}>
          {items.map((item) => (
            <View key={item.title} style={styles.figure}>
              <FittingText style={styles.value}>{item.value}</FittingText>
              <FittingText style={styles.note} numberOfLines={2}>
                {item.title}
              </FittingText>
            </View>
          ))}
        </View>
      ) : (
        <View style={styles.body}>{children}</View>
      )}
    </DebouncedTouchable>
  );
}

/**
 * The shared text styles are spread first so that what follows them wins, such as the title's
 * weight and the line height of a value. The body has a minimum height, so a tile whose children
 * are small or absent doesn't collapse beneath its head.
 */
function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    tile: {
      flex: 1,
      gap: 8,
      padding: 12,
      borderRadius: 12,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    title: { ...text.value, flex: 1, fontWeight: '500' },
    figures: { flexDirection: 'row', gap: 8 },
    figure: { flex: 1, gap: 2 },
    // An amount with its unit is no higher than the number beside it.
    value: { ...text.amount, lineHeight: ScreenScale.fontSize(22) },
    note: text.caption,
    body: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', minHeight: 38 },
  });
}
