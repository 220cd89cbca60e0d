import { Dimensions, useWindowDimensions } from 'react-native';
import type { FontType } from './FontType';
import { getGlobalModalWidth } from './modalSize';
import { AppColors } from './ThemeKit';

const DESIGN_WIDTH = 375;
const TABLET_WIDTH = 600;

// Worked out once, from the short side: turning the device changes nothing, so that style sheets
// can be kept, and a wide window isn't drawn three times as large.
const { width, height } = Dimensions.get('window');
const shortSide = Math.min(width, height) || DESIGN_WIDTH;
const isTablet = shortSide >= TABLET_WIDTH;

const tabletFactor = isTablet ? 1.15 : 1;
const phoneFactor = isTablet ? 1 : Math.min(Math.max(shortSide / DESIGN_WIDTH, 0.85), 1.12);

const fontSizes: Record<FontType, number> = {
  smallTitle: 12,
  subTitle: 14,
  inputTitle: 15,
  mediumTitle: 16,
  title: 16,
  primaryTitle: 18,
  bigTitle: 24,
  en_mediumTitle: 20,
  en_primaryTitle: 32,
};

function fontSize(size: number): number {
  return isTablet ? Math.round(size * 1.1) : size;
}

const font = (role: FontType) => fontSize(fontSizes[role]);

function scaled(size: number): number {
  return Math.round(size * tabletFactor * phoneFactor);
}

/** Turns the sizes of the design, made for a phone 375 points wide, into those of this device. */
export const ScreenScale = {
  marginScale: () => tabletFactor,
  heightScale: () => tabletFactor,
  widthScale: () => tabletFactor,
  scaleWidth: scaled,
  scaleHeight: scaled,
  wFactor: phoneFactor,
  hFactor: phoneFactor,

  font,
  /** A size of the design as it is on this device. */
  fontSize,
  fonts: {
    titleFontSize: font('title'),
    mediumFontSize: font('mediumTitle'),
    smallTitleFontSize: font('smallTitle'),
    bigTitleFontSize: font('bigTitle'),
    smallValueFontSize: font('subTitle'),
  },

  Screen: {
    get width() {
      return Dimensions.get('window').width;
    },
    get height() {
      return Dimensions.get('window').height;
    },
  },
  isLandscape(): boolean {
    const window = Dimensions.get('window');
    return window.width > window.height;
  },
  useGlobalModalWidth: () => getGlobalModalWidth(useWindowDimensions().width),

  colors: { keyContent: AppColors.keyContent, white: AppColors.white },
};
