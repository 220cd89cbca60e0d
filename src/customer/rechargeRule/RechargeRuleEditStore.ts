import { makeAutoObservable, runInAction } from 'mobx';
import { shareOf } from '../../core/numbers/shareOf';
import { saveParameters } from '../../core/parameters/saveParameter';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyInWords } from '../../core/texts/moneyText';
import { bracketed } from '../../core/texts/punctuation';
import { RechargeActApi, type RechargeRule } from './RechargeActApi';
import { RechargeType, RoundType } from './RechargeType';
import { type TierField, type TierTexts, tierFault } from './tierFault';

export interface RechargeRuleItem extends TierTexts {
  rechargeId: number;
  rechargeMoneyWM: string;
  rewardMoneyWM: string;
}

const MOST_TIERS = 10;
const FIXED = 'recharge_rule_fixed_money';

const textOf = (value: unknown) => (Number(value) ? String(Number(value)) : '');

interface RuleForm {
  id?: number;
  ver?: number;
  /** The way of the gift with its tiers, as text: 50 yuan of one rule aren't 50 percent of another. */
  tiers: string;
  roundMode: string;
  fixedMoney: string;
}

/** The first rule of a shop begins as a percentage; one that doesn't say so gives amounts. */
const typeOf = ({ execVal }: Partial<RechargeRule> = {}): RechargeType =>
  execVal && Number(execVal.execType) !== RechargeType.Scale
    ? RechargeType.Fixed
    : RechargeType.Scale;

function formOf(rule?: RechargeRule): RuleForm {
  const { execOther = [] } = rule?.execVal ?? {};
  const tiers = execOther.map(({ num, value, score }) => [num, value, score].map(textOf));
  return {
    id: rule?.id,
    ver: rule?.ver,
    tiers: JSON.stringify([typeOf(rule), ...tiers]),
    roundMode: rule?.roundMode ?? RoundType.ROUND_HALF_UP,
    fixedMoney: stores.commonStore.systemParam[FIXED] === '1' ? '1' : '0',
  };
}

function sendRule({ id, ver, tiers, ...fields }: RuleForm, hashKey: string) {
  const [execType, ...rows] = JSON.parse(tiers);
  const execOther = rows.map(([num, value, score]: string[]) => ({ num, value, score }));
  const { shopId } = stores.commonStore;
  const rule = { shopId, execVal: { execType, execOther }, ...fields };
  // Every rule gives way to the next one: it is that one which must be the one that was seen.
  return RechargeActApi.addNewRule({ jsonParam: { ...rule, hashKey, seen: { id, ver } } });
}

/** The rule by which a shop adds to recharges, while it is changed. */
export class RechargeRuleEditStore {
  rechargeType: RechargeType = RechargeType.Scale;
  roundType: string = RoundType.ROUND_HALF_UP;
  /** Customers can pay only the amounts of the tiers. */
  fixedMoney = false;
  ruleItems: RechargeRuleItem[] = [];
  isLoaded = false;
  isTouched = false;
  private made = 0;
  private read: RuleForm = formOf();
  private readonly record = new SharedRecord<RuleForm, Awaited<ReturnType<typeof sendRule>>>({
    send: sendRule,
    readAnew: async () => formOf(await RechargeActApi.getRechargeList()),
    textOf: fieldTexts({}, { tiers: 'rechargeRule', roundMode: 'roundWay' }),
  });

  constructor() {
    makeAutoObservable<RechargeRuleEditStore, 'made' | 'read' | 'record'>(this, {
      made: false,
      read: false,
      record: false,
    });
  }

  get canAddMore() {
    return this.ruleItems.length < MOST_TIERS;
  }

  async setup() {
    const rule = await RechargeActApi.getRechargeList();
    runInAction(() => this.takeOver(rule));
  }

