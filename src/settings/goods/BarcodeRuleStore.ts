import { makeAutoObservable, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { t } from '../../core/texts/i18n';
import { ParameterStore } from '../ParameterStore';
import { loadBarCodeAutoProduce, ruleSetApi, saveBarCodeAutoProduce } from '../ruleSetApi';
import { itemFault, type RuleItem, validateRule } from './barcodeRule';
import {
  BarcodeTracking,
  modeName,
  ruleSummary,
  saveErrorResult,
  trackingId,
} from './barcodeTracking';

const MODE = 'rofa_barcode_mode';

const copy = (items: readonly RuleItem[]) => items.map((item) => ({ ...item }));

const ruleIn = (data: unknown) => (data as { rule?: { items?: RuleItem[] } })?.rule ?? {};

const itemsIn = (data: unknown) => ruleIn(data).items ?? [];

/** A newer server may make barcodes of parts, or in a way, that this version doesn't know. */
const isKnown = (data: unknown) => {
  const { items, ...others } = ruleIn(data);
  return items
    ? items.every((item) => itemFault(item) !== 'unknownCodePart')
    : !Object.keys(others).length;
};

/** How new goods get their barcodes: by a running number, or by a rule that is put together here. */
export class BarcodeRuleStore {
  saved: RuleItem[] = [];
  draft: RuleItem[] = [];
  /** Whoever can't read all of a rule would break it by a change. */
  isEditable = true;
  /** Whether new goods get barcodes by themselves at all. */
  isAutomatic = false;
  isLoaded = false;
  /** The part that the last check refused. */
  errorIndex = -1;
  private readonly parameters = new ParameterStore([MODE]);
  private readonly reads = new NewestRequest();
  private readonly tracking: BarcodeTracking;
  /** The parts as one text: together they have to give every piece another code. */
  private readonly setting = new SharedSetting<{ rule: string }>({
    readAnew: async () => ({
      rule: JSON.stringify(itemsIn((await ruleSetApi.fetchBarCodeRule()).data)),
    }),
    send: ({ rule }) => ruleSetApi.saveBarCodeRule({ items: JSON.parse(rule) }),
    textOf: () => t('codeByRule'),
  });

  /** `source` is where the page was found. */
  constructor(source?: string) {
    this.tracking = new BarcodeTracking(source);
    makeAutoObservable<this, 'reads' | 'tracking' | 'setting'>(
      this,
      { reads: false, tracking: false, setting: false },
      { autoBind: true },
    );
  }

  track(path2: string, path3: string, fields?: object) {
    this.tracking.step(this.parameters.isLoaded ? this.mode : undefined, path2, path3, fields);
  }

  /** Records how a save went. */
  private async attempt(path2: string, fields: object, save: () => Promise<unknown>) {
    const step = { attemptId: trackingId(), ...fields };
    this.track(path2, '提交', step);
    try {
      await save();
    } catch (error) {
      const { result, ...reason } = saveErrorResult(error as Error);
      this.track(path2, result, { ...step, ...reason });
      throw error;
    }
    this.track(path2, '成功', step);
  }

  /** Records whether a part of the page could be read. */
  private async read<Answer>(loadTarget: 'mode' | 'rule', answer: Promise<Answer>) {
    const step = { loadTarget, loadAttemptId: trackingId() };
    const [result] = await Promise.allSettled([answer]);
    this.track('读取配置', result.status === 'fulfilled' ? '成功' : '失败', step);
    return answer;
  }

  get mode() {
    return this.parameters.value(MODE);
  }

  get dirty() {
    return JSON.stringify(this.draft) !== JSON.stringify(this.saved);
  }

  load() {
    const answers = Promise.all([
      this.read('rule', ruleSetApi.fetchBarCodeRule()),
      loadBarCodeAutoProduce(),
      this.read('mode', this.parameters.load()),
    ]);
    return this.reads.apply(answers, ([{ data }, isAutomatic]) => {
      const { dirty } = this;
      this.saved = copy(itemsIn(data));
      this.isEditable = isKnown(data);
      this.setting.opened({ rule: JSON.stringify(this.saved) });
      // What somebody is putting together stays.
      if (!dirty) this.draft = copy(this.saved);
      this.isAutomatic = isAutomatic;
      this.isLoaded = true;
    });
  }

  selectMode(mode: string) {
    const change = { modeBefore: modeName(this.mode), modeTarget: modeName(mode) };
    return this.attempt('切换模式', change, () => this.parameters.save({ [MODE]: mode }));
  }

  async switchAutomatic(isOn: boolean) {
    await saveBarCodeAutoProduce(isOn);
    runInAction(() => {
      this.isAutomatic = isOn;
    });
  }

  discard() {
    this.draft = copy(this.saved);
    this.errorIndex = -1;
  }

  /** Puts a part in its place, or at the end. */
  put(item: RuleItem, index = this.draft.length) {
    const fault = itemFault(item);
    if (fault) throw new Error(t(fault));
    this.draft = [...this.draft.slice(0, index), { ...item }, ...this.draft.slice(index + 1)];
    this.errorIndex = -1;
  }

  remove(index: number) {
    this.draft = this.draft.filter((_item, place) => place !== index);
    this.errorIndex = -1;
  }

  moveUp(index: number) {
    const items = [...this.draft];
    items.splice(index - 1, 0, ...items.splice(index, 1));
    this.draft = items;
    this.errorIndex = -1;
  }

  async saveRule() {
    const items = copy(this.draft);
    const summary = ruleSummary(items);
    this.track('保存规则', '点击', summary);
    const fault = validateRule(items);
    this.errorIndex = fault?.index ?? -1;
    if (fault) {
      this.track('保存规则', '校验阻止', { ...summary, validationReason: fault.message });
      throw new Error(t(fault.message));
    }
    const form = { rule: JSON.stringify(items) };
    await this.attempt('保存规则', summary, () => this.setting.save(form));
    runInAction(() => {
      // Or what somebody else has made of it meanwhile, if the user prefers that.
      this.saved = JSON.parse((this.setting.saved ?? form).rule);
      this.draft = copy(this.saved);
    });
  }
}
