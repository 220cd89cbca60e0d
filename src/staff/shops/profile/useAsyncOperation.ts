import { useCallback } from 'react';
import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { t } from '../../../core/texts/i18n';

interface Options<Result> {
  successMessage?: string;
  errorTitle?: string;
  onSuccess?: (result: Result) => void;
  onError?: (error: Error) => void;
  onFinally?: () => void;
  /** `false` hands the error on. */
  suppressError?: boolean;
  /** `false` leaves it to the caller to say what went wrong. */
  autoAlert?: boolean;
}

/** Runs what a button starts: shows that it goes on, that it was done, or why not. */
export function useAsyncOperation() {
  const executeWithToast = useCallback(
    async <Result>(operation: () => Promise<Result>, options: Options<Result> = {}) => {
      const { successMessage, errorTitle, suppressError = true, autoAlert = true } = options;
      Toast.loading();
      try {
        const result = await operation();
        Toast.success(successMessage || t('operateSuccess'));
        try {
          options.onSuccess?.(result);
        } catch (error) {
          // The operation is done: told as a failure, it would be done twice.
          showError(error as Error);
        }
        return result;
      } catch (error) {
        const { message } = error as Error;
        if (autoAlert) {
          Toast.dismiss(() =>
            errorTitle ? AppAlert.alert(errorTitle, message) : AppAlert.alert(message),
          );
        }
        options.onError?.(error as Error);
        if (!suppressError) throw error;
        return null;
      } finally {
        options.onFinally?.();
      }
    },
    [],
  );
  return { executeWithToast };
}
