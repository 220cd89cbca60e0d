// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { afterEach, expect, test, vi } from 'vitest';
import { WebScreenContainer } from './WebScreenContainer';

const device = vi.hoisted(() => ({ width: 0, height: 0, isDuoDevice: false }));

vi.mock('../../duo/useDuoDisplay', () => ({ useDuoDisplay: () => device }));
vi.mock('react-native', async (original) => ({
  ...(await original<typeof import('react-native')>()),
  useWindowDimensions: () => device,
}));

afterEach(cleanup);

test.each([
  ['upright it fills the screen', [390, 844], false, false, false],
  ['sideways it is a card', [844, 390], false, false, true],
  ['two panes have their own width', [1280, 800], true, false, false],
  ['a page for phones is a card there, too', [1280, 800], true, true, true],
])('%s', (_reason, [width, height], isDuoDevice, isPhonePage, isCard) => {
  Object.assign(device, { width, height, isDuoDevice });
  render(
    <WebScreenContainer isPhonePage={isPhonePage}>
      <Text>page</Text>
    </WebScreenContainer>,
  );
  const frame = screen.getByText('page').parentElement as HTMLElement;
  expect(getComputedStyle(frame).maxWidth).toBe(isCard ? '414px' : '');
});
