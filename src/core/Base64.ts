const PIECE = 0x8000;

/** Any text as Base64, by way of its UTF-8 bytes. */
export const Base64 = {
  encode(text: string) {
    return Base64.encodeBytes(new TextEncoder().encode(text));
  },
  encodeBytes(bytes: Uint8Array) {
    let letters = '';
    // A call takes only so many arguments.
    for (let start = 0; start < bytes.length; start += PIECE) {
      letters += String.fromCharCode(...bytes.subarray(start, start + PIECE));
    }
    return btoa(letters);
  },
  decode(text: string) {
    return new TextDecoder().decode(Base64.decodeBytes(text));
  },
  decodeBytes(text: string) {
    return Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));
  },
};
