import { action, makeObservable, observableRef, runInAction } from 'mobx';
import { fieldsOf, isSame, SharedRecord, type SharedRecordOptions } from './SharedRecord';

type Setting<Form> = Form & { id?: number; ver?: number };

type Options<Form extends object> = Pick<
  SharedRecordOptions<Setting<Form>, unknown>,
  'readAnew' | 'textOf'
> & {
  /** `changes` are the fields that the server hasn't got yet. */
  send(form: Setting<Form>, changes: Partial<Form>, hashKey: string): Promise<unknown>;
};

/**
 * Settings that others may change while somebody edits them:
 *
 *     this.setting.opened(this.form);     // once they are loaded
 *     await this.setting.save(this.form);
 *
 * Few of them have a version that the server could compare, so they are read again just before a save.
 */
export class SharedSetting<Form extends object> extends SharedRecord<Setting<Form>, unknown> {
  /** As the server has them. */
  private now?: Setting<Form>;
  /** As the page had them when it was opened or saved last. */
  private stored?: Setting<Form> = undefined;

  constructor(options: Options<Form>) {
    super({
      textOf: options.textOf,
      readAnew: async () => {
        this.now = await options.readAnew();
        return this.now;
      },
      send: (form, hashKey) => {
        const changes = fieldsOf(form, (name) => !isSame(form[name], this.now?.[name]));
        return options.send(form, changes, hashKey);
      },
    });
    makeObservable<SharedSetting<Form>, 'stored'>(this, {
      stored: observableRef,
      opened: action,
      follow: action,
    });
  }

  override opened(form: Setting<Form>) {
    super.opened(form);
    this.stored = form;
  }

  isChanged(form: Form) {
    return this.stored !== undefined && !isSame(form, this.stored);
  }

  /** A step on the same page has changed these already. */
  follow(fields: Partial<Form>) {
    if (this.before) this.before = { ...this.before, ...fields };
    if (this.stored) this.stored = { ...this.stored, ...fields };
  }

  override async save(form: Setting<Form>): Promise<unknown> {
    const reply = await this.saveAfterReading(form);
    runInAction(() => {
      this.stored = form;
    });
    return reply;
  }
}
