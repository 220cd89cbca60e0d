import type { ViewStyle } from 'react-native';

export interface Gradient {
  colors: [string, string];
  start: { x: number; y: number };
  end: { x: number; y: number };
}

// Screens append two digits of opacity to these and mix them: always "#" and six digits.
const light = {
  qk_primaryInfoColor: '#1f2328',
  qk_secondaryInfoColor: '#4a5059',
  qk_tertiaryInfoColor: '#686e77',
  qk_quaternaryInfoColor: '#686e74',
  qk_bigTitleInfoColor: '#14171a',
  qk_depthBgInfoColor: '#ffffff',

  qk_primaryBackgroundColor: '#f4f5f7',
  qk_secondaryBackgroundColor: '#ffffff',
  qk_tertiaryBackgroundColor: '#f4f5f7',
  qk_quaternaryBackgroundColor: '#f1f2f4',
  qk_popupPrimaryBackgroundColor: '#ffffff',
  qk_actionSheetBottomBg: '#f4f5f7',
  qk_secondaryGroupBackgroundColor: '#ffffff',
  qk_blueBackgroundColor: '#eaf3fe',
  qk_noticeBackgroundColor: '#fff3e5',
  qk_secondaryNoticeBackgroundColor: '#fff6ec',
  qk_tertiaryNoticeBackgroundColor: '#fdf1ee',

  qk_primaryBorderColor: '#e3e5e9',
  qk_secondaryBorderColor: '#eceef1',
  qk_secondaryButtonBorderColor: '#cfd3d9',
  qk_popBorderColor: '#e3e5e9',
  qk_primarySeparatorColor: '#eceef1',
  qk_tertiarySeparatorColor: '#f1f2f4',

  qk_primaryFillColor: '#eef0f3',
  qk_secondaryFillColor: '#f4f5f7',
  qk_quaternaryFillColor: '#f8f9fa',

  qk_primaryColor: '#cb361f',
  /** Holds white text. */
  qk_primaryButtonColor: '#cb361f',
  qk_redColor: '#d3232f',
  qk_orangeColor: '#b15200',
  qk_yellowColor: '#f2a60d',
  qk_greenColor: '#157d4d',
  qk_blueColor: '#236bcf',
  qk_blue1Color: '#376eb5',
  // Buttons of pop-ups take the accent too: one colour means "press here" everywhere.
  qk_popBlue: '#cb361f',
  qk_greenTagColor: '#157d4d',
  qk_yellowTagColor: '#986200',
  qk_redTagColor: '#d3232f',
  qk_blueTagColor: '#236bcf',
  qk_grayTagColor: '#6a6d74',
  qk_orangeTagColor: '#b05000',
};

type ThemeColorName = keyof typeof light;

const dark: Record<ThemeColorName, string> = {
  qk_primaryInfoColor: '#f1f2f4',
  qk_secondaryInfoColor: '#c6cad0',
  qk_tertiaryInfoColor: '#9ca2ab',
  qk_quaternaryInfoColor: '#8f959c',
  qk_bigTitleInfoColor: '#ffffff',
  qk_depthBgInfoColor: '#ffffff',

  qk_primaryBackgroundColor: '#111214',
  qk_secondaryBackgroundColor: '#1c1e21',
  qk_tertiaryBackgroundColor: '#25282c',
  qk_quaternaryBackgroundColor: '#2a2d32',
  qk_popupPrimaryBackgroundColor: '#25282c',
  qk_actionSheetBottomBg: '#1c1e21',
  qk_secondaryGroupBackgroundColor: '#ffffff',
  qk_blueBackgroundColor: '#1b2a3d',
  qk_noticeBackgroundColor: '#3a2b18',
  qk_secondaryNoticeBackgroundColor: '#33281a',
  qk_tertiaryNoticeBackgroundColor: '#38231f',

  qk_primaryBorderColor: '#34383e',
  qk_secondaryBorderColor: '#2c3035',
  qk_secondaryButtonBorderColor: '#4a4f57',
  qk_popBorderColor: '#3a3e45',
  qk_primarySeparatorColor: '#2c3035',
  qk_tertiarySeparatorColor: '#2a2d32',

  qk_primaryFillColor: '#2a2d32',
  qk_secondaryFillColor: '#2a2d32',
  qk_quaternaryFillColor: '#212427',

  qk_primaryColor: '#f16e57',
  qk_primaryButtonColor: '#cf4527',
  qk_redColor: '#f26d6d',
  qk_orangeColor: '#f39a4a',
  qk_yellowColor: '#e8ad35',
  qk_greenColor: '#45bd85',
  qk_blueColor: '#66a3f0',
  qk_blue1Color: '#82b1ee',
  qk_popBlue: '#f16e57',
  qk_greenTagColor: '#45bd85',
  qk_yellowTagColor: '#e8ad35',
  qk_redTagColor: '#f26d6d',
  qk_blueTagColor: '#66a3f0',
  qk_grayTagColor: '#90959c',
  qk_orangeTagColor: '#f08a3c',
};

interface ThemeColors extends Record<ThemeColorName, string> {
  /** Of the one main button. */
  gradientColor: Gradient;
  /** Of the frame around the work: rail, home's head, heads of bill editors. Holds white text. */
  chromeColor: Gradient;
  listShadow: ViewStyle;
}

export interface Theme {
  isDark: boolean;
  colors: ThemeColors;
}

const leftToRight = { start: { x: 0, y: 0 }, end: { x: 1, y: 0 } };

export const lightTheme: Theme = {
  isDark: false,
  colors: {
    ...light,
    gradientColor: { colors: ['#d1441f', '#c5331d'], ...leftToRight },
    chromeColor: { colors: ['#262b33', '#1f2328'], ...leftToRight },
    listShadow: {
      shadowColor: '#1f2328',
      shadowOffset: { width: 0, height: 1 },
      shadowOpacity: 0.06,
      shadowRadius: 4,
      elevation: 1,
    },
  },
};

export const darkTheme: Theme = {
  isDark: true,
  colors: {
    ...dark,
    gradientColor: { colors: ['#cf4527', '#bd3722'], ...leftToRight },
    chromeColor: { colors: ['#1c1e21', '#1c1e21'], ...leftToRight },
    listShadow: {
      shadowColor: '#000000',
      shadowOffset: { width: 0, height: 1 },
      shadowOpacity: 0.3,
      shadowRadius: 4,
      elevation: 1,
    },
  },
};
