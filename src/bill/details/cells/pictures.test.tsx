// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { SaleRefundGoodsCell } from '../../refund/SaleRefundGoodsCell';
import { SalesBillRefundSomeStore } from '../../refund/SalesBillRefundSomeStore';
import { openTestShop } from '../../testShop';
import type { BillFullLine, BillFullRecord } from '../BillFullRecord';
import { SaleBillDetailsSKUCell, SaleBillDetailsSPUCell } from './SaleBillDetailsSPUCell';

// No picture ever arrives here: what counts is which one was asked for.
vi.mock('../../../components/picture/KZImageView', () => ({
  KZImageView: ({ source }: { source?: string[] }) => <img alt="goods" src={source?.[0]} />,
}));

const COVER = 'http://shop.test/doc/stream/7!h120';
const line = {
  id: 1,
  tenantSpuId: 1,
  colorId: 1,
  sizeId: 1,
  num: 2,
  price: 9,
  realPrice: 9,
  money: 18,
  docId: '7',
  vxDocCaptions: { docId: [{ h120: [COVER] }] },
} as BillFullLine;
const store = new SalesBillRefundSomeStore({ details: [line] } as BillFullRecord);

beforeAll(() => openTestShop());
afterEach(cleanup);

test.each([
  ['on a saved sale', <SaleBillDetailsSPUCell key="style" items={[line]} isOpen />],
  ['there by colour and size', <SaleBillDetailsSKUCell key="sku" item={line} />],
  ['that can come back', <SaleRefundGoodsCell key="back" item={line} store={store} />],
])('goods %s show their picture', (_where, cell) => {
  render(cell);
  expect(screen.getByAltText('goods').getAttribute('src')).toBe(COVER);
});
