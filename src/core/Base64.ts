/** Any text as Base64, by way of its UTF-8 bytes. */
export const Base64 = {
  encode(text: string) {
    return btoa(String.fromCharCode(...new TextEncoder().encode(text)));
  },
  decode(text: string) {
    return new TextDecoder().decode(Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0)));
  },
};
