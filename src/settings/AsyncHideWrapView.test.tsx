// @vitest-environment jsdom
import { render, screen, waitFor } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, test } from 'vitest';
import { AsyncHideWrapView } from './AsyncHideWrapView';

test('what has no use goes once that is known, and comes back with another answer', async () => {
  const row = (asyncHidFc: () => Promise<boolean>) => (
    <AsyncHideWrapView asyncHidFc={asyncHidFc}>
      <Text>row</Text>
    </AsyncHideWrapView>
  );
  const isShown = () => screen.queryByText('row') !== null;
  const { rerender } = render(row(async () => true));
  expect(isShown()).toBe(true);
  await waitFor(() => expect(isShown()).toBe(false));
  rerender(row(async () => false));
  await waitFor(() => expect(isShown()).toBe(true));
});
