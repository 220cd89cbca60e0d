import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { operation } from '../../../net/operation';
import type { GoodsDetail } from '../GoodsDetail';

/** What the shared catalogue says of a barcode. It goes back as it came when the goods are taken over. */
interface ParseResult {
  gbCode?: string;
  name?: string;
  brand?: string;
  spec?: string;
  tagPrice?: number;
}

const findInCatalogue = operation<ParseResult>('vx-dres-spu-previewGbCode');
const takeFromCatalogue = operation<GoodsDetail>('vx-dres-spu-previewSpuFromGbCode');

/** Goods that a national barcode stands for, before they are taken into the editor. */
export class GoodsEditCloudImportStore {
  parseResult: ParseResult = {};

  constructor(readonly code: string) {
    makeAutoObservable(this, { code: false, parseResult: observableRef });
  }

  async load(): Promise<void> {
    const { data } = await findInCatalogue({ gbCode: this.code });
    runInAction(() => {
      this.parseResult = data;
    });
  }

  importGoods() {
    return takeFromCatalogue({ jsonParam: { ...this.parseResult } });
  }
}
