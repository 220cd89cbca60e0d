import { operation, type Rows } from '../../net/operation';

/** As the server tells it; its days decide. */
export const ActivityState = { ended: 0, inProgress: 1, notStarted: 2 } as const;

/** A period in which sales earn a multiple of their points. */
export interface MultiPointsActivity {
  id: number;
  ver: number;
  flag: number;
  /** Somebody ended it; one that is merely over may get other days. */
  isStopped: boolean;
  actName: string;
  ruleValue: number;
  startDate: string;
  endDate: string;
}

/** A multiple that comes by itself, on members' birthdays or on the shop's own days. */
export interface AutoRule {
  id?: number;
  ver?: number;
  flag: number;
  scoreTimes: number;
  /** Of birthdays. */
  effectDayType?: string;
  /** Of loyalty days. */
  type?: string;
  days?: number[];
}

export type AutoRuleKind = 'birthday' | 'memberDay';

export const multiPointsApi = {
  page: operation<Rows<MultiPointsActivity>>('vx-score-multiPoints-list'),
  get: operation<MultiPointsActivity>('vx-score-multiPoints-get'),
  findOverlap: operation<Rows<MultiPointsActivity>>('vx-score-multiPoints-findOverlap'),
  save: operation('vx-score-multiPoints-save'),
  stop: operation('vx-score-multiPoints-stop'),

  autoRules: operation<Partial<Record<AutoRuleKind, AutoRule>>>('vx-score-autoMultiPoints-get'),
  saveAutoRule: operation('vx-score-autoMultiPoints-save'),
  disableAutoRule: operation('vx-score-autoMultiPoints-disable'),
};
