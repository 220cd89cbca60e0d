// @vitest-environment jsdom
import { act, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { get } from '../../../server/core/records/record';
import { takeCard } from '../../../server/customer/takeCard';
import { sessionOf } from '../../../server/everyForm';
import { ask, openTestShop } from '../../bill/testShop';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { CustomerChangeLogScreen } from './CustomerChangeLogScreen';

test('the open log follows what a customer does on his phone, and names nobody else for it', async () => {
  measurePages();
  await openTestShop();
  const mobile = '13700008888';
  const { val: custId } = ask('vx-mdm-saveCustomer', { userCust: { userName: '林晚', mobile } });
  const pages = await renderPages({ File: null, CustomerChangeLogScreen });
  act(() => pages.navigate('CustomerChangeLogScreen', { custId }));
  await screen.findByText('新增客户');
  const { cardNo } = takeCard(get('shop', 11, sessionOf('13800000001')), mobile);
  act(() => EventBus.emit(EventTypes.SYNC_CUSTOMER));
  expect(await screen.findByText(cardNo)).toBeTruthy();
  expect(screen.getByText(t('customer'))).toBeTruthy();
});
