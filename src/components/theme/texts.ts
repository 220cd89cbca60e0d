import type { TextStyle } from 'react-native';
import { ScreenScale } from './ScreenScale';
import type { Theme } from './ThemeKit';

type Weight = TextStyle['fontWeight'];

/** Texts by what they say. Their sizes grow on tablets. */
export function texts({ colors }: Theme) {
  const large = (size: number, color: string, fontWeight?: Weight): TextStyle => ({
    fontSize: ScreenScale.fontSize(size),
    // Figures below each other line up.
    fontVariant: ['tabular-nums'],
    color,
    ...(fontWeight && { fontWeight }),
  });
  // Left to itself, a line of Chinese is higher than one of digits: the name of a field would stand lower than
  // what is in it. Thai needs all of this height.
  const text = (size: number, color: string, fontWeight?: Weight): TextStyle => ({
    ...large(size, color, fontWeight),
    lineHeight: Math.round(ScreenScale.fontSize(size) * 1.5),
  });
  return {
    /** The name of a page, in its header. */
    pageTitle: large(17, colors.qk_primaryInfoColor, '600'),
    /** Heads a sheet or a dialogue. */
    title: large(18, colors.qk_primaryInfoColor, '600'),
    /** Heads a group of rows or a card. */
    heading: text(16, colors.qk_primaryInfoColor, '600'),
    /** What a row is about: goods, a customer, a bill. */
    name: text(16, colors.qk_primaryInfoColor),
    /** Running text, and what a row says besides. */
    body: text(14, colors.qk_secondaryInfoColor),
    /** The name of a field. */
    label: text(15, colors.qk_secondaryInfoColor),
    /** What stands in a field. */
    value: text(15, colors.qk_primaryInfoColor),
    /** Explains or adds a detail: a date, a number, a hint. */
    note: text(13, colors.qk_tertiaryInfoColor),
    /** The smallest: tags, captions of icons. */
    caption: text(12, colors.qk_tertiaryInfoColor),
    /** A fact beside a name, which nobody presses. */
    tag: {
      ...text(12, colors.qk_secondaryInfoColor),
      paddingHorizontal: 6,
      paddingVertical: 2,
      borderRadius: 4,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryFillColor,
    } satisfies TextStyle,
    /** Money and quantities in rows. */
    amount: text(17, colors.qk_primaryInfoColor, '600'),
    /** The one number that a card or page is about. */
    figure: large(24, colors.qk_primaryInfoColor, '600'),
    /** A text that can be pressed. */
    link: text(15, colors.qk_primaryColor),
  };
}
