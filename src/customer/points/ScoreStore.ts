import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import type { SpecialGoods } from '../../core/CommonSvc';
import { captureSession } from '../../core/loading/captureSession';
import { loadInBackground } from '../../core/loading/loadAgain';
import type { ScoreRules } from '../../core/loadScoreRules';
import { BusinessParamKeys } from '../../core/parameters/BusinessParamKeys';
import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { changeParameters } from '../../core/parameters/parameterGroups';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { type CleanupConfig, ScoreCleanupSvc } from './ScoreCleanupSvc';
import { CellType, ScoreKind } from './ScoreRuleTypes';
import { assertScoreEditPermission } from './scorePermission';
import { scoreRuleApi } from './scoreRuleApi';

const POINTS_GOODS = '66666';

/** A rule by which points are earned. */
export class ScoreRuleItem {
  domainKind = 0;
  money = 0;
  score = 0;
  flag = 0;
  scoreFlag: number | string | boolean = 0;
}

export interface EarnRule {
  type: number;
  money: number;
  score: number;
}

interface DeductionRule {
  money: number;
  score: number;
  key: string;
  type: CellType;
}

const ROUNDING_MODES = ['0', '1', '2', '3'];

/** How earned points are rounded, as the unit has it. */
function roundingIn(data?: Record<string, unknown>): string {
  if (!data || typeof data !== 'object' || Array.isArray(data)) throw new Error(t('dataError'));
  const val = data[BusinessParamKeys.ROFA_ROUNDING_SCORE];
  const mode = String(val ?? '') || '0';
  const isKnown = ['undefined', 'string', 'number'].includes(typeof (val ?? undefined));
  if (!isKnown || !ROUNDING_MODES.includes(mode)) throw new Error(t('dataError'));
  return mode;
}

/**
 * The settings of points during one visit. All its pages share this store and its guards: what is
 * being written outdates every read, and an earning rule that couldn't be saved keeps all else from
 * being changed until it is tried again.
 */
export class ScoreStore {
  type: number = ScoreKind.sale;
  money = 0;
  score = 0;
  payRuleItem?: ScoreRuleItem = undefined;
  rechargeRuleItem?: ScoreRuleItem = undefined;
  keepCustRank = true;
  scoreClearSettings?: CleanupConfig = undefined;
  savingScoreSettings = false;
  recalculating = false;
  failedEarnRule: EarnRule | null = null;

  deductionReady = false;
  deductionLoading = false;
  deductionLoadError = '';
  deductionLoadVersion = 0;
  scoreDeductionCalculateSetting?: SpecialGoods = undefined;
  deductionRule?: { money: number; score: number } = undefined;
  rules = new Map<string, DeductionRule>();

  scoreSettingsReadId = 0;
  deductionRequestId = 0;
  deductionEarnWriteId = 0;
  deductionEarnSaving = false;
  private readonly cleanKey = new SaveKey('clear points');

  constructor() {
    makeAutoObservable<ScoreStore, 'cleanKey'>(this, {
      payRuleItem: observableRef,
      rechargeRuleItem: observableRef,
      scoreClearSettings: observableRef,
      failedEarnRule: observableRef,
      scoreDeductionCalculateSetting: observableRef,
      deductionRule: observableRef,
      scoreSettingsReadId: false,
      deductionRequestId: false,
      deductionEarnWriteId: false,
      deductionEarnSaving: false,
      invalidateScoreSettingsReads: false,
      cleanKey: false,
    });
  }

  get autoScoreClearOpened() {
    return this.scoreClearSettings?.flag === 1;
  }

  /** The month and day on which points end. What was bought on New Year's Eve brings its points before they do. */
  get clearingDay() {
    const { month, day } = this.scoreClearSettings ?? {};
    return [month || 1, day || 1].map(Number);
  }

  get selectedRuleItem() {
    const items = [this.payRuleItem, this.rechargeRuleItem];
    return items.find((item) => item && item.flag !== 0) ?? new ScoreRuleItem();
  }

  private assertIdle(isBusy = false) {
    if (this.savingScoreSettings || this.failedEarnRule || isBusy) {
      throw new Error(t('scoreExpireBusy'));
    }
  }

  invalidateScoreSettingsReads() {
    this.scoreSettingsReadId += 1;
  }

  /** Reads all settings at once, or none of them. What was changed meanwhile outdates the answer. */
  async load({ silent = false } = {}) {
    if (this.savingScoreSettings || this.failedEarnRule) return;
    this.invalidateScoreSettingsReads();
    const readId = this.scoreSettingsReadId;
    const isSameSession = captureSession();
    const isCurrent = () =>
      readId === this.scoreSettingsReadId &&
      isSameSession() &&
      !this.savingScoreSettings &&
      !this.failedEarnRule;
    const { unitId } = stores.commonStore;
    const code = BusinessParamKeys.ROFA_ROUNDING_SCORE;
    try {
      const [rules, clear, rounding] = await Promise.all([
        scoreRuleApi.getScoreRules(),
        ScoreCleanupSvc.loadCleanupConfig('clear'),
        ParameterSvc.ofUnit({ codes: code, ownerId: unitId }),
      ]);
      if (isCurrent()) this.takeOver(rules.data, clear, roundingIn(rounding?.data));
    } catch (error) {
      if (!isCurrent()) return;
      if (silent) throw error;
      showError(error);
    }
  }

