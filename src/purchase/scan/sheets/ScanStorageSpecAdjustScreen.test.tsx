// @vitest-environment jsdom
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../../../bill/testShop';
import { renderPages } from '../../../navigation/renderPages';
import { ScanStorageSpecAdjustScreen } from './ScanStorageSpecAdjustScreen';

vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

test('numbers that were typed stay when another size is chosen', async () => {
  await openTestShop();
  const row = { colorId: 11, color: '黑色', num: 2 };
  const leftRows = [
    { ...row, sizeId: 21, size: 'S' },
    { ...row, sizeId: 22, size: 'M' },
  ];
  const completeMergeReallocation = vi.fn();
  const pages = await renderPages(
    { List: null, ScanStorageSpecAdjustScreen, SizeScreen: null },
    { keepsBeneath: true },
  );
  const style = { leftRows, edit: {} };
  const store = { edits: { completeMergeReallocation } };
  act(() => pages.current?.navigate('ScanStorageSpecAdjustScreen', { store, style }));
  const field = (name: string) => screen.getByLabelText(name) as HTMLInputElement;
  function type(name: string, value: string) {
    fireEvent.focus(field(name));
    fireEvent.change(field(name), { target: { value } });
    fireEvent.blur(field(name));
  }
  await screen.findByLabelText('黑色 S');
  type('黑色 S', '1');
  fireEvent.click(screen.getByText('尺码'));
  const chooser = pages.current?.getCurrentRoute()?.params as {
    hasSelectSizes: object[];
    selectCallBack: (sizes: object[]) => void;
  };
  const large = { codeValue: 23, codeName: 'L' };
  act(() => chooser.selectCallBack([...chooser.hasSelectSizes, large]));
  act(() => pages.current?.goBack());
  type('黑色 L', '1');
  fireEvent.click(screen.getByText('确定'));
  const [[, items]] = completeMergeReallocation.mock.calls;
  expect(items.map(({ stockNum }: { stockNum: number }) => stockNum)).toEqual([1, 2, 1]);
});
