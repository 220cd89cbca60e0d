// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { beforeAll, expect, test, vi } from 'vitest';
import { records } from '../../../server/core/records/record';
import { sessionOf } from '../../../server/everyForm';
import { openTestShop } from '../../bill/testShop';
import { FlashNotice } from '../../components/popup/FlashNotice';
import { t } from '../../core/texts/i18n';
import { OverlayHost } from '../../platform/overlay';
import { GoodsApi } from '../GoodsApi';
import { GoodBatchChangePriceView } from './GoodBatchChangePriceView';
import { GoodsBatchOptionsStore } from './GoodsBatchOptionsStore';

beforeAll(() => openTestShop());

test.each([
  ['ticked', 2],
  ['found, and none of them ticked', 0],
])('who changes the prices of all goods that are %s is offered new labels', async (_which, num) => {
  const offer = vi.spyOn(FlashNotice, 'info').mockReturnValue(undefined as never);
  await changePrices(num, '10');
  await vi.waitFor(() => expect(offer).toHaveBeenCalledOnce(), { timeout: 20_000 });
  offer.mockRestore();
  cleanup();
});

test('prices change, whether or not anybody hears which goods need new labels', async () => {
  const prices = () =>
    records('dres_style', {}, sessionOf('13800000001')).map(({ stdprice1 }) => stdprice1);
  const former = prices();
  await changePrices(0, '12', () =>
    vi.spyOn(GoodsApi, 'loadGoods').mockRejectedValueOnce(new Error('timeout')),
  );
  await vi.waitFor(() => expect(prices()).not.toEqual(former), { timeout: 20_000 });
  cleanup();
});

async function changePrices(num: number, price: string, prepare?: () => unknown) {
  const store = new GoodsBatchOptionsStore('batchAdjustPrice');
  await store.reload();
  for (const goods of store.dataSource.slice(0, num)) store.toggle(goods);
  render(
    <SafeAreaProvider>
      <OverlayHost />
    </SafeAreaProvider>,
  );
  GoodBatchChangePriceView.show({ store, range: await store.range() });
  const [field] = await screen.findAllByRole('textbox');
  act(() => field.focus());
  fireEvent.change(field, { target: { value: price } });
  prepare?.();
  fireEvent.click(screen.getByText(t('confirm')));
}
