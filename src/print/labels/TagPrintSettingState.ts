import { makeAutoObservable, runInAction } from 'mobx';
import { t } from '../../core/texts/i18n';
import { nameFault } from '../../core/texts/nameFault';
import { TAG_FIELDS } from '../TagTemplate';
import { fieldsWithoutRoom } from './sampleLabel';
import { tagSettings } from './tagSettings';

/** In a template's name. */
export const MOST_CHARACTERS = 6;
const NEW_TEMPLATE = { width: 40, high: 30, printCount: 1 };

/** The label template that is being edited. */
export class TagPrintSettingState {
  /** What was typed for the size stays, also when it was wrong. */
  readonly typedSize = { width: '', high: '' };
  private saved = '';

  constructor(readonly settings = tagSettings()) {
    makeAutoObservable(this, { settings: false });
    this.settings.setIsTagTemplatesVisible(false);
  }

  private get content() {
    const { setting, tagPrintDataSource } = this.settings;
    const fields = [...tagPrintDataSource].map(([key, { print, prefix }]) => [key, print, prefix]);
    const values = [...setting].filter(([name]) => name !== 'ver');
    return JSON.stringify([values.sort(), fields]);
  }

  get hasChanges() {
    return this.settings.isLoaded && this.content !== this.saved;
  }

  get id() {
    return Number(this.settings.setting.get('id')) || undefined;
  }

  private markSaved() {
    runInAction(() => {
      this.saved = this.content;
    });
  }

  async load(id?: number) {
    await this.settings.fetchSetting({ id });
    // A shop that has none yet begins with the usual one.
    if (!this.id) this.startNew();
    this.markSaved();
  }

  startNew() {
    const { setting, tagPrintDataSource } = this.settings;
    setting.replace(Object.entries(NEW_TEMPLATE));
    for (const { name, isStandard } of TAG_FIELDS) {
      const field = tagPrintDataSource.get(name);
      if (!field) continue;
      const prefix = name === 'barcode' ? '' : `${field.showName}:`;
      tagPrintDataSource.set(name, { ...field, print: isStandard ? 1 : 0, prefix });
    }
  }

  /** What is wrong with the name, if anything is. */
  nameFault(name: string): string | undefined {
    if (!name.trim()) return t('pleaseInputName');
    return nameFault(name, MOST_CHARACTERS);
  }

  rename(name: string) {
    this.settings.setting.set('name', name);
  }

  setPageSize(width: number, high: number) {
    this.settings.setting.merge({ width, high });
  }

  changeField(name: string, change: { print?: 0 | 1; prefix?: string }) {
    const field = this.settings.tagPrintDataSource.get(name);
    if (field) this.settings.tagPrintDataSource.set(name, { ...field, ...change });
  }

  async save() {
    const { content } = this;
    const isNew = !this.id;
    const showsMore = await this.settings.saveSetting();
    runInAction(() => {
      this.saved = isNew || showsMore ? this.content : content;
    });
  }

  /** What is switched on, but finds no room on the label. */
  get fieldsWithoutRoom() {
    const { setting, tagPrintDataSource } = this.settings;
    return fieldsWithoutRoom({
      width: Number(setting.get('width')),
      high: Number(setting.get('high')),
      fields: Object.fromEntries(tagPrintDataSource),
    });
  }

  get hasPrintedField() {
    return [...this.settings.tagPrintDataSource.values()].some(({ print }) => print === 1);
  }

  /** What else was changed stays as it is, and unsaved. */
  async makeDefault() {
    const wasSaved = !this.hasChanges;
    const { setting } = this.settings;
    const before = setting.get('defaultFlag');
    setting.set('defaultFlag', 1);
    if (!this.id) return;
    try {
      await this.settings.setDefaultTagTemplate({ id: this.id });
    } catch (error) {
      runInAction(() => setting.set('defaultFlag', before));
      throw error;
    }
    if (wasSaved) this.markSaved();
  }
}
