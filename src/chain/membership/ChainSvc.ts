import { operation, type Rows } from '../../net/operation';

/** One of the unit's shops, as it stands to a chain. */
export interface ChainShop {
  shopId: number;
  /** How the head office knows it, or is to know it. */
  shopName: string;
  /** What others scan to be supplied by the same head office. */
  connectCode?: string;
}

export interface Chain {
  chainUniCode: string;
  chainName: string;
  /** What the unit calls itself there. */
  rofaName?: string;
  joinedShops?: ChainShop[];
  waitJoinShops?: ChainShop[];
}

/** How the shops of a list stand to the chain. */
export const JoinedFlag = { outside: -1, waiting: 0, joined: 1 } as const;

export const ChainSvc = {
  chains: operation<Rows<Chain>>('vx-rofa-chain-joinedChain-list'),
  hasApplied: operation<{ val?: boolean }>('vx-rofa-chain-already-apply'),
  shops: operation<Rows<ChainShop>>('vx-rofa-chain-shop-list'),
  join: operation<{ isJoined?: boolean }>('vx-rofa-chain-confirmJoin'),
};
