// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { navigationRef } from '../../navigation/navigationRef';
import { showMemberCard } from './showMemberCard';

test('who has no member card is offered the shop’s', async () => {
  await openTestShop();
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
  showMemberCard(1, { vipId: 0 });
  const [, message, buttons] = alert.mock.calls[0];
  expect([message, buttons?.length]).toEqual(['该客户还没有绑定会员卡', 2]);
  buttons?.[1].onPress?.();
  await vi.waitFor(() => expect(navigate.mock.lastCall?.[0]).toMatch(/^VIPCard/));
});
