// @vitest-environment jsdom
import { cleanup, screen } from '@testing-library/react';
import { runInAction } from 'mobx';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { renderPages } from '../../navigation/renderPages';
import { MarketingHomeScreen } from './MarketingHomeScreen';

beforeAll(() => openTestShop());
afterEach(cleanup);

test.each([
  ['that can send messages', {}, 1],
  ['whose messages reach nobody', { sms: '短信不会发出' }, 0],
])('a shop %s reads how many it has left: %o, %i', async (_shop, unreached, count) => {
  runInAction(() => {
    stores.commonStore.unreached = unreached;
  });
  await renderPages({ MarketingHomeScreen } as never);
  await screen.findAllByText('会员等级');
  expect(screen.queryAllByText('剩余短信')).toHaveLength(count);
});
