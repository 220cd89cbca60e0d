import { makeAutoObservable, observable, observableRef } from 'mobx';
import { Ticked } from '../../components/list/Ticked';
import { NewestRequest } from '../../core/loading/NewestRequest';
import type { ChosenGoods } from '../../goods/goodsWithIds';
import { goodsWithIds } from '../../goods/goodsWithIds';
import { ExecType, type GoodsRule } from './goodsRule';

/** The goods of a discount while each gets its number. */
export class DiscountGoodsStore {
  goodsItems: ChosenGoods[] = [];
  isChoose = false;
  /** By the goods' keys. Rows ask it: a typed number draws no other. */
  readonly rules = observable.map<string, GoodsRule>({}, { deep: false });
  readonly selectedGoodsItems = new Ticked<ChosenGoods>(({ key }) => key);
  private readonly loads = new NewestRequest();
  private opened: string;

  constructor(rules: readonly GoodsRule[]) {
    for (const rule of rules) this.rules.set(String(rule.spuId), rule);
    this.opened = this.content;
    makeAutoObservable<DiscountGoodsStore, 'loads'>(this, {
      goodsItems: observableRef,
      selectedGoodsItems: false,
      loads: false,
    });
  }

  private get content() {
    return JSON.stringify([...this.rules.values()]);
  }

  get hasChanges() {
    return this.content !== this.opened;
  }

  get isComplete() {
    return [...this.rules.values()].every(({ execNum }) => execNum);
  }

  /** Their pictures and prices. */
  async load() {
    await this.loads.apply(goodsWithIds([...this.rules.keys()]), (goods) => {
      this.goodsItems = goods;
    });
  }

  /** Goods that stay keep their rules and their places, new ones begin without a number. */
  choose(keys: readonly string[]) {
    return this.loads.apply(goodsWithIds(keys), (goods) => {
      const chosen = new Map(goods.map((item) => [item.key, item]));
      const left = [...this.rules].filter(([key]) => chosen.has(key));
      const added = goods
        .filter(({ key }) => !this.rules.has(key))
        .map(({ key, name }): [string, GoodsRule] => [
          key,
          { spuId: Number(key), spuName: name, execType: ExecType.discount },
        ]);
      this.rules.replace([...left, ...added]);
      this.goodsItems = [...this.rules.keys()].flatMap((key) => chosen.get(key) ?? []);
      this.selectedGoodsItems.clear();
    });
  }

  setRule(key: string, rule: Pick<GoodsRule, 'execType' | 'execNum'>) {
    const old = this.rules.get(key);
    if (old) this.rules.set(key, { ...old, ...rule });
  }

  remove({ key }: ChosenGoods) {
    this.rules.delete(key);
    this.goodsItems = this.goodsItems.filter((goods) => goods.key !== key);
    this.selectedGoodsItems.clear();
  }

  setChoosing(isChoose: boolean) {
    this.isChoose = isChoose;
    this.selectedGoodsItems.clear();
  }

  /** The ticked goods get the rule, or all of them where none is ticked. */
  setAll(rule: Pick<GoodsRule, 'execType' | 'execNum'>) {
    const { keys } = this.selectedGoodsItems;
    for (const key of keys.length ? keys : [...this.rules.keys()]) this.setRule(key, rule);
    this.setChoosing(false);
  }

  markSaved() {
    this.opened = this.content;
  }
}
