// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { PopupHost } from '../../../components/popup/PopupHost';
import { imageSize } from '../../../platform/imageSize';
import { stillness } from '../../../platform/stillness';
import { prepareMessage } from './prepareMessage';

vi.mock('../../../core/usage/track', () => ({ track: vi.fn() }));
// Answers at once without loading a picture, and records which address was measured.
vi.mock('../../../platform/imageSize', () => ({
  imageSize: vi.fn().mockResolvedValue({ width: 300, height: 200 }),
}));

afterEach(cleanup);

/**
 * Prepares a message, opens it and renders the element that would have gone to the popup host. The
 * given fields come last in the spread and replace the defaults, so a test names only what it is
 * about.
 */
async function show(message: object) {
  const shown = vi.spyOn(PopupHost, 'show').mockReturnValue(undefined as never);
  const open = await prepareMessage({ id: 7, msgType: 2, msg: {}, ...message });
  open?.();
  render(shown.mock.lastCall?.[0] as ReactElement);
}

test('a message has its own words on its buttons, or the usual ones', async () => {
  await show({ mainBtn: { text: '去报名' }, subBtn: { show: true, text: '本周不再提醒' } });
  expect(screen.getByText('去报名')).toBeTruthy();
  expect(screen.getByText('本周不再提醒')).toBeTruthy();
  // Removes the first message, or its buttons would still be found beside those of the second.
  cleanup();
  // Without a subBtn the choice to wait depends on the type: text has the checkbox, while the
  // default type of these tests wouldn't.
  await show({ msgType: 1 });
  expect(screen.getByText('查看详情')).toBeTruthy();
  expect(screen.getByRole('checkbox')).toBeTruthy();
});

test('who wants less motion gets the still picture of a message', async () => {
  stillness.isWanted = true;
  const msg = { background: 'https://a/new.gif', background2: 'https://a/new.png' };
  await show({ msg });
  expect(imageSize).toHaveBeenLastCalledWith(msg.background2);
  // The flag is shared by the module, so it is set back, which also serves as the second half of
  // the test.
  stillness.isWanted = false;
  await show({ msg });
  expect(imageSize).toHaveBeenLastCalledWith(msg.background);
});
