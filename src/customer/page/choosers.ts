import { ActionSheet } from '../../components/popup/ActionSheet';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { stores } from '../../core/stores';
import { CustomerApiSvc } from '../CustomerApiSvc';
import type { ConfigItem } from './ConfigItem';
import { genderText, PriceTypeDefaultValue } from './CustomerPageConfig';

export interface Choice {
  name: string;
  value: Json;
}

function chooseFrom(item: ConfigItem, choices: Choice[]) {
  const options = choices.map(({ name }) => name);
  ActionSheet.showActionSheetWithOptions({ title: t(item.title), options }, (index) => {
    const { name, value } = choices[index];
    item.set(name, value);
  });
}

const genders = () => [1, 2].map((value) => ({ name: genderText(value), value }));

async function priceTypes(): Promise<Choice[]> {
  const { priceTypeStore } = stores;
  if (!priceTypeStore.availablePriceList.length) await priceTypeStore.getPriceItems();
  const known = priceTypeStore.availablePriceList.map(({ codeName, codeValue }) => ({
    ...{ name: codeName, value: codeValue },
  }));
  return [...known, { name: t('none'), value: PriceTypeDefaultValue }];
}

async function ranks(): Promise<Choice[]> {
  const { data } = await withLoading(() => CustomerApiSvc.ranks({ onlyExists: 0 }));
  return (data.rows ?? []).map(({ custRank, custRankName }) => ({
    ...{ name: custRankName, value: custRank },
  }));
}

/** What some properties of a customer can be. */
export const CHOICES: Record<string, () => Choice[] | Promise<Choice[]>> = {
  gender: genders,
  priceType: priceTypes,
  rank: ranks,
};

/** Offers what a row can be. */
export async function choose(item: ConfigItem) {
  try {
    chooseFrom(item, await CHOICES[item.key]());
  } catch (error) {
    showError(error as Error);
  }
}
