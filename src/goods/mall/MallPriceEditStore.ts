import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import type { MallPriceMap } from '../props/GoodsPropsAdjustApi';
import { MallPriceModel } from './MallPriceModel';
import { MallPriceRuleStore } from './MallPriceRuleStore';
import { mallApi } from './mallApi';

type PriceForm = Required<MallPriceMap> & Pick<MallPriceModel, 'id' | 'ver' | 'mallPriceTypeId'>;

/** One of the mall's prices while it is being edited. */
export class MallPriceEditStore extends MallPriceRuleStore {
  private readonly record = new SharedRecord<PriceForm, unknown>({
    send: (form, hashKey) => mallApi.editMallPrice({ jsonParam: form, hashKey }),
    readAnew: () => this.readAnew(),
    textOf: fieldTexts(
      { addition: 'amountAdded' },
      { localPriceTypeId: 'priceSel', percentage: 'ratio', pricedec: 'roundMallPrice' },
    ),
  });

  constructor(readonly price: MallPriceModel) {
    super(price);
    this.record.opened(this.form);
  }

  private get form(): PriceForm {
    const { id, mallPriceTypeId, ver } = this.price;
    return { id, mallPriceTypeId, ver, ...this.map };
  }

  private async readAnew() {
    const { data } = await mallApi.loadMallPriceDetail({ id: this.price.id, wrapper: true });
    return new MallPriceEditStore(new MallPriceModel(data ?? {})).form;
  }

  async save() {
    const reply = await this.record.save(this.form);
    this.isTouched = false;
    return reply;
  }
}
