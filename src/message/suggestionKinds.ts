import type { IconName } from '../components/icons/IconFontSet';
import { GradientColors, SolidColors } from '../components/theme/ThemeKit';
import type { TextKey } from '../core/texts/i18n';
import { paleIcon } from './paleIcon';

/** Under which heads the operations assistant's suggestions stand, in their order. */
export const MessageMainType = {
  ALL: 'ALL',
  BUSINESS_REPORT: 'BUSINESS_REPORT',
  TODO: 'TODO',
  SPU: 'SPU',
  CUST: 'CUST',
} as const;

export type MessageMainType = keyof typeof MessageMainType;

type Suggested = Exclude<MessageMainType, 'ALL'>;

/** The glyphs of all kinds of suggestions, by their heads. */
export const MESSAGE_ICON = {
  BUSINESS_REPORT: { businessReport: 'statements' },
  TODO: { todo: 'daiban-danju' },
  SPU: {
    backSpu: 'ic_rollback',
    replenishmentSpu: 'ic_replenish',
    moveSpu: 'ic_transfer',
    marketSpu: 'zengzhiyingyong-xianshizhekou',
  },
  CUST: {
    activeCust: 'ic_user',
    inactiveCust: 'ic_time',
    churnCust: 'ic_warning',
    potentialCust: 'kehuyunying-qianlikehu',
    newTradeCust: 'shouye-kehu',
    couponExpiringCust: 'youhuiquandaoqikehu-youhuiquandaoqitongzhi',
    recentBirthdayCust: 'li',
  },
} as const satisfies Record<Suggested, Record<string, IconName>>;

type KindsOf<Table> = Table extends unknown ? keyof Table : never;
/** The `tagOne` of a suggestion. */
export type MessageSubType = KindsOf<(typeof MESSAGE_ICON)[Suggested]>;

const heads = Object.entries(MESSAGE_ICON) as [
  Suggested,
  Partial<Record<MessageSubType, IconName>>,
][];

export const MessageSubTypes = heads.flatMap(([, icons]) => Object.keys(icons)) as MessageSubType[];

export const getMainTypeBySubType = (subType: MessageSubType) =>
  heads.find(([, icons]) => subType in icons)?.[0] as Suggested;

const TITLES: Record<MessageMainType, TextKey> = {
  ALL: 'all',
  BUSINESS_REPORT: 'businessReports',
  TODO: 'todo',
  SPU: 'goods',
  CUST: 'customer',
};

const COLORS = { BUSINESS_REPORT: 'purple', TODO: 'blue', SPU: 'red1', CUST: 'red' } as const;

export const getTabTitle = (mainType: MessageMainType): TextKey => TITLES[mainType];

export const getTabBgColor = (mainType: MessageMainType) =>
  SolidColors[mainType === 'ALL' ? 'orange' : COLORS[mainType]];

/** White on a coloured disc, or coloured on a pale square. */
export function messageIconConfig(mainType: Suggested, subType: MessageSubType, solid: boolean) {
  const icons: Partial<Record<MessageSubType, IconName>> = MESSAGE_ICON[mainType];
  const name = icons[subType];
  const color = COLORS[mainType];
  return solid
    ? {
        name,
        color: '#FFF',
        viewSize: 32,
        size: 20,
        radius: 16,
        backgroundColor: GradientColors[color],
      }
    : { ...paleIcon(SolidColors[color]), name };
}
