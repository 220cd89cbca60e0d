import { makeAutoObservable } from 'mobx';
import type { TextKey } from '../../core/texts/i18n';

/** What became of a typed text: the value to show and to send, or why it is refused. */
export type Formatted = { value: string; paramValue: unknown } | { message: string };

/** Whether somebody else has the value already. */
export interface UniqueState {
  /** 1 for a name, 2 for a number. */
  checkType: 1 | 2;
  isRepeat: boolean;
  msg: string;
  /** He belongs to another shop, or was stopped, and can belong to this one from now on. */
  joinId?: number;
  isStopped?: boolean;
}

export interface ConfigFields {
  key: string;
  title: TextKey;
  kind?: 'text' | 'switch' | 'remark' | 'birthday' | 'choice' | 'link';
  value?: string;
  paramValue?: unknown;
  isRequired?: boolean;
  /** Read, but not changed here, and not sent. */
  isClosed?: boolean;
  placeholder?: TextKey;
  maxLength?: number;
  /** The keyboard, and what can be typed. */
  type?: 'num' | 'phone';
  unit?: string;
  format?: (text: string) => Formatted;
  unique?: UniqueState;
  isLunar?: boolean;
}

/** A row of the page of a customer or supplier: what it shows, and what is sent for it. */
export class ConfigItem {
  readonly key: string;
  readonly title: TextKey;
  readonly kind: NonNullable<ConfigFields['kind']>;
  readonly options: ConfigFields;
  value: string;
  paramValue: unknown;
  isClosed: boolean;
  unique?: UniqueState;
  isLunar: boolean;
  /** Why the last text can't be taken; it stays in the field, and nothing is saved until it is put right. */
  refusal?: string = undefined;
  /** The user changed it: a fresh record leaves it alone. */
  isTouched = false;

  constructor(fields: ConfigFields) {
    const { key, title, kind = 'text', value = '', paramValue = value } = fields;
    this.key = key;
    this.title = title;
    this.kind = kind;
    this.options = fields;
    this.value = value;
    this.paramValue = paramValue;
    this.isClosed = Boolean(fields.isClosed);
    this.unique = fields.unique;
    this.isLunar = Boolean(fields.isLunar);
    makeAutoObservable(this, { key: false, title: false, kind: false, options: false });
  }

  get isEmpty() {
    return String(this.paramValue ?? '').trim() === '';
  }

  set(value: string, paramValue: unknown = value) {
    this.value = value;
    this.paramValue = paramValue;
    this.refusal = undefined;
    this.isTouched = true;
  }

  refuse(reason: string) {
    this.refusal = reason;
    this.isTouched = true;
  }

  /** As it was typed when the application ended. */
  restore(typed: Pick<ConfigItem, 'value' | 'paramValue' | 'isLunar'>) {
    Object.assign(this, typed, { isTouched: true });
  }

  setBirthday(value: string, isLunar: boolean) {
    this.isLunar = isLunar;
    this.set(value);
  }

  setSwitch(isOn: boolean) {
    this.paramValue = Number(isOn);
    this.isTouched = true;
  }

  setUnique(state: Partial<UniqueState>) {
    if (this.unique) this.unique = { ...this.unique, joinId: undefined, ...state };
  }

  /** The value of a fresh record, unless something was typed here. */
  follow(fresh: ConfigItem) {
    if (this.isTouched) return;
    this.value = fresh.value;
    this.paramValue = fresh.paramValue;
    this.isLunar = fresh.isLunar;
  }
}
