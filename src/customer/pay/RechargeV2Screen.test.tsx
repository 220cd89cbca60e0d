// @vitest-environment jsdom
import {
  createNavigatorFactory,
  NavigationContainer,
  StackRouter,
  type StackRouterOptions,
  useNavigationBuilder,
} from '@react-navigation/native';
import { cleanup, configure, fireEvent, render, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { createNavigationRef } from '../../navigation/navigationRef';
import { FixedRechargeSelectionScreen } from './FixedRechargeSelectionScreen';
import { RechargeV2Screen } from './RechargeV2Screen';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

// A busy machine needs more than the usual second.
configure({ asyncUtilTimeout: 60_000 });
afterEach(cleanup);

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

/** Shows only the page on top, as a phone does. */
const Stack = createNavigatorFactory(function PlainStack(
  props: StackRouterOptions & { children: ReactNode },
) {
  const { state, descriptors, NavigationContent } = useNavigationBuilder(StackRouter, props);
  const { key } = state.routes[state.index];
  return <NavigationContent>{descriptors[key].render()}</NavigationContent>;
})();

test('where only tiers can be paid, a recharge begins with one and brings what belongs to it', async () => {
  await openTestShop();
  await setParameters({ recharge_rule_fixed_money: '1' });
  const { val: custId } = ask('vx-mdm-saveCustomer', { userName: '按档充值' });
  const completeHandler = vi.fn();
  const ref = createNavigationRef();
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <NavigationContainer ref={ref as never}>
        <Stack.Navigator>
          <Stack.Screen name="CustomerDetailsV2Screen">{() => null}</Stack.Screen>
          <Stack.Screen name="RechargeV2Screen" component={RechargeV2Screen as never} />
          <Stack.Screen
            name="FixedRechargeSelectionScreen"
            component={FixedRechargeSelectionScreen as never}
          />
          <Stack.Screen name="RechageSuccessV2Screen">{() => null}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </SafeAreaProvider>,
  );
  await waitFor(() => expect(ref.current?.isReady()).toBe(true));
  ref.navigate('RechargeV2Screen', { custId, completeHandler });
  fireEvent.click(await screen.findByText('500元'));
  const confirm = await screen.findByRole('button', { name: /^确认充值 ¥550/ });
  await waitFor(() => expect(confirm.getAttribute('aria-disabled')).not.toBe('true'));
  fireEvent.click(confirm);
  await waitFor(() => expect(completeHandler).toHaveBeenCalledOnce());
  expect(ref.current?.getRootState()?.routes.map(({ name }) => name)).toEqual([
    'CustomerDetailsV2Screen',
    'RechageSuccessV2Screen',
  ]);
  const figures = ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: custId });
  expect(figures).toMatchObject({ balance: 500, giftBalance: 50, score: 100 });
});
