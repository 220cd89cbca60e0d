/*
 * Keeps the config being edited next to a SharedSetting, which compares it with what was opened
 * and saves it. loadConfig has to succeed before submit; edits made in between replace only the
 * local config.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { type TextKey, t } from '../../core/texts/i18n';
import { AiTextApi, type ConfigPropType, type IConfig } from './AiTextApi';

function checkRange(title: TextKey, min?: string, max?: string) {
  // Compares numbers, because as texts "9" would come after "18". A missing or empty end leaves
  // the range open, and equal ends pass.
  if (min && max && Number(min) > Number(max)) {
    throw new Error(t('aiSelfReversed', { name: t(title) }));
  }
}

/** What the shop says about itself, so that texts suit it. */
export class ConfigStore {
  config: IConfig = {};
  isLoaded = false;
  private readonly setting = new SharedSetting<IConfig>({
    readAnew: async () => (await AiTextApi.selfConfig()).data ?? {},
    send: (config) => AiTextApi.saveSelfConfig(config),
    textOf: fieldTexts({
      style: 'aiSelfStyle',
      goods: 'aiSelfGoods',
      customers: 'aiSelfCustomers',
      tone: 'aiSelfTone',
      minAge: 'aiSelfAges',
      maxAge: 'aiSelfAges',
      minPrice: 'aiSelfPrices',
      maxPrice: 'aiSelfPrices',
      rem: 'remark',
    }),
  });

  constructor() {
    // Only the replacing of config is observed, not changes inside it, so updateProps has to make
    // a copy.
    makeAutoObservable<ConfigStore, 'setting'>(this, { config: observableRef, setting: false });
  }

  get hasChanges() {
    return this.setting.isChanged(this.config);
  }

  async loadConfig() {
    const config = (await AiTextApi.selfConfig()).data ?? {};
    // After the await the code is outside any action. Together, the three steps show observers a
    // loaded config and never a half-finished state.
    runInAction(() => {
      this.config = config;
      this.isLoaded = true;
      // From here on hasChanges measures edits against this config.
      this.setting.opened(config);
    });
  }

  /** For the page that waits for it. */
  load = () => this.loadConfig();

  updateProps = (key: ConfigPropType, value: string) => {
    this.config = { ...this.config, [key]: value };
  };

  async submit() {
    // What wasn't read would be lost.
    if (!this.isLoaded) throw new Error(t('listFailed'));
    const { minAge, maxAge, minPrice, maxPrice } = this.config;
    checkRange('aiSelfAges', minAge, maxAge);
    checkRange('aiSelfPrices', minPrice, maxPrice);
    return this.setting.save(this.config);
  }
}
