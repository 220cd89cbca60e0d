// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { RebateRulesStoreProvider } from './RebateRulesStoreProvider';
import { StepField } from './StepField';

test('a press on the name of an empty field begins to type there', async () => {
  await openTestShop();
  render(
    <RebateRulesStoreProvider>
      <StepField index={0} field="num" title="消费满" />
    </RebateRulesStoreProvider>,
  );
  fireEvent.click(screen.getByText('消费满'));
  expect(document.activeElement).toBe(screen.getByLabelText('消费满'));
});
