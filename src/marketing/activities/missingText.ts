import { t } from '../../core/texts/i18n';
import type { ActivityEditStore } from './ActivityEditStore';

/** What an activity lacks in a field, once somebody has tried to save it. */
export function missingText(
  { showsMissing, missing }: ActivityEditStore,
  field: keyof typeof missing,
) {
  const text = showsMissing && missing[field];
  return text ? t(text) : undefined;
}
