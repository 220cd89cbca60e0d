/** Twelve digits with a last one that proves them, as codes on labels have it. */
export function withCheckDigit(digits: string) {
  const sum = [...digits].reduce(
    (all, digit, place) => all + Number(digit) * (place % 2 ? 3 : 1),
    0,
  );
  return `${digits}${(10 - (sum % 10)) % 10}`;
}
