import { makeAutoObservable, runInAction } from 'mobx';
import { t } from '../../core/i18n';
import { newHashKey } from '../../core/newHashKey';
import { SaveKey } from '../../core/SaveKey';
import { operation } from '../../net/operation';

export type Side = 'min' | 'max';

/** What the shop can ask of its customers, as a range. */
export interface Condition {
  code: string;
  name: string;
  unit: string;
  valueType: 'int' | 'decimal';
  mayBeNegative: boolean;
  selected: boolean;
  var: Record<Side, number | string>;
}

interface CustomCrowd {
  name: string;
  criteria: Condition[];
}

const getRule = operation<CustomCrowd>('vx-mdm-getCustomerOperationsRule');
const saveRule = operation<{ val: number }>('vx-mdm-saveCustomerOperationsRule');

const LENGTHS = { int: 6, decimal: 13 };

/** Whether somebody can go on typing from here to a number. */
function isPartOfNumber(text: string, { valueType, mayBeNegative }: Condition) {
  const digits = valueType === 'int' ? /^-?\d*$/ : /^-?\d*\.?\d*$/;
  return digits.test(text) && (mayBeNegative || !text.startsWith('-'));
}

/** A crowd that the shop defines by conditions of which all must be met. */
export class CustomCrowdStore {
  name = '';
  conditions: Condition[] = [];
  isReady = false;
  /** What is on the server, to tell whether something was changed. */
  private saved = '';
  private readonly saveKey = new SaveKey('crowd');

  constructor(readonly id?: number) {
    makeAutoObservable<CustomCrowdStore, 'saveKey'>(this, { saveKey: false });
  }

  get content() {
    return {
      name: this.name.trim(),
      criteria: this.conditions
        .filter(({ selected }) => selected)
        .map(({ code, var: { min, max } }) => ({
          code,
          var: { min: String(min), max: String(max) },
        })),
    };
  }

  get hasChanges() {
    return this.isReady && JSON.stringify(this.content) !== this.saved;
  }

  async load() {
    const { data } = await getRule({ jsonParam: { id: this.id ?? '' } });
    runInAction(() => {
      this.name = data.name;
      this.conditions = data.criteria;
      this.saved = JSON.stringify(this.content);
      this.isReady = true;
    });
  }

  setName(name: string) {
    this.name = name;
  }

  toggle(condition: Condition) {
    condition.selected = !condition.selected;
  }

  static lengthOf = ({ valueType }: Condition) => LENGTHS[valueType];

  change(condition: Condition, side: Side, text: string) {
    const isShort = text.length <= LENGTHS[condition.valueType];
    if (isShort && isPartOfNumber(text, condition)) condition.var[side] = text;
  }

  /** The server says what is wrong with a range. */
  get fault() {
    return this.name.trim() ? undefined : t('inputGroupName');
  }

  async save() {
    const { content, id } = this;
    const send = (hashKey: string, savedId?: number) =>
      saveRule({ jsonParam: { ...content, id: id ?? savedId ?? '', hashKey } });
    // A change that is done twice comes to the same: only a new crowd needs the key of its first try.
    await (id ? send(newHashKey()) : this.saveKey.save(send));
    runInAction(() => {
      this.saved = JSON.stringify(content);
    });
  }
}
