// @vitest-environment jsdom
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { UseGuideView } from './UseGuideView';

test('advice about rows comes with the first of them, and goes with the last', async () => {
  const list = (rowCount: number) => <UseGuideView title="左滑可停用" rowCount={rowCount} />;
  const { rerender } = render(
    <>
      {list(0)}
      <UseGuideView title="每单最多用2张" />
    </>,
  );
  // This advice has no row count, so it appears once its look into storage has failed. Waiting for
  // it shows that the first is absent for its zero rows, not for a look still under way.
  await screen.findByText('每单最多用2张');
  expect(screen.queryByText('左滑可停用')).toBeNull();
  rerender(list(1));
  await screen.findByText('左滑可停用');
  rerender(list(0));
  expect(screen.queryByText('左滑可停用')).toBeNull();
});
