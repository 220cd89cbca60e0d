/*
 * Loads the details of one goods and works out from them what its card shows. load() fills the one
 * private field, and the card is computed from it, undefined until the first answer is there.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { DateUtl } from '../../core/numbers/DateUtl';
import type { GoodsDetail } from '../editor/GoodsDetail';
import { GoodsApi } from '../GoodsApi';
import { asListed, type PricedGoods, salePriceText } from '../prices/salePriceOf';

/** The goods whose figures are shown, as their card has them. */
export class StatisticalGoodsStore {
  private goods?: GoodsDetail = undefined;

  constructor(readonly goodsId: number | string) {
    // A private field must be named in the type argument to be listed here. By reference is
    // enough, as load() replaces the details whole.
    makeAutoObservable<StatisticalGoodsStore, 'goods'>(this, { goods: observableRef });
  }

  async load() {
    const goods = await GoodsApi.fetchGoodsDetails(this.goodsId);
    // After an await the code no longer runs inside the action that load() began, so the change
    // needs its own.
    runInAction(() => {
      this.goods = goods;
    });
  }

  get card() {
    if (!this.goods) return undefined;
    const { spuCommonDto, spuExtraDto } = this.goods;
    const { name, code, marketDate } = spuCommonDto;
    const pictures = spuExtraDto.vxDocCaptions?.docId;
    const { getCoverFormDocVxCaption, getOrgFormDocVxCaption } = getUrlFromAllByHeight;
    return {
      name,
      code,
      marketDate: marketDate && DateUtl.dateStr(marketDate),
      price: salePriceText(asListed(spuCommonDto as PricedGoods)),
      ...(spuExtraDto.docId && {
        picture: getCoverFormDocVxCaption(pictures, 'h360')[0],
        pictures: getOrgFormDocVxCaption(pictures),
      }),
    };
  }
}
