// @vitest-environment jsdom
import { NavigationContainer } from '@react-navigation/native';
import { act, cleanup, render } from '@testing-library/react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { inPane } from '../duo/panes/inPane';
import { createPaneStack } from '../duo/panes/PaneStack';
import { createNavigationRef } from '../navigation/navigationRef';
import { stillness } from '../platform/stillness';
import { SmartScannerSvc } from './SmartScannerSvc';
import { useScannedCodes } from './useScannedCodes';

vi.mock('../duo/isDuoNavigatorCapableAtLaunch', () => ({ isDuoNavigatorCapableAtLaunch: true }));

const taken: string[] = [];

const Waiting = inPane(function Page({ route: { name } }) {
  useScannedCodes((code) => taken.push(`${name} ${code}`));
  return <Text>{name}</Text>;
}) as never;

afterEach(() => {
  cleanup();
  stillness.isWanted = true;
});

test('a page that is leaving keeps no code from the one behind it', () => {
  stillness.isWanted = false;
  const Stack = createPaneStack();
  const ref = createNavigationRef();
  const frame = { x: 0, y: 0, width: 1216, height: 800 };
  const insets = { top: 0, left: 0, right: 0, bottom: 0 };
  const { queryByText } = render(
    <SafeAreaProvider initialMetrics={{ frame, insets }}>
      <NavigationContainer ref={ref as never}>
        <Stack.Navigator>
          <Stack.Screen name="Bill" component={Waiting} />
          <Stack.Screen name="Vouchers" component={Waiting} />
        </Stack.Navigator>
      </NavigationContainer>
    </SafeAreaProvider>,
  );
  act(() => ref.navigate('Vouchers'));
  SmartScannerSvc.dispatch('1001');
  act(() => ref.goBack());
  expect(queryByText('Vouchers')).not.toBeNull();
  SmartScannerSvc.dispatch('1002');
  expect(taken).toEqual(['Vouchers 1001', 'Bill 1002']);
});
