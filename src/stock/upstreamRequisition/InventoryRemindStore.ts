import { makeAutoObservable, observableRef } from 'mobx';

/** A colour and size of which more is asked for than the upstream has. */
export interface ShortSku {
  key: string;
  colorId: number | string;
  colorName: string;
  sizeId: number | string;
  sizeName: string;
  stockNum: number;
}

export type ModifiedSku = Pick<ShortSku, 'stockNum' | 'sizeId' | 'colorId'>;

export class InventoryRemindStore {
  readonly dataSource: readonly (Omit<ShortSku, 'key'> & { skuId: string })[];

  constructor(data: readonly ShortSku[]) {
    this.dataSource = data.map(({ key: skuId, ...sku }) => ({ skuId, ...sku }));
    makeAutoObservable(this, { dataSource: observableRef });
  }

  /** One for each of them, in the same order. */
  get autoModifySkus(): ModifiedSku[] {
    return this.dataSource.map(({ stockNum, sizeId, colorId }) => ({ stockNum, sizeId, colorId }));
  }
}
