import { SaveKey } from '../../core/SaveKey';
import type { MallPriceModel } from './MallPriceModel';
import { MallPriceRuleStore } from './MallPriceRuleStore';
import { mallApi } from './mallApi';

/** One of the mall's prices while it is being edited. */
export class MallPriceEditStore extends MallPriceRuleStore {
  private readonly saveKey = new SaveKey();

  constructor(readonly price: MallPriceModel) {
    super(price);
  }

  async save() {
    const { id, mallPriceTypeId, ver } = this.price;
    const jsonParam = { id, mallPriceTypeId, ...this.map };
    // Without its version a form goes over one that has arrived unheard.
    const reply = await this.saveKey.save((hashKey, savedId) =>
      mallApi.editMallPrice({ jsonParam: savedId ? jsonParam : { ...jsonParam, ver }, hashKey }),
    );
    this.isTouched = false;
    return reply;
  }
}
