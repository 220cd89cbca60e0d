import { action, makeObservable, observable } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import { operation, type Rows } from '../../net/operation';

interface WaitingSku {
  colorId: number;
  sizeId: number;
  totalNum: number;
  unDeliverNum: number;
  vxCaption?: { colorId?: string; sizeId?: string };
}

export interface WaitingStyle {
  tenantSpuId: number;
  code: string;
  name: string;
  docId: string;
  totalNum: number;
  unDeliverNum: number;
  skus: WaitingSku[];
}

/** What one supplier still has to bring. */
export interface WaitingSupplier {
  id: number;
  provider: string;
  totalNum: number;
  unDeliverNum: number;
  details: WaitingStyle[];
}

export type WaitingOrder = 'totalNum' | 'unDeliverNum';

const list = operation<Rows<WaitingSupplier>>('vx-rofa-waitStorageGoods');

/** Goods that were ordered and haven't come, by supplier. */
export class WaitPutInStorageStore extends SearchedListStore<WaitingSupplier> {
  orderBy: WaitingOrder = 'unDeliverNum';
  isAscending = false;
  /** The styles whose colours and sizes are listed, by supplier and style. */
  readonly open = observable.set<string>();

  constructor() {
    super();
    makeObservable(this, {
      orderBy: observable,
      isAscending: observable,
      sort: action,
      toggle: action,
    });
  }

  /** Another order begins with the greatest; the same one turns round. */
  sort(by: WaitingOrder) {
    this.isAscending = this.orderBy === by && !this.isAscending;
    this.orderBy = by;
  }

  toggle(key: string) {
    if (!this.open.delete(key)) this.open.add(key);
  }

  override formData(): ListParams {
    const { searchToken, orderBy, isAscending } = this;
    const order = `${orderBy} ${isAscending ? 'asc' : 'desc'}`;
    return { jsonParam: { searchToken, orderBy: order } };
  }

  executeRequest(params: ListParams) {
    return list(params);
  }
}
