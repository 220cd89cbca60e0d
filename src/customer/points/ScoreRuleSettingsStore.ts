/*
 * Saves the settings of points and takes several of them over into the ScoreStore or the common
 * store. The saves pass through run, which checks the permission and holds the parent's saving
 * flag until the task ends. That flag and the failed earning rule live in the parent, so separate
 * instances with the same parent still lock one another out.
 */
import { runInAction } from 'mobx';
import { captureSession } from '../../core/loading/captureSession';
import { loadInBackground } from '../../core/loading/loadAgain';
import { BusinessParamKeys } from '../../core/parameters/BusinessParamKeys';
import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { type CleanupConfig, ScoreCleanupSvc } from './ScoreCleanupSvc';
import { ScoreKind } from './ScoreRuleTypes';
import { type EarnRule, ScoreRuleItem, type ScoreStore } from './ScoreStore';
import { assertScoreEditPermission } from './scorePermission';
import { scoreRuleApi } from './scoreRuleApi';

const OWNERS = { unit: '7', shop: '9' } as const;

type Scope = keyof typeof OWNERS;

/**
 * Numbers as text pass too; an empty text becomes 0 and fails wherever the range starts at 1.
 */
const isWholeBetween = (value: unknown, from: number, to: number) =>
  Number.isInteger(Number(value)) && Number(value) >= from && Number(value) <= to;

function saveParam(code: string, val: string, scope: Scope) {
  const { unitId, shopId } = stores.commonStore;
  const entry = { code, val, domainKind: 'business' };
  // The owner's id and its kind must come from the same scope: 'unit' sends the unit's id with
  // kind '7'.
  const data = [{ ...entry, ownerId: scope === 'unit' ? unitId : shopId }];
  return ParameterSvc.save({ jsonParam: { ownerKind: OWNERS[scope], data } });
}

/** Changes the settings of points, one at a time, for whichever page asks. */
export class ScoreRuleSettingsStore {
  constructor(readonly parent: ScoreStore) {}

  get saving() {
    return this.parent.savingScoreSettings;
  }

  get failedEarnRule() {
    return this.parent.failedEarnRule;
  }

  /** Lets one change through, and makes everything read before it outdated. */
  async run<Result>(
    task: () => Promise<Result>,
    bossOnly = false,
    retrying = false,
  ): Promise<Result> {
    assertScoreEditPermission(bossOnly);
    const { parent } = this;
    // Refused before the flag is set and outside the try, so a rejected call can't clear the flag
    // of the change that is still running.
    if (parent.savingScoreSettings || (parent.failedEarnRule && !retrying)) {
      throw new Error(t('scoreExpireBusy'));
    }
    parent.setSaving(true);
    try {
      return await task();
    } finally {
      parent.setSaving(false);
    }
  }

  saveEarnRule(type: number, money: number, score: number) {
    return this.saveEarnRuleRequest({ type, money, score });
  }

  /**
   * The way past a failed earning rule, which makes run refuse the other changes until it is
   * saved.
   */
  async retryEarnRule() {
    const { failedEarnRule } = this;
    if (!failedEarnRule) throw new Error(t('scoreExpireConfigInvalid'));
    await this.saveEarnRuleRequest({ ...failedEarnRule }, true);
  }

  saveEarnRuleRequest(rule: EarnRule, retrying = false) {
    const { type, money, score } = rule;
    const { parent } = this;
    return this.run(
      async () => {
        // Money must be above 0, while a score of 0 is allowed. Wrong input is thrown outside the
        // inner try, so it isn't kept as failed and doesn't block other settings.
        const isKnown = type === ScoreKind.sale || type === ScoreKind.recharge;
        if (
          !isKnown ||
          !Number.isFinite(money) ||
          !Number.isFinite(score) ||
          money <= 0 ||
          score < 0
        ) {
          throw new Error(t('inputThanZeroValue'));
        }
        try {
          await scoreRuleApi.saveScoreRules({ jsonParam: { domainKind: type, money, score } });
        } catch (error) {
          runInAction(() => {
            parent.failedEarnRule = { type, money, score };
          });
          throw error;
        }
        runInAction(() => this.takeOver(rule));
        // Not awaited: the save counts as done even if this reload is slow.
        loadInBackground(() => stores.commonStore.loadScoreGenerateRules());
      },
      false,
      retrying,
    );
  }

