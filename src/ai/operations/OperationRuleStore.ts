/*
 * Reads a strategy, takes edits into a local copy and saves the changed parts. load() gives the
 * same rule to the page and to the shared setting, which later tells what has changed and calls
 * send() with it. change() is the gate for edits: it checks them before the rule is replaced.
 */
import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { saveParameter } from '../../core/parameters/saveParameter';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { type TextKey, t } from '../../core/texts/i18n';
import { refillTexts } from '../../statistics/tags/SmartTagSettingStore';
import { isRefill, RefillBy, ReplenishmentType } from '../../statistics/tags/smartTagRule';
import { OperationsSvc, type Strategy } from './OperationsSvc';
import type { SuggestionKind } from './suggestionKinds';

type Days = Exclude<keyof Strategy, 'replenishmentRule'>;

/**
 * The highest number of days for each field and the text shown if it is exceeded. The lowest is 1
 * for all of them and stands in change().
 */
const MOST: Record<Days, [days: number, fault: TextKey]> = {
  planSalesDays: [99, 'planDaysFault'],
  salesWarningDays: [9999, 'wholeDaysOnly'],
  unsalableWarningDays: [9999, 'wholeDaysOnly'],
  actPreSetDays: [365, 'offerDaysFault'],
};

/**
 * Stands in until the rule is loaded, then fills in fields that the server's answer leaves out.
 * Its zeros are no valid entries: change() would refuse them.
 */
const NOTHING: Strategy = {
  planSalesDays: 0,
  replenishmentRule: { type: ReplenishmentType.ByPlannedSales },
  salesWarningDays: 0,
  unsalableWarningDays: 0,
  actPreSetDays: 0,
};

/** By which days goods are proposed to be ordered, sent back, moved and put on offer. */
export class OperationRuleStore {
  /**
   * Observed by reference only, so an edit has to put a new object here; changing a field in place
   * would redraw nothing.
   */
  rule = NOTHING;
  isLoaded = false;
  private readonly setting = new SharedSetting<Strategy>({
    readAnew: () => this.read(),
    // The whole rule is ignored in favour of the changes, as sending unchanged parts could ask for
    // rights the user lacks.
    send: (_rule, changes) => this.send(changes),
    textOf: fieldTexts(
      {
        planSalesDays: 'planDays',
        salesWarningDays: 'returnAndMove',
        unsalableWarningDays: 'unsalableDays',
        actPreSetDays: 'actTime',
      },
      refillTexts,
    ),
  });

  constructor(private readonly type: SuggestionKind) {
    makeObservable(this, { rule: observableRef, isLoaded: observable, hasChanges: computed });
  }

  private async read(): Promise<Strategy> {
    return { ...NOTHING, ...(await OperationsSvc.strategy(this.type)) };
  }

  async load() {
    const rule = await this.read();
    runInAction(() => {
      this.rule = rule;
      this.isLoaded = true;
      this.setting.opened(rule);
    });
  }

  /** Takes a changed part over; days that can't be are refused. */
  change(part: Partial<Strategy>) {
    // Runs through all fields before anything is taken over, so one wrong number refuses the whole
    // part. For planSalesDays 99 passes, while 100, 0 and 2.5 throw; a field that isn't in the
    // part is skipped.
    for (const [name, [most, fault]] of Object.entries(MOST)) {
      const days = part[name as Days];
      const isRight = days === undefined || (Number.isInteger(days) && days >= 1 && days <= most);
      if (!isRight) throw new Error(t(fault));
    }
    // The number counts only when refilling goes by number; a missing one is then checked as 0.
    const { refillBy, refillNum = 0 } = part.replenishmentRule ?? {};
    if (refillBy === RefillBy.Num && !isRefill(refillNum)) throw new Error(t('refillNumFault'));
    runInAction(() => {
      this.rule = { ...this.rule, ...part };
    });
  }

  get hasChanges() {
    return this.setting.isChanged(this.rule);
  }

  /** Only what was changed: each part asks for a right of its own. */
  private async send({ unsalableWarningDays, ...others }: Partial<Strategy>) {
    // Goes first and on its own, as a parameter of the shop. If it fails, the strategy isn't sent.
    if (unsalableWarningDays) await saveParameter('unsalable_warning_days', unsalableWarningDays);
    // With only the unsalable days changed nothing is left over, and the second call is spared.
    if (!Object.keys(others).length) return;
    await OperationsSvc.saveStrategy({ jsonParam: { operationType: this.type, ...others } });
  }

  save() {
    return this.setting.save(this.rule);
  }
}
