/** By decimals: to make one takes longer than to draw the text. */
const formats = new Map<number, Intl.NumberFormat>();

/** A figure with so many decimals: "1,688.40". */
export function withDecimals(figure: number, decimals: number): string {
  const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
  const format = formats.get(decimals) ?? new Intl.NumberFormat('en-US', digits);
  formats.set(decimals, format);
  return format.format(figure);
}

const plain = new Intl.NumberFormat('en-US', { maximumFractionDigits: 3 });

/** A figure with no more digits than it has: "12,345", "1.5". */
export const withThousands = (figure: number) => plain.format(figure);
