import { mayUsePriceType } from '../../core/rights/mayUsePriceType';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { genderText, PriceTypeDefaultValue } from './CustomerPageConfig';

export interface Choice {
  name: string;
  value: number;
}

const genders = async () => [1, 2].map((value) => ({ name: genderText(value), value }));

/** Nobody gives a customer a price at which he may not sell himself. */
async function priceTypes(): Promise<Choice[]> {
  const { priceTypeStore } = stores;
  if (!priceTypeStore.availablePriceList.length) await priceTypeStore.getPriceItems();
  const known = priceTypeStore.availablePriceList
    .filter(({ codeValue }) => mayUsePriceType(codeValue))
    .map(({ codeName, codeValue }) => ({ name: codeName, value: codeValue }));
  return [...known, { name: t('none'), value: PriceTypeDefaultValue }];
}

async function ranks(): Promise<Choice[]> {
  const { data } = await CustomerApiSvc.ranks({ onlyExists: 0 });
  return (data.rows ?? []).map(({ custRank, custRankName }) => ({
    name: custRankName,
    value: custRank,
  }));
}

/** What some properties of a customer can be. */
export const CHOICES: Record<string, () => Promise<Choice[]>> = {
  gender: genders,
  priceType: priceTypes,
  rank: ranks,
};
