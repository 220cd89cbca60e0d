/*
 * Turns a theme and a page width into one style sheet. The banner's height follows from the width,
 * and the card's top margin from that height, so both move together when the width changes.
 * Colours and text styles come from the theme.
 */
import { StyleSheet } from 'react-native';
import { ScreenScale } from '../theme/ScreenScale';
import type { Theme } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

/** The layout of pages that introduce a feature: a banner, a card over its lower half, steps and share buttons. */
export function getIntroStyles(theme: Theme, { width = 0 }: { width?: number }) {
  const { colors } = theme;
  const text = texts(theme);
  // Keeps the banner at 160 to 539: a width of 375 gives a height of about 111, and the card then
  // begins at about 56. With the default width of 0 the banner has no size and the card starts at
  // the top.
  const bannerHeight = (width * 160) / 539;
  return StyleSheet.create({
    banner: { position: 'absolute', top: 0, left: 0, width, height: bannerHeight },
    card: {
      marginTop: bannerHeight / 2,
      marginHorizontal: 20,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    content: { padding: 20 },
    contentBlock: { borderRadius: 8, alignItems: 'center' },
    qrCode: { width: 120, height: 120 },
    step: { ...text.body, color: colors.qk_primaryInfoColor },
    stepPictures: { flexDirection: 'row' },
    itemTitle: {
      ...text.note,
      fontWeight: 'bold',
      lineHeight: 22,
      color: colors.qk_primaryInfoColor,
    },
    itemSubTitle: { fontSize: ScreenScale.fontSize(11), color: colors.qk_tertiaryInfoColor },
    footer: {
      flexDirection: 'row',
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    shareButton: { alignItems: 'center' },
    shareTitle: { ...text.note, marginTop: 5, color: colors.qk_secondaryInfoColor },
  });
}
