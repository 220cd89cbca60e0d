import type { Coupon } from '../marketing/coupons/Coupon';
import type { StickerFunction } from './stickerFunctions';

export type OwnFunction = StickerFunction<Coupon>;

/** A sticker that the shop has bound. Of others only `code`, `flag` and `ownerType` are told. */
export interface Sticker {
  code: string;
  name: string;
  subTitle: string;
  shopId: number;
  shopName: string;
  /** 1 once it is bound. */
  flag: number;
  ownerType: string;
  funcs: OwnFunction[];
}

export interface StickerShop {
  id: number;
  name: string;
}

/** How often something was used. */
export interface StickerFigure {
  /** Not every server says what it counts otherwise than by its title. */
  type?: string;
  title: string;
  totalCnt: number;
  yesterdayCnt?: number;
}
