import { makeAutoObservable, runInAction } from 'mobx';
import { captureSession } from '../core/captureSession';
import { t } from '../core/i18n';
import { groupsWith } from '../core/parameterGroups';
import { reloadParameters } from '../core/parameterLoaders';
import type { ParameterCode } from '../core/parameters';
import { type ParameterValue, parameterText, saveParameters } from '../core/saveParameter';
import { stores } from '../core/stores';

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

  constructor(private readonly codes: readonly ParameterCode[]) {
    makeAutoObservable<this, 'codes'>(this, { codes: false });
  }

  async load() {
    const isSameSession = captureSession();
    await reloadParameters(this.codes);
    if (!isSameSession()) return;
    runInAction(() => {
      this.isLoaded = true;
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

  async saveChanges() {
    await this.save(this.edited);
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
      reloadParameters(Object.keys(changes)).catch(() => undefined);
      throw error;
    } finally {
      runInAction(() => {
        this.chosen = {};
      });
    }
  }
}
