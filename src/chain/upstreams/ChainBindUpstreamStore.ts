import { makeObservable, observable, runInAction } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { WrUpstreamDetailStore } from './WrUpstreamDetailStore';

/** The suppliers of a chain: those for whom somebody stands in the shop's books, or the others. */
export class ChainBindUpstreamStore extends WrUpstreamDetailStore {
  boundFlag = 1;

  constructor(chainUniCode: string) {
    super(chainUniCode);
    makeObservable(this, { boundFlag: observable });
  }

  show(boundFlag: number) {
    runInAction(() => {
      this.boundFlag = boundFlag;
    });
    return this.reload();
  }

  override formData(): ListParams {
    return { ...super.formData(), boundFlag: this.boundFlag };
  }
}
