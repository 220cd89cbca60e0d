// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { renderPages } from '../../navigation/renderPages';
import { CustomerIndexScreen } from '../older/CustomerIndexScreen';
import { PartyListsStore } from '../PartyListsStore';
import { TargetType } from '../TargetType';
import { CustomerIndexStore } from './CustomerIndexStore';
import { CustomerIndexV2Screen } from './CustomerIndexV2Screen';

beforeAll(async () => {
  await openTestShop();
  stores.partyLists = new PartyListsStore();
  ask('vx-mdm-saveSupplier', { name: '北风制衣', telephone: '13700991122' });
  ask('vx-mdm-saveCustomer', { userName: '白小鱼', mobile: '13800990078' });
});
afterEach(cleanup);

test('whoever comes back to a searched list sees by what it is narrowed', async () => {
  await renderPages({ CustomerIndexScreen });
  const field = () => screen.findByPlaceholderText<HTMLInputElement>(t('searchByNameAndTel'));
  const open = (tab: number) => fireEvent.click(screen.getAllByRole('tab')[tab]);
  const search = async (text: string, found: () => unknown[]) => {
    fireEvent.change(await field(), { target: { value: text } });
    await waitFor(() => expect(found()).toHaveLength(1));
  };
  await search('小鱼', () => [...stores.partyLists.customer.rowsByKey]);
  open(1);
  expect((await field()).value).toBe('');
  await search('北风', () => [...stores.partyLists.supplier.rowsByKey]);
  open(0);
  expect((await field()).value).toBe('小鱼');
  open(1);
  expect((await field()).value).toBe('北风');
});

test('a tap on what customers owe lists those who do', async () => {
  const { total } = ask('vx-mdm-user-cust-list', { flag: 1, debtFlag: 1 });
  await renderPages({ CustomerIndexV2Screen });
  fireEvent.click(await screen.findByRole('button', { name: new RegExp(`^${t('owe')}`) }));
  expect(await screen.findByText(String(total))).toBeTruthy();
});

test('a level without customers doesn’t say that the shop has none', async () => {
  const pages = await renderPages({ Home: null, CustomerIndexV2Screen });
  act(() => pages.navigate('CustomerIndexV2Screen', { custRank: 99 }));
  expect(await screen.findByText(t('noData'))).toBeTruthy();
});

test('the filter button is marked while its panel leaves anybody out', () => {
  const store = new CustomerIndexStore();
  const isMarked = (flag: boolean) => {
    store.setupFilterParam(TargetType.supplier, { flag });
    return store.isFiltered(TargetType.supplier);
  };
  expect([isMarked(true), isMarked(false)]).toEqual([true, false]);
});
