import { Features } from '../../core/rights/Features';
import { type General, Generals } from '../../core/rights/Generals';

const { goods } = Features;

/** Who may change a sale price of goods that are there. */
export const GoodsEditItemPricePermissionObj: Readonly<Record<string, string>> = Object.freeze({
  stdprice1: goods.goodsEditStdprice1,
  stdprice2: goods.goodsEditStdprice2,
  stdprice3: goods.goodsEditStdprice3,
  stdprice4: goods.goodsEditStdprice4,
  stdprice5: goods.goodsEditStdprice5,
});

/** Which right each row of the goods editor asks when goods are changed; the others ask none. */
export const GoodsEditItemPermissionObj: Readonly<Record<string, string>> = Object.freeze({
  ...GoodsEditItemPricePermissionObj,
  name: goods.goodsEditName,
  code: goods.goodsEditCode,
  purPrice: goods.goodsEditPurPrice,
  tagPrice: goods.goodsEditTagPrice,
  discount: goods.goodsEditDiscount,
  docId: goods.goodsEditVxDocCaptions,
  video: goods.goodsEditVxDocCaptions,
  colorIds: goods.goodsEditSpec,
  enableColorSize: goods.goodsEditSpec,
  colorId: goods.goodsEditSpec,
  sizeId: goods.goodsEditSpec,
  bacodeGroup: goods.goodsEditBarcodeGroup,
  marketDate: goods.goodsEditMarketDate,
  special: goods.goodsEditSpecial,
  classId: goods.goodsEditClassId,
});

/** What a position has to be shown for a row to be there at all. */
export const generalOfRow: Readonly<Record<string, General>> = Object.freeze({
  purPrice: Generals.purprice,
  orgSuppId: Generals.provider,
  brandId: Generals.brand,
});

/** The same for the sale prices, which are functions to the server. */
export const sightOfPrice: Readonly<Record<string, string>> = Object.freeze({
  stdprice1: goods.stdprice1,
  stdprice2: goods.stdprice2,
  stdprice3: goods.stdprice3,
  stdprice4: goods.stdprice4,
  stdprice5: goods.stdprice5,
});

/** One of these makes somebody an editor of goods; what has no right of its own is open to him. */
export const editorRights = [goods.add, ...new Set(Object.values(GoodsEditItemPermissionObj))];
