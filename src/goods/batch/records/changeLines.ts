import { NumberUtl } from '../../../core/numbers/NumberUtl';
import { t } from '../../../core/texts/i18n';
import { amountText } from '../../../core/texts/moneyText';
import type { ChangedGoods } from './GoodBatchPriceAdjustDetailsStore';

const CLEARED = '0';

const priceText = (price: number | string) =>
  NumberUtl.isNumber(price) ? amountText(Number(price)) : price;

/** What the goods had and have, a line for each value. */
export function changeLines({
  changedDataProps,
  originValue = '',
  oldValue,
  newValue,
}: ChangedGoods) {
  if (changedDataProps?.length) {
    return [
      changedDataProps
        .map(({ label, ov, nv }) => `${label}: ${priceText(ov)} -> ${priceText(nv)}`)
        .join('; '),
    ];
  }
  if (originValue.includes(',')) {
    const [lower, upper] = originValue.split(',');
    return [
      [t('invWarnLower'), lower],
      [t('invWarnUpper'), upper],
    ].flatMap(([name, bound]) =>
      bound ? `${name}  ===>  ${bound === CLEARED ? t('clear') : bound}` : [],
    );
  }
  return oldValue === undefined && newValue === undefined
    ? []
    : [`${oldValue || t('notSet')}  ===>  ${newValue || t('notSet')}`];
}
