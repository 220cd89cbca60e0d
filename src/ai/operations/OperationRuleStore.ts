import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { type TextKey, t } from '../../core/i18n';
import { saveParameter } from '../../core/saveParameter';
import type { MessageSubType } from '../../message/suggestionKinds';
import { isRefill, RefillBy, ReplenishmentType } from '../../statistics/tags/smartTagRule';
import { OperationsSvc, type Strategy } from './OperationsSvc';

type Days = Exclude<keyof Strategy, 'replenishmentRule'>;

const MOST: Record<Days, [days: number, fault: TextKey]> = {
  planSalesDays: [99, 'planDaysFault'],
  salesWarningDays: [9999, 'wholeDaysOnly'],
  unsalableWarningDays: [9999, 'wholeDaysOnly'],
  actPreSetDays: [365, 'offerDaysFault'],
};

const NOTHING: Strategy = {
  planSalesDays: 0,
  replenishmentRule: { type: ReplenishmentType.ByPlannedSales },
  salesWarningDays: 0,
  unsalableWarningDays: 0,
  actPreSetDays: 0,
};

/** By which days goods are proposed to be ordered, sent back, moved and put on offer. */
export class OperationRuleStore {
  rule = NOTHING;
  isLoaded = false;
  private stored = NOTHING;

  constructor(private readonly type: MessageSubType) {
    makeObservable<OperationRuleStore, 'stored'>(this, {
      rule: observableRef,
      isLoaded: observable,
      stored: observableRef,
      changes: computed,
    });
  }

  async load() {
    const rule = { ...NOTHING, ...(await OperationsSvc.strategy(this.type)) };
    runInAction(() => {
      this.rule = rule;
      this.stored = rule;
      this.isLoaded = true;
    });
  }

  /** Takes a changed part over; days that can't be are refused. */
  change(part: Partial<Strategy>) {
    for (const [name, [most, fault]] of Object.entries(MOST)) {
      const days = part[name as Days];
      const isRight = days === undefined || (Number.isInteger(days) && days >= 1 && days <= most);
      if (!isRight) throw new Error(t(fault));
    }
    const { refillBy, refillNum = 0 } = part.replenishmentRule ?? {};
    if (refillBy === RefillBy.Num && !isRefill(refillNum)) throw new Error(t('refillNumFault'));
    runInAction(() => {
      this.rule = { ...this.rule, ...part };
    });
  }

  get changes(): Partial<Strategy> {
    const isNew = ([name, value]: [string, unknown]) =>
      JSON.stringify(value) !== JSON.stringify(this.stored[name as keyof Strategy]);
    return Object.fromEntries(Object.entries(this.rule).filter(isNew));
  }

  get hasChanges() {
    return Object.keys(this.changes).length > 0;
  }

  /** Only what was changed: each part asks for a right of its own. */
  async save() {
    const { unsalableWarningDays, ...others } = this.changes;
    if (unsalableWarningDays) {
      await saveParameter('unsalable_warning_days', unsalableWarningDays);
      runInAction(() => {
        this.stored = { ...this.stored, unsalableWarningDays };
      });
    }
    if (!Object.keys(others).length) return;
    await OperationsSvc.saveStrategy({ jsonParam: { operationType: this.type, ...others } });
    runInAction(() => {
      this.stored = { ...this.stored, ...others };
    });
  }
}
