import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { BillEditorStore } from '../editor/BillEditorStore';

/** Whoever changes a saved bill sees which one. */
export function editorTitle({ type, originData }: BillEditorStore, title: string) {
  const { billNo } = originData?.main ?? {};
  return type === 'edit' && billNo ? t('changingBill', { billNo }) : title;
}

/** Who works in several shops sees whose goods and drawer a bill is about. */
export const inShop = (title = '') =>
  [title, stores.shopManageStore?.shopHere].filter(Boolean).join(' · ');
