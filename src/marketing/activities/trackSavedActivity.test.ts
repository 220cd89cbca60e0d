import { expect, test, vi } from 'vitest';
import { track } from '../../core/usage/track';
import { SpuRange } from './ActivityApi';
import { activityKinds } from './activityKinds';
import { trackSavedActivity } from './trackSavedActivity';

vi.mock('../../core/usage/track', () => ({ track: vi.fn() }));

const { fullReduction, countPrice, buyXFreeY } = activityKinds;

test.each([
  [fullReduction, { isNew: true }, 'UA_ACT_FR', '创建活动(1)'],
  [fullReduction, { isNew: false }, 'UA_ACT_FR', '修改活动(1)'],
  [
    countPrice,
    { isNew: true, from: 'smartTag' },
    'UA_DIARY_GOODS_SMART_TAG',
    '成功创建N元任选活动',
  ],
  [buyXFreeY, { isNew: true, from: 'smartTag' }, 'UA_DIARY_GOODS_SMART_TAG', '创建买X免Y活动'],
  [buyXFreeY, { isNew: true, from: 'copy' }, 'UA_BUY_X_FREE_Y_ACT', '复制创建买X免Y活动'],
  [buyXFreeY, { isNew: true }, 'UA_BUY_X_FREE_Y_ACT', '创建买X免Y活动'],
  [buyXFreeY, { isNew: false }, 'UA_BUY_X_FREE_Y_ACT', '编辑买X免Y活动'],
] as const)('saving %o %o counts as %s', (kind, saved, event, step) => {
  trackSavedActivity(kind, { ...saved, spuRange: SpuRange.all });
  expect(track).toHaveBeenLastCalledWith(event, { step });
});
