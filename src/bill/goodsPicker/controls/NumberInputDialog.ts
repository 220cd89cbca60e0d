import { type PromptConfig, PromptInputDialog } from '../../../components/popup/PromptInputDialog';
import { Toast } from '../../../components/popup/Toast';
import { NumberUtl } from '../../../core/numbers/NumberUtl';
import { t } from '../../../core/texts/i18n';
import { numberKeyboard } from '../../../platform/numberKeyboard';

interface Options extends Omit<PromptConfig, 'onConfirm'> {
  /** Gets the entry as it was typed, or the number 0 for an empty one. */
  onConfirm?: (value: string | number) => void;
  maxNumber?: number | string;
  minNumber?: number | string;
  /** An empty entry counts as 0. */
  emptyToZero?: boolean;
}

const RANGE_SECONDS = 2;

/** Asks for a number and hands on only one that the caller can take. */
export const NumberInputDialog = {
  show(options: Options): void {
    const {
      onConfirm,
      allowNegative = false,
      maxNumber = '2147483647',
      minNumber = '-2147483646',
      emptyToZero = false,
      keyboardType = 'numeric',
      ...prompt
    } = options;

    PromptInputDialog.show({
      ...prompt,
      keyboardType: allowNegative ? numberKeyboard : keyboardType,
      onConfirm(text) {
        if (!text && emptyToZero) return onConfirm?.(0);
        if (!NumberUtl.isNumber(text)) return Toast.show(t('pleaseInputNumber'));
        const value = Number(text);
        if (value < Number(minNumber) || value > Number(maxNumber)) {
          const message = t('pleaseInputCustomNumber', { minNumber, maxNumber });
          return Toast.show(message, RANGE_SECONDS);
        }
        if (!allowNegative && value < 0) return Toast.show(t('please_enter_positive_number'));
        onConfirm?.(text);
      },
    });
  },
};
