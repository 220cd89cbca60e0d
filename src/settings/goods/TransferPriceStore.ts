import { makeAutoObservable } from 'mobx';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { ParameterStore } from '../ParameterStore';

const PURCHASE = '0';
const SALE = '1';

/** The price with which the shop's transfers begin. */
export class TransferPriceStore {
  private readonly parameters = new ParameterStore(['movesumprice']);
  private chosen?: string = undefined;

  constructor() {
    makeAutoObservable(this);
  }

  get isLoaded() {
    return this.parameters.isLoaded;
  }

  load() {
    return this.parameters.load();
  }

  get currPriceType() {
    return this.chosen ?? String(stores.commonStore.transferPriceType);
  }

  get options() {
    const { enableMultiplePrice } = stores.commonStore;
    const types = stores.priceTypeStore.availablePriceList
      .filter(({ codeValue }) => enableMultiplePrice || String(codeValue) === SALE)
      .map(({ codeValue, codeName }) => ({
        key: String(codeValue),
        title: enableMultiplePrice ? codeName : t('salePrice'),
      }));
    return [{ key: PURCHASE, title: t('purchasePrice') }, ...types];
  }

  /** What couldn't be saved stays chosen, to be tried again. */
  async choose(key: string) {
    this.chosen = key;
    await this.parameters.save({ movesumprice: key });
  }
}
