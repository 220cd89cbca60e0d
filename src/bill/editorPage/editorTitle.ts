import { t } from '../../core/texts/i18n';
import type { BillEditorStore } from '../editor/BillEditorStore';

/** Whoever changes a saved bill sees which one, and whoever finds half a bill that it isn't a new one. */
export function editorTitle({ type, originData, isResumed }: BillEditorStore, title: string) {
  const { billNo } = originData?.main ?? {};
  if (type === 'edit' && billNo) return t('changingBill', { billNo });
  return isResumed ? t('resumedBill', { title }) : title;
}
