import {
  BillGroupGoodsAddStore,
  type SpecItem,
} from '../../bill/goodsPicker/kit/BillGroupGoodsAddStore';

/** Colours and sizes of an upstream's style: the shop's dictionary would call them something else. */
export class AskGroupGoodsAddStore extends BillGroupGoodsAddStore {
  protected override async readColorSize(): Promise<[SpecItem[], SpecItem[]]> {
    const { skus = [] } = this.goodsItem;
    const specs = (entries: [id: number, name: string][]) =>
      [...new Map(entries)].map(([codeValue, codeName]) => ({ codeValue, codeName }));
    return [
      specs(skus.map(({ colorId, colorName }) => [colorId, colorName])),
      specs(skus.map(({ sizeId, sizeName }) => [sizeId, sizeName])),
    ];
  }
}
