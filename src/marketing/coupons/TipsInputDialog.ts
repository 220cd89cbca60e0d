import type { KeyboardTypeOptions } from 'react-native';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { t } from '../../core/texts/i18n';

interface Options {
  title: string;
  subTitle?: string;
  placeholder?: string;
  defaultValue?: string;
  keyboardType?: KeyboardTypeOptions;
  /** An empty text can't be confirmed. */
  confirmEmptyCheck?: boolean;
  /** Says why a text can't be taken. */
  onInputCheck?: (text: string) => string | undefined;
  onConfirm: (text: string) => void;
}

/** Asks for one line, which is handed on only when it is right. */
export const TipsInputDialog = {
  show({ placeholder, defaultValue, confirmEmptyCheck, onInputCheck, ...options }: Options) {
    PromptInputDialog.show({
      ...options,
      hint: placeholder,
      defaultText: defaultValue,
      findFault(text) {
        if (confirmEmptyCheck && !text.trim()) return placeholder || t('pleaseInput');
        return text ? onInputCheck?.(text) : undefined;
      },
    });
  },
};
