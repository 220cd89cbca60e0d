import { action, computed, makeObservable, observable } from 'mobx';
import { stores } from '../../core/stores';
import type { PriceIntegerMethod } from '../prices/PriceIntegerMethod';
import type { MallPriceMap } from '../props/GoodsPropsAdjustApi';
import { codeOfMethod, methodOfCode } from './mallRounding';

/** How a mall price follows from a price of the shop, while it is being edited. */
export abstract class MallPriceRuleStore {
  localPriceTypeId: number;
  openRound: boolean;
  percent: number;
  plus: number;
  priceIntegerMethod: PriceIntegerMethod;
  isTouched = false;

  constructor({ localPriceTypeId = 0, percentage, addition, pricedec = 0 }: MallPriceMap) {
    this.localPriceTypeId = Number(localPriceTypeId);
    this.openRound = Number(pricedec) > 0;
    this.percent = Number(percentage) || 1;
    this.plus = Number(addition) || 0;
    this.priceIntegerMethod = methodOfCode(Number(pricedec));
    makeObservable(this, {
      localPriceTypeId: observable,
      openRound: observable,
      percent: observable,
      plus: observable,
      priceIntegerMethod: observable,
      localPriceTypeName: computed,
      dataSource: computed,
      onPriceTypeChange: action,
      onOpenRoundChange: action,
      onOpenRoundMethodChange: action,
      onPercentChange: action,
      onPlusChanged: action,
    });
  }

  abstract save(): Promise<unknown>;

  get localPriceTypeName() {
    const { availablePriceList } = stores.priceTypeStore;
    const chosen = availablePriceList.find(({ codeValue }) => codeValue === this.localPriceTypeId);
    return chosen?.codeName ?? '';
  }

  get dataSource() {
    const { localPriceTypeName: priceTypeName, openRound, percent, plus } = this;
    const { availablePriceList: localPriceList } = stores.priceTypeStore;
    return { priceTypeName, openRound, percent, plus, localPriceList };
  }

  onPriceTypeChange(codeValue: number | string) {
    this.isTouched = true;
    this.localPriceTypeId = Number(codeValue);
  }

  onOpenRoundChange(isOn: boolean) {
    this.isTouched = true;
    this.openRound = isOn;
  }

  onOpenRoundMethodChange(method: PriceIntegerMethod) {
    this.isTouched = true;
    this.priceIntegerMethod = method;
  }

  /** 0 stands for no factor, here as in what is loaded. */
  onPercentChange(percent: number) {
    this.isTouched = true;
    this.percent = percent || 1;
  }

  onPlusChanged(plus: number) {
    this.isTouched = true;
    this.plus = plus;
  }

  protected get map(): Required<MallPriceMap> {
    const { localPriceTypeId, percent: percentage, plus: addition } = this;
    const pricedec = codeOfMethod(this.openRound, this.priceIntegerMethod);
    return { localPriceTypeId, percentage, addition, pricedec };
  }
}
