import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { RequestSvc } from '../../../net/RequestSvc';
import type { GoodsDetail } from '../GoodsDetail';

/** What the shared catalogue says of a barcode. It goes back as it came when the goods are taken over. */
interface ParseResult {
  gbCode?: string;
  name?: string;
  brand?: string;
  spec?: string;
  tagPrice?: number;
}

/** Goods that a national barcode stands for, before they are taken into the editor. */
export class GoodsEditCloudImportStore {
  parseResult: ParseResult = {};

  constructor(readonly code: string) {
    makeAutoObservable(this, { code: false, parseResult: observableRef });
  }

  async load(): Promise<void> {
    const apiKey = 'vx-dres-spu-previewGbCode';
    const { data } = await RequestSvc.startRequest<ParseResult>({ apiKey, gbCode: this.code });
    runInAction(() => {
      this.parseResult = data;
    });
  }

  importGoods() {
    const apiKey = 'vx-dres-spu-previewSpuFromGbCode';
    return RequestSvc.startRequest<GoodsDetail>({ apiKey, jsonParam: { ...this.parseResult } });
  }
}
