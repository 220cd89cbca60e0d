import { makeAutoObservable, runInAction } from 'mobx';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { t } from '../../core/texts/i18n';
import { operation } from '../../net/operation';

export const DeductionType = { ratio: 1, fixed: 2 } as const;
export type DeductionType = (typeof DeductionType)[keyof typeof DeductionType];

export type GiftRounding = 'none' | 'floor';

interface Rule {
  opened: boolean | number;
  payMode: number;
  payValue: number;
  giftPayMoneyRoundMode: GiftRounding;
}

const fetchRule = operation<Rule>('vx-fin-acct-finAcctComp-getGiftMoneyPayMode');
const saveRule = operation('vx-fin-acct-finAcctComp-saveGiftMoneyPayMode');

interface DeductionForm {
  opened: boolean;
  /** Type, value and rounding as one text: 50 % aren't 50 yuan. */
  share: string;
}

/** How much of his gift money a customer may spend on one bill, while it is edited. */
export class GiftDeductionStore {
  isLoaded = false;
  enableStoredGiftDeduction = false;
  deductionType: DeductionType = DeductionType.ratio;
  /** Each type keeps its own last value. */
  private values: Record<DeductionType, number> = { 1: 0, 2: 0 };
  giftPayMoneyRoundMode: GiftRounding = 'none';

  private readonly setting = new SharedSetting<DeductionForm>({
    async readAnew() {
      const now = new GiftDeductionStore();
      await now.load();
      return now.form;
    },
    send({ opened, share }) {
      const [payMode, payValue, giftPayMoneyRoundMode] = JSON.parse(share);
      return saveRule({ jsonParam: { opened, payMode, payValue, giftPayMoneyRoundMode } });
    },
    textOf: fieldTexts({}, { opened: 'enableGiftDeduction', share: 'setForDeductionStoredGift' }),
  });

  constructor() {
    makeAutoObservable<this, 'setting'>(this, { setting: false }, { autoBind: true });
  }

  private get form(): DeductionForm {
    const { deductionType, deductionValue, giftPayMoneyRoundMode } = this;
    return {
      opened: this.enableStoredGiftDeduction,
      share: JSON.stringify([deductionType, deductionValue, giftPayMoneyRoundMode]),
    };
  }

  get hasChanges() {
    return this.setting.isChanged(this.form);
  }

  get deductionValue() {
    return this.values[this.deductionType];
  }

  async load() {
    const { data } = await fetchRule();
    runInAction(() => {
      this.deductionType =
        data.payMode === DeductionType.fixed ? DeductionType.fixed : DeductionType.ratio;
      this.values[this.deductionType] = Number(data.payValue) || 0;
      this.enableStoredGiftDeduction = Number(data.opened) === 1;
      this.giftPayMoneyRoundMode = data.giftPayMoneyRoundMode;
      this.isLoaded = true;
      this.setting.opened(this.form);
    });
  }

  setEnabled(isOn: boolean) {
    this.enableStoredGiftDeduction = isOn;
  }

  setType(type: DeductionType) {
    this.deductionType = type;
    if (type === DeductionType.fixed) this.giftPayMoneyRoundMode = 'none';
  }

  setValue(text: string) {
    this.values[this.deductionType] = Number(text) || 0;
  }

  setRounding(mode: GiftRounding) {
    this.giftPayMoneyRoundMode = mode;
  }

  async save() {
    if (!this.isLoaded) throw new Error(t('listFailed'));
    const { deductionType, deductionValue } = this;
    const isRatio = deductionType === DeductionType.ratio;
    const isGood = deductionValue > 0 && (!isRatio || deductionValue <= 100);
    if (this.enableStoredGiftDeduction && !isGood) {
      throw new Error(t(isRatio ? 'pleaseSetDeductionRatio' : 'pleaseSetDeductionAmount'));
    }
    await this.setting.save(this.form);
  }
}
