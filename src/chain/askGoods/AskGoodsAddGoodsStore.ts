/*
 * Lists an upstream's goods for the picker: the request is built from the search, the chosen class
 * and the bill's provider, and the answer also fills the class list.
 */
import { runInAction } from 'mobx';
import { ALL_CLASSES, BillGoodsAddStore } from '../../bill/goodsPicker/kit/BillGoodsAddStore';
import type { ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { upstreamGoodsApi } from '../upstreamGoodsApi';

/** The goods of the upstream whom the bill asks. */
export class AskGoodsAddGoodsStore extends BillGoodsAddStore {
  override formData(): ListParams {
    const { searchToken, classItem, editStore } = this;
    const { key } = classItem;
    return {
      jsonParam: {
        shopId: stores.commonStore.shopId,
        suppId: editStore.provider?.id,
        ...(searchToken && { searchToken }),
        ...(key && key !== ALL_CLASSES && { classId: key }),
      },
    };
  }

  async executeRequest(params: ListParams) {
    const answer = await upstreamGoodsApi.list(params);
    const { classes = [] } = answer.data;
    // Classes are taken only while none are held, so an answer to a narrower search doesn't
    // replace the list being chosen from.
    if (!this.classes.length && classes.length) {
      runInAction(() => {
        this.classes = classes;
      });
    }
    return answer;
  }
}
