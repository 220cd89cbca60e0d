// @vitest-environment jsdom
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import {
  SaleBillDetailsSKUCell,
  SaleBillDetailsSPUCell,
} from '../../bill/details/cells/SaleBillDetailsSPUCell';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { BillDetailSPUGoodsCell } from './BillDetailSPUGoodsCell';

test('what is to be altered on a piece of a saved sale or an order is seen without a tap', () => {
  stores.commonStore = new CommonStore();
  const line = {
    id: 1,
    dresName: '西裤',
    num: 1,
    deliverNum: 0,
    vxCaption: { unit: '件' },
    rem: '裤长改短3厘米',
  };
  const order = { kind: { openTitle: 'unDeliverNum' } };
  render(
    <>
      <SaleBillDetailsSPUCell items={[line] as never} isOpen={false} />
      <SaleBillDetailsSKUCell item={line as never} />
      <BillDetailSPUGoodsCell lines={[line] as never} store={order as never} />
    </>,
  );
  expect(screen.getAllByText(line.rem)).toHaveLength(3);
});
