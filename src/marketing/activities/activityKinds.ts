import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import { JumPages } from '../../message/QkH5Svc';
import { operation } from '../../net/operation';
import {
  ActGroupFlag,
  type ActivityRecord,
  listingActivities,
  readingActivity,
} from './ActivityApi';
import { ActivityType } from './activityRule';

const { fullReduction, countLimitAct, buyXFreeYAct, timeLimitD } = Features;
const { notStarted, inProgress } = ActGroupFlag;

interface ActivityKindFields {
  type: ActivityType;
  /** Single rule and levels each keep what was typed; else switching clears it. */
  keepsBothRules?: boolean;
  title: TextKey;
  /** The rights to add and to change. */
  add: string;
  edit: string;
  editor: string;
  /** Tells the lists that one was saved or ended. */
  updated: string;
  load: ReturnType<typeof readingActivity>;
  loadPage: ReturnType<typeof listingActivities>;
  save: ReturnType<typeof operation<{ val: number }>>;
  /** What was loaded goes back with what was changed: the server keeps nothing else. */
  goesBackWhole?: boolean;
  /** The name under which the steps of its editor are counted. */
  event: 'UA_ACT_FR' | 'UA_COUNT_LIMIT_ACT' | 'UA_BUY_X_FREE_Y_ACT' | 'UA_TIME_LIMIT_DISCOUNT';
  /** When goods can be added without editing the rest. */
  takesGoods: readonly ActGroupFlag[];
  /** Only the shop that made it changes it. */
  isOwnOnly: boolean;
  /** Explains how the rule counts. Without it there is none: each of the goods has its own offer. */
  loopNote?: TextKey;
  ladderNote?: TextKey;
  /** The page that explains it, where there is one of its own. */
  guide?: typeof JumPages.OPEN_L_D_GUIDE;
  /** So many Chinese characters a name may have. */
  nameCharacters: number;
}

const ALL = -1;

const saving = operation<{ val: number }>;

/** The kinds of activities that take money off a bill. */
export const activityKinds = {
  fullReduction: {
    type: ActivityType.fullReduction,
    title: 'fullReductionRecords',
    ...fullReduction,
    editor: 'FullReductionEditor',
    event: 'UA_ACT_FR',
    updated: EventTypes.FR_SAVE_SUCCESS,
    load: readingActivity('vx-act-getById', (id) => ({ jsonParam: { id, incSpus: 1 } })),
    loadPage: listingActivities('vx-act-list'),
    save: saving('vx-act-saveFull'),
    goesBackWhole: true,
    takesGoods: [inProgress],
    isOwnOnly: false,
    nameCharacters: 49,
    loopNote: 'eachTimeReduced',
    ladderNote: 'stepsDontAddUp',
  },
  countPrice: {
    type: ActivityType.countPrice,
    title: 'countPriceActivity',
    add: countLimitAct.create,
    edit: countLimitAct.update,
    editor: 'CountLimitActEditScreen',
    event: 'UA_COUNT_LIMIT_ACT',
    updated: EventTypes.COUNT_LIMIT_ACT_UPDATE,
    load: readingActivity('vx-act-getById', (id) => ({ id })),
    loadPage: listingActivities('vx-act-fullCountPrice-list'),
    save: saving('vx-act-fullCountPrice-save'),
    takesGoods: [inProgress],
    isOwnOnly: true,
    nameCharacters: 20,
    loopNote: 'selActTip',
    ladderNote: 'stepsCombined',
  },
  buyXFreeY: {
    type: ActivityType.buyXFreeY,
    title: 'buyXFreeY',
    add: buyXFreeYAct.create,
    edit: buyXFreeYAct.update,
    editor: 'BuyXFreeYActEditScreen',
    event: 'UA_BUY_X_FREE_Y_ACT',
    updated: EventTypes.BUY_X_FREE_Y_ACT_UPDATE,
    load: readingActivity('vx-act-fullExempt-get'),
    loadPage: listingActivities('vx-act-fullExempt-list'),
    save: saving('vx-act-fullExempt-save'),
    takesGoods: [notStarted, inProgress],
    isOwnOnly: true,
    nameCharacters: 20,
    loopNote: 'buyXFreeYLoopParticipationExample',
    ladderNote: 'bestStepCounts',
  },
  nthPiece: {
    type: ActivityType.nthPiece,
    keepsBothRules: true,
    title: 'nthPieceActivity',
    ...fullReduction,
    editor: 'CommonActEditScreen',
    event: 'UA_ACT_FR',
    updated: EventTypes.COMMON_ACT_UPDATE,
    load: readingActivity('vx-act-commonAct-get'),
    loadPage: listingActivities('vx-act-commonAct-list'),
    save: saving('vx-act-commonAct-save'),
    takesGoods: [notStarted, inProgress],
    isOwnOnly: true,
    nameCharacters: 49,
    loopNote: 'nthPieceExample',
    ladderNote: 'everyStepOnce',
  },
  timeLimitDiscount: {
    type: ActivityType.timeLimitDiscount,
    title: 'timeLimitDiscount',
    ...timeLimitD,
    editor: 'TLDiscountActEditor',
    event: 'UA_TIME_LIMIT_DISCOUNT',
    updated: EventTypes.TIME_LIMIT_DISCOUNT_UPDATE,
    load: readingActivity('vx-act-timeLimitDiscountAct-get'),
    loadPage: listingActivities('vx-act-timeLimitDiscountAct-list'),
    save: saving('vx-act-timeLimitDiscountAct-save'),
    takesGoods: [notStarted, inProgress],
    isOwnOnly: true,
    guide: JumPages.OPEN_L_D_GUIDE,
    nameCharacters: 20,
  },
} satisfies Record<string, ActivityKindFields>;

export type ActivityKind = ActivityKindFields;

/** Whether this shop may change and end an activity; another one's are read and copied. */
export const isOurs = ({ shopId, mayChange = true }: ActivityRecord, { isOwnOnly }: ActivityKind) =>
  mayChange && (!isOwnOnly || Number(shopId) === Number(stores.commonStore.shopId));

/** The shops in which it holds; none stands for all. */
export const shopsOf = ({ orgs = [] }: Pick<ActivityRecord, 'orgs'>) =>
  orgs.some(({ value }) => Number(value) === ALL) ? [] : orgs;

/** Not every server names it. */
export const shopOf = ({ value, name }: { value: number; name?: string }) => ({
  id: Number(value),
  name: name ?? stores.commonStore.shops.find(({ id }) => Number(id) === Number(value))?.name ?? '',
});
