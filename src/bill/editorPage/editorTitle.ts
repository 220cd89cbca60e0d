import { t } from '../../core/texts/i18n';
import type { BillEditorStore } from '../editor/BillEditorStore';

/** Whoever changes a saved bill sees which one. */
export function editorTitle({ type, originData }: BillEditorStore, title: string) {
  const { billNo } = originData?.main ?? {};
  return type === 'edit' && billNo ? t('changingBill', { billNo }) : title;
}
