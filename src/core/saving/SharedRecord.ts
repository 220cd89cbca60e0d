import { AppAlert } from '../../components/popup/AppAlert';
import { ALREADY_SAVED, hasEnded } from '../../net/alreadySaved';
import { isChangedMeanwhile } from '../../net/changedMeanwhile';
import type { KZError } from '../../net/KZError';
import { type TextKey, t } from '../texts/i18n';
import { listed } from '../texts/punctuation';
import { askWhose, bothValues, type Whose } from './askWhose';
import { changedUnheard } from './changedUnheard';
import { mergeChanges } from './mergeChanges';
import { SaveKey } from './SaveKey';

/** What a page calls a field, and what stands in it, if that can be read. */
export type FieldText = string | { name: string; value: unknown };

/** For `textOf`: the fields that can be read, and those that hold a code or a whole list. */
export const fieldTexts =
  (read: Record<string, TextKey>, coded: Record<string, TextKey> = {}) =>
  (field: string, form: object): FieldText | undefined => {
    const value = form[field as keyof typeof form];
    return read[field] ? { name: t(read[field]), value } : coded[field] && t(coded[field]);
  };

export interface SharedRecordOptions<Form, Reply> {
  /** Names a new record to its `SaveKey`. */
  what?: string;
  send(form: Form, hashKey: string): Promise<Reply>;
  /** The form that the page would have if it were opened now. */
  readAnew(): Promise<Form>;
  /** A field without a text isn't mentioned. */
  textOf(field: string, form: Form): FieldText | undefined;
}

export const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

export const fieldsOf = <Form extends object>(form: Form, isMeant: (name: keyof Form) => boolean) =>
  Object.fromEntries(
    Object.entries(form).filter(([name]) => isMeant(name as keyof Form)),
  ) as Partial<Form>;

/** Not every server counts them. */
const hasVersion = (form: object) => JSON.stringify(form).includes('"ver":');

const nameIn = (text: FieldText) => (typeof text === 'string' ? text : text.name);

/**
 * A record that others may change while somebody edits it:
 *
 *     this.record.opened(this.form());     // once it is loaded
 *     await this.record.save(this.form());
 *
 * Both people's changes stay. Only where they changed the same to something else, the user is asked.
 */
export class SharedRecord<Form extends { id?: number | string; ver?: number }, Reply> {
  private saveKey = this.newKey();
  protected before?: Form;
  /** The first form that went out since the last answer. */
  protected unheard?: Form;
  /** A new record that is there, though nobody said so. */
  private newId?: Form['id'];
  /** The form that was saved last, with what others had changed. */
  saved?: Form;

  constructor(protected readonly options: SharedRecordOptions<Form, Reply>) {}

  /** Nothing for a new record. */
  opened(form?: Form) {
    this.before = form;
    this.unheard = undefined;
    this.newId = undefined;
    this.saveKey = this.newKey();
  }

  /** A new record goes on with its draft: what was sent of it is its own. */
  resume() {
    return this.saveKey.resume();
  }

  private newKey() {
    return new SaveKey(() => (this.before ? undefined : this.options.what));
  }

  async save(form: Form): Promise<Reply> {
    const { before } = this;
    if (!before || hasVersion(before)) return this.saveOver(before, form);
    return this.saveAfterReading(form);
  }

  /** Where no server refuses what goes over the changes of others, they are looked for first. */
  protected async saveAfterReading(form: Form): Promise<Reply> {
    const { before, unheard = {} as Form } = this;
    const now = await this.options.readAnew();
    // What was sent from here is nobody else's change, though no answer said that it has arrived.
    const arrived = fieldsOf(unheard, (name) => isSame(unheard[name], now[name]));
    // Who has chosen before he saw anything means his choice.
    const seen = before ? { ...before, ...arrived } : now;
    const reply = await this.saveOnto(now, seen, form);
    this.before = this.saved;
    return reply;
  }

  private async saveOver(before: Form | undefined, form: Form): Promise<Reply> {
    let base = before;
    const { unheard } = this;
    this.unheard ??= form;
    try {
      const reply = await this.saveKey.save((hashKey, savedId) => {
        this.newId = savedId ?? this.newId;
        if (savedId && before) {
          base = unheard ?? before;
          throw changedUnheard();
        }
        // A new record that has arrived: what was changed since goes over it.
        return this.options.send(this.newId ? { ...form, id: this.newId } : form, hashKey);
      });
      this.unheard = undefined;
      this.newId = undefined;
      this.saved = form;
      return reply;
    } catch (error) {
      const { errorCode } = error as KZError;
      if (errorCode) this.unheard = undefined;
      if (hasEnded(error as KZError)) this.newId = undefined;
      // The answer to what went over it was lost too.
      if (errorCode === ALREADY_SAVED && this.newId) return this.saveOver(before, form);
      if (!base || !isChangedMeanwhile(error)) throw error;
      this.newId = undefined;
      await this.saveKey.done();
      return this.saveOnto(await this.options.readAnew(), base, form);
    }
  }

  /** Lays what was changed since `base` over the record as it is now. */
  protected async saveOnto(now: Form, base: Form, form: Form): Promise<Reply> {
    const { both } = mergeChanges(base, form, now);
    const choice = await this.askWhose(both, form, now);
    const merged = mergeChanges(base, form, now, choice);
    const reply = await this.saveOver(now, merged.form);
    this.tellWhatStays(merged.theirs, now);
    return reply;
  }

  private askWhose(fields: string[], mine: Form, theirs: Form): Promise<Whose> {
    const { textOf } = this.options;
    const parts = fields.flatMap((field) => {
      const [own, other] = [textOf(field, mine), textOf(field, theirs)];
      if (!own || !other) return [];
      if (typeof own === 'string' || typeof other === 'string') return nameIn(own);
      return bothValues(own.name, other.value, own.value);
    });
    if (!parts.length) return Promise.resolve('typed');
    return askWhose(parts);
  }

  private tellWhatStays(fields: string[], now: Form) {
    const names = fields.flatMap((field) => {
      const text = this.options.textOf(field, now);
      return text ? nameIn(text) : [];
    });
    if (!names.length) return;
    const parts = listed([...new Set(names)]);
    AppAlert.alert(t('hint'), t('othersChangesKept', { parts }));
  }
}
