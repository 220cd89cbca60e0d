import { makeAutoObservable, observable, observableRef } from 'mobx';
import { plus } from '../../../core/numbers/DecimalMath';
import { roundNum } from '../../../core/numbers/roundNum';
import { stepped } from '../../../core/numbers/stepped';
import { t } from '../../../core/texts/i18n';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { SkuId, SkuStock } from '../GoodsDetail';
import { skuKey } from '../skuKey';

/** One number for each colour and size of a style. */
export class SkuNumbers {
  private readonly nums = observable.map<string, number>();
  private readonly given: Map<string, SkuStock>;
  readonly others: readonly SkuStock[];
  /** The number on its way to all sizes of a colour: they show it already, and get it at its end. */
  private typed: ReadonlyMap<string, number> = new Map();

  constructor(
    readonly colors: readonly ChosenSpec[],
    readonly sizes: readonly ChosenSpec[],
    given: readonly SkuStock[] = [],
    /** Of those that the style no longer has, what is left counts as well. */
    countsOthers = false,
  ) {
    this.given = new Map(given.map((row) => [skuKey(row), row]));
    this.nums.replace(given.map((row) => [skuKey(row), Number(row.stockNum) || 0]));
    const own = new Set(this.skusOf().map(skuKey));
    this.others = countsOthers ? given.filter((row) => row.stockNum && !own.has(skuKey(row))) : [];
    makeAutoObservable<SkuNumbers, 'given' | 'typed' | 'skusOf' | 'shownNum'>(this, {
      colors: false,
      sizes: false,
      given: false,
      others: false,
      typed: observableRef,
      numOf: false,
      skusOf: false,
      sumOf: false,
      shownNum: false,
    });
  }

  /** The same numbers, with what was typed, for other colours and sizes. */
  withSpecs(colors: readonly ChosenSpec[], sizes: readonly ChosenSpec[]) {
    const next = new SkuNumbers(colors, sizes, [...this.given.values()]);
    next.nums.merge(this.nums);
    return next;
  }

  /** All of them, or those of one colour, or one alone. */
  private skusOf(color?: ChosenSpec, size?: ChosenSpec): SkuId[] {
    return (color ? [color] : this.colors).flatMap(({ codeValue: colorId }) =>
      (size ? [size] : this.sizes).map(({ codeValue: sizeId }) => ({ colorId, sizeId })),
    );
  }

  numOf(color: ChosenSpec, size: ChosenSpec): number {
    return this.shownNum({ colorId: color.codeValue, sizeId: size.codeValue });
  }

  private shownNum(sku: SkuId): number {
    const key = skuKey(sku);
    return this.typed.get(key) ?? this.nums.get(key) ?? 0;
  }

  sumOf(color?: ChosenSpec): number {
    const skus = color ? this.skusOf(color) : [...this.skusOf(), ...this.others];
    return plus(0, ...skus.map((sku) => this.shownNum(sku)));
  }

  /** Colour by colour, with what the given rows said besides. */
  get rows(): SkuStock[] {
    return [...this.skusOf(), ...this.others].map((sku) => ({
      ...(this.given.get(skuKey(sku)) ?? sku),
      stockNum: this.nums.get(skuKey(sku)) ?? 0,
    }));
  }

  get changedRows(): SkuStock[] {
    return this.rows
      .map((row) => ({ ...row, seenNum: Number(this.given.get(skuKey(row))?.stockNum) || 0 }))
      .filter(({ stockNum, seenNum }) => stockNum !== seenNum);
  }

  typeForAll(color: ChosenSpec, num: number) {
    this.typed = new Map(this.skusOf(color).map((sku) => [skuKey(sku), num]));
  }

  endTyping() {
    this.typed = new Map();
  }

  /** Puts the number to all of them, or where it is said. Refuses by an error. */
  change(num: number, color?: ChosenSpec, size?: ChosenSpec) {
    this.endTyping();
    if (num < 0) throw new Error(t('naturalNumber'));
    const rounded = roundNum(num);
    for (const sku of this.skusOf(color, size)) this.nums.set(skuKey(sku), rounded);
  }

  /** One more or one less; what is there already never falls below 0 by it. */
  step(by: number, color?: ChosenSpec, size?: ChosenSpec) {
    for (const sku of this.skusOf(color, size)) {
      const num = this.nums.get(skuKey(sku)) ?? 0;
      const next = stepped(num, by);
      if (by > 0 || next >= 0) this.nums.set(skuKey(sku), next);
    }
  }
}
