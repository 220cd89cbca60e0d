// @vitest-environment jsdom
import { act, fireEvent, screen } from '@testing-library/react';
import { Dimensions } from 'react-native';
import { expect, test, vi } from 'vitest';
import { renderPages } from '../../navigation/renderPages';
import { SlideFilterChooseScreen } from './SlideFilterChooseScreen';

test('the row that lifts a filter says so', async () => {
  const phone = { width: 390, height: 844, scale: 1, fontScale: 1 };
  vi.spyOn(Dimensions, 'get').mockReturnValue(phone);
  const choose = vi.fn();
  const pages = await renderPages({ Home: null, SlideFilterChooseScreen });
  const params = {
    key: 'brand',
    options: [{ key: 1, title: 'Nova' }],
    itemSelectedHandler: choose,
  };
  act(() => pages.navigate('SlideFilterChooseScreen', params));
  fireEvent.click(await screen.findByText('全部'));
  expect(choose).toHaveBeenCalledExactlyOnceWith({ key: -1, title: '' });
});
