/*
 * Describes how each kind of automatic rule is presented: fixed texts, icon, colours and editor
 * page, and a function that puts the rule's days into words. The Record type demands an entry for
 * each kind.
 */
import type { IconName } from '../../components/icons/IconFontSet';
import { type Gradient, GradientColors } from '../../components/theme/ThemeKit';
import { DateUtl } from '../../core/numbers/DateUtl';
import { type TextKey, t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { effectDayTypes } from './EditAutoIssueBirPointRuleStore';
import { MemberDayType } from './EditLoyaltyDayPointsStore';
import type { AutoRule, AutoRuleKind } from './multiPointsApi';

interface AutoRuleLook {
  title: TextKey;
  note: TextKey;
  icon: IconName;
  gradient: Gradient;
  /** The page that changes it. */
  editor: string;
  /** When the rule holds. */
  days: (rule: AutoRule) => string | undefined;
}

/**
 * Weekly days become weekday names; with another type, or none, the days are put as they are into
 * the monthly text, such as 8 and 18. A rule without days gives an empty list.
 */
function loyaltyDays({ type, days = [] }: AutoRule) {
  const isWeekly = type === MemberDayType.Weekly;
  const names = listed(days.map((day) => (isWeekly ? DateUtl.getShortWeek(day) : day)));
  return isWeekly ? names : t('monthlyOnDays', { days: names });
}

/** How each automatic multiple is shown, in their order. */
export const AUTO_RULES: Record<AutoRuleKind, AutoRuleLook> = {
  birthday: {
    title: 'birthdayMultiplePoints',
    note: 'birthdayPointsNote',
    icon: 'zengzhiyingyong-tuijianyouli',
    gradient: GradientColors.pink,
    editor: 'EditBirthdayPointsScreen',
    // Gives undefined when the rule's type is not among the choices.
    days: ({ effectDayType }) => effectDayTypes().find(({ key }) => key === effectDayType)?.title,
  },
  memberDay: {
    title: 'loyaltyDayMultiplePoints',
    note: 'loyaltyDayPointsNote',
    icon: 'ic_calendar',
    gradient: GradientColors.blue,
    editor: 'EditLoyaltyDayPointsScreen',
    days: loyaltyDays,
  },
};
