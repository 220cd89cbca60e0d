import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';

/** Asks first, and tells what became of it. */
export async function removeRecord(name: string, remove: () => Promise<unknown>) {
  const message = t('deleteRecordConfirm', { name });
  if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
  try {
    await withLoading(remove);
    Toast.success(t('deleteSuccess'));
  } catch (error) {
    showError(error);
  }
}
