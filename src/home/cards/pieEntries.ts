import type { PieEntry } from '../../components/picture/PieView';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import type { ClassSales } from '../HomeFiguresStore';

const COLORS = ['#5B8DEF', '#F2C14E', '#45B39D', '#A78BDA'];
const OTHER_COLOR = '#B4BAC4';

/** The classes that sold best, and all others as one slice. */
export function pieEntries(classes: ClassSales[]): PieEntry[] {
  const named = classes.length > COLORS.length + 1 ? classes.slice(0, COLORS.length) : classes;
  const entries = named.map(({ name, salesMoney }, index) => ({
    label: name,
    value: salesMoney,
    color: COLORS[index] ?? OTHER_COLOR,
  }));
  const others = classes.slice(named.length);
  if (!others.length) return entries;
  const value = others.reduce((sum, { salesMoney }) => plus(sum, salesMoney), 0);
  return [...entries, { label: t('otherType'), value, color: OTHER_COLOR }];
}
