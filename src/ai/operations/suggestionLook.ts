/*
 * Gives a suggestion its title, colour and icon. Title and colour hang on the head, so kinds under
 * one head share them, while the icon is chosen by the kind itself. `suggestionIcon` joins the
 * two: it goes from kind to head to colour name, and then dresses the kind's icon in that colour.
 */
import type { IconFontProps } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { GradientColors, SolidColors } from '../../components/theme/ThemeKit';
import type { TextKey } from '../../core/texts/i18n';
import { paleIcon } from '../../message/paleIcon';
import { headOf, type SuggestionHead, type SuggestionKind } from './suggestionKinds';

const TITLES: Record<SuggestionHead, TextKey> = {
  ALL: 'all',
  BUSINESS_REPORT: 'businessReports',
  TODO: 'todo',
  SPU: 'goods',
  CUST: 'customer',
};

/**
 * Names, not colour values: each is looked up in `SolidColors` and in `GradientColors`, so a new
 * one has to exist in both. `as const` keeps them literal, which lets the compiler check that.
 */
const COLORS = {
  ALL: 'orange',
  BUSINESS_REPORT: 'purple',
  TODO: 'blue',
  SPU: 'red1',
  CUST: 'red',
} as const satisfies Record<SuggestionHead, string>;

/**
 * As a `Record` over the kinds, this fails to compile when a kind is added without an icon.
 */
const ICONS: Record<SuggestionKind, IconName> = {
  businessReport: 'statements',
  todo: 'daiban-danju',
  backSpu: 'ic_rollback',
  replenishmentSpu: 'ic_replenish',
  moveSpu: 'ic_transfer',
  marketSpu: 'zengzhiyingyong-xianshizhekou',
  activeCust: 'ic_user',
  inactiveCust: 'ic_time',
  churnCust: 'ic_warning',
  potentialCust: 'kehuyunying-qianlikehu',
  newTradeCust: 'shouye-kehu',
  couponExpiringCust: 'youhuiquandaoqikehu-youhuiquandaoqitongzhi',
  recentBirthdayCust: 'li',
};

export const headTitle = (head: SuggestionHead): TextKey => TITLES[head];

export const headColor = (head: SuggestionHead) => SolidColors[COLORS[head]];

/**
 * The radius is half the view size, which makes the square of 32 a disc.
 */
const solidIcon = (backgroundColor: IconFontProps['backgroundColor']) => ({
  color: '#FFF',
  viewSize: 32,
  size: 20,
  radius: 16,
  backgroundColor,
});

/** White on a coloured disc, or coloured on a pale square. */
export function suggestionIcon(kind: SuggestionKind, isSolid: boolean) {
  // `moveSpu`, for example, leads to SPU and so to `red1`.
  const color = COLORS[headOf(kind)];
  const look = isSolid ? solidIcon(GradientColors[color]) : paleIcon(SolidColors[color]);
  // The name comes after the spread, so nothing in the look can replace it.
  return { ...look, name: ICONS[kind] };
}
