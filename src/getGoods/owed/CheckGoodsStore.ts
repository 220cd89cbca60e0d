import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { RequestSvc } from '../../net/RequestSvc';
import { asRows, byOffset } from '../supplierPlatform';
import { loadOwedDetail, type OwedStyle, owedTable, withOwedShown } from './owedGoods';

/** What all suppliers together still have to send. */
export class CheckGoodsStore extends ListBaseStore<OwedStyle> {
  searchToken = '';

  constructor() {
    super();
    makeObservable<CheckGoodsStore, 'showOwed'>(this, {
      searchToken: observable,
      setSearchToken: action,
      showOwed: action,
    });
    this.cellKey = 'styleId';
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  override formData(): ListParams {
    const styleName = this.searchToken.trim();
    return styleName ? { styleName } : {};
  }

  async executeRequest(params: ListParams) {
    return asRows<OwedStyle>(await RequestSvc.loadCheckGoodsForOwe(byOffset(params)));
  }

  async toggleOwed(row: OwedStyle) {
    const { styleCode, styleId, epid, sn, dwIds, mpErpId, show } = row;
    if (show) return this.showOwed(styleCode, { show: false });
    const { data } = await loadOwedDetail({ epid, sn, dwIds, mpErpId, styleId });
    this.showOwed(styleCode, { show: true, ...owedTable(data?.rows ?? []) });
  }

  private showOwed(styleCode: string, shown: Partial<OwedStyle>) {
    this.datas = withOwedShown(this.datas, styleCode, shown);
  }
}
