export const HIDDEN_FIGURE = '***';

/** A figure as people read it: "12,345.6". Texts stay as they are. */
export function figureText(figure: number | string = 0): string {
  return typeof figure === 'number'
    ? figure.toLocaleString('en-US', { maximumFractionDigits: 2 })
    : figure;
}

/** The largest size, down to half of the wanted one, at which the text keeps to its room. */
export function fittingSize(text: string, size: number, roomInLetters: number): number {
  return Math.max(size / 2, Math.min(size, (size * roomInLetters) / text.length));
}
