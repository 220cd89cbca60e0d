import type { BillFullMain, BillFullPayWay } from '../../bill/details/BillFullRecord';
import { operation, type Rows } from '../../net/operation';
import type { PaymentReply } from '../CustomerApiSvc';

export interface ServiceGoods {
  id: number;
  name: string;
  code?: string;
  docId?: string;
}

/** A card for a number of uses that the shop offers. */
export interface TimesCard {
  id: number;
  ver?: number;
  title: string;
  price: number;
  times: number;
  /** 1 while it can be sold. */
  flag: number;
  servGoods?: ServiceGoods;
}

/** A card as a customer holds it. */
export interface CustomerTimesCard {
  /** The bill that sold it. */
  id: number;
  billNo?: string;
  compId: number;
  compName: string;
  mobile?: string;
  avatar?: string;
  gender?: number;
  title: string;
  price: number;
  totalTimes: number;
  remainTimes: number;
  /** 1 while it can be used. */
  flag: number;
  isPaid: number;
  proDate: string;
  servGoods?: ServiceGoods;
}

export interface TimesCardUse {
  id: number;
  billNo: string;
  title: string;
  useTimes: number;
  createdDate: string;
  vxCaption?: { compId?: string; ownerId?: string };
}

/** The bill that sold a card. */
export interface TimesCardBill {
  main: Pick<
    BillFullMain,
    | 'id'
    | 'ver'
    | 'billNo'
    | 'shopId'
    | 'compId'
    | 'flag'
    | 'totalMoney'
    | 'proDate'
    | 'rem'
    | 'vxCaption'
  > & { mobile?: string; totalTimes: number };
  details?: { vxCaption?: { timesCardId?: string } }[];
  payways?: BillFullPayWay[];
}

export const timesCardApi = {
  offered: operation<Rows<TimesCard>>('vx-rofa-timesCard-list'),
  save: operation<{ val: number }>('vx-rofa-timesCard-save'),
  stop: operation('vx-rofa-timesCard-stop'),
  sell: operation<PaymentReply>('vx-rofa-timesCardRecharge-saveBill'),
  cancel: operation('vx-rofa-timesCardRecharge-cancel'),
  bill: operation<TimesCardBill>('vx-rofa-timesCardRecharge-getFull'),
  ofCustomer: operation<Rows<CustomerTimesCard>>('vx-rofa-custTimesCard-list'),
  holders: operation<Rows<CustomerTimesCard>>('vx-rofa-custTimesCard-holders'),
  use: operation<PaymentReply>('vx-rofa-timesCard-use'),
  uses: operation<Rows<TimesCardUse>>('vx-rofa-timesCard-useList'),
};
