import { qrcode } from 'receiptline';

const BORDER = 3;

/** A QR code as a drawing, dark on white as cameras want it. */
export function qrSvg(data: string) {
  const rows = qrcode.generate({ data, type: 'qrcode', cell: 1, level: 'm' });
  const side = rows.length + 2 * BORDER;
  const squares = rows.flatMap((row, y) =>
    [...row].flatMap((isDark, x) => (isDark ? `M${x + BORDER} ${y + BORDER}h1v1h-1z` : [])),
  );
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${side} ${side}" shape-rendering="crispEdges">
<path fill="#fff" d="M0 0h${side}v${side}H0z"/><path d="${squares.join('')}"/></svg>`;
}
