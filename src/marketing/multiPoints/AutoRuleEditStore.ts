import { action, computed, makeObservable, observable } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { t } from '../../core/texts/i18n';
import { type AutoRule, type AutoRuleKind, multiPointsApi } from './multiPointsApi';

const LEAST_MULTIPLE = 2;

const OWN_TEXTS = { birthday: 'termOfValidity', memberDay: 'loyaltyDays' } as const;

interface RuleForm extends Pick<AutoRule, 'id' | 'ver' | 'flag'> {
  scoreTimes: string;
  /** As one text: days of the month mean nothing in a week. */
  own: string;
}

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
  private readonly loads = new NewestRequest();
  private id?: number;
  private ver?: number;
  private readonly setting = new SharedSetting<RuleForm>({
    send: ({ own, scoreTimes, ...rule }, _changes, hashKey) => {
      const fields = { ...rule, scoreTimes: Number(scoreTimes), ...JSON.parse(own)[0] };
      return multiPointsApi.saveAutoRule({ jsonParam: { kind: this.kind, ...fields, hashKey } });
    },
    readAnew: async () => {
      const now = this.openAnew();
      await now.load();
      return now.form;
    },
    textOf: (field, { scoreTimes, flag }) => {
      if (field === 'flag') return t(flag === 1 ? 'inForce' : 'isStopped');
      if (field === 'own') return t(OWN_TEXTS[this.kind]);
      return field === 'scoreTimes' ? { name: t('scoreMultiple'), value: scoreTimes } : undefined;
    },
  });

  constructor(readonly kind: AutoRuleKind) {
    makeObservable<AutoRuleEditStore, 'showState'>(this, {
      scoreMulStatus: observable,
      scoreTimes: observable,
      isRefused: observable,
      isLoaded: observable,
      editable: computed,
      canDisable: computed,
      hasChanges: computed,
      checkScoreTimes: action,
      showState: action,
      setScoreTimes: action,
    });
  }

  /** What this kind of rule has besides its multiple. */
  protected abstract get ownFields(): Partial<AutoRule>;
  protected abstract fill(rule: AutoRule): void;
  protected abstract openAnew(): AutoRuleEditStore;

  get editable() {
    return this.isLoaded && PermissionSvc.hasPermission(Features.manyIntegral.edit);
  }

  get canDisable() {
    return this.editable && this.scoreMulStatus;
  }

  get hasChanges() {
    return this.setting.isChanged(this.form);
  }

  private get form(): RuleForm {
    const { id, ver, scoreTimes, ownFields } = this;
    return {
      id,
      ver,
      flag: Number(this.scoreMulStatus),
      scoreTimes,
      own: JSON.stringify([ownFields]),
    };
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
        this.id = rule.id;
        this.ver = rule.ver;
        this.scoreMulStatus = rule.flag === 1;
        this.scoreTimes = String(rule.scoreTimes);
        this.fill(rule);
      }
      this.isLoaded = true;
      this.setting.opened(this.form);
    });
  }

  findFault(): string | undefined {
    return multipleFault(this.isRefused ? '' : this.scoreTimes);
  }

  async save() {
    await this.setting.save({ ...this.form, flag: 1 });
    // Somebody may have stopped it while it was edited here.
    this.showState(this.setting.saved?.flag);
  }

  private showState(flag = 0) {
    this.setting.follow({ flag });
    this.scoreMulStatus = flag === 1;
  }

  async disable() {
    await multiPointsApi.disableAutoRule({ jsonParam: { kind: this.kind } });
    this.showState();
  }
}
