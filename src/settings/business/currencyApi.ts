import { operation, type Rows } from '../../net/operation';

export interface Currency {
  abbr: string;
  name: string;
  symbol: string;
}

const saveCurrency = operation('vx-config-currency-save');

/** The currencies in which a unit can reckon. */
export const currencyApi = {
  currencyList: operation<Rows<Currency>>('vx-config-currency-list'),
  saveCurrency: (abbr: string) => saveCurrency({ jsonParam: { abbr } }),
};
