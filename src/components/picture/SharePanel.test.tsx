// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { t } from '../../core/texts/i18n';
import { shareSheet } from '../../platform/shareSheet';
import { SharePanel } from './SharePanel';

/**
 * Collects what the panel hands to the mocked share sheet.
 */
const sent: unknown[] = [];

// Vitest lifts this above the imports, so the panel gets a fixed file in place of a real capture.
vi.mock('../../platform/captureView', () => ({ captureView: async () => 'file:///card.png' }));

// The array is emptied in place because the mocks push into this very one.
afterEach(() => {
  cleanup();
  sent.length = 0;
  vi.restoreAllMocks();
});

const link = { title: 'Coupon', url: 'https://shop.example/c/7' };
/**
 * The ref can stay empty, as capturing is mocked.
 */
const picture = { current: null };
const names = () => screen.getAllByRole('button').map(({ textContent }) => textContent);

async function open(canShare: boolean, panel: Partial<Parameters<typeof SharePanel>[0]>) {
  vi.spyOn(shareSheet, 'isAvailable').mockResolvedValue(canShare);
  vi.spyOn(shareSheet, 'shareText').mockImplementation(async (text) => void sent.push(text));
  vi.spyOn(shareSheet, 'sharePictures').mockImplementation(async (all) => void sent.push(all));
  const metrics = {
    frame: { x: 0, y: 0, width: 390, height: 844 },
    insets: { top: 0, left: 0, right: 0, bottom: 0 },
  };
  // Waiting inside act lets promised answers arrive, so the ways that depend on them are drawn
  // before a test looks.
  await act(async () => {
    render(
      <SafeAreaProvider initialMetrics={metrics}>
        <SharePanel picture={picture} {...panel} />
      </SafeAreaProvider>,
    );
  });
}

// The last row offers a card for the chat, yet expects no button for it, because no chat
// application is reported here.
test.each([
  ['a browser that shares nothing saves and copies', false, { link }, ['saveToAlbum', 'copyLink']],
  ['nor does it copy what has no link', false, {}, ['saveToAlbum']],
  [
    'no chat is offered that can’t be reached',
    true,
    { link, miniProgram: async () => undefined },
    ['share', 'saveToAlbum', 'copyLink'],
  ],
] as const)('%s', async (_case, canShare, panel, ways) => {
  await open(canShare, panel);
  const shown = [...ways, 'cancel' as const].map((key) => expect.stringContaining(t(key)));
  // Compares order and number too: a surplus button fails the test, and cancel has to come last.
  expect(names()).toEqual(shown);
});

test.each([
  ['https://shop.example/c/7', 'nothing'],
  ['http://192.168.1.20:4100/c/7', '店里 Wi-Fi'],
  ['http://172.20.0.4/c/7', '店里 Wi-Fi'],
  ['http://172.40.0.4/c/7', 'nothing'],
  ['http://localhost:4100/c/7', '只供这台电脑'],
])('of who alone can open %s it says: %s', async (url, limit) => {
  await open(false, { link: { ...link, url } });
  // Without either note there is no match, which counts as 'nothing'.
  const said = /店里 Wi-Fi|只供这台电脑/.exec(document.body.textContent)?.[0];
  expect(said ?? 'nothing').toBe(limit);
});

// A link arrives as an object with title and url, a picture as a list of files.
test.each([
  ['a link, which opens with a tap', { link }, { title: link.title, url: link.url }],
  ['without one the picture', {}, ['file:///card.png']],
])('others get %s', async (_case, panel, content) => {
  await open(true, panel);
  await act(async () => {
    fireEvent.click(screen.getByText(t('share')));
  });
  // Sharing passes through several promises after the tap, so the result is polled for.
  await vi.waitFor(() => expect(sent).toEqual([content]));
});
