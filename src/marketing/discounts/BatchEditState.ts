import { makeAutoObservable } from 'mobx';
import { ExecType, type GoodsRule, ruleNumber } from './goodsRule';

/** One rule for many goods while it is typed. */
export class BatchEditState {
  execType: ExecType = ExecType.discount;
  num = 0;

  constructor() {
    makeAutoObservable(this);
  }

  setType(execType: ExecType) {
    this.execType = execType;
  }

  /** Says whether the number fits. */
  type(text: string): boolean {
    const num = ruleNumber(this.execType, Number(text));
    if (num !== undefined) this.num = num;
    return num !== undefined;
  }

  /** The number may have been typed for the other kind: 199 is a price, but no discount. */
  get rule(): Pick<GoodsRule, 'execType' | 'execNum'> | undefined {
    const execNum = ruleNumber(this.execType, this.num);
    return execNum === undefined ? undefined : { execType: this.execType, execNum };
  }
}
