/**
 * Which code has taken the place of each former one: where somebody corrects a colour or size, one alone goes and one alone
 * comes. All give way to the `uniform` one.
 */
export function correctedCodes(former: readonly number[], now: readonly number[], uniform: number) {
  const gone = former.filter((code) => !now.includes(code));
  const came = [...new Set(now)].filter((code) => !former.includes(code));
  const isCorrected = came.length === 1 && (gone.length === 1 || came[0] === uniform);
  return (code: number) => (isCorrected && gone.includes(Number(code)) ? came[0] : Number(code));
}
