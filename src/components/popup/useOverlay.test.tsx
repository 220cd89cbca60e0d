// @vitest-environment jsdom
import { NavigationContext } from '@react-navigation/native';
import { act, cleanup, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test } from 'vitest';
import { OverlayHost } from '../../platform/overlay';
import { Popup, type PopupHandle } from './Popup';

const metrics = {
  frame: { x: 0, y: 0, width: 1280, height: 800 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

/** A page with a pop-up, and what its navigator tells it. */
function openPage() {
  // `show` is called through this handle, as the owner of a pop-up does.
  const popup = createRef<PopupHandle>();
  const listeners = new Set<() => void>();
  // Read by `isFocused` at each call, so a later change reaches the page without rendering it
  // again.
  let isInUse = true;
  const navigation = {
    isFocused: () => isInUse,
    addListener(_type: 'blur', listener: () => void) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <NavigationContext value={navigation as never}>
        <Popup ref={popup} enableAnim={false}>
          <Text>各店库存</Text>
        </Popup>
      </NavigationContext>
      <OverlayHost />
    </SafeAreaProvider>,
  );
  return {
    show: () => act(() => popup.current?.show()),
    leave() {
      // The page is out of use before its listeners hear of it, so whoever asks during the blur
      // gets the new answer.
      isInUse = false;
      act(() => {
        for (const listener of listeners) listener();
      });
    },
    comeBack() {
      // Tells nobody: a return alone must not bring back a pop-up that was closed.
      isInUse = true;
    },
  };
}

type Page = ReturnType<typeof openPage>;

afterEach(cleanup);

// The steps run in order on a page of their own. In the last row the first `show` comes while the
// page is away and is dropped; it must not block the second one after the return.
test.each<[string, (keyof Page)[], boolean]>([
  ['opens over its page', ['show'], true],
  ['closes with it', ['show', 'leave'], false],
  ['stays closed when the page comes back', ['show', 'leave', 'comeBack'], false],
  ['comes too late', ['leave', 'show'], false],
  ['opens again later', ['leave', 'show', 'comeBack', 'show'], true],
])('a pop-up %s', (_what, steps, isShown) => {
  const page = openPage();
  // The keys are checked against the page's methods, so a misspelt step doesn't compile.
  for (const step of steps) page[step]();
  expect(screen.queryByText('各店库存') !== null).toBe(isShown);
});
