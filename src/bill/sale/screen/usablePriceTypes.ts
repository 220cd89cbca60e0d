import { mayUsePriceType } from '../../../core/rights/mayUsePriceType';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';

export const usablePriceTypes = () =>
  stores.priceTypeStore.availablePriceList.filter(({ codeValue }) => mayUsePriceType(codeValue));

export function priceTypeTitle(code: number | string) {
  const type = stores.priceTypeStore.availablePriceList.find(
    ({ codeValue }) => String(codeValue) === String(code),
  );
  return type?.codeName ?? t('defaultPrice');
}
