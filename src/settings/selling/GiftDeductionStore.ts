import { makeAutoObservable, runInAction } from 'mobx';
import { t } from '../../core/i18n';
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

/** How much of his gift money a customer may spend on one bill, while it is edited. */
export class GiftDeductionStore {
  isLoaded = false;
  isEditingUI = false;
  enableStoredGiftDeduction = false;
  deductionType: DeductionType = DeductionType.ratio;
  /** Each type keeps its own last value. */
  private values: Record<DeductionType, number> = { 1: 0, 2: 0 };
  giftPayMoneyRoundMode: GiftRounding = 'none';

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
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
    });
  }

  setEnabled(isOn: boolean) {
    this.enableStoredGiftDeduction = isOn;
    this.isEditingUI = true;
  }

  setType(type: DeductionType) {
    this.deductionType = type;
    if (type === DeductionType.fixed) this.giftPayMoneyRoundMode = 'none';
    this.isEditingUI = true;
  }

  setValue(text: string) {
    this.values[this.deductionType] = Number(text) || 0;
    this.isEditingUI = true;
  }

  setRounding(mode: GiftRounding) {
    this.giftPayMoneyRoundMode = mode;
    this.isEditingUI = true;
  }

  async save() {
    if (!this.isLoaded) throw new Error(t('listFailed'));
    const { deductionType, deductionValue, giftPayMoneyRoundMode } = this;
    const isRatio = deductionType === DeductionType.ratio;
    const isGood = deductionValue > 0 && (!isRatio || deductionValue <= 100);
    if (this.enableStoredGiftDeduction && !isGood) {
      throw new Error(t(isRatio ? 'pleaseSetDeductionRatio' : 'pleaseSetDeductionAmount'));
    }
    await saveRule({
      jsonParam: {
        opened: this.enableStoredGiftDeduction,
        payMode: deductionType,
        payValue: deductionValue,
        giftPayMoneyRoundMode,
      },
    });
    runInAction(() => {
      this.isEditingUI = false;
    });
  }
}
