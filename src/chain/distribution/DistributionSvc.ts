import { operation, type Rows } from '../../net/operation';

/** The shop as a distributor of its head office. */
export interface Distributor {
  id: number;
  name: string;
  chainName?: string;
  vxCaption?: { logoFileId?: string };
  joinedDate?: string;
  teamNum?: number;
  pickupNum?: number;
  /** Absent where the user may not know what goods are worth. */
  pickupMoney?: number;
}

/** Somebody who gets the head office's goods from the one above him. */
export interface TeamMember {
  id: number;
  name: string;
  shopId?: number;
  subData?: TeamMember[];
}

/** Goods that went to a distributor. */
export interface Pickup {
  id: number;
  billNo: string;
  bizDate: string;
  inShopName: string;
  /** 1 on the road, 2 received. */
  inOutFlag: number;
  totalNum: number;
  /** Absent where the user may not know what goods are worth. */
  totalMoney?: number;
}

export const DistributionSvc = {
  profile: operation<Distributor>('vx-rofa-chain-distSett-profile'),
  team: operation<Rows<TeamMember>>('vx-rofa-chain-distSett-team'),
  pickups: operation<Rows<Pickup>>('vx-rofa-chain-distSett-pickupList'),
  settlements: operation<Rows<Pickup>>('vx-rofa-chain-distSett-settList'),
};
