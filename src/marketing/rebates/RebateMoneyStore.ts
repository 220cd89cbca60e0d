import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { asSeen } from '../../core/saving/asSeen';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { SpuRange } from '../activities/ActivityApi';
import type { PickedGoods } from '../activities/ActivityEditStore';
import { RebateApi } from './RebateApi';
import { hasFaults, MOST_STEPS, rebateFaults, type StepFaults } from './rebateFault';
import type { StoredRebate } from './rebateRule';
import {
  convertApiDataToUIData,
  convertUIDataToApiData,
  EffectiveShopType,
  type ExecType,
  REBATE_PRECISION_MODE,
  type RebateRule,
  type RebateStep,
} from './rebateRule';

const textOf = fieldTexts(
  {},
  {
    execVal: 'activityRule',
    roundMode: 'activityRule',
    includeGiftPay: 'giftPayCounts',
    shopIds: 'applicableStores',
    spuRange: 'activityGoods',
    spuList: 'activityGoods',
  },
);

const newStep = (): RebateStep => ({ num: '', value: '' });

/** The rule by which sales give money back. There is one: a ladder takes the place of a proportion. */
export class RebateMoneyStore {
  rule?: RebateRule = undefined;
  isLoaded = false;
  dataHasEdit = false;
  faults: StepFaults[] = [];
  private readonly loads = new NewestRequest();
  private readonly record = new SharedRecord<StoredRebate, unknown>({
    what: 'rebate',
    send: (form, hashKey) => RebateApi.save({ jsonParam: { ...form, hashKey } }),
    readAnew: async () => {
      const now = new RebateMoneyStore();
      await now.load();
      return now.formData();
    },
    textOf,
  });

  constructor() {
    makeAutoObservable<RebateMoneyStore, 'loads' | 'record'>(this, {
      loads: false,
      record: false,
      faults: observableRef,
    });
  }

  /** In force, stopped, or never set. */
  get flag(): number | undefined {
    return this.rule?.id ? this.rule.flag : undefined;
  }

  /** Another shop's rule for all shops is that shop's to change. */
  get isEditable() {
    const { rule } = this;
    return !rule?.id || Number(rule.shopId) === Number(stores.commonStore.shopId);
  }

  /** Loads the rule, for an editor as one of its kind. */
  load(execType?: ExecType) {
    return this.loads.apply(RebateApi.load(), ({ data }) => {
      const rule = data?.id ? convertApiDataToUIData(data) : undefined;
      this.rule = rule;
      this.record.opened(rule && this.formData());
      if (execType) this.begin(execType);
      this.isLoaded = true;
      this.dataHasEdit = false;
    });
  }

  private begin(execType: ExecType) {
    const { rule } = this;
    const isSame = rule?.execVal.execType === execType;
    this.faults = [];
    this.rule = {
      shopIds: EffectiveShopType.Current,
      spuRange: SpuRange.all,
      includeGiftPay: false,
      ...rule,
      roundMode: rule?.roundMode ?? REBATE_PRECISION_MODE.Round,
      execVal: isSame ? rule.execVal : { execType, execOther: [newStep()] },
    };
  }

  get steps(): RebateStep[] {
    return this.rule?.execVal.execOther ?? [];
  }

  change(fields: Partial<RebateRule>) {
    if (!this.rule) return;
    Object.assign(this.rule, fields);
    this.dataHasEdit = true;
  }

  chooseGoods(goods: readonly PickedGoods[]) {
    const spuList = goods.map(({ tenantSpuId, name }) => ({
      spuId: Number(tenantSpuId),
      spuName: name,
    }));
    this.change({ spuRange: spuList.length ? SpuRange.part : SpuRange.all, spuList });
  }

  typeStep(index: number, field: keyof RebateStep, text: string) {
    this.steps[index][field] = text.trim();
    this.dataHasEdit = true;
    if (hasFaults(this.faults)) this.check();
  }

  addStep() {
    if (this.steps.length < MOST_STEPS) this.steps.push(newStep());
    this.dataHasEdit = true;
  }

  removeStep(index: number) {
    this.steps.splice(index, 1);
    if (!this.steps.length) this.steps.push(newStep());
    this.dataHasEdit = true;
    if (hasFaults(this.faults)) this.check();
  }

  check() {
    const { rule } = this;
    this.faults = rule ? rebateFaults(rule.execVal.execType, rule.execVal.execOther) : [];
    return !hasFaults(this.faults);
  }

  /** An action: an empty amount becomes 0 on the screen too. */
  formData(): StoredRebate {
    if (!this.rule) return {};
    const { execVal, ...form } = convertUIDataToApiData(this.rule);
    const execOther = this.steps.map(({ num, value }) => ({
      num: Number(num),
      value: Number(value),
    }));
    const { ver } = this.rule;
    return { ...form, ...(ver && { ver }), execVal: { execType: execVal.execType, execOther } };
  }

  async save() {
    if (!this.check()) throw new Error(t('pleaseInputRule'));
    await this.record.save(this.formData());
    runInAction(() => {
      this.dataHasEdit = false;
    });
  }

  /** Who sets up what customers get back means them to get it. */
  async saveAndEnable() {
    await this.save();
    await this.load();
    if (this.flag !== 1) await this.toggle();
  }

  /** Stops the rule when it is in force, otherwise puts it there; says which. */
  async toggle(): Promise<boolean> {
    const { flag, rule } = this;
    const isStarted = flag !== 1;
    const jsonParam = { id: rule?.id, ver: rule?.ver };
    const { enable, disable } = RebateApi;
    await asSeen(
      () => (isStarted ? enable : disable)({ jsonParam }),
      () => this.load(),
    );
    await loadInBackground(() => this.load());
    return isStarted;
  }
}
