// @vitest-environment jsdom
import { renderHook, waitFor } from '@testing-library/react';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { ask, openTestShop } from '../../bill/testShop';
import { loadDue } from '../../core/loading/loadAgain';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { NetClient } from '../../net/NetClient';
import { useGoodsShares } from './useGoodsShares';

const SHARE = 'vx-dres-getShareId';
/**
 * What the hook has to ask once each for a style that may be shared; loads() gives the counts in
 * this same order.
 */
const LOADS = [
  SHARE,
  'vx-amkt-getVipIntegraOpenFlag',
  'vx-omc-aiFitting-seller-getAiFittingEntranceConfig',
];

let goodsId: number;

// One shop serves both tests. The style is the first one listed with hasPic 1, since trying on
// needs a picture.
beforeAll(async () => {
  await openTestShop();
  NetClient.setRequestConfig({ adapter: localAdapter });
  const { rows } = ask('vx-dres-spu-list', { hasPic: 1, flag: 1 });
  goodsId = rows[0].id;
});

// The tests expect exact numbers of calls, so what one of them leaves behind must not reach the
// next.
beforeEach(() => {
  testControl.start(true);
  AppMarketConfig.endSession();
});

const loads = () => LOADS.map((method) => testControl.calls(method).length);

test('a style goes to customers by its page and for them to try on; one that is only looked at asks nothing', async () => {
  const seen = renderHook(() => useGoodsShares(goodsId, true));
  const { result } = renderHook(() => useGoodsShares(goodsId));
  await waitFor(() => {
    expect(result.current.shared?.shareUrl).toContain('/web/goods?shareId=');
    expect(result.current.tryOnStyle?.id).toBe(goodsId);
    expect(loads()).toEqual([1, 1, 1]);
  });
  // The counts above cover both hooks. One call each means that the hook for looking only has
  // added none, so this is checked after the loads have come.
  expect(seen.result.current).toEqual({});
});

test('another server that has no such page is asked once, and the style can still be tried on', async () => {
  testControl.set(SHARE, { refuse: '接口不存在', code: -404 });
  const { result } = renderHook(() => useGoodsShares(goodsId));
  await waitFor(() => expect(result.current.tryOnStyle?.id).toBe(goodsId));
  // Gives a repeated request the chance to run before the calls are counted.
  await loadDue();
  expect(testControl.calls(SHARE)).toHaveLength(1);
  expect(result.current.shared).toBeUndefined();
});
