import type { Activity } from '../../core/Activity';
import type { Json } from '../../core/Json';
import { operation, type Rows } from '../../net/operation';

/** Where an activity stands in time. */
export const ActGroupFlag = { notStarted: 0, inProgress: 1, ended: -1 } as const;
export type ActGroupFlag = (typeof ActGroupFlag)[keyof typeof ActGroupFlag];

/** The goods that take part. */
export const SpuRange = { all: 1, exceptSpecial: 2, part: 3 } as const;
export type SpuRange = (typeof SpuRange)[keyof typeof SpuRange];

export interface ActivityGoods {
  spuId: number;
  spuName: string;
  /** Of a time-limited discount: 1 and 8.5 for 85 %, or 2 and the price. */
  execVal?: { execType: number; execNum: number };
}

export interface ActivityRecord extends Activity {
  ver?: number;
  /** The shop that made it. */
  shopId: number;
  /** Whether the user may work there; servers that don't say it leave it to the application. */
  mayChange?: boolean;
  /** The shops that take part; -1 stands for all. */
  orgs?: { value: number; name?: string }[];
  /** From the first to the last second of whole days. */
  startDate: string;
  endDate: string;
  groupFlag: ActGroupFlag;
  spuRange: SpuRange;
  spuList?: ActivityGoods[];
  ruleType?: number;
  groupValueLimit?: number;
  execVal?: Json;
  /** How many styles a time-limited discount has. */
  spuNum?: number;
}

export type ActivityPage = Rows<ActivityRecord>;

/** What is the same for all kinds of activities. */
export const ActivityApi = {
  end: operation('vx-act-disable'),
  /** The styles that other activities of these days and shops have; -1 for all. */
  fetchActConflictSpu: operation<Rows<number>>('vx-act-findConflictSpus'),
  fetchIsChainControl: operation<{ val?: boolean }>('vx-rofa-chain-shop-chainCtrlMkt'),
};
