import { makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { Toast } from '../../components/popup/Toast';
import { loadInBackground } from '../../core/loading/loadAgain';
import type { KZError } from '../../net/KZError';
import { type ChainSupplier, UpstreamSvc } from './UpstreamSvc';

/** The suppliers of an upstream, each with the one who stands for him in the shop's own books. */
export class WrUpstreamDetailStore extends ListBaseStore<ChainSupplier> {
  override cellKey = 'suppId';

  constructor(public wrUnicode: string) {
    super();
    makeObservable(this, { wrUnicode: observable });
  }

  override formData(): ListParams {
    return { ...super.formData(), chainUniCode: this.wrUnicode };
  }

  executeRequest(jsonParam: ListParams) {
    return UpstreamSvc.suppliers({ jsonParam });
  }

  /** True where another supplier may take his place. */
  async bindChangeCheck({ suppId }: ChainSupplier) {
    try {
      await UpstreamSvc.verifyUnBind({ suppId });
      return true;
    } catch (error) {
      const { message } = error as KZError;
      if (message) Toast.show(message);
      return undefined;
    }
  }

  async bind({ suppId }: ChainSupplier, localSuppId: number) {
    await UpstreamSvc.bind({ jsonParam: { chainUniCode: this.wrUnicode, suppId, localSuppId } });
    await loadInBackground(() => this.reload());
  }
}
