import { makeAutoObservable } from 'mobx';
import { divide } from '../../core/numbers/DecimalMath';
import { discountFrom } from '../../core/numbers/discount';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { exampleText } from '../../core/texts/exampleText';
import { isChineseLocale, type TextKey, t } from '../../core/texts/i18n';
import type { PriceType } from '../prices/PriceTypeStore';
import { priceSettings } from '../prices/priceSettings';
import { hasRule } from '../prices/rules/PriceRule';
import type { SpuRange } from './GoodsBatchOptionsStore';

export const GoodsBatchChangePriceMode = { price: 0, refresh: 1 } as const;
export type GoodsBatchChangePriceMode =
  (typeof GoodsBatchChangePriceMode)[keyof typeof GoodsBatchChangePriceMode];

/** How the new prices come about; the numbers are the server's. */
export const GoodsBatchPriceTabMode = {
  fixedprice: 0,
  batchadd: 1,
  batchmul: 2,
  profit: 3,
  brand: 4,
} as const;
export type GoodsBatchPriceTabMode =
  (typeof GoodsBatchPriceTabMode)[keyof typeof GoodsBatchPriceTabMode];

interface PriceTab {
  key: string;
  typeid: GoodsBatchPriceTabMode;
  title: TextKey;
}

const { fixedprice, batchadd, batchmul, profit, brand } = GoodsBatchPriceTabMode;

export const GOODS_MODIFY_PRICE_TABS: PriceTab[] = [
  { key: 'fixedprice', typeid: fixedprice, title: 'uniformPrice' },
  { key: 'batchadd', typeid: batchadd, title: 'unifiedPlusMinus' },
  { key: 'batchmul', typeid: batchmul, title: 'uniformlyMultiply' },
];

/** Whether some price of the shop follows from another one. */
const hasPriceRules = () =>
  stores.commonStore.enableProvinceProxy ||
  priceSettings.bySupplier() ||
  priceSettings.byClass() ||
  stores.priceTypeStore.availablePriceList.some(hasRule);

/**
 * Prices that follow from the purchase price or the shop's rules are offered where it uses them. With a
 * profit rate they tell the purchase price.
 */
export const refreshPriceTabs = (): PriceTab[] => [
  ...(priceSettings.byProfitRate() && stores.commonStore.hasGeneralPermission(Generals.purprice)
    ? [{ key: 'profit', typeid: profit, title: 'byProfitRate' } as const]
    : []),
  ...(hasPriceRules() ? [{ key: 'brand', typeid: brand, title: 'byPriceRules' } as const] : []),
];

/** A price type with what was typed for it. */
export interface PriceInput {
  codeName: string;
  codeValue: number;
  /** What the server gets: of a profit rate the share, 0.35 for 35. */
  inputValue: string;
}

const maySee = ({ codeValue }: Pick<PriceType, 'codeValue'>) =>
  PermissionSvc.hasPermission(
    Features.goods[`stdprice${codeValue}` as 'stdprice1' | 'stdprice2' | 'stdprice3'],
  );

/** The sale prices that the user may see. */
export const getVisibleSalesRefreshPriceItems = (root = stores) =>
  root.priceTypeStore.availablePriceList
    .filter(maySee)
    .map(({ codeValue, codeName }) => ({ key: `stdprice${codeValue}`, title: codeName }));

/** The prices that can follow from others: by brand also what the shop pays. */
export function getVisibleRefreshPriceItems(root = stores, way?: GoodsBatchPriceTabMode) {
  const sales = getVisibleSalesRefreshPriceItems(root);
  const { commonStore } = root;
  const seesPurchase = commonStore.hasGeneralPermission(Generals.purprice);
  if (way !== brand || !commonStore.enableProvinceProxy || !seesPurchase) return sales;
  return [{ key: 'purPrice', title: t('purchasePrice') }, ...sales];
}

const isNumber = (text: string) => /^-?(\d+\.?\d*|\.\d+)$/.test(text);

