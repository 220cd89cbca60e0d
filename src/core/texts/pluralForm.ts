/** The number that a written figure says; three digits behind a mark belong to a thousand. */
const numberOf = (figure: string) =>
  Number(figure.replace(/\D(?=\d{3}(?!\d))/g, '').replace(',', '.'));

/** Which of its forms a noun has behind a number, where a language has more than "one" and "others". */
const RULES: Record<string, (num: number) => number> = {
  ru(num) {
    if (!Number.isInteger(num)) return 1;
    const [last, lastTwo] = [num % 10, num % 100];
    if (last === 1 && lastTwo !== 11) return 0;
    return last >= 2 && last <= 4 && (lastTwo < 12 || lastTwo > 14) ? 1 : 2;
  },
};

/** Of "coupon|coupons", the one that stands behind this number. The last one serves all that come after it. */
export function pluralForm(forms: string, given: unknown, language: string) {
  const num = Math.abs(numberOf(String(given)));
  const all = forms.split('|');
  const index = RULES[language]?.(num) ?? (num === 1 ? 0 : 1);
  return all[index] ?? all[all.length - 1];
}
