import { recorded } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import type { ChangedGoods } from './GoodBatchPriceAdjustDetailsStore';

const CLEARED = '0';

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
        .map(
          ({ label, ov, nv }) =>
            `${label}: ${recorded(ov, moneyText)} → ${recorded(nv, moneyText)}`,
        )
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
