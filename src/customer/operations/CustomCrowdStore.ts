/*
 * Holds a crowd's name and conditions while they are edited, and exchanges them with the server.
 * Loading fills both and notes their content as text; hasChanges compares against that note, and
 * saving renews it. Only ticked conditions count as content. Saving goes through a SharedRecord,
 * which gets the form with its criteria keyed by code and can read the server's present state
 * anew.
 */
import { makeAutoObservable, runInAction } from 'mobx';
import { SharedRecord } from '../../core/saving/SharedRecord';
import { t } from '../../core/texts/i18n';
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
  /**
   * A number or a text, since typing leaves a text behind. The content turns both into text, so 5
   * and "5" count as the same.
   */
  var: Record<Side, number | string>;
}

interface CustomCrowd {
  ver?: number;
  name: string;
  criteria: Condition[];
}

interface CrowdForm {
  id?: number;
  ver?: number;
  name: string;
  /** By their codes, since two people may change different ones. */
  criteria: Record<string, { min: string; max: string }>;
}

const getRule = operation<CustomCrowd>('vx-mdm-getCustomerOperationsRule');
const saveRule = operation<{ val: number }>('vx-mdm-saveCustomerOperationsRule');

/**
 * The most characters a field takes, minus sign and point included: "-12345" just fits an int.
 */
const LENGTHS = { int: 6, decimal: 13 };

/** Whether somebody can go on typing from here to a number. */
function isPartOfNumber(text: string, { valueType, mayBeNegative }: Condition) {
  // Unfinished texts pass too: "", "-" where negatives are allowed, and "3." for a decimal. "3.5"
  // fails for an int.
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
  private ver?: number;
  private readonly record = new SharedRecord<CrowdForm, unknown>({
    what: 'crowd',
    // Turns the criteria from a record keyed by code back into the list that the server takes.
    send: ({ id = '' as const, criteria, ...form }, hashKey) => {
      const conditions = Object.entries(criteria).map(([code, range]) => ({ code, var: range }));
      return saveRule({ jsonParam: { ...form, id, criteria: conditions, hashKey } });
    },
    // Loads into a store of its own, so that what the user has typed here isn't overwritten.
    readAnew: async () => {
      const now = new CustomCrowdStore(this.id);
      await now.load();
      return now.form;
    },
    // A field is either the name or a condition's code; a code not among the conditions gives
    // undefined.
    textOf: (field) =>
      field === 'name' ? t('groupName') : this.conditions.find(({ code }) => code === field)?.name,
  });

  constructor(readonly id?: number) {
    // Both are private, so TypeScript accepts them here only when they are named in the type
    // argument.
    makeAutoObservable<CustomCrowdStore, 'record' | 'ver'>(this, { record: false, ver: false });
  }

  /**
   * Spaces around the name and the ranges of unticked conditions are left out, so a change in
   * those alone is no change.
   */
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

  private get form(): CrowdForm {
    const { id, ver, content } = this;
    const criteria = content.criteria.map(({ code, var: range }) => [code, range]);
    return { id, ver, name: content.name, criteria: Object.fromEntries(criteria) };
  }

  get hasChanges() {
    return this.isReady && JSON.stringify(this.content) !== this.saved;
  }

  async load() {
    const { data } = await getRule({ jsonParam: { id: this.id ?? '' } });
    // The note is taken last, because content is computed from the name and conditions set just
    // before.
    runInAction(() => {
      this.name = data.name;
      this.conditions = data.criteria;
      this.saved = JSON.stringify(this.content);
      this.isReady = true;
    });
    // Has to come before the next line, which reads ver through the form. A new crowd has nothing
    // on the server to open.
    this.ver = data.ver;
    if (this.id) this.record.opened(this.form);
  }

  setName(name: string) {
    this.name = name;
  }

  toggle(condition: Condition) {
    condition.selected = !condition.selected;
  }

  static lengthOf = ({ valueType }: Condition) => LENGTHS[valueType];

  change(condition: Condition, side: Side, text: string) {
    // Text that fails is dropped whole: "1234567" has 7 characters, so an int field stays at
    // "123456".
    const isShort = text.length <= LENGTHS[condition.valueType];
    if (isShort && isPartOfNumber(text, condition)) condition.var[side] = text;
  }

  /** The server says what is wrong with a range. */
  get fault() {
    return this.name.trim() ? undefined : t('inputGroupName');
  }

  async save() {
    // Taken before the wait, so that what is typed while saving still counts as a change. If
    // saving throws, the earlier note stays.
    const { content } = this;
    await this.record.save(this.form);
    runInAction(() => {
      this.saved = JSON.stringify(content);
    });
  }
}
