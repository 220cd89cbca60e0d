import {
  createNavigatorFactory,
  NavigationContainer,
  StackRouter,
  type StackRouterOptions,
  useNavigationBuilder,
} from '@react-navigation/native';
import { render, waitFor } from '@testing-library/react';
import type { ComponentType, ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { createNavigationRef } from './navigationRef';
import { pageLayout } from './pageLayout';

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

/** For tests: these pages by their routes, the first one open. `null` stands for one that shows nothing. */
export async function renderPages(pages: Record<string, ComponentType<never> | null>) {
  const ref = createNavigationRef();
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <NavigationContainer ref={ref as never}>
        <Stack.Navigator screenLayout={pageLayout}>
          {Object.entries(pages).map(([name, page]) => (
            <Stack.Screen key={name} name={name} component={(page ?? (() => null)) as never} />
          ))}
        </Stack.Navigator>
      </NavigationContainer>
    </SafeAreaProvider>,
  );
  await waitFor(() => {
    if (!ref.current?.isReady()) throw new Error('The pages are not there yet');
  });
  return ref;
}
