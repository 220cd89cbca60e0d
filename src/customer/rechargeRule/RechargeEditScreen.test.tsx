// @vitest-environment jsdom
import { fireEvent, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { renderPages } from '../../navigation/renderPages';
import { RechargeEditScreen } from './RechargeEditScreen';

vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

test('whoever means 50 yuan of 500 reads at once what 50 % are, whichever he types first', async () => {
  await openTestShop();
  await renderPages({ RechargeEditScreen });
  fireEvent.click(await screen.findByText('按比例'));
  fireEvent.click(await screen.findByText(/添加规则/));
  const type = (title: string, value: string) => {
    const field = screen.getAllByLabelText(title).at(-1) as HTMLInputElement;
    fireEvent.focus(field);
    fireEvent.change(field, { target: { value } });
    return field;
  };
  fireEvent.blur(type('赠送比例', '50'));
  type('充值满', '500');
  expect(screen.getByText('%（250元）')).toBeTruthy();
});
