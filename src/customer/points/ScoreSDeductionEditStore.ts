/*
 * Holds the edits to how points pay, either by one base rule with two limits or in steps. Both
 * modes are filled from stored values at the start, and switching parks the current rules as a
 * draft. The snapshot over both modes tells whether anything changed. commit checks the shown
 * mode, turns it into a form of texts and saves it through SharedSetting inside
 * ScoreRuleSettingsStore.run, so it shares the lock with the other settings of points.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { BusinessParamKeys } from '../../core/parameters/BusinessParamKeys';
import { reloadParameters } from '../../core/parameters/parameterLoaders';
import { saveParameters } from '../../core/parameters/saveParameter';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { ScoreRuleSettingsStore } from './ScoreRuleSettingsStore';
import {
  CellType,
  getScoreGrades,
  getScoreMode,
  RuleLimitType,
  ScoreKind,
  storedLimits,
} from './ScoreRuleTypes';
import type { ScoreStore } from './ScoreStore';
import { canEditScoreRules } from './scorePermission';
import { scoreRuleApi } from './scoreRuleApi';

export type Mode = '0' | '1';

export interface RuleRecord {
  key: string;
  type: CellType;
  money?: number | string;
  score?: number | string;
  limit?: number;
  lowerLimit?: number | string;
  rate?: number | string;
  upperLimit?: number | string;
}

const { SALE_BILL_SCORE_MODE, SALE_BILL_SCORE_CONFIG } = BusinessParamKeys;

/** What is saved, each part as one text: money and points of a rule belong together. */
interface DeductionForm {
  mode: Mode;
  /**
   * Money 10 and 1 point become '[10,1]', which send parses again.
   */
  base: string;
  limits: string;
  steps: string;
}

const MOST_STEPS = 9;
const NUMBERS = ['money', 'score', 'lowerLimit', 'rate', 'upperLimit'];

const other = (mode: Mode): Mode => (mode === '0' ? '1' : '0');

const isPositive = (value: unknown) => NumberUtl.isNumber(value) && Number(value) > 0;
/**
 * An empty text converts to 0, so it fails wherever the range starts at 1.
 */
const isWhole = (value: unknown, from: number, to = Number.MAX_SAFE_INTEGER) =>
  Number.isInteger(Number(value)) && Number(value) >= from && Number(value) <= to;

/** "10" typed over 10 is no change. */
function plain({ key: _key, ...rule }: RuleRecord) {
  const entries = Object.entries(rule).map(([field, value]) => [
    field,
    NUMBERS.includes(field) && value !== '' && NumberUtl.isNumber(value) ? Number(value) : value,
  ]);
  return Object.fromEntries(entries);
}

/** How points pay a part of a sale: by one rule with limits, or in steps. */
export class ScoreSDeductionEditStore {
  /**
   * The version these rules were read at; once the parent's differs, ready turns false and editing
   * stops.
   */
  readonly deductionLoadVersion: number;
  rules = new Map<string, RuleRecord>();
  mode: Mode = getScoreMode();
  saving = false;
  /**
   * The entry of the current mode may be behind the edits, so draftOf takes that mode from rules
   * instead.
   */
  private modeDrafts: Partial<Record<Mode, RuleRecord[]>> = {};
  private initialSnapshot: string;
  private readonly setting = new SharedSetting<DeductionForm>({
    readAnew: () => this.readAnew(),
    send: (form) => this.send(form),
    textOf: fieldTexts(
      {},
      {
        mode: 'scoreDeductionMode',
        base: 'scoreByBaseRule',
        limits: 'scoreByBaseRule',
        steps: 'scoreBySteps',
      },
    ),
  });

  constructor(readonly store: ScoreStore) {
    this.deductionLoadVersion = store.deductionLoadVersion;
    makeAutoObservable<ScoreSDeductionEditStore, 'modeDrafts' | 'setting'>(this, {
      store: false,
      setting: false,
      deductionLoadVersion: false,
      modeDrafts: observableRef,
    });
    const stored = this.mode;
    // Both drafts must exist before the first snapshot. Otherwise the other mode would count as
    // empty there, and merely switching to it and back would look like a change.
    for (const mode of [stored, other(stored)]) {
      this.mode = mode;
      this.setupRule();
      this.keepDraft();
    }
    this.mode = stored;
    // The loop ended on the other mode, so the rules of the stored one are set up again.
    this.setupRule();
    this.initialSnapshot = this.snapshot;
    this.setting.opened(this.form);
  }

