import type { TextKey } from '../../core/texts/i18n';
import { type ActivityKind, activityKinds } from '../../marketing/activities/activityKinds';

/** The offers for goods that rest. */
export const ActType = {
  nItemsOptional: 'nItemsOptional',
  timeLimitedDiscount: 'timeLimitedDiscount',
  amountDiscount: 'amountDiscount',
  quantityDiscount: 'quantityDiscount',
} as const;

export type ActType = keyof typeof ActType;

interface Offer {
  title: TextKey;
  kind: ActivityKind;
  condition?: 'money' | 'num';
  /** Its goods have discounts of their own: only those that somebody ticked are taken over. */
  takesTickedOnly?: boolean;
}

const { countPrice, timeLimitDiscount, fullReduction } = activityKinds;

export const offers: Record<ActType, Offer> = {
  nItemsOptional: { title: countPrice.title, kind: countPrice },
  timeLimitedDiscount: {
    title: timeLimitDiscount.title,
    kind: timeLimitDiscount,
    takesTickedOnly: true,
  },
  amountDiscount: { title: 'amountDiscount', kind: fullReduction, condition: 'money' },
  quantityDiscount: { title: 'quantityDiscount', kind: fullReduction, condition: 'num' },
};
