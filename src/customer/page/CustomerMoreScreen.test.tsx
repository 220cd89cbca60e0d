// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { renderPages } from '../../navigation/renderPages';
import { PartyPageMode } from '../PartyPageMode';
import { CustomerMoreScreen } from './CustomerMoreScreen';
import { CustomerPageConfig } from './CustomerPageConfig';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  // Both names have to be there, as a form may use either; a plain ScrollView still renders the
  // fields.
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(() => openTestShop());
afterEach(cleanup);

test('what was typed last is there after going back without leaving the field', async () => {
  // The screen writes into this very row, so the result can be read here without opening the
  // customer's page.
  const row = new CustomerPageConfig(PartyPageMode.add).getItemForKey('more');
  const ref = await renderPages({ Home: null, CustomerMoreScreen } as never);
  act(() => ref.navigate('CustomerMoreScreen', { row }));
  const field = await screen.findByLabelText('身高');
  // A field that is only looked at changes nothing.
  act(() => screen.getByLabelText('体重').focus());
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '168' } });
  // The field still has the focus. Going back has to end the editing, or 168 would never reach the
  // row.
  act(() => ref.goBack());
  await vi.waitFor(() => expect(row?.value).toBe('身高168'));
  // Lists must match in length too: 体重, which was only focused, has left no entry.
  expect(row?.paramValue).toMatchObject({ properties: [['bodyHeight', 168]] });
});
