import type { SkuId, SkuStock } from '../../src/goods/editor/GoodsDetail';
import type { Session } from '../core/people/session';
import type { Rec } from '../core/records/record';

/** What there is of a style, as somebody says who adds or changes it. */
export interface StyleStock {
  style: Rec<'dres_style'>;
  stock: SkuStock[];
}

/** Pieces of a shop whose colour or size was corrected. */
export interface CorrectedPieces extends SkuId {
  shopId: number;
  tenantSpuId: number;
  num: number;
  correct: SkuId;
}

/** Pieces come and go by bills, and those stand on the goods: their side says here how it is done. */
interface StockKeeper {
  /** The pieces count from now on. */
  count(counted: StyleStock, isNew: boolean, session: Session): void;
  /** They are of another colour or size from now on, each in its shop. */
  rename(pieces: CorrectedPieces[], session: Session): void;
  /** They wait for the supplier's bill. */
  awaitBill(awaited: StyleStock[], hashKey: string, session: Session): void;
}

export let stockKeeper: StockKeeper;

export function keepStockBy(keeper: StockKeeper) {
  stockKeeper = keeper;
}
