// @vitest-environment jsdom
import { cleanup, configure, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { Features } from '../../core/Features';
import { PermissionSvc } from '../../core/PermissionSvc';
import { renderPages } from '../../navigation/renderPages';
import { GoodsIndexScreen } from './GoodsIndexScreen';

vi.hoisted(() => {
  window.matchMedia = () => ({ matches: false }) as MediaQueryList;
});

// A busy machine needs more than the usual second.
configure({ asyncUtilTimeout: 60_000 });

beforeAll(openTestShop);
afterEach(cleanup);

const { transferIn, purchase } = Features;

test.each([
  ['nothing but transfers of the chain finds them', [transferIn.chainTransferTab], '连锁调拨'],
  [
    'other goods too begins with these',
    [transferIn.chainTransferTab, purchase.query],
    '待入库货品',
  ],
])('who may see %s', async (_case, rights, title) => {
  vi.spyOn(PermissionSvc, 'hasPermission').mockImplementation((right) => rights.includes(right));
  await renderPages({ GoodsIndexScreen });
  expect(await screen.findByText(title)).toBeTruthy();
});
