import { makeAutoObservable } from 'mobx';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { t } from '../../core/texts/i18n';
import { ParameterStore } from '../ParameterStore';

const CODE = 'sales_bill_coupon_num_limit';

export const LimitType = { NumOrdersLimit: 1, NumItemsLimit: 2 } as const;
export type LimitType = (typeof LimitType)[keyof typeof LimitType];

interface Config {
  flag: boolean;
  limitType: LimitType;
  /** 0 for none. */
  couponNumPerBill: number;
  couponNumPerItem: number;
}

const DEFAULT: Config = {
  flag: false,
  limitType: LimitType.NumOrdersLimit,
  couponNumPerBill: 0,
  couponNumPerItem: 0,
};

const FIELDS = {
  [LimitType.NumOrdersLimit]: 'couponNumPerBill',
  [LimitType.NumItemsLimit]: 'couponNumPerItem',
} as const;

function read(text: string): Config {
  try {
    const { flag, limitType, couponNumPerBill, couponNumPerItem } = JSON.parse(text);
    if (typeof limitType !== 'number') return DEFAULT;
    return {
      flag: flag === 1,
      limitType: limitType === LimitType.NumItemsLimit ? limitType : LimitType.NumOrdersLimit,
      couponNumPerBill: Number(couponNumPerBill) || 0,
      couponNumPerItem: Number(couponNumPerItem) || 0,
    };
  } catch {
    return DEFAULT;
  }
}

const formOf = ({ flag, limitType, couponNumPerBill, couponNumPerItem }: Config) => ({
  flag: flag ? 1 : 0,
  limitType,
  ...(couponNumPerBill > 0 && { couponNumPerBill }),
  ...(couponNumPerItem > 0 && { couponNumPerItem }),
});

/** How many coupons may pay for one bill, while it is edited. */
export class CouponUsageSettingsStore {
  private readonly parameters = new ParameterStore([CODE]);
  private readonly setting = new SharedSetting<Config>({
    readAnew: async () => {
      await this.parameters.load();
      return this.stored;
    },
    send: (config) => this.parameters.save({ [CODE]: formOf(config) }),
    textOf: fieldTexts(
      {},
      {
        flag: 'couponUsageCount',
        limitType: 'limitedFor',
        couponNumPerBill: 'limitPerBill',
        couponNumPerItem: 'limitPerItem',
      },
    ),
  });
  private edited?: Config = undefined;

  constructor() {
    makeAutoObservable<this, 'setting'>(this, { setting: false }, { autoBind: true });
  }

  get isLoaded() {
    return this.parameters.isLoaded;
  }

  async load() {
    await this.parameters.load();
    this.setting.opened(this.stored);
  }

  private get stored() {
    return read(this.parameters.value(CODE));
  }

  get config(): Config {
    return this.edited ?? this.stored;
  }

  get hasChanges() {
    return JSON.stringify(this.config) !== JSON.stringify(this.stored);
  }

  /** The number that the chosen kind of limit has. */
  get num() {
    return this.config[FIELDS[this.config.limitType]];
  }

  switchLimit(flag: boolean) {
    this.edited = { ...this.config, flag };
  }

  handleLimitTypeChange(limitType: LimitType) {
    this.edited = { ...this.config, limitType };
  }

  onUpdateCouponNum(text: string) {
    const { config } = this;
    this.edited = { ...config, [FIELDS[config.limitType]]: Number(text) || 0 };
  }

  async onSubmit() {
    if (this.config.flag && !(this.num > 0)) throw new Error(t('inputNum'));
    await this.setting.save(this.config);
    this.endEdit();
  }

  private endEdit() {
    this.edited = undefined;
  }
}
