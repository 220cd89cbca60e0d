import { ListBaseStore } from '../../components/list/ListBaseStore';
import { type AutoRule, type AutoRuleKind, multiPointsApi } from './multiPointsApi';

export interface AutoRuleCard {
  kind: AutoRuleKind;
  /** Missing before it is set up. */
  rule?: AutoRule;
}

const KINDS: AutoRuleKind[] = ['birthday', 'memberDay'];

/** The multiples that come by themselves. */
export class AutoIssueBirthPointsStore extends ListBaseStore<AutoRuleCard> {
  override cellKey = 'kind';

  async executeRequest() {
    const { data } = await multiPointsApi.autoRules();
    return {
      data: { rows: KINDS.map((kind) => ({ kind, rule: data[kind] })), total: KINDS.length },
    };
  }
}
