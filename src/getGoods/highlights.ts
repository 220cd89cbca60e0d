import { type HighlightSegment, TextUtl } from '../core/texts/TextUtl';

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
  highLightTitleArr: HighlightSegment[];
  /** The supplier and his shop. */
  highLightShopArr: HighlightSegment[];
  highLightRemArr: HighlightSegment[];
  highLightBillArr: HighlightSegment[];
}

export function withHighlights<Row extends Found>(row: Row, typed: string): Row & Highlights {
  const words = row.matchedTokens?.length ? row.matchedTokens : [typed.trim()];
  const cut = (...texts: (string | undefined)[]) =>
    TextUtl.highLightFunc(texts.filter(Boolean), words);
  return {
    ...row,
    highLightTitleArr: cut(row.vxCaption?.suppId),
    highLightShopArr: cut(row.suppName, row.shopName ?? row.suppShopName),
    highLightRemArr: cut(row.rem),
    highLightBillArr: cut(row.billNo),
  };
}
