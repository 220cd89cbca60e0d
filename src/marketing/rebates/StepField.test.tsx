// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { t } from '../../core/texts/i18n';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { RebateByLadderScreen } from './RebateByLadderScreen';
import { RebateRulesStoreProvider } from './RebateRulesStoreProvider';
import { StepField } from './StepField';

afterEach(cleanup);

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

test('what is typed in a step stays with it when the one above is deleted', async () => {
  measurePages();
  await openTestShop();
  await renderPages({ RebateByLadderScreen });
  fireEvent.click(await screen.findByText(/添加/));
  const field = () => screen.getAllByLabelText(t('rebateFromAmount')).at(-1) as HTMLInputElement;
  fireEvent.focus(field());
  const type = (value: string) => fireEvent.change(field(), { target: { value } });
  type('-');
  expect(field().value).toBe('');
  for (const text of ['2', '20', '200']) type(text);
  // On a phone the field keeps its focus.
  fireEvent.click(screen.getByLabelText(`${t('delete')} 1`));
  await waitFor(() => expect(screen.getAllByLabelText(t('rebateFromAmount'))).toHaveLength(1));
  expect(field().value).toBe('200');
});
