import { transform } from 'receiptline';
import { readMarkup } from './markup';
import { mixedText } from './mixedText';

/** The library asks somebody else's server for a font, and phones put letters onto the line they belong under. */
const plain = (picture: string) =>
  picture
    .replace(/<style.*?<\/style>/s, '')
    .replace(' dominant-baseline="text-after-edge"', '')
    .replaceAll('<text', '<text dy="-0.22em"')
    // Not every reader of pictures knows the entity.
    .replaceAll('&#xa0;', '\u00a0');

/** Papers as pictures, such as a preview shows them. */
export function paperPictures(markup: string): string[] {
  const { papers, printer } = readMarkup(markup);
  const command = mixedText('svg');
  return papers.map((paper) => plain(transform(paper, { ...printer, command })));
}
