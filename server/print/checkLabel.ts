import { type Form, refuse } from '../core/people/session';

/** They go to the printer as they are: a text could command it. */
const LAYOUT: Record<string, (value: number) => boolean> = {
  width: (value) => Number.isInteger(value) && value > 0,
  high: (value) => Number.isInteger(value) && value > 0,
  marginTop: Number.isFinite,
  leftSize: Number.isFinite,
  lineMarginBottom: Number.isFinite,
  contrast: (value) => [0, 1, 2, 3].includes(value),
  speed: (value) => [0, 1, 2, 3, 4, 5].includes(value),
};

function layoutOf(form: Form): Form {
  const given = Object.keys(LAYOUT).filter((name) => (form[name] ?? '') !== '');
  const values = given.map((name): [string, number] => [name, Number(form[name])]);
  if (values.some(([name, value]) => !LAYOUT[name](value))) refuse('标签的尺寸或打印参数不正确');
  return Object.fromEntries(values);
}

/** The form of a label template, whichever labels follow it. */
export function checkLabel(form: Form): Form {
  const { name, width, high } = form;
  if (!String(name ?? '').trim()) refuse('请输入名称');
  if (!(Number(width) > 0 && Number(high) > 0)) refuse('标签的宽度和高度须大于0');
  return { ...form, ...layoutOf(form) };
}
