import { makeAutoObservable } from 'mobx';

export interface EditedField {
  title?: string;
  value?: string;
  unit?: string;
  placeholder?: string;
}

/** The text of the bar above the keyboard. */
export class KeyboardToolsBarStore {
  private static instance?: KeyboardToolsBarStore;
  text = '';

  private constructor() {
    makeAutoObservable(this);
  }

  static shared(): KeyboardToolsBarStore {
    KeyboardToolsBarStore.instance ??= new KeyboardToolsBarStore();
    return KeyboardToolsBarStore.instance;
  }

  update(text: string) {
    this.text = text;
  }

  /** Repeats what a field holds, or what it asks for while it is empty. */
  showField({ title = '', value = '', unit = '', placeholder = '' }: EditedField) {
    this.update(value ? `${title}:${value}${unit}` : placeholder);
  }
}
