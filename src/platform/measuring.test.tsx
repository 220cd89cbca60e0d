// @vitest-environment jsdom
import { render, screen, waitFor } from '@testing-library/react';
import { View } from 'react-native';
import { expect, test, vi } from 'vitest';
import { resizing } from '../navigation/resizing';
import './measuring';

test('a view hears of the size that it was told, whatever it has for the moment', async () => {
  const resize = resizing();
  const heard = vi.fn();
  render(<View testID="buttons" onLayout={({ nativeEvent }) => heard(nativeEvent.layout.width)} />);
  const buttons = screen.getByTestId('buttons');
  const width = vi.spyOn(buttons, 'offsetWidth', 'get').mockReturnValue(88);
  resize(buttons);
  width.mockReturnValue(0);
  await waitFor(() => expect(heard).toHaveBeenCalledWith(88));
});
