// @vitest-environment jsdom
import { act, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { AppStorage } from '../../core/AppStorage';
import { ThemeConfig } from './ThemeConfig';
import {
  setPreferences,
  type Theme,
  ThemeProvider,
  themeStorageKey,
  useTheme,
  withPropsStyles,
  withPropsV2,
} from './ThemeKit';
import { darkTheme, lightTheme } from './themes';

test('a style sheet is built once for each theme', () => {
  const getStyles = vi.fn((theme: Theme) => ({ color: theme.colors.qk_primaryColor }));
  const light = withPropsStyles(lightTheme, getStyles);
  const dark = withPropsStyles(darkTheme, getStyles);
  expect(light.color).not.toBe(dark.color);
  expect(withPropsStyles(lightTheme, getStyles)).toBe(light);
  expect(getStyles).toHaveBeenCalledTimes(2);
});

test('a style sheet for a pane is built once for each width', () => {
  const getStyles = vi.fn((_theme: Theme, { width = 0 }: { width?: number }) => ({ width }));
  const narrow = withPropsV2(lightTheme, getStyles, { width: 400 });
  const wide = withPropsV2(lightTheme, getStyles, { width: 800 });
  expect(withPropsV2(lightTheme, getStyles, { width: 400 })).toBe(narrow);
  expect(withPropsV2(lightTheme, getStyles, { width: 800 })).toBe(wide);
  expect(withPropsV2(lightTheme, getStyles, {})).toEqual({ width: 0 });
  expect(getStyles).toHaveBeenCalledTimes(3);
});

const seen: boolean[] = [];

function Screen() {
  const { isDark } = useTheme();
  seen.push(isDark);
  return <Text>{isDark ? 'dark' : 'light'}</Text>;
}

test('the stored appearance is there from the first frame, and a new choice at once', async () => {
  await AppStorage.save({ key: themeStorageKey, data: 1 });
  render(
    <ThemeProvider>
      <Screen />
    </ThemeProvider>,
  );
  await screen.findByText('dark');
  expect(seen).not.toContain(false);
  act(() => setPreferences('light'));
  await screen.findByText('light');
});

test('values for one size of device fall back to the ordinary ones', () => {
  const normal = { size: 1 };
  expect(ThemeConfig.selectFont({ Normal: normal, Middle: { size: 2 } })).toBe(normal);
  expect(ThemeConfig.selectFont({ Small: normal })).toEqual({});
});
