import { transform } from 'receiptline';
import { readMarkup } from './markup';

/** Papers as pictures, such as a preview shows them. */
export function paperPictures(markup: string): string[] {
  const { papers, printer } = readMarkup(markup);
  // Not every reader of pictures knows the entity.
  return papers.map((paper) => transform(paper, printer).replaceAll('&#xa0;', '\u00a0'));
}
