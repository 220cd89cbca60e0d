import { makeAutoObservable, runInAction } from 'mobx';
import { PayMode, PayType, type StoredPayRule } from '../../bill/StoredPayRules';
import { t } from '../../core/i18n';
import { SaveKey } from '../../core/SaveKey';
import { RechargeActApi } from './RechargeActApi';

const SHARES = [
  ['storeValuePayMode', 'storeValuePayValue'],
  ['giftPayMode', 'giftPayValue'],
] as const;

/** How principal and gift money pay for sales, while it is changed. */
export class StoredPayRuleStore {
  rule?: StoredPayRule = undefined;
  isTouched = false;
  private readonly saveKey = new SaveKey();

  constructor() {
    makeAutoObservable<StoredPayRuleStore, 'saveKey'>(this, { saveKey: false });
  }

  async load() {
    const rule = await RechargeActApi.getRechargePayMode();
    runInAction(() => {
      this.rule = rule;
      this.isTouched = false;
    });
  }

  /** Nothing else changes: what wasn't chosen stays as the shop has it. */
  change(values: Partial<StoredPayRule>) {
    if (!this.rule) return;
    this.isTouched = true;
    Object.assign(this.rule, values);
  }

  private check({ payMode, ...rule }: StoredPayRule) {
    if (payMode !== PayMode.SeparatePay) return;
    for (const [mode, value] of SHARES) {
      const share = Number(rule[value]);
      const isShare = rule[mode] === PayType.ByReceivableRatio;
      if (isShare && !(share > 0 && share <= 100)) throw new Error(t('deductionShareLimit'));
      if (rule[mode] === PayType.ByFixedAmount && !(share > 0))
        throw new Error(t('enterAmountFirst'));
    }
  }

  async save() {
    const { rule } = this;
    if (!rule) throw new Error(t('listFailed'));
    this.check(rule);
    await this.saveKey.save((hashKey) =>
      RechargeActApi.saveRechargePayMode({ jsonParam: { ...rule, hashKey } }),
    );
    runInAction(() => {
      this.isTouched = false;
    });
  }
}