  private keepDraft() {
    const rules = [...this.rules.values()].map((rule) => ({ ...rule }));
    this.modeDrafts = { ...this.modeDrafts, [this.mode]: rules };
  }

  get dataSource() {
    return [...this.rules.values()].map((rule, idx) => ({ ...rule, idx }));
  }

  get ready() {
    const { deductionReady, deductionLoadVersion } = this.store;
    return deductionReady && deductionLoadVersion === this.deductionLoadVersion;
  }

  get editable() {
    return canEditScoreRules() && this.ready && !this.saving;
  }

  private draftOf(mode: Mode): RuleRecord[] {
    return mode === this.mode ? [...this.rules.values()] : (this.modeDrafts[mode] ?? []);
  }

  /**
   * Covers both modes, so edits in the hidden one count as a change too.
   */
  get snapshot(): string {
    const rules = { 0: this.draftOf('0').map(plain), 1: this.draftOf('1').map(plain) };
    return JSON.stringify({ mode: this.mode, rules });
  }

  get changed() {
    return this.snapshot !== this.initialSnapshot;
  }

  setupRule() {
    const draft = this.modeDrafts[this.mode];
    const rules = draft ?? (this.mode === '1' ? this.storedSteps() : this.storedBase());
    this.rules = new Map(rules.map((rule) => [rule.key, { ...rule }]));
  }

  private storedSteps(): RuleRecord[] {
    const steps = getScoreGrades().map((grade, index) => ({
      ...grade,
      key: String(index),
      type: CellType.Base,
    }));
    // Without stored steps there is one blank row to fill in; stepsIn leaves it out as long as it
    // holds zeros.
    return steps.length ? steps : [{ key: '0', type: CellType.Base, money: 0, score: 0 }];
  }

  /**
   * check and form take these rules by position, so the order base, sales limit, deduction limit
   * must stay. Key and type come after the spread, so stored fields can't replace them.
   */
  private storedBase(): RuleRecord[] {
    const { salesMoneyLimit, scoreDeductionLimit } = storedLimits();
    const { money = 0, score = 0 } = stores.commonStore.scoreDeductionRule ?? {};
    const { SalesMoneyLimit, ScoreDeductionLimit } = CellType;
    return [
      { key: '0', type: CellType.Base, money, score },
      { ...salesMoneyLimit, key: SalesMoneyLimit, type: SalesMoneyLimit },
      { ...scoreDeductionLimit, key: ScoreDeductionLimit, type: ScoreDeductionLimit },
    ];
  }

  switchMode() {
    if (!this.editable) return;
    // Must come before the mode changes, because keepDraft files the rules under the current mode.
    this.keepDraft();
    this.mode = other(this.mode);
    this.setupRule();
  }

  addStepRule() {
    const { size } = this.rules;
    if (!this.editable || this.mode !== '1' || size >= MOST_STEPS) return;
    // After a removal the size can match a key in use: with 0, 1 and 2, removing 0 leaves size 2,
    // and '2' is taken. The time then makes the new key differ.
    const key = this.rules.has(String(size)) ? `${size}_${Date.now()}` : String(size);
    this.rules.set(key, { key, type: CellType.Base, money: 0, score: 0 });
  }

  /** The last step stays. */
  removeRule(key: string) {
    if (this.editable && this.mode === '1' && this.rules.size > 1) this.rules.delete(key);
  }

  change(key: string, fields: Partial<RuleRecord>) {
    const rule = this.rules.get(key);
    if (rule && this.editable) this.rules.set(key, { ...rule, ...fields });
  }

  /**
   * Values that don't belong to the chosen kind of limit are emptied: with RATE, a rate of '30' is
   * saved as 30 and upperLimit as ''.
   */
  generateSaleBillScoreConfig(rules = this.draftOf('0')) {
    const sales = rules.find(({ type }) => type === CellType.SalesMoneyLimit);
    const most = rules.find(({ type }) => type === CellType.ScoreDeductionLimit);
    const { UNLIMITED, RATE, UpperLimit } = RuleLimitType;
    return {
      ...(sales && {
        salesMoneyLimit: {
          limit: sales.limit,
          lowerLimit: sales.limit === UNLIMITED ? '' : Number(sales.lowerLimit),
        },
      }),
      ...(most && {
        scoreDeductionLimit: {
          limit: most.limit,
          rate: most.limit === RATE ? Number(most.rate) : '',
          upperLimit: most.limit === UpperLimit ? Number(most.upperLimit) : '',
        },
      }),
    };
  }

