// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { SpuItemCell } from './subjectCells';

stores.commonStore = {} as typeof stores.commonStore;

afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

test('the record of ranked goods opens only for who may look at goods', () => {
  const navigate = vi.fn();
  const right = vi.spyOn(PermissionSvc, 'hasPermissionAndShowMessage').mockReturnValue(false);
  const navigation = { navigate } as unknown as Parameters<typeof SpuItemCell>[0]['navigation'];
  render(<SpuItemCell item={{ tenantSpuId: 7, dresName: '衬衫' }} navigation={navigation} />);
  fireEvent.click(screen.getByText('衬衫'));
  expect(right).toHaveBeenCalledWith(Features.goods.query);
  expect(navigate).not.toHaveBeenCalled();
  right.mockReturnValue(true);
  fireEvent.click(screen.getByText('衬衫'));
  expect(navigate).toHaveBeenCalledWith('GoodsDetailsScreen', { type: 'check', goodsId: 7 });
});

test.each([
  ['shows its list price to who may see it', true, '¥69.00'],
  ['keeps it from everybody else, whatever the server sends', false, '***'],
])('a row of a report %s', (_what, isAllowed, text) => {
  stores.commonStore = {
    priceScale: 2,
    curMoneySymbol: '¥',
    hasPermission: (code: string) => isAllowed || code !== Features.goods.stdprice1,
  } as unknown as typeof stores.commonStore;
  const goods = { tenantSpuId: 7, dresName: '衬衫', dresCode: 'A1', stdprice1: 69 };
  render(<SpuItemCell item={goods} navigation={{} as never} showsPrice />);
  expect(screen.getByText(text)).toBeTruthy();
});
