import { makeAutoObservable, runInAction } from 'mobx';
import { PayMode, PayType, type StoredPayRule } from '../../bill/StoredPayRules';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { t } from '../../core/texts/i18n';
import { RechargeActApi } from './RechargeActApi';

const SHARES = [
  ['storeValuePayMode', 'storeValuePayValue'],
  ['giftPayMode', 'giftPayValue'],
] as const;

/** How much of one kind of money may pay: 50 % of one rule aren't 50 yuan of another. */
type Share = [mode: number, value: number, round: number];

interface RuleForm extends Pick<StoredPayRule, 'payMode' | 'payPriority'> {
  /** Each a `Share` as text. */
  principal: string;
  gift: string;
}

function formOf({ payMode, payPriority, ...rule }: StoredPayRule): RuleForm {
  const principal: Share = [
    rule.storeValuePayMode,
    Number(rule.storeValuePayValue) || 0,
    rule.storeValuePayMoneyRoundMode,
  ];
  const gift: Share = [
    rule.giftPayMode,
    Number(rule.giftPayValue) || 0,
    rule.giftPayMoneyRoundMode,
  ];
  return {
    payMode,
    payPriority,
    principal: JSON.stringify(principal),
    gift: JSON.stringify(gift),
  };
}

function ruleOf({ payMode, payPriority, ...shares }: RuleForm): StoredPayRule {
  const [principal, gift]: Share[] = [shares.principal, shares.gift].map((text) =>
    JSON.parse(text),
  );
  return {
    payMode,
    payPriority,
    storeValuePayMode: principal[0],
    storeValuePayValue: principal[1],
    storeValuePayMoneyRoundMode: principal[2],
    giftPayMode: gift[0],
    giftPayValue: gift[1],
    giftPayMoneyRoundMode: gift[2],
  };
}

/** How principal and gift money pay for sales, while it is changed. */
export class StoredPayRuleStore {
  rule?: StoredPayRule = undefined;
  private readonly setting = new SharedSetting<RuleForm>({
    readAnew: async () => formOf(await RechargeActApi.getRechargePayMode()),
    send: (form, _changes, hashKey) =>
      RechargeActApi.saveRechargePayMode({ jsonParam: { ...ruleOf(form), hashKey } }),
    textOf: fieldTexts(
      {},
      {
        payMode: 'storedValuePaymentMethod',
        payPriority: 'payPriority',
        principal: 'storedPrincipalPayment',
        gift: 'giftPayment',
      },
    ),
  });

  constructor() {
    makeAutoObservable<StoredPayRuleStore, 'setting'>(this, { setting: false });
  }

  get isTouched() {
    return Boolean(this.rule) && this.setting.isChanged(formOf(this.rule as StoredPayRule));
  }

  async load() {
    const rule = await RechargeActApi.getRechargePayMode();
    runInAction(() => this.takeOver(rule));
  }

  private takeOver(rule: StoredPayRule) {
    this.rule = rule;
    this.setting.opened(formOf(rule));
  }

  /** Nothing else changes: what wasn't chosen stays as the shop has it. */
  change(values: Partial<StoredPayRule>) {
    if (this.rule) Object.assign(this.rule, values);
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
    const form = formOf(rule);
    await this.setting.save(form);
    // The page stays open, with what others have changed.
    this.takeOver(ruleOf(this.setting.saved ?? form));
  }
}
