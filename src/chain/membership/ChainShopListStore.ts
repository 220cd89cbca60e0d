/*
 * Lists a chain's shops for one flag at a time. A change of flag goes through show, which also
 * reloads, while formData adds chain and flag to the request.
 */
import { makeObservable, observable, runInAction } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { type ChainShop, ChainSvc, JoinedFlag } from './ChainSvc';

/** The unit's shops in a chain, and those that wait for it. */
export class ChainShopListStore extends ListBaseStore<ChainShop> {
  override cellKey = 'shopId';
  override pageSize = 0;

  constructor(
    readonly chainUniCode: string,
    public joinedFlag: number = JoinedFlag.joined,
  ) {
    super();
    makeObservable(this, { joinedFlag: observable });
  }

  show(joinedFlag: number) {
    // The flag must change before the reload, since formData reads it from this field.
    runInAction(() => {
      this.joinedFlag = joinedFlag;
    });
    return this.reload();
  }

  override formData(): ListParams {
    return { chainUniCode: this.chainUniCode, joinedFlag: this.joinedFlag };
  }

  executeRequest(jsonParam: ListParams) {
    return ChainSvc.shops({ jsonParam });
  }
}
