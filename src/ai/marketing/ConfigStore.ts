import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { t } from '../../core/i18n';
import { AiTextApi, type ConfigPropType, type IConfig } from './AiTextApi';

/** What the shop says about itself, so that texts suit it. */
export class ConfigStore {
  config: IConfig = {};
  /** As the server has it; nothing until it is there. */
  private saved?: IConfig = undefined;

  constructor() {
    makeAutoObservable<ConfigStore, 'saved'>(this, { config: observableRef, saved: observableRef });
  }

  get isLoaded() {
    return this.saved !== undefined;
  }

  get hasChanges() {
    return this.isLoaded && this.config !== this.saved;
  }

  async loadConfig() {
    const { data } = await AiTextApi.selfConfig();
    runInAction(() => {
      this.config = data ?? {};
      this.saved = this.config;
    });
  }

  /** For the page that waits for it. */
  load = () => this.loadConfig();

  updateProps = (key: ConfigPropType, value: string) => {
    this.config = { ...this.config, [key]: value };
  };

  async submit() {
    const { config } = this;
    // What wasn't read would be lost.
    if (!this.isLoaded) throw new Error(t('listFailed'));
    const answer = await AiTextApi.saveSelfConfig(config);
    runInAction(() => {
      this.saved = config;
    });
    return answer;
  }
}
