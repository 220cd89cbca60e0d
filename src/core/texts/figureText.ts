import { NumberUtl } from '../numbers/NumberUtl';
import { stores } from '../stores';
import { marksOf, withMarks } from './figureMarks';
import { i18n } from './i18n';
import { withDecimals, withThousands } from './withDecimals';

/** How whoever reads the page writes figures where the shop is. */
export const marksHere = () => marksOf(i18n.locale, stores.commonStore?.moneyUnitData?.abbr);

/** A number with no more digits than it has, where there is little room: "99.5". */
export const shortFigure = (figure: number | string) => withMarks(marksHere(), String(figure));

/** A share as people read it: "12.5%". */
export const percentText = (percent: number | string) => withMarks(marksHere(), `${percent}%`);

/** So many of something, with no more digits than there are: "12,345", "1.5". */
export const countText = (count: number) => withMarks(marksHere(), withThousands(count));

/** A figure as people read it: "12,345", and "1,688.40" where there are parts. Texts stay as they are. */
export function figureText(figure: number | string = 0): string {
  if (typeof figure !== 'number') return figure;
  return withMarks(marksHere(), withDecimals(figure, Number.isInteger(figure) ? 0 : 2));
}

/** A figure of a record of changes. What stands in its place, such as "***", stays. */
export const recorded = (figure: number | string, write: (figure: number) => string) =>
  NumberUtl.isNumber(figure) ? write(Number(figure)) : String(figure);
