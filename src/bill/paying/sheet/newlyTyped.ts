/**
 * What the first key makes of the old text in a `PadField`. It replaces the text, also where it was
 * typed behind it. A single digit typed over itself is no change: the field first tells of the next key,
 * with both digits.
 */
export function newlyTyped(old: string, text: string) {
  const isBehind = old.length > 1 && text.length > old.length && text.startsWith(old);
  return isBehind ? text.slice(old.length) : text;
}
