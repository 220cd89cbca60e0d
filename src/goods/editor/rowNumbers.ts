import { NumberUtl } from '../../core/numbers/NumberUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { GoodsItemConfigModel } from './GoodsItemConfigModel';

type NumberRow = Pick<
  GoodsItemConfigModel,
  'key' | 'numberMinLimit' | 'numberMaxLimit' | 'enableFloat'
>;

/** The number that a row keeps of what was typed; nothing for an empty row. */
export function takenNumber(text: string, { enableFloat }: NumberRow): number | undefined {
  if (!NumberUtl.isNumber(text)) return undefined;
  const number = NumberUtl.toFixed(text, stores.commonStore.priceScale);
  return enableFloat ? number : Math.ceil(number);
}

/** Says why the row can't take a text. */
export function checkNumber(text: string, item: NumberRow): string | undefined {
  if (text === '') return undefined;
  const number = takenNumber(text, item);
  if (number === undefined) return t('inputNumberType');
  const { numberMinLimit = 0, numberMaxLimit = Number.MAX_SAFE_INTEGER } = item;
  if (number < numberMinLimit || number > numberMaxLimit) {
    return t('pleaseInputMinToMax', { numberMinLimit, numberMaxLimit });
  }
  const { salesWarningDays } = stores.commonStore;
  const isShort = item.key === 'saleCycle' && number > 0 && salesWarningDays > number;
  return isShort ? t('salesDaysLessWarnDays') : undefined;
}
