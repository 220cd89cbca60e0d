import type { TextPiece } from '../core/texts/foundPieces';
import { TextUtl } from '../core/texts/TextUtl';

interface Found {
  vxCaption?: { suppId?: string };
  suppName?: string;
  shopName?: string;
  suppShopName?: string;
  rem?: string;
  billNo?: string;
  /** What the server found in the row. */
  matchedTokens?: string[];
}

/** The texts of a row, cut into what was found and the rest. */
export interface Highlights {
  titlePieces: TextPiece[];
  /** The supplier and his shop. */
  shopPieces: TextPiece[];
  remarkPieces: TextPiece[];
  billNoPieces: TextPiece[];
}

export function withHighlights<Row extends Found>(row: Row, typed: string): Row & Highlights {
  const words = row.matchedTokens?.length ? row.matchedTokens : [typed.trim()];
  const cut = (...texts: (string | undefined)[]) =>
    TextUtl.highLightFunc(texts.filter(Boolean), words);
  return {
    ...row,
    titlePieces: cut(row.vxCaption?.suppId),
    shopPieces: cut(row.suppName, row.shopName ?? row.suppShopName),
    remarkPieces: cut(row.rem),
    billNoPieces: cut(row.billNo),
  };
}