/** What is wrong with a typed change of prices; nothing for a good one. */
export function checkPriceModifyValid(text: string, way: GoodsBatchPriceTabMode) {
  if (!text) return undefined;
  if (!isNumber(text)) return t('pleaseInputNumber');
  const tab = GOODS_MODIFY_PRICE_TABS.find(({ typeid }) => typeid === way);
  if (way === batchadd || Number(text) > 0 || !tab) return undefined;
  return t('mustBeAboveZero', { name: t(tab.title) });
}

/** Where people say "85折" for 85%, a factor may be meant as one. Nobody says "10折". */
export const mayBeDiscount = (factor: string) => isChineseLocale() && /^[2-9]\d?$/.test(factor);

export function checkProfitRate(text: string) {
  if (!text) return undefined;
  if (!isNumber(text)) return t('pleaseEnterValidNumber');
  if (Number(text) > 99.9 || Number(text) < 0) return exampleText('pleaseEnter0999Number');
  return /^\d*\.?\d?$/.test(text) ? undefined : t('onlyOneDecimal');
}

/** New prices for many goods, as they are being typed. */
export class GoodsBatchChangePriceStore {
  mode: GoodsBatchChangePriceMode = GoodsBatchChangePriceMode.price;
  priceTabMode: GoodsBatchPriceTabMode = fixedprice;
  prices: PriceInput[] = [];

  constructor(readonly spuRange: SpuRange) {
    makeAutoObservable(this, { spuRange: false });
  }

  /** Another way means another number: what was typed is gone. */
  setPriceTabMode(way: GoodsBatchPriceTabMode) {
    if (this.priceTabMode === way) return;
    this.priceTabMode = way;
    this.resetBatchAdjustPriceData();
  }

  setMode(mode: GoodsBatchChangePriceMode) {
    this.mode = mode;
    const tabs =
      mode === GoodsBatchChangePriceMode.price ? GOODS_MODIFY_PRICE_TABS : refreshPriceTabs();
    this.setPriceTabMode(tabs[0].typeid);
  }

  setPriceInputValue(codeValue: number, text: string) {
    const isRate = this.priceTabMode === profit;
    for (const price of this.prices) {
      if (price.codeValue !== codeValue) continue;
      price.inputValue = isRate && text ? String(divide(text, 100)) : text;
    }
  }

  resetBatchAdjustPriceData() {
    for (const price of this.prices) price.inputValue = '';
  }

  /** The price types may not be there yet when the sheet opens. */
  async loadPriceList() {
    const { priceTypeStore } = stores;
    if (!priceTypeStore.priceItems) await priceTypeStore.getPriceItems();
    this.setPrices(priceTypeStore.availablePriceList.filter(maySee));
  }

  private setPrices(types: PriceType[]) {
    this.prices = types.map(({ codeName, codeValue }) => ({ codeName, codeValue, inputValue: '' }));
  }

  /** Who multiplies by 8, or by 0.08, may have meant 8% more. */
  get doubtfulFactors() {
    if (this.priceTabMode !== batchmul) return [];
    return this.prices.filter(
      ({ inputValue }) => inputValue && (Number(inputValue) >= 2 || Number(inputValue) < 0.5),
    );
  }

  /** 8 and 80 are both 80% of a price. */
  takeAsDiscount({ codeValue, inputValue }: PriceInput) {
    const unit = Number(inputValue) < 10 ? 'tenths' : 'percent';
    this.setPriceInputValue(codeValue, String(discountFrom(unit, inputValue)));
  }

  get hasInput() {
    return this.prices.some(({ inputValue }) => inputValue !== '');
  }

  /** What was typed; by the shop's rules only the key of the price that follows from them. */
  form(ruledKey?: string) {
    const typed = this.prices.filter(({ inputValue }) => inputValue !== '');
    const values = ruledKey
      ? { [ruledKey]: 1 }
      : Object.fromEntries(
          typed.map(({ codeValue, inputValue }) => [`stdprice${codeValue}`, Number(inputValue)]),
        );
    return { spuRange: this.spuRange, typeid: this.priceTabMode, ...values };
  }
}
