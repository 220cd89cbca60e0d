import { useRef } from 'react';
import { endEditing } from '../components/form/endEditing';
import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { withLoading } from '../components/popup/withLoading';
import { t } from '../core/texts/i18n';
import { useDuoNewbieActivity } from '../duo/useDuoNewbieActivity';
import type { ScreenProps } from '../navigation/ScreenProps';

/** Saves a page with what was typed last, once however often it is pressed, and closes it then. */
export function useSaveAndClose(
  navigation: ScreenProps['navigation'],
  save: () => Promise<unknown>,
): () => Promise<void> {
  const page = useDuoNewbieActivity();
  const isSaving = useRef(false);
  return async () => {
    await endEditing();
    if (isSaving.current) return;
    isSaving.current = true;
    try {
      await withLoading(save, t('isSaving'));
      Toast.success(t('saveSuccess'));
      if (page.valid()) navigation.goBack();
    } catch (error) {
      if (page.valid()) showError(error);
    } finally {
      isSaving.current = false;
    }
  };
}
