/*
 * Opens the scanner, finds the sticker's code in what was read, asks the server about it and goes
 * to the page that fits. The caller supplies the operations and the route names, so different sets
 * of pages can share this one path.
 */
import { AppAlert } from '../components/popup/AppAlert';
import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { withLoading } from '../components/popup/withLoading';
import { jumpToScan } from '../components/scan/jumpToScan';
import { t } from '../core/texts/i18n';
import { ownedNavigation } from '../duo/ownedNavigation';
import type { ScreenProps } from '../navigation/ScreenProps';
import { stickerCodeIn } from './stickerAddress';
import type { StickerOperations } from './stickerOperations';

interface Ways {
  operations: StickerOperations;
  navigation: ScreenProps['navigation'];
  /** The pages where a new sticker is bound, and where one's own is set up. */
  bindRoute: string;
  detailsRoute: string;
}

async function open(code: string, { operations, navigation, bindRoute, detailsRoute }: Ways) {
  const owned = ownedNavigation(navigation);
  const { flag, name } = await withLoading(() => operations.get(code));
  // The order matters: any flag but 1 means the sticker is still to be bound, with or without a
  // name. At flag 1 the name decides, and without one the sticker counts as somebody else's.
  if (flag !== 1) owned.navigate(bindRoute, { code });
  else if (name) owned.navigate(detailsRoute, { code });
  else AppAlert.alert(t('stickerTaken'));
}

/** Scans a sticker: a new one is bound, one's own is opened. */
export function scanSticker(ways: Ways) {
  jumpToScan({
    params: {
      didReceivedData(scanned, done) {
        const code = stickerCodeIn(scanned);
        // The scanner is answered at once, before the server is asked, with true if the text held
        // no code.
        done(!code);
        // Nothing awaits this request, so it needs its own catch; the one at the end covers only
        // the jump to the scanner.
        if (code) open(code, ways).catch(showError);
        else Toast.show(t('stickerNotKnown'));
      },
    },
  }).catch(showError);
}
