import { foundPieces, type TextPiece } from '../../core/texts/foundPieces';

/** Cuts a text at those of the keywords that occur in it, or else at the words of the single one. */
export function highlightPieces(
  text = '',
  keyword = '',
  keywords: string[] = [],
  ignoreCase = true,
): TextPiece[] {
  const compared = ignoreCase ? undefined : String;
  const pieces = foundPieces(text, keywords, compared);
  return pieces.some(({ highLight }) => highLight)
    ? pieces
    : foundPieces(text, [keyword], compared);
}
