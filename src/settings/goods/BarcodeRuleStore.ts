import { makeAutoObservable, runInAction } from 'mobx';
import { t } from '../../core/i18n';
import { NewestRequest } from '../../core/NewestRequest';
import { ParameterStore } from '../ParameterStore';
import { loadBarCodeAutoProduce, ruleSetApi, saveBarCodeAutoProduce } from '../ruleSetApi';
import { itemFault, type RuleItem, validateRule } from './barcodeRule';

const MODE = 'rofa_barcode_mode';

export const BarcodeMode = { rule: '0', sequence: '1' } as const;

const copy = (items: readonly RuleItem[]) => items.map((item) => ({ ...item }));

/** How new goods get their barcodes: by a running number, or by a rule that is put together here. */
export class BarcodeRuleStore {
  saved: RuleItem[] = [];
  draft: RuleItem[] = [];
  /** Whether new goods get barcodes by themselves at all. */
  isAutomatic = false;
  isLoaded = false;
  /** The part that the last check refused. */
  errorIndex = -1;
  private readonly parameters = new ParameterStore([MODE]);
  private readonly reads = new NewestRequest();

  constructor() {
    makeAutoObservable<this, 'reads'>(this, { reads: false }, { autoBind: true });
  }

  get mode() {
    return this.parameters.value(MODE);
  }

  get dirty() {
    return JSON.stringify(this.draft) !== JSON.stringify(this.saved);
  }

  load() {
    const answers = Promise.all([
      ruleSetApi.fetchBarCodeRule(),
      loadBarCodeAutoProduce(),
      this.parameters.load(),
    ]);
    return this.reads.apply(answers, ([{ data }, isAutomatic]) => {
      const { dirty } = this;
      this.saved = copy((data as { rule?: { items?: RuleItem[] } })?.rule?.items ?? []);
      // What somebody is putting together stays.
      if (!dirty) this.draft = copy(this.saved);
      this.isAutomatic = isAutomatic;
      this.isLoaded = true;
    });
  }

  selectMode(mode: string) {
    return this.parameters.save({ [MODE]: mode });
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
    const fault = validateRule(items);
    this.errorIndex = fault?.index ?? -1;
    if (fault) throw new Error(t(fault.message));
    await ruleSetApi.saveBarCodeRule({ items });
    runInAction(() => {
      this.saved = items;
    });
  }
}
