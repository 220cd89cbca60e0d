import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { SelectProviderStore, WrSelectProviderStore } from '../suppliers/SelectProviderStore';
import { ChainGoodsStockInStore, DistributionFlag } from './ChainGoodsStockInStore';
import { WrGoodsStockInStore } from './WrGoodsStockInStore';

export interface StockInTab {
  key: string;
  item: { title: string };
  isWr: boolean;
  store: ChainGoodsStockInStore;
}

const UPSTREAMS = [
  {
    isWr: false,
    name: 'fromHeadOffice',
    Suppliers: SelectProviderStore,
    List: ChainGoodsStockInStore,
  },
  {
    isWr: true,
    name: 'fromWholesaler',
    Suppliers: WrSelectProviderStore,
    List: WrGoodsStockInStore,
  },
] as const;

const STATES = [
  ['waiting', 'waitInStock'],
  ['takenIn', 'received'],
] as const;

/** What waits and what is in stock, for the head office and the wholesaler where the shop has them. */
export async function stockInTabs(): Promise<StockInTab[]> {
  const suppliers = await Promise.all(
    UPSTREAMS.map(async ({ Suppliers }) => {
      const store = new Suppliers();
      await store.reload();
      return store.dataSource.length;
    }),
  );
  const found = UPSTREAMS.filter((_upstream, place) => suppliers[place]);
  return found.flatMap(({ isWr, name, List }) =>
    STATES.map(([state, title]) => ({
      key: `${name} ${state}`,
      isWr,
      store: new List(DistributionFlag[state]),
      item: { title: found.length > 1 ? captioned(t(name), t(title)) : t(title) },
    })),
  );
}
