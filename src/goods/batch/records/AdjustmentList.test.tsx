// @vitest-environment jsdom
import { cleanup, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../../../bill/testShop';
import { asyncTaskNotifier } from '../../../message/asyncTaskNotifier';
import { measurePages } from '../../../navigation/measurePages';
import { renderPages } from '../../../navigation/renderPages';
import { GoodsBatchEnableAndDisableRecordScreen } from './recordScreens';

beforeAll(async () => {
  measurePages();
  await openTestShop();
});
afterEach(cleanup);

test('what a task has done meanwhile stands in the open list of records', async () => {
  await renderPages({ GoodsBatchEnableAndDisableRecordScreen });
  await screen.findAllByText('停用');
  expect(screen.queryByText('启用')).toBeNull();
  const spuRange = { tenantSpuIds: '', spuQryParam: { flag: '0' } };
  ask('vx-dres-spu-enableByWhere', { spuRange, hashKey: 'again' });
  asyncTaskNotifier.triggerMsg({ jobType: 'batchEnableSpu' } as never);
  expect(await screen.findByText('启用')).toBeTruthy();
});
