/**
 * Scan guns send bytes, which arrive as a letter each. A Chinese one takes several, and may lie in two
 * pieces: only a whole code can be read.
 */
export function readableText(bytes: string) {
  const asHex = (letter: string) => `%${letter.charCodeAt(0).toString(16)}`;
  try {
    return decodeURIComponent(bytes.replace(/[%\x80-\xff]/g, asHex));
  } catch {
    return bytes;
  }
}
