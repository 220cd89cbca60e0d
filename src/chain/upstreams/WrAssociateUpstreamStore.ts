import { withConsent } from '../../bill/refund/withConsent';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { type UpstreamLink, UpstreamSvc } from './UpstreamSvc';

/** The wholesalers to whom the shop is linked. */
export class WrAssociateUpstreamStore extends ListBaseStore<UpstreamLink> {
  override cellKey = 'chainUniCode';

  executeRequest(jsonParam: ListParams) {
    return UpstreamSvc.links({ jsonParam });
  }

  /** Ends a link; true once it is gone. */
  async unbindHandler(chainUniCode: string) {
    try {
      await withConsent((consent) =>
        withLoading(() => UpstreamSvc.unlink({ jsonParam: { chainUniCode, consent } })),
      );
    } catch (error) {
      showError(error);
      return;
    } finally {
      // After a failure too: perhaps only the answer was lost.
      stores.wrCommonStore?.fetchIsWrConnected();
    }
    return true;
  }
}
