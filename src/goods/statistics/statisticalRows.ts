type Numbers<Name extends string> = Partial<Record<Name, number>>;
type Captions<Name extends string> = Partial<Record<Name, string>>;

/** The figures of one goods, each for who may open its list. */
export type StatisticalSums = Numbers<
  'stockNum' | 'salesNum' | 'purNum' | 'custNum' | 'moveOutNum' | 'moveInNum' | 'profit'
>;

type About = 'colorId' | 'sizeId' | 'compId' | 'shopId' | 'otherShopId';

type Figure =
  | 'stockNum'
  | 'puringNum'
  | 'orderNum'
  | 'salesNum'
  | 'salesMoney'
  | 'purNum'
  | 'purMoney'
  | 'backNum'
  | 'backMoney'
  | 'totalNum'
  | 'buyCnt'
  | 'moveNum'
  | 'price'
  | 'profit';

/** A row of the lists below the tiles: about a colour and size, a customer, two shops or a price. */
export interface StatisticalRow extends Numbers<'id' | About | Figure> {
  /** 1 for pieces that went out, 2 for those that came in. */
  inOutType?: number;
  vxCaption?: Captions<About>;
}

export type RecordFigure = 'num' | 'salesNum' | 'purNum' | 'backNum' | 'totalNum';

export type RecordCaption = 'shopId' | 'otherShopId' | 'compId' | 'ownerId';

/** A record behind such a figure, with the bill that it belongs to. */
export interface GoodsRecord
  extends Numbers<RecordFigure | 'price' | 'totalMoney' | 'colorId' | 'sizeId'> {
  billId: number;
  /** The kind of its record. */
  kind?: string;
  bizType: number;
  billNo?: string;
  shopId: number;
  /** Changes of stock have a `bizDate`. */
  proDate?: string;
  bizDate?: string;
  vxCaption?: Captions<RecordCaption | 'colorId' | 'sizeId' | 'bizType'>;
}
