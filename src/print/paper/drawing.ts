import { transform } from 'receiptline';
import { readMarkup } from './markup';
import { JOINED, mixedText } from './mixedText';

/** What a letter has between its neighbours. */
const LETTER = 12;

const WORDS = new RegExp(`(<tspan x="\\d+">${JOINED}+</tspan>){2,}`, 'g');

/**
 * Georgian and Thai letters are of any width, and few fonts have them as wide as Latin ones: each in a place of its
 * own, they lay on each other, and Arabic ones stood in the wrong order. A word has the room of its letters.
 */
function wholeWord(letters: string) {
  const all = [...letters.matchAll(/x="(\d+)">([^<]+)/g)];
  const [first, last] = [all[0], all[all.length - 1]].map(([, x]) => Number(x));
  const room = `textLength="${last - first + LETTER}" lengthAdjust="spacingAndGlyphs"`;
  const word = all.map(([, , letter]) => letter).join('');
  return `<tspan x="${(first + last) / 2}" ${room}>${word}</tspan>`;
}

/** The library asks somebody else's server for a font, and phones put letters onto the line they belong under. */
const plain = (picture: string) =>
  picture
    .replace(/<style.*?<\/style>/s, '')
    .replace(' dominant-baseline="text-after-edge"', '')
    .replaceAll('<text', '<text dy="-0.22em"')
    .replace(WORDS, wholeWord)
    // Not every reader of pictures knows the entity.
    .replaceAll('&#xa0;', '\u00a0');

/** Papers as pictures, such as a preview shows them. */
export function paperPictures(markup: string): string[] {
  const { papers, printer } = readMarkup(markup);
  const command = mixedText('svg');
  return papers.map((paper) => plain(transform(paper, { ...printer, command })));
}
