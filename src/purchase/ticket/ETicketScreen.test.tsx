// @vitest-environment jsdom
import { cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { renderPages } from '../../navigation/renderPages';
import { ETicketScreen } from './ETicketScreen';
import { PhotosEditScreen } from './PhotosEditScreen';

beforeAll(() => openTestShop());
afterEach(cleanup);

test('receipts whose goods came in by another way are put aside together, once the user has agreed', async () => {
  // Asks the test shop itself, not the screen, how many receipts are open.
  const open = () => ask('vx-rofa-ticketBrief-count', { ignoreTicketAlbum: 1, doneFlag: 0 }).val;
  const count = open();
  // Without an open receipt the tip would not appear, and the checks below would prove nothing.
  expect(count).toBeGreaterThan(0);
  // The replaced alert answers nothing, so markReceived waits at its question until the test
  // presses a button.
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined);
  await renderPages({ ETicketScreen });
  fireEvent.click(await screen.findByText(t('showThem')));
  fireEvent.click(await screen.findByText(t('markReceived')));
  await waitFor(() => expect(alert).toHaveBeenCalled());
  const [, message, buttons] = alert.mock.calls[0];
  expect(message).toContain(String(count));
  // Asking alone must change nothing; only the press on the last button, the confirming one, may.
  expect(open()).toBe(count);
  buttons?.at(-1)?.onPress?.();
  await waitFor(() => expect(screen.queryByText(t('markReceived'))).toBeNull());
  expect(open()).toBe(0);
});

test('who may not know suppliers notes a ticket without being asked for one', async () => {
  // Grants every general permission but the one for suppliers.
  vi.spyOn(PermissionSvc, 'hasGeneralPermission').mockImplementation(
    (general) => general !== Generals.provider,
  );
  await renderPages({ ETicketScreen, PhotosEditScreen });
  fireEvent.click(await screen.findByText(t('newTicket')));
  // Waits until the form is there; otherwise the missing supplier field would also pass on a page
  // not yet drawn.
  await screen.findByText(t('storage_complete'));
  expect(screen.queryByText(t('pleaseSelectProvider'))).toBeNull();
});
