import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { withLoading } from '../components/popup/withLoading';
import { captureSession } from '../core/loading/captureSession';
import { t } from '../core/texts/i18n';

/** Saves, and says what came of it. Gives true when it is saved. */
export async function saveSetting(save: () => Promise<unknown>): Promise<boolean> {
  const isSameSession = captureSession();
  try {
    await withLoading(save);
    // Whoever works in another shop by now has asked for nothing.
    if (isSameSession()) Toast.success(t('saveSuccess'));
    return true;
  } catch (error) {
    if (isSameSession()) showError(error);
    return false;
  }
}
