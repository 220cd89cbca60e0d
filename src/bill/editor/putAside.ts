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
    await store.suspend();
    // Who didn't wait for the answer may be making another bill.
    if (store.hashkey !== hashkey) return false;
    await store.dropDraft();
    store.reset();
    editor.forgetFormerBill();
    prepareNext?.();
    return true;
  });
}
