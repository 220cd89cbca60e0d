import { asyncConfirmAlert } from '../components/popup/asyncConfirmAlert';
import { PopupHost } from '../components/popup/PopupHost';
import { t } from '../core/texts/i18n';
import { getCurrentDuoContextChangeBlocker } from '../duo/DuoContextDraft';
import type { CodePackage } from '../platform/CodePackage';
import { codeUpdates } from '../platform/codeUpdates';
import { timers } from '../platform/timers';
import { isAtHome } from './isAtHome';

/** What was begun at home, such as a paper for the printer, is done by then. */
const QUIET_MS = 10_000;

let newer: CodePackage | undefined;
let isTold = false;
let stopWaiting = () => {};

const isUnsaved = () => Boolean(getCurrentDuoContextChangeBlocker());

const isQuiet = () => isAtHome() && !PopupHost.count().open && !isUnsaved();

/** To be called whenever another page is in front: at home nobody notices that it loads anew. */
export function renewWhenQuiet() {
  stopWaiting();
  if (!newer || !isQuiet()) return;
  const { shown } = PopupHost.count();
  const isStillQuiet = () => isQuiet() && PopupHost.count().shown === shown;
  stopWaiting = timers.start(QUIET_MS, async () => {
    if (!isStillQuiet()) return;
    // While the server can't be reached, a page that loads anew is gone.
    const isServed = await codeUpdates.check('').catch(() => undefined);
    if (isServed && isStillQuiet()) renewNow();
  });
}

/** Loads the newer page; what isn't saved is lost only after a question. */
export async function renewNow() {
  const question = { message: t('restartWithUnsaved'), showCancelBtn: true };
  if (isUnsaved() && !(await asyncConfirmAlert(question))) return;
  if (newer) await codeUpdates.install(newer);
}

/**
 * A browser's page may have stood open while its server got a newer version, and the parts of the old
 * one are gone there. Tells whether it is so; a page that says it itself needs no banner.
 */
export async function lookForNewerPage({ hasBanner = true } = {}) {
  if (!codeUpdates.isPage) return false;
  if (!newer) {
    newer = await codeUpdates.check('').catch(() => undefined);
    if (!newer) return false;
  }
  if (hasBanner && !isTold) {
    isTold = true;
    const { FlashNotice } = await import('../components/popup/FlashNotice');
    FlashNotice.info({ message: t('pageIsOld'), autoHide: false, onPress: renewNow });
  }
  renewWhenQuiet();
  return true;
}
