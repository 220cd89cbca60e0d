import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { playServices } from '../../../server/core/outside';
import { saveSmsConfig } from '../../../server/customer/crowdMessages';
import { ask, openTestShop } from '../../bill/testShop';
import { RemindView } from '../../components/reminder/RemindView';
import { DateUtl } from '../../core/numbers/DateUtl';
import { remindOfBirthdays } from './remindOfBirthdays';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

playServices('sms');
beforeAll(async () => {
  await openTestShop();
  const birthday = `1990${DateUtl.currentDate().slice(4)}`;
  ask('vx-mdm-saveCustomer', { userName: '寿星', mobile: '13700991122', birthday });
});
afterEach(() => vi.restoreAllMocks());

test('near birthdays are told, unless greetings go out by themselves or the page is left', async () => {
  const show = vi.spyOn(RemindView, 'show').mockReturnValue();
  await remindOfBirthdays(() => false);
  saveSmsConfig({ greetsBirthdays: true }, boss);
  await remindOfBirthdays(() => true);
  expect(show).not.toHaveBeenCalled();
  saveSmsConfig({ greetsBirthdays: false }, boss);
  await remindOfBirthdays(() => true);
  expect(show.mock.calls[0][0].mainText).toContain('近期生日');
});
