import type { BillFullMain, BillFullPayWay } from '../../bill/details/BillFullRecord';
import type { ListParams } from '../../components/list/ListBaseStore';
import { operation, type Rows } from '../../net/operation';
import type { PaymentReply } from '../CustomerApiSvc';

export const SVIPRankState = { valid: 1, invalid: 0 } as const;

/** What a rank brings whoever buys it. */
export interface RankBenefits {
  /** A fraction: 0.85 for 85 %. */
  discount?: number;
  score?: number;
  giftMoney?: number;
  coupons?: { couponId: number; num: number; title?: string }[];
}

export interface PaidRank {
  id: number;
  ver?: number;
  name: string;
  price: number;
  effectiveMonths: number;
  benefits?: RankBenefits;
  rem?: string;
  flag?: number;
}

/** Somebody who has a rank now. */
export interface RankMember {
  id: number;
  compId: number;
  compName: string;
  mobile?: string;
  avatar?: string;
  svipName: string;
  svipFrom: string;
  svipTo: string;
}

/** A bill that sold a rank, as a list has it. */
export interface RankSale {
  id: number;
  billNo: string;
  proDate: string;
  flag: number;
  totalMoney: number;
  svipName: string;
  payways?: BillFullPayWay[];
  vxCaption?: { compId?: string };
}

/** The same whole. The rank has no days before it is paid. */
export interface RankBill {
  main: BillFullMain &
    Pick<PaidRank, 'price' | 'effectiveMonths' | 'benefits'> & {
      svipName: string;
      svipFrom?: string;
      svipTo?: string;
    };
  payways?: BillFullPayWay[];
}

export const paidRankApi = {
  list: operation<Rows<PaidRank>>('vx-rofa-svip-list'),
  load: operation<PaidRank>('vx-rofa-svip-getFull'),
  save: operation<{ val: number }>('vx-rofa-svip-save'),
  stop: operation('vx-rofa-svip-disable'),
  members: operation<Rows<RankMember>>('vx-rofa-svip-custList'),
  sell: operation<PaymentReply>('vx-rofa-svipBill-saveBill'),
  bills: operation<Rows<RankSale>>('vx-rofa-svipBill-list'),
  bill: operation<RankBill>('vx-rofa-svipBill-getFull'),
  cancel: operation('vx-rofa-svipBill-cancel'),
};

const allRanks = () => paidRankApi.list({ pageNum: 0, pageSize: -1 });

/** All ranks, to find their members by. */
export async function paidRankOptions() {
  const { data } = await allRanks();
  return (data.rows ?? []).map(({ id, name }) => ({ key: id, title: name }));
}

/** Not every server says so of a rank that it still has. */
export const isOnSale = ({ flag = SVIPRankState.valid }: PaidRank) => flag === SVIPRankState.valid;

/** The ranks of one state, whether or not the server can tell them apart. */
export async function ranksInState({ jsonParam }: ListParams) {
  const reply = await allRanks();
  const isAskedFor = jsonParam.flag === SVIPRankState.valid;
  const rows = (reply.data.rows ?? []).filter((rank) => isOnSale(rank) === isAskedFor);
  return { ...reply, data: { rows, total: rows.length } };
}
