// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { TextInput } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { focusedInput } from '../platform/focusedInput';
import { NavigationHeader } from './NavigationHeader';

const saved: string[] = [];
let isFront = true;
const navigation = { goBack: () => undefined, isFocused: () => isFront, canGoBack: () => true };

/** What was typed counts when the field is left, as in the forms that ask for it. */
function Form() {
  const [name, setName] = useState('');
  return (
    <>
      <NavigationHeader
        navigation={navigation}
        navigationRightItem="保存"
        shouldCheckKeyboardFocus
        onRightClickHandler={() => saved.push(name)}
      />
      <TextInput onBlur={() => setName('现金')} />
    </>
  );
}

function onPhone(content: ReactNode) {
  const frame = { x: 0, y: 0, width: 390, height: 844 };
  const insets = { top: 0, left: 0, right: 0, bottom: 0 };
  return <SafeAreaProvider initialMetrics={{ frame, insets }}>{content}</SafeAreaProvider>;
}

beforeEach(() => {
  saved.length = 0;
  isFront = true;
  render(onPhone(<Form />));
  screen.getByRole('textbox').focus();
});
afterEach(cleanup);

test('what was typed last is saved with the rest', async () => {
  fireEvent.click(screen.getByText('保存'));
  await waitFor(() => expect(saved).toEqual(['现金']));
});

test('a press doesn’t act when the page was left before the keyboard had closed', async () => {
  const asked = vi.spyOn(focusedInput, 'blur');
  const isFocused = vi.spyOn(navigation, 'isFocused');
  fireEvent.click(screen.getByText('保存'));
  isFront = false;
  await waitFor(() => expect(isFocused).toHaveBeenCalled());
  expect([saved, asked.mock.calls.length]).toEqual([[], 1]);
});

test('the lowest page has no way back, also when it is drawn again beside another one', () => {
  cleanup();
  const state = { index: 0 };
  const stack = {
    goBack: () => undefined,
    canGoBack: () => state.index > 0,
    getState: () => state,
  };
  const lowest = (title: string) =>
    onPhone(<NavigationHeader navigation={stack} navigationTitleItem={title} />);
  const { rerender } = render(lowest('首页'));
  state.index = 1;
  rerender(lowest('首页 2'));
  expect(screen.getByText('首页 2')).toBeTruthy();
  expect(screen.queryByRole('button')).toBeNull();
});
