import { runInAction } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import { asRows, byOffset } from '../supplierPlatform';
import { OwedGoodsSvc } from './OwedGoodsSvc';
import { loadOwedDetail, type OwedStyle, turnOwed, withTurned } from './owedGoods';

/** What all suppliers together still have to send. */
export class CheckGoodsStore extends SearchedListStore<OwedStyle> {
  constructor() {
    super();
    this.cellKey = 'styleId';
  }

  override formData(): ListParams {
    const styleName = this.searchToken.trim();
    return styleName ? { styleName } : {};
  }

  async executeRequest(params: ListParams) {
    return asRows<OwedStyle>(await OwedGoodsSvc.owed(byOffset(params)));
  }

  async toggleOwed(row: OwedStyle) {
    const turned = await turnOwed(this.dataSource, row, ({ epid, sn, dwIds, mpErpId, styleId }) =>
      loadOwedDetail({ epid, sn, dwIds, mpErpId, styleId }),
    );
    runInAction(() => {
      this.rowsByKey = withTurned(this.rowsByKey, turned);
    });
  }
}
