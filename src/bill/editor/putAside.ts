import { t } from '../../core/texts/i18n';
import { isUnclear } from '../../net/isUnclear';
import type { KZError } from '../../net/KZError';
import type { BillEditorSession } from './BillEditorSession';

/**
 * Suspends a bill and empties its editor, which `prepareNext` makes ready. False when another bill is
 * being made there by now.
 */
export function putAside(
  editor: Pick<BillEditorSession, 'store' | 'scannerSvc' | 'forgetFormerBill'>,
  prepareNext?: () => void,
) {
  const { store, scannerSvc } = editor;
  // Goods that are scanned meanwhile belong to the next bill.
  return scannerSvc.betweenCodes(async () => {
    const { hashkey } = store;
    try {
      await store.suspend();
    } catch (error) {
      // It may stand among the suspended bills all the same.
      if (isUnclear(error as KZError)) (error as Error).message = t('saveUnclear');
      throw error;
    }
    // Who didn't wait for the answer may be making another bill.
    if (store.hashkey !== hashkey) return false;
    await store.dropDraft();
    store.reset();
    editor.forgetFormerBill();
    prepareNext?.();
    return true;
  });
}
