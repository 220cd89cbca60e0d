import { stores } from '../../core/stores';
import { MallPriceRuleStore } from './MallPriceRuleStore';

/** The shop's standard mall price. */
export class NewMallPriceEditStore extends MallPriceRuleStore {
  constructor() {
    super(stores.priceTypeStore.mallPriceItem);
  }

  async save() {
    const reply = await stores.priceTypeStore.saveMallPrice(this.map);
    this.isTouched = false;
    return reply;
  }
}