  private takeOver(rules: ScoreRules, clear: CleanupConfig, rounding: string) {
    this.type = rules.domainKind === ScoreKind.sale ? ScoreKind.sale : ScoreKind.recharge;
    this.money = rules.money ?? 0;
    this.score = rules.score ?? 0;
    this.payRuleItem = rules[ScoreKind.sale];
    this.rechargeRuleItem = rules[ScoreKind.recharge];
    this.scoreClearSettings = clear;
    const { commonStore } = stores;
    const code = BusinessParamKeys.ROFA_ROUNDING_SCORE;
    commonStore.businessParams = { ...commonStore.businessParams, [code]: rounding };
  }

  async recalculate() {
    assertScoreEditPermission();
    this.assertIdle(this.recalculating);
    this.setRecalculating(true);
    try {
      const { data } = await scoreRuleApi.recalculateScoreRules();
      Toast.success(data.val);
    } catch (error) {
      showError(error);
    } finally {
      this.setRecalculating(false);
    }
  }

  private setRecalculating(isRunning: boolean) {
    this.recalculating = isRunning;
  }

  setSaving(isSaving: boolean) {
    if (isSaving) this.invalidateScoreSettingsReads();
    this.savingScoreSettings = isSaving;
  }

  /** The shop begins or stops to use points. */
  async changeScoreOpenState(closing = false) {
    assertScoreEditPermission(true);
    this.assertIdle();
    this.setSaving(true);
    const { commonStore } = stores;
    try {
      const entry = { code: 'usescore', domainKind: 'business', ownerId: commonStore.shopId };
      const data = [{ ...entry, val: closing ? '0' : '1' }];
      await ParameterSvc.save({ jsonParam: { ownerKind: '9', data } });
      await changeParameters('systemParam', { usescore: closing ? '0' : '1' });
      loadInBackground(() => commonStore.loadScoreGenerateRules());
    } finally {
      this.setSaving(false);
    }
  }

  setClearSettings(record: CleanupConfig) {
    this.scoreClearSettings = record;
  }

  setKeepCustRank(isKept: boolean) {
    this.keepCustRank = isKept;
  }

  /** Takes the points of all customers of the shop. */
  cleanScore() {
    assertScoreEditPermission(true);
    this.assertIdle();
    const { keepCustRank } = this;
    const jsonParam = { shopId: stores.commonStore.shopId, keepCustRank };
    return this.cleanKey.save((hashKey) => scoreRuleApi.clearAllScores({ jsonParam, hashKey }));
  }

  async saveDeductionRule(score: number, money: number) {
    const jsonParam = { domainKind: ScoreKind.deduction, money, score };
    await scoreRuleApi.saveScoreRules({ jsonParam });
    runInAction(() => {
      stores.commonStore.scoreDeductionRuleStore = { money, score };
      this.rules.set('1', { money, score, key: '1', type: CellType.Base });
    });
  }

  /** Loads how points pay. An editor that was opened before knows that its data is outdated. */
  async fetchDeductionRule() {
    this.deductionRequestId += 1;
    const requestId = this.deductionRequestId;
    const writeId = this.deductionEarnWriteId;
    const isSameSession = captureSession();
    const isCurrent = () => requestId === this.deductionRequestId && isSameSession();
    this.setDeductionState(true);
    try {
      const [rules, goods] = await Promise.all([
        scoreRuleApi.getScoreRules(),
        this.loadScoreDeductionMoneyCalculateSetting(),
      ]);
      if (!isCurrent()) return;
      const isOverlapped = this.deductionEarnSaving || writeId !== this.deductionEarnWriteId;
      this.takeDeduction(rules.data?.[ScoreKind.deduction], isOverlapped ? undefined : goods.data);
    } catch (error) {
      if (isCurrent()) this.setDeductionState(false, (error as Error).message);
      throw error;
    }
  }

  private setDeductionState(isLoading: boolean, error = '') {
    this.deductionLoading = isLoading;
    this.deductionLoadError = error;
    if (error) this.deductionReady = false;
  }

  private takeDeduction(rule?: ScoreRuleItem, goods?: SpecialGoods) {
    const { commonStore } = stores;
    const { money = 0, score = 0 } = rule ?? commonStore.scoreDeductionRule ?? {};
    this.deductionRule = { money, score };
    this.rules.clear();
    this.rules.set('1', { money, score, key: '1', type: CellType.Base });
    if (goods) this.scoreDeductionCalculateSetting = goods;
    if (money && score) commonStore.scoreDeductionRuleStore = { money, score };
    this.deductionLoading = false;
    this.deductionReady = Boolean(this.scoreDeductionCalculateSetting);
    this.deductionLoadVersion += 1;
  }

  loadScoreDeductionMoneyCalculateSetting() {
    return scoreRuleApi.fetchScoreSpecialGoods({ code: POINTS_GOODS });
  }

  setSpecialGoods(record: SpecialGoods) {
    this.scoreDeductionCalculateSetting = record;
  }

  beginDeductionEarnSave() {
    this.deductionEarnWriteId += 1;
    this.deductionEarnSaving = true;
  }

  finishDeductionEarnSave() {
    this.deductionEarnSaving = false;
    this.deductionEarnWriteId += 1;
  }
}
