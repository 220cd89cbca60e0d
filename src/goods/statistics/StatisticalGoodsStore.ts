import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { moneyText } from '../../core/texts/moneyText';
import type { GoodsDetail } from '../editor/GoodsDetail';
import { GoodsApi } from '../GoodsApi';
import { soldPrice } from '../prices/soldPrice';

/** The goods whose figures are shown, as their card has them. */
export class StatisticalGoodsStore {
  private goods?: GoodsDetail = undefined;

  constructor(readonly goodsId: number | string) {
    makeAutoObservable<StatisticalGoodsStore, 'goods'>(this, { goods: observableRef });
  }

  async load() {
    const goods = await GoodsApi.fetchGoodsDetails(this.goodsId);
    runInAction(() => {
      this.goods = goods;
    });
  }

  get card() {
    if (!this.goods) return undefined;
    const { spuCommonDto, spuExtraDto } = this.goods;
    const { name, code, marketDate } = spuCommonDto;
    const type = stores.commonStore.sellingPriceType;
    const pictures = spuExtraDto.vxDocCaptions?.docId;
    const { getCoverFormDocVxCaption, getOrgFormDocVxCaption } = getUrlFromAllByHeight;
    return {
      name,
      code,
      marketDate: marketDate && DateUtl.dateStr(marketDate),
      price: PermissionSvc.hasPermission(Features.goods[`stdprice${type as 1}`])
        ? moneyText(soldPrice(spuCommonDto, type, type))
        : HIDDEN,
      ...(spuExtraDto.docId && {
        picture: getCoverFormDocVxCaption(pictures, 'h360')[0],
        pictures: getOrgFormDocVxCaption(pictures),
      }),
    };
  }
}
