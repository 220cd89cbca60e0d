import { type PromptConfig, PromptInputDialog } from '../../../components/popup/PromptInputDialog';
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

/** Asks for a number until the caller can take it. */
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
      findFault(text) {
        if (!text && emptyToZero) return undefined;
        if (!NumberUtl.isNumber(text)) return t('pleaseInputNumber');
        const value = Number(text);
        if (value < Number(minNumber) || value > Number(maxNumber)) {
          return t('pleaseInputCustomNumber', { minNumber, maxNumber });
        }
        return allowNegative || value >= 0 ? undefined : t('please_enter_positive_number');
      },
      onConfirm: (text) => onConfirm?.(text || 0),
    });
  },
};
