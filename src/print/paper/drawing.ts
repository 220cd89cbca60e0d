import { transform } from 'receiptline';
import { readMarkup } from './markup';
import { mixedText } from './mixedText';

/** Papers as pictures, such as a preview shows them. */
export function paperPictures(markup: string): string[] {
  const { papers, printer } = readMarkup(markup);
  // Not every reader of pictures knows the entity.
  const command = mixedText('svg', printer.encoding);
  return papers.map((paper) =>
    transform(paper, { ...printer, command }).replaceAll('&#xa0;', '\u00a0'),
  );
}
