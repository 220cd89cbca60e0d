// @vitest-environment jsdom
import { NavigationContainer, StackActions } from '@react-navigation/native';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { NumberField } from '../components/form/NumberField';
import { DuoMeasuredLayoutContext } from '../components/theme/DuoMeasuredLayout';
import { stores } from '../core/stores';
import { inPane } from '../duo/panes/inPane';
import { createPaneStack } from '../duo/panes/PaneStack';
import { createNavigationRef } from '../navigation/navigationRef';
import { renderPages } from '../navigation/renderPages';
import { routeRegistry } from '../navigation/routeRegistry';
import { stillness } from '../platform/stillness';
import { SmartScannerSvc } from './SmartScannerSvc';
import { useScannedCodes } from './useScannedCodes';

// Vitest hoists this above the imports, so the pane modules already find a device capable of two
// panes when they load.
vi.mock('../duo/isDuoNavigatorCapableAtLaunch', () => ({ isDuoNavigatorCapableAtLaunch: true }));

/**
 * Shared by the tests and not emptied between them: the first compares the whole list and so
 * relies on running before the second, which takes its entries off again.
 */
const taken: string[] = [];

/**
 * Asynchronous because the hook awaits `endEditing` before it passes a code on; `act` also flushes
 * the updates that follow.
 */
const dispatch = (code: string) => act(async () => SmartScannerSvc.dispatch(code));

/**
 * Writes its own name beside the code, so that the list tells which page got it.
 */
const Waiting = inPane(function Page({ route: { name } }) {
  useScannedCodes((code) => taken.push(`${name} ${code}`));
  return <Text>{name}</Text>;
}) as never;

afterEach(() => {
  cleanup();
  // The first test switches this global off; left so, it would carry over into the next ones.
  stillness.isWanted = true;
});

test('a page that is leaving keeps no code from the one behind it', async () => {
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
  await dispatch('1001');
  act(() => ref.goBack());
  // The page that was left is still drawn, which is the moment in question: 1002 must go to `Bill`
  // all the same, since that has the focus again.
  expect(queryByText('Vouchers')).not.toBeNull();
  await dispatch('1002');
  expect(taken).toEqual(['Vouchers 1001', 'Bill 1002']);
});

test('of two pages side by side the one that was touched last gets the codes', async () => {
  // Gives the routes their roles in the shared registry. `Customers` gets none.
  Object.assign(routeRegistry, {
    Sale: { role: 'bill_editor' },
    Delivery: { role: 'business_detail' },
    Search: { role: 'business_detail' },
  });
  const Stack = createPaneStack();
  const ref = createNavigationRef();
  const frame = { x: 0, y: 0, width: 1216, height: 800 };
  const insets = { top: 0, left: 0, right: 0, bottom: 0 };
  // Looks like `Waiting` but doesn't ask for codes.
  const Quiet = inPane(({ route: { name } }) => <Text>{name}</Text>) as never;
  const { getByText } = render(
    <SafeAreaProvider initialMetrics={{ frame, insets }}>
      <DuoMeasuredLayoutContext value={frame}>
        <NavigationContainer ref={ref as never}>
          <Stack.Navigator>
            <Stack.Screen name="Sale" component={Waiting} />
            <Stack.Screen name="Delivery" component={Waiting} />
            <Stack.Screen name="Search" component={Quiet} />
            <Stack.Screen name="Customers" component={Quiet} />
          </Stack.Navigator>
        </NavigationContainer>
      </DuoMeasuredLayoutContext>
    </SafeAreaProvider>,
  );
  // Takes the newest entry off again. Each scan has a code of its own, so an older entry can't
  // pass for the expected one.
  const scan = async (code: string) => {
    await dispatch(code);
    return taken.pop();
  };
  // `getByText` throws unless exactly one element shows the name, so a touch also proves that the
  // page is drawn.
  const touch = (name: string) => {
    fireEvent.mouseDown(getByText(name), { button: 0, buttons: 1 });
    fireEvent.mouseUp(getByText(name), { button: 0 });
  };

  act(() => ref.navigate('Delivery'));
  expect(await scan('1')).toBe('Delivery 1');
  touch('Sale');
  // The tab behind the code is gone by the time the page gets it.
  expect(await scan('2\t')).toBe('Sale 2');
  touch('Delivery');
  expect(await scan('3')).toBe('Delivery 3');

  // A picker over the sale closes: that alone is no reason to sell what is being delivered.
  touch('Sale');
  act(() => ref.navigate('Customers'));
  touch('Delivery');
  act(() => ref.dispatch({ ...StackActions.pop(), source: ref.current?.getCurrentRoute()?.key }));
  expect(await scan('4')).toBe('Delivery 4');

  act(() => ref.navigate('Search'));
  touch('Search');
  // The page touched last doesn't wait for codes. `Search` has the same role as `Delivery`, and
  // the code must go to `Sale`, not to the delivery that was opened before the search.
  expect(await scan('5')).toBe('Sale 5');
});

function Count() {
  const [num, setNum] = useState(0);
  // The updater adds to the latest count and not to that of an earlier render: the hook first ends
  // the editing, which commits the typed 3, and then 3 + 1 makes 4.
  useScannedCodes(() => setNum((counted) => counted + 1));
  return <NumberField title="数量" value={num} onChange={setNum} />;
}

test('a piece that is scanned while somebody types how many there are is one more', async () => {
  stores.commonStore = { priceScale: 2 } as typeof stores.commonStore;
  const ref = await renderPages({ Home: null, Count } as never);
  act(() => ref.navigate('Count'));
  const field = await screen.findByRole<HTMLInputElement>('textbox');
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '3' } });
  await dispatch('6901');
  // Leaving the field afterwards must not put the typed 3 back over the counted 4.
  await act(async () => field.blur());
  expect(field.value).toBe('4');
});
