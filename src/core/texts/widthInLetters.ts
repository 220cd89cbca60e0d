/** How wide a text is, in Latin letters: a Chinese sign takes the room of two, and as long to read. */
export const widthInLetters = (text: string) =>
  [...text].reduce((width, letter) => width + (letter > '\u2e80' ? 2 : 1), 0);
