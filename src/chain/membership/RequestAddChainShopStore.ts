import { action, computed, makeObservable, observable } from 'mobx';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../components/list/ListBaseStore';
import { Ticked } from '../../components/list/Ticked';
import { refreshUpstreams } from '../refreshUpstreams';
import { type ChainShop, ChainSvc, JoinedFlag } from './ChainSvc';

/** The unit's shops that aren't in a chain yet, and which of them the owner lets join. */
export class RequestAddChainShopStore extends ListBaseStore<ChainShop> {
  override cellKey = 'shopId';
  override pageSize = 0;
  readonly ticked = new Ticked<ChainShop>(({ shopId }) => shopId);
  /** What the owner has typed; it outlives a reload, as the ticks do. */
  private readonly names = observable.map<number, string>();
  private isTicked = false;

  constructor(
    readonly chainUniCode = '',
    readonly rofaName = '',
    /** Those that wait for the chain already. */
    readonly waitJoinShops: readonly Pick<ChainShop, 'shopId'>[] = [],
  ) {
    super();
    makeObservable(this, { selectedShops: computed, editShopName: action });
  }

  override get dataSource(): ChainShop[] {
    return Array.from(this.rowsByKey.values(), (shop) => ({
      ...shop,
      shopName: this.names.get(shop.shopId) ?? shop.shopName,
    }));
  }

  get selectedShops() {
    return this.dataSource.filter((shop) => this.ticked.has(shop));
  }

  /** Whom the owner has taken back. Others may have been asked for on another phone since. */
  private get withdrawnIds() {
    const waited = new Set(this.waitJoinShops.map(({ shopId }) => shopId));
    return this.dataSource
      .filter((shop) => waited.has(shop.shopId) && !this.ticked.has(shop))
      .map(({ shopId }) => shopId);
  }

  editShopName({ shopId }: ChainShop, name: string) {
    if (name.trim()) this.names.set(shopId, name.trim());
  }

  override formData(): ListParams {
    return { chainUniCode: this.chainUniCode, joinedFlag: JoinedFlag.outside };
  }

  executeRequest(jsonParam: ListParams) {
    return ChainSvc.shops({ jsonParam });
  }

  override dealResponse(response: ListResponse<ChainShop>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    if (this.isTicked) return;
    this.isTicked = true;
    this.tickShops(this.firstShops);
  }

  protected get firstShops() {
    return this.waitJoinShops.map(({ shopId }) => shopId);
  }

  protected tickShops(shopIds: readonly number[]) {
    this.ticked.clear();
    this.ticked.toggleAll(this.dataSource.filter(({ shopId }) => shopIds.includes(shopId)));
  }

  /** Tells whether they belong to the chain now, or wait for it. */
  async confirmJoin() {
    const { chainUniCode, rofaName } = this;
    const shops = this.selectedShops.map((shop) => ({ ...shop, isSelected: true }));
    const jsonParam = { chainUniCode, rofaName, shops, withdrawnIds: this.withdrawnIds };
    const { data } = await ChainSvc.join({ jsonParam });
    const isJoined = Boolean(data?.isJoined);
    if (isJoined) await refreshUpstreams();
    return isJoined;
  }
}
