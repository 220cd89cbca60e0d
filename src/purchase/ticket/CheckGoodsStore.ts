/*
 * Feeds a paged list from ReceiptSuppSvc.checkGoods, with the search text as the one filter it
 * adds.
 */
import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { type CheckedGoods, ReceiptSuppSvc } from './ReceiptSuppSvc';

/** What suppliers sent in three months, beside what of it came in. */
export class CheckGoodsStore extends ListBaseStore<CheckedGoods> {
  searchToken = '';

  constructor() {
    super();
    makeObservable(this, { searchToken: observable, setSearchToken: action });
  }

  /**
   * Changes the token only; the caller has to reload for the list to follow.
   */
  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  /**
   * '  milk ' gives { searchToken: 'milk' }; blanks alone leave the filter out.
   */
  override formData(): ListParams {
    return this.searchToken ? { searchToken: this.searchToken } : {};
  }

  executeRequest(params: ListParams) {
    return ReceiptSuppSvc.checkGoods(params);
  }
}
