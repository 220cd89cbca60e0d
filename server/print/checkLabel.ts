/*
 * Holds a label template's form to one table of rules; the form's type and the loop over its names
 * both come from that table.
 */
import type { Fields } from '../core/forms/form';
import { refuse } from '../core/people/session';

/** They go to the printer as they are: a text could command it. */
const LAYOUT = {
  width: (value: number) => Number.isInteger(value) && value > 0,
  high: (value: number) => Number.isInteger(value) && value > 0,
  marginTop: Number.isFinite,
  leftSize: Number.isFinite,
  lineMarginBottom: Number.isFinite,
  contrast: (value: number) => [0, 1, 2, 3].includes(value),
  speed: (value: number) => [0, 1, 2, 3, 4, 5].includes(value),
};

type LayoutName = keyof typeof LAYOUT;

function layoutOf(form: Fields<LayoutName>) {
  const names = Object.keys(LAYOUT) as LayoutName[];
  // Null and empty text count as not given and escape the rules, while a 0 is held to them.
  const given = names.filter((name) => (form[name] ?? '') !== '');
  const values = given.map((name) => [name, Number(form[name])] as const);
  if (values.some(([name, value]) => !LAYOUT[name](value))) refuse('标签的尺寸或打印参数不正确');
  return Object.fromEntries(values);
}

export type AskedLabel = Fields<'name' | LayoutName>;

/** The form of a label template, whichever labels follow it. */
export function checkLabel(form: AskedLabel) {
  const { name, width, high } = form;
  if (!String(name ?? '').trim()) refuse('请输入名称');
  // A missing size ends here with its own message; 40.5 passes, and layoutOf refuses it as no
  // whole number.
  if (!(Number(width) > 0 && Number(high) > 0)) refuse('标签的宽度和高度须大于0');
  // The checked numbers replace the form's texts: '50' goes on as 50.
  return { ...form, ...layoutOf(form) };
}
