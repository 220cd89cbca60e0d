import type { Activity } from '../../core/Activity';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import type { Params } from '../../net/NetClient';
import { operation, type Rows } from '../../net/operation';
import type { RuleFields } from './activityRule';

/** Where an activity stands in time. */
export const ActGroupFlag = { notStarted: 0, inProgress: 1, ended: -1 } as const;
export type ActGroupFlag = (typeof ActGroupFlag)[keyof typeof ActGroupFlag];

/** The goods that take part. */
export const SpuRange = { all: 1, exceptSpecial: 2, part: 3 } as const;
export type SpuRange = (typeof SpuRange)[keyof typeof SpuRange];

export interface ActivityGoods {
  /** Of the row that it has in a saved activity. */
  id?: number;
  spuId: number;
  spuName: string;
  /** Of a time-limited discount: 1 and 8.5 for 85 %, or 2 and the price. */
  execVal?: { execType: number; execNum: number };
}

export interface ActivityRecord extends Activity, RuleFields {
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
  flag?: number;
  spuRange: SpuRange;
  spuList?: ActivityGoods[];
  /** How many styles a time-limited discount has. */
  spuNum?: number;
}

export type ActivityPage = Rows<ActivityRecord>;

/** Where it stands by its days, on servers that don't say it. */
function groupOf({ flag, startDate, endDate }: ActivityRecord): ActGroupFlag {
  const now = DateUtl.ruleDateStr(shopNow(), 'YYYY-MM-DD HH:mm:ss');
  // One that was stopped before its last day has 0 or less.
  if (Number(flag ?? 1) <= 0 || (endDate && endDate < now)) return ActGroupFlag.ended;
  return startDate > now ? ActGroupFlag.notStarted : ActGroupFlag.inProgress;
}

const withGroup = (record: ActivityRecord): ActivityRecord => ({
  ...record,
  groupFlag: record.groupFlag ?? groupOf(record),
});

/** Reads an activity with its goods. Kinds are asked for in forms of their own. */
export function readingActivity(
  method: string,
  formOf = (id?: number): Params => ({ id, incSpus: 1 }),
) {
  const read = operation<ActivityRecord>(method);
  return async (id?: number) => withGroup((await read(formOf(id))).data);
}

/** Lists the activities of a kind. */
export function listingActivities(method: string) {
  const list = operation<ActivityPage>(method);
  return async (params: Params) => {
    const reply = await list(params);
    return { ...reply, data: { ...reply.data, rows: reply.data.rows?.map(withGroup) } };
  };
}

/** What is the same for all kinds of activities. */
export const ActivityApi = {
  end: operation('vx-act-disable'),
  /** The styles that other activities of these days and shops have, -1 for all; some servers name those. */
  fetchActConflictSpu: operation<Rows<number> & { actNames?: string[] }>('vx-act-findConflictSpus'),
  fetchIsChainControl: operation<{ val?: boolean }>('vx-rofa-chain-shop-chainCtrlMkt'),
};
