// @vitest-environment jsdom
import { render, screen } from '@testing-library/react';
import { Pressable } from 'react-native';
import { expect, test } from 'vitest';
import { CardRow } from './CardRow';

test('a card that can’t be pressed leaves its buttons on', () => {
  render(
    <CardRow title="Ann" lines={[]}>
      <Pressable role="button" />
    </CardRow>,
  );
  expect(screen.getByRole('button').closest('[aria-disabled=true]')).toBeNull();
});
