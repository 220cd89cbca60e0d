import type { Theme } from '../../components/theme/ThemeKit';

/** The blue of the talk about texts. It holds white letters. */
export const BLUE: [string, string] = ['#2f6fe4', '#5a4bd1'];
export const PALE_BLUE: [string, string] = ['#2f6fe47d', '#5a4bd17d'];

export const LEFT_TO_RIGHT = { start: { x: 0, y: 0 }, end: { x: 1, y: 0 } };
export const DIAGONAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };

/** Behind the pages. */
export const groundColors = ({ isDark }: Pick<Theme, 'isDark'>): [string, string] =>
  isDark ? ['#1a2238', '#111214'] : ['#dfe9ff', '#f4f5f7'];

/** Of the welcome card. */
export const cardColors = ({ isDark }: Pick<Theme, 'isDark'>): [string, string, string] =>
  isDark ? ['#27407a', '#332f68', '#25282c'] : ['#c4d9ff', '#dcd8ff', '#ffffff'];
