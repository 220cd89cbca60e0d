import { action, computed, makeObservable, observable } from 'mobx';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { type General, Generals } from '../../core/rights/Generals';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import { CheckApi } from './CheckApi';
import {
  type CheckPlan,
  CheckPlanOptions,
  type CheckScope,
  type CheckType,
  PlanState,
  scopeOfPlan,
} from './checkPlans';

/** The lists of entries that can narrow a plan. */
export type ScopeKind = 'class' | 'brand' | 'supp' | 'season';

interface ScopeList {
  title: TextKey;
  /** What the server calls it. */
  field: string;
  general?: General;
}

export const scopeLists: Record<ScopeKind, ScopeList> = {
  class: { title: 'class', field: 'spuClassIds' },
  brand: { title: 'brand', field: 'spuBrandIds', general: Generals.brand },
  supp: { title: 'provider', field: 'spuSuppIds', general: Generals.provider },
  season: { title: 'season', field: 'spuSeasonIds' },
};

const { byAll, byClass, byBrand, byProvider, bySeason, byMix, byDressCode } = CheckPlanOptions;

/** The types in the order in which they are offered, each with the lists that it needs. */
const KINDS: [CheckType, ScopeKind[]][] = [
  [byAll, []],
  [byClass, ['class']],
  [byBrand, ['brand']],
  [byProvider, ['supp']],
  [bySeason, ['season']],
  [byMix, ['class', 'brand', 'supp']],
  [byDressCode, []],
];

const maySee = (kind: ScopeKind) => {
  const { general } = scopeLists[kind];
  return !general || stores.commonStore.hasGeneralPermission(general);
};

/** Whether all goods of a scope are to be counted under a plan. */
function takesIn(plan: CheckPlan, asked: Partial<CheckPlan>) {
  if (Number(plan.checkType) === byDressCode) return false;
  const wanted = Object.entries(scopeOfPlan(asked));
  const limits = scopeOfPlan(plan);
  return wanted.every(([list, ids]) => {
    const limit = limits[list as keyof CheckScope];
    return !limit.length || (ids.length > 0 && ids.every((id: string) => limit.includes(id)));
  });
}

/** A plan that is being made. */
export class CheckPlanEditorStore {
  checkType?: CheckType = undefined;
  /** The names of the chosen entries by the identity that goods have of them. */
  readonly chosen: Record<ScopeKind, Map<string, string>> = {
    class: observable.map(),
    brand: observable.map(),
    supp: observable.map(),
    season: observable.map(),
  };
  private readonly saveKey = new SaveKey('check plan');

  constructor() {
    makeObservable(this, {
      checkType: observable,
      kinds: computed,
      isEmptyForm: computed,
      onCheckModelChanged: action,
      choose: action,
    });
  }

  get types() {
    return KINDS.filter(([, kinds]) => kinds.every(maySee)).map(([type]) => type);
  }

  get kinds(): ScopeKind[] {
    return KINDS.find(([type]) => type === this.checkType)?.[1] ?? [];
  }

  /** Nothing says yet what is to be counted. */
  get isEmptyForm() {
    const { checkType, kinds, chosen } = this;
    return (
      checkType === undefined || (kinds.length > 0 && kinds.every((kind) => !chosen[kind].size))
    );
  }

  onCheckModelChanged(checkType: CheckType) {
    this.checkType = checkType;
  }

  choose(kind: ScopeKind, entries: Map<string, string>) {
    const list = this.chosen[kind];
    list.clear();
    for (const [id, name] of entries) list.set(id, name);
  }

  private get scopes(): Partial<CheckPlan> {
    return Object.fromEntries(
      this.kinds.map((kind) => [scopeLists[kind].field, [...this.chosen[kind].keys()]]),
    );
  }

  /** The plan under which others count these goods already, or the same person did yesterday. */
  async findOpen() {
    // The same save goes on and tells which plan it has made.
    if (this.checkType === byDressCode || this.saveKey.isInDoubt) return undefined;
    const { data } = await CheckApi.fetchCheckPlanList({
      pageNo: 1,
      pageSize: 0,
      wrapper: true,
      jsonParam: { shopId: stores.commonStore.shopId, flag: PlanState.open },
    });
    return data.rows?.find((plan) => takesIn(plan, this.scopes));
  }

  async save() {
    const { shopId, unitId } = stores.commonStore;
    const { checkType, scopes } = this;
    const plan = { shopId, unitId, invId: shopId, checkType, ...scopes };
    const { data } = await this.saveKey.save((hashKey) =>
      CheckApi.saveCheckPlan({ jsonParam: { ...plan, hashKey } }),
    );
    EventBus.emit(EventTypes.SYNC_CHECK_PLAN_LIST);
    return data;
  }
}
