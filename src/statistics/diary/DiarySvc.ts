import { operation } from '../../net/operation';
import type { Period } from '../periods';
import { shopIdsField } from '../shopFilter';
import type { CompareChooseMode, DateChooseMode } from '../statisticsConstants';
import type { Diary } from './Diary';

const trend = operation<Diary | undefined>('vx-rofa-trend-diary');
const area = operation<Diary | undefined>('vx-rofa-area-diary-for-diary');
const settleMode = operation<{ val?: unknown }>('vx-rofa-chain-settle-mode');
const joinedDistribution = operation<{ val?: unknown }>('vx-rofa-chain-distSett-joinedDist');

/** The server's figures of the business diary. */
export const DiarySvc = {
  /** A period beside another one. */
  async trend(now: string, mode: DateChooseMode, compare: CompareChooseMode, shops: string) {
    const { data } = await trend({
      now,
      timeKind: mode + 1,
      trendKind: compare + 1,
      ...shopIdsField(shops),
    });
    return data;
  },

  /** Any days. */
  async days({ startDate, endDate }: Period, shops: string) {
    const { data } = await area({ startDate, endDate, ...shopIdsField(shops) });
    return data;
  },

  /** Whether the chain settles accounts with the shop. */
  async settlesWithChain() {
    const { data } = await settleMode();
    return Boolean(data?.val);
  },

  /** Whether the shop has joined a distribution. */
  async hasJoinedDistribution() {
    const { data } = await joinedDistribution();
    return Boolean(data?.val);
  },
};
