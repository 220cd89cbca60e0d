export const HIDDEN_FIGURE = '***';

/** A figure as people read it: "12,345.6". Texts stay as they are. */
export function figureText(figure: number | string = 0): string {
  return typeof figure === 'number'
    ? figure.toLocaleString('en-US', { maximumFractionDigits: 2 })
    : figure;
}
