import { makeAutoObservable, runInAction } from 'mobx';
import { captureSession } from '../core/loading/captureSession';
import { loadInBackground } from '../core/loading/loadAgain';
import { groupsWith } from '../core/parameters/parameterGroups';
import { reloadParameters } from '../core/parameters/parameterLoaders';
import type { ParameterCode } from '../core/parameters/parameters';
import {
  type ParameterValue,
  parameterText,
  saveParameters,
} from '../core/parameters/saveParameter';
import type { FieldText } from '../core/saving/SharedRecord';
import { SharedSetting } from '../core/saving/SharedSetting';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';

type Changes = Partial<Record<ParameterCode, ParameterValue>>;

/**
 * Parameters that a page shows and saves. What is chosen shows at once, and what is refused goes back
 * to what is stored. Nothing can be saved before the stored values are there.
 */
export class ParameterStore {
  isLoaded = false;
  /** On its way to the server. */
  private chosen: Partial<Record<string, string>> = {};
  /** Changed on the page, whose button saves it. */
  private edited: Partial<Record<string, string>> = {};
  private readonly setting: SharedSetting<Partial<Record<string, string>>>;

  /** `textOf` names what others may have changed while a page with a button was open. */
  constructor(
    private readonly codes: readonly ParameterCode[],
    textOf: (field: string, form: object) => FieldText | undefined = () => undefined,
  ) {
    this.setting = new SharedSetting({
      readAnew: () => this.read(),
      send: (_all, changes) => this.save(changes),
      textOf,
    });
    makeAutoObservable<this, 'codes' | 'setting'>(this, { codes: false, setting: false });
  }

  private async read() {
    await reloadParameters(this.codes);
    return Object.fromEntries(this.codes.map((code) => [code, this.stored(code)]));
  }

  async load() {
    const isSameSession = captureSession();
    const values = await this.read();
    if (!isSameSession()) return;
    runInAction(() => {
      this.isLoaded = true;
      this.setting.opened(values);
    });
  }

  get isSaving() {
    return Object.keys(this.chosen).length > 0;
  }

  value(code: ParameterCode): string {
    return this.edited[code] ?? this.stored(code);
  }

  private stored(code: string) {
    return this.chosen[code] ?? stores.commonStore[groupsWith(code)[0]][code] ?? '';
  }

  isOn(code: ParameterCode) {
    return this.value(code) === '1';
  }

  change(code: ParameterCode, value: ParameterValue) {
    this.edited[code] = parameterText(value);
  }

  get hasChanges() {
    return Object.entries(this.edited).some(([code, value]) => value !== this.stored(code));
  }

  /** What the page's button saves: others may have changed some of it meanwhile. */
  async saveChanges() {
    if (!this.isLoaded) throw new Error(t('listFailed'));
    await this.setting.save(Object.fromEntries(this.codes.map((code) => [code, this.value(code)])));
    runInAction(() => {
      this.edited = {};
    });
  }

  /** Parameters of one owner, together. */
  async save(changes: Changes) {
    if (!this.isLoaded) throw new Error(t('listFailed'));
    if (!Object.keys(changes).length) return;
    this.chosen = Object.fromEntries(
      Object.entries(changes).map(([code, value]) => [code, parameterText(value)]),
    );
    try {
      await saveParameters(changes);
    } catch (error) {
      // The server may have it all the same, and only its answer was lost.
      loadInBackground(() => reloadParameters(Object.keys(changes)));
      throw error;
    } finally {
      runInAction(() => {
        this.chosen = {};
      });
    }
  }
}
