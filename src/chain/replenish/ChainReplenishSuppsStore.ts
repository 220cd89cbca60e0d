import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { type Upstream, upstreamGoodsApi } from '../upstreamGoodsApi';

/** The upstream whose goods the list shows. */
export class ChainReplenishSuppsStore {
  curSelectedSupp: Partial<Upstream> = {};
  /** Nothing until they are read. */
  upstreams?: readonly Upstream[] = undefined;

  constructor() {
    makeAutoObservable(this, { curSelectedSupp: observableRef, upstreams: observableRef });
  }

  handleSelect(supp: Upstream) {
    this.curSelectedSupp = supp;
  }

  async load(isWr: boolean) {
    const upstreams = await upstreamGoodsApi.upstreams(isWr);
    runInAction(() => {
      this.upstreams = upstreams;
      if (!this.curSelectedSupp.id && upstreams[0]) this.handleSelect(upstreams[0]);
    });
  }
}
