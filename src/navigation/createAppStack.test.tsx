// @vitest-environment jsdom
import { NavigationContainer } from '@react-navigation/native';
import { act, cleanup, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { DuoMeasuredLayoutContext } from '../components/theme/DuoMeasuredLayout';
import { createAppStack } from './createAppStack';
import { createNavigationRef } from './navigationRef';

vi.mock('../duo/isDuoNavigatorCapableAtLaunch', () => ({ isDuoNavigatorCapableAtLaunch: true }));

const insets = { top: 0, left: 0, right: 0, bottom: 0 };
const Stack = createAppStack();
const businessRouteNames = new Set(['Records', 'Record']);

// The stack loads it when it is first drawn.
beforeAll(() => import('../duo/panes/PaneStack').then(() => undefined));
afterEach(cleanup);

test.each([
  ['has room for two pages', 1216, '记录', '一条'],
  ['in half a window shows one', 608, undefined, undefined],
])('a stack inside a page %s', async (_what, width, left, right) => {
  const ref = createNavigationRef();
  const frame = { x: 0, y: 0, width, height: 800 };
  render(
    <SafeAreaProvider initialMetrics={{ frame, insets }}>
      <DuoMeasuredLayoutContext value={frame}>
        <NavigationContainer ref={ref as never}>
          <Stack.Navigator businessRouteNames={businessRouteNames}>
            <Stack.Screen name="Records">{() => <Text>记录</Text>}</Stack.Screen>
            <Stack.Screen name="Record">{() => <Text>一条</Text>}</Stack.Screen>
          </Stack.Navigator>
        </NavigationContainer>
      </DuoMeasuredLayoutContext>
    </SafeAreaProvider>,
  );
  await screen.findByText('记录');
  act(() => ref.navigate('Record'));
  await screen.findByText('一条');
  expect(screen.queryByTestId('left')?.textContent).toBe(left);
  expect(screen.queryByTestId('right')?.textContent).toBe(right);
  // Alone, the newest page has all the room.
  expect(screen.queryByTestId('over')?.textContent).toBe(left ? undefined : '一条');
});
