import { observable, runInAction } from 'mobx';
import { loadInBackground } from '../../core/loading/loadAgain';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsApi } from '../../goods/GoodsApi';

/** How much of each colour and size the shop has. Rows never wait for it, nor fail without it. */
export class LabelStock {
  private readonly known = observable.map<string, number>();

  /** Nothing while it isn't known. */
  of({ key }: GoodsItem): number | undefined {
    return this.known.get(key);
  }

  async load(rows: GoodsItem[]) {
    const styles = [...new Set(rows.map(({ tenantSpuId }) => tenantSpuId))];
    if (!styles.length) return;
    await loadInBackground(async () => {
      const stock = await GoodsApi.fetchGoodsInventory(styles);
      runInAction(() => {
        for (const { key } of rows) this.known.set(key, stock[key]?.stockNum ?? 0);
      });
    });
  }
}
