import type { PicturedGoods } from '../components/picture/goodsPicture';

type Figures<Name extends string> = Partial<Record<Name, number>>;

/** What a report says of goods; fees that came to no goods are number 0. */
export interface ReportedGoods extends PicturedGoods {
  tenantSpuId: number;
  dresName: string;
  dresCode: string;
  /** The words by which they were found. */
  matchedTokens?: string[];
  [listPrice: `stdprice${number}`]: number | undefined;
}

/** Goods of a ranking: what they sold, or since when they don't. */
export interface RankedGoods
  extends ReportedGoods,
    Figures<'totalMoney' | 'totalNum' | 'invNum' | 'unsalableDay'> {
  lastOutOpTime?: string;
  marketDate?: string;
}

/** Goods that lie about. What never sold has no day of a last sale. */
export interface RestingGoods extends ReportedGoods {
  name: string;
  code: string;
  docId?: string;
  stockNum: number;
  unsalableDay: number;
  marketDay: number;
  lastSalesDate?: string;
}

interface SoldFigures {
  actualSalesMoney: number;
  actualSalesNum: number;
}

interface SoldSku extends SoldFigures {
  colorId: number;
  sizeId: number;
  stockNum: number;
  vxCaption?: { colorId?: string; sizeId?: string };
}

export interface SoldGoods extends ReportedGoods, SoldFigures {
  stockNum: number;
  skus: SoldSku[];
}

export type GoodsProperty = 'classId' | 'colorId' | 'sizeId' | 'brandId' | 'suppId';

/** What was sold of one value of a property; of classes those below it are rows of their own. */
export interface SalesShare extends SoldFigures, Figures<GoodsProperty> {
  level?: number;
  subRows?: SalesShare[];
  vxCaption?: Partial<Record<GoodsProperty, string>>;
}

type CustomerFigure =
  | 'salesCount'
  | 'avgTransValue'
  | 'recharge'
  | 'balScore'
  | 'gainedScore'
  | 'exchangeScore'
  | 'omcExchangeScore';

type StaffFigure =
  | 'performance'
  | 'avgMoney'
  | 'buySumAvg'
  | 'monthlyGoal'
  | 'monthlyGoalAchieveRate'
  | 'yearlyGoal'
  | 'yearlyGoalAchieveRate'
  | 'rechargeMoney';

export type PersonFigure =
  | CustomerFigure
  | StaffFigure
  | 'totalMoney'
  | 'totalNum'
  | 'giftsMoney'
  | 'cashBackMoney'
  | 'receiveMoney'
  | 'recFavorMoney'
  | 'cardRechargeMoney';

/** A customer with what he bought, paid in or has in points, or one of the staff with what he sold. */
export interface RankedPerson extends Figures<PersonFigure> {
  id: number;
  compId?: number;
  ownerId?: number;
  vxCaption?: { compId?: string; ownerId?: string; shopId?: string };
}

export type ProfitFigure =
  'money' | 'num' | 'costMoney' | 'profit' | 'grossProfitMargin' | 'totalFavorMoney';

export type ProfitSubject =
  'tenantSpuId' | 'billId' | 'compId' | 'ownerId' | 'sellerId' | 'shopId' | 'suppId' | 'brandId';

/** What sales brought, with the goods, bill or whoever else it is about. */
export interface ProfitRow
  extends Partial<ReportedGoods>,
    Figures<ProfitFigure>,
    Figures<ProfitSubject> {
  id?: number;
  billNo?: string;
  /** How some servers call the number of pieces. */
  salesNum?: number;
  vxCaption?: Partial<Record<ProfitSubject, string>>;
}

export type DayEndFigure = 'salesMoney' | 'salesNum' | 'billNum' | 'receiveMoney';

/** What a shop did on a day that is over. What somebody may not see isn't there. */
export interface ShopDayEnd extends Figures<DayEndFigure> {
  proDate: string;
  shopId: number;
  vxCaption?: { shopId?: string };
}

/** Somebody who bought goods of the same kind. */
export interface LikelyCustomer {
  custId: number;
  userName: string;
  gender?: number;
  avatar?: string;
  /** How many pieces are alike, and how many of them of the same class and of the same brand, where that is known. */
  num: number;
  classNum?: number;
  brandNum?: number;
  vxCaption?: { rank?: string; classId?: string };
}
