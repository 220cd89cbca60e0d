/*
 * Lists bills through ReceiptListStore with allDeliveries set in the request, and turns its
 * sections into days whose rows carry totalSum and search highlights.
 */
import { computed, makeObservable } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { ReceiptListStore } from '../../purchase/ticket/ReceiptListStore';
import { withHighlights } from '../highlights';

/** The wholesalers' bills to the shop, by day. */
export class DiaryStore extends ReceiptListStore {
  constructor() {
    super();
    makeObservable(this, { days: computed });
  }

  override setSearchToken(text: string) {
    this.searchToken = text;
  }

  override formData(): ListParams {
    // Spread first, so that this allDeliveries wins over one from the parent.
    return { ...super.formData(), allDeliveries: 1 };
  }

  get days() {
    // The amount changes its name on the way: a row with totalMoney 50 comes out with totalSum 50
    // and no totalMoney.
    return this.sections.map(({ key, data }) => ({
      key,
      data: data.map(({ totalMoney: totalSum, ...row }) =>
        withHighlights({ ...row, totalSum }, this.searchToken),
      ),
    }));
  }
}
