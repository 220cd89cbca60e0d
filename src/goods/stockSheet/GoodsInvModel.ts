import { makeAutoObservable } from 'mobx';
import { plus } from '../../core/numbers/DecimalMath';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import type { StockSheetRow } from '../GoodsApi';

export const FIGURES = ['salesNum', 'stockNum', 'backNum', 'moveOutNum', 'moveInNum'] as const;

const TRADE: readonly string[] = ['salesNum', 'backNum'];

/** The figures of one colour and size, in one shop or in all of them. */
export class GoodsInvModel {
  /** The shops below it are shown. */
  isOpen = false;

  constructor(
    readonly data: Partial<StockSheetRow>,
    readonly allShopItem: GoodsInvModel[] = [],
  ) {
    makeAutoObservable(this, { data: false, allShopItem: false });
  }

  get colorSizeTitle() {
    const { colorId = '', sizeId = '' } = this.data.vxCaption ?? {};
    return `${colorId} ${sizeId}`.trim();
  }

  get shopName() {
    return this.data.vxCaption?.invId ?? '';
  }

  /** Some may look at the stock of other shops, but not at what these sell. */
  private get hasTrade() {
    const { invId = stores.commonStore.shopId } = this.data;
    const { hasPermission, Features } = PermissionSvc;
    return invId === stores.commonStore.shopId || hasPermission(Features.diary.multiShop);
  }

  get details(): (number | typeof HIDDEN)[] {
    return FIGURES.map((figure) =>
      TRADE.includes(figure) && !this.hasTrade ? HIDDEN : (this.data[figure] ?? 0),
    );
  }

  get simpleKey() {
    return [this.data.colorId ?? '', this.data.sizeId ?? ''].join('_');
  }

  get key() {
    return [this.simpleKey, this.data.invId ?? ''].join('_');
  }

  toggle() {
    this.isOpen = !this.isOpen;
  }
}

/** What is known of some figures together. */
export const sumOf = (figures: (number | typeof HIDDEN)[]) =>
  plus(0, ...figures.filter((figure) => figure !== HIDDEN));

/** The sums of what several shops say of the same colour and size. */
export function sumOfShops(shops: GoodsInvModel[]): GoodsInvModel {
  const sums = FIGURES.map((figure, index) => [
    figure,
    sumOf(shops.map(({ details }) => details[index])),
  ]);
  const data = { ...shops[0].data, ...Object.fromEntries(sums), invId: undefined };
  return new GoodsInvModel(data, shops);
}
