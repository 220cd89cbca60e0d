import type { PictureVariants } from '../components/picture/getUrlFromAllByHeight';

/** A style as the server's goods list gives it. */
export interface GoodsRow {
  id: number;
  tenantSpuId: number;
  name: string;
  code: string;
  /** 1 in use, 0 stopped. */
  flag: number;
  special: number;
  purPrice: number;
  stdprice1: number;
  stdprice2: number;
  stdprice3: number;
  stdprice4: number;
  stdprice5: number;
  /** Code values of the colours and sizes, joined by ",". */
  colorIds: string;
  sizeIds: string;
  /** What the shop has. */
  invNum?: number;
  /** What it sold. */
  salesNum?: number;
  /** What is on its way from other shops. */
  movingNum?: number;
  /** The same of all shops, for who may see it. */
  stockNumAllShop?: number;
  salesNumAllShop?: number;
  /** What the online mall offers of it. */
  mallInvNum?: number;
  marketDate?: string;
  /** After this day it is no longer sold. */
  saleEndDate?: string;
  videoUrl?: string;
  docId?: string;
  /** The words of the search by which it was found. */
  matchedTokens?: string[];
  vxCaption?: { brandId?: string; classId?: string; colorIds?: string; unit?: string };
  vxDocCaptions?: { docId?: PictureVariants };
}
