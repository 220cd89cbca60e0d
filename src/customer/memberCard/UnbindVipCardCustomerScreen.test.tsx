// @vitest-environment jsdom
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { beforeAll, expect, test, vi } from 'vitest';
import { find, insert } from '../../../server/core/records/record';
import { ask, openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { renderPages } from '../../navigation/renderPages';
import { UnbindVipCardCustomerScreen } from './UnbindVipCardCustomerScreen';

const row = vi.hoisted(() => ({ item: { id: 0, nickName: '路人甲' } }));
// Without a layout no list draws its rows.
vi.mock('../cardLists/CardListPage', () => ({
  CardListPage: ({ renderItem }: { renderItem: (shown: typeof row) => ReactNode }) =>
    renderItem(row),
}));
vi.mock('./AskedCodes', () => ({ AskedCodes: () => null }));

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };

beforeAll(() => openTestShop());

test('a wrong tap gives nobody’s card to another customer: both names are asked about', async () => {
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '王婶' });
  const { nickName } = row.item;
  row.item.id = insert('cardVisitor', { nickName, cardNo: 'V71', vipId: 71 }, SESSION).id;
  const answers = [0, 1];
  const question = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, message, buttons) => {
    if (message) buttons?.[answers.shift() as number].onPress?.();
  });
  const cardOf = () => Number(find('sc_user_cust', id, SESSION)?.vipId ?? 0);
  const pages = await renderPages({ UnbindVipCardCustomerScreen, CustomerSelection: null });
  async function link() {
    fireEvent.click(await screen.findByText('关联客户'));
    await waitFor(() => expect(pages.getCurrentRouteName()).toBe('CustomerSelection'));
    const { itemSelectedHandler } = pages.getCurrentRouteParams();
    act(() => pages.goBack());
    itemSelectedHandler({ id });
  }

  await link();
  await waitFor(() => expect(question).toHaveBeenCalled());
  expect(question.mock.calls[0][1]).toMatch(/“路人甲”.*“王婶”/);
  expect(cardOf()).toBe(0);
  await link();
  await waitFor(() => expect(cardOf()).toBe(71));
});
