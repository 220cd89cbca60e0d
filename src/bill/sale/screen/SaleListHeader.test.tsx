// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { openTestShop } from '../../testShop';
import { SaleEditorStore } from '../SaleEditorStore';
import type { SaleEditorSession } from './SaleEditorSession';
import { SaleListHeader } from './SaleListHeader';

beforeAll(() => openTestShop());
afterEach(cleanup);

test('a discount that was refused isn’t spoken of on the next bill', async () => {
  const store = new SaleEditorStore();
  render(<SaleListHeader editor={{ store } as SaleEditorSession} />);
  const field = screen.getByLabelText('折扣');
  fireEvent.focus(field);
  fireEvent.change(field, { target: { value: '-5' } });
  fireEvent.blur(field);
  await screen.findByText(/^“-5”未采用/);
  store.reset();
  await waitFor(() => expect(screen.queryByText(/未采用/)).toBeNull());
});
