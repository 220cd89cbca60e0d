/** Names a message on this device: "u" for the user's, "a" for an answer, "s" for a note of the application. */
export const localId = (prefix: 'u' | 'a' | 's') =>
  [prefix, Date.now().toString(36), Math.random().toString(36).slice(2)].join('-');
