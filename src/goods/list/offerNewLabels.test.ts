// @vitest-environment jsdom
import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { FlashNotice } from '../../components/popup/FlashNotice';
import { GoodsSvc } from '../../db/GoodsSvc';
import { frontNavigation } from '../../navigation/frontNavigation';
import { GoodsEditStore } from '../editor/GoodsEditStore';
import { GoodsSaveFlow } from '../editor/GoodsSaveFlow';
import { skuPriceKey } from '../editor/skuKey';

beforeAll(() => openTestShop());

const priceSku = (price: number) => (store: GoodsEditStore) => {
  store.setProperty('priceBySku', true);
  const [colorId, sizeId] = [store.colors, store.sizes].map(([{ codeValue }]) => codeValue);
  store.stashPrices.set(skuPriceKey('stdprice1', { colorId, sizeId }), price);
};

test.each<[string, (store: GoodsEditStore) => void, boolean]>([
  [
    'a new price offers labels for the pieces that are there',
    (store) => store.setProperty('stdprice1', 89.5),
    true,
  ],
  ['another remark offers none', (store) => store.setProperty('rem', '后仓'), false],
  ['the first price of a colour and size offers labels', priceSku(97), true],
  ['another one offers them, too', priceSku(107), true],
  ['the same one offers none', priceSku(107), false],
])('%s', async (_case, change, isOffered) => {
  const [{ spuID, colorID, sizeID }] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const sku = { tenantSpuId: spuID, colorId: colorID, sizeId: sizeID };
  ask('vx-dres-adjustInv', { billDetails: [{ ...sku, commitNum: 35 }] });
  const shown = vi.spyOn(FlashNotice, 'info').mockReturnValue(undefined as never);
  const store = new GoodsEditStore({ type: 'edit', goodsId: spuID });
  await store.load();
  change(store);
  const navigation = { isFocused: () => true, goBack: vi.fn() };
  const flow = new GoodsSaveFlow(store, { navigation, route: {} } as never);
  await flow.onSaveGoods(false, false);
  await vi.waitFor(() => expect(navigation.goBack).toHaveBeenCalled());
  if (isOffered) await vi.waitFor(() => expect(shown).toHaveBeenCalledOnce());
  else expect(shown).not.toHaveBeenCalled();
  const navigate = vi.spyOn(frontNavigation, 'navigate').mockReturnValue(undefined);
  shown.mock.lastCall?.[0].onPress?.();
  if (isOffered) {
    const details = expect.objectContaining({ [`${spuID}_${colorID}_${sizeID}`]: 35 });
    expect(navigate).toHaveBeenCalledWith('PrintBarcodeScreen', { SPUID: String(spuID), details });
  }
  vi.restoreAllMocks();
});
