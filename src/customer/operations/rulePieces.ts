/** What a crowd is, as a sentence with places for values such as "{days}". */
export interface CrowdRule {
  content: string;
  var: Record<string, string | number>;
}

export interface RulePiece {
  itemContent: string;
  isVar: boolean;
}

/** The sentence in pieces, so that its values can stand out. */
export function rulePieces({ content, var: values }: CrowdRule): RulePiece[] {
  return content
    .split(/(\{\w+\})/)
    .filter(Boolean)
    .map((piece) => {
      const key = piece.slice(1, -1);
      const isVar = piece.startsWith('{') && Object.hasOwn(values, key);
      return { itemContent: isVar ? String(values[key]) : piece, isVar };
    });
}
