import { action, computed, makeObservable, observable, runInAction } from 'mobx';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { NewestRequest } from '../../core/NewestRequest';
import { PermissionSvc } from '../../core/PermissionSvc';
import { SaveKey } from '../../core/SaveKey';
import { type AutoRule, type AutoRuleKind, multiPointsApi } from './multiPointsApi';

const LEAST_MULTIPLE = 2;

/** Why a typed multiple can't be taken. */
export function multipleFault(text: string) {
  const isGood = /^\d+$/.test(text) && Number(text) >= LEAST_MULTIPLE;
  return isGood ? undefined : t('enterIntegerGreaterThanMin', { min: LEAST_MULTIPLE });
}

/** An automatic multiple while it is edited. Saving it brings it into force. */
export abstract class AutoRuleEditStore {
  /** The rule is in force. */
  scoreMulStatus = false;
  scoreTimes = '';
  /** The last entry wasn't taken: the old multiple has returned, and nobody has looked at it yet. */
  isRefused = false;
  isLoaded = false;
  private opened = '';
  private readonly loads = new NewestRequest();
  private readonly saveKey = new SaveKey();

  constructor(readonly kind: AutoRuleKind) {
    makeObservable<AutoRuleEditStore, 'opened'>(this, {
      scoreMulStatus: observable,
      scoreTimes: observable,
      isRefused: observable,
      isLoaded: observable,
      opened: observable,
      editable: computed,
      canDisable: computed,
      hasChanges: computed,
      checkScoreTimes: action,
      setScoreTimes: action,
    });
  }

  /** What this kind of rule has besides its multiple. */
  protected abstract get ownFields(): Partial<AutoRule>;
  protected abstract fill(rule: AutoRule): void;

  get editable() {
    return this.isLoaded && PermissionSvc.hasPermission(Features.manyIntegral.edit);
  }

  get canDisable() {
    return this.editable && this.scoreMulStatus;
  }

  get hasChanges() {
    return this.isLoaded && this.snapshot() !== this.opened;
  }

  private snapshot() {
    return JSON.stringify([this.scoreTimes, this.ownFields]);
  }

  /** What to say of an entry that can't be taken, and what the field shows then. */
  checkScoreTimes(text: string) {
    const errorMessage = multipleFault(text);
    this.isRefused = Boolean(errorMessage);
    return errorMessage ? { errorMessage, echoValue: this.scoreTimes } : undefined;
  }

  setScoreTimes(text: string) {
    this.scoreTimes = text;
    this.isRefused = false;
  }

  async load() {
    await this.loads.apply(multiPointsApi.autoRules(), ({ data }) => {
      const rule = data[this.kind];
      if (rule) {
        this.scoreMulStatus = rule.flag === 1;
        this.scoreTimes = String(rule.scoreTimes);
        this.fill(rule);
      }
      this.isLoaded = true;
      this.opened = this.snapshot();
    });
  }

  findFault(): string | undefined {
    return multipleFault(this.isRefused ? '' : this.scoreTimes);
  }

  async save() {
    const { kind, scoreTimes, ownFields } = this;
    const rule = { kind, flag: 1, scoreTimes: Number(scoreTimes), ...ownFields };
    await this.saveKey.save((hashKey, id) =>
      multiPointsApi.saveAutoRule({ jsonParam: { ...rule, id, hashKey } }),
    );
    runInAction(() => {
      this.scoreMulStatus = true;
      this.opened = this.snapshot();
    });
  }

  async disable() {
    await multiPointsApi.disableAutoRule({ jsonParam: { kind: this.kind } });
    runInAction(() => {
      this.scoreMulStatus = false;
    });
  }
}
