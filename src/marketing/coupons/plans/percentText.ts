/** What can be typed as a share: digits, with two decimals at most. */
export function percentText(text: string) {
  if (Number.isNaN(Number(text))) return '';
  return text.replace(/[^\d.]/g, '').replace(/^(\d+\.\d\d).*/, '$1');
}

/** Once it is typed, zeros behind the point say nothing. */
export function withoutZeros(text: string) {
  return text.includes('.') ? text.replace(/\.?0*$/, '') : text;
}
