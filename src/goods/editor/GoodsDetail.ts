import type { PictureVariants } from '../../components/picture/getUrlFromAllByHeight';

/** One colour and size of a style. */
export interface SkuId {
  colorId: number;
  sizeId: number;
}

export interface SkuBarcode extends SkuId {
  barcode: string;
}

export interface SkuStock extends SkuId {
  stockNum: number;
  /** How many there were when somebody began to correct it. */
  seenNum?: number;
  /** Whose stock it is; absent while the style is new. */
  invId?: number;
  vxCaption?: { colorId?: string; sizeId?: string };
}

/** From which number on the shop wants to be warned; 0 for no bound. */
export interface SkuInvWarning extends SkuId {
  invWarningLower: number;
  invWarningUpper: number;
}

export interface Prices {
  purPrice?: number;
  stdprice1?: number;
  stdprice2?: number;
  stdprice3?: number;
  stdprice4?: number;
  stdprice5?: number;
}

export type PriceField = keyof Prices;

export const PRICE_FIELDS = [
  'purPrice',
  'stdprice1',
  'stdprice2',
  'stdprice3',
  'stdprice4',
  'stdprice5',
] as const;

/** Where goods have the price of that type; 0 stands for what they cost. */
export const priceField = (type: number | string) =>
  (Number(type) ? `stdprice${type}` : 'purPrice') as PriceField;

export type SkuPrices = SkuId & Prices;

/** A style as the server tells and takes it. What the user may not see is absent. */
export interface GoodsDetail {
  tenantSpuId: number;
  ver?: number;
  spuCommonDto: Prices & {
    id: number;
    code: string;
    name: string;
    /** Code values, joined by ",". */
    colorIds: string;
    sizeIds: string;
    tagPrice?: number;
    flag: number;
    special?: number;
    servFlag?: number;
    servClass?: number;
    marketDate?: string;
    vxCaption?: Record<string, string>;
    [field: string]: unknown;
  };
  spuExtraDto: {
    /** Ids of the pictures, joined by ",", in the order of their captions. */
    docId?: string;
    vxDocCaptions?: { docId?: PictureVariants };
    videoId?: string;
    videoUrl?: string;
    coverUrl?: string;
    gbCode?: string;
    rem?: string;
    vxCaption?: Record<string, string>;
    /** The properties by their keys; 0 stands for none. */
    [field: string]: unknown;
  };
  /** Properties that can have several values. */
  spuProps?: { propTypeId: number; propId: number }[];
  spuBarcodes?: SkuBarcode[];
  /** The stock of the shop asked for, also of colours and sizes that the style no longer has. */
  spuStockNum?: SkuStock[];
  /** The prices of a style that is priced by colour and size. */
  skuPrices?: SkuPrices[];
  skuInvWarnings?: SkuInvWarning[];
  priceRange?: Record<string, { minPrice?: number; maxPrice?: number } | undefined>;
  purprices?: { purPrice?: number }[];
  /** The goods come from the chain, which may keep their prices in step. */
  isChain?: boolean;
  autoSyncPrice?: boolean;
}
