import { t } from '../core/texts/i18n';

/** Where the file lies that was asked for. Not every server makes one of each list. */
export function fileAddress(answer?: { val?: string }): string {
  if (!answer?.val) throw new Error(t('exportFailed'));
  return answer.val;
}
