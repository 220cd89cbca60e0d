import type { GoodsClass } from '../bill/goodsPicker/kit/BillGoodsAddStore';
import type { StockRow } from '../bill/goodsPicker/kit/BillStoreContext';
import type { KitGoods, KitSku } from '../bill/goodsPicker/kit/KitGoods';
import type { ListParams } from '../components/list/ListBaseStore';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { operation, type Rows } from '../net/operation';
import { SelectProviderStore, WrSelectProviderStore } from './suppliers/SelectProviderStore';

/** The head office or a wholesaler, as one of the shop's suppliers. */
export interface Upstream {
  id: number;
  name: string;
}

/** A style as its upstream has it: codes, colours and sizes are his. */
export interface UpstreamGoods extends KitGoods {
  skus: KitSku[];
  suppId?: number;
  upstreamName?: string;
}

interface StockOfStyle extends StockRow {
  tenantSpuId: number;
}

/** A style as the chain's server tells it. */
interface ToldGoods extends Omit<UpstreamGoods, 'unitName' | 'vxDocCaptions'> {
  vxCaption?: { unit?: string };
  vxDocCaptions?: { docId?: unknown };
}

const list = operation<Rows<ToldGoods> & { classes?: GoodsClass[] }>(
  'vx-rofa-chain-spu-getChainSpuList',
);
const byBarcode = operation<Rows<ToldGoods>>('vx-rofa-chain-spu-getChainSpuByBarcode');
const stock = operation<Rows<StockOfStyle>>('vx-rofa-chain-spu-inv');

const asGoods = ({ vxCaption, vxDocCaptions, ...goods }: ToldGoods): UpstreamGoods => ({
  ...goods,
  unitName: vxCaption?.unit || t('numUnit', { num: 2 }).trim(),
  vxDocCaptions: vxDocCaptions?.docId,
});

/** What the head office or the wholesaler has, as far as the shop may see it. */
export const upstreamGoodsApi = {
  /** Those who can be asked. */
  async upstreams(isWr: boolean) {
    const store = isWr ? new WrSelectProviderStore() : new SelectProviderStore();
    await store.reload();
    return store.dataSource as unknown as Upstream[];
  },

  async list({ jsonParam, ...page }: ListParams) {
    const { data } = await list({
      wrapper: true,
      pageNo: 1,
      pageSize: 0,
      ...page,
      jsonParam: { shopId: stores.commonStore.shopId, ...jsonParam },
    });
    return { data: { ...data, rows: (data.rows ?? []).map(asGoods) } };
  },

  /** What the linked wholesalers have under a text, each with whose it is. */
  async search(searchToken: string, most: number): Promise<UpstreamGoods[]> {
    const wholesalers = await upstreamGoodsApi.upstreams(true);
    const found = await Promise.all(
      wholesalers.map(async ({ id: suppId, name: upstreamName }) => {
        const form = { pageNo: 1, pageSize: most, jsonParam: { suppId, searchToken } };
        const { data } = await upstreamGoodsApi.list(form);
        return data.rows.map((goods) => ({ ...goods, suppId, upstreamName }));
      }),
    );
    return found.flat().slice(0, most);
  },

  /** The scanned colour and size is the first one of its style. */
  async findByBarcode(suppId: number | string | undefined, barcode: string) {
    const { data } = await byBarcode({ suppId, barcode, wrapper: true });
    return (data.rows ?? []).map(asGoods);
  },

  async stockOf(suppId: number | string | undefined, spuIds: readonly string[]) {
    const { data } = await stock({ jsonParam: { suppId, spuIds: spuIds.join() } });
    return data.rows ?? [];
  },
};
