import { makeAutoObservable } from 'mobx';
import { plus } from '../../core/numbers/DecimalMath';
import type { StockSheetRow } from '../GoodsApi';

export const FIGURES = ['salesNum', 'stockNum', 'backNum', 'moveOutNum', 'moveInNum'] as const;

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

  get details(): number[] {
    return FIGURES.map((figure) => this.data[figure] ?? 0);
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

/** The sums of what several shops say of the same colour and size. */
export function sumOfShops(shops: GoodsInvModel[]): GoodsInvModel {
  const sums = FIGURES.map((figure, index) => [
    figure,
    plus(0, ...shops.map(({ details }) => details[index])),
  ]);
  const data = { ...shops[0].data, ...Object.fromEntries(sums), invId: undefined };
  return new GoodsInvModel(data, shops);
}
