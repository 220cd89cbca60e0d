// @vitest-environment jsdom
import { act, fireEvent, screen } from '@testing-library/react';
import { Fragment, type ReactNode } from 'react';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import type { Account } from '../../finance/accountApi';
import { AccountChooseScreen } from '../../finance/accounts/AccountChooseScreen';
import { renderPages } from '../../navigation/renderPages';
import { DepositAccountSettingScreen } from './DepositAccountSettingScreen';

type RenderItem = (row: { item: Account }) => ReactNode;

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardToolbar: () => null };
});

// Without a height a list draws no rows.
vi.mock('../../components/list/RefreshableList', () => ({
  RefreshableList: ({ data, renderItem }: { data: Account[]; renderItem: RenderItem }) =>
    data.map((item) => <Fragment key={item.id}>{renderItem({ item })}</Fragment>),
}));

beforeAll(() => openTestShop());

test('only accounts are offered that orders can use', async () => {
  const pages = { Home: null, DepositAccountSettingScreen, AccountChooseScreen };
  const ref = await renderPages(pages as never);
  act(() => ref.navigate('DepositAccountSettingScreen'));
  fireEvent.click(await screen.findByText('默认收款账户'));
  expect(await screen.findByText('微信')).toBeTruthy();
  expect(screen.queryByText('扫码收款')).toBeNull();
});