  /**
   * One of the two rules is in force at a time. Saving the sale rule gives it flag 1 and the
   * recharge rule, if there is one, flag 0. Both become new objects instead of being changed in
   * place.
   */
  private takeOver({ type, money, score }: EarnRule) {
    const { parent } = this;
    const saved = (item?: ScoreRuleItem) =>
      Object.assign(new ScoreRuleItem(), item, { domainKind: type, money, score, flag: 1 });
    const other = (item?: ScoreRuleItem) =>
      item && Object.assign(new ScoreRuleItem(), item, { flag: 0 });
    const isSale = type === ScoreKind.sale;
    const { payRuleItem, rechargeRuleItem } = parent;
    parent.payRuleItem = isSale ? saved(payRuleItem) : other(payRuleItem);
    parent.rechargeRuleItem = isSale ? other(rechargeRuleItem) : saved(rechargeRuleItem);
    parent.failedEarnRule = null;
    Object.assign(parent, { type, money, score });
  }

  saveParameter(code: string, val: string, scope: Scope) {
    return this.run(() => saveParam(code, val, scope));
  }

  saveRoundingMode(val: string) {
    // Captured before the request, so that a value saved in one session isn't put into the
    // parameters of the next.
    const isSameSession = captureSession();
    const code = BusinessParamKeys.ROFA_ROUNDING_SCORE;
    return this.run(async () => {
      if (!['0', '1', '2', '3'].includes(val)) throw new Error(t('scoreExpireConfigInvalid'));
      await saveParam(code, val, 'unit');
      if (!isSameSession()) throw new Error(t('paramsError'));
      const { commonStore } = stores;
      runInAction(() => {
        commonStore.businessParams = { ...commonStore.businessParams, [code]: val };
      });
    });
  }

  /** Clears points once a year; switching it on may end the rule by which they expire. */
  saveClearSettings(edits: CleanupConfig, confirmed = false) {
    const { parent } = this;
    const validate = () => assertScoreEditPermission(true);
    return this.run(async () => {
      // The stored record is read first, so fields missing from the edits survive the write.
      const loaded = await ScoreCleanupSvc.loadCleanupConfig('clear');
      const record = { ...loaded, ...edits };
      const isOn = Number(record.flag) === 1;
      // A date is needed only for switching on; switching off works with an incomplete record.
      if (isOn && !(isWholeBetween(record.month, 1, 12) && isWholeBetween(record.day, 1, 31))) {
        throw new Error(t('point_clear_date_selection'));
      }
      const write = async () => {
        // Loading and the exclusion take time, so the permission is checked again right before the
        // write.
        validate();
        await ScoreCleanupSvc.saveCleanupConfig('clear', record);
        runInAction(() => {
          parent.scoreClearSettings = record;
        });
      };
      // Switching off can't clash with the expiry rule, so it skips the exclusion.
      if (!isOn) return write();
      return ScoreCleanupSvc.runWithCleanupExclusion('expiry', confirmed, write, validate);
    }, true);
  }

  /** Whether money that was paid with points earns new ones. */
  saveDeductionEarn(earn: boolean) {
    const { parent } = this;
    return this.run(async () => {
      const record = parent.scoreDeductionCalculateSetting;
      if (!parent.deductionReady || !record) throw new Error(t('pointDedDataEmpty'));
      const former = record.scoreCount;
      // Stored the other way round: earning is 0, not earning is 1.
      const scoreCount = earn ? 0 : 1;
      // Builds on the settings as they are at that moment, so just scoreCount is replaced if
      // others changed during the request.
      const show = (count?: number) =>
        parent.setSpecialGoods({
          ...(parent.scoreDeductionCalculateSetting ?? record),
          scoreCount: count,
        });
      parent.beginDeductionEarnSave();
      // Shown before the answer arrives; if the request fails, the former value comes back.
      show(scoreCount);
      try {
        await scoreRuleApi.saveScoreSpecialGoods({ jsonParam: { ...record, scoreCount } });
        show(scoreCount);
      } catch (error) {
        show(former);
        throw error;
      } finally {
        parent.finishDeductionEarnSave();
      }
    });
  }
}
