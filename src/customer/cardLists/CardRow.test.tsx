// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { Pressable } from 'react-native';
import { afterEach, expect, test } from 'vitest';
import { CardRow } from './CardRow';

afterEach(cleanup);

test.each([
  ['a card that can’t be pressed', undefined],
  ['a card that opens a page', () => undefined],
])('%s leaves its buttons on, and holds none within another', (_what, onPress) => {
  render(
    <CardRow
      title="Ann"
      lines={[]}
      onPress={onPress}
      buttons={<Pressable role="button" aria-label="Sell" />}
    />,
  );
  const button = screen.getByRole('button', { name: 'Sell' });
  expect(button.closest('[aria-disabled=true]')).toBeNull();
  expect(button.parentElement?.closest('button, [role=button]')).toBeNull();
});