  private takeOver(rule?: RechargeRule) {
    const { execOther = [] } = rule?.execVal ?? {};
    this.rechargeType = typeOf(rule);
    this.roundType = rule?.roundMode ?? RoundType.ROUND_HALF_UP;
    this.fixedMoney = stores.commonStore.systemParam[FIXED] === '1';
    this.ruleItems = execOther.map(({ num, value, score }) =>
      this.tier({
        rechargeMoney: textOf(num),
        rewardMoney: textOf(value),
        score: textOf(score),
      }),
    );
    this.isLoaded = true;
    this.read = formOf(rule);
    this.record.opened(this.read);
  }

  private tier(texts: Partial<TierTexts> = {}): RechargeRuleItem {
    this.made += 1;
    const empty = { rechargeMoney: '', rewardMoney: '', score: '' };
    return { ...empty, ...texts, rechargeId: this.made, rechargeMoneyWM: '', rewardMoneyWM: '' };
  }

  addEmptyRule() {
    if (!this.canAddMore) return;
    this.isTouched = true;
    this.ruleItems.push(this.tier());
  }

  removeRechargeRuleItem(index: number) {
    this.isTouched = true;
    this.ruleItems.splice(index, 1);
  }

  changeRechargeType(type: RechargeType) {
    if (type === this.rechargeType) return;
    this.isTouched = true;
    this.rechargeType = type;
    // 50 yuan aren't 50 percent.
    for (const tier of this.ruleItems) tier.rewardMoney = '';
  }

  setRoundType(type: string) {
    this.isTouched = true;
    this.roundType = type;
  }

  updateFixedMoney(isOn: boolean) {
    this.isTouched = true;
    this.fixedMoney = isOn;
  }

  setScore(index: number, text: string) {
    this.isTouched = true;
    this.ruleItems[index].score = text;
  }

  /** Behind a share stands what it comes to: 50 that were meant as yuan are 250 of 500. */
  giftUnit({ rechargeMoney, rewardMoney }: TierTexts) {
    const { curMoneyUnit, priceScale } = stores.commonStore;
    if (this.rechargeType === RechargeType.Fixed) return curMoneyUnit;
    const gift = shareOf(Number(rechargeMoney), Number(rewardMoney), this.roundType, priceScale);
    return `%${gift ? bracketed(moneyInWords(gift)) : ''}`;
  }

  /** Takes over what was typed; what can't stay is emptied, in the field too, with the reason in its place. */
  ruleTextChange(value: string, index: number, field: TierField) {
    this.isTouched = true;
    this.ruleItems[index][field] = value;
    if (this.checkRule(index, field)) return undefined;
    return { errorMessage: this.ruleItems[index][`${field}WM`], echoValue: '' };
  }

  checkRule(index: number, field: TierField) {
    const tier = this.ruleItems[index];
    const fault = tierFault(this.ruleItems, index, field, this.rechargeType);
    tier[`${field}WM`] = fault;
    if (fault) tier[field] = '';
    return !fault;
  }

  async saveRule() {
    if (!this.isLoaded) throw new Error(t('listFailed'));
    const isRight = this.ruleItems
      .flatMap((_tier, index) => [
        this.checkRule(index, 'rechargeMoney'),
        this.checkRule(index, 'rewardMoney'),
      ])
      .every(Boolean);
    if (!isRight) throw new Error(t('checkMustWrite'));
    if (this.fixedMoney && !this.ruleItems.length) throw new Error(t('fixedNeedsTiers'));
    const tiers = this.ruleItems.map(({ rechargeMoney, rewardMoney, score }) => [
      ...[rechargeMoney, rewardMoney, score].map(textOf),
    ]);
    const { data } = await this.record.save({
      id: this.read.id,
      ver: this.read.ver,
      tiers: JSON.stringify([this.rechargeType, ...tiers]),
      roundMode: this.roundType,
      fixedMoney: this.fixedMoney ? '1' : '0',
    });
    runInAction(() => {
      this.isTouched = false;
    });
    const { saved = this.read } = this.record;
    this.read = { ...saved, id: data.val, ver: data.ver };
    this.record.opened(this.read);
    const { fixedMoney } = saved;
    // Not every server takes it from the rule.
    await saveParameters({ [FIXED]: fixedMoney });
  }
}
