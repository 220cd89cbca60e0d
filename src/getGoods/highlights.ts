import { type HighlightSegment, TextUtl } from '../core/TextUtl';

interface Found {
  vxCaption?: { suppId?: string };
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
  highLightShopArr: HighlightSegment[];
  highLightRemArr: HighlightSegment[];
  highLightBillArr: HighlightSegment[];
}

export function withHighlights<Row extends Found>(row: Row, typed: string): Row & Highlights {
  const words = row.matchedTokens?.length ? row.matchedTokens : [typed.trim()];
  const cut = (text = '') => TextUtl.highLightFunc([text], words);
  return {
    ...row,
    highLightTitleArr: cut(row.vxCaption?.suppId),
    highLightShopArr: cut(row.shopName ?? row.suppShopName),
    highLightRemArr: cut(row.rem),
    highLightBillArr: cut(row.billNo),
  };
}
