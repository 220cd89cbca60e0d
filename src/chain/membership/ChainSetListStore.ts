import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { type Chain, ChainSvc } from './ChainSvc';

/** The chains to which the unit's shops belong, or would like to belong. */
export class ChainSetListStore extends ListBaseStore<Chain> {
  override cellKey = 'chainUniCode';

  executeRequest(jsonParam: ListParams) {
    return ChainSvc.chains({ jsonParam });
  }

  /** Whether the unit has applied for a chain, and waits. */
  checkChainState(chainUniCode: string) {
    return ChainSvc.hasApplied({ jsonParam: { chainUniCode } });
  }
}
