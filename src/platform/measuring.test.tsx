// @vitest-environment jsdom
import { render, screen, waitFor } from '@testing-library/react';
import { View } from 'react-native';
import { expect, test, vi } from 'vitest';
import { resizing } from '../navigation/resizing';
import './measuring';

const resize = resizing();

test('a view hears of the size that it was told, whatever it has for the moment', async () => {
  const heard = vi.fn();
  render(<View testID="buttons" onLayout={({ nativeEvent }) => heard(nativeEvent.layout.width)} />);
  const buttons = screen.getByTestId('buttons');
  const width = vi.spyOn(buttons, 'offsetWidth', 'get').mockReturnValue(88);
  resize(buttons);
  width.mockReturnValue(0);
  await waitFor(() => expect(heard).toHaveBeenCalledWith(88));
});

test('a view keeps its size while a page covers it, and hears when nothing is left of it', async () => {
  const heard = vi.fn();
  render(<View testID="page" onLayout={({ nativeEvent }) => heard(nativeEvent.layout.width)} />);
  const page = screen.getByTestId('page');
  resize(page);
  vi.spyOn(page, 'getClientRects').mockReturnValue([{}] as never);
  resize(page);
  await waitFor(() => expect(heard.mock.calls).toEqual([[0]]));
});
