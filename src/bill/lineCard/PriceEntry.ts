import { makeAutoObservable } from 'mobx';
import { discountFrom, discountIn } from '../../core/numbers/discount';
import { MOST_AMOUNT } from '../../core/numbers/mostAmount';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { belowNothing, paidPercent, writtenPercent } from '../../core/texts/writtenDiscount';
import type { BillDetailEditorStore } from '../grid/BillDetailEditorStore';
import { newlyTyped } from '../paying/sheet/newlyTyped';
import { withKey } from '../paying/sheet/withKey';

export type PriceField = 'realPrice' | 'discount';

/** Why a text can't be a price or a discount. */
function refusalOf(text: string) {
  const { priceScale } = stores.commonStore;
  const [, decimals = '', ...more] = text.split('.');
  if (text.includes('-')) return t('notAllowNegative');
  if (more.length || /[^\d.]/.test(text)) return t('pleaseInputNumber');
  if (decimals.length > priceScale) {
    return t('inputMaxDecimalPlaces', { n: priceScale });
  }
  return Number(text) > MOST_AMOUNT ? t('amountMoreThanLimit') : undefined;
}

/** The price of a line or its discount, typed digit by digit: the other one follows each key. */
export class PriceEntry {
  current: PriceField = 'realPrice';
  /** Why the last key wasn't taken. */
  error = '';
  refusals = 0;
  /** Nothing before the first key, which replaces the old number. */
  private typed?: string = undefined;
  private readonly former: number;

  constructor(
    private readonly editor: BillDetailEditorStore,
    private readonly take: (realPrice: number) => unknown,
  ) {
    this.former = editor.item.realPrice;
    makeAutoObservable<PriceEntry, 'editor' | 'take' | 'former'>(this, {
      editor: false,
      take: false,
      former: false,
    });
  }

  get goodsName() {
    const { name, colorName, sizeName } = this.editor.item.goodsItem;
    return [name, colorName, sizeName].filter(Boolean).join(' ');
  }

  textOf(field: PriceField) {
    if (field === this.current && this.typed !== undefined) return this.typed;
    const { roundRealPrice } = this.editor.item;
    return field === 'discount' ? writtenPercent(this.shownPercent) : String(roundRealPrice);
  }

  /** The percentage of the list price that is paid, as it stands there or is being typed. */
  get paidPercent() {
    const { current, typed } = this;
    return current === 'discount' && typed !== undefined ? paidPercent(typed) : this.shownPercent;
  }

  private get shownPercent() {
    return discountIn('percent', this.editor.item.showDiscount);
  }

  choose(field: PriceField) {
    if (field === this.current) return;
    this.current = field;
    this.typed = undefined;
    this.error = '';
  }

  press(key: string) {
    this.type(withKey(this.typed ?? '', key));
  }

  erase() {
    this.type(this.textOf(this.current).slice(0, -1));
  }

  clear() {
    this.type('');
  }

  /** The next key replaces the number. */
  get isNew() {
    return this.typed === undefined;
  }

  /** The whole text, as a field with real keys has it. */
  change(text: string, replacesAll = false) {
    const isBehind = this.isNew && !replacesAll;
    this.type(isBehind ? newlyTyped(this.textOf(this.current), text) : text);
  }

  /** Hands the price over, unless it is refused. */
  async confirm(): Promise<boolean> {
    try {
      await this.take(this.editor.item.realPrice);
      return true;
    } catch (error) {
      this.refuse((error as Error).message);
      return false;
    }
  }

  private refuse(reason: string) {
    this.error = reason;
    this.refusals += 1;
  }

  private type(text: string) {
    const { editor, former, current } = this;
    const refusal =
      refusalOf(text) ?? (current === 'discount' ? belowNothing(paidPercent(text)) : undefined);
    if (refusal) {
      this.refuse(refusal);
      return;
    }
    this.error = '';
    this.typed = text;
    // An emptied field is no price of 0.
    if (!/\d/.test(text)) editor.item.realPrice = former;
    else if (current === 'discount') {
      editor.updateDiscount(discountFrom('percent', paidPercent(text)));
    } else editor.updatePrice(Number(text));
  }
}
