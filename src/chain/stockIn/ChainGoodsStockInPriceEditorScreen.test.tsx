// @vitest-environment jsdom
import { act, fireEvent, screen } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { renderPages } from '../../navigation/renderPages';
import type { ScreenProps } from '../../navigation/ScreenProps';
import {
  ChainGoodsStockInPriceEditorScreen,
  type PriceEditorParams,
} from './ChainGoodsStockInPriceEditorScreen';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(() => openTestShop());

const types = [
  { codeValue: 1, codeName: '零售价' },
  { codeValue: 2, codeName: '批发价' },
];
const Prices = (props: ScreenProps<PriceEditorParams>) => (
  <ChainGoodsStockInPriceEditorScreen
    {...props}
    duoSalePriceList={types}
    duoPriceListSignature=""
  />
);

test('typed prices are not dropped unasked, and whoever confirms them is asked nothing', async () => {
  const asked = vi.spyOn(AppAlert, 'alert').mockImplementation(() => {});
  const onConfirm = vi.fn();
  const ref = await renderPages({ Home: null, Prices } as never);
  const page = () => ref.current?.getCurrentRoute()?.name;
  const open = () =>
    act(() => ref.navigate('Prices', { injectData: { stdprice1: 10 }, onConfirm }));
  const close = () => fireEvent.click(screen.getByLabelText('关闭'));

  open();
  await screen.findByLabelText('批发价');
  close();
  await vi.waitFor(() => expect(page()).toBe('Home'));
  expect(asked).not.toHaveBeenCalled();

  open();
  const field = await screen.findByLabelText('批发价');
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '8' } });
  close();
  await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce());
  expect(page()).toBe('Prices');
  await act(async () => asked.mock.lastCall?.[2]?.[0].onPress?.());

  fireEvent.click(screen.getByText('确定'));
  await vi.waitFor(() => expect(page()).toBe('Home'));
  expect(onConfirm).toHaveBeenCalledWith({ stdprice1: 10, stdprice2: 8 });
  expect(asked).toHaveBeenCalledOnce();
});
