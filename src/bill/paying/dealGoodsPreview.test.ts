import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { testControl } from '../../../server/core/testControl';
import { AppAlert } from '../../components/popup/AppAlert';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { amktApi } from '../../core/market/amktApi';
import { BillSubType } from '../BillSubType';
import { BillApiSvc } from '../editor/BillApiSvc';
import { openTestShop, setParameters } from '../testShop';
import { dealGoodsPreview } from './dealGoodsPreview';

const reply = <Data>(data: Data) => ({ data }) as never;
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
const write = vi.spyOn(BillApiSvc, 'genAIDesc').mockResolvedValue(reply({}));

beforeAll(() => openTestShop());

beforeEach(() => {
  AppMarketConfig.endSession();
  vi.clearAllMocks();
  vi.spyOn(BillApiSvc, 'needGenAIDesc').mockResolvedValue(reply({ val: true }));
});

test.each([
  ['an open mall', 2, 1],
  ['a mall that isn’t open', 1, 0],
])('purchased goods get their descriptions for %s', async (_name, val, times) => {
  await setParameters({ enable_ai_img_gen_txt: '1' });
  const ask = vi.spyOn(amktApi, 'getVipIntegralOpenFlag').mockResolvedValue(reply({ val }));
  await dealGoodsPreview(7, BillSubType.PURCHASE);
  expect(write).toHaveBeenCalledTimes(times);
  if (times) expect(write).toHaveBeenCalledWith({ id: 7, billType: 1 });
  await dealGoodsPreview(8, BillSubType.PURCHASE);
  expect(ask).toHaveBeenCalledOnce();
  ask.mockRestore();
});

test('a purchase is done, whether or not the mall can be asked', async () => {
  testControl.set('vx-amkt-getVipIntegraOpenFlag', { refuse: '服务器繁忙' });
  await dealGoodsPreview(7, BillSubType.PURCHASE);
  expect([write.mock.calls, alert.mock.calls]).toEqual([[], []]);
  testControl.reset();
});
