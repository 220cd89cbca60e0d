import { makeAutoObservable, observable, runInAction } from 'mobx';
import { NumberUtl } from '../../../core/numbers/NumberUtl';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import { PRICE_FIELDS, type PriceField, type Prices, type SkuId } from '../GoodsDetail';
import type { GoodsEditType } from '../GoodsEditStore';
import { GoodsEditItemPermissionObj, generalOfRow, sightOfPrice } from '../goodsRights';
import { skuPriceKey } from '../skuKey';

export interface MultiPriceParams {
  /** False where the goods are only looked at. */
  editable: boolean;
  goodsEditType?: GoodsEditType;
  colors: ChosenSpec[];
  sizes: ChosenSpec[];
  orgSuppId?: number | string;
  /** By `skuPriceKey`. */
  prices?: Map<string, number>;
  /** What colours and sizes cost that have no price of their own yet. */
  single?: Prices;
  /** What follows from a price by the shop's rules. */
  pricesFrom?: (field: PriceField, price: number) => Promise<Prices>;
  onPriceChange: (prices: Map<string, number>) => void;
}

/** A column of the grid: 0 is the purchase price, 1 to 5 are the sale prices. */
export interface PriceItem {
  code: number;
  name: string;
  editable: boolean;
}

interface Cell {
  priceItem: PriceItem;
  /** Left out for all of them. */
  color?: ChosenSpec;
  size?: ChosenSpec;
}

function maySee(field: PriceField) {
  const general = generalOfRow[field];
  if (general) return PermissionSvc.hasGeneralPermission(general);
  return PermissionSvc.hasPermission(sightOfPrice[field]);
}

const keyOf = ({ priceItem, color, size }: Required<Cell>) =>
  skuPriceKey(PRICE_FIELDS[priceItem.code], {
    colorId: color.codeValue,
    sizeId: size.codeValue,
  });

/** The prices of each colour and size, also those that the user isn't shown. */
export class MultiPriceEditStore {
  readonly stashPrices = observable.map<string, number>();
  /** Prices that were there already and have been worked out anew since. */
  private readonly replaced = observable.set<string>();
  readonly colors: readonly ChosenSpec[];
  readonly sizes: readonly ChosenSpec[];
  readonly priceItems: readonly PriceItem[];
  hasChanges = false;
  /** Settles when all prices are there that follow from others. */
  settled: Promise<unknown> = Promise.resolve();
  private readonly pricesFrom: MultiPriceParams['pricesFrom'];

  constructor(params: MultiPriceParams) {
    const { editable, goodsEditType = 'add', colors, sizes, prices, single, pricesFrom } = params;
    this.pricesFrom = pricesFrom;
    this.colors = colors;
    this.sizes = sizes;
    this.stashPrices.replace([...this.pricesOfAll(single), ...(prices ?? [])]);
    const mayChange = (field: PriceField) =>
      goodsEditType !== 'edit' || PermissionSvc.hasPermission(GoodsEditItemPermissionObj[field]);
    const types = [
      { codeValue: 0, codeName: t('purchasePrice') },
      ...stores.priceTypeStore.availablePriceList,
    ];
    this.priceItems = types.flatMap(({ codeValue: code, codeName: name }) => {
      const field = PRICE_FIELDS[code];
      return maySee(field) ? { code, name, editable: editable && mayChange(field) } : [];
    });
    makeAutoObservable<MultiPriceEditStore, 'pricesFrom' | 'replaced'>(
      this,
      {
        stashPrices: false,
        colors: false,
        sizes: false,
        priceItems: false,
        priceOf: false,
        isReplaced: false,
        replaced: false,
        settled: false,
        pricesFrom: false,
      },
      { autoBind: true },
    );
  }

  private pricesOfAll(single: Prices = {}) {
    const prices = Object.entries(single).filter(([, price]) => price > 0);
    return this.colors.flatMap(({ codeValue: colorId }) =>
      this.sizes.flatMap(({ codeValue: sizeId }) =>
        prices.map(([field, price]) => {
          const key = skuPriceKey(field as PriceField, { colorId, sizeId });
          return [key, price] as const;
        }),
      ),
    );
  }

  priceOf(cell: Required<Cell>): number | undefined {
    return this.stashPrices.get(keyOf(cell));
  }

  /** Whoever has typed this price sees that another one has changed it. */
  isReplaced(cell: Required<Cell>) {
    return this.replaced.has(keyOf(cell));
  }

  get hasReplaced() {
    const seen = this.priceItems.map(({ code }) => String(code));
    return [...this.replaced].some((key) => seen.includes(key.split('_')[0]));
  }

  /** Sets the price of one colour and size, or of all that the cell stands for. */
  updatePrice(price: number, { priceItem, color, size }: Cell) {
    if (!(price >= 0)) throw new Error(t('naturalNumber'));
    const rounded = NumberUtl.toFixed(price, stores.commonStore.priceScale);
    const field = PRICE_FIELDS[priceItem.code];
    const skus = (color ? [color] : this.colors).flatMap(({ codeValue: colorId }) =>
      (size ? [size] : this.sizes).map(({ codeValue: sizeId }) => ({ colorId, sizeId })),
    );
    for (const sku of skus) {
      const key = skuPriceKey(field, sku);
      this.stashPrices.set(key, rounded);
      this.replaced.delete(key);
    }
    this.hasChanges = true;
    this.settled = Promise.all([this.settled, this.follow(field, rounded, skus)]);
  }

  /** Sets the prices that follow, but for what is typed while they are worked out. */
  private async follow(field: PriceField, price: number, skus: SkuId[]) {
    const { stashPrices } = this;
    const before = new Map(stashPrices);
    // Where they can't be told, the save works them out.
    const prices = await this.pricesFrom?.(field, price).catch(() => undefined);
    runInAction(() => {
      for (const [other, value] of Object.entries(prices ?? {}) as [PriceField, number][]) {
        const keys = skus.map((sku) => skuPriceKey(other, sku));
        for (const key of other === field ? [] : keys) {
          const former = stashPrices.get(key);
          if (former !== before.get(key) || former === value) continue;
          stashPrices.set(key, value);
          if (former) this.replaced.add(key);
        }
      }
    });
  }

  /** All prices, for the editor to replace its own by them. */
  takeAll() {
    this.hasChanges = false;
    return new Map(this.stashPrices);
  }
}
