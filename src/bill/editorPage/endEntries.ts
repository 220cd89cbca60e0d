import type { BillEditorSession } from '../editor/BillEditorSession';

const EDITING_ENDS_MS = 200;

/** A field that is left by this tap still takes over its text, and scanned goods reach the bill. */
export const endEntries = ({ scannerSvc }: Pick<BillEditorSession, 'scannerSvc'>) =>
  scannerSvc.betweenCodes(() => new Promise((resolve) => setTimeout(resolve, EDITING_ENDS_MS)));