  private get steps() {
    return this.stepsIn(this.draftOf('1'));
  }

  /**
   * Incomplete steps are dropped without an error: money 100 with 0 points is not saved. check
   * therefore asks for at least one complete step.
   */
  private stepsIn(rules: RuleRecord[]) {
    return rules
      .filter(({ money, score }) => isPositive(money) && isPositive(score))
      .map(({ money, score }) => ({ money: Number(money), score: Number(score) }));
  }

  /**
   * Checks just the shown mode, because edits in the hidden one are not sent.
   */
  private check() {
    if (this.mode === '1') {
      if (!this.steps.length) throw new Error(t('scoreStepRequired'));
      return;
    }
    const [base, sales, most] = this.draftOf('0');
    if (!isPositive(base.money) || !isPositive(base.score))
      throw new Error(t('inputThanZeroValue'));
    const { UNLIMITED, RATE, UpperLimit } = RuleLimitType;
    if (sales.limit !== UNLIMITED && !isPositive(sales.lowerLimit)) {
      throw new Error(t('inputThanZeroValue'));
    }
    // Whole percentages from 1 to 100 pass: '30' is fine, 12.5 is refused.
    if (most.limit === RATE && !isWhole(most.rate, 1, 100)) throw new Error(t('scoreRateRange'));
    if (most.limit === UpperLimit && !isWhole(most.upperLimit, 1)) {
      throw new Error(t('scoreWholeLimit'));
    }
  }

  /** The mode that is shown; of the other one, what is stored. */
  private get form(): DeductionForm {
    const { mode } = this;
    const base = mode === '0' ? this.draftOf('0') : this.storedBase();
    const steps = mode === '1' ? this.draftOf('1') : this.storedSteps();
    const [{ money, score }] = base;
    return {
      mode,
      base: JSON.stringify([Number(money), Number(score)]),
      limits: JSON.stringify([this.generateSaleBillScoreConfig(base)]),
      steps: JSON.stringify(this.stepsIn(steps)),
    };
  }

  /**
   * Both requests must finish first, because the form is built from what they leave in the common
   * store.
   */
  private async readAnew() {
    const [{ data }] = await Promise.all([
      scoreRuleApi.getScoreRules(),
      reloadParameters([SALE_BILL_SCORE_MODE, SALE_BILL_SCORE_CONFIG]),
    ]);
    const { money = 0, score = 0 } = data?.[ScoreKind.deduction] ?? {};
    runInAction(() => {
      // If money or points are missing or 0, the rule known so far stays.
      if (money && score) stores.commonStore.scoreDeductionRuleStore = { money, score };
    });
    // A fresh store reads the stored values from scratch, so the user's edits in this one are left
    // alone.
    return new ScoreSDeductionEditStore(this.store).form;
  }

  private async send({ mode, base, limits, steps }: DeductionForm) {
    // The base rule is sent in its own mode only, and first: if that fails, the parameters, and
    // with them the mode, stay unwritten.
    if (mode === '0') {
      const [money, score] = JSON.parse(base);
      await scoreRuleApi.saveScoreRules({
        jsonParam: { domainKind: ScoreKind.deduction, money, score },
      });
      runInAction(() => {
        stores.commonStore.scoreDeductionRuleStore = { money, score };
      });
    }
    // Both parameters are written in either mode. The limits come wrapped in a list, hence the
    // [0].
    await saveParameters({
      [SALE_BILL_SCORE_MODE]: { mode, scoreGrades: JSON.parse(steps) },
      [SALE_BILL_SCORE_CONFIG]: JSON.parse(limits)[0],
    });
  }

  async commit() {
    this.check();
    // A new instance will do, as the lock is held by the store passed in.
    const settings = new ScoreRuleSettingsStore(this.store);
    // Makes editable false, so the rules can't change between building the form and taking the new
    // snapshot.
    this.setSaving(true);
    try {
      await settings.run(() => this.setting.save(this.form));
      runInAction(() => {
        // Reached only after a successful save; after a failure the edits still count as changed.
        this.initialSnapshot = this.snapshot;
      });
    } finally {
      this.setSaving(false);
    }
  }

  private setSaving(isSaving: boolean) {
    this.saving = isSaving;
  }
}
