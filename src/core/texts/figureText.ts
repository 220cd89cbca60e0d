import { withMarksOf } from './figureMarks';
import { i18n } from './i18n';
import { withDecimals, withThousands } from './withDecimals';

/** A number with no more digits than it has, where there is little room: "99.5". */
export const shortFigure = (figure: number | string) => withMarksOf(i18n.locale, String(figure));

/** A share as people read it: "12.5%". */
export const percentText = (percent: number | string) => withMarksOf(i18n.locale, `${percent}%`);

/** So many of something, with no more digits than there are: "12,345", "1.5". */
export const countText = (count: number) => withMarksOf(i18n.locale, withThousands(count));

/** A figure as people read it: "12,345", and "1,688.40" where there are parts. Texts stay as they are. */
export function figureText(figure: number | string = 0): string {
  if (typeof figure !== 'number') return figure;
  return withMarksOf(i18n.locale, withDecimals(figure, Number.isInteger(figure) ? 0 : 2));
}
